/*
 * Keeps the open buffers and the order in which they were used. The entries are allocated once;
 * the first Length() of them are in use, and that number is the size of useOrder_, so inserting or
 * erasing an index there opens or closes a slot. cursor_ walks through the order, which changes
 * only when a buffer is moved to its front.
 */
#include "editor/core/open_buffers.h"

#include <algorithm>

int64_t OpenBuffer::TimeOfForeignChange() const {
    const int64_t time = path.LastWriteTime();
    return time == fileTime ? 0 : time;
}

void OpenBuffer::RememberQuestion(int64_t time) {
    askedTime = time;
    askedWhenDirty = dirty;
}

void OpenBuffer::Reset() {
    const intptr_t kept = document;
    *this = {};
    document = kept;
}

void OpenBufferTable::Allocate(int32_t size) {
    entries_.assign(std::clamp(size, 1, MostBuffers), {});
    useOrder_ = {0};
    current_ = cursor_ = 0;
}

int32_t OpenBufferTable::FindBufferByPath(const FilePath& path) const {
    if (!path.HasPath()) return -1;
    for (int32_t i = 0; i < Length(); ++i)
        if (entries_[i].path.SamePathAs(path)) return i;
    return -1;
}

int32_t OpenBufferTable::FindBufferByDocument(intptr_t document) const {
    for (int32_t i = 0; i < Length(); ++i)
        if (entries_[i].document == document) return i;
    return -1;
}

void OpenBufferTable::Add() {
    // The first unused entry; its index must be taken before the insertion makes Length() larger.
    current_ = Length();
    useOrder_.insert(useOrder_.begin(), current_);
    ShownBuffer().Reset();
}

void OpenBufferTable::RemoveCurrent() {
    CommitUseOrder();
    std::erase(useOrder_, current_);
    // The entries behind the removed one move down: without 1, the order {1, 3, 0, 2} becomes {2,
    // 0, 1}.
    for (int32_t& index : useOrder_)
        if (index > current_) --index;
    const auto removed = entries_.begin() + current_;
    // Length() is already one less, hence the 1. The rotation brings the removed entry to the end
    // of this range, where Reset leaves it its document.
    const auto end = entries_.begin() + Length() + 1;
    std::rotate(removed, removed + 1, end);
    end[-1].Reset();
    current_ = std::min(current_, Length() - 1);
    MoveToTop(current_);
}

int32_t OpenBufferTable::NextInUseOrder(int32_t step) {
    // Adding Length() keeps a step back from going below 0: with 3 buffers, -1 from 0 leads to 2.
    cursor_ = (cursor_ + step + Length()) % Length();
    return useOrder_[cursor_];
}

void OpenBufferTable::CommitUseOrder() {
    MoveToTop(useOrder_[cursor_]);
}

// The index must be in the order, or place + 1 would lie behind its end.
void OpenBufferTable::MoveToTop(int32_t index) {
    const auto place = std::ranges::find(useOrder_, index);
    std::rotate(useOrder_.begin(), place, place + 1);
    cursor_ = 0;
}
