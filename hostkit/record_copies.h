// Deep copies of the host's records, and their release.
//
// Which parts of a record are blocks of their own is said once, in `OwnedParts`; copying and
// freeing walk that. A copy made here can be freed by the host and the other way round.
#pragma once

#include <algorithm>
#include <cstring>
#include <type_traits>

#include "hostkit/memory.h"
#include "hostkit/records.h"

template <class Record>
bool MakeOwnCopy(Record& record);
template <class Record>
void FreeRecord(Record& record);

template <class Record, class Visit>
void OwnedParts(Record&, Visit) {}  // plain numbers
template <class Visit>
void OwnedParts(HostTab& tab, Visit visit) {
    visit(tab.leader);
}
template <class Visit>
void OwnedParts(HostAttribute& attribute, Visit visit) {
    visit(attribute.name);
    visit(attribute.values);
}
template <class Visit>
void OwnedParts(HostAttributeEx& attribute, Visit visit) {
    visit(attribute.name);
    visit(attribute.values);
    visit(attribute.originalValues);
}
template <class Visit>
void OwnedParts(HostAttributeDef& definition, Visit visit) {
    visit(definition.name);
    visit(definition.choices);
    visit(definition.defaults);
    visit(definition.rangeMinimum);
    visit(definition.rangeMaximum);
}
template <class Visit>
void OwnedParts(HostTextItem& item, Visit visit) {
    if (item.type == 1) visit(item.text);
}
template <class Visit>
void OwnedParts(HostTypedValue& value, Visit visit) {
    switch (value.type) {
        case DataType::String:
            return visit(value.text);
        case DataType::Metrics:
            return visit(value.metrics);
        case DataType::Strings:
            return visit(value.strings);
        case DataType::Points:
            return visit(value.points);
        case DataType::Tabs:
            return visit(value.tabs);
        case DataType::ElementCatalog:
            return visit(value.elementCatalog);
        case DataType::Ints:
            return visit(value.ints);
        case DataType::UBytes:
            return visit(value.bytes);
        case DataType::UInts:
            return visit(value.uints);
        case DataType::AttributeDefs:
            return visit(value.attributeDefs);
        case DataType::Attributes:
            return visit(value.attributes);
        case DataType::ElementRange:
            return visit(value.elementRange);
        case DataType::AttributesEx:
            return visit(value.attributesEx);
    }
}
template <class Visit>
void OwnedParts(HostPropVal& property, Visit visit) {
    visit(property.identifier.name);
    visit(property.value);
}

// `record` begins as a plain copy of somebody's record and ends with blocks of its own. False when
// memory was short; the parts that are missing are empty then.
inline bool MakeOwnCopy(char*& text) {
    if (!text) return true;
    size_t size = std::strlen(text) + 1;
    auto* copy = static_cast<char*>(HostAllocate(size));
    if (copy) std::memcpy(copy, text, size);
    text = copy;
    return copy != nullptr;
}
inline bool MakeOwnCopy(HostElementRange*& range) {
    if (!range) return true;
    auto* copy = static_cast<HostElementRange*>(HostAllocate(sizeof(HostElementRange)));
    if (copy) *copy = *range;
    range = copy;
    return copy != nullptr;
}
template <class Item>
bool MakeOwnCopy(HostList<Item>& list) {
    const Item* source = list.items;
    if (!list.count || !source) {
        list = {};
        return true;
    }
    list.items = static_cast<Item*>(HostAllocateZeroed(list.count, sizeof(Item)));
    if (!list.items) {
        list = {};
        return false;
    }
    std::copy(source, source + list.count, list.items);
    bool complete = true;
    if constexpr (!std::is_arithmetic_v<Item>)
        for (uint32_t i = 0; i < list.count; ++i) complete = MakeOwnCopy(list.items[i]) && complete;
    return complete;
}
template <class Record>
bool MakeOwnCopy(Record& record) {
    bool complete = true;
    OwnedParts(record, [&](auto& part) { complete = MakeOwnCopy(part) && complete; });
    return complete;
}

// Frees what the record owns and leaves it empty.
inline void FreeRecord(char*& text) {
    HostFree(text);
    text = nullptr;
}
inline void FreeRecord(HostElementRange*& range) {
    HostFree(range);
    range = nullptr;
}
template <class Item>
void FreeRecord(HostList<Item>& list) {
    if constexpr (!std::is_arithmetic_v<Item>)
        for (uint32_t i = 0; list.items && i < list.count; ++i) FreeRecord(list.items[i]);
    HostFree(list.items);
    list = {};
}
template <class Record>
void FreeRecord(Record& record) {
    OwnedParts(record, [](auto& part) { FreeRecord(part); });
    record = {};
}

// Owns the blocks of a record until somebody else takes the record over and leaves it empty.
template <class Record>
struct OwnedRecord {
    OwnedRecord() = default;
    explicit OwnedRecord(const Record& owned) : record(owned) {}
    OwnedRecord(const OwnedRecord&) = delete;
    OwnedRecord& operator=(const OwnedRecord&) = delete;
    ~OwnedRecord() { FreeRecord(record); }

    Record record{};
};
