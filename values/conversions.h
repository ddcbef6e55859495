// From one data type to another, to text, to the host, and the order of values.
#pragma once

#include <string>
#include <vector>
#include "base/utilities.h"
#include "values/value.h"

struct THRSTR;

// The value as the wanted type: itself when it has it already.
Result ConvertValue(THRSTR* run, uint32_t type, Value value);
// The same for whoever asks for it. An object or a place that isn't there is refused with -2522:
// its converted form is that of Null, which means what stands in front.
Result ConvertGiven(THRSTR* run, uint32_t type, Value value);
// What scripts print, join to other texts and write to files. A null run means the current one.
std::string TextOfValue(THRSTR* run, const Value& value);
bool IsTrue(const Value& value);

// The value in the type that the host's has; what that had is freed.
int32_t ConvertValueToHost(THRSTR* run, const Value& value, HostTypedValue* host);
int32_t ValueToHostProperty(const Value& value, HostPropVal* property);
// Of objects of FrameMaker and of places in its documents.
constexpr bool IsOfDocument(uint32_t type) {
    return type == DataType::Id || type == DataType::TextLoc || type == DataType::TextRange ||
           type == DataType::ElementLoc || type == DataType::ElementRange;
}
// The document that a place or a list of properties belongs to; 0 for any other value.
uint32_t DocumentOfValue(const Value& value);
// What isn't there, and an id or a place in a text without an object: a search in vain leaves that.
bool LacksObject(const Value& value);
// 0 or what isn't there, where the name of a file is asked for: so reads a misspelt variable, and
// so does a choice that the user has cancelled.
bool LacksFileName(const Value& value);

// -1, 0, 1, or NoOrder for values that cannot be ordered.
inline constexpr int32_t NoOrder = -2;
int32_t CompareValues(const Value& a, const Value& b, bool withCase);

// ---- Parts ----

int32_t GetValueSize(const Value& value);
std::string GetValueTypeName(const Value& value);

// What the debugger shows of a value.
std::string FormatValueForExamine(const Value& value, const char* name);
// False for a value that has no children.
bool GetValueChildCount(const Value& value, int32_t* count);
// The names of the value's parts. Kind 0 are properties; script objects have other kinds too.
std::vector<std::string> GetValuePropertyNames(const Value& value, int32_t kind);
