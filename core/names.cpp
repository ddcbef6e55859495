#include "core/names.h"

#include <deque>
#include <unordered_map>

#include "core/strings.h"

namespace {

// Compares and hashes names as if they were folded, so that a lookup makes no copy.
struct FoldedHash {
    using is_transparent = void;
    size_t operator()(std::string_view name) const {
        uint64_t hash = 0xcbf29ce484222325;
        for (char character : name) {
            hash = (hash ^ static_cast<uint8_t>(FoldCase(character))) * 0x100000001b3;
        }
        return hash;
    }
};
struct FoldedEqual {
    using is_transparent = void;
    bool operator()(std::string_view a, std::string_view b) const { return EqualNoCase(a, b); }
};

struct NameTable {
    std::deque<std::string> folded{std::string()};  // by id; a deque never moves its items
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
    table.folded.push_back(FoldedText(name));
    NameId id = static_cast<NameId>(table.folded.size() - 1);
    try {
        table.ids.emplace(table.folded.back(), id);
    } catch (...) {
        table.folded.pop_back();
        throw;
    }
    return id;
}

const std::string& FoldedName(NameId id) {
    return Names().folded[id];
}
