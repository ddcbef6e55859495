#include "base/escapes.h"

#include <cstdint>

#include "base/encodings.h"
#include "base/numbers.h"

namespace {

constexpr std::string_view Letters = "abfnrtv", Controls = "\a\b\f\n\r\t\v";

bool IsOctal(char character) {
    return character >= '0' && character <= '7';
}

}  // namespace

char ControlOfEscape(char letter) {
    const size_t control = Letters.find(letter);
    return control == Letters.npos ? '\0' : Controls[control];
}

namespace {

// Reads what follows a backslash.
char ReadEscape(std::string_view text, size_t& at) {
    if (at == text.size()) return 0;
    if (IsOctal(text[at])) {
        int value = 0;
        for (int digits = 0; digits < 3 && at < text.size() && IsOctal(text[at]); ++digits)
            value = value * 8 + text[at++] - '0';
        return static_cast<char>(value);
    }
    const char letter = text[at++];
    if (letter == 'x') {
        int value = 0;
        for (int digits = 0; digits < 2 && at < text.size() && HexDigitValue(text[at]) >= 0;
             ++digits)
            value = value * 16 + HexDigitValue(text[at++]);
        return static_cast<char>(value);
    }
    const char control = ControlOfEscape(letter);
    return control ? control : letter;
}

}  // namespace

void UnescapeText(std::string& text, uint32_t codePage) {
    std::string plain;
    for (size_t at = 0; at < text.size();) {
        if (text[at] == '\\') {
            plain += ReadEscape(text, ++at);
            continue;
        }
        const std::string_view rest = std::string_view(text).substr(at);
        const size_t length = FirstCharacterLength(rest, codePage);
        plain += rest.substr(0, length);
        at += length;
    }
    text = std::move(plain);
}

void UnescapeLowOctal(std::string& text) {
    for (size_t at = 0; (at = text.find("\\0", at)) != text.npos; ++at)
        if (at + 3 < text.size() && IsOctal(text[at + 2]) && IsOctal(text[at + 3]))
            text.replace(at, 4, 1,
                         static_cast<char>((text[at + 2] - '0') * 8 + text[at + 3] - '0'));
}

std::string EscapeText(std::string_view text, QuoteMarks quotes) {
    std::string escaped;
    for (const char character : text) {
        const size_t control = Controls.find(character);
        const bool isQuote = character == '\'' || character == '"';
        const auto code = static_cast<uint8_t>(character);
        if (control != Controls.npos)
            (escaped += '\\') += Letters[control];
        else if (character == '\\' || (isQuote && quotes == QuoteMarks::Escape))
            (escaped += '\\') += character;
        else if (code < 32)
            for (const int part : {-1, code >> 6, code >> 3 & 7, code & 7})
                escaped += part < 0 ? '\\' : static_cast<char>('0' + part);
        else
            escaped += character;
    }
    return escaped;
}
