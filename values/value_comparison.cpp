// The order of values. Values of different types have none, and neither have some types at all.
#include <algorithm>

#include "base/file_path.h"
#include "base/stack_guard.h"
#include "base/strings.h"
#include "base/text.h"
#include "base/utilities.h"
#include "host/symbols/numbers.h"
#include "hostkit/calls.h"
#include "hostkit/record_copies.h"
#include "values/called_values.h"
#include "values/conversions.h"
#include "values/data_list.h"
#include "values/data_space.h"
#include "values/reference.h"
#include "values/type_table.h"
#include "values/zym_object.h"

namespace {

template <class Number>
int32_t Order(Number a, Number b) {
    return a == b ? 0 : a > b ? 1 : -1;
}
// The first that is not 0.
int32_t FirstOrder(std::initializer_list<int32_t> orders) {
    const auto* first = std::ranges::find_if(orders, [](int32_t order) { return order != 0; });
    return first == orders.end() ? 0 : *first;
}
int32_t SameOrNone(bool same) {
    return same ? 0 : NoOrder;
}

int32_t TextOrder(const char* a, const char* b, bool withCase) {
    return Order(withCase ? CompareText(a, b) : CompareTextNoCase(a, b), 0);
}
bool SameText(const char* a, const char* b) {
    return CompareText(a, b) == 0;
}

int32_t PathOrder(const std::string& a, const std::string& b, bool withCase) {
    return FilePath(a).SamePathAs(b) ? 0 : TextOrder(a.c_str(), b.c_str(), withCase);
}

int32_t TextValueOrder(const Value& a, const Value& b, bool withCase) {
    if (withCase) {
        const int order = a.AsText().compare(b.AsText());
        return (order > 0) - (order < 0);
    }
    return TextOrder(a.Characters(), b.Characters(), withCase);
}
int32_t LibraryOrder(const Value& a, const Value& b, bool withCase) {
    return PathOrder(a.As<DataType::LibVar>().path, b.As<DataType::LibVar>().path, withCase);
}
// Scripts in memory have no path, so each is like itself alone; the same holds for their
// procedures.
int32_t ScriptOrder(const Value& a, const Value& b, bool withCase) {
    const ScriptVarValue& x = a.As<DataType::ScriptVar>();
    const ScriptVarValue& y = b.As<DataType::ScriptVar>();
    if (x.path.empty() && y.path.empty()) return x.Script() == y.Script() ? 0 : -1;
    return PathOrder(x.path, y.path, withCase);
}
template <uint32_t Type>
int32_t NumberOrder(const Value& a, const Value& b, bool) {
    return Order(a.As<Type>(), b.As<Type>());
}
// By their points, as scripts see them: so a length that was written is the same when it is read
// again, though a large one loses its last bits on the way.
int32_t LengthOrder(HostMetric a, HostMetric b) {
    return Order(MetricToPoints(a), MetricToPoints(b));
}

// Lists of unlike lengths are ordered by them, others by their first unlike elements.
template <class Item, class Compare>
int32_t ListOrder(const HostList<Item>& a, const HostList<Item>& b, Compare compare) {
    if (a.count != b.count) return Order(a.count, b.count);
    for (uint32_t i = 0; i < a.count; ++i)
        if (int32_t order = compare(a.items[i], b.items[i])) return order;
    return 0;
}
template <uint32_t Type>
int32_t NumberListOrder(const Value& a, const Value& b, bool) {
    return ListOrder(a.As<Type>(), b.As<Type>(), [](auto x, auto y) { return Order(x, y); });
}

template <uint32_t Type>
int32_t SamePlaceOrder(const Value& a, const Value& b, bool) {
    return SameOrNone(a.As<Type>() == b.As<Type>());
}
// Menus and what stands in them belong to no document: in its place is the menu that they were
// reached from. They are the same wherever that was.
HostId DocumentToCompare(IdValue id) {
    const HostObjectType type = HostTypeOf(id.object);
    const bool isOfMenu = type >= ObjectType::Menu && type <= ObjectType::MenuItemSeparator;
    return isOfMenu ? 0 : id.document;
}
int32_t IdOrder(const Value& a, const Value& b, bool) {
    return FirstOrder({Order(DocumentToCompare(a.AsId()), DocumentToCompare(b.AsId())),
                       Order(a.AsId().object, b.AsId().object)});
}
// A paragraph's range ends at an offset that means the end, wherever that is.
int32_t RealOffset(HostId document, HostTextLocation place) {
    if (place.offset != HostConstant::OBJENDOFFSET) return place.offset;
    const OwnedRecord end(HostGetTextItems(document, place.object, TextItemType::PgfEnd, 0));
    return end.record.count ? end.record.items[0].offset : place.offset;
}
int32_t PlaceOrder(HostId document, HostTextLocation x, HostTextLocation y) {
    if (x.object != y.object || x.offset == y.offset) return Order(x.object, y.object);
    return Order(RealOffset(document, x), RealOffset(document, y));
}
int32_t TextLocOrder(const Value& a, const Value& b, bool) {
    const auto& [documentOfX, x] = a.As<DataType::TextLoc>();
    const auto& [documentOfY, y] = b.As<DataType::TextLoc>();
    return FirstOrder({Order(documentOfX, documentOfY), PlaceOrder(documentOfX, x, y)});
}
int32_t TextRangeOrder(const Value& a, const Value& b, bool) {
    const auto& x = a.As<DataType::TextRange>();
    const auto& y = b.As<DataType::TextRange>();
    return SameOrNone(x.document == y.document &&
                      !PlaceOrder(x.document, x.range.begin, y.range.begin) &&
                      !PlaceOrder(x.document, x.range.end, y.range.end));
}
int32_t ElementLocOrder(const Value& a, const Value& b, bool) {
    const auto& [documentOfX, x] = a.As<DataType::ElementLoc>();
    const auto& [documentOfY, y] = b.As<DataType::ElementLoc>();
    const bool samePlace = documentOfX == documentOfY && x.parent == y.parent && x.child == y.child;
    return samePlace ? Order(x.offset, y.offset) : -1;
}

int32_t PointOrder(const Value& a, const Value& b, bool) {
    const HostPoint& x = a.As<DataType::Point>();
    const HostPoint& y = b.As<DataType::Point>();
    if (x.x != y.x && x.y != y.y) return NoOrder;
    return FirstOrder({Order(x.x, y.x), Order(x.y, y.y)});
}
// Unlike points have no order, yet the lists that hold them are told apart.
int32_t PointsOrder(const Value& a, const Value& b, bool) {
    return ListOrder(a.As<DataType::Points>(), b.As<DataType::Points>(),
                     [](HostPoint x, HostPoint y) { return x.x == y.x && x.y == y.y ? 0 : -1; });
}

bool SameTabForm(const HostTab& a, const HostTab& b) {
    return a.position == b.position && a.alignment == b.alignment && a.decimal == b.decimal;
}
int32_t TabOrder(const Value& a, const Value& b, bool withCase) {
    const HostTab& x = a.As<DataType::Tab>();
    const HostTab& y = b.As<DataType::Tab>();
    return SameOrNone(SameTabForm(x, y) && TextOrder(x.leader, y.leader, withCase) == 0);
}
int32_t TabsOrder(const Value& a, const Value& b, bool) {
    return ListOrder(a.As<DataType::Tabs>(), b.As<DataType::Tabs>(),
                     [](const HostTab& x, const HostTab& y) {
                         if (SameTabForm(x, y) && SameText(x.leader, y.leader)) return 0;
                         return x.position > y.position ? 1 : -1;
                     });
}
int32_t StringsOrder(const Value& a, const Value& b, bool withCase) {
    return ListOrder(a.As<DataType::Strings>(), b.As<DataType::Strings>(),
                     [=](const char* x, const char* y) { return TextOrder(x, y, withCase); });
}

// ---- What is the same when all of its parts are, and has no order ----

bool IsSame(const Value& a, const Value& b) {
    return HasStackLeft() && CompareValues(a, b, true) == 0;
}
// The parts of a list in their order, those of a record and properties in any.
int32_t DataListOrder(const Value& a, const Value& b, bool) {
    const ZymDataList& x = a.As<DataType::DataList>();
    const ZymDataList& y = b.As<DataType::DataList>();
    if (x.count != y.count) return NoOrder;
    for (int32_t i = 1; i <= x.count; ++i)
        if (!IsSame(*x.GetValueAt(i), *y.GetValueAt(i))) return NoOrder;
    return 0;
}
int32_t RecordOrder(const Value& a, const Value& b, bool) {
    const ZymDataRecord& x = a.As<DataType::DataRecord>();
    const ZymDataRecord& y = b.As<DataType::DataRecord>();
    return SameOrNone(x.Count() == y.Count() && std::ranges::all_of(x, [&](EVar* field) {
                          EVar* other = y.Find(NameKey(field->Name()));
                          return other && IsSame(field->GetData(), other->GetData());
                      }));
}
int32_t PropertyListOrder(const Value& a, const Value& b, bool) {
    const auto& [documentOfX, x] = a.As<DataType::PropertyList>();
    const auto& [documentOfY, y] = b.As<DataType::PropertyList>();
    if (x.count != y.count) return NoOrder;
    const std::span others(y.items, y.count);
    for (const auto& [name, value] : std::span(x.items, x.count)) {
        const auto other = std::ranges::find_if(others, [&](const HostPropVal& each) {
            return each.identifier.number == name.number &&
                   (name.number || SameText(each.identifier.name, name.name));
        });
        if (other == others.end() || !IsSame(Value::FromHost(documentOfX, value),
                                             Value::FromHost(documentOfY, other->value)))
            return NoOrder;
    }
    return 0;
}
int32_t AttributesOrder(const Value& a, const Value& b, bool) {
    return ListOrder(a.As<DataType::Attributes>(), b.As<DataType::Attributes>(),
                     [](const HostAttribute& x, const HostAttribute& y) {
                         return SameOrNone(SameText(x.name, y.name) && x.flags == y.flags &&
                                           x.allowed == y.allowed &&
                                           ListOrder(x.values, y.values, CompareText) == 0);
                     });
}

int32_t SubOrder(const Value& a, const Value& b, bool) {
    const SubVarValue& x = a.As<DataType::SubVar>();
    const SubVarValue& y = b.As<DataType::SubVar>();
    if (x.object.AsObject() != y.object.AsObject() || !EqualNoCase(x.subName, y.subName))
        return NoOrder;
    if (!x.object.AsObject())
        return SameOrNone(FilePath(x.scriptName).SamePathAs(y.scriptName) &&
                          (!x.scriptName.empty() || x.Script() == y.Script()));
    return SameOrNone(CompareValues(x.methodData, y.methodData, true) == 0);
}
int32_t ObjectOrder(const Value& a, const Value& b, bool) {
    ObjectCall object{a.AsObject()};
    return object ? object->CompareObjects(b.AsObject()) : b.AsObject() != nullptr;
}
int32_t SlotOrder(const Value& a, const Value& b, bool) {
    return SameOrNone(ReferenceOf(a).slot.Get() == ReferenceOf(b).slot.Get());
}
int32_t PointerOrder(const Value& a, const Value& b, bool) {
    return ReferenceOf(a).CompareTo(ReferenceOf(b), a.Type());
}

constexpr TypeTable<int32_t (*)(const Value& a, const Value& b, bool withCase)> orders = {
    {DataType::Null, [](const Value&, const Value&, bool) { return 0; }},
    {DataType::Integer, NumberOrder<DataType::Integer>},
    {DataType::Metric,
     [](const Value& a, const Value& b, bool) {
         return LengthOrder(a.As<DataType::Metric>(), b.As<DataType::Metric>());
     }},
    {DataType::Real, NumberOrder<DataType::Real>},
    {DataType::Handle, NumberOrder<DataType::Handle>},
    {DataType::File, [](const Value& a, const Value& b,
                        bool) { return SameOrNone(a.AsInteger() == b.AsInteger()); }},
    {DataType::String, TextValueOrder},
    {DataType::VarName, TextValueOrder},
    {DataType::ScriptVar, ScriptOrder},
    {DataType::LibVar, LibraryOrder},
    {DataType::Id, IdOrder},
    {DataType::TextLoc, TextLocOrder},
    {DataType::TextRange, TextRangeOrder},
    {DataType::ElementRange, SamePlaceOrder<DataType::ElementRange>},
    {DataType::ElementLoc, ElementLocOrder},
    {DataType::Point, PointOrder},
    {DataType::Tab, TabOrder},
    {DataType::Metrics,
     [](const Value& a, const Value& b, bool) {
         return ListOrder(a.As<DataType::Metrics>(), b.As<DataType::Metrics>(), LengthOrder);
     }},
    {DataType::Ints, NumberListOrder<DataType::Ints>},
    {DataType::UBytes, NumberListOrder<DataType::UBytes>},
    {DataType::UInts, NumberListOrder<DataType::UInts>},
    {DataType::Strings, StringsOrder},
    {DataType::Points, PointsOrder},
    {DataType::Tabs, TabsOrder},
    {DataType::DataList, DataListOrder},
    {DataType::DataRecord, RecordOrder},
    {DataType::PropertyList, PropertyListOrder},
    {DataType::Attributes, AttributesOrder},
    {DataType::ZymObject, ObjectOrder},
    {DataType::SubVar, SubOrder},
    {DataType::VarDataPointer, SlotOrder},
    {DataType::VarDataReference, SlotOrder},
    {DataType::DataPacketPointer, PointerOrder},
    {DataType::DataPacketReference, PointerOrder},
    {DataType::FrameObjectPointer, PointerOrder},
    {DataType::FrameObjectReference, PointerOrder},
    {DataType::ZymObjectPointer, PointerOrder},
    {DataType::ZymObjectReference, PointerOrder},
};

}  // namespace

int32_t CompareValues(const Value& a, const Value& b, bool withCase) {
    const auto order = orders[a.Type()];
    if (order && a.Type() == b.Type()) return order(a, b, withCase);
    return a.ReadsNull() && b.ReadsNull() ? 0 : NoOrder;
}
