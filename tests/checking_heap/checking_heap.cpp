#include "tests/checking_heap/checking_heap.h"

#include <windows.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstring>
#include <exception>
#include <new>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include "hostkit/memory.h"
#include "tests/checking_heap/call_stack.h"

namespace {

constexpr size_t PageSize = 4096;
constexpr size_t GuardedRange = size_t{32} << 30;  // addresses, not memory
// Each guarded block costs the system a mapping, of which a process has 65,530.
constexpr size_t MostGuardedAtOnce = 20'000;
constexpr uint64_t AlwaysGuarded = 20'000;  // so many blocks of a test; then one in 32
constexpr size_t LargeBlock = 1 << 15;      // always guarded, too
constexpr size_t Margin = 16;
constexpr size_t MostFreedKept = 4096;

constexpr char MarginByte = '\xFD';
constexpr char FreshByte = '\xCD';
constexpr char FreedByte = '\xFE';

constexpr CallStack NoStack{};  // of blocks that aren't in the sample

enum class Maker { Host, New };

// What the heap itself needs comes from the system's.
template <class Item>
struct SystemAllocator {
    using value_type = Item;
    SystemAllocator() = default;
    template <class Other>
    SystemAllocator(const SystemAllocator<Other>&) {}
    Item* allocate(size_t count) {
        return static_cast<Item*>(HeapAlloc(GetProcessHeap(), 0, count * sizeof(Item)));
    }
    void deallocate(Item* items, size_t) { HeapFree(GetProcessHeap(), 0, items); }
    bool operator==(const SystemAllocator&) const { return true; }
};
template <class Item>
using SystemVector = std::vector<Item, SystemAllocator<Item>>;

struct StackHash {
    size_t operator()(const CallStack& stack) const {
        size_t hash = 0;
        for (void* frame : stack.frames)
            hash = (hash ^ reinterpret_cast<size_t>(frame)) * 0x9E3779B97F4A7C15;
        return hash ^ hash >> 32;
    }
};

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

    size_t FrontMargin() const {
        return region ? std::min<size_t>(Margin, begin - region) : Margin;
    }
    size_t BackMargin() const { return region ? region + regionSize - (begin + size) : Margin; }
};

const char* NameOf(Maker maker) {
    return maker == Maker::New ? "new" : "HostAllocate";
}

bool IsFilled(const char* bytes, size_t count, char value) {
    return !count || (*bytes == value && !std::memcmp(bytes, bytes + 1, count - 1));
}

CallStack StackOf(CONTEXT context) {
    CallStack stack{};
    for (void*& frame : stack.frames) {
        if (!context.Rip) break;
        // The innermost function stands at its instruction, the others behind their calls.
        frame = reinterpret_cast<void*>(context.Rip + (&frame == stack.frames.data()));
        DWORD64 base;
        if (auto* function = RtlLookupFunctionEntry(context.Rip, &base, nullptr)) {
            void* data;
            DWORD64 establisher;
            RtlVirtualUnwind(UNW_FLAG_NHANDLER, base, context.Rip, function, &context, &data,
                             &establisher, nullptr);
        } else {
            context.Rip = *reinterpret_cast<DWORD64*>(context.Rsp);
            context.Rsp += sizeof(DWORD64);
        }
    }
    return stack;
}

class Heap {
  public:
    Heap() { blocks_.max_load_factor(0.3F); }

    void* Allocate(size_t size, Maker maker) {
        if (MustFail() || size > limit_ || bytes_ > limit_ - size) return nullptr;
        const uint64_t number = ++made_;
        Block block{.size = size, .number = number, .maker = maker};
        const bool checked = thorough_ || number - testBegan_ <= AlwaysGuarded ||
                             size >= LargeBlock || number * 0x9E3779B97F4A7C15 >> 59 == 0;
        if (!(checked && MakeGuarded(block)) && !MakePlain(block)) return nullptr;
        block.made = checked ? Here() : &NoStack;
        std::memset(block.begin - block.FrontMargin(), MarginByte, block.FrontMargin());
        std::memset(block.begin, FreshByte, size);
        std::memset(block.begin + size, MarginByte, block.BackMargin());
        Live(blocks_.emplace(block.begin, block).first->second);
        return block.begin;
    }

    void Free(void* address, Maker maker) {
        Block& block = Find(address);
        if (block.maker != maker)
            Stop(maker == Maker::New ? "deleted, but made by HostAllocate"
                                     : "freed by HostFree, but made by new",
                 &block);
        CheckMargins(block);
        --live_;
        bytes_ -= block.size;
        block.freed = block.made == &NoStack ? &NoStack : Here();
        Unlist(block);
        if (block.region) {
            VirtualFree(block.region, block.regionSize, MEM_DECOMMIT);
            --guardedNow_;
        } else {
            std::memset(block.begin, FreedByte, block.size);
        }
        Keep(block);
    }

    bool IsGuarded(void* address) const {
        return range_ && address >= range_ && address < range_ + GuardedRange;
    }

    size_t SizeOf(void* address) { return Find(address).size; }

    template <class Visit>
    void ForEachLive(uint64_t first, Visit visit) const {
        for (const Block* block = newest_; block && block->number >= first; block = block->older)
            visit(*block);
    }

    void Accept(uint64_t first) {
        while (newest_ && newest_->number >= first) Unlist(*newest_);
    }

    // Tells about an access that the system refused, when it was to one of these blocks.
    void ExplainFault(char* address, const CallStack& stack) {
        if (!IsGuarded(address)) return;
        for (const auto& [begin, block] : blocks_) {
            if (!block.region || address < block.region ||
                address >= block.region + block.regionSize + PageSize)
                continue;
            Stop(block.freed ? "used after it was freed" : "used past its end", &block, &stack);
        }
        Stop("used long after it was freed", nullptr, &stack);
    }

    [[noreturn]] void StopCrashed(DWORD code, const CallStack& stack) {
        stoppingThread_ = GetCurrentThreadId();
        const std::string text = Describe({stack})[0];
        std::fprintf(stderr, "The program crashed with code %lX.\n%s", code, text.c_str());
        End();
    }
    [[noreturn]] void StopHanging(HANDLE thread) {
        stoppingThread_ = GetCurrentThreadId();
        SuspendThread(thread);
        CONTEXT context{};
        context.ContextFlags = CONTEXT_FULL;
        GetThreadContext(thread, &context);
        const std::string text = Describe({StackOf(context)})[0];
        // Wine ends a thread whose stack is used up, without a word.
        DWORD code = STILL_ACTIVE;
        GetExitCodeThread(thread, &code);
        std::fprintf(
            stderr, "The program hangs%s.\n%s",
            code == STILL_ACTIVE ? "" : ": its main thread ended, as after a stack overflow",
            text.c_str());
        End();
    }

    char note_[300] = "";

    uint64_t made_ = 0;
    uint64_t testBegan_ = 0;
    size_t live_ = 0;
    size_t bytes_ = 0;  // of the living blocks
    size_t limit_ = SIZE_MAX;
    int thorough_ = 0;
    DWORD failingThread_ = 0;
    int64_t untilFailure_ = 0;
    bool isPaused_ = false;
    int series_ = 0;  // 0: only one allocation fails
    int pass_ = 0;
    int failed_ = 0;
    const CallStack* lastFailure_ = nullptr;
    DWORD stoppingThread_ = 0;  // it needs memory for its report

  private:
    bool MustFail() {
        if (!failingThread_ || isPaused_ || failingThread_ != GetCurrentThreadId()) return false;
        if (series_) return MustFailHere();
        if (untilFailure_-- != 0) return false;
        lastFailure_ = Here();
        return true;
    }
    // Some succeed after each, so that the program goes on and comes to other places.
    bool MustFailHere() {
        constexpr int pause = 100;
        if (untilFailure_-- > 0) return false;
        const CallStack* place = Here();
        Failure& failure = failures_.emplace(place, Failure{series_, 0}).first->second;
        if (failure.series != series_ || failure.pass == pass_) return false;
        failure.pass = pass_;
        untilFailure_ = pause;
        lastFailure_ = place;
        ++failed_;
        return true;
    }

    const CallStack* Here() { return &*stacks_.insert(CurrentCallStack()).first; }

    void Live(Block& block) {
        ++live_;
        bytes_ += block.size;
        block.older = newest_;
        (newest_ ? newest_->newer : oldest_) = &block;
        newest_ = &block;
    }
    void Unlist(Block& block) {
        if (!block.number) return;
        (block.older ? block.older->newer : oldest_) = block.newer;
        (block.newer ? block.newer->older : newest_) = block.older;
        block.number = 0;
    }

    bool MakeGuarded(Block& block) {
        if (!range_)
            range_ = nextRegion_ =
                static_cast<char*>(VirtualAlloc(nullptr, GuardedRange, MEM_RESERVE, PAGE_NOACCESS));
        // Nobody relies on more than what the size allows, except for what `new` promises. So the
        // text of an odd length ends right at the guard.
        const size_t alignment =
            block.maker == Maker::New ? Margin : (block.size | Margin) & -(block.size | Margin);
        // The system itself reads the first 8 bytes of a path, however short that is.
        constexpr size_t least = 8;
        const size_t room = std::max(least, (block.size + alignment - 1) & ~(alignment - 1));
        const size_t pages = std::max(PageSize, (room + PageSize - 1) & ~(PageSize - 1));
        if (room < block.size || guardedNow_ >= MostGuardedAtOnce ||
            static_cast<size_t>(range_ + GuardedRange - nextRegion_) < pages + PageSize)
            return false;
        if (!VirtualAlloc(nextRegion_, pages, MEM_COMMIT, PAGE_READWRITE)) return false;
        block.region = nextRegion_;
        block.regionSize = pages;
        block.begin = block.region + pages - room;
        nextRegion_ += pages + PageSize;
        ++guardedNow_;
        return true;
    }
    static bool MakePlain(Block& block) {
        if (block.size > SIZE_MAX / 2) return false;
        auto* memory = static_cast<char*>(HeapAlloc(GetProcessHeap(), 0, block.size + 2 * Margin));
        block.begin = memory + Margin;
        return memory != nullptr;
    }

    Block& Find(void* address) {
        auto found = blocks_.find(address);
        if (found == blocks_.end()) Stop("freed, but is no block, or was freed long ago", nullptr);
        if (found->second.freed) Stop("freed twice", &found->second);
        return found->second;
    }

    void CheckMargins(const Block& block) {
        if (!IsFilled(block.begin + block.size, block.BackMargin(), MarginByte))
            Stop("written past its end", &block);
        if (!IsFilled(block.begin - block.FrontMargin(), block.FrontMargin(), MarginByte))
            Stop("written in front of its beginning", &block);
    }

    // The last ones stay known for a while, and out of use.
    void Keep(const Block& block) {
        if (freed_.size() < MostFreedKept) return freed_.push_back(block.begin);
        char*& place = freed_[nextFreed_];
        nextFreed_ = (nextFreed_ + 1) % MostFreedKept;
        auto oldest = blocks_.find(std::exchange(place, block.begin));
        const Block& gone = oldest->second;
        if (!gone.region) {
            CheckMargins(gone);
            if (!IsFilled(gone.begin, gone.size, FreedByte))
                Stop("written to after it was freed", &gone);
            HeapFree(GetProcessHeap(), 0, gone.begin - Margin);
        }
        blocks_.erase(oldest);
    }

    [[noreturn]] void Stop(const char* what, const Block* block, const CallStack* stack = nullptr) {
        stoppingThread_ = GetCurrentThreadId();
        std::vector<CallStack> stacks = {stack ? *stack : CurrentCallStack()};
        if (block) stacks.push_back(*block->made);
        if (block && block->freed) stacks.push_back(*block->freed);
        const std::vector<std::string> texts = Describe(stacks);
        if (block)
            std::fprintf(stderr, "A block of %zu bytes is %s.\n", block->size, what);
        else
            std::fprintf(stderr, "Memory is %s.\n", what);
        std::fprintf(stderr, "  Now:\n%s", texts[0].c_str());
        if (texts.size() > 1)
            std::fprintf(stderr, "  Made by %s:\n%s", NameOf(block->maker), texts[1].c_str());
        if (texts.size() > 2) std::fprintf(stderr, "  Freed:\n%s", texts[2].c_str());
        End();
    }
    [[noreturn]] void End() {
        if (*note_) std::fprintf(stderr, "%s\n", note_);
        if (lastFailure_)
            std::fprintf(stderr, "The last allocation that failed:\n%s",
                         Describe({*lastFailure_})[0].c_str());
        std::fflush(stdout);
        std::fflush(stderr);
        TerminateProcess(GetCurrentProcess(), 3);
        __builtin_unreachable();
    }

    std::unordered_map<void*, Block, std::hash<void*>, std::equal_to<>,
                       SystemAllocator<std::pair<void* const, Block>>>
        blocks_;
    std::unordered_set<CallStack, StackHash, std::equal_to<>, SystemAllocator<CallStack>> stacks_;
    struct Failure {
        int series;
        int pass;
    };
    std::unordered_map<const CallStack*, Failure, std::hash<const CallStack*>, std::equal_to<>,
                       SystemAllocator<std::pair<const CallStack* const, Failure>>>
        failures_;
    Block* oldest_ = nullptr;
    Block* newest_ = nullptr;
    SystemVector<char*> freed_;
    size_t nextFreed_ = 0;
    char* range_ = nullptr;
    char* nextRegion_ = nullptr;
    size_t guardedNow_ = 0;
};

LONG CALLBACK OnFault(EXCEPTION_POINTERS* fault);

// It serves what runs before main and after it, so it is made on first use and never destroyed.
Heap& TheHeap() {
    alignas(Heap) static char place[sizeof(Heap)];
    static Heap* heap = [] {
        AddVectoredExceptionHandler(1, OnFault);
        return new (place) Heap;
    }();
    return *heap;
}

SRWLOCK lock = SRWLOCK_INIT;

template <class Step>
auto Locked(Step step) {
    struct Guard {
        Guard() { AcquireSRWLockExclusive(&lock); }
        ~Guard() { ReleaseSRWLockExclusive(&lock); }
    } guard;
    return step(TheHeap());
}

bool IsStopping() {
    return TheHeap().stoppingThread_ == GetCurrentThreadId();
}

// ---- Blocks that aren't checked, known by what stands in front of them ----

constexpr char UncheckedMark[Margin + 1] = "not checked-----";
std::atomic<int> unchecked = 0;

void* AllocateUnchecked(size_t size) {
    auto* memory = static_cast<char*>(HeapAlloc(GetProcessHeap(), 0, size + Margin));
    return memory ? std::memcpy(memory, UncheckedMark, Margin), memory + Margin : nullptr;
}
bool IsUnchecked(void* block) {
    return !TheHeap().IsGuarded(block) &&
           !std::memcmp(static_cast<char*>(block) - Margin, UncheckedMark, Margin);
}

void* ReallocateUnchecked(void* block, size_t size) {
    auto* memory = static_cast<char*>(
        HeapReAlloc(GetProcessHeap(), 0, static_cast<char*>(block) - Margin, size + Margin));
    return memory ? memory + Margin : nullptr;
}
size_t SizeOf(void* block) {
    if (IsUnchecked(block))
        return HeapSize(GetProcessHeap(), 0, static_cast<char*>(block) - Margin) - Margin;
    return Locked([=](Heap& heap) { return heap.SizeOf(block); });
}

void* Allocate(size_t size, Maker maker) {
    if (unchecked || IsStopping()) return AllocateUnchecked(size);
    return Locked([=](Heap& heap) { return heap.Allocate(size, maker); });
}
void Free(void* block, Maker maker) {
    if (!block) return;
    if (IsUnchecked(block))
        HeapFree(GetProcessHeap(), 0, static_cast<char*>(block) - Margin);
    else if (!IsStopping())
        Locked([=](Heap& heap) { heap.Free(block, maker); });
}

LONG CALLBACK OnFault(EXCEPTION_POINTERS* fault) {
    const EXCEPTION_RECORD& record = *fault->ExceptionRecord;
    if (record.ExceptionCode == EXCEPTION_ACCESS_VIOLATION && record.NumberParameters > 1)
        TheHeap().ExplainFault(reinterpret_cast<char*>(record.ExceptionInformation[1]),
                               StackOf(*fault->ContextRecord));
    return EXCEPTION_CONTINUE_SEARCH;
}

// An exception that nobody catches.
void OnTerminate() {
    TheHeap().StopCrashed(0, CurrentCallStack());
}

LONG WINAPI OnCrash(EXCEPTION_POINTERS* fault) {
    TheHeap().StopCrashed(fault->ExceptionRecord->ExceptionCode, StackOf(*fault->ContextRecord));
}

}  // namespace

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
    if (block && unchecked && IsUnchecked(block)) return ReallocateUnchecked(block, size);
    void* moved = Allocate(size, Maker::Host);
    if (!block || !moved) return moved;
    std::memcpy(moved, block, std::min(size, SizeOf(block)));
    Free(block, Maker::Host);
    return moved;
}
void HostFree(void* block) {
    Free(block, Maker::Host);
}

// ---- C++ ----

void* HostTakeSmall(size_t size) {
    return HostAllocate(size);
}
void HostGiveSmall(void* block, size_t) {
    HostFree(block);
}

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

// ---- For tests ----

void SetHeapNote(const std::string& text) {
    Locked([&](Heap& heap) { std::snprintf(heap.note_, sizeof heap.note_, "%s", text.c_str()); });
}

void StopHangingThread(void* thread) {
    TheHeap().StopHanging(thread);
}

void SetHeapLimit(size_t bytes) {
    Locked([=](Heap& heap) { heap.limit_ = bytes; });
}

void BeginTestOnHeap() {
    SetUnhandledExceptionFilter(OnCrash);
    std::set_terminate(OnTerminate);
    Locked([](Heap& heap) { heap.testBegan_ = heap.made_; });
}

HeapMark::HeapMark() {
    Locked([this](Heap& heap) {
        first_ = heap.made_ + 1;
        former_ = heap.live_;
    });
}

bool HeapMark::HasGrown() const {
    return Locked([this](Heap& heap) { return heap.live_ > former_; });
}

size_t HeapMark::CountLive() const {
    return Locked([this](Heap& heap) {
        size_t count = 0;
        heap.ForEachLive(first_, [&](const Block&) { ++count; });
        return count;
    });
}

std::string HeapMark::ListLive() const {
    struct Place {
        const CallStack* stack;
        size_t count;
        size_t bytes;
    };
    SystemVector<Place> places;
    Locked([&](Heap& heap) {
        heap.ForEachLive(first_, [&](const Block& block) {
            auto place = std::ranges::find(places, block.made, &Place::stack);
            if (place == places.end()) place = places.insert(place, {block.made, 0, 0});
            ++place->count;
            place->bytes += block.size;
        });
    });
    std::ranges::sort(places, std::greater(), &Place::count);
    const size_t shown = std::min<size_t>(places.size(), 10);
    std::vector<CallStack> stacks;
    for (size_t i = 0; i < shown; ++i) stacks.push_back(*places[i].stack);
    const std::vector<std::string> makers = Describe(stacks);
    std::string text;
    for (size_t i = 0; i < shown; ++i)
        text += std::to_string(places[i].count) + " blocks, " + std::to_string(places[i].bytes) +
                " bytes, made by\n" + makers[i];
    if (shown < places.size()) text += "and others\n";
    return text;
}

void HeapMark::AcceptLive() const {
    Locked([this](Heap& heap) { heap.Accept(first_); });
}

FailingAllocation::FailingAllocation(int64_t after) {
    Locked([=](Heap& heap) {
        heap.failingThread_ = GetCurrentThreadId();
        heap.untilFailure_ = after;
        heap.series_ = 0;
    });
}
FailingAllocation::~FailingAllocation() {
    End();
}
void FailingAllocation::End() {
    Locked([](Heap& heap) { heap.failingThread_ = 0; });
}
bool FailingAllocation::HasFailed() const {
    return Locked([](Heap& heap) { return heap.untilFailure_ < 0; });
}

std::string FailingAllocation::Where() const {
    if (!HasFailed()) return "none failed";
    return Describe({*Locked([](Heap& heap) { return heap.lastFailure_; })})[0];
}

FailingPlaces::FailingPlaces(int series) {
    Locked([=, this](Heap& heap) {
        heap.failingThread_ = GetCurrentThreadId();
        heap.untilFailure_ = 0;
        heap.series_ = series;
        ++heap.pass_;
        former_ = heap.failed_;
    });
}
FailingPlaces::~FailingPlaces() {
    Locked([](Heap& heap) {
        heap.failingThread_ = 0;
        heap.lastFailure_ = nullptr;
    });
}
int FailingPlaces::Count() const {
    return Locked([this](Heap& heap) { return heap.failed_ - former_; });
}

PausedFailures::PausedFailures(bool isPaused)
    : former_(Locked([=](Heap& heap) { return std::exchange(heap.isPaused_, isPaused); })) {}
PausedFailures::~PausedFailures() {
    Locked([this](Heap& heap) { heap.isPaused_ = former_; });
}

UncheckedBlocks::UncheckedBlocks() {
    ++unchecked;
}
UncheckedBlocks::~UncheckedBlocks() {
    --unchecked;
}

ThoroughChecks::ThoroughChecks() {
    Locked([](Heap& heap) { ++heap.thorough_; });
}
ThoroughChecks::~ThoroughChecks() {
    Locked([](Heap& heap) { --heap.thorough_; });
}
