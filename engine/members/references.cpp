// Following references and pointers.
//
// Each step may run script code: an object's property, an index that calls a function. So a value
// that was reached is held meanwhile.
#include "base/stack_guard.h"
#include "base/status.h"
#include "engine/members/identifiers.h"
#include "engine/members/members.h"
#include "engine/members/value_members.h"
#include "values/zym_object.h"

namespace {

constexpr int MostSteps = 20;

// The value at the beginning of the way.
Value RootOf(const Reference& reference, uint32_t type) {
    switch (type) {
        case DataType::FrameObjectReference:
            return ReadHostProperty(reference.hostId, reference.property);
        case DataType::VarDataReference:
        case DataType::DataPacketReference:
            if (EVarData* slot = reference.slot.Get()) return slot->GetData();
    }
    return reference.value;
}

// An object gives the value that it stands for, or itself when it stands for none.
bool HasDefaultValue(THRSTR* run, Value& value) {
    ObjectCall object{value.AsObject()};
    if (!object) return false;
    Result standsFor = object->GetDefaultValue(run);
    if (standsFor) value = standsFor.Take();
    return static_cast<bool>(standsFor);
}

// The pointer turned into its reference: the odd code next to a pointer's.
Result GetPointedTo(THRSTR* run, const Value& pointer) {
    return FollowReference(run, Value(pointer).WithType(pointer.Type() + 1), false);
}
int32_t SetPointedTo(THRSTR* run, Value& pointer, const Value& value) {
    return AssignThroughPointer(run, Value(pointer).WithType(pointer.Type() + 1), {}, value);
}

constexpr Member pointerRows[] = {
    {"P", GetPointedTo, 0, SetPointedTo},
    {"Pointer", GetPointedTo, 0, SetPointedTo},
    {"Ptr", GetPointedTo, 0, SetPointedTo},
};

}  // namespace

constinit const ValueMembers pointerMembers{nullptr, pointerRows};
constinit const ValueMembers dataPointerMembers{"DataPointer", pointerRows};

Result FollowToEnd(THRSTR* run, Value value, bool followObjects) {
    for (int step = 0; step < MostSteps; ++step) {
        if (value.Is(DataType::ZymObject)) {
            if (!followObjects || !HasDefaultValue(run, value)) return value;
        } else if (value.Is(DataType::VarName)) {
            Result named = ReadIdentifier(run, value);
            if (!named) return named;
            value = named.Take();
        } else if (value.IsReference()) {
            if (!HasStackLeft()) return Failure{Status::InternalError};
            const Value held = std::move(value);
            const Reference& reference = ReferenceOf(held);
            value = RootOf(reference, held.Type());
            for (const PartKey& key : reference.keys) {
                Result part = GetPart(run, value, key);
                if (!part) return part;
                value = part.Take();
            }
        } else {
            return value;
        }
    }
    return Failure{Status::InternalError};
}
