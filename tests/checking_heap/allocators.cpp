// The functions that stand in for hostkit/memory.cpp and for C++ `new`.
#include <windows.h>

#include <algorithm>
#include <atomic>
#include <cstring>
#include <new>

#include "hostkit/memory.h"
#include "tests/checking_heap/checking_heap.h"
#include "tests/checking_heap/reports.h"

namespace {

// ---- Blocks that aren't checked, known by what stands in front of them ----

constexpr char UncheckedMark[Margin + 1] = "not checked-----";
std::atomic<int> unchecked = 0;

bool IsUnchecked(void* block) {
    return !TheHeap().IsGuarded(block) &&
           !std::memcmp(static_cast<char*>(block) - Margin, UncheckedMark, Margin);
}
void* MemoryOf(void* block) {
    return static_cast<char*>(block) - Margin;
}
void* BlockIn(void* memory) {
    return memory ? static_cast<char*>(memory) + Margin : nullptr;
}
void* AllocateUnchecked(size_t size) {
    void* memory = HeapAlloc(GetProcessHeap(), 0, size + Margin);
    if (memory) std::memcpy(memory, UncheckedMark, Margin);
    return BlockIn(memory);
}

// ---- All blocks ----

void* Allocate(size_t size, Maker maker) {
    if (unchecked || IsReporting()) return AllocateUnchecked(size);
    void* block = LockedHeap()->Allocate(size, maker);
    if (!block) hostMemoryWasShort = true;
    return block;
}
void Free(void* block, Maker maker) {
    if (!block) return;
    if (IsUnchecked(block))
        HeapFree(GetProcessHeap(), 0, MemoryOf(block));
    else if (!IsReporting())
        LockedHeap()->Free(block, maker);
}
size_t SizeOf(void* block) {
    return IsUnchecked(block) ? HeapSize(GetProcessHeap(), 0, MemoryOf(block)) - Margin
                              : LockedHeap()->SizeOf(block);
}

}  // namespace

UncheckedBlocks::UncheckedBlocks() {
    ++unchecked;
}
UncheckedBlocks::~UncheckedBlocks() {
    --unchecked;
}

// ---- The host kit's allocator ----

void* HostAllocate(size_t size) {
    return Allocate(size, Maker::Host);
}
void* HostAllocateZeroed(size_t count, size_t size) {
    if (size && count > SIZE_MAX / size) return nullptr;
    void* block = Allocate(count * size, Maker::Host);
    return block ? std::memset(block, 0, count * size) : nullptr;
}
// It always moves, so that an address that was kept shows up.
void* HostReallocate(void* block, size_t size) {
    if (block && unchecked && IsUnchecked(block))
        return BlockIn(HeapReAlloc(GetProcessHeap(), 0, MemoryOf(block), size + Margin));
    void* moved = Allocate(size, Maker::Host);
    if (!block || !moved) return moved;
    std::memcpy(moved, block, std::min(size, SizeOf(block)));
    Free(block, Maker::Host);
    return moved;
}
void HostFree(void* block) {
    Free(block, Maker::Host);
}
void* HostTakeSmall(size_t size) {
    return HostAllocate(size);
}
void HostGiveSmall(void* block, size_t) {
    HostFree(block);
}

// ---- C++ ----

void* operator new(size_t size) {
    void* block = Allocate(size, Maker::New);
    if (!block) throw std::bad_alloc();
    return block;
}
void* operator new(size_t size, const std::nothrow_t&) noexcept {
    return Allocate(size, Maker::New);
}
void operator delete(void* block) noexcept {
    Free(block, Maker::New);
}
void operator delete(void* block, size_t) noexcept {
    Free(block, Maker::New);
}
