// The members of values as tables: one table a data type, one row a member.
//
// A row tells how the member is read and, where it can be assigned, the type that the new value is
// converted to and how it is stored. Names are compared without regard to case.
#pragma once

#include <span>

#include "base/status.h"
#include "values/value.h"

struct HostPropertyRow;
struct THRSTR;

// The answer of a getter when the value has no such member. It is no error code.
inline constexpr Failure NoMember{5};

using MemberGetter = Result(THRSTR* run, const Value& value);
// For members that are known by their name only.
using NamedMemberGetter = Result(THRSTR* run, const Value& value, const Value& name);
// The new value has the type that the member takes.
using MemberSetter = int32_t(THRSTR* run, Value& target, const Value& value);

// The setter of members that can only be read.
inline int32_t RefuseChange(THRSTR*, Value&, const Value&) {
    return Status::ReadOnly;
}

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
MemberMeaning MeaningOf(const Value& value, const Value& name);

// The members of a data type; null when it has only those that all values have.
const ValueMembers* MembersOfType(uint32_t type);
const Member* FindMember(std::span<const Member> rows, const char* name);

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
// `IntegerMember<DataType::TextLoc, &TextLocValue::location, &HostTextLocation::offset>("Offset")`:
// the path leads from what the value holds to the field.

template <class Record>
constexpr auto& FieldOf(Record& record) {
    return record;
}
template <auto First, auto... Rest, class Record>
constexpr auto& FieldOf(Record& record) {
    return FieldOf<Rest...>(record.*First);
}

template <uint32_t Type, auto... Path>
Result GetInteger(THRSTR*, const Value& value) {
    return Value(static_cast<int32_t>(FieldOf<Path...>(value.As<Type>())));
}
template <uint32_t Type, auto... Path>
int32_t SetInteger(THRSTR*, Value& target, const Value& value) {
    auto& field = FieldOf<Path...>(target.Change<Type>());
    field = static_cast<std::remove_reference_t<decltype(field)>>(value.AsInteger());
    return 0;
}
template <uint32_t Type, auto... Path>
constexpr Member IntegerMember(const char* name, const char* synonym = nullptr) {
    return {name, GetInteger<Type, Path...>, DataType::Integer, SetInteger<Type, Path...>, synonym};
}

template <uint32_t Type, auto... Path>
Result GetMetric(THRSTR*, const Value& value) {
    return Value::Metric(FieldOf<Path...>(value.As<Type>()));
}
template <uint32_t Type, auto... Path>
int32_t SetMetric(THRSTR*, Value& target, const Value& value) {
    FieldOf<Path...>(target.Change<Type>()) = value.As<DataType::Metric>();
    return 0;
}
template <uint32_t Type, auto... Path>
constexpr Member MetricMember(const char* name, const char* synonym = nullptr) {
    return {name, GetMetric<Type, Path...>, DataType::Metric, SetMetric<Type, Path...>, synonym};
}

// Puts a copy in the place of a text: one of a record of the host, or one of the engine's own.
inline void ReplaceText(char*& text, const Value& by) {
    OwnedRecord<char*> copy(const_cast<char*>(by.Characters()));
    MakeOwnContent(copy.record);
    std::swap(text, copy.record);
}
inline void ReplaceText(std::string& text, const Value& by) {
    text = by.AsText();
}

template <uint32_t Type, auto... Path>
Result GetText(THRSTR*, const Value& value) {
    return Value(FieldOf<Path...>(value.As<Type>()));
}
template <uint32_t Type, auto... Path>
int32_t SetText(THRSTR*, Value& target, const Value& value) {
    ReplaceText(FieldOf<Path...>(target.Change<Type>()), value);
    return 0;
}
template <uint32_t Type, auto... Path>
constexpr Member TextMember(const char* name) {
    return {name, GetText<Type, Path...>, DataType::String, SetText<Type, Path...>};
}

template <uint32_t Type, auto... Path>
Result GetStrings(THRSTR*, const Value& value) {
    return Value::CopyOf<DataType::Strings>(FieldOf<Path...>(value.As<Type>()));
}
template <uint32_t Type, auto... Path>
int32_t SetStrings(THRSTR*, Value& target, const Value& value) {
    OwnedRecord<HostStringList> copy(value.As<DataType::Strings>());
    MakeOwnContent(copy.record);
    std::swap(FieldOf<Path...>(target.Change<Type>()), copy.record);
    return 0;
}
template <uint32_t Type, auto... Path>
constexpr Member StringsMember(const char* name) {
    return {name, GetStrings<Type, Path...>, DataType::Strings, SetStrings<Type, Path...>};
}
