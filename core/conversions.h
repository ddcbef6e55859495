// From one data type to another, to text, and the order of values.
//
// Mode 2 may write the result into the given cell when that is free to be reused; mode 3 always
// takes a new cell and leaves the given one as it is.
#pragma once

#include <string>

#include "core/packet.h"

// The cell as the wanted type: the cell itself when it has it already (mode 2), else a result; null
// with a negative code when there is none.
DPKTSTR* ConvertPacketToType(THRSTR* run, uint32_t target, DPKTSTR* cell, int32_t* error,
                             uint32_t mode);
int32_t ConvertPacketToHostValue(THRSTR* run, DPKTSTR* cell, HostTypedValue* value);

// Lengths: a metric in single precision, as the host computes it; points toward zero.
double MetricToPoints(HostMetric metric);
HostMetric PointsToMetric(double points);

// In blocks of its own.
HostAttributeDef* CopyHostAttributeDef(const HostAttributeDef* definition);

// -1, 0, 1, or -2 for values that cannot be ordered. Case flag 0 ignores case.
int32_t ComparePackets(DPKTSTR* a, DPKTSTR* b, int32_t* error, uint32_t caseFlag,
                       uint32_t exactBytes);
int32_t GetValueSize(DPKTSTR* cell);
const char* GetValueTypeName(DPKTSTR* cell);

// What the debugger shows of a value.
std::string FormatValueForExamine(DPKTSTR* cell, const char* name);
// Both answer 0 for a value that has no children.
int32_t GetValueChildCount(DPKTSTR* cell, int32_t* count);
int32_t GetZymArrayCount(DPKTSTR* cell, int32_t* count);
// A list that ends with null; null when the value has no parts with names. Kind 0 are properties;
// script objects have other kinds too.
const char* const* GetValuePropertyNames(DPKTSTR* cell, int32_t kind, uint32_t* callerFrees);
