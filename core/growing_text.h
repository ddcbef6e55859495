// The text of a String value while a script adds to it, changes it or walks through it.
//
// It knows its length, the room behind it, and the character that was asked for last: in encodings
// with characters of several bytes, finding the next one must not begin at the first. In a text
// with broken UTF-8, what counts as a character can depend on the side that it is reached from.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>

struct GrowingText {
    char* text;  // on the engine's heap, or null
    uint32_t length;
    uint32_t room;
    int32_t characters;  // -1 when they must be counted
    // A character and the byte where it begins, or both 0.
    int32_t knownCharacter;
    uint32_t knownByte;
    int32_t encoding;  // that these three hold for

    // Sets everything but the text from the text.
    void Measure();
    int32_t CountCharacters();
    // Counts from 0; null beyond the end.
    const char* FindCharacter(int32_t n);
    // Puts the pieces in the place of `removed` bytes, which are whole characters.
    int32_t Replace(uint32_t at, uint32_t removed, std::span<const std::string_view> pieces);
    int32_t Append(std::span<const std::string_view> pieces) { return Replace(length, 0, pieces); }

  private:
    int32_t MakeRoom(size_t newLength);
    void ForgetCharacters();
    void CheckEncoding();
};
