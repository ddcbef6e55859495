// How long a thread has worked. Unlike the time of day it doesn't follow what else the machine
// does.
#pragma once

#include "base/windows_api.h"

constexpr double CpuTick = 0.01;  // it is known no finer than that

inline double CpuSeconds(HANDLE thread = GetCurrentThread()) {
    FILETIME begin, end, kernel, user;
    if (!GetThreadTimes(thread, &begin, &end, &kernel, &user)) return 0;
    const auto ticks = [](FILETIME time) {
        return time.dwHighDateTime * 0x1p32 + time.dwLowDateTime;
    };
    return (ticks(kernel) + ticks(user)) / 1e7;
}
