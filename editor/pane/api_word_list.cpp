/*
 * Answers prefix queries from a sorted list of lines. The list holds views into text_, so SetText
 * rebuilds both together, and an entry from NearestWord must not be used after the next SetText.
 * Matches finds the candidates by binary search, and NearestWords and NearestWord filter them.
 */
#include "editor/pane/api_word_list.h"

#include <algorithm>

namespace {

char Upper(char character) {
    return character >= 'a' && character <= 'z' ? character - 32 : character;
}

// Folding to upper case also settles where "_" sorts: behind the letters, as 95 is above 90 for
// "Z". Folding to lower case would put it before them.
int Compare(std::string_view one, std::string_view other, bool ignoreCase) {
    if (!ignoreCase) return one.compare(other);
    const size_t length = std::min(one.size(), other.size());
    for (size_t i = 0; i < length; ++i)
        if (const int difference =
                static_cast<uint8_t>(Upper(one[i])) - static_cast<uint8_t>(Upper(other[i])))
            return difference;
    return one.size() < other.size() ? -1 : one.size() > other.size();
}

std::string_view NameOf(std::string_view entry, char separator) {
    // Without a separator "(" stands here twice, so that no null character is searched for. The
    // array has no terminator, hence the explicit length of 2 below.
    const char ends[] = {'(', separator ? separator : '('};
    const std::string_view name = entry.substr(0, entry.find_first_of({ends, 2}));
    return name.substr(0, name.find_last_not_of(' ') + 1);
}

}  // namespace

bool ComesBefore(std::string_view one, std::string_view other, bool ignoreCase) {
    const int order = Compare(one, other, ignoreCase);
    // Entries that differ in case alone are ordered by their bytes, which keeps the sorted order
    // definite.
    return order ? order < 0 : one < other;
}

void ApiWordList::SetText(std::string text) {
    text_ = std::move(text);
    entries_.clear();
    const std::string_view all = text_;
    for (size_t start = 0; start < all.size();) {
        // Between "\r" and "\n" lies an empty piece, which is skipped just as blank lines are.
        const size_t end = std::min(all.find_first_of("\r\n", start), all.size());
        if (end > start) entries_.push_back(all.substr(start, end - start));
        start = end + 1;
    }
    std::ranges::sort(entries_, [](auto one, auto other) { return ComesBefore(one, other, true); });
}

std::vector<std::string_view> ApiWordList::Matches(Query query) const {
    const auto order = [&](std::string_view entry, std::string_view prefix) {
        // Cutting the entry to the prefix's length makes all entries that begin with it compare
        // equal, so the search lands on the first.
        return Compare(entry.substr(0, prefix.size()), prefix, true) < 0;
    };
    auto entry = std::lower_bound(entries_.begin(), entries_.end(), query.prefix, order);
    std::vector<std::string_view> matches;
    const auto begins = [&](bool ignoreCase) {
        return Compare(entry->substr(0, query.prefix.size()), query.prefix, ignoreCase) == 0;
    };
    // The run is bounded without regard to case, as the list is sorted that way; entries in the
    // wrong case may lie between right ones and are passed over.
    for (; entry != entries_.end() && begins(true); ++entry)
        if (begins(query.ignoreCase)) matches.push_back(*entry);
    if (!query.ignoreCase) std::ranges::sort(matches);
    return matches;
}

std::string ApiWordList::NearestWords(Query query, char separator, bool exactLength) const {
    const size_t length = NameOf(query.prefix, separator).size();
    std::string names;
    for (const std::string_view entry : Matches(query)) {
        const std::string_view name = NameOf(entry, separator);
        if (exactLength && name.size() != length) continue;
        if (!names.empty()) names += ' ';
        names += name;
    }
    return names;
}

std::string_view ApiWordList::NearestWord(Query query, std::string_view wordCharacters,
                                          size_t index) const {
    for (const std::string_view entry : Matches(query)) {
        const bool goesOn = entry.size() > query.prefix.size() &&
                            wordCharacters.find(entry[query.prefix.size()]) != entry.npos;
        // The index counts down on entries whose name ends with the prefix. For "Msg", the entry
        // "MsgBox" goes on with a word character and uses up no number.
        if (!goesOn && index-- == 0) return entry;
    }
    return {};
}
