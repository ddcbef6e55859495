// Between UTF-16, as Windows has it, and 8-bit texts. What a code page lacks becomes its default
// character.
#pragma once

#include <string>
#include <string_view>

#include "hostkit/encodings.h"  // CodePageToWide, WideToCodePage

// Texts as scripts have them: in the engine's encoding, or in the Windows code page while that has
// one byte a character. Paths reach Windows this way, too. Null reads as empty.
std::wstring TextToWide(const char* text);
std::string WideToText(std::wstring_view text);

std::wstring Utf8ToWide(std::string_view text);
std::string WideToUtf8(std::wstring_view text);
