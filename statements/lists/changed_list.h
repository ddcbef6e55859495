// Add, Remove, Replace and Sort change a list in the variable, or the part of a value, that holds
// it.
#pragma once

#include "engine/members/members.h"
#include "statements/forms.h"
#include "values/conversions.h"
#include "values/data_list.h"
#include "values/list_items.h"

// An object's form for a list of one type can come from a script. It takes the object's place.
void GiveMemberForm(THRSTR* run, const Value& place, Value& member);

// Lets `change` work on the list, which stays where it is when the engine can reach that place.
// Whatever could run a script or ask FrameMaker comes before, as do the forms of the `members` that
// `change` will look for or store.
template <class Change>
int32_t ChangeList(THRSTR* run, const Expression& target, std::initializer_list<Value*> members,
                   Change change) {
    const Result place = EvalExprToTarget(run, target);
    if (!place) return place.Status();
    for (Value* member : members) GiveMemberForm(run, *place, *member);
    if (Value* list = FindDesignated(*place, true)) return change(*list);
    Result copy = FollowReference(run, *place, false);
    if (!copy) return copy.Status();
    const int32_t status = change(*copy);
    return status ? status : AssignThroughPointer(run, *place, {}, copy.Take());
}

// What the members of a list are called in reports; null for a type without members to add.
const char* NameOfMemberList(uint32_t listType);

// The member that a statement names, as the list holds it.
inline Result MemberFor(THRSTR* run, const Value& list, const Value& member) {
    return list.Is(DataType::DataList) ? Result(member)
                                       : ConvertValue(run, ElementTypeOf(list.Type()), member);
}

inline bool HasPosition(const Value& list, int32_t position) {
    return position >= 1 && position <= GetValueSize(list);
}
// From 1; 0 when the list has no such member.
int32_t FindMemberPosition(THRSTR* run, const Value& list, const Value& member);

// ---- Menus ----

// What FrameMaker's menus can hold, by itself or by its name.
struct MenuItems {
    HostId menu = 0;
    HostId command = 0;
    HostId separator = 0;

    HostId Chosen() const { return menu ? menu : command ? command : separator; }
};
int32_t TakeMenuItem(THRSTR* run, ZymCommandOption& option, HostObjectType type, HostId* item);
template <HostObjectType Type, auto Field, class Record>
int32_t FillMenuItem(THRSTR* run, ZymCommandOption& option, Record& record) {
    return TakeMenuItem(run, option, Type, &(record.items.*Field));
}
