// The allocator of the test programs. It is linked in place of hostkit/memory.cpp, and C++ `new`
// goes through it, too, so the product's own heap pays nothing for it.
//
// A block ends where a page begins that can't be read or written, and a freed block can't be
// either. The first of these stops the program, with the stacks of those involved: an access past a
// block or to a freed one, a write in front of a block, freeing twice, freeing what is no block,
// mixing `new` with HostFree. Of a test that makes very many blocks that holds for the first ones
// and a sample of the others; the rest is checked when it is freed.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

// What the program is doing, for the reports: a line of text.
void SetHeapNote(const std::string& text);

// Stops the program with the stack of a thread that doesn't come to an end.
[[noreturn]] void StopHangingThread(void* thread);

// An allocation that would take more than so many bytes together fails.
void SetHeapLimit(size_t bytes);

// The next blocks are the first ones of a test.
void BeginTestOnHeap();

// A point in time, to ask what has been made since and was not freed.
class HeapMark {
  public:
    HeapMark();
    size_t CountLive() const;
    // Is there more than there was? What only took another one's place doesn't count here.
    bool HasGrown() const;
    // Their sizes and where they were made, the same places taken together.
    std::string ListLive() const;
    // They live on for a good reason: from now on no mark counts them.
    void AcceptLive() const;

  private:
    uint64_t first_;
    size_t former_;
};

// Lets one allocation of this thread fail: the next one, or the one after so many others.
class FailingAllocation {
  public:
    explicit FailingAllocation(int64_t after = 0);
    ~FailingAllocation();
    FailingAllocation(const FailingAllocation&) = delete;
    void End();  // from now on all succeed
    bool HasFailed() const;
    std::string Where() const;  // the stack of the one that failed

  private:
    int former_;
};

// Lets allocations of this thread fail, each place that makes some once. What a series tried no
// other series tries again; the same one does.
class FailingPlaces {
  public:
    explicit FailingPlaces(int series);
    ~FailingPlaces();
    FailingPlaces(const FailingPlaces&) = delete;
    int Count() const;  // of those that failed

  private:
    int former_;
};
// For code in between that is not to be tried, and for what is to be tried inside of that.
class PausedFailures {
  public:
    explicit PausedFailures(bool isPaused = true);
    ~PausedFailures();
    PausedFailures(const PausedFailures&) = delete;

  private:
    bool former_;
};

// For tests that measure time. What is made meanwhile comes from the system's heap, unchecked.
class UncheckedBlocks {
  public:
    UncheckedBlocks();
    ~UncheckedBlocks();
    UncheckedBlocks(const UncheckedBlocks&) = delete;
};

// Every block that is made meanwhile is guarded and knows its stack, whatever it costs.
class ThoroughChecks {
  public:
    ThoroughChecks();
    ~ThoroughChecks();
    ThoroughChecks(const ThoroughChecks&) = delete;
};
