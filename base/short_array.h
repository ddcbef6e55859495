// An array whose length is known when it is made. A short one needs no memory but the stack's.
#pragma once

#include <cstddef>
#include <memory>
#include <span>

template <class Item, size_t Room>
class ShortArray {
  public:
    explicit ShortArray(size_t count) : count_(count) {
        if (count > Room)
            items_ = (many_ = std::make_unique<Item[]>(count)).get();
        else
            std::uninitialized_value_construct_n(items_, count);
    }
    ShortArray(const ShortArray&) = delete;
    ShortArray& operator=(const ShortArray&) = delete;
    ~ShortArray() {
        if (!many_) std::destroy_n(items_, count_);
    }

    size_t size() const { return count_; }
    Item& operator[](size_t i) { return items_[i]; }
    Item* begin() { return items_; }
    Item* end() { return items_ + count_; }
    operator std::span<Item>() { return {items_, count_}; }

  private:
    const size_t count_;
    alignas(Item) unsigned char few_[Room * sizeof(Item)];
    Item* items_ = reinterpret_cast<Item*>(few_);
    std::unique_ptr<Item[]> many_;
};
