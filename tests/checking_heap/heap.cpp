/*
 * Hands out blocks with filled margins around them, and finds misuse when a block is freed, when a
 * freed one is forgotten, or when the system refuses an access. Allocate puts a checked block in
 * front of a guard page if it can, otherwise it takes the system's heap, and enters the block in a
 * map by address and a list by number. Free puts the memory out of use, but the map knows the
 * block until Keep drops it. Heap's methods take no lock themselves: LockedHeap holds it around
 * them.
 */
#include "tests/checking_heap/heap.h"

#include <algorithm>
#include <cstring>
#include <new>

#include "tests/checking_heap/reports.h"

namespace {

constexpr size_t PageSize = 4096;
// No part of the range is handed out twice. The smallest region takes two pages with its guard, so
// there are at most 4,194,304 of them; then blocks become plain.
constexpr size_t GuardedRange = size_t{32} << 30;  // addresses, not memory
// Each guarded block costs the system a mapping, of which a process has 65,530.
constexpr size_t MostGuardedAtOnce = 20'000;
constexpr uint64_t AlwaysChecked = 20'000;  // so many blocks of a test; then one in 32
constexpr size_t LargeBlock = 1 << 15;      // always checked, too
constexpr size_t MostFreedKept = 4096;

constexpr char MarginByte = '\xFD';
constexpr char FreshByte = '\xCD';
constexpr char FreedByte = '\xFE';

constexpr CallStack NoStack{};  // of blocks that aren't in the sample

constexpr uint64_t Scatter(uint64_t number) {
    return number * 0x9E3779B97F4A7C15;
}

// Compares the bytes with themselves one place further on: if the first is right and each equals
// its neighbour, all are right.
bool IsFilled(const char* bytes, size_t count, char value) {
    return !count || (*bytes == value && !std::memcmp(bytes, bytes + 1, count - 1));
}

void CheckMargins(const Block& block) {
    if (!IsFilled(block.begin + block.size, block.BackMargin(), MarginByte))
        StopAtBlock("written past its end", &block);
    if (!IsFilled(block.begin - block.FrontMargin(), block.FrontMargin(), MarginByte))
        StopAtBlock("written in front of its beginning", &block);
}

// Nobody relies on more than what the size allows, except for what `new` promises. So the text of
// an odd length ends right at the guard.
size_t AlignmentOf(const Block& block) {
    // The lowest set bit is the largest power of two that divides the size, and Margin caps it at
    // 16: 24 gives 8, 13 gives 1, 32 gives 16.
    const size_t bits = block.size | Margin;
    return block.maker == Maker::New ? Margin : bits & -bits;
}

size_t RoundUp(size_t size, size_t unit) {
    return (size + unit - 1) & ~(unit - 1);
}

}  // namespace

size_t Block::FrontMargin() const {
    return region ? std::min<size_t>(Margin, begin - region) : Margin;
}
size_t Block::BackMargin() const {
    return region ? region + regionSize - (begin + size) : Margin;
}

size_t Heap::StackHash::operator()(const CallStack& stack) const {
    size_t hash = 0;
    for (void* frame : stack.frames) hash = Scatter(hash ^ reinterpret_cast<size_t>(frame));
    return hash ^ hash >> 32;
}

Heap::Heap() {
    blocks_.max_load_factor(0.3F);
}

// ---- Making ----

void* Heap::Allocate(size_t size, Maker maker) {
    // `size > limit` is asked first so that `limit - size` can't wrap. With a limit of 100 and 90
    // bytes living, 10 more pass and 11 don't.
    if (failures.MustFail([this] { return Here(); }) || size > limit || bytes > limit - size)
        return nullptr;
    Block block{.size = size, .number = ++made, .maker = maker};
    const bool isChecked = IsChecked(block);
    if (!(isChecked && MakeGuarded(block)) && !MakePlain(block)) return nullptr;
    block.made = isChecked ? Here() : &NoStack;
    std::memset(block.begin - block.FrontMargin(), MarginByte, block.FrontMargin());
    std::memset(block.begin, FreshByte, size);
    std::memset(block.begin + size, MarginByte, block.BackMargin());
    // The map doesn't move its entries when it grows, so the list's pointers hold until Keep
    // erases an entry.
    List(blocks_.emplace(block.begin, block).first->second);
    return block.begin;
}

bool Heap::IsChecked(const Block& block) const {
    return thorough || block.number - testBegan <= AlwaysChecked || block.size >= LargeBlock ||
           Scatter(block.number) >> 59 == 0;
}

bool Heap::MakeGuarded(Block& block) {
    if (!range_)
        range_ = nextRegion_ =
            static_cast<char*>(VirtualAlloc(nullptr, GuardedRange, MEM_RESERVE, PAGE_NOACCESS));
    // The system itself reads the first 8 bytes of a path, however short that is.
    const size_t room = std::max<size_t>(8, RoundUp(block.size, AlignmentOf(block)));
    const size_t pages = RoundUp(room, PageSize);
    // If `pages` is less than the size, rounding up has wrapped.
    if (pages < block.size || guardedNow_ >= MostGuardedAtOnce ||
        static_cast<size_t>(range_ + GuardedRange - nextRegion_) < pages + PageSize)
        return false;
    if (!VirtualAlloc(nextRegion_, pages, MEM_COMMIT, PAGE_READWRITE)) return false;
    block.region = nextRegion_;
    block.regionSize = pages;
    // 13 bytes from `new` take a room of 16 and begin at 4080 of the page, with 3 margin bytes
    // behind them; 13 from the host begin at 4083 and end at the guard.
    block.begin = block.region + pages - room;
    // The page skipped here is reserved but never committed, so that touching it faults.
    nextRegion_ += pages + PageSize;
    ++guardedNow_;
    return true;
}

bool Heap::MakePlain(Block& block) {
    if (block.size > SIZE_MAX / 2) return false;
    auto* memory = static_cast<char*>(HeapAlloc(GetProcessHeap(), 0, block.size + 2 * Margin));
    block.begin = memory + Margin;
    return memory != nullptr;
}

// ---- Freeing ----

void Heap::Free(void* address, Maker maker) {
    Block& block = Find(address);
    if (block.maker != maker)
        StopAtBlock(maker == Maker::New ? "deleted, but made by HostAllocate"
                                        : "freed by HostFree, but made by new",
                    &block);
    // Has to come before the pages are given back, after which the margins can't be read.
    CheckMargins(block);
    --live;
    bytes -= block.size;
    // Set even for blocks outside the sample, since Find tells by it that a block is freed twice.
    block.freed = block.made == &NoStack ? &NoStack : Here();
    Unlist(block);
    if (block.region) {
        // Gives back the memory but not the addresses, so that a late access faults instead of
        // hitting a newer block.
        VirtualFree(block.region, block.regionSize, MEM_DECOMMIT);
        --guardedNow_;
    } else {
        std::memset(block.begin, FreedByte, block.size);
    }
    Keep(block);
}

Block& Heap::Find(void* address) {
    auto found = blocks_.find(address);
    if (found == blocks_.end())
        StopAtBlock("freed, but is no block, or was freed long ago", nullptr);
    if (found->second.freed) StopAtBlock("freed twice", &found->second);
    return found->second;
}

// The last ones stay known for a while, and out of use.
void Heap::Keep(const Block& block) {
    if (freed_.size() < MostFreedKept) return freed_.push_back(block.begin);
    // From here on `freed_` is a ring, and the place at nextFreed_ holds the block that was freed
    // longest ago.
    char*& place = freed_[nextFreed_];
    nextFreed_ = (nextFreed_ + 1) % MostFreedKept;
    auto oldest = blocks_.find(std::exchange(place, block.begin));
    const Block& gone = oldest->second;
    if (!gone.region) {
        CheckMargins(gone);
        if (!IsFilled(gone.begin, gone.size, FreedByte))
            StopAtBlock("written to after it was freed", &gone);
        HeapFree(GetProcessHeap(), 0, gone.begin - Margin);
    }
    blocks_.erase(oldest);
}

// ---- What is known of them ----

const CallStack* Heap::Here() {
    // Equal stacks share one entry, and none is ever removed. So a stack's address can stand for
    // it, as it does in Failures.
    return &*stacks_.insert(CurrentCallStack()).first;
}

void Heap::List(Block& block) {
    ++live;
    bytes += block.size;
    block.older = newest_;
    if (newest_) newest_->newer = &block;
    newest_ = &block;
}

void Heap::Unlist(Block& block) {
    // A block that Accept took out of the list still comes here when it is freed.
    if (!block.number) return;
    if (block.older) block.older->newer = block.newer;
    (block.newer ? block.newer->older : newest_) = block.older;
    block.number = 0;
}

void Heap::Accept(uint64_t first) {
    while (newest_ && newest_->number >= first) Unlist(*newest_);
}

bool Heap::IsGuarded(const void* address) const {
    return range_ && address >= range_ && address < range_ + GuardedRange;
}

void Heap::ExplainFault(char* address, const CallStack& stack) {
    if (!IsGuarded(address)) return;
    for (const auto& [begin, block] : blocks_) {
        // The guard page counts as part of the block in front of it.
        if (!block.region || address < block.region ||
            address >= block.region + block.regionSize + PageSize)
            continue;
        StopAtBlock(block.freed ? "used after it was freed" : "used past its end", &block, &stack);
    }
    StopAtBlock("used long after it was freed", nullptr, &stack);
}

// Made on first use and never destroyed.
Heap& TheHeap() {
    alignas(Heap) static char place[sizeof(Heap)];
    // The heap is built in static storage, so making it needs no allocation, and only a pointer is
    // left at exit, which has no destructor.
    static Heap* heap = [] {
        ReportFaults();
        return new (place) Heap;
    }();
    return *heap;
}

// Needs no constructor to run first. It isn't recursive: a thread that holds one LockedHeap and
// makes another waits forever.
static SRWLOCK lock = SRWLOCK_INIT;

LockedHeap::LockedHeap() {
    AcquireSRWLockExclusive(&lock);
}
LockedHeap::~LockedHeap() {
    ReleaseSRWLockExclusive(&lock);
}
