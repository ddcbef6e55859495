// The elements of those values that are lists of the host, each as a value of its own.
#pragma once

#include "core/value.h"

bool IsHostList(uint32_t type);
uint32_t CountListItems(const Value& list);
// A copy of the element, counted from 0.
Value ListItem(const Value& list, uint32_t index);

// The element's type and how it is changed. A position outside the list takes the element in there.
uint32_t ElementTypeOf(uint32_t listType);
void SetListItem(Value& list, uint32_t index, const Value& element);
void InsertListItem(Value& list, uint32_t index, const Value& element);
void RemoveListItem(Value& list, uint32_t index);
// The position of the first element that counts as the same (core/list_values.h), or -1.
int32_t FindListItem(const Value& list, const Value& element);
