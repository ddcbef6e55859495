/*
 * Finds a pattern at the start, at the end or anywhere in a text, and replaces one or all of its
 * occurrences. FindTextInString turns the start position into a pointer with FindPiece, lets the
 * place choose between HasPrefix, FindSuffix and FindText, and answers a position in the whole
 * text again.
 */
#include "base/text_search.h"

#include <algorithm>

#include "base/text.h"
#include "base/utilities.h"

namespace {

int32_t ModeOf(SearchWay way) {
    return way.ignoresCase ? TextMode::IgnoreCase : TextMode::Exact;
}

bool IsEqual(const char* text, const char* pattern, int32_t count, SearchWay way) {
    return way.ignoresCase ? TextEqualsNNoCase(text, pattern, count)
                           : TextEqualsN(text, pattern, count);
}

int32_t FindSuffix(TextBlock& text, const char* pattern, int32_t start, SearchWay way) {
    const int32_t count = CountChars(pattern);
    // Ten characters and a pattern of three give 7, which a start of 8 refuses. The maximum
    // matters for an empty pattern: with start 12 it stands at 12, not at 10.
    const int32_t found = std::max(text.CountCharacters(), start) - count;
    if (found < start) return -1;
    const char* end = FindPiece(text, found, count).data();
    if (!IsEqual(end, pattern, count, way)) return -1;
    return way.wholeWord && !IsWholeWordAt(text.Characters(), end, count, way.Word()) ? -1 : found;
}

}  // namespace

std::string_view FindPiece(TextBlock& text, int32_t first, int32_t count) {
    const char* const end = text.Characters() + text.length;
    const char* const begin = text.FindCharacter(first);
    if (!begin) return {end, 0};
    // Subtracting here, instead of adding first and count, keeps a count of INT32_MAX from
    // overflowing.
    if (count >= text.CountCharacters() - first) return {begin, end};
    return {begin, static_cast<size_t>(GetCharsByteLength(begin, count))};
}

bool HasPrefix(const char* text, const char* pattern, SearchWay way) {
    const int32_t count = CountChars(pattern);
    if (!IsEqual(text, pattern, count, way)) return false;
    return !way.wholeWord || IsWholeWordAt(text, text, count, way.Word());
}

int32_t FindTextInString(TextBlock& text, const char* pattern, int32_t start, SearchWay way) {
    start = std::max(start, 0);
    if (way.place == SearchWay::Place::End) return FindSuffix(text, pattern, start, way);
    const char* rest = FindPiece(text, start, INT32_MAX).data();
    // The search sees the text only from start on, so the character before it decides about
    // AfterLetter in place of the caller. BeforeLetter stays, as the end hasn't moved.
    if (const char* before = way.wholeWord ? GetPrevChar(rest, text.Characters()) : nullptr)
        way.beside = (way.beside & TextMode::BeforeLetter) |
                     (IsWordChar(before) ? TextMode::AfterLetter : 0);
    if (way.place == SearchWay::Place::Start) return HasPrefix(rest, pattern, way) ? start : -1;
    int32_t index = -1;
    FindText(rest, pattern, &index, ModeOf(way),
             way.backward ? TextMode::Backward : TextMode::Forward, way.Word());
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
        // Goes on by one character, not by the pattern, so that overlapping matches count: the
        // last "aa" in "aaa" is at 1.
        next = FindInText(text, pattern, next + std::max(GetCharByteLength(&text[next]), 1u));
    }
    return at == std::string::npos ? text : text.replace(at, pattern.size(), replacement);
}
