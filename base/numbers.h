// The one reader of numbers; their one writer is base/format.h. The decimal sign is always ".",
// whatever locale the process runs in and however the C library rounds; so a script reads the same
// everywhere.
#pragma once

#include <cstdint>

constexpr bool IsDigit(char character) {
    return character >= '0' && character <= '9';
}
// -1 for what is no hexadecimal digit.
constexpr int32_t HexDigitValue(char character) {
    if (IsDigit(character)) return character - '0';
    const char lower = character | 0x20;
    return lower >= 'a' && lower <= 'f' ? lower - 'a' + 10 : -1;
}

// The number at the start of a text, after blanks and a sign, as C's atoi and atof read it; 0 when
// there is none or the text is null. Only decimal digits count: no hexadecimal, no "inf", no "1d3".
int32_t ParseInteger(const char* text);
// `numberEnd` gets the place behind it, or the text's start when there is none.
double ParseReal(const char* text, const char** numberEnd = nullptr);
// The digits at the very start, as an unsigned number.
uint32_t ParseDecimalDigits(const char* text);

// Toward zero; the nearest number for what does not fit, and -2147483648 for NaN.
int32_t RealToInteger(double value);
