// The allocator that host, engine and extension libraries share: each frees the others' blocks.
// A shortage answers null, never more. Test programs link tests/checking_heap in its place, where
// the same calls find writes past a block, uses after a free, double frees and leaks.
#pragma once

#include <cstddef>
#include <memory>

void* HostAllocate(size_t size);
void* HostAllocateZeroed(size_t count, size_t size);
// Null leaves the old block as it was.
void* HostReallocate(void* block, size_t size);
void HostFree(void* block);

struct HostDeleter {
    void operator()(void* block) const { HostFree(block); }
};
template <class Block>
using HostOwned = std::unique_ptr<Block, HostDeleter>;
