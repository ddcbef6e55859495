// Values as numbers. A length counts in points when a plain number is wanted, and a plain number is
// taken as points when a length is wanted.
#include "core/conversions.h"
#include "core/converters.h"
#include "core/numbers.h"
#include "core/type_table.h"
#include "core/utilities.h"
#include "hostkit/metrics.h"

using Value = DPKTSTR::Value;

double MetricToPoints(HostMetric metric) {
    return HostMetricToPoints(metric);
}
HostMetric PointsToMetric(double points) {
    return RealToInteger(points * HostOnePoint);
}

namespace {

struct Number {
    static Number Whole(int64_t whole) { return {.kind = Kind::Whole, .whole = whole}; }
    static Number Length(HostMetric length) { return {.kind = Kind::Length, .length = length}; }
    static Number Text(const char* text) { return {.kind = Kind::Text, .text = text}; }

    int32_t AsInteger() const {
        switch (kind) {
            case Kind::Whole:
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
    HostMetric AsMetric() const {
        switch (kind) {
            case Kind::Whole:
                return static_cast<HostMetric>(whole * HostOnePoint);
            case Kind::Length:
                return length;
            default:
                return PointsToMetric(AsReal());
        }
    }

    enum class Kind { None, Whole, Length, Real, Text } kind = Kind::None;
    union {
        int64_t whole;
        HostMetric length;
        double real;
        const char* text;
    };
};

template <class Item>
Item First(const HostList<Item>& list) {
    return list.count ? list.items[0] : Item{};
}

constexpr TypeTable<Number (*)(const Value&)> numbers = {
    {DataType::Null, [](const Value&) { return Number::Whole(0); }},
    {DataType::Integer, [](const Value& value) { return Number::Whole(value.integer); }},
    {DataType::Real,
     [](const Value& value) { return Number{.kind = Number::Kind::Real, .real = value.real}; }},
    {DataType::Metric, [](const Value& value) { return Number::Length(value.metric); }},
    {DataType::Tab, [](const Value& value) { return Number::Length(value.tab.position); }},
    {DataType::Point, [](const Value& value) { return Number::Length(value.point.x); }},
    {DataType::Metrics, [](const Value& value) { return Number::Length(First(value.metrics)); }},
    {DataType::Points, [](const Value& value) { return Number::Length(First(value.points).x); }},
    {DataType::Tabs, [](const Value& value) { return Number::Length(First(value.tabs).position); }},
    {DataType::String, [](const Value& value) { return Number::Text(value.text); }},
    {DataType::Strings, [](const Value& value) { return Number::Text(First(value.strings)); }},
    {DataType::Ints, [](const Value& value) { return Number::Whole(First(value.ints)); }},
    {DataType::UBytes, [](const Value& value) { return Number::Whole(First(value.bytes)); }},
    {DataType::UInts, [](const Value& value) { return Number::Whole(First(value.uints)); }},
    {DataType::Id, [](const Value& value) { return Number::Whole(value.id.object); }},
    {DataType::TextLoc, [](const Value& value) { return Number::Whole(value.textLoc.offset); }},
    {DataType::TextRange,
     [](const Value& value) { return Number::Whole(value.textRange.beginOffset); }},
    {DataType::ElementLoc,
     [](const Value& value) { return Number::Whole(value.elementLoc.offset); }},
    {DataType::ElementRange,
     [](const Value& value) { return Number::Whole(value.elementRange.beginOffset); }},
};

Number NumberOf(const DPKTSTR& cell) {
    const auto read = numbers[cell.typeCode];
    return read ? read(cell.value) : Number{};
}

template <class Result>
bool Read(const DPKTSTR& cell, Result (Number::*as)() const, Result* result) {
    const Number number = NumberOf(cell);
    if (number.kind == Number::Kind::None) return false;
    *result = (number.*as)();
    return true;
}

}  // namespace

bool ReadInteger(const DPKTSTR& cell, int32_t* number) {
    return Read(cell, &Number::AsInteger, number);
}
bool ReadReal(const DPKTSTR& cell, double* number) {
    return Read(cell, &Number::AsReal, number);
}
// A text of its own may name its unit.
bool ReadMetric(const DPKTSTR& cell, HostMetric* metric) {
    DPKTSTR measured;
    if (cell.typeCode == DataType::String && ParseMetricWithUnit(cell.value.text, &measured)) {
        *metric = measured.value.metric;
        return true;
    }
    return Read(cell, &Number::AsMetric, metric);
}

DPKTSTR* ConvertPacketToInteger(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    int32_t number;
    return ReadInteger(*cell, &number) ? MakeResultInteger(run, cell, number, error, mode)
                                       : NoSuchForm(error);
}
DPKTSTR* ConvertPacketToReal(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    double number;
    return ReadReal(*cell, &number) ? MakeResultReal(run, cell, number, error, mode)
                                    : NoSuchForm(error);
}
DPKTSTR* ConvertPacketToMetric(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    HostMetric metric;
    return ReadMetric(*cell, &metric) ? MakeResultMetric(run, cell, metric, error, mode)
                                      : NoSuchForm(error);
}

// ---- Tabs and points: themselves, the first of a list, or made at a length ----

static constexpr uint8_t LeftAligned = 1;

DPKTSTR* ConvertPacketToTab(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    if (cell->typeCode == DataType::Tab)
        return MakeResultTab(run, cell, cell->value.tab, error, mode);
    if (cell->typeCode == DataType::Tabs && cell->value.tabs.count)
        return MakeResultTab(run, cell, cell->value.tabs.items[0], error, mode);
    HostTab tab{.position = 0, .alignment = LeftAligned};
    return ReadMetric(*cell, &tab.position) ? MakeResultTab(run, cell, tab, error, mode)
                                            : NoSuchForm(error);
}
DPKTSTR* ConvertPacketToPoint(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    if (cell->typeCode == DataType::Point)
        return MakeResultPoint(run, cell, cell->value.point, error, mode);
    if (cell->typeCode == DataType::Points)
        return MakeResultPoint(run, cell, First(cell->value.points), error, mode);
    HostMetric metric;
    return ReadMetric(*cell, &metric) ? MakeResultPoint(run, cell, {metric, metric}, error, mode)
                                      : NoSuchForm(error);
}
