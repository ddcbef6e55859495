// The members of a list value, one by one: for the Get statement and for loops.
#pragma once

#include "engine/run/arguments.h"

// Member `n`, from 1, of a host list, a String, a data list or a record goes into the variable.
// -2511 when the value has no members, -2528 when there is no such member.
int32_t GetListMemberIntoVar(THRSTR* run, DPKTSTR* list, int32_t n, Expression variable);
