// The tables of members, by the values that they belong to, and the steps that several share.
#pragma once

#include "core/documents.h"
#include "engine/members/member_rows.h"

extern const ValueMembers stringMembers, idMembers, textLocMembers, textRangeMembers,
    elementRangeMembers, propertyMembers, propertyListMembers, textItemMembers, tabMembers,
    pointMembers, fileMembers, fontMembers, elementLocMembers, attributeMembers,
    attributeDefMembers, catalogEntryMembers, attributeExMembers, scriptVarMembers, libVarMembers,
    subVarMembers, dataRecordMembers, dataListMembers, nameMembers, varDataPointerMembers,
    dataPacketPointerMembers, frameObjectPointerMembers, zymObjectPointerMembers;

// Members that the table of the type or every value has; null for any other name.
DPKTSTR* GetIdPseudoProperty(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error);

// ---- Records, lists and properties ----

// A part of a record or a data list: as a reference, so that it can be assigned, or, where nobody
// keeps the container, the value itself.
DPKTSTR* MakeResultOfSlot(THRSTR* run, const DPKTSTR* container, EVarData* slot, int32_t* error);
// The entry of a property of the host or, where there is none of that name, the one that is called
// so itself; null when the list has none.
HostPropVal* FindPropertyEntry(const HostPropValList& list, const HostPropertyRow* property,
                               const char* name);

// ---- Objects of FrameMaker ----

// Id {document, document}, for every value that begins with its document.
DPKTSTR* GetDocument(THRSTR* run, DPKTSTR* value, int32_t* error);
int32_t SetDocument(const MemberAssignment& assignment);
// A value that the host gave for an object of that document.
DPKTSTR* MakeResultOfDocument(THRSTR* run, DPKTSTR* offered, uint32_t document,
                              const HostTypedValue& value, int32_t* error);
// The properties that the host has just given, or its error.
DPKTSTR* AnswerProperties(THRSTR* run, DPKTSTR* offered, uint32_t document,
                          HostPropValList properties, int32_t* error);
// A member that the engine computes; null when the object has none of that name.
DPKTSTR* ComputeHostProperty(THRSTR* run, DPKTSTR* packet, IdValue id, const char* name,
                             int32_t* error);
// A property of the host's object as a reference, or one that the engine computes; null when there
// is none of that name.
DPKTSTR* GetHostPropertyByName(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error);

// ---- Variables, pointers and references ----

NamedMemberGetter GetVarReferenceProperty, GetPacketReferenceProperty,
    GetHostObjectReferenceProperty, GetObjectReferenceProperty, GetObjectValueProperty;
// What a reference to a packet with an index behind its member stands for. An element of a list
// that stands in a slot is referred to, so that a part of it can be assigned.
DPKTSTR* FollowToElement(THRSTR* run, DPKTSTR* reference, int32_t* error);
// The reference, or a copy where it is a variable's, with the name as the member to be read.
DPKTSTR* SetReferencePropertyKey(THRSTR* run, DPKTSTR* reference, DPKTSTR* name, int32_t* error);
// "BeginOffset" for Begin and then Offset, and so on; null when the names don't belong together.
const char* TextRangeCompoundName(const DPKTSTR* key, const DPKTSTR* name);
const char* ElementRangeCompoundName(const DPKTSTR* key, const DPKTSTR* name);
