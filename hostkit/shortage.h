// What C++ needs to report a shortage of memory must be there before the shortage: its runtime
// makes the locks of its emergency memory, and of each thread's exceptions, at their first use, and
// when that fails it throws, aborts or reads null. Every program and library has a runtime of its
// own.
#pragma once

// Uses them once. Call it at the start, on the thread that works.
void PrepareForShortage();
