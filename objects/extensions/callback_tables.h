// What the engine offers to extension libraries: three tables of functions
// (include/zym_extension.h). Each function can do without its objects and without a run, and none
// throws.
#pragma once

#include "include/zym_extension.h"

const extension::HostMemoryCallbacks& HostMemoryTable();
const extension::PacketCallbacks& PacketTable();
const extension::SessionCallbacks& SessionTable();

// A library will know the run and its script, and may come back with them after their end.
void ShowToLibrary(THRSTR* run);
