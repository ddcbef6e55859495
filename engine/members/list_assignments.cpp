// Assigning elements of lists, and members of those elements.
//
// An index that names no element takes the new value in: before the first, after the last, or, for
// 2.5, between the second and the third.
#include "core/conversions.h"
#include "core/data_list.h"
#include "core/data_space.h"
#include "core/list_values.h"
#include "core/pointers.h"
#include "core/strings.h"
#include "core/type_table.h"
#include "core/utilities.h"
#include "engine/members/assignment.h"
#include "engine/members/members.h"
#include "host/symbols/symbols.h"

namespace {

// ---- Lists of the host ----

struct Place {
    int32_t error;
    int32_t position;  // from 0
    bool isElement;
};

template <class Item>
Place PlaceIn(const HostList<Item>& list, const DPKTSTR* index) {
    int32_t position = 0;
    bool notAnElement = false;
    const int32_t error =
        NormalizeListIndex(index, static_cast<int32_t>(list.count), &position, &notAnElement);
    return {error, position - 1, !notAnElement};
}

template <auto Element>
auto& RecordOf(Value& value) {
    if constexpr (std::is_same_v<decltype(Element), HostAttributeDef * Value::*>)
        return *(value.*Element);
    else
        return value.*Element;
}

// The setter of a member finds the element where it finds a value of its own type.
template <auto Element, class Item, class Set>
int32_t SetInItem(Item& item, Set set) {
    Value value{};
    if constexpr (std::is_same_v<decltype(Element), HostAttributeDef * Value::*>) {
        value.*Element = &item;
        return set(value);
    } else {
        value.*Element = item;
        const int32_t status = set(value);
        item = value.*Element;
        return status;
    }
}

template <auto List, auto Element, uint32_t Type>
int32_t SetMemberOfItem(const PartAssignment& assignment) {
    auto& list = assignment.target->value.*List;
    const Place place = PlaceIn(list, assignment.index);
    if (place.error || !place.isElement) return place.error ? place.error : Status::OutOfRange;
    if (!MembersOfType(Type)) return Status::InvalidProperty;
    return AssignMember(assignment, Type, [&](auto set) {
        // The conversion may have shortened the list.
        const Place now = PlaceIn(list, assignment.index);
        return now.isElement ? SetInItem<Element>(list.items[now.position], set)
                             : Status::OutOfRange;
    });
}

template <auto List, auto Element, uint32_t Type>
int32_t SetItem(const PartAssignment& assignment) {
    if (!assignment.index) return Status::OutOfRange;
    if (assignment.name) return SetMemberOfItem<List, Element, Type>(assignment);
    auto& list = assignment.target->value.*List;
    int32_t error = PlaceIn(list, assignment.index).error;
    if (error) return error;
    const SpentPacket value(ConvertNewValue(assignment.run, Type, assignment.value, &error));
    if (!value.Get()) return error;
    using Item = std::remove_reference_t<decltype(*list.items)>;
    OwnedRecord<Item> item;
    item.record = static_cast<Item>(RecordOf<Element>(value.Get()->value));
    if (!MakeOwnCopy(item.record)) return Status::MemoryFailure;
    const Place place = PlaceIn(list, assignment.index);
    if (place.isElement)
        std::swap(list.items[place.position], item.record);
    else if (AdoptIntoList(list, item.record, place.position))
        item.record = {};
    else
        return Status::MemoryFailure;
    return 0;
}

// A font's members can be assigned, a whole font can't.
int32_t SetInFonts(const PartAssignment& assignment) {
    if (!assignment.index || !assignment.name) {
        const int32_t error =
            assignment.index ? PlaceIn(assignment.target->value.fonts, assignment.index).error : 0;
        return error ? error : Status::OutOfRange;
    }
    return SetMemberOfItem<&Value::fonts, &Value::font, DataType::Font>(assignment);
}

int32_t SetInCombinedFonts(const PartAssignment& assignment) {
    if (!assignment.index) return Status::OutOfRange;
    const Place place = PlaceIn(assignment.target->value.combinedFonts.list, assignment.index);
    if (place.error) return place.error;
    return place.isElement && assignment.name ? 0 : Status::OutOfRange;
}

constexpr TypeTable<PartSetter*> listSetters = {
    {DataType::Metrics, SetItem<&Value::metrics, &Value::metric, DataType::Metric>},
    {DataType::Ints, SetItem<&Value::ints, &Value::integer, DataType::Integer>},
    {DataType::UInts, SetItem<&Value::uints, &Value::integer, DataType::Integer>},
    {DataType::UBytes, SetItem<&Value::bytes, &Value::integer, DataType::Integer>},
    {DataType::Points, SetItem<&Value::points, &Value::point, DataType::Point>},
    {DataType::Tabs, SetItem<&Value::tabs, &Value::tab, DataType::Tab>},
    {DataType::AttributeDefs,
     SetItem<&Value::attributeDefs, &Value::attributeDef, DataType::AttributeDef>},
    {DataType::Attributes, SetItem<&Value::attributes, &Value::attribute, DataType::Attribute>},
    {DataType::AttributesEx,
     SetItem<&Value::attributesEx, &Value::attributeEx, DataType::AttributeEx>},
    {DataType::FontList, SetInFonts},
    {DataType::CombinedFontList, SetInCombinedFonts},
};

}  // namespace

PartSetter* FindListSetter(uint32_t type) {
    return listSetters[type];
}
