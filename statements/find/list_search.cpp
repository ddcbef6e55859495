#include "statements/find/list_search.h"

#include <algorithm>
#include <type_traits>

#include "base/strings.h"
#include "base/text.h"
#include "engine/members/members.h"
#include "engine/state/engine_state.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "values/conversions.h"
#include "values/data_list.h"
#include "values/data_space.h"
#include "values/type_table.h"

namespace {

constexpr uint32_t AnyType = DataType::Null;

// Below 0 when the list's element stands before the member, 0 when it is the member.
using CompareElement = int32_t (*)(THRSTR* run, const Value& list, uint32_t index,
                                   const Value& member, bool withCase);
struct MemberOrder {
    CompareElement compare = nullptr;
    uint32_t memberType = AnyType;
};

// ---- Numbers ----

template <class Item>
int32_t NumberOrder(Item item, int32_t member) {
    using Number = std::conditional_t<std::is_signed_v<Item>, int32_t, uint32_t>;
    const auto a = static_cast<Number>(item);
    const auto b = static_cast<Number>(member);
    return (a > b) - (a < b);
}
template <uint32_t List, uint32_t Member>
int32_t CompareNumber(THRSTR*, const Value& list, uint32_t index, const Value& member, bool) {
    return NumberOrder(list.As<List>().items[index], member.As<Member>());
}
int32_t CompareLength(THRSTR*, const Value& list, uint32_t index, const Value& member, bool) {
    return CompareValues(Value::Metric(list.As<DataType::Metrics>().items[index]), member, true);
}
int32_t CompareItemType(THRSTR*, const Value& list, uint32_t index, const Value& member, bool) {
    const HostTextItem& item = list.As<DataType::TextItemList>().list.items[index];
    return NumberOrder(item.type, member.AsInteger());
}

// ---- Names ----

const char* NameOf(const char* text) {
    return text;
}
template <class Named>
requires requires(Named item) {
    item.name;
}
const char* NameOf(const Named& item) {
    return item.name;
}
int32_t CompareNames(const char* a, const char* b, bool withCase) {
    return withCase ? CompareText(a, b) : CompareTextNoCase(a, b);
}
template <uint32_t List>
int32_t CompareName(THRSTR*, const Value& list, uint32_t index, const Value& member,
                    bool withCase) {
    return CompareNames(NameOf(list.As<List>().items[index]), member.Characters(), withCase);
}
template <uint32_t List>
int32_t CompareObjectName(THRSTR*, const Value& list, uint32_t index, const Value& member,
                          bool withCase) {
    const auto& content = list.As<List>();
    const HeapText name(
        ConvGetString(content.document, content.list.items[index].object, PropertyCode::Name));
    return CompareNames(name.get(), member.Characters(), withCase);
}
int32_t CompareFamily(THRSTR*, const Value& list, uint32_t index, const Value& member,
                      bool withCase) {
    const auto family = static_cast<int32_t>(list.As<DataType::FontList>().items[index].family);
    const char* name = engineState ? engineState->GetFontFamilyName(family) : nullptr;
    return CompareNames(name, member.Characters(), withCase);
}

// ---- Values ----

// Places that nothing was assigned to stand in front, and are no member.
int32_t CompareValue(THRSTR* run, const Value& list, uint32_t index, const Value& member,
                     bool withCase) {
    const ValueRow& values = list.As<DataType::DataList>().values;
    if (index >= values.Count() || values[index].IsEmpty()) return -1;
    const Result element = FollowReference(run, values[index], false);
    if (!element) return -1;
    return element->Is(DataType::DataRecord)
               ? CompareDataRecordKey(element->As<DataType::DataRecord>(), member)
               : CompareValues(*element, member, withCase);
}

constexpr TypeTable<MemberOrder> Orders = {
    {DataType::Metrics, {CompareLength, DataType::Metric}},
    {DataType::Ints, {CompareNumber<DataType::Ints, DataType::Integer>, DataType::Integer}},
    {DataType::UBytes, {CompareNumber<DataType::UBytes, DataType::Integer>, DataType::Integer}},
    {DataType::UInts, {CompareNumber<DataType::UInts, DataType::Integer>, DataType::Integer}},
    {DataType::TextItemList, {CompareItemType, DataType::Integer}},
    {DataType::Strings, {CompareName<DataType::Strings>, DataType::String}},
    {DataType::AttributeDefs, {CompareName<DataType::AttributeDefs>, DataType::String}},
    {DataType::Attributes, {CompareName<DataType::Attributes>, DataType::String}},
    {DataType::AttributesEx, {CompareName<DataType::AttributesEx>, DataType::String}},
    {DataType::ElementCatalog, {CompareObjectName<DataType::ElementCatalog>, DataType::String}},
    {DataType::CombinedFontList, {CompareObjectName<DataType::CombinedFontList>, DataType::String}},
    {DataType::FontList, {CompareFamily, DataType::String}},
    {DataType::DataList, {CompareValue, AnyType}},
};

// ---- The ways through a list ----

class Visit {
  public:
    Visit(THRSTR* run, const Value& list, const Value& member, const HostIntList* order)
        : run_(run), list_(list), member_(member), order_(order) {}

    uint32_t Count() const { return static_cast<uint32_t>(GetValueSize(list_)); }

    // Looks at the element that comes at that time: 0 or an error.
    int32_t LookAt(uint32_t time, bool withCase = true) {
        index_ = order_ ? static_cast<uint32_t>(order_->items[time]) - 1 : time;
        if (index_ >= Count()) return Status::OutOfRange;
        comparison_ = Orders[list_.Type()].compare(run_, list_, index_, member_, withCase);
        return 0;
    }
    int32_t Comparison() const { return comparison_; }
    int32_t Index() const { return static_cast<int32_t>(index_); }

  private:
    THRSTR* run_;
    const Value& list_;
    const Value& member_;
    const HostIntList* order_;
    uint32_t index_ = 0;
    int32_t comparison_ = 0;
};

int32_t FindByStep(Visit& visit, uint32_t start, uint32_t step, int32_t* found) {
    for (uint64_t time = start; time < visit.Count(); time += step) {
        if (int32_t status = visit.LookAt(static_cast<uint32_t>(time))) return status;
        if (visit.Comparison() != 0) continue;
        *found = visit.Index();
        return 0;
    }
    return 0;
}

// The orders that the statement Sort makes. Nobody says which one a list is in, so they are tried.
struct SortedBy {
    bool isAscending;
    bool withCase;
};
constexpr SortedBy Sortings[] = {{true, true}, {true, false}, {false, true}, {false, false}};

int32_t FindByBisection(Visit& visit, SortedBy sorting, int32_t* found) {
    const auto& [isAscending, withCase] = sorting;
    uint32_t low = 0;
    uint32_t high = visit.Count();  // behind the last one that it can be
    while (low < high) {
        const uint32_t middle = low + (high - 1 - low) / 2;
        if (int32_t status = visit.LookAt(middle)) return status;
        if (visit.Comparison() == 0) {
            *found = visit.Index();
            return 0;
        }
        if (!withCase) visit.LookAt(middle, false);
        const bool isBehind = isAscending ? visit.Comparison() < 0 : visit.Comparison() > 0;
        (isBehind ? low : high) = isBehind ? middle + 1 : middle;
    }
    // Those that differ by their case alone stand side by side, in any order.
    for (; !withCase && low < visit.Count(); ++low) {
        if (int32_t status = visit.LookAt(low, false)) return status;
        if (visit.Comparison() != 0) return 0;
        visit.LookAt(low);
        if (visit.Comparison() != 0) continue;
        *found = visit.Index();
        return 0;
    }
    return 0;
}

}  // namespace

int32_t FindInList(THRSTR* run, const Value& list, const Expression& member,
                   const ListSearch& search, int32_t* found) {
    *found = -1;
    const MemberOrder& order = Orders[list.Type()];
    if (!order.compare) return Status::InvalidDataType;
    const Result wanted = order.memberType == AnyType ? EvalExprValue(run, member)
                                                      : EvalExprAs(run, member, order.memberType);
    if (!wanted) return wanted.Status();

    Visit visit(run, list, *wanted, search.order);
    if (search.step < 1 || (search.order && search.order->count != visit.Count()))
        return Status::OutOfRange;
    if (!search.bisects)
        return FindByStep(visit, static_cast<uint32_t>(std::max(search.start, 0)),
                          static_cast<uint32_t>(search.step), found);
    int32_t status = 0;
    for (const SortedBy& sorting : Sortings)
        if (!status && *found < 0) status = FindByBisection(visit, sorting, found);
    return status;
}
