#include "corvak/forms/controls/grid_axis.h"

#include <algorithm>

namespace corvak {

static constexpr int32_t largestSize = 10000;

void GridAxis::SetCount(int32_t count) {
    sizes_.resize(count, defaultSize);
    edges_.clear();
}

void GridAxis::Insert(int32_t at) {
    sizes_.insert(sizes_.begin() + at, defaultSize);
    edges_.clear();
}

void GridAxis::Remove(int32_t at) {
    sizes_.erase(sizes_.begin() + at);
    edges_.clear();
}

void GridAxis::Reorder(const std::vector<int32_t>& order) {
    std::vector<int32_t> sizes;
    sizes.reserve(order.size());
    for (const int32_t index : order) sizes.push_back(sizes_[index]);
    sizes_.swap(sizes);
    edges_.clear();
}

void GridAxis::SetFixedCount(int32_t count) {
    fixedCount_ = count;
}

int32_t GridAxis::Size(int32_t index) const {
    return sizes_[index] == defaultSize ? DefaultSize() : sizes_[index];
}

void GridAxis::SetSize(int32_t index, int32_t size) {
    sizes_[index] = std::clamp(size, defaultSize, largestSize);
    edges_.clear();
}

void GridAxis::SetWantedSize(int32_t size) {
    wantedSize_ = std::clamp(size, 0, largestSize);
    edges_.clear();
}

void GridAxis::SetNaturalSize(int32_t size) {
    naturalSize_ = size;
    edges_.clear();
}

const std::vector<int32_t>& GridAxis::Edges() const {
    if (!edges_.empty()) return edges_;
    edges_.reserve(sizes_.size() + 1);
    int64_t place = 0;
    edges_.push_back(0);
    for (int32_t index = 0; index < Count(); ++index) {
        place = std::min<int64_t>(place + Size(index), INT32_MAX);
        edges_.push_back(static_cast<int32_t>(place));
    }
    return edges_;
}

int32_t GridAxis::Start(int32_t index) const {
    const int32_t start = Edges()[index];
    return IsFixed(index) ? start : start - scrolled_;
}

int32_t GridAxis::Find(int32_t place) const {
    const std::vector<int32_t>& edges = Edges();
    const auto next = std::upper_bound(edges.begin(), edges.end(), place);
    return next == edges.end() ? -1 : static_cast<int32_t>(next - edges.begin()) - 1;
}

int32_t GridAxis::At(int32_t place) const {
    if (place < 0) return -1;
    return Find(place < FixedEnd() ? place : place + scrolled_);
}

int32_t GridAxis::EndingNear(int32_t place, bool hiddenToo) const {
    constexpr int32_t reach = 3;
    int32_t index = At(place + reach);
    if (index < 0) index = Count();
    // Of several that end here, the last one: those before it are its hidden neighbours.
    for (--index; index >= 0; --index) {
        const int32_t end = End(index);
        if (end < place - reach || (!IsFixed(index) && end < FixedEnd())) return -1;
        if (end <= place + reach && (hiddenToo || Size(index))) return index;
    }
    return -1;
}

std::vector<int32_t> GridAxis::Visible(int32_t extent) const {
    std::vector<int32_t> visible;
    const int32_t first = Find(FixedEnd() + scrolled_);
    for (int32_t index = first; index >= 0 && index < Count() && Start(index) < extent; ++index)
        if (Size(index) && !IsFixed(index)) visible.push_back(index);
    for (int32_t index = 0; index < FirstMoving() && Start(index) < extent; ++index)
        if (Size(index)) visible.push_back(index);
    return visible;
}

bool GridAxis::IsVisible(int32_t index, int32_t extent) const {
    return Size(index) && Start(index) < extent && (IsFixed(index) || End(index) > FixedEnd());
}

bool GridAxis::ScrollTo(int32_t place, int32_t extent) {
    const int32_t former = scrolled_;
    scrolled_ = std::clamp(place, 0, std::max(0, Total() - std::max(extent, FixedEnd())));
    return scrolled_ != former;
}

bool GridAxis::ScrollIntoView(int32_t index, int32_t extent) {
    if (IsFixed(index)) return false;
    const int32_t start = Start(index), end = End(index);
    // One that is larger than the window shows its beginning.
    if (start < FixedEnd() || end - start > extent - FixedEnd())
        return ScrollTo(scrolled_ + start - FixedEnd(), extent);
    return end > extent && ScrollTo(scrolled_ + end - extent, extent);
}

}  // namespace corvak
