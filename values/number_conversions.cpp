// Values as numbers. A length counts in points when a plain number is wanted, and a plain number is
// taken as points when a length is wanted.
#include "base/format.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "base/utilities.h"
#include "values/converters.h"
#include "values/engine_services.h"
#include "values/type_table.h"

namespace {

// A value on its way to becoming a number, kept in the form it was found in until the caller says
// which kind of number it wants. `kind` tells which member of the union is set, and only that one
// may be read. A text is not copied: the pointer belongs to the value it came from, so a Number
// must not outlive that value.
struct Number {
    static Number Whole(int64_t whole) { return {.kind = Kind::Whole, .whole = whole}; }
    static Number Length(HostMetric length) { return {.kind = Kind::Length, .length = length}; }
    static Number Text(const char* text) { return {.kind = Kind::Text, .text = text}; }

    // Lengths and reals both go through AsReal, so a length is first turned into points and only
    // then into a whole number.
    int32_t AsInteger() const {
        switch (kind) {
            case Kind::Whole:
                // Keeps the low 32 bits: a whole number of 4294967295, which fits the 64-bit
                // member, comes out as -1.
                return static_cast<int32_t>(whole);
            case Kind::Text:
                return ParseInteger(text);
            default:
                return RealToInteger(AsReal());
        }
    }
    double AsReal() const {
        switch (kind) {
            case Kind::Whole:
                return static_cast<double>(whole);
            case Kind::Length:
                return MetricToPoints(length);
            case Kind::Text:
                return ParseReal(text);
            default:
                return real;
        }
    }
    // A length is handed on untouched, without a detour through floating-point points. A text
    // would be read here as a plain number with its unit ignored, which is why ReadMetric deals
    // with texts before it calls this.
    HostMetric AsMetric() const { return kind == Kind::Length ? length : PointsToMetric(AsReal()); }

    enum class Kind { Whole, Length, Real, Text } kind;
    union {
        int64_t whole;
        HostMetric length;
        double real;
        const char* text;
    };
};

// An empty list gives a zeroed item: 0 for numbers, position 0 for a tab, a null pointer for a
// list of strings. A string that is returned still belongs to the list.
template <class Item>
Item First(const HostList<Item>& list) {
    return list.count ? list.items[0] : Item{};
}

// How each type gives its number. Lists answer with their first item, points with their x, and
// ranges with the offset where they begin. A type without an entry yields a null function, which
// Read and ReadMetric take as "has no number"; a new type becomes convertible to all three kinds
// of number by an entry here.
constexpr TypeTable<Number (*)(const Value&)> numbers = {
    {DataType::Null, [](const Value&) { return Number::Whole(0); }},
    {DataType::Integer, [](const Value& value) { return Number::Whole(value.AsInteger()); }},
    {DataType::Real,
     [](const Value& value) { return Number{.kind = Number::Kind::Real, .real = value.AsReal()}; }},
    {DataType::Metric,
     [](const Value& value) { return Number::Length(value.As<DataType::Metric>()); }},
    {DataType::Tab,
     [](const Value& value) { return Number::Length(value.As<DataType::Tab>().position); }},
    {DataType::Point,
     [](const Value& value) { return Number::Length(value.As<DataType::Point>().x); }},
    {DataType::Metrics,
     [](const Value& value) { return Number::Length(First(value.As<DataType::Metrics>())); }},
    {DataType::Points,
     [](const Value& value) { return Number::Length(First(value.As<DataType::Points>()).x); }},
    {DataType::Tabs,
     [](const Value& value) { return Number::Length(First(value.As<DataType::Tabs>()).position); }},
    {DataType::String, [](const Value& value) { return Number::Text(value.Characters()); }},
    {DataType::Strings,
     [](const Value& value) { return Number::Text(First(value.As<DataType::Strings>())); }},
    {DataType::Ints,
     [](const Value& value) { return Number::Whole(First(value.As<DataType::Ints>())); }},
    {DataType::UBytes,
     [](const Value& value) { return Number::Whole(First(value.As<DataType::UBytes>())); }},
    {DataType::UInts,
     [](const Value& value) { return Number::Whole(First(value.As<DataType::UInts>())); }},
    {DataType::Id, [](const Value& value) { return Number::Whole(value.AsId().object); }},
    {DataType::TextLoc,
     [](const Value& value) {
         // The offset alone counts as the number; the object and the document are dropped.
         return Number::Whole(value.As<DataType::TextLoc>().location.offset);
     }},
    {DataType::TextRange,
     [](const Value& value) {
         return Number::Whole(value.As<DataType::TextRange>().range.begin.offset);
     }},
    {DataType::ElementLoc,
     [](const Value& value) {
         return Number::Whole(value.As<DataType::ElementLoc>().location.offset);
     }},
    {DataType::ElementRange,
     [](const Value& value) {
         return Number::Whole(value.As<DataType::ElementRange>().range.begin.offset);
     }},
};

// A text may name its unit.
HostMetric MetricOfText(THRSTR* run, const char* text) {
    // This only warns. The conversion goes on below, so the script still gets a length.
    if (IsBrokenMeasurement(View(text)))
        engineServices.warn(RunOrCurrent(run), FormatText("No number with a unit: %s", text));
    // Left unset on purpose: it is read only if the parser reports success and has filled it.
    HostMetric metric;
    // A text without a usable unit falls back to its plain number, taken as points, so "12" means
    // 12 points.
    return ParseMetricWithUnit(View(text), &metric) ? metric : PointsToMetric(ParseReal(text));
}

// Shared by the integer and the real conversion: the member function passed in decides which of
// the two is made. On false `*result` is left as it was, so callers must not read it then.
template <class Answer>
bool Read(const Value& value, Answer (Number::*as)() const, Answer* result) {
    const auto read = numbers[value.Type()];
    if (!read) return false;
    *result = (read(value).*as)();
    return true;
}

// Separate from Read because a text needs its unit looked at and a run to warn in, which
// Number::AsMetric has no access to. As with Read, false leaves the result unset.
bool ReadMetric(THRSTR* run, const Value& value, HostMetric* metric) {
    const auto read = numbers[value.Type()];
    if (!read) return false;
    const Number number = read(value);
    *metric =
        number.kind == Number::Kind::Text ? MetricOfText(run, number.text) : number.AsMetric();
    return true;
}

}  // namespace

bool ReadInteger(const Value& value, int32_t* number) {
    return Read(value, &Number::AsInteger, number);
}
bool ReadReal(const Value& value, double* number) {
    return Read(value, &Number::AsReal, number);
}

Result ConvertToInteger(THRSTR*, const Value& value) {
    // Not initialised, since it is used only when ReadInteger has returned true.
    int32_t number;
    return ReadInteger(value, &number) ? Result(Value(number)) : NoSuchForm;
}
Result ConvertToReal(THRSTR*, const Value& value) {
    double number;
    return ReadReal(value, &number) ? Result(Value(number)) : NoSuchForm;
}
Result ConvertToMetric(THRSTR* run, const Value& value) {
    HostMetric metric;
    return ReadMetric(run, value, &metric) ? Result(Value::Metric(metric)) : NoSuchForm;
}

// ---- Tabs and points: themselves, the first of a list, or made at a length ----

static constexpr uint8_t LeftAligned = 1;

// A list with tabs in it gives its first tab whole, alignment included. An empty list falls
// through to ReadMetric, where First supplies position 0, so the result is a left-aligned tab at 0
// and not a failure.
Result ConvertToTab(THRSTR* run, const Value& value) {
    if (value.Is(DataType::Tabs) && value.As<DataType::Tabs>().count)
        return Value::CopyOf<DataType::Tab>(value.As<DataType::Tabs>().items[0]);
    HostTab tab{.position = 0, .alignment = LeftAligned};
    // Writes straight into the prepared tab, which keeps its left alignment.
    if (!ReadMetric(run, value, &tab.position)) return NoSuchForm;
    return Value::CopyOf<DataType::Tab>(tab);
}
// A single length serves for both coordinates: the number 12 becomes a point 12 points across and
// 12 points down. A list gives its first point with both coordinates intact, or the point 0, 0
// when it is empty.
Result ConvertToPoint(THRSTR* run, const Value& value) {
    if (value.Is(DataType::Points)) return Value::Point(First(value.As<DataType::Points>()));
    HostMetric metric;
    return ReadMetric(run, value, &metric) ? Result(Value::Point({metric, metric})) : NoSuchForm;
}
