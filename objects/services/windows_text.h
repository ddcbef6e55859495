// Texts from Windows calls of any length.
#pragma once

#include <algorithm>
#include <cstdint>
#include <string>

// For calls that fill a buffer and answer the number of characters, or the size that they need when
// it is too small. Empty when the call fails.
template <class Call>
std::wstring WindowsText(Call call) {
    std::wstring text(256, L'\0');
    uint32_t length;
    while ((length = call(text.data(), static_cast<uint32_t>(text.size()))) >= text.size())
        text.resize(std::max<size_t>(length + 1, text.size() * 2));
    text.resize(length);
    return text;
}
