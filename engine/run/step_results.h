// The results of an expression's steps, while it is evaluated.
//
// The steps fill the places one after the other, so that a place holds nothing before its step
// writes it. A whole number needs no more than to be written; only the places up to the last other
// value are let go at the end.
#pragma once

#include <memory>

#include "values/value.h"

class StepResults {
  public:
    explicit StepResults(int32_t count) {
        if (count > Few) [[unlikely]]
            places_ = (many_ = std::make_unique<Value[]>(static_cast<size_t>(count))).get();
    }
    StepResults(const StepResults&) = delete;
    StepResults& operator=(const StepResults&) = delete;
    ~StepResults() {
        if (!many_) std::destroy_n(places_, written_);
    }

    Value& operator[](int32_t place) { return places_[place]; }
    void Write(int32_t place, int32_t number) {
        if (place < written_)
            places_[place].BecomeInteger(number);
        else
            new (static_cast<void*>(places_ + place)) Value(number);
    }
    void Write(int32_t place, Value&& value) {
        if (place < written_) {
            places_[place] = std::move(value);
            return;
        }
        new (static_cast<void*>(places_ + place)) Value(std::move(value));
        written_ = place + 1;
    }

  private:
    static constexpr int32_t Few = 8;
    int32_t written_ = 0;
    alignas(Value) unsigned char few_[Few * sizeof(Value)];
    Value* places_ = reinterpret_cast<Value*>(few_);
    std::unique_ptr<Value[]> many_;
};
