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

// A sharp s before a quotation mark is the one old letter that often looks newer: like one of N'Ko.
size_t Utf8Length(std::string_view bytes) {
    return bytes[0] == '\xDF' ? 1 : std::max<size_t>(FirstUtf8Character(bytes).length, 1);
}

// How many more letters are in UTF-8 than from before.
int32_t CountMoreUtf8(std::string_view bytes) {
    int32_t more = 0;
    while (!bytes.empty()) {
        const size_t length = Utf8Length(bytes);
        if (!IsAscii(bytes[0])) more += length > 1 ? 1 : -1;
        bytes.remove_prefix(length);
    }
    return more;
}

// Arrows, dashes and the like. Old letters hardly ever look like one: it would be an accented
// letter with two signs behind it.
bool HasSign(std::string_view bytes) {
    for (; !bytes.empty(); bytes.remove_prefix(1)) {
        const uint32_t code = FirstUtf8Character(bytes).code;
        if (code >= 0x2000 && code < 0x2800) return true;
    }
    return false;
}

// Old letters can look like one in UTF-8. But in an old line that one is of another alphabet then,
// or the letters beside it are old.
bool IsNewInOldLine(std::string_view letters, uint32_t codePage) {
    return IsUtf8(letters) && (HasSign(letters) || InCodePage(letters, codePage));
}

void AppendLine(std::string& text, std::string_view line, bool isOld, uint32_t codePage) {
    while (!line.empty()) {
        size_t length = std::ranges::find_if_not(line, IsAscii) - line.begin();
        text += line.substr(0, length);
        line.remove_prefix(length);
        if (line.empty()) break;
        length = isOld ? std::ranges::find_if(line, IsAscii) - line.begin() : Utf8Length(line);
        const std::string_view letters = line.substr(0, length);
        const bool isUtf8 = isOld ? IsNewInOldLine(letters, codePage) : letters.size() > 1;
        if (isUtf8) {
            text += letters;
        } else {
            length = 0;
            do length += FirstCharacterLength(line.substr(length), codePage);
            while (isOld && length < line.size() && !IsAscii(line[length]));
            text += WideToUtf8(CodePageToWide(line.substr(0, length), codePage));
        }
        line.remove_prefix(length);
    }
}

}  // namespace

std::string ReadAsUtf8(std::string_view bytes) {
    if (IsUtf8(bytes)) return std::string(bytes);
    const uint32_t codePage = OldCodePage();
    const bool isOldText = CountMoreUtf8(bytes) <= 0;
    std::string text;
    while (!bytes.empty()) {
        const std::string_view line =
            bytes.substr(0, std::min(bytes.find('\n'), bytes.size() - 1) + 1);
        const bool isNew = isOldText ? IsUtf8(line) && HasSign(line) : CountMoreUtf8(line) >= 0;
        AppendLine(text, line, !isNew, codePage);
        bytes.remove_prefix(line.size());
    }
    return text;
}

std::optional<std::string> InWindowsCodePage(std::string_view utf8) {
    std::optional<std::string> bytes = InCodePage(utf8, OldCodePage());
    return bytes && ReadAsUtf8(*bytes) == utf8 ? bytes : std::nullopt;
}
