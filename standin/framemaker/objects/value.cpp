/*
 * Builds, compares and tests values that own the memory behind their records. A record whose items
 * lie elsewhere goes through Of, which copies them; only one made of fresh blocks is handed
 * straight to the constructor, since the destructor frees what the record holds.
 */
#include "standin/framemaker/objects/value.h"

#include "base/strings.h"
#include "standin/framemaker/journal_text.h"

namespace framemaker {

// Two lists are the same when they are written alike.
bool Value::operator==(const Value& other) const {
    // The type counts first, so Integer 5 and Id 5 are different values.
    if (record_.type != other.record_.type) return false;
    std::string text, otherText;
    WriteValue(text, record_);
    WriteValue(otherText, other.record_);
    return text == otherText;
}

bool Value::IsEmpty() const {
    // A null text is as empty as "".
    if (record_.type == DataType::String) return !record_.text || !*record_.text;
    return record_.range.begin.object == 0 && record_.range.begin.offset == 0 &&
           record_.range.end.object == 0 && record_.range.end.offset == 0;
}

Value Value::String(std::string_view text) {
    return Value({.type = DataType::String, .text = StrDup(text)});
}

Value Value::Strings(const std::vector<std::string>& texts) {
    HostTypedValue record{.type = DataType::Strings};
    // The count grows with each text filled in. If the allocation fails it stays 0, and the result
    // is an empty list.
    record.strings.items = static_cast<char**>(HostAllocateZeroed(texts.size(), sizeof(char*)));
    if (record.strings.items)
        for (const std::string& text : texts)
            record.strings.items[record.strings.count++] = StrDup(text);
    return Value(record);
}

// Lists that stand in the code: their items are lent for the time of copying.
Value Value::Strings(std::initializer_list<const char*> texts) {
    HostTypedValue record{.type = DataType::Strings};
    record.strings = {static_cast<uint32_t>(texts.size()), const_cast<char**>(texts.begin())};
    return Of(record);
}

Value Value::Ints(std::initializer_list<int32_t> numbers) {
    HostTypedValue record{.type = DataType::Ints};
    record.ints = {static_cast<uint32_t>(numbers.size()), const_cast<int32_t*>(numbers.begin())};
    return Of(record);
}

Value Value::Metrics(const std::vector<HostMetric>& lengths) {
    HostTypedValue record{.type = DataType::Metrics};
    // The cast only suits the type of the record's field: the vector keeps its items, and Of
    // copies them.
    record.metrics = {static_cast<uint32_t>(lengths.size()),
                      const_cast<HostMetric*>(lengths.data())};
    return Of(record);
}

}  // namespace framemaker
