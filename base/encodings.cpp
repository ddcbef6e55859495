#include "base/encodings.h"

#include "base/strings.h"
#include "base/text.h"

std::wstring Utf8ToWide(std::string_view text) {
    return HostTextToWide(text, HostEncoding::Utf8);
}
std::string WideToUtf8(std::wstring_view text) {
    return HostTextFromWide(text, HostEncoding::Utf8);
}

std::wstring TextToWide(const char* text) {
    return HostTextToWide(View(text), GetRunConversionEncoding(true));
}
std::string WideToText(std::wstring_view text) {
    return HostTextFromWide(text, GetRunConversionEncoding(true));
}
