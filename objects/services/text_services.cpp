#include "objects/services/text_services.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

#include "base/encodings.h"
#include "base/strings.h"
#include "base/text.h"
#include "base/text_search.h"
#include "base/text_settings.h"
#include "base/utilities.h"

// ---- Texts ----

std::string_view SubString(TextBlock& text, int32_t start, int32_t end, bool isStrict) {
    const int32_t count = text.CountCharacters();
    start = std::max(start, 1);
    if (!isStrict) start = std::min(start, count);
    if (end > count || (end < 0 && !isStrict)) end = count;
    if (count == 0 || start > end) return {};
    return FindPiece(text, start - 1, end - start + 1);
}

int32_t CompareStrings(const char* a, const char* b, bool ignoresCase, int32_t count) {
    if (count < 0) count = INT32_MAX;
    return ignoresCase ? CompareTextNNoCase(a, b, count) : CompareTextN(a, b, count);
}

std::string ReverseString(std::string text) {
    ReverseTextInPlace(text.data(), static_cast<int32_t>(text.size()));
    return text;
}

namespace {

bool Contains(const char* characters, const char* character) {
    return FindCharForward(characters, character, TextMode::Exact);
}

}  // namespace

std::string RemoveLeading(const char* text, const char* characters) {
    while (*text && Contains(characters, text)) text = GetNextChar(text);
    return text;
}

// From the start, since from the end the second byte of a pair can look like a character.
std::string RemoveTrailing(const char* text, const char* characters) {
    const char* end = text;
    for (const char* p = end; *p;) {
        const bool stays = !Contains(characters, p);
        p = GetNextChar(p);
        if (stays) end = p;
    }
    return {text, end};
}

std::string RemoveChars(const char* text, const char* characters) {
    std::string rest;
    for (const char* p = text; *p; p = GetNextChar(p))
        if (!Contains(characters, p)) rest.append(p, GetCharByteLength(p));
    return rest;
}

std::string InsertString(TextBlock& text, std::string_view insert, int32_t position) {
    const int32_t count = text.CountCharacters();
    position = std::min(position, count);
    size_t at = 0;
    if (position >= 2)
        at = position == count ? text.length
                               : FindPiece(text, position - 1, 0).data() - text.Characters();
    std::string longer;
    longer.reserve(text.length + insert.size());
    return longer.append(text.View(), 0, at).append(insert).append(text.View(), at);
}

std::vector<std::string> ToStringList(std::string_view text, const char* delimiter) {
    if (!*delimiter) return {std::string(text)};
    return SplitText(text, {delimiter, GetCharByteLength(delimiter)}, true);
}

// Well-formed bytes come back as they were.
bool IsValidUtf8(std::string_view text) {
    return WideToUtf8(Utf8ToWide(text)) == text;
}

// ---- Characters as numbers ----

std::vector<int32_t> StringToCodes(const std::string& text) {
    std::vector<int32_t> codes;
    for (const char* p = text.c_str(); *p; p = GetNextChar(p))
        codes.push_back(static_cast<int32_t>(DecodeCharCode(p)));
    return codes;
}

std::string CodesToString(const std::vector<int32_t>& codes) {
    std::string text;
    for (int32_t code : codes) {
        char bytes[8];
        const size_t length = EncodeCharCode(static_cast<uint32_t>(code), bytes, sizeof bytes);
        const bool isUtf8 = textSettings.EncodingMode == EncodingModes::Utf8;
        if (!isUtf8 || IsValidUtf8({bytes, length})) text.append(bytes, length);
    }
    return text;
}

// ---- Numbers ----

namespace {

// 0.29 times 100 is a bit less than 29. What is that near to a whole or a half is taken as such.
double Times(double value, double factor) {
    constexpr double precision = 2 * std::numeric_limits<double>::epsilon();
    const double product = value * factor;
    const double halves = std::round(product * 2) / 2;
    return std::fabs(product - halves) <= std::fabs(product) * precision ? halves : product;
}

double ToDecimals(double value, int32_t digits, double (*toWhole)(double)) {
    constexpr double limit = 0x1p63;
    double factor = 1;
    for (int32_t i = 0; i < digits && factor < limit; ++i) factor *= 10;
    const double product = Times(value, factor);
    if (!(factor < limit && std::fabs(product) < limit)) return value;
    return toWhole(product) / factor + 0.0;  // and no -0
}

int32_t Radix(int32_t radix) {
    return std::clamp(radix, 2, 36);
}

}  // namespace

double RoundTo(double value, int32_t digits) {
    return ToDecimals(value, digits, [](double product) { return std::floor(product + 0.5); });
}
double TruncateTo(double value, int32_t digits) {
    return ToDecimals(value, digits, std::trunc);
}

std::string IntegerToString(int32_t value, int32_t radix) {
    return FormatIntInRadix(Radix(radix), value);
}
int32_t StringToInteger(std::string_view text, int32_t radix) {
    text.remove_prefix(std::min(text.find_first_not_of(" \t\r\n"), text.size()));
    if (text.starts_with('+')) text.remove_prefix(1);
    int64_t value = 0;
    const auto [end, error] =
        std::from_chars(text.data(), text.data() + text.size(), value, Radix(radix));
    if (error == std::errc::result_out_of_range)
        value = text.starts_with('-') ? INT64_MIN : INT64_MAX;
    // "FFFFFFFF" stands for the bits of -1.
    if (radix != 10 && value > INT32_MAX && value <= UINT32_MAX) return static_cast<int32_t>(value);
    return static_cast<int32_t>(std::clamp<int64_t>(value, INT32_MIN, INT32_MAX));
}
