// A property's value: the host's typed record, with an owner.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/data_types.h"
#include "hostkit/record_copies.h"

namespace framemaker {

class Value {
  public:
    Value() = default;
    // Takes the record with its blocks.
    explicit Value(const HostTypedValue& owned) : record_(owned) {}
    Value(const Value& other) : Value(other.Copy()) {}
    Value(Value&& other) noexcept : record_(std::exchange(other.record_, {})) {}
    Value& operator=(Value other) noexcept {
        std::swap(record_, other.record_);
        return *this;
    }
    ~Value() { FreeRecord(record_); }

    static Value Of(const HostTypedValue& foreign) {
        HostTypedValue copy = foreign;
        MakeOwnCopy(copy);
        return Value(copy);
    }
    static Value Integer(int32_t number) {
        return Value({.type = DataType::Integer, .integer = number});
    }
    static Value Metric(HostMetric length) {
        return Value({.type = DataType::Metric, .metric = length});
    }
    static Value Id(uint32_t id) { return Value({.type = DataType::Id, .object = id}); }
    static Value String(std::string_view text);
    static Value Strings(std::initializer_list<const char*> texts);
    static Value Strings(const std::vector<std::string>& texts);
    static Value Ints(std::initializer_list<int32_t> numbers);
    static Value Metrics(const std::vector<HostMetric>& lengths);

    const HostTypedValue& Record() const { return record_; }
    // For a client, who frees it.
    HostTypedValue Copy() const {
        HostTypedValue copy = record_;
        MakeOwnCopy(copy);
        return copy;
    }
    // The record with its blocks; the value is empty afterwards.
    HostTypedValue Release() { return std::exchange(record_, {}); }

    bool operator==(const Value& other) const;
    bool IsEmpty() const;  // 0, "", an empty list

  private:
    HostTypedValue record_{};
};

}  // namespace framemaker
