#include "values/data_list.h"

#include <algorithm>

#include "base/format.h"
#include "base/strings.h"
#include "values/collector.h"
#include "values/conversions.h"

int32_t ZymVarDataList::SetCapacity(int32_t slots) {
    if (slots < 1) return Status::OutOfRange;
    capacity = slots;
    SetCount(std::min(count, slots));
    return 0;
}

void ZymVarDataList::SetCount(int32_t elements) {
    count = std::clamp(elements, 0, capacity);
    if (values.Count() > static_cast<uint32_t>(count)) values.SetCount(count);
}

Result ZymVarDataList::GetValueAt(int32_t position) const {
    if (!IsPosition(position)) return Failure{Status::OutOfRange};
    if (static_cast<uint32_t>(position) > values.Count()) return ReadPlace(Value::Empty());
    return ReadPlace(values[position - 1]);
}

int32_t ZymVarDataList::SetValueAt(int32_t position, Value value) {
    if (!IsPosition(position)) return Status::OutOfRange;
    if (static_cast<uint32_t>(position) > values.Count()) values.SetCount(position);
    values[position - 1] = std::move(value);
    return 0;
}

Result ZymVarDataList::RemoveAt(int32_t position) {
    if (!IsPosition(position)) return Failure{Status::OutOfRange};
    --count;
    if (static_cast<uint32_t>(position) > values.Count()) return ReadPlace(Value::Empty());
    return ReadPlace(values.Remove(position - 1));
}

int32_t ZymVarDataList::InsertAt(int32_t position, Value value, int32_t increment) {
    if (count >= capacity) {
        if (increment < 1) return Status::OutOfRange;
        capacity =
            static_cast<int32_t>(std::min<int64_t>(int64_t{capacity} + increment, INT32_MAX));
        if (count >= capacity) return Status::OutOfRange;
    }
    const auto place = static_cast<uint32_t>(std::clamp(position - 1, 0, count));
    if (place > values.Count()) values.SetCount(place);
    values.Insert(place, std::move(value));
    ++count;
    return 0;
}

int32_t ZymVarDataList::ClearAll() {
    values = ValueRow();
    return std::exchange(count, 0);
}

int32_t ZymVarDataList::FindPos(const Value& wanted) const {
    for (uint32_t i = 0; i < values.Count(); ++i)
        if (!values[i].IsEmpty() && CompareValues(values[i], wanted, true) == 0)
            return static_cast<int32_t>(i + 1);
    return 0;
}

// An object's text can come from a script, which may change this very list.
HostStringList ZymVarDataList::ToStringList(THRSTR* run) const {
    std::vector<std::string> texts(count);
    const ValueRow shown = values;
    for (uint32_t i = 0; i < shown.Count(); ++i) texts[i] = TextOfValue(run, shown[i]);
    return MakeHostStringList(texts);
}

void ZymVarDataList::MarkValues() const {
    CountMarkedValues(values.Count());
    for (const Value& value : values) value.Mark();
}

std::string ZymDataList::Describe(THRSTR* run) const {
    std::string text = FormatText("DataList Count(%ld)\n", count);
    for (const Value& value : values) text += TextOfValue(run, value) + '\n';
    text.append(count - values.Count(), '\n');
    return text;
}
