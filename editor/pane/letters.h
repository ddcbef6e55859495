// The letters of a text, by its code page, and what they are.
#pragma once

#include <bitset>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

class Letters {
  public:
    // Languages differ in which characters of ASCII belong to words.
    Letters(uint32_t codePage, std::string_view wordCharacters);

    struct Letter {
        uint32_t code;  // of Unicode
        size_t length;  // in bytes
    };
    // Of a text that isn't empty.
    Letter First(std::string_view text) const;
    Letter Last(std::string_view text) const;

    enum class Kind { OfWord, Blank, Sign };
    Kind KindOf(uint32_t code) const;

  private:
    bool IsInsidePair(std::string_view text, size_t at) const;

    uint32_t codePage_;
    std::wstring upperHalf_;  // of a code page with single bytes
    std::bitset<0x80> ofWord_;
};

// Itself when it has no case.
uint32_t UpperCaseLetter(uint32_t code);
uint32_t LowerCaseLetter(uint32_t code);
