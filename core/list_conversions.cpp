// Values as lists of the host.
#include <algorithm>
#include <vector>

#include "core/conversions.h"
#include "core/converters.h"
#include "core/data_list.h"
#include "core/data_space.h"
#include "core/list_items.h"
#include "core/list_values.h"
#include "core/strings.h"
#include "core/utilities.h"

using Value = DPKTSTR::Value;

HostAttributeDef* CopyHostAttributeDef(const HostAttributeDef* definition) {
    if (!definition) return nullptr;
    auto* copy = static_cast<HostAttributeDef*>(AllocMemory(sizeof(HostAttributeDef)));
    if (!copy) return nullptr;
    *copy = *definition;
    if (MakeOwnCopy(*copy)) return copy;
    FreeRecord(*copy);
    FreeMemory(copy);
    return nullptr;
}

// ---- Lists of lengths and texts ----

namespace {

// An element and where it stands in a value of its type.
template <uint32_t Type, auto Field>
struct Element {
    using Record = std::remove_cvref_t<decltype(std::declval<Value>().*Field)>;
    using List = OwnedRecord<HostList<Record>>;

    // Every element of a list is converted by itself; any other value makes a list of one.
    static int32_t ConvertAll(THRSTR* run, const DPKTSTR& source, bool byElement, List* list) {
        const uint32_t count = byElement ? CountListItems(source) : 1;
        int32_t error = 0;
        const SpentPacket element(AcquirePacket(run, &error));
        if (!count || error) return error;
        HostList<Record>& converted = list->record;
        converted.items = static_cast<Record*>(AllocZeroedArray(count, sizeof(Record)));
        if (!converted.items) return Status::MemoryFailure;
        converted.count = count;
        for (uint32_t i = 0; i < count && !error; ++i) {
            error = byElement ? SetToListItem(element.Get(), source, i)
                              : element.Get()->SetCopyOf(source);
            if (!error) error = Take(run, element.Get(), &converted.items[i]);
        }
        return error;
    }

  private:
    static int32_t Take(THRSTR* run, DPKTSTR* element, Record* record) {
        int32_t error = 0;
        DPKTSTR* converted = ConvertPacketToType(run, Type, element, &error, ResultMode::Reuse);
        if (converted) *record = std::exchange(converted->value.*Field, Record{});
        return error;
    }
};
using TextElement = Element<DataType::String, &Value::text>;
using MetricElement = Element<DataType::Metric, &Value::metric>;
using PointElement = Element<DataType::Point, &Value::point>;
using TabElement = Element<DataType::Tab, &Value::tab>;

bool IsListOfNumbers(const DPKTSTR& cell) {
    int32_t first;
    return IsHostList(cell.typeCode) && ReadInteger(cell, &first);
}

// The result owns the list from now on.
template <const auto& MakeResult, class List>
DPKTSTR* HandOver(THRSTR* run, DPKTSTR* cell, List& list, int32_t* error, uint32_t mode) {
    if (*error) return nullptr;
    auto record = std::exchange(list.record, {});
    return MakeResult(run, cell, &record, error, mode);
}

int32_t ReadTexts(THRSTR* run, DPKTSTR* cell, OwnedRecord<HostStringList>* texts) {
    switch (cell->typeCode) {
        case DataType::String:
            texts->record = SplitAtChar(cell->value.text, '\n', false);
            return 0;
        case DataType::DataRecord:
            if (cell->value.record) DataRecordToStrings(cell->value.record, &texts->record, run);
            return 0;
        case DataType::DataList:
            if (cell->value.list) texts->record = cell->value.list->ToStringList(run);
            return 0;
    }
    if (IsHostList(cell->typeCode)) return TextElement::ConvertAll(run, *cell, true, texts);
    int32_t error = 0;
    const SpentPacket text(ConvertPacketToString(run, cell, &error, ResultMode::Fresh));
    if (text.Get()) texts->record = SplitAtChar(text.Get()->value.text, '\n', false);
    return error;
}

}  // namespace

DPKTSTR* ConvertPacketToStrings(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    OwnedRecord<HostStringList> texts;
    *error = ReadTexts(run, cell, &texts);
    return HandOver<MakeResultAdoptStrings>(run, cell, texts, error, mode);
}
DPKTSTR* ConvertPacketToMetrics(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    MetricElement::List metrics;
    *error = MetricElement::ConvertAll(run, *cell, IsListOfNumbers(*cell), &metrics);
    return HandOver<MakeResultAdoptMetrics>(run, cell, metrics, error, mode);
}
DPKTSTR* ConvertPacketToPoints(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    PointElement::List points;
    *error = PointElement::ConvertAll(run, *cell, IsListOfNumbers(*cell), &points);
    return HandOver<MakeResultAdoptPoints>(run, cell, points, error, mode);
}
DPKTSTR* ConvertPacketToTabs(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    TabElement::List tabs;
    *error = TabElement::ConvertAll(run, *cell, IsListOfNumbers(*cell), &tabs);
    // Scripts see the alignment as a number, and lists of lengths have always given 0.
    if (cell->typeCode == DataType::Metrics || cell->typeCode == DataType::Points)
        for (uint32_t i = 0; i < tabs.record.count; ++i) tabs.record.items[i].alignment = 0;
    return HandOver<MakeResultAdoptTabs>(run, cell, tabs, error, mode);
}

// ---- Attributes ----

namespace {

// The attributes of a value, as records that share its texts. A text names an attribute.
std::vector<HostAttributeEx> AttributesOf(const DPKTSTR& cell) {
    const Value& value = cell.value;
    std::vector<HostAttributeEx> attributes;
    switch (cell.typeCode) {
        case DataType::String:
            if (!View(value.text).empty()) attributes.push_back({.name = value.text});
            break;
        case DataType::Attribute:
            attributes.push_back(ExtendedForm(value.attribute));
            break;
        case DataType::AttributeEx:
            attributes.push_back(value.attributeEx);
            break;
        case DataType::Attributes:
            for (uint32_t i = 0; i < value.attributes.count; ++i)
                attributes.push_back(ExtendedForm(value.attributes.items[i]));
            break;
        case DataType::AttributesEx:
            attributes.assign(value.attributesEx.items,
                              value.attributesEx.items + value.attributesEx.count);
            break;
    }
    return attributes;
}
std::vector<HostAttribute> PlainAttributesOf(const DPKTSTR& cell) {
    const std::vector<HostAttributeEx> extended = AttributesOf(cell);
    std::vector<HostAttribute> attributes(extended.size());
    std::ranges::transform(extended, attributes.begin(), PlainForm);
    return attributes;
}

template <class Item>
HostList<Item> ListOf(std::vector<Item>& items) {
    return {static_cast<uint32_t>(items.size()), items.empty() ? nullptr : items.data()};
}

// Lists have no single attribute, even with one element; other values have none at all.
bool IsSingle(const DPKTSTR& cell) {
    return cell.typeCode != DataType::Attributes && cell.typeCode != DataType::AttributesEx;
}

}  // namespace

DPKTSTR* ConvertPacketToAttributes(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    auto attributes = PlainAttributesOf(*cell);
    const HostAttributeList list = ListOf(attributes);
    return MakeResultAttributes(run, cell, &list, error, mode);
}
DPKTSTR* ConvertPacketToAttributesEx(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    auto attributes = AttributesOf(*cell);
    const HostAttributeExList list = ListOf(attributes);
    return MakeResultAttributesEx(run, cell, &list, error, mode);
}
DPKTSTR* ConvertPacketToAttribute(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    const auto attributes = PlainAttributesOf(*cell);
    if (attributes.empty() || !IsSingle(*cell)) return nullptr;
    return MakeResultAttribute(run, cell, &attributes[0], error, mode);
}
DPKTSTR* ConvertPacketToAttributeEx(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    const auto attributes = AttributesOf(*cell);
    if (attributes.empty() || !IsSingle(*cell)) return nullptr;
    return MakeResultAttributeEx(run, cell, &attributes[0], error, mode);
}
