// UTF-8, one character at a time. Texts may hold anything: a byte that belongs to no sequence is a
// character by itself, and halves of UTF-16 pairs pass like every other one.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

struct Utf8Character {
    uint32_t code;
    size_t length;  // 0: the text ends before the character does
};
Utf8Character FirstUtf8Character(std::string_view text);
// Can the whole text be read as UTF-8? Files don't always say what they are.
bool IsUtf8(std::string_view text);
void AppendUtf8(std::string& text, uint32_t code);
