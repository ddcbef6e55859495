// The elements of those values that are lists of the host, each as a value of its own.
#pragma once

#include "core/packet.h"

bool IsHostList(uint32_t type);
uint32_t CountListItems(const DPKTSTR& list);
// The cell gets a copy of the element, counted from 0. It may be the cell of the list itself.
int32_t SetToListItem(DPKTSTR* cell, const DPKTSTR& list, uint32_t index);
