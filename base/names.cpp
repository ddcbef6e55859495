#include "base/names.h"

#include <algorithm>
#include <deque>
#include <unordered_map>
#include <vector>

#include "base/strings.h"
#include "base/text_block.h"
#include "base/text_settings.h"

static constinit NameUse noNames;
constinit NameUse* nameUses = &noNames;

// Eight characters at once. Both cases of a letter from A to Z differ in one bit, which is left
// out.
static uint32_t Hash(std::string_view name, bool isFolded) {
    const std::string_view whole = name;
    constexpr uint64_t everyByte = 0x0101010101010101;
    constexpr uint64_t factor = 0x9e3779b97f4a7c15;
    uint64_t hash = name.size();
    while (!name.empty()) {
        const std::string_view characters = name.substr(0, sizeof hash);
        uint64_t word = 0;
        char* const bytes = reinterpret_cast<char*>(&word);
        CopyText(characters, bytes);
        if (word & 0x80 * everyByte) {
            if (!isFolded && textSettings.EncodingMode == EncodingModes::Utf8)
                return Hash(FoldedText(whole), true);
            std::transform(bytes, bytes + sizeof word, bytes, FoldCase);
        }
        hash = (hash ^ (word | 0x20 * everyByte)) * factor;
        hash ^= hash >> 32;
        name.remove_prefix(characters.size());
    }
    return static_cast<uint32_t>((hash * factor) >> 32);
}

uint32_t HashOfName(std::string_view name) {
    return Hash(name, false);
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

bool NameKey::IsSame(NameId otherId, std::string_view otherText) const {
    return (id && id == otherId) || EqualNoCase(text, otherText);
}
