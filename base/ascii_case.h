// Upper and lower case of the letters A to Z alone. Paths, settings and keywords are compared so,
// whatever code page the editor runs in.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>

constexpr char AsciiLower(char character) {
    return character >= 'A' && character <= 'Z' ? static_cast<char>(character + 'a' - 'A')
                                                : character;
}

inline std::string AsciiLower(std::string_view text) {
    std::string lowered(text);
    for (char& character : lowered) character = AsciiLower(character);
    return lowered;
}

inline bool EqualAsciiNoCase(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](char x, char y) { return AsciiLower(x) == AsciiLower(y); });
}
