// What the engine offers to extension libraries: three tables of functions
// (include/zym_extension.h). Each function can do without its objects and without a run, and none
// throws.
#pragma once

#include "include/zym_extension.h"

const extension::HostMemoryCallbacks& HostMemoryTable();
const extension::PacketCallbacks& PacketTable();
const extension::SessionCallbacks& SessionTable();

// The run that a library passes back: the current one in place of null, or of one that has ended.
THRSTR* RunFromLibrary(THRSTR* run);
// Libraries will know the run.
void NoteRunForLibrary(THRSTR* run);
