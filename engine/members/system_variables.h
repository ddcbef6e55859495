// The names that stand for something of the engine's own: ErrorCode, ThisScript, Quote and so on.
#pragma once

#include "values/var_data.h"

// 1 when no system variable has the name.
int32_t SystemVariableCode(const char* name);
Result GetSystemVariable(THRSTR* run, int32_t code);
// Where its number stands, if scripts may assign it; null for any other.
EVarData* FindSystemCell(THRSTR* run, int32_t code);
