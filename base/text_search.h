// Searching and replacing in texts, as the statements Find and Get and the text services offer it.
// Positions are characters from 0, counted from the start of the text; -1 is no match.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/text.h"
#include "base/text_block.h"

struct SearchWay {
    bool ignoresCase = false;
    bool wholeWord = false;
    bool backward = false;
    enum class Place : uint8_t { Anywhere, Start, End } place = Place::Anywhere;
    // What stands beside the text: TextMode::AfterLetter and BeforeLetter.
    int32_t beside = 0;

    int32_t Word() const { return wholeWord ? TextMode::WholeWord | beside : 0; }
};

// So many characters from that one on, as far as there are any; the piece stands in the text.
std::string_view FindPiece(TextBlock& text, int32_t first, int32_t count);

// Before the start nothing is found, but a letter there belongs to the word behind it.
int32_t FindTextInString(TextBlock& text, const char* pattern, int32_t start, SearchWay way);
bool HasPrefix(const char* text, const char* pattern, SearchWay way = {});

enum class ReplaceMode : int32_t { All = 2, First = 3, Last = 4 };
// The case counts. An empty pattern is nowhere, and a replacement is not searched again.
std::string ReplaceInString(std::string text, std::string_view pattern,
                            std::string_view replacement, ReplaceMode mode);
