#include "hostkit/encodings.h"

#include <windows.h>

#include <optional>

namespace {

template <uint8_t (*Map)(uint8_t)>
std::string MapBytes(std::string_view text) {
    std::string mapped(text);
    for (char& byte : mapped) byte = static_cast<char>(Map(static_cast<uint8_t>(byte)));
    return mapped;
}

constexpr const char* Names[] = {
    "FrameRoman", "JISX0208.ShiftJIS", "KSC5601-1992", "BIG5", "GB2312-80.EUC", "UTF-8",
};

constexpr AcceptedEncoding Accepted[] = {
    {"FrameRoman", "FrameRoman"},
    {"Japanese", "JISX0208.ShiftJIS"},
    {"JISX0208.ShiftJIS", "JISX0208.ShiftJIS"},
    {"TradChinese", "BIG5"},
    {"BIG5", "BIG5"},
    {"SimpChinese", "GB2312-80.EUC"},
    {"GB2312-80.EUC", "GB2312-80.EUC"},
    {"Korean", "KSC5601-1992"},
    {"KSC5601-1992", "KSC5601-1992"},
    {"UTF8", "UTF-8"},
    {"UTF-8", "UTF-8"},
};

bool IsSameName(std::string_view name, std::string_view other) {
    return name.size() == other.size() && _strnicmp(name.data(), other.data(), name.size()) == 0;
}

struct CodePage {
    uint32_t encoding;
    uint32_t codePage;
};
constexpr CodePage CodePages[] = {
    {HostEncoding::FrameRoman, 1252},
    {1, 28591},
    {2, 20127},
    {HostEncoding::Ansi, CP_ACP},
    {4, 10000},
    {5, 50220},
    {HostEncoding::Japanese, 932},
    {7, 20932},
    {HostEncoding::TraditionalChinese, 950},
    {9, 20000},
    {HostEncoding::SimplifiedChinese, 936},
    {11, 52936},
    {HostEncoding::Korean, 949},
    {HostEncoding::Utf8, CP_UTF8},
};

std::optional<uint32_t> CodePageOf(uint32_t encoding) {
    for (CodePage row : CodePages)
        if (row.encoding == encoding && (row.codePage == CP_ACP || IsValidCodePage(row.codePage)))
            return row.codePage;
    return {};
}

bool IsConvertible(uint32_t encoding) {
    return encoding == HostEncoding::Utf16 || CodePageOf(encoding);
}

uint32_t fileNameEncoding = HostEncoding::FrameRoman;

}  // namespace

std::span<const char* const> HostEncodingNames() {
    return Names;
}

int32_t HostFindEncoding(std::string_view name) {
    for (size_t i = 0; i < std::size(Names); ++i)
        if (IsSameName(Names[i], name)) return static_cast<int32_t>(i);
    return -1;
}

std::span<const AcceptedEncoding> AcceptedEncodings() {
    return Accepted;
}

const char* FindAcceptedEncoding(std::string_view accepted) {
    for (const AcceptedEncoding& encoding : Accepted)
        if (IsSameName(encoding.accepted, accepted)) return encoding.name;
    return nullptr;
}

std::wstring CodePageToWide(std::string_view text, uint32_t codePage) {
    int size = static_cast<int>(text.size());
    std::wstring wide(MultiByteToWideChar(codePage, 0, text.data(), size, nullptr, 0), L'\0');
    MultiByteToWideChar(codePage, 0, text.data(), size, wide.data(), static_cast<int>(wide.size()));
    return wide;
}

std::string WideToCodePage(std::wstring_view text, uint32_t codePage) {
    auto convert = [&](char* bytes, size_t room) {
        return WideCharToMultiByte(codePage, 0, text.data(), static_cast<int>(text.size()), bytes,
                                   static_cast<int>(room), nullptr, nullptr);
    };
    std::string narrow(convert(nullptr, 0), '\0');
    convert(narrow.data(), narrow.size());
    return narrow;
}

uint32_t WindowsCodePage(uint32_t encoding) {
    return CodePageOf(encoding).value_or(CP_ACP);
}

size_t FirstCharacterLength(std::string_view text, uint32_t codePage) {
    const auto byte = static_cast<uint8_t>(text[0]);
    // A line end, a quotation mark or a semicolon is no second byte: that was a letter of another
    // code page.
    constexpr uint32_t johab = 1361;
    const uint8_t leastSecond = codePage == johab ? 0x31 : 0x40;
    const bool hasSecond = text.size() > 1 && static_cast<uint8_t>(text[1]) >= leastSecond;
    return byte >= 0x80 && hasSecond && IsDBCSLeadByteEx(codePage, byte) ? 2 : 1;
}

std::wstring HostTextToWide(std::string_view text, uint32_t encoding) {
    const uint32_t codePage = WindowsCodePage(encoding);
    return encoding == HostEncoding::FrameRoman
               ? CodePageToWide(MapBytes<FrameRomanToAnsiByte>(text), codePage)
               : CodePageToWide(text, codePage);
}

std::string HostTextFromWide(std::wstring_view text, uint32_t encoding) {
    const std::string narrow = WideToCodePage(text, WindowsCodePage(encoding));
    return encoding == HostEncoding::FrameRoman ? MapBytes<AnsiToFrameRomanByte>(narrow) : narrow;
}

std::string HostConvertText(std::string_view text, uint32_t from, uint32_t to) {
    if (from == to || !IsConvertible(from) || !IsConvertible(to)) return std::string(text);
    if (from == HostEncoding::FrameRoman && to == HostEncoding::Ansi)
        return MapBytes<FrameRomanToAnsiByte>(text);
    if (from == HostEncoding::Ansi && to == HostEncoding::FrameRoman)
        return MapBytes<AnsiToFrameRomanByte>(text);
    std::wstring wide;
    if (from == HostEncoding::Utf16) {
        wide.resize(text.size() / sizeof(wchar_t));
        text.copy(reinterpret_cast<char*>(wide.data()), wide.size() * sizeof(wchar_t));
    } else {
        wide = HostTextToWide(text, from);
    }
    if (to != HostEncoding::Utf16) return HostTextFromWide(wide, to);
    return {reinterpret_cast<const char*>(wide.data()), wide.size() * sizeof(wchar_t)};
}

void HostSetFileNameEncoding(uint32_t encoding) {
    fileNameEncoding = encoding;
}
uint32_t HostFileNameEncoding() {
    return fileNameEncoding;
}
