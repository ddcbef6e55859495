/*
 * Converts text between UTF-16 and a byte code page, calling Windows once to measure and once to
 * fill. The UTF-8 pair fixes the page, while TextToWide and WideToText take it from the text
 * settings at each call.
 */
#include "core/encodings.h"

#include "core/strings.h"
#include "core/text_settings.h"
#include "core/windows_api.h"

std::wstring CodePageToWide(std::string_view text, uint32_t codePage) {
    // The size is passed along, so no ending null is needed or counted, and an empty text gives an
    // empty result.
    int size = static_cast<int>(text.size());
    int length = MultiByteToWideChar(codePage, 0, text.data(), size, nullptr, 0);
    std::wstring wide(length, L'\0');
    MultiByteToWideChar(codePage, 0, text.data(), size, wide.data(), length);
    return wide;
}

std::string WideToCodePage(std::wstring_view text, uint32_t codePage) {
    int size = static_cast<int>(text.size());
    int length = WideCharToMultiByte(codePage, 0, text.data(), size, nullptr, 0, nullptr, nullptr);
    std::string narrow(length, '\0');
    WideCharToMultiByte(codePage, 0, text.data(), size, narrow.data(), length, nullptr, nullptr);
    return narrow;
}

std::wstring Utf8ToWide(std::string_view text) {
    return CodePageToWide(text, CP_UTF8);
}
std::string WideToUtf8(std::wstring_view text) {
    return WideToCodePage(text, CP_UTF8);
}

namespace {

// Texts with several bytes a character are in the host's encoding, whatever Windows itself uses.
uint32_t TextCodePage() {
    // HostEncodingIndex must lie between 0 and 5: 1 gives 932, 5 gives UTF-8.
    constexpr uint32_t byEncodingIndex[] = {CP_ACP, 932, 949, 950, 936, CP_UTF8};
    return byEncodingIndex[textSettings.HostEncodingIndex];
}

}  // namespace

std::wstring TextToWide(const char* text) {
    return CodePageToWide(View(text), TextCodePage());
}
std::string WideToText(std::wstring_view text) {
    return WideToCodePage(text, TextCodePage());
}
