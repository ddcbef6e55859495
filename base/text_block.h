// The characters of a text value.
//
// A block is shared by all values that hold the text; who changes it makes it its own first (see
// values/value.h). It ends with a zero for whoever wants a C string, and contains none before. It
// knows the character that was asked for last: in encodings with characters of several bytes,
// finding the next one must not begin at the first. In a text with broken UTF-8, what counts as a
// character can depend on the side that it is reached from.
#pragma once

#include <cstdint>
#include <cstring>
#include <span>
#include <string_view>

#include "base/link.h"

// Puts the text there and answers where it ends. Most texts are short: the library's call would
// take longer than copying them.
inline char* CopyText(std::string_view text, char* to) {
    const char* const from = text.data();
    const size_t size = text.size();
    // What two words have in common is written twice.
    const auto copyWords = [&]<class Word>(Word first, Word last) {
        std::memcpy(&first, from, sizeof first);
        std::memcpy(&last, from + size - sizeof last, sizeof last);
        std::memcpy(to, &first, sizeof first);
        std::memcpy(to + size - sizeof last, &last, sizeof last);
    };
    if (size > 16)
        std::memcpy(to, from, size);
    else if (size >= 8)
        copyWords(uint64_t{}, uint64_t{});
    else if (size >= 4)
        copyWords(uint32_t{}, uint32_t{});
    else if (size >= 2)
        copyWords(uint16_t{}, uint16_t{});
    else if (size)
        *to = *from;
    return to + size;
}

struct TextBlock : SharedBlock {
    static constexpr size_t Longest = INT32_MAX - 1;
    // With that length, its characters yet to be written. Throws std::bad_alloc, as everything that
    // makes a value does.
    static TextBlock* New(size_t length, size_t room);
    static TextBlock* New(std::string_view text);
    static void Free(TextBlock* text);

    char* Characters() { return reinterpret_cast<char*>(this + 1); }
    const char* Characters() const { return reinterpret_cast<const char*>(this + 1); }
    std::string_view View() const { return {Characters(), length}; }

    int32_t CountCharacters();
    // Counts from 0; null beyond the end.
    const char* FindCharacter(int32_t n);

    uint32_t length;
    uint32_t room;

  private:
    friend class Value;
    void CheckEncoding();
    // Puts the pieces, none of which is a part of this text, in the place of `removed` bytes, which
    // are whole characters. There is room for them.
    void Replace(uint32_t at, uint32_t removed, std::span<const std::string_view> pieces);

    int32_t encoding_ = -1;  // that these hold for
    int32_t characters_;     // -1 when they must be counted
    // A character and the byte where it begins, or both 0.
    int32_t knownCharacter_;
    uint32_t knownByte_;
};
