/*
 * Trims, splits, replaces and maps texts, converts integers in a given radix, and turns
 * measurements into metric units. Measurements go through SplitMeasurement, which finds the unit
 * at the end with FindUnitSuffix and hands on the number before it. ParseMetricWithUnit multiplies
 * the two, and IsBrokenMeasurement looks for something left over behind the number.
 */
#include "base/utilities.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/numbers.h"
#include "base/strings.h"
#include "base/text.h"
#include "hostkit/metrics.h"

// ---- Texts ----

std::string_view TrimBlanks(std::string_view text, bool leading, bool trailing) {
    // In a text of nothing but blanks both searches fail. The minimum turns that into the whole
    // length, and in the next step npos + 1 is 0, so the text becomes empty either way.
    if (leading) text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    if (trailing) text = text.substr(0, text.find_last_not_of(' ') + 1);
    return text;
}

HostStringList SplitAtChar(const char* text, char delimiter, bool skipLeadingBlanks) {
    const char separator[] = {delimiter, '\0'};
    HostStringList list;
    SplitDelimitedText(&list, text, separator, skipLeadingBlanks);
    return list;
}

HostStringList SplitCommandLine(const char* text) {
    std::vector<std::string> words;
    std::string_view rest = TrimBlanks(View(text), true, false);
    while (!rest.empty()) {
        bool isQuoted = rest.front() == '"';
        if (isQuoted) rest.remove_prefix(1);
        // A quote ends an unquoted word as a blank does: ab"c d" gives ab and c d. An unclosed
        // quote takes the rest, which is why the step below is limited to what is left.
        std::string_view word = rest.substr(0, rest.find_first_of(isQuoted ? "\"" : " \""));
        words.emplace_back(word);
        rest.remove_prefix(std::min(word.size() + isQuoted, rest.size()));
        rest = TrimBlanks(rest, true, false);
    }
    return MakeHostStringList(words);
}

void ReplaceAllOccurrences(std::string& text, std::string_view pattern,
                           std::string_view replacement) {
    if (pattern.empty()) return;
    std::string result;
    size_t from = 0;
    for (size_t at; (at = FindInText(text, pattern, from)) != std::string::npos;
         from = at + pattern.size()) {
        result.append(text, from, at - from);
        result += replacement;
    }
    // Exchanges the part up to the end of the last match; the tail stays. With X replaced by YY,
    // "aXbXc" has from at 4 and result "aYYbYY", and keeps its c. Without a match both are empty
    // and nothing changes.
    text.replace(0, from, result);
}

// Here n counts bytes, not characters, and a negative one means the whole text.
char* StrNDup(const char* text, int32_t n) {
    if (!text || n < 0) return StrDup(text);
    return StrDup(View(text).substr(0, n));
}

namespace {

// Only where a byte is a character.
template <class Map>
void MapInPlace(char* text, Map map) {
    // In double-byte encodings a second byte can have the value of a letter; mapping it would make
    // another character.
    for (; text && *text; text += GetCharByteLength(text))
        if (GetCharByteLength(text) == 1) *text = map(*text);
}

}  // namespace

void UpperCaseInPlace(char* text) {
    MapInPlace(text, UpperCase);
}
void LowerCaseInPlace(char* text) {
    MapInPlace(text, FoldCase);
}
void ReplaceCharInPlace(char* text, char from, char to) {
    MapInPlace(text, [=](char character) { return character == from ? to : character; });
}

void ConvertSlashesToBackslashes(char* text) {
    ReplaceCharInPlace(text, '/', '\\');
}

// ---- Numbers ----

namespace {

constexpr std::string_view RadixDigits = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";

}  // namespace

// Stops at the first character that is no digit below the radix: "129" in radix 8 gives 1 * 8 + 2
// = 10. Without any digit the value is 0.
uint32_t ParseIntInRadix(uint32_t radix, std::string_view text) {
    uint32_t value = 0;
    for (char character : text) {
        size_t digit = RadixDigits.find(UpperCase(character));
        if (digit >= radix || digit == std::string_view::npos) break;
        value = value * radix + static_cast<uint32_t>(digit);
    }
    return value;
}

std::string FormatIntInRadix(uint32_t radix, int64_t value) {
    // Radix 0 would divide by zero below, and radix 1 would never come to an end.
    if (radix < 2 || radix > RadixDigits.size()) return {};
    std::string digits;
    // Negated as unsigned, since the lowest int64_t has no positive counterpart.
    uint64_t rest = value < 0 ? -static_cast<uint64_t>(value) : value;
    // Runs once even for 0. The digits come lowest first, so the sign is added last and everything
    // is turned round.
    do {
        digits += RadixDigits[rest % radix];
        rest /= radix;
    } while (rest);
    if (value < 0) digits += '-';
    std::reverse(digits.begin(), digits.end());
    return digits;
}

// ---- Measurement units ----

double MetricToPoints(HostMetric metric) {
    return HostMetricToPoints(metric);
}
HostMetric PointsToMetric(double points) {
    return RealToInteger(points * HostOnePoint);
}

namespace {

struct MeasurementUnit {
    std::string_view name;
    HostMetric factor;
};

// The first name that fits counts.
constexpr MeasurementUnit MeasurementUnitTable[] = {
    {"INCH", 4718592}, {"IN", 4718592},  {"\"", 4718592}, {"PTS", 65536},     {"PT", 65536},
    {"POINTS", 65536}, {"POINT", 65536}, {"MM", 185771},  {"CM", 1857713},    {"PICA", 786432},
    {"DIDOT", 69977},  {"DD", 69977},    {"CC", 839724},  {"CICERO", 839724},
};

}  // namespace

HostMetric LookupUnitFactor(std::string_view name) {
    for (const MeasurementUnit& unit : MeasurementUnitTable)
        if (EqualNoCase(unit.name, name)) return unit.factor;
    return 0;
}

HostMetric FindUnitSuffix(std::string_view text, uint32_t* suffixLength) {
    for (const MeasurementUnit& unit : MeasurementUnitTable) {
        size_t length = unit.name.size();
        // The length is compared first, because the subtraction would wrap around.
        if (length > text.size() || !EqualNoCase(text.substr(text.size() - length), unit.name))
            continue;
        if (suffixLength) *suffixLength = static_cast<uint32_t>(length);
        return unit.factor;
    }
    if (suffixLength) *suffixLength = 0;
    return 0;
}

namespace {

// The number in front of the unit, and the unit; 0 without one.
std::pair<std::string, HostMetric> SplitMeasurement(std::string_view text) {
    constexpr const char* blanks = " \t\r\n";
    text = text.substr(0, text.find_last_not_of(blanks) + 1);
    uint32_t suffixLength = 0;
    const HostMetric unit = FindUnitSuffix(text, &suffixLength);
    text.remove_suffix(suffixLength);
    // Blanks before the unit go too: "3 cm " gives "3" and 1857713.
    return {std::string(text.substr(0, text.find_last_not_of(blanks) + 1)), unit};
}

}  // namespace

// Without a unit, the metric is left alone. Rounding matters for small values: at 65536 per point,
// a metric of 1 is written as 0.000015, which gives 0.98 here, and cutting that would make it 0.
bool ParseMetricWithUnit(std::string_view text, HostMetric* metric, int32_t decimals) {
    const auto [number, unit] = SplitMeasurement(text);
    if (!unit) return false;
    const double value = decimals == 0 ? ParseInteger(number.c_str()) : ParseReal(number.c_str());
    // With six decimals it was written from a metric, and becomes that again.
    const bool wasMetric = unit == HostOnePoint && number.size() - number.find('.') == 7;
    *metric = wasMetric ? RealToInteger(std::round(value * unit)) : RealToInteger(value * unit);
    return true;
}

bool IsBrokenMeasurement(std::string_view text) {
    const auto [number, unit] = SplitMeasurement(text);
    const char* end;
    ParseReal(number.c_str(), &end);
    const bool isPercentage = std::string_view(end) == "%";  // zooms are measurements, too
    // In "1/2in" the number stops before "/2", so the text is broken. "abc" doesn't begin with a
    // number and "12" has nothing behind it, so neither is.
    return end != number.c_str() && *end && !isPercentage;
}
