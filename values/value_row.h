// Values in a row, with room at both ends: adding and taking away there costs the same however long
// the row is.
#pragma once

#include "values/value.h"

class ValueRow {
  public:
    ValueRow() = default;
    ValueRow(const ValueRow& other);
    ValueRow(ValueRow&& other) noexcept
        : items_(std::exchange(other.items_, nullptr)),
          first_(std::exchange(other.first_, 0)),
          count_(std::exchange(other.count_, 0)),
          room_(std::exchange(other.room_, 0)) {}
    ValueRow& operator=(ValueRow other) noexcept {
        std::swap(items_, other.items_);
        std::swap(first_, other.first_);
        std::swap(count_, other.count_);
        std::swap(room_, other.room_);
        return *this;
    }
    ~ValueRow();

    uint32_t Count() const { return count_; }
    Value* begin() const { return items_ + first_; }
    Value* end() const { return begin() + count_; }
    Value& operator[](uint32_t place) const { return begin()[place]; }

    void Add(Value value) {
        if (first_ + count_ == room_) MakeRoom(0, count_ / 2 + 4);
        new (end()) Value(std::move(value));
        ++count_;
    }
    void Insert(uint32_t place, Value value);
    Value Remove(uint32_t place);
    // With Empty values at the end where it gets longer.
    void SetCount(uint32_t count);

  private:
    void MakeRoom(uint32_t before, uint32_t after);

    Value* items_ = nullptr;
    uint32_t first_ = 0;
    uint32_t count_ = 0;
    uint32_t room_ = 0;
};
