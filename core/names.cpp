#include "core/names.h"

#include <deque>
#include <unordered_map>

#include "core/strings.h"

uint32_t HashOfName(std::string_view name) {
    uint64_t hash = 0xcbf29ce484222325;
    for (char character : name)
        hash = (hash ^ static_cast<uint8_t>(FoldCase(character))) * 0x100000001b3;
    return static_cast<uint32_t>(hash ^ (hash >> 32));
}

namespace {

struct FoldedHash {
    size_t operator()(std::string_view name) const { return HashOfName(name); }
};
struct FoldedEqual {
    bool operator()(std::string_view a, std::string_view b) const { return EqualNoCase(a, b); }
};

struct InternedName {
    std::string folded;
    uint32_t hash = 0;
};
struct NameTable {
    std::deque<InternedName> names{InternedName()};  // by id; a deque never moves its items
    std::unordered_map<std::string_view, NameId, FoldedHash, FoldedEqual> ids;
};

NameTable& Names() {
    static NameTable table;
    return table;
}

}  // namespace

NameId FindName(std::string_view name) {
    const auto& ids = Names().ids;
    auto found = ids.find(name);
    return found == ids.end() ? NoName : found->second;
}

NameId InternName(std::string_view name) {
    if (NameId known = FindName(name)) return known;
    NameTable& table = Names();
    table.names.push_back({FoldedText(name), HashOfName(name)});
    NameId id = static_cast<NameId>(table.names.size() - 1);
    try {
        table.ids.emplace(table.names.back().folded, id);
    } catch (...) {
        table.names.pop_back();
        throw;
    }
    return id;
}

const std::string& FoldedName(NameId id) {
    return Names().names[id].folded;
}

NameKey::NameKey(NameId id)
    : text(Names().names[id].folded), hash(Names().names[id].hash), id(id) {}

bool NameKey::IsName(uint32_t otherHash, NameId otherId, std::string_view otherText) const {
    if (hash != otherHash) return false;
    return (id && id == otherId) || EqualNoCase(text, otherText);
}
