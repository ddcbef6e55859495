// The names that stand for something of the engine's own: ErrorCode, ThisScript, Quote and so on.
#pragma once

#include "core/packet.h"

// 1 when no system variable has the name.
int32_t SystemVariableCode(const char* name);
// Puts its value into the cell or, where it can be assigned and a place is wanted, a reference.
int32_t GetSystemVariable(THRSTR* run, int32_t code, DPKTSTR* packet);
