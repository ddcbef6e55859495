#include "hostkit/memory.h"

#include <windows.h>

#include <utility>

static void* Noted(void* block) {
    if (!block) hostMemoryWasShort = true;
    return block;
}

void* HostAllocate(size_t size) {
    return Noted(HeapAlloc(GetProcessHeap(), 0, size));
}

void* HostAllocateZeroed(size_t count, size_t size) {
    if (size && count > SIZE_MAX / size) return Noted(nullptr);
    return Noted(HeapAlloc(GetProcessHeap(), HEAP_ZERO_MEMORY, count * size));
}

// Lists grow by one item at a time and don't know their room. So a block that grows gets more than
// was asked for, or a list of n items would be copied n times.
void* HostReallocate(void* block, size_t size) {
    if (!block) return HostAllocate(size);
    const HANDLE heap = GetProcessHeap();
    if (HeapSize(heap, 0, block) >= size) return block;
    return Noted(HeapReAlloc(heap, 0, block, size + size / 2));
}

void HostFree(void* block) {
    if (block) HeapFree(GetProcessHeap(), 0, block);
}

namespace {

constexpr size_t Step = 16;
constexpr size_t Sizes = 16;  // up to 256 bytes
constexpr int Waiting = 64;

struct WaitingBlock {
    WaitingBlock* next;
};
struct WaitingBlocks {
    WaitingBlock* first;
    int count;
} waiting[Sizes];

}  // namespace

void* HostTakeSmall(size_t size) {
    const size_t place = (size - 1) / Step;
    if (place >= Sizes) return HostAllocate(size);
    WaitingBlocks& blocks = waiting[place];
    if (!blocks.first) return HostAllocate((place + 1) * Step);
    --blocks.count;
    return std::exchange(blocks.first, blocks.first->next);
}

void HostGiveSmall(void* block, size_t size) {
    const size_t place = (size - 1) / Step;
    if (!block || place >= Sizes || waiting[place].count == Waiting) return HostFree(block);
    WaitingBlocks& blocks = waiting[place];
    blocks.first = new (block) WaitingBlock{blocks.first};
    ++blocks.count;
}
