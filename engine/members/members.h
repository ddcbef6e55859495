// Members and elements of values: `value.Name` and `value[index]`, read and assigned.
//
// A value that is given by reference may stand in a variable. Whoever asks FrameMaker, an object or
// a script for something takes what it needs of it before, since that may change the variable.
#pragma once

#include <span>
#include <vector>

#include "values/reference.h"
#include "values/value.h"

struct HostPropertyRow;
struct THRSTR;

// ---- Reading ----

Result GetValueProperty(THRSTR* run, const Value& value, const Value& name);
Result GetValueElement(THRSTR* run, const Value& value, const Value& index);
inline Result GetPart(THRSTR* run, const Value& value, const PartKey& key) {
    return key.isIndex ? GetValueElement(run, value, key.value)
                       : GetValueProperty(run, value, key.value);
}
// The character of a text, or the item of a list of texts, where it stands. False when the value
// has no such element.
bool FindTextElement(const Value& value, const Value& index, std::string_view* element);
// What a reference finally stands for; with `followObjects` the value that an object stands for,
// too. Any other value is its own.
Result FollowToEnd(THRSTR* run, Value value, bool followObjects);
inline Result FollowReference(THRSTR* run, Value value, bool followObjects) {
    if (value.StandsForItself()) return value;
    return FollowToEnd(run, std::move(value), followObjects);
}

// ---- Assigning ----

// Stores the value in the part that the keys lead to. The parts on the way are changed where they
// stand or, where the engine can't reach that place, read, changed and put back.
int32_t AssignPart(THRSTR* run, Value& whole, std::span<const PartKey> keys, Value value);
// The same for what a reference, or a script object, designates.
int32_t AssignThroughPointer(THRSTR* run, const Value& designator, std::span<const PartKey> keys,
                             Value value);
int32_t AssignToSlot(THRSTR* run, EVarData& slot, std::span<const PartKey> keys, Value value);
// Where the value stands that a reference designates, for a change without any call, or for one
// inside of it; null when it has no place that the engine can reach.
Value* FindDesignated(const Value& reference, bool isForInside = false);
// The same for the part that the keys lead to.
Value* FindPart(Value& whole, std::span<const PartKey> keys, bool isForInside = false);

// ---- Objects of FrameMaker ----

// A property, or the object itself without one. What the host refuses to tell reads Null.
Value ReadHostProperty(IdValue id, const HostPropertyRow* property);
int32_t SetHostObjectProperty(THRSTR* run, IdValue id, const HostPropertyRow* property,
                              const Value& value);

// Members that the engine computes from several calls of FrameMaker. Their code is 1 when an object
// type has none of that name.
uint32_t ComputedPropertyCode(uint32_t objectType, const char* name);
std::vector<const char*> ComputedPropertyNames(uint32_t objectType);
Result GetDocComputedProperty(THRSTR* run, uint32_t code, uint32_t document);
