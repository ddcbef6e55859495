// What scripts do with texts and numbers, and what isn't in base/text.h, base/text_search.h and
// base/utilities.h already. Positions are characters from 1, in the encoding that the engine runs
// in.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/text_block.h"

// ---- Texts ----

// Both ends belong to the part. The strict form has nothing beyond the text's end, and takes a
// negative end as it is; the other moves both into the text. Empty when no character is left.
std::string_view SubString(TextBlock& text, int32_t start, int32_t end, bool isStrict);
// -1, 0 or 1. At most `count` characters are compared; all with a negative one.
int32_t CompareStrings(const char* a, const char* b, bool ignoresCase, int32_t count = -1);
std::string ReverseString(std::string text);
std::string RemoveLeading(const char* text, const char* characters);
std::string RemoveTrailing(const char* text, const char* characters);
std::string RemoveChars(const char* text, const char* characters);
// Before the character at the position; from the last one on, behind the text.
std::string InsertString(TextBlock& text, std::string_view insert, int32_t position = 1);
// The items between the delimiter's first character; without one the whole text is the only item.
std::vector<std::string> ToStringList(std::string_view text, const char* delimiter);
bool IsValidUtf8(std::string_view text);

// ---- Characters as numbers ----

std::vector<int32_t> StringToCodes(const std::string& text);
std::string CodesToString(const std::vector<int32_t>& codes);

// ---- Numbers ----

// To so many decimals. A half goes up, below zero too; a value that is too large for that comes
// back as it is.
double RoundTo(double value, int32_t digits = 5);
double TruncateTo(double value, int32_t digits = 5);
// The radix is moved into 2 to 36.
std::string IntegerToString(int32_t value, int32_t radix = 10);
// The number that a text begins with, after blanks and a sign; the nearest one when it is too
// large.
int32_t StringToInteger(std::string_view text, int32_t radix = 10);

// ---- Formats ----

// The values that a script gives with its format, one after the other. What isn't there is 0 or no
// text. A value that can't be converted sets `hasFailed`; the format ends with its piece.
class FormatValues {
  public:
    virtual ~FormatValues() = default;
    virtual int32_t TakeInteger() = 0;  // a text counts as its first byte here and as a Real
    virtual double TakeReal() = 0;
    virtual int32_t TakeCount() = 0;  // a width or precision: a text is read as a number
    virtual std::optional<std::string> TakeText() = 0;
    bool hasFailed = false;
};
// The language of C's printf without its size prefixes. An unknown conversion prints nothing and
// takes no value; `%c` prints the first character of the value's text.
std::string FormatValuesBy(std::string_view format, FormatValues& values);
