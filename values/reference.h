// References and pointers: values that designate a place, and the way from there to a part of it.
//
// A place is a variable, a value that no variable holds, a property of one of FrameMaker's objects,
// or a script object. Keys lead on: `vList[2].Name` is the variable with two keys. Even type codes
// are pointers, which a script follows with the member P; the odd code next to each is a reference,
// which the engine follows by itself wherever a value is read, and assigns through wherever one is
// stored (engine/members/members.h).
#pragma once

#include <vector>

#include "values/var_data.h"

struct HostPropertyRow;

// One step on the way to a part: `.Name` or `[index]`.
struct PartKey {
    Value value;
    bool isIndex;
};

class Reference {
  public:
    // To a slot (types 202 to 205).
    explicit Reference(EVarData* target) : slot(target) {}
    // To a value that nobody else has, or to a script object.
    explicit Reference(Value target) : value(std::move(target)) {}
    // To an object of FrameMaker or, with a row, to one of its properties.
    Reference(IdValue id, const HostPropertyRow* property) : hostId(id), property(property) {}

    std::string Describe(uint32_t type, THRSTR* run) const;
    // 0 for the same place, -1 for another one, else the order of the keys.
    int32_t CompareTo(const Reference& other, uint32_t type) const;
    bool IsTrue(uint32_t type) const;
    void MarkValues() const;

    Link<EVarData> slot;
    Value value;
    IdValue hostId{};
    const HostPropertyRow* property = nullptr;
    std::vector<PartKey> keys;
};

// The references as values. Without a slot, or with a dead object, they read Null.
inline Value ReferenceTo(EVarData* slot) {
    return Value::Adopt<DataType::VarDataReference>(Reference(slot));
}
inline Value ReferenceToValue(Value value) {
    return Value::Adopt<DataType::DataPacketReference>(Reference(std::move(value)));
}
inline Value ReferenceTo(IdValue id, const HostPropertyRow* property) {
    return Value::Adopt<DataType::FrameObjectReference>(Reference(id, property));
}
inline Value ReferenceTo(ZymObjectInterface* object) {
    return Value::Adopt<DataType::ZymObjectReference>(Reference(Value(object)));
}
inline const Reference& ReferenceOf(const Value& value) {  // of any pointer or reference
    return value.As<DataType::VarDataReference>();
}
// The reference with one key more.
Value AddKey(Value reference, PartKey key);
