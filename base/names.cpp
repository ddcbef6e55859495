#include "base/names.h"

#include <deque>
#include <unordered_map>
#include <vector>

#include "base/strings.h"

static constinit NameUse noNames;
constinit NameUse* nameUses = &noNames;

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

struct NameTable {
    NameTable() { nameUses = uses.data(); }
    ~NameTable() { nameUses = nullptr; }

    // By id. A deque never moves its items.
    std::deque<std::string> folded{std::string()};
    std::vector<NameUse> uses{*nameUses};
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
    const auto id = static_cast<NameId>(table.folded.size());
    table.uses.push_back({HashOfName(name), table.uses[NoName].variables ? 1u : 0u});
    nameUses = table.uses.data();
    try {
        table.folded.push_back(FoldedText(name));
        table.ids.emplace(table.folded.back(), id);
    } catch (...) {
        table.folded.resize(id);
        table.uses.pop_back();
        throw;
    }
    return id;
}

const std::string& FoldedName(NameId id) {
    return Names().folded[id];
}

NameKey::NameKey(NameId id) : text(FoldedName(id)), hash(nameUses[id].hash), id(id) {}

bool NameKey::IsName(uint32_t otherHash, NameId otherId, std::string_view otherText) const {
    if (hash != otherHash) return false;
    return (id && id == otherId) || EqualNoCase(text, otherText);
}
