// The tables of members, by the values that they belong to, and the steps that several share.
#pragma once

#include "engine/members/member_rows.h"
#include "host/symbols/numbers.h"
#include "hostkit/calls.h"

extern const ValueMembers stringMembers, idMembers, textLocMembers, textRangeMembers,
    elementRangeMembers, propertyMembers, propertyListMembers, textItemMembers, tabMembers,
    pointMembers, fileMembers, fontMembers, elementLocMembers, attributeMembers,
    attributeDefMembers, catalogEntryMembers, attributeExMembers, scriptVarMembers, libVarMembers,
    subVarMembers, dataRecordMembers, dataListMembers, nameMembers, pointerMembers,
    dataPointerMembers, structReadMembers, structWriteMembers;

// The entry of a property of the host or, where there is none of that name, the one that is called
// so itself; null when the list has none.
HostPropVal* FindPropertyEntry(const HostPropValList& list, const HostPropertyRow* property,
                               const char* name);
// What the list's entry of that property holds, or will hold when it gets one.
uint32_t TypeOfPropertyNamed(const Value& list, const HostPropertyRow& property);
int32_t SetPropertyNamed(THRSTR* run, Value& list, const HostPropertyRow& property,
                         const Value& value);
// What a script gives to a property, as FrameMaker takes it: fonts are numbers there, and scripts
// may name them. A font that isn't there is told, and the property stays as it is. So is a value
// that isn't there, of which a text becomes empty.
Result GivenTo(THRSTR* run, const HostPropertyRow& property, const Value& value);
inline bool LacksFont(const Result& given) {
    return given.Status() == Status::ItemNotFound;
}

// ---- Objects of FrameMaker ----

// Id {document, document}, for every value that begins with its document.
Result GetDocument(THRSTR* run, const Value& value);
template <uint32_t Type>
int32_t SetDocument(THRSTR*, Value& target, const Value& value) {
    const IdValue id = value.AsId();
    const bool isDocument = HostTypeOf(id.object) == ObjectType::Doc;
    target.Change<Type>().document = id.document ? id.document : isDocument ? id.object : 0;
    return 0;
}
// A value that the host gave for an object of that document.
Value ValueOfDocument(uint32_t document, const HostTypedValue& value);
// The properties that the host has just given, or its error.
Result AnswerProperties(uint32_t document, HostPropValList properties);
// The text that the host has just given. An empty one that names nothing when there is none: it
// reads as any other, but doesn't delete what it is assigned to.
Result AnswerText(const HostTextItemList& items);
// A property of the host's object, or one that the engine computes.
Result GetHostPropertyByName(THRSTR* run, const Value& value, const Value& name);
Result GetComputedHostProperty(THRSTR* run, IdValue id, const char* name);
