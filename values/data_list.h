// Lists of values, addressed by positions from 1: the elements of arrays, vectors and stacks, and
// of the values that are lists themselves.
//
// A list can have more places than values: those that nothing was assigned to are empty, and read
// Null. Its capacity is what scripts see and set; memory is taken as it is needed.
#pragma once

#include "base/status.h"
#include "values/value_row.h"

struct THRSTR;

class ZymVarDataList {
  public:
    bool IsPosition(int32_t position) const { return position >= 1 && position <= count; }
    int32_t SetCapacity(int32_t slots);
    void SetCount(int32_t elements);

    Result GetValueAt(int32_t position) const;
    int32_t SetValueAt(int32_t position, Value value);
    // Where the value stands, for a change; null for a place that is empty or none.
    Value* PlaceAt(int32_t position) {
        const bool isThere = position >= 1 && static_cast<uint32_t>(position) <= values.Count();
        return isThere && !values[position - 1].IsEmpty() ? &values[position - 1] : nullptr;
    }
    Result RemoveAt(int32_t position);
    // Before the position; one beyond the end appends, one before the start inserts in front. A
    // full list grows by the increment, or refuses.
    int32_t InsertAt(int32_t position, Value value, int32_t increment);
    int32_t Append(Value value, int32_t increment) {
        return InsertAt(INT32_MAX, std::move(value), increment);
    }
    Result PopLast() { return count ? RemoveAt(count) : Result(Failure{Status::OutOfRange}); }
    int32_t ClearAll();  // answers how many there were

    // The position of the first equal value; 0 when there is none.
    int32_t FindPos(const Value& value) const;
    // Elements that cannot be ordered end the sort: it answers 0, the run's `ErrorCode` tells.
    int32_t Sort(THRSTR* run, bool ascending, bool withCase);
    Result SortIndirect(THRSTR* run, bool ascending, bool withCase) const;
    HostStringList ToStringList(THRSTR* run) const;
    void MarkValues() const;

    ValueRow values;  // those behind the last assigned one are left out
    int32_t capacity = 0;
    int32_t count = 0;
};

// The content of a value of type DataList.
class ZymDataList : public ZymVarDataList {
  public:
    explicit ZymDataList(int32_t initialCount = 0, int32_t increment = 10) : increment(increment) {
        capacity = std::max(initialCount, 0);
    }
    std::string Describe(THRSTR* run) const;

    int32_t increment;
};
