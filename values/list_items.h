// The elements of those values that are lists of the host, each as a value of its own.
#pragma once

#include "values/value.h"

bool IsHostList(uint32_t type);
uint32_t CountListItems(const Value& list);
// A copy of the element, counted from 0.
Value ListItem(const Value& list, uint32_t index);

// The element's type and how it is changed. A position outside the list takes the element in there.
uint32_t ElementTypeOf(uint32_t listType);
void SetListItem(Value& list, uint32_t index, const Value& element);
void InsertListItem(Value& list, uint32_t index, const Value& element);
void RemoveListItem(Value& list, uint32_t index);
// Of a list of texts. The text grows in its place.
void AppendToListItem(Value& list, uint32_t index, std::string_view text);
// The position of the first element that counts as the same (values/list_values.h), or -1.
int32_t FindListItem(const Value& list, const Value& element);

// Turns a script's index into a list position from 1 to count + 1. `notAnElement` tells that it
// names no element but a place between or beside them. -2505 when the value is no number.
int32_t NormalizeListIndex(const Value& value, int32_t count, int32_t* index, bool* notAnElement);
// The position of the element that the index names; 0 for none.
int32_t FindListPosition(const Value& index, uint32_t count);
