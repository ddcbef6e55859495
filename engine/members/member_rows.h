// The members of values as tables: one table a data type, one row a member.
//
// A row tells how the member is read and, where it can be assigned, the type that the new value is
// converted to and how it is stored. Names are compared without regard to case.
#pragma once

#include <span>
#include <type_traits>

#include "core/packet.h"
#include "core/result_packets.h"

// Answers the member's value, made in the value's own cell where that is free; null when the value
// has none. `error` is never null here and begins with 0.
using MemberGetter = DPKTSTR*(THRSTR* run, DPKTSTR* value, int32_t* error);
// The same for members that are known by their name only.
using NamedMemberGetter = DPKTSTR*(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error);

struct MemberAssignment {
    THRSTR* run;
    DPKTSTR::Value& target;
    DPKTSTR* value;  // converted
    DPKTSTR* index;  // of an element of the member; null for the whole
};
using MemberSetter = int32_t(const MemberAssignment& assignment);

struct Member {
    const char* name;
    MemberGetter* get = nullptr;  // null: the member is read as if it had no row
    uint32_t takes = 0;           // 0: any type
    MemberSetter* set = nullptr;  // null: an assignment changes nothing
    const char* synonym = nullptr;
};

struct ValueMembers {
    const char* typeName;  // what ObjectName answers; null: the name of the host's type of object
    std::span<const Member> rows;
    NamedMemberGetter* other = nullptr;  // for names without a row
    bool hasSize = false;                // Size is the number of parts; otherwise it is 1
    bool ownNamesFirst = false;          // `other` comes before IsObject and Valid
};

// What a name means as a member of a value.
struct MemberMeaning {
    const Member* row = nullptr;                // of the type's table
    uint32_t generalCode = 1;                   // of the members that all values have
    const HostPropertyRow* property = nullptr;  // of the host, where the value can have some
};
// Nothing when the name isn't given as such.
MemberMeaning MeaningOf(const DPKTSTR& value, DPKTSTR* name);

// The members of a data type; null when it has only those that all values have.
const ValueMembers* MembersOfType(uint32_t type);
const Member* FindMember(std::span<const Member> rows, const char* name);
// The text of a name that is given as such; null for any other cell.
inline const char* NameText(const DPKTSTR* name) {
    return name && name->typeCode == DataType::VarName ? name->value.text : nullptr;
}

// The result takes the text over. Without one, memory was short.
inline DPKTSTR* AdoptText(THRSTR* run, DPKTSTR* offered, char* text, int32_t* error) {
    if (text) return MakeResultAdoptString(run, offered, text, error);
    *error = Status::MemoryFailure;
    return nullptr;
}

// The members that all values have.
namespace MemberCode {
inline constexpr uint32_t None = 1;
inline constexpr uint32_t ObjectName = 3;
inline constexpr uint32_t Size = 4;
inline constexpr uint32_t IsObject = 5;
inline constexpr uint32_t Valid = 7;
}  // namespace MemberCode

// ---- Members that are a field of the value ----
//
// `IntegerMember<&Value::textLoc, &TextLocValue::offset>("Offset")`: the path leads from the
// value to the field.

using Value = DPKTSTR::Value;

template <auto First, auto... Rest, class Record>
constexpr auto& FieldOf(Record& record) {
    auto& part = record.*First;
    if constexpr (sizeof...(Rest) == 0)
        return part;
    else if constexpr (std::is_pointer_v<std::remove_reference_t<decltype(part)>>)
        return FieldOf<Rest...>(*part);
    else
        return FieldOf<Rest...>(part);
}

template <auto... Path>
DPKTSTR* GetInteger(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const auto number = static_cast<int32_t>(FieldOf<Path...>(value->value));
    return MakeResultInteger(run, value, number, error);
}
template <auto... Path>
int32_t SetInteger(const MemberAssignment& assignment) {
    auto& field = FieldOf<Path...>(assignment.target);
    using Field = std::remove_reference_t<decltype(field)>;
    field = static_cast<Field>(assignment.value->value.integer);
    return 0;
}
template <auto... Path>
constexpr Member IntegerMember(const char* name, const char* synonym = nullptr) {
    return {name, GetInteger<Path...>, DataType::Integer, SetInteger<Path...>, synonym};
}

template <auto... Path>
DPKTSTR* GetMetric(THRSTR* run, DPKTSTR* value, int32_t* error) {
    return MakeResultMetric(run, value, FieldOf<Path...>(value->value), error);
}
template <auto... Path>
int32_t SetMetric(const MemberAssignment& assignment) {
    FieldOf<Path...>(assignment.target) = assignment.value->value.metric;
    return 0;
}
template <auto... Path>
constexpr Member MetricMember(const char* name, const char* synonym = nullptr) {
    return {name, GetMetric<Path...>, DataType::Metric, SetMetric<Path...>, synonym};
}

// Puts a copy in the place of a heap text.
int32_t ReplaceText(char*& text, const char* newText);

template <auto... Path>
DPKTSTR* GetText(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const char* text = FieldOf<Path...>(value->value);
    return MakeResultString(run, value, text ? text : "", error);
}
template <auto... Path>
int32_t SetText(const MemberAssignment& assignment) {
    return ReplaceText(FieldOf<Path...>(assignment.target), assignment.value->value.text);
}
template <auto... Path>
constexpr Member TextMember(const char* name) {
    return {name, GetText<Path...>, DataType::String, SetText<Path...>};
}

// The whole list takes Strings, one element of it a String.
int32_t AssignToStrings(HostStringList& list, const MemberAssignment& assignment);

template <auto... Path>
DPKTSTR* GetStrings(THRSTR* run, DPKTSTR* value, int32_t* error) {
    return MakeResultStrings(run, value, &FieldOf<Path...>(value->value), error);
}
template <auto... Path>
int32_t SetStrings(const MemberAssignment& assignment) {
    return AssignToStrings(FieldOf<Path...>(assignment.target), assignment);
}
template <auto... Path>
constexpr Member StringsMember(const char* name) {
    return {name, GetStrings<Path...>, DataType::Strings, SetStrings<Path...>};
}
