// The converters of values, one a target type, and what they share. `ConvertValue` finds them;
// everybody else goes through it, unless the difference between a value and its form matters.
#pragma once

#include "base/status.h"
#include "values/value.h"

struct THRSTR;

using Converter = Result(THRSTR* run, const Value& value);

Converter ConvertToInteger, ConvertToReal, ConvertToMetric, ConvertToTab, ConvertToPoint;
// What a place lacks comes from the document in front and its selection.
Converter ConvertToId, ConvertToTextLoc, ConvertToTextRange, ConvertToElementLoc,
    ConvertToElementRange;
Converter ConvertToStrings, ConvertToMetrics, ConvertToPoints, ConvertToTabs;
Converter ConvertToAttribute, ConvertToAttributes, ConvertToAttributeEx, ConvertToAttributesEx;
Converter ConvertToString;  // every value has a text

inline constexpr Failure NoSuchForm{Status::InvalidDataType};

// The number that a value is or begins with. False for a value without one.
bool ReadInteger(const Value& value, int32_t* number);
bool ReadReal(const Value& value, double* number);

// The places in a text that the value itself names, with 0 for a document or an object that it
// leaves out; its converted form has the user's selection there. False for what is no place.
bool ReadTextRange(const Value& value, TextRangeValue* range);
