#include "tests/unit/engine/counted_memory.h"

#include <cstdlib>
#include <new>

constinit CountedMemory countedMemory;

void* operator new(size_t size) {
    void* block = countedMemory.allocationsLeft-- ? std::malloc(size) : nullptr;
    if (!block) throw std::bad_alloc();
    ++countedMemory.liveBlocks;
    return block;
}
void operator delete(void* block) noexcept {
    if (!block) return;
    --countedMemory.liveBlocks;
    std::free(block);
}
void operator delete(void* block, size_t) noexcept {
    operator delete(block);
}
