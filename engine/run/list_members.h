// The members of a list, one after the other: for loops, and for the statements that ask for one.
#pragma once

#include "engine/run/arguments.h"

// Gives the member at position `n`, from 1, to the variable.
int32_t GetListMemberIntoVar(THRSTR* run, const Value& list, int32_t n, const Expression& variable);
