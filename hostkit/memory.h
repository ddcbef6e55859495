// The allocator that host, engine and extension libraries share: each frees the others' blocks.
// A shortage answers null, never more. Test programs link tests/checking_heap in its place, where
// the same calls find writes past a block, uses after a free, double frees and leaks.
#pragma once

#include <cstddef>
#include <memory>
#include <new>

void* HostAllocate(size_t size);
void* HostAllocateZeroed(size_t count, size_t size);
// Null leaves the old block as it was.
void* HostReallocate(void* block, size_t size);
void HostFree(void* block);

// An allocation was refused, one of `new` included, and nobody has answered for it so far: so a
// shortage is told even where somebody went on without the block.
inline bool hostMemoryWasShort = false;

// Blocks for small objects that are made and dropped all the time. A few of each size wait for the
// next one. The user-interface thread alone uses them, and nobody else frees them.
void* HostTakeSmall(size_t size);
void HostGiveSmall(void* block, size_t size);

// The base of such a class; it holds for derived classes as well.
struct SmallObject {
    static void* operator new(size_t size) {
        void* block = HostTakeSmall(size);
        return block ? block : throw std::bad_alloc();
    }
    static void* operator new(size_t size, const std::nothrow_t&) noexcept {
        return HostTakeSmall(size);
    }
    static void operator delete(void* block, size_t size) { HostGiveSmall(block, size); }
};

struct HostDeleter {
    void operator()(void* block) const { HostFree(block); }
};
template <class Block>
using HostOwned = std::unique_ptr<Block, HostDeleter>;
