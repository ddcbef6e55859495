#include "engine/run/literals.h"

#include <algorithm>
#include <cctype>

#include "base/numbers.h"
#include "base/strings.h"
#include "base/text.h"
#include "base/utilities.h"

namespace {

bool IsNumber(std::string_view text) {
    return !text.empty() &&
           std::all_of(text.begin(), text.end(), [](char c) { return IsDigit(c) || c == '.'; });
}

std::optional<Value> ReadNumber(const std::string& text) {
    if (!IsNumber(text)) return {};
    if (text.find('.') == std::string::npos) return Value(ParseInteger(text.c_str()));
    return Value(ParseReal(text.c_str()));
}

// `1.5cm`
std::optional<Value> ReadMeasurement(const std::string& text) {
    uint32_t suffix = 0;
    HostMetric metric = 0;
    if (!FindUnitSuffix(text, &suffix) || !IsNumber(text.substr(0, text.size() - suffix)) ||
        !ParseMetricWithUnit(text, &metric))
        return {};
    return Value::Metric(metric);
}

// `0FFh`, `101b`, `17o`, and `65s` for the character of that code.
std::optional<Value> ReadBasedNumber(const std::string& text) {
    if (!IsDigit(text[0]) || text.find('.') != std::string::npos) return {};
    const std::string_view digits(text.data(), text.size() - 1);
    uint32_t radix = 0;
    switch (UpperCase(text.back())) {
        case 'S': {
            char character[8] = "";
            EncodeCharCode(ParseIntInRadix(10, digits), character, sizeof character);
            return Value(static_cast<const char*>(character));
        }
        case 'H':
            radix = 16;
            break;
        case 'B':
            radix = 2;
            break;
        case 'O':
            radix = 8;
            break;
        default:
            return {};
    }
    return Value(static_cast<int32_t>(ParseIntInRadix(radix, digits)));
}

}  // namespace

std::optional<Value> MakeLiteral(const ScriptToken& token) {
    if (token.kind == ScriptToken::String) return Value(token.text);
    if (std::isalpha(static_cast<unsigned char>(token.text[0]))) return {};
    std::optional<Value> literal = ReadNumber(token.text);
    if (!literal) literal = ReadMeasurement(token.text);
    if (!literal) literal = ReadBasedNumber(token.text);
    return literal;
}
