// The order of values. Values of different types have none, and neither have some types at all: -2.
#include <algorithm>

#include "core/conversions.h"
#include "core/data_type_rows.h"
#include "core/pointers.h"
#include "core/text.h"
#include "core/type_table.h"

using Value = DPKTSTR::Value;

namespace {

// Lies outside -1, 0 and 1, so callers can tell it from an order. As it is not 0, it also ends the
// search for a difference.
constexpr int32_t NoOrder = -2;

// Callers rely on exactly -1, 0 or 1. A real that is not a number equals nothing and is greater
// than nothing, so it gives -1 on either side.
template <class Number>
int32_t Order(Number a, Number b) {
    return a == b ? 0 : a > b ? 1 : -1;
}
// The first that is not 0.
int32_t FirstOrder(std::initializer_list<int32_t> orders) {
    // The sequence of the list is the rank of the fields: {0, 1, -1} gives 1, and the last entry
    // no longer counts.
    const auto* first = std::ranges::find_if(orders, [](int32_t order) { return order != 0; });
    return first == orders.end() ? 0 : *first;
}
int32_t SameOrNone(bool same) {
    return same ? 0 : NoOrder;
}

// Comparing the result with 0 reduces it to its sign. A raw difference of -2 would otherwise be
// read as NoOrder.
int32_t TextOrder(const char* a, const char* b, bool withCase) {
    return Order(withCase ? CompareText(a, b) : CompareTextNoCase(a, b), 0);
}
bool SameText(const char* a, const char* b) {
    return CompareText(a, b) == 0;
}
bool SameName(const char* a, const char* b) {
    return CompareTextNoCase(a, b) == 0;
}
// Paths and names that are missing come first, before each other too.
template <auto Text>
int32_t PathOrder(const DPKTSTR& a, const DPKTSTR& b, bool withCase) {
    const char* first = Text(a.value);
    const char* second = Text(b.value);
    // Two missing paths give -1 and not 0, so a value without a path does not even equal itself.
    if (!first || !second) return first ? 1 : -1;
    return TextOrder(first, second, withCase);
}

// Lists of unlike lengths are ordered by them, others by their first unlike elements.
template <class Item, class Compare>
int32_t ListOrder(const HostList<Item>& a, const HostList<Item>& b, Compare compare) {
    // The length outranks the contents: a list of 9 alone comes before a list of 1 and 2, because
    // 1 element is fewer than 2.
    if (a.count != b.count) return Order(a.count, b.count);
    for (uint32_t i = 0; i < a.count; ++i)
        if (int32_t order = compare(a.items[i], b.items[i])) return order;
    return 0;
}
// The member is chosen at compile time, so one template serves the number lists of every element
// type. The unnamed flag is there for the signature that the table asks for.
template <auto Field>
int32_t NumberListOrder(const DPKTSTR& a, const DPKTSTR& b, bool) {
    return ListOrder(a.value.*Field, b.value.*Field, [](auto x, auto y) { return Order(x, y); });
}
template <auto Field>
int32_t NumberOrder(const DPKTSTR& a, const DPKTSTR& b, bool) {
    return Order(a.value.*Field, b.value.*Field);
}

// The leader is left out because the callers differ there: single tabs follow the case flag, while
// lists of tabs always compare leaders with case.
bool SameTabForm(const HostTab& a, const HostTab& b) {
    return a.position == b.position && a.alignment == b.alignment && a.decimal == b.decimal;
}

// Subs are either the same or without order. The object and the Sub's name must agree first, the
// name without regard to case; what else counts depends on whether there is an object.
int32_t SubOrder(const DPKTSTR& a, const DPKTSTR& b, bool) {
    const SubVarValue& x = a.value.sub;
    const SubVarValue& y = b.value.sub;
    if (a.Object() != b.Object() || !SameName(x.subName, y.subName)) return NoOrder;
    // A Sub of a script is told apart by the script's name. Whether the script has been resolved
    // yet plays no part.
    if (!a.Object()) return SameOrNone(SameName(x.scriptName, y.scriptName));
    // If either side lacks method data, the two are the same only when both lack it.
    if (!x.methodData || !y.methodData) return SameOrNone(x.methodData == y.methodData);
    // The data are cells themselves, so this goes through the whole comparison again, with case.
    // Data of different types give NoOrder there and so count as unlike.
    return SameOrNone(ComparePackets(x.methodData, y.methodData, nullptr, 1, 0) == 0);
}

int32_t ObjectOrder(const DPKTSTR& a, const DPKTSTR& b, bool) {
    ObjectCall object{a.Object()};
    // The left object decides and may be handed a null to compare with. Without a left object the
    // answer is 0 if the right one is missing too, otherwise 1.
    return object ? object->CompareObjects(b.Object()) : b.Object() != nullptr;
}
int32_t SlotOrder(const DPKTSTR& a, const DPKTSTR& b, bool) {
    return SameOrNone(a.Slot() == b.Slot());
}
template <auto Field>
int32_t PointerOrder(const DPKTSTR& a, const DPKTSTR& b, bool) {
    const auto x = a.value.*Field;
    const auto y = b.value.*Field;
    // When a pointer is missing, presence is compared: missing against present is -1, the reverse
    // is 1, and two missing ones are equal.
    return x && y ? x->CompareTo(y) : Order(x != nullptr, y != nullptr);
}

// Types without a row have no order, not even against an equal value. A function added here may
// rely on both cells having the type of its row.
constexpr TypeTable<int32_t (*)(const DPKTSTR& a, const DPKTSTR& b, bool withCase)> orders = {
    {DataType::Null, [](const DPKTSTR&, const DPKTSTR&, bool) { return 0; }},
    {DataType::Integer, NumberOrder<&Value::integer>},
    {DataType::Metric, NumberOrder<&Value::metric>},
    {DataType::Real, NumberOrder<&Value::real>},
    {DataType::Handle, NumberOrder<&Value::handle>},
    {DataType::String,
     [](const DPKTSTR& a, const DPKTSTR& b, bool withCase) {
         return TextOrder(a.value.text, b.value.text, withCase);
     }},
    {DataType::VarName, PathOrder<[](const Value& value) { return value.text; }>},
    {DataType::ScriptVar, PathOrder<[](const Value& value) { return value.script.path; }>},
    {DataType::LibVar, PathOrder<[](const Value& value) { return value.library.path; }>},
    {DataType::Id,
     [](const DPKTSTR& a, const DPKTSTR& b, bool) {
         // The document ranks above the object: object 9 of document 1 comes before object 3 of
         // document 2.
         return FirstOrder({Order(a.value.id.document, b.value.id.document),
                            Order(a.value.id.object, b.value.id.object)});
     }},
    {DataType::TextLoc,
     [](const DPKTSTR& a, const DPKTSTR& b, bool) {
         const TextLocValue& x = a.value.textLoc;
         const TextLocValue& y = b.value.textLoc;
         return FirstOrder(
             {Order(x.document, y.document), Order(x.object, y.object), Order(x.offset, y.offset)});
     }},
    {DataType::TextRange, [](const DPKTSTR& a, const DPKTSTR& b,
                             bool) { return SameOrNone(a.value.textRange == b.value.textRange); }},
    {DataType::ElementRange,
     [](const DPKTSTR& a, const DPKTSTR& b, bool) {
         return SameOrNone(a.value.elementRange == b.value.elementRange);
     }},
    {DataType::ElementLoc,
     [](const DPKTSTR& a, const DPKTSTR& b, bool) {
         const auto& [document, parent, child, offset] = a.value.elementLoc;
         const ElementLocValue& other = b.value.elementLoc;
         const bool samePlace =
             document == other.document && parent == other.parent && child == other.child;
         // Offsets are compared only under the same parent and child. Different places give -1
         // whichever is on the left, so this cannot be used for sorting.
         return samePlace ? Order(offset, other.offset) : -1;
     }},
    {DataType::Point,
     [](const DPKTSTR& a, const DPKTSTR& b, bool) {
         const HostPoint& x = a.value.point;
         const HostPoint& y = b.value.point;
         // Points have an order only along a shared coordinate: (1,2) comes before (1,5), but
         // (1,2) and (3,4) have none.
         if (x.x != y.x && x.y != y.y) return NoOrder;
         return FirstOrder({Order(x.x, y.x), Order(x.y, y.y)});
     }},
    {DataType::Tab,
     [](const DPKTSTR& a, const DPKTSTR& b, bool withCase) {
         const HostTab& x = a.value.tab;
         const HostTab& y = b.value.tab;
         return SameOrNone(SameTabForm(x, y) && TextOrder(x.leader, y.leader, withCase) == 0);
     }},
    {DataType::File, [](const DPKTSTR& a, const DPKTSTR& b,
                        bool) { return SameOrNone(a.value.integer == b.value.integer); }},
    {DataType::Metrics, NumberListOrder<&Value::metrics>},
    {DataType::Ints, NumberListOrder<&Value::ints>},
    {DataType::UBytes, NumberListOrder<&Value::bytes>},
    {DataType::UInts, NumberListOrder<&Value::uints>},
    {DataType::Strings,
     [](const DPKTSTR& a, const DPKTSTR& b, bool withCase) {
         return ListOrder(a.value.strings, b.value.strings,
                          [=](const char* x, const char* y) { return TextOrder(x, y, withCase); });
     }},
    // Unlike points have no order, yet the lists that hold them are told apart.
    {DataType::Points,
     [](const DPKTSTR& a, const DPKTSTR& b, bool) {
         return ListOrder(a.value.points, b.value.points, [](HostPoint x, HostPoint y) {
             return x.x == y.x && x.y == y.y ? 0 : -1;
         });
     }},
    {DataType::Tabs,
     [](const DPKTSTR& a, const DPKTSTR& b, bool) {
         return ListOrder(a.value.tabs, b.value.tabs, [](const HostTab& x, const HostTab& y) {
             if (SameTabForm(x, y) && SameText(x.leader, y.leader)) return 0;
             // Tabs at the same position that differ in another way give -1 from both sides:
             // unlike, but not ranked.
             return x.position > y.position ? 1 : -1;
         });
     }},
    {DataType::ZymObject, ObjectOrder},
    {DataType::SubVar, SubOrder},
    {DataType::VarDataPointer, SlotOrder},
    {DataType::VarDataReference, SlotOrder},
    {DataType::DataPacketPointer, PointerOrder<&Value::packetPointer>},
    {DataType::DataPacketReference, PointerOrder<&Value::packetPointer>},
    {DataType::FrameObjectPointer, PointerOrder<&Value::framePointer>},
    {DataType::FrameObjectReference, PointerOrder<&Value::framePointer>},
    {DataType::ZymObjectPointer, PointerOrder<&Value::objectPointer>},
    {DataType::ZymObjectReference, PointerOrder<&Value::objectPointer>},
};

}  // namespace

// Both cells must be present, as they are read without a check. Any caseFlag other than 0 makes
// the case count, and NoOrder is a result, not an error.
int32_t ComparePackets(DPKTSTR* a, DPKTSTR* b, int32_t* error, uint32_t caseFlag, uint32_t) {
    if (error) *error = 0;
    // The row is looked up by the left type alone, so the types have to be compared before it is
    // called: its function reads the members of that type from both cells.
    const auto order = orders[a->typeCode];
    return order && a->typeCode == b->typeCode ? order(*a, *b, caseFlag != 0) : NoOrder;
}
