#include "engine/run/literals.h"

#include <algorithm>
#include <cctype>

#include "core/numbers.h"
#include "core/strings.h"
#include "core/text.h"
#include "core/utilities.h"

namespace {

bool IsNumber(std::string_view text) {
    return !text.empty() &&
           std::all_of(text.begin(), text.end(), [](char c) { return IsDigit(c) || c == '.'; });
}

bool ReadNumber(EVarData& slot, const std::string& text) {
    if (!IsNumber(text)) return false;
    if (text.find('.') == std::string::npos)
        SetOrThrow(slot, MakeResultInteger, ParseInteger(text.c_str()));
    else
        SetOrThrow(slot, MakeResultReal, ParseReal(text.c_str()));
    return true;
}

// `1.5cm`
bool ReadMeasurement(EVarData& slot, const std::string& text) {
    uint32_t suffix = 0;
    if (!FindUnitSuffix(text, &suffix) || !IsNumber(text.substr(0, text.size() - suffix)))
        return false;
    DPKTSTR measured;
    ParseMetricWithUnit(text.c_str(), &measured);
    SetOrThrow(slot, MakeResultMetric, measured.value.metric);
    return true;
}

// `0FFh`, `101b`, `17o`, and `65s` for the character of that code.
bool ReadBasedNumber(EVarData& slot, const std::string& text) {
    if (!IsDigit(text[0]) || text.find('.') != std::string::npos) return false;
    const std::string_view digits(text.data(), text.size() - 1);
    uint32_t radix = 0;
    switch (UpperCase(text.back())) {
        case 'S': {
            char character[8] = "";
            EncodeCharCode(ParseIntInRadix(10, digits), character, sizeof character);
            SetOrThrow(slot, MakeResultString, static_cast<const char*>(character));
            return true;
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
            return false;
    }
    SetOrThrow(slot, MakeResultInteger, static_cast<int32_t>(ParseIntInRadix(radix, digits)));
    return true;
}

}  // namespace

bool ReadLiteral(EVarData& slot, const ScriptToken& token) {
    if (token.kind == TokenKind::String) {
        SetOrThrow(slot, MakeResultString, token.text.c_str());
        return true;
    }
    if (std::isalpha(static_cast<unsigned char>(token.text[0]))) return false;
    return ReadNumber(slot, token.text) || ReadMeasurement(slot, token.text) ||
           ReadBasedNumber(slot, token.text);
}
