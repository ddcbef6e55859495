// The error word: the code of the last host call that failed. Success leaves it alone, so whoever
// wants to know about one call clears it before.
#pragma once

#include <cstdint>

int32_t HostError();
void SetHostError(int32_t code);
