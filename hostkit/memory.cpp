#include "hostkit/memory.h"

#include <windows.h>

void* HostAllocate(size_t size) {
    return HeapAlloc(GetProcessHeap(), 0, size);
}

void* HostAllocateZeroed(size_t count, size_t size) {
    if (size && count > SIZE_MAX / size) return nullptr;
    return HeapAlloc(GetProcessHeap(), HEAP_ZERO_MEMORY, count * size);
}

void* HostReallocate(void* block, size_t size) {
    return block ? HeapReAlloc(GetProcessHeap(), 0, block, size) : HostAllocate(size);
}

void HostFree(void* block) {
    if (block) HeapFree(GetProcessHeap(), 0, block);
}
