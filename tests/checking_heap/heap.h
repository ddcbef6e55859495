// The blocks of the checking heap, and what is checked about them. checking_heap.h says what for.
#pragma once

#include <cstddef>
#include <cstdint>

#include "tests/checking_heap/call_stack.h"
#include "tests/checking_heap/failures.h"
#include "tests/checking_heap/system_memory.h"

enum class Maker { Host, New };

// So many bytes at least stand around a block and are looked at when it is freed.
inline constexpr size_t Margin = 16;

struct Block {
    char* begin;
    size_t size;
    char* region;  // the pages of a guarded block; null for one of the system's heap
    size_t regionSize;
    uint64_t number;  // 0 once it is freed or accepted
    const CallStack* made;
    const CallStack* freed;  // null while it lives
    Block* older;            // the living ones, in the order in which they were made
    Block* newer;
    Maker maker;

    size_t FrontMargin() const;
    size_t BackMargin() const;
};

class Heap {
  public:
    Heap();

    void* Allocate(size_t size, Maker maker);
    void Free(void* address, Maker maker);
    size_t SizeOf(void* address) { return Find(address).size; }
    // Does the address belong to the pages of guarded blocks?
    bool IsGuarded(const void* address) const;
    // Tells about an access that the system refused, when it was to one of these blocks.
    void ExplainFault(char* address, const CallStack& stack);

    template <class Visit>
    void ForEachLive(uint64_t first, Visit visit) const {
        for (const Block* block = newest_; block && block->number >= first; block = block->older)
            visit(*block);
    }
    void Accept(uint64_t first);

    uint64_t made = 0;
    uint64_t testBegan = 0;  // as many were made before it
    size_t live = 0;
    size_t bytes = 0;  // of the living blocks
    size_t limit = SIZE_MAX;
    int thorough = 0;
    Failures failures;

  private:
    struct StackHash {
        size_t operator()(const CallStack& stack) const;
    };

    bool IsChecked(const Block& block) const;
    bool MakeGuarded(Block& block);
    static bool MakePlain(Block& block);
    Block& Find(void* address);
    void List(Block& block);
    void Unlist(Block& block);
    void Keep(const Block& block);
    const CallStack* Here();

    SystemMap<void*, Block> blocks_;
    SystemSet<CallStack, StackHash> stacks_;
    Block* newest_ = nullptr;
    SystemVector<char*> freed_;  // the last ones, which are still known
    size_t nextFreed_ = 0;
    char* range_ = nullptr;
    char* nextRegion_ = nullptr;
    size_t guardedNow_ = 0;
};

// The one of this program. It serves what runs before main and after it.
Heap& TheHeap();

// Nobody else works on it meanwhile.
class LockedHeap {
  public:
    LockedHeap();
    ~LockedHeap();
    LockedHeap(const LockedHeap&) = delete;
    Heap* operator->() const { return &TheHeap(); }
};
