#include "core/text_search.h"

#include <algorithm>

#include "core/text.h"
#include "core/utilities.h"

namespace {

int32_t ModeOf(SearchWay way) {
    return way.ignoresCase ? TextMode::IgnoreCase : TextMode::Exact;
}

bool IsEqual(const char* text, const std::string& pattern, int32_t count, SearchWay way) {
    return way.ignoresCase ? TextEqualsNNoCase(text, pattern.c_str(), count)
                           : TextEqualsN(text, pattern.c_str(), count);
}

}  // namespace

int32_t MatchStringPrefix(const std::string& text, const std::string& pattern, SearchWay way) {
    const int32_t count = CountChars(pattern.c_str());
    if (!IsEqual(text.c_str(), pattern, count, way)) return -1;
    const char* after = text.c_str() + GetCharsByteLength(text.c_str(), count);
    return way.wholeWord && IsWordChar(after) ? -1 : 0;
}

int32_t MatchStringSuffix(const std::string& text, const std::string& pattern, SearchWay way) {
    const int32_t count = CountChars(pattern.c_str());
    const int32_t start = CountChars(text.c_str()) - count;
    if (start < 0) return -1;
    const char* end = text.c_str() + GetCharsByteLength(text.c_str(), start);
    if (!IsEqual(end, pattern, count, way)) return -1;
    const char* before = way.wholeWord ? GetPrevChar(end, text.c_str()) : nullptr;
    return before && IsWordChar(before) ? -1 : start;
}

int32_t FindTextInString(const std::string& text, const std::string& pattern, int32_t start,
                         SearchWay way) {
    start = std::max(start, 0);
    const std::string rest = text.substr(GetCharsByteLength(text.c_str(), start));
    int32_t index = -1;
    if (way.place == SearchWay::Place::Start)
        index = MatchStringPrefix(rest, pattern, way);
    else if (way.place == SearchWay::Place::End)
        index = MatchStringSuffix(rest, pattern, way);
    else
        FindText(rest.c_str(), pattern.c_str(), &index, ModeOf(way),
                 way.backward ? TextMode::Backward : TextMode::Forward,
                 way.wholeWord ? TextMode::WholeWord : 0);
    return index < 0 ? -1 : start + index;
}

std::string ReplaceInString(std::string text, std::string_view pattern,
                            std::string_view replacement, ReplaceMode mode) {
    if (mode == ReplaceMode::All) {
        ReplaceAllOccurrences(text, pattern, replacement);
        return text;
    }
    if (pattern.empty()) return text;
    size_t at = FindInText(text, pattern);
    for (size_t next = at; mode == ReplaceMode::Last && next != std::string::npos;) {
        at = next;
        next = FindInText(text, pattern, next + std::max(GetCharByteLength(&text[next]), 1u));
    }
    return at == std::string::npos ? text : text.replace(at, pattern.size(), replacement);
}
