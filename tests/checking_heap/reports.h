// What stops the program, and is told with stacks on standard error.
#pragma once

#include "tests/checking_heap/heap.h"

// "A block of 24 bytes is freed twice": now, or where `stack` says.
[[noreturn]] void StopAtBlock(const char* what, const Block* block,
                              const CallStack* stack = nullptr);

// Crashes, and exceptions that nobody catches.
void ReportCrashes();
// Accesses to guard pages and freed blocks.
void ReportFaults();

// The thread that reports needs memory, whatever state the heap is in.
bool IsReporting();
