#include "tests/checking_heap/checking_heap.h"

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

#include "tests/checking_heap/reports.h"

void SetHeapLimit(size_t bytes) {
    LockedHeap()->limit = bytes;
}

void BeginTestOnHeap() {
    ReportCrashes();
    const LockedHeap heap;
    heap->testBegan = heap->made;
}

ThoroughChecks::ThoroughChecks() {
    ++LockedHeap()->thorough;
}
ThoroughChecks::~ThoroughChecks() {
    --LockedHeap()->thorough;
}

// ---- What was made since ----

HeapMark::HeapMark() {
    const LockedHeap heap;
    first_ = heap->made + 1;
    former_ = heap->live;
}

bool HeapMark::HasGrown() const {
    return LockedHeap()->live > former_;
}

size_t HeapMark::CountLive() const {
    size_t count = 0;
    LockedHeap()->ForEachLive(first_, [&](const Block&) { ++count; });
    return count;
}

void HeapMark::AcceptLive() const {
    LockedHeap()->Accept(first_);
}

std::string HeapMark::ListLive() const {
    struct Place {
        const CallStack* stack;
        size_t count;
        size_t bytes;
    };
    SystemVector<Place> places;
    LockedHeap()->ForEachLive(first_, [&](const Block& block) {
        auto place = std::ranges::find(places, block.made, &Place::stack);
        if (place == places.end()) place = places.insert(place, {block.made, 0, 0});
        ++place->count;
        place->bytes += block.size;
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

// ---- Failures ----

FailingAllocation::FailingAllocation(int64_t after) {
    const LockedHeap heap;
    former_ = heap->failures.count;
    heap->failures.Begin(0, after);
}
FailingAllocation::~FailingAllocation() {
    End();
}
void FailingAllocation::End() {
    LockedHeap()->failures.End();
}
bool FailingAllocation::HasFailed() const {
    return LockedHeap()->failures.count > former_;
}
std::string FailingAllocation::Where() const {
    return HasFailed() ? Describe({*TheHeap().failures.last})[0] : "none failed";
}

FailingPlaces::FailingPlaces(int series) {
    const LockedHeap heap;
    former_ = heap->failures.count;
    heap->failures.Begin(series, 0);
}
FailingPlaces::~FailingPlaces() {
    LockedHeap()->failures.End();
}
int FailingPlaces::Count() const {
    return LockedHeap()->failures.count - former_;
}

PausedFailures::PausedFailures(bool isPaused)
    : former_(std::exchange(LockedHeap()->failures.isPaused, isPaused)) {}
PausedFailures::~PausedFailures() {
    LockedHeap()->failures.isPaused = former_;
}
