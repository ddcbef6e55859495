#include "base/numbers.h"

#include <algorithm>
#include <charconv>
#include <cstring>
#include <limits>

namespace {

// Past blanks and one sign.
const char* SkipSign(const char* text, bool* negative) {
    while (*text == ' ' || (*text >= '\t' && *text <= '\r')) ++text;
    *negative = *text == '-';
    return text + (*text == '-' || *text == '+');
}

// Of a number that no double can hold: is it too large, or too small? Its first digit that is not 0
// tells, with the exponent.
bool IsTooLarge(const char* number, const char* end) {
    const char* exponentSign =
        std::find_if(number, end, [](char c) { return c == 'e' || c == 'E'; });
    const char* point = std::find(number, exponentSign, '.');
    const char* first =
        std::find_if(number, exponentSign, [](char c) { return c >= '1' && c <= '9'; });
    int64_t exponent = exponentSign == end ? 0 : ParseInteger(exponentSign + 1);
    return exponent + (point - first) > 0;
}

}  // namespace

int32_t ParseInteger(const char* text) {
    if (!text) return 0;
    bool negative;
    constexpr int64_t beyond = int64_t{1} << 31;
    int64_t value = 0;
    for (text = SkipSign(text, &negative); IsDigit(*text); ++text)
        value = std::min(value * 10 + (*text - '0'), beyond);
    return static_cast<int32_t>(negative ? -value : std::min(value, beyond - 1));
}

double ParseReal(const char* text, const char** numberEnd) {
    if (numberEnd) *numberEnd = text;
    if (!text) return 0;
    bool negative;
    text = SkipSign(text, &negative);
    if (!IsDigit(*text) && *text != '.') return 0;
    double value = 0;
    auto [end, error] = std::from_chars(text, text + std::strlen(text), value);
    if (numberEnd && end != text) *numberEnd = end;
    if (error == std::errc::result_out_of_range)
        value = IsTooLarge(text, end) ? std::numeric_limits<double>::infinity() : 0;
    return negative ? -value : value;
}

uint32_t ParseDecimalDigits(const char* text) {
    uint32_t value = 0;
    for (; text && IsDigit(*text); ++text) value = value * 10 + static_cast<uint32_t>(*text - '0');
    return value;
}

int32_t RealToInteger(double value) {
    using Limits = std::numeric_limits<int32_t>;
    if (value >= Limits::max()) return Limits::max();
    return value > Limits::min() ? static_cast<int32_t>(value) : Limits::min();
}
