// What the engine's library offers to other clients and to the host, each under its ordinal: run a
// script, and share the allocator. The entries of a property-value list become the run's argument
// variables and hold their last values afterwards.
#pragma once

#include <cstdint>

#include "hostkit/records.h"

extern "C" {
void* ZYMalloc(uint32_t size);                                           // 1
HostPropValList ZYMallocatePropVals(uint32_t count);                     // 2
void* ZYMcalloc(uint32_t count, uint32_t size);                          // 3
void ZYMdeallocatePropVals(HostPropValList* list);                       // 4
void ZYMfree(void* block);                                               // 5
int32_t ZYMrunfilescript(const char* path, HostPropValList* arguments);  // 6
int32_t ZYMrunmemscript(const char* text, HostPropValList* arguments);   // 7
char* ZYMstrCopyString(const char* text);                                // 8
char* ZYMstrNew(uint32_t length);                                        // 9
uint32_t ZYMreportederrors();  // 10: how many since the library was loaded
// 12: "Files.LogFile", or the option whose name is most like the given one; for the caller to free.
char* ZYMfindoption(const char* name);
}
