// Values as lists of the host.
#include <algorithm>
#include <vector>

#include "base/strings.h"
#include "base/utilities.h"
#include "values/conversions.h"
#include "values/converters.h"
#include "values/data_list.h"
#include "values/data_space.h"
#include "values/list_items.h"
#include "values/list_values.h"
#include "values/reference.h"
#include "values/zym_object.h"

namespace {

// The elements of a list, each converted by itself; any other value makes a list of one.
template <uint32_t List, uint32_t Element>
Result ConvertAll(THRSTR* run, const Value& source, bool byElement) {
    using Item = std::remove_reference_t<decltype(*std::declval<ContentOf<List>>().items)>;
    const uint32_t count = byElement ? CountListItems(source) : 1;
    std::vector<Value> elements;
    std::vector<Item> items;
    for (uint32_t i = 0; i < count; ++i) {
        Result element = ConvertValue(run, Element, byElement ? ListItem(source, i) : source);
        if (!element) return element;
        elements.push_back(element.Take());
        if constexpr (Element == DataType::String)
            items.push_back(const_cast<char*>(elements.back().Characters()));
        else
            items.push_back(elements.back().As<Element>());
    }
    return Value::CopyOf<List>({count, count ? items.data() : nullptr});
}

bool IsListOfNumbers(const Value& value) {
    int32_t first;
    return IsHostList(value.Type()) && ReadInteger(value, &first);
}

Result SplitAtLines(const Value& text) {
    return Value::Adopt<DataType::Strings>(SplitAtChar(text.Characters(), '\n', false));
}

}  // namespace

Result ConvertToStrings(THRSTR* run, const Value& value) {
    switch (value.Type()) {
        case DataType::String:
            return SplitAtLines(value);
        case DataType::DataRecord: {
            std::vector<std::string> texts;
            for (EVar* variable : value.As<DataType::DataRecord>())
                texts.push_back(variable->FormatNameValue(run));
            return Value::Adopt<DataType::Strings>(MakeHostStringList(texts));
        }
        case DataType::DataList:
            return Value::Adopt<DataType::Strings>(
                value.As<DataType::DataList>().ToStringList(run));
    }
    if (IsHostList(value.Type()))
        return ConvertAll<DataType::Strings, DataType::String>(run, value, true);
    const Result text = ConvertToString(run, value);
    return text ? SplitAtLines(*text) : text;
}
Result ConvertToMetrics(THRSTR* run, const Value& value) {
    return ConvertAll<DataType::Metrics, DataType::Metric>(run, value, IsListOfNumbers(value));
}
Result ConvertToPoints(THRSTR* run, const Value& value) {
    return ConvertAll<DataType::Points, DataType::Point>(run, value, IsListOfNumbers(value));
}
Result ConvertToTabs(THRSTR* run, const Value& value) {
    Result tabs = ConvertAll<DataType::Tabs, DataType::Tab>(run, value, IsListOfNumbers(value));
    // Scripts see the alignment as a number, and lists of lengths have always given 0.
    if (tabs && (value.Is(DataType::Metrics) || value.Is(DataType::Points))) {
        HostTabList& list = tabs->Change<DataType::Tabs>();
        for (uint32_t i = 0; i < list.count; ++i) list.items[i].alignment = 0;
    }
    return tabs;
}

// ---- Attributes ----

namespace {

// The attributes of a value, as records that share its texts. A text names an attribute.
std::vector<HostAttributeEx> AttributesOf(const Value& value) {
    std::vector<HostAttributeEx> attributes;
    switch (value.Type()) {
        case DataType::String:
            if (!value.AsText().empty())
                attributes.push_back({.name = const_cast<char*>(value.Characters())});
            break;
        case DataType::Attribute:
            attributes.push_back(AttributeExFromAttribute(value.As<DataType::Attribute>()));
            break;
        case DataType::AttributeEx:
            attributes.push_back(value.As<DataType::AttributeEx>());
            break;
        case DataType::Attributes:
            for (uint32_t i = 0; i < value.As<DataType::Attributes>().count; ++i)
                attributes.push_back(
                    AttributeExFromAttribute(value.As<DataType::Attributes>().items[i]));
            break;
        case DataType::AttributesEx:
            attributes.assign(value.As<DataType::AttributesEx>().items,
                              value.As<DataType::AttributesEx>().items +
                                  value.As<DataType::AttributesEx>().count);
            break;
    }
    return attributes;
}
std::vector<HostAttribute> PlainAttributesOf(const Value& value) {
    const std::vector<HostAttributeEx> extended = AttributesOf(value);
    std::vector<HostAttribute> attributes(extended.size());
    std::ranges::transform(extended, attributes.begin(), AttributeFromAttributeEx);
    return attributes;
}

template <class Item>
HostList<Item> ListOf(std::vector<Item>& items) {
    return {static_cast<uint32_t>(items.size()), items.empty() ? nullptr : items.data()};
}

// Lists have no single attribute, even with one element; other values have none at all.
bool IsSingle(const Value& value) {
    return value.Type() != DataType::Attributes && value.Type() != DataType::AttributesEx;
}

}  // namespace

Result ConvertToAttributes(THRSTR*, const Value& value) {
    auto attributes = PlainAttributesOf(value);
    return Value::CopyOf<DataType::Attributes>(ListOf(attributes));
}
Result ConvertToAttributesEx(THRSTR*, const Value& value) {
    auto attributes = AttributesOf(value);
    return Value::CopyOf<DataType::AttributesEx>(ListOf(attributes));
}
Result ConvertToAttribute(THRSTR*, const Value& value) {
    const auto attributes = PlainAttributesOf(value);
    if (attributes.empty() || !IsSingle(value)) return NoSuchForm;
    return Value::CopyOf<DataType::Attribute>(attributes[0]);
}
Result ConvertToAttributeEx(THRSTR*, const Value& value) {
    const auto attributes = AttributesOf(value);
    if (attributes.empty() || !IsSingle(value)) return NoSuchForm;
    return Value::CopyOf<DataType::AttributeEx>(attributes[0]);
}
