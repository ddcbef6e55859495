#include "standin/framemaker/structured/xml_characters.h"

#include <algorithm>
#include <charconv>

#include "base/strings.h"
#include "hostkit/encodings.h"
#include "standin/framemaker/documents/characters.h"

namespace framemaker {

namespace {

// Characters that the host writes as control characters in every encoding.
struct Control {
    char byte;
    char32_t character;
};
constexpr Control controls[] = {
    {0x04, 0x00AD},                // hyphen that shows at the end of a line
    {0x08, '\t'},   {0x09, '\n'},  // a line ends, the paragraph goes on
    {0x10, 0x2007}, {0x11, 0x00A0}, {0x12, 0x2009}, {0x13, 0x2002}, {0x14, 0x2003}, {0x15, 0x2011},
};

std::u32string Decode(std::string_view utf8) {
    std::u32string characters;
    for (wchar_t unit : HostTextToWide(utf8, HostEncoding::Utf8)) {
        if (unit >= 0xDC00 && unit < 0xE000 && !characters.empty())
            characters.back() = 0x10000 + ((characters.back() - 0xD800) << 10) + (unit - 0xDC00);
        else
            characters += unit;
    }
    return characters;
}

std::wstring Wide(char32_t character) {
    if (character < 0x10000) return {static_cast<wchar_t>(character)};
    character -= 0x10000;
    return {static_cast<wchar_t>(0xD800 + (character >> 10)),
            static_cast<wchar_t>(0xDC00 + (character & 0x3FF))};
}

void AppendUtf8(std::string& text, char32_t character) {
    if (character < 0x80)
        text += static_cast<char>(character);
    else
        text += HostTextFromWide(Wide(character), HostEncoding::Utf8);
}

// Empty when the encoding lacks it.
std::string Encode(char32_t character, uint32_t encoding) {
    for (const Control& control : controls)
        if (control.character == character) return {control.byte};
    if (character < 0x80) return {static_cast<char>(character)};
    const std::wstring wide = Wide(character);
    std::string text = HostTextFromWide(wide, encoding);
    return encoding == HostEncoding::Utf8 || HostTextToWide(text, encoding) == wide ? text : "";
}

char32_t FromControl(char32_t character) {
    for (const Control& control : controls)
        if (static_cast<char32_t>(control.byte) == character) return control.character;
    return character;
}

// No XML can hold the others.
bool IsInXml(char32_t character) {
    return (character >= 0x20 || character == '\t' || character == '\n') &&
           (character < 0xD800 || character > 0xDFFF) && character != 0xFFFE && character != 0xFFFF;
}

std::string Reference(char character) {
    switch (character) {
        case '&':
            return "&amp;";
        case '<':
            return "&lt;";
        case '>':
            return "&gt;";
        case '"':
            return "&quot;";
        default:
            return "&#" + std::to_string(character) + ';';
    }
}

std::string Escape(std::string_view text, std::string_view markup) {
    std::string xml;
    for (char32_t character : UnicodeOf(text)) {
        character = FromControl(character);
        if (!IsInXml(character)) continue;
        if (character < 0x80 && markup.find(static_cast<char>(character)) != markup.npos)
            xml += Reference(static_cast<char>(character));
        else
            AppendUtf8(xml, character);
    }
    return xml;
}

// The characters that were kept as references.
std::string RestoreReferences(std::string xml, std::string_view begin) {
    for (size_t at = xml.find(begin); at != xml.npos; at = xml.find(begin, at + 1)) {
        const char* digits = xml.data() + at + begin.size();
        uint32_t character = 0;
        auto [end, error] = std::from_chars(digits, xml.data() + xml.size(), character, 16);
        if (error != std::errc() || *end != ';' || character < 0x80 || !IsInXml(character))
            continue;
        std::string restored;
        AppendUtf8(restored, character);
        xml.replace(at, end + 1 - (xml.data() + at), restored);
    }
    return xml;
}

uint32_t CodePageOf(std::string_view name) {
    constexpr struct {
        const char* begin;
        uint32_t base;  // the number behind the name is added
    } families[] = {{"windows-", 0}, {"cp", 0}, {"iso-8859-", 28590}};
    constexpr struct {
        const char* name;
        uint32_t page;
    } pages[] = {{"shift_jis", 932}, {"gb2312", 936},     {"gbk", 936},     {"euc-kr", 949},
                 {"big5", 950},      {"us-ascii", 20127}, {"koi8-r", 20866}};
    for (auto& page : pages)
        if (EqualNoCase(name, page.name)) return page.page;
    for (auto& family : families) {
        const std::string_view begin = family.begin;
        if (!EqualNoCase(name.substr(0, begin.size()), begin)) continue;
        uint32_t number = 0;
        std::from_chars(name.data() + begin.size(), name.data() + name.size(), number);
        return number ? family.base + number : 0;
    }
    return 0;
}

std::string_view DeclaredEncoding(std::string_view bytes) {
    if (!bytes.starts_with("<?xml")) return {};
    std::string_view declaration = bytes.substr(0, bytes.find("?>"));
    size_t at = declaration.find("encoding");
    if (at == declaration.npos) return {};
    declaration.remove_prefix(at);
    const size_t quote = declaration.find_first_of("\"'");
    if (quote == declaration.npos) return {};
    const size_t end = declaration.find(declaration[quote], quote + 1);
    return end == declaration.npos ? std::string_view()
                                   : declaration.substr(quote + 1, end - quote - 1);
}

}  // namespace

std::string NameFromXml(std::string_view utf8) {
    std::string name;
    const uint32_t encoding = TextEncoding();
    for (char32_t character : Decode(utf8)) {
        const std::string text = Encode(character, encoding);
        name += text.empty() ? '&' + ReferenceName(character) + ';' : text;
    }
    return name;
}

std::vector<TextPiece> SplitText(std::string_view utf8) {
    std::vector<TextPiece> pieces(1);
    const uint32_t encoding = TextEncoding();
    for (char32_t character : Decode(utf8)) {
        const std::string text = Encode(character, encoding);
        if (text.empty()) {
            pieces.push_back({"", character});
            pieces.emplace_back();
        }
        pieces.back().text += text;
    }
    std::erase_if(pieces,
                  [](const TextPiece& piece) { return piece.text.empty() && !piece.character; });
    return pieces;
}

std::string ReferenceName(char32_t character) {
    char digits[8];
    char* end = std::to_chars(digits, std::end(digits), static_cast<uint32_t>(character), 16).ptr;
    return "#x" + std::string(digits, end);
}

std::string TextToXml(std::string_view text) {
    return Escape(text, "&<>");
}

std::string ValueToXml(std::string_view text) {
    return RestoreReferences(Escape(text, "&<>\"\n\t"), "&amp;#x");
}

std::string EntityToXml(std::string_view text) {
    return RestoreReferences(Escape(text, "&<>\"\n\t%"), "&amp;#x");
}

std::string TextToUtf8(std::string_view text) {
    std::string utf8;
    for (char32_t character : UnicodeOf(text)) AppendUtf8(utf8, FromControl(character));
    return utf8;
}

std::string NameToXml(std::string_view text) {
    return RestoreReferences(Escape(text, ""), "&#x");
}

std::string DocTypeToXml(const std::string& name, std::string_view publicId,
                         std::string_view systemId, const std::string& subset) {
    std::string xml = "<!DOCTYPE " + name;
    const std::string system = " \"" + ValueToXml(systemId) + '"';
    if (!publicId.empty())
        xml += " PUBLIC \"" + ValueToXml(publicId) + '"' + system;
    else if (!systemId.empty())
        xml += " SYSTEM" + system;
    return xml + (subset.empty() ? "" : " [" + subset + "]") + '>';
}

std::string RestoreEntities(std::string xml, std::string_view names) {
    constexpr std::string_view begin = "&amp;";
    for (size_t at = xml.find(begin); at != xml.npos; at = xml.find(begin, at + 1)) {
        const size_t name = at + begin.size();
        const size_t end = xml.find(';', name);
        if (end == xml.npos) break;
        if (names.find(' ' + NameFromXml(xml.substr(name, end - name)) + ' ') != names.npos)
            xml.erase(at + 1, begin.size() - 1);
    }
    return xml;
}

bool IsXmlName(std::string_view name) {
    auto isBegin = [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_' || c == ':' || c < 0;
    };
    return !name.empty() && isBegin(name[0]) && std::ranges::all_of(name, [&](char c) {
        return isBegin(c) || (c >= '0' && c <= '9') || c == '-' || c == '.';
    });
}

std::string FileToUtf8(std::string_view bytes) {
    if (bytes.starts_with("\xEF\xBB\xBF")) return std::string(bytes.substr(3));
    const bool isBigEndian = bytes.starts_with("\xFE\xFF");
    if (isBigEndian || bytes.starts_with("\xFF\xFE")) {
        std::wstring wide;
        for (size_t i = 2; i + 1 < bytes.size(); i += 2) {
            const auto first = static_cast<uint8_t>(bytes[i]);
            const auto second = static_cast<uint8_t>(bytes[i + 1]);
            wide += static_cast<wchar_t>(isBigEndian ? first << 8 | second : second << 8 | first);
        }
        return HostTextFromWide(wide, HostEncoding::Utf8);
    }
    const uint32_t page = CodePageOf(DeclaredEncoding(bytes));
    if (!page) return std::string(bytes);
    return HostTextFromWide(CodePageToWide(bytes, page), HostEncoding::Utf8);
}

}  // namespace framemaker
