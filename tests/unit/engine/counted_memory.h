// Counts the blocks of C++ objects in this test program, and lets an allocation fail.
#pragma once

#include <cstdint>

struct CountedMemory {
    int64_t liveBlocks = 0;
    int64_t allocationsLeft = INT64_MAX;  // the one after these fails
};
extern CountedMemory countedMemory;
