// Where a member stands in a list.
#pragma once

#include "engine/run/arguments.h"

struct ListSearch {
    int32_t start = 0;  // from 0
    int32_t step = 1;
    bool bisects = false;                // the list is sorted
    const HostIntList* order = nullptr;  // the positions, from 1, in the order to go through them
};

// The member's position from 0, or -1. The member is read as the list's type wants it: a name for
// what has names, a number for numbers.
int32_t FindInList(THRSTR* run, const Value& list, const Expression& member,
                   const ListSearch& search, int32_t* found);
