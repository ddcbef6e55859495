#include "base/windows_text.h"

#include <algorithm>

#include "base/encodings.h"
#include "base/utf8.h"
#include "base/windows_api.h"

namespace {

// Windows itself may run in UTF-8. Then the code page is the one that the user's country had.
uint32_t OldCodePage() {
    if (GetACP() != CP_UTF8) return GetACP();
    DWORD codePage = 0;
    GetLocaleInfoW(LOCALE_USER_DEFAULT, LOCALE_IDEFAULTANSICODEPAGE | LOCALE_RETURN_NUMBER,
                   reinterpret_cast<LPWSTR>(&codePage), sizeof codePage / sizeof(wchar_t));
    return codePage ? codePage : 1252;
}

bool IsAscii(char byte) {
    return static_cast<uint8_t>(byte) < 0x80;
}

std::optional<std::string> InCodePage(std::string_view utf8, uint32_t codePage) {
    const std::wstring wide = Utf8ToWide(utf8);
    std::string bytes = WideToCodePage(wide, codePage);
    if (CodePageToWide(bytes, codePage) != wide) return {};
    return bytes;
}

}  // namespace

std::string ReadAsUtf8(std::string_view bytes) {
    if (IsUtf8(bytes)) return std::string(bytes);
    const uint32_t codePage = OldCodePage();
    std::string text;
    while (!bytes.empty()) {
        size_t length = std::ranges::find_if_not(bytes, IsAscii) - bytes.begin();
        text += bytes.substr(0, length);
        bytes.remove_prefix(length);
        if (bytes.empty()) break;
        // Two old letters can look like one in UTF-8: a sharp s before a quotation mark. But that
        // one is of another alphabet then.
        length = FirstUtf8Character(bytes).length;
        const std::string_view letter = bytes.substr(0, length);
        if (length > 1 && InCodePage(letter, codePage)) {
            text += letter;
        } else {
            length = FirstCharacterLength(bytes, codePage);
            text += WideToUtf8(CodePageToWide(bytes.substr(0, length), codePage));
        }
        bytes.remove_prefix(length);
    }
    return text;
}

std::optional<std::string> InWindowsCodePage(std::string_view utf8) {
    std::optional<std::string> bytes = InCodePage(utf8, OldCodePage());
    return bytes && ReadAsUtf8(*bytes) == utf8 ? bytes : std::nullopt;
}
