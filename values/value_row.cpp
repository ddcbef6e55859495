#include "values/value_row.h"

#include <algorithm>
#include <new>

// Values can be moved as bytes: nobody keeps the address of one.
static void MoveValues(Value* to, const Value* from, size_t count) {
    if (count) std::memmove(static_cast<void*>(to), from, count * sizeof(Value));
}

ValueRow::ValueRow(const ValueRow& other) {
    if (!other.count_) return;
    MakeRoom(0, other.count_);
    for (const Value& value : other) new (items_ + count_++) Value(value);
}

ValueRow::~ValueRow() {
    for (Value& value : *this) value.~Value();
    HostFree(items_);
}

void ValueRow::MakeRoom(uint32_t before, uint32_t after) {
    const uint64_t room = uint64_t{before} + count_ + after;
    if (room > INT32_MAX) throw std::bad_alloc();
    auto* larger = static_cast<Value*>(HostAllocate(room * sizeof(Value)));
    if (!larger) throw std::bad_alloc();
    MoveValues(larger + before, begin(), count_);
    HostFree(items_);
    items_ = larger;
    first_ = before;
    room_ = static_cast<uint32_t>(room);
}

void ValueRow::Insert(uint32_t place, Value value) {
    if (place >= count_) return Add(std::move(value));
    if (place == 0) {
        if (!first_) MakeRoom(count_ / 2 + 4, 0);
        --first_;
    } else {
        if (first_ + count_ == room_) MakeRoom(0, count_ / 2 + 4);
        MoveValues(begin() + place + 1, begin() + place, count_ - place);
    }
    new (begin() + place) Value(std::move(value));
    ++count_;
}

Value ValueRow::Remove(uint32_t place) {
    Value value = std::move(begin()[place]);
    if (place == 0)
        ++first_;
    else
        MoveValues(begin() + place, begin() + place + 1, count_ - place - 1);
    if (--count_ == 0) first_ = 0;
    return value;
}

void ValueRow::SetCount(uint32_t count) {
    while (count_ > count) begin()[--count_].~Value();
    if (uint64_t{first_} + count > room_) MakeRoom(0, std::max(count - count_, count_ / 2 + 4));
    while (count_ < count) new (begin() + count_++) Value(Value::Empty());
}
