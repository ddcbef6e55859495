// What an assignment to a part of a value consists of, and how it is carried out for the kinds of
// values that are lists.
//
// Values are converted before the place for them is looked up: a conversion may run a script that
// changes the target.
#pragma once

#include "engine/members/value_members.h"

// `target[index].name[secondIndex] = value`; whatever is not written is null.
struct PartAssignment {
    THRSTR* run;
    DPKTSTR* target;
    DPKTSTR* value;
    DPKTSTR* index;
    DPKTSTR* name;
    DPKTSTR* secondIndex;
};
using PartSetter = int32_t(const PartAssignment& assignment);

PartSetter SetInText, SetInStrings, SetInRecord, SetInDataList, SetInPropertyList;
// The setter of a list of the host whose elements can be assigned; null for other types.
PartSetter* FindListSetter(uint32_t type);

// The new value in the type that its place has; null with a code where it has no such form.
DPKTSTR* ConvertNewValue(THRSTR* run, uint32_t type, DPKTSTR* value, int32_t* error);

// Assigns a member of a value of that type. `place` shows where the value stands to the setter that
// it is given.
template <class Place>
int32_t AssignMember(const PartAssignment& assignment, uint32_t type, Place place) {
    const Member* member = FindMember(MembersOfType(type)->rows, NameText(assignment.name));
    if (!member || !member->set || !assignment.value) return 0;
    // Of a list of texts, an element is one text.
    const bool isElement = member->takes == DataType::Strings && assignment.secondIndex;
    int32_t error = 0;
    const SpentPacket value(member->takes
                                ? ConvertNewValue(assignment.run,
                                                  isElement ? DataType::String : member->takes,
                                                  assignment.value, &error)
                                : assignment.value);
    if (!value.Get()) return error;
    return place([&](Value& target) {
        return member->set({assignment.run, target, value.Get(), assignment.secondIndex});
    });
}
