// The converters of values, one a target type, and what they share. `ConvertPacketToType` finds
// them; everybody else goes through it.
#pragma once

#include "core/packet.h"
#include "core/result_packets.h"

// Answers the cell with the result, or null with a negative code in `error`, which is never null
// here and begins with 0. Null without a code: the value has no such form, and that is no failure.
using Converter = DPKTSTR*(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode);

Converter ConvertPacketToInteger, ConvertPacketToReal, ConvertPacketToMetric, ConvertPacketToTab,
    ConvertPacketToPoint;
// What a place lacks comes from the document in front and its selection.
Converter ConvertPacketToId, ConvertPacketToTextLoc, ConvertPacketToTextRange,
    ConvertPacketToElementLoc, ConvertPacketToElementRange;
Converter ConvertPacketToStrings, ConvertPacketToMetrics, ConvertPacketToPoints,
    ConvertPacketToTabs;
Converter ConvertPacketToAttribute, ConvertPacketToAttributes, ConvertPacketToAttributeEx,
    ConvertPacketToAttributesEx;
Converter ConvertPacketToString;  // every value has a text

inline DPKTSTR* NoSuchForm(int32_t* error) {
    *error = Status::InvalidDataType;
    return nullptr;
}

// The number that a value is or begins with. False for a value without one.
bool ReadInteger(const DPKTSTR& cell, int32_t* number);
bool ReadReal(const DPKTSTR& cell, double* number);
bool ReadMetric(const DPKTSTR& cell, HostMetric* metric);
