// Names, which compare without regard to case.
//
// Each name that stands in a script gets a small number when it is first met, so that whoever looks
// it up again and again compares numbers. That table only grows. Names that scripts make while they
// run, such as the keys of a record, are not in it: they have their hash and their text. The
// user-interface thread alone uses all this.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

using NameId = uint32_t;
inline constexpr NameId NoName = 0;

NameId InternName(std::string_view name);
NameId FindName(std::string_view name);  // NoName when it was never interned
// The name in the case that all comparisons use; it stays where it is.
const std::string& FoldedName(NameId id);
uint32_t HashOfName(std::string_view name);

// What is asked about names all the time, by their ids.
struct NameUse {
    uint32_t hash;
    // How many variables have the name. Those that are older than its id count below `NoName`, and
    // while there are some, a new name counts as used.
    uint32_t variables;
};
extern NameUse* nameUses;  // null once the process ends

// The id of a variable's name, which counts it.
class VariableNameId {
  public:
    explicit VariableNameId(NameId id) : id_(id) { ++nameUses[id_].variables; }
    VariableNameId(const VariableNameId& other) : VariableNameId(other.id_) {}
    VariableNameId& operator=(const VariableNameId&) = delete;
    ~VariableNameId() {
        if (nameUses) --nameUses[id_].variables;
    }
    operator NameId() const { return id_; }

  private:
    const NameId id_;
};

// A name to be looked up among others.
struct NameKey {
    explicit NameKey(NameId id);
    explicit NameKey(std::string_view text) : text(text), hash(HashOfName(text)) {}
    bool IsName(uint32_t otherHash, NameId otherId, std::string_view otherText) const {
        return hash == otherHash && IsSame(otherId, otherText);
    }

    std::string_view text;
    uint32_t hash;
    NameId id = NoName;

  private:
    bool IsSame(NameId otherId, std::string_view otherText) const;
};
