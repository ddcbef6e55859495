#include "vm/binding/texts.h"

#include <algorithm>

#include "hostkit/encodings.h"

namespace {

constexpr char16_t HostHardSpace = 0x11;
constexpr char16_t NoBreakSpace = 0xA0;

// A byte that the other character set lacks maps to 0 and is dropped.
std::string MapUpperHalf(std::string_view text, uint8_t (*map)(uint8_t)) {
    std::string mapped;
    for (const char c : text) {
        const auto byte = static_cast<uint8_t>(c);
        const uint8_t other = byte < 0x80 ? byte : map(byte);
        if (other) mapped += static_cast<char>(other);
    }
    return mapped;
}

// Most texts are names, and the same in every code page.
template <class Text>
bool IsAscii(const Text& text) {
    return std::ranges::none_of(text, [](auto c) { return static_cast<uint16_t>(c) >= 0x80; });
}

std::u16string ToUtf16(std::string_view text, const VmTextSettings& settings) {
    if (IsAscii(text)) return {text.begin(), text.end()};
    const std::wstring wide =
        settings.isFrameRoman
            ? CodePageToWide(MapUpperHalf(text, FrameRomanToAnsiByte), settings.codePage)
            : CodePageToWide(text, settings.codePage);
    return {wide.begin(), wide.end()};
}

}  // namespace

std::u16string ToVmText(std::string_view text, const VmTextSettings& settings) {
    std::u16string converted = ToUtf16(text, settings);
    std::ranges::replace(converted, HostHardSpace, NoBreakSpace);
    return converted;
}

std::string FromVmText(std::u16string_view text, const VmTextSettings& settings) {
    if (IsAscii(text)) return {text.begin(), text.end()};
    const std::string converted =
        WideToCodePage(std::wstring(text.begin(), text.end()), settings.codePage);
    return settings.isFrameRoman ? MapUpperHalf(converted, AnsiToFrameRomanByte) : converted;
}
