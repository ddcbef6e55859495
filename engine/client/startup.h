// The start and the end of the engine.
#pragma once

#include <cstdint>

class ZymObjectManager;

// Called once, at the first start. The types of script objects are built on the engine, so they are
// handed in (objects/model/built_in_types.h); until then there are none.
inline void (*registerObjectTypes)(ZymObjectManager& manager) = [](ZymObjectManager&) {};

// 0, or -2801 when there is no memory for the engine's state.
int32_t ClientStartup();
int32_t RunInitialScripts();

// The host wants to quit: 0 to let it, -2803 to keep it running, -2802 when there is no engine.
int32_t HostPreQuit();
// A script that another program or the editor started goes on behind its Quit. The engine is there
// until it has ended.
int32_t HostQuit();
void EndEngineAfterRun();
