// The kinds of characters that colouring and folding tell apart.
#pragma once

#include <cstddef>

inline constexpr size_t LongestWord = 99;  // a longer one is known by its beginning

constexpr bool IsLineEnd(char character) {
    return character == '\r' || character == '\n';
}
constexpr bool IsBlank(char character) {
    return character == ' ' || (character >= 9 && character <= 13);
}
// Names may have letters of any alphabet.
constexpr bool IsLetter(char character) {
    return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z') ||
           static_cast<unsigned char>(character) >= 0x80;
}
