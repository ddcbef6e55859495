#pragma once

#include <utility>

// Gives a variable another value until the end of the block.
template <class Value>
class Scoped {
  public:
    explicit Scoped(Value& variable) : variable_(variable), former_(variable) {}
    Scoped(Value& variable, Value value) : variable_(variable), former_(variable) {
        variable = std::move(value);
    }
    Scoped(const Scoped&) = delete;
    Scoped& operator=(const Scoped&) = delete;
    ~Scoped() { variable_ = std::move(former_); }

  private:
    Value& variable_;
    Value former_;
};
