// Members and elements of values: `value.Name` and `value[index]`, read and assigned.
//
// The getters may build their result in the value's own cell when that is a temporary, so the
// caller treats the value as spent unless a slot owns it. On variables, references and script
// objects they answer a reference that carries the name or the index as a key, applied when it is
// followed.
#pragma once

#include "core/packet.h"

DPKTSTR* GetValueProperty(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error);
DPKTSTR* GetValueElement(THRSTR* run, DPKTSTR* value, DPKTSTR* index, int32_t* error);
// Changes the value in place, or asks FrameMaker to change its object.
int32_t SetValueProperty(THRSTR* run, DPKTSTR* target, DPKTSTR* value, DPKTSTR* index,
                         DPKTSTR* name, DPKTSTR* secondIndex);
int32_t SetHostObjectProperty(THRSTR* run, IdValue id, const HostPropertyRow* property,
                              DPKTSTR* value);
int32_t SetHostObjectPropertyByName(THRSTR* run, IdValue id, const char* property, DPKTSTR* value);

// Is it the member by which a pointer is followed?
bool IsPointerKeyword(const DPKTSTR* name);

// Members that the engine computes from several calls of FrameMaker. `error` is never null and
// begins with 0.
DPKTSTR* GetComputedHostProperty(THRSTR* run, DPKTSTR* packet, IdValue id, DPKTSTR* name,
                                 int32_t* error);
DPKTSTR* GetDocComputedProperty(THRSTR* run, DPKTSTR* packet, uint32_t code, uint32_t document,
                                int32_t* error);
// The code of a computed member of an object type; 1 when there is none of that name.
uint32_t ComputedPropertyCode(uint32_t objectType, const char* name);
