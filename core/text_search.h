// Searching and replacing in texts, as the statements Find and Get and the text services offer it.
// Positions are characters from 0, counted from the start of the text; -1 is no match.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct SearchWay {
    bool ignoresCase = false;
    bool wholeWord = false;
    bool backward = false;
    enum class Place : uint8_t { Anywhere, Start, End } place = Place::Anywhere;
};

// What stands before the start is not looked at.
int32_t FindTextInString(const std::string& text, const std::string& pattern, int32_t start,
                         SearchWay way);
int32_t MatchStringPrefix(const std::string& text, const std::string& pattern, SearchWay way = {});
int32_t MatchStringSuffix(const std::string& text, const std::string& pattern, SearchWay way = {});

enum class ReplaceMode : int32_t { All = 2, First = 3, Last = 4 };
// The case counts. An empty pattern is nowhere, and a replacement is not searched again.
std::string ReplaceInString(std::string text, std::string_view pattern,
                            std::string_view replacement, ReplaceMode mode);
