// Sort: a list where it stands, or a sorted copy, or the order as a list of positions.
#include <algorithm>
#include <concepts>
#include <cstring>
#include <numeric>

#include "base/text.h"
#include "engine/run/executor.h"
#include "engine/state/run_state.h"
#include "statements/lists/changed_list.h"

namespace {

struct SortOrder {
    bool isAscending = true;
    bool withCase = false;
    int32_t comparesBytes = 0;  // with case
};

// comparesBytes matters only together with withCase; without case the first return decides and the
// field isn't read.
int CompareItems(const char* a, const char* b, const SortOrder& order) {
    if (!order.withCase) return CompareTextNoCase(a, b);
    return order.comparesBytes ? std::strcmp(a, b) : CompareText(a, b);
}
template <std::integral Number>
int CompareItems(Number a, Number b, const SortOrder&) {
    // Answers 1, 0 or -1 without subtracting the items, which could overflow or, for unsigned
    // numbers, wrap round. For unsigned 2 and 5, 2 - 5 would be a huge positive number, while this
    // gives 0 - 1 = -1.
    return (a > b) - (a < b);
}

// Equal items keep their order. With `positions`, from 1, the list stays as it is.
template <uint32_t Type>
void SortItems(Value& list, const SortOrder& order, std::vector<int32_t>* positions) {
    // Descending order swaps the arguments instead of negating the result. Equal items are then
    // "not before" each other in both directions, which std::stable_sort requires and which keeps
    // them in their order when descending too.
    const auto isBefore = [&](const auto& a, const auto& b) {
        return order.isAscending ? CompareItems(a, b, order) < 0 : CompareItems(b, a, order) < 0;
    };
    if (!positions) {
        auto& changed = list.Change<Type>();
        std::stable_sort(changed.items, changed.items + changed.count, isBefore);
        return;
    }
    const auto& items = list.As<Type>().items;
    positions->resize(list.As<Type>().count);
    // The positions are sorted in place of the items, and each comparison looks up the items
    // behind them. Ascending, the items 30, 10, 20 start with positions 1, 2, 3 and end with 2, 3,
    // 1: the smallest stands second. The -1 turns a position into an array index.
    std::iota(positions->begin(), positions->end(), 1);
    std::stable_sort(positions->begin(), positions->end(),
                     [&](int32_t a, int32_t b) { return isBefore(items[a - 1], items[b - 1]); });
}

// Handles just the lists whose items CompareItems can compare directly. A DataList would end in
// InvalidDataType here, so both callers branch off to its own sort methods first.
int32_t SortListValue(Value& list, const SortOrder& order, std::vector<int32_t>* positions) {
    switch (list.Type()) {
        case DataType::Metrics:
            SortItems<DataType::Metrics>(list, order, positions);
            return 0;
        case DataType::Strings:
            SortItems<DataType::Strings>(list, order, positions);
            return 0;
        case DataType::Ints:
            SortItems<DataType::Ints>(list, order, positions);
            return 0;
        case DataType::UInts:
            SortItems<DataType::UInts>(list, order, positions);
            return 0;
    }
    return Status::InvalidDataType;
}

int32_t SortInPlace(THRSTR* run, Value& list, const SortOrder& order) {
    if (!list.Is(DataType::DataList)) return SortListValue(list, order, nullptr);
    return list.Change<DataType::DataList>().Sort(run, order.isAscending, order.withCase);
}

// Answers the order as a list of positions and leaves the list itself unsorted. For an empty list
// of a type that SortListValue knows, the answer is an empty Ints list, not a failure.
Result GetOrder(THRSTR* run, Value& list, const SortOrder& order) {
    if (list.Is(DataType::DataList))
        return list.As<DataType::DataList>().SortIndirect(run, order.isAscending, order.withCase);
    std::vector<int32_t> positions;
    if (const int32_t status = SortListValue(list, order, &positions)) return Failure{status};
    return Value::CopyOf<DataType::Ints>(
        {static_cast<uint32_t>(positions.size()), positions.data()});
}

// Deriving from SortOrder lets the filled options be handed on as they are to SortInPlace and
// GetOrder. The inherited defaults hold when no option says otherwise: ascending and without case.
struct Sorting : SortOrder {
    ZymCommand* command;
    const ZymCommandOption* list = nullptr;
    const ZymCommandOption* newVar = nullptr;
    bool isIndirect = false;
};

constexpr OptionRow<Sorting> Options[] = {
    {"List", FillTarget<&Sorting::list>},
    {"Ascending", nullptr, SetField<&Sorting::isAscending, true>},
    {"Descending", nullptr, SetField<&Sorting::isAscending, false>},
    {"Indirect", nullptr, SetField<&Sorting::isIndirect, true>},
    {"NewVar", FillTarget<&Sorting::newVar>},
    {PositionalOptionName, Miss},
    {"Case", nullptr, SetField<&Sorting::withCase, true>},
    {"Nocase", nullptr, SetField<&Sorting::withCase, false>},
    {"CmpType", FillField<GetArgAsSwitch, &Sorting::comparesBytes>,
     SetField<&Sorting::comparesBytes, 0>},
};

}  // namespace

int32_t ExecSortCommand(THRSTR* run, ZymCommand* command) {
    if (!command->options.first) return Status::MissingObject;
    Sorting order{{}, command};
    if (const int32_t status = FillFromOptions(run, command, Options, order, nullptr))
        return status;
    if (!order.list) return Status::MissingObject;
    // Indirect leaves the list untouched, so without NewVar the computed positions would have
    // nowhere to go.
    if (order.isIndirect && !order.newVar) {
        run->Fail(Status::MissingRequiredParameter,
                  "The NewVar option is required when Indirect is specified on the Sort command");
        return MissingParameter(run, command, "Needs NewVar Parm");
    }
    // Without NewVar the sorted list goes back to the place that List names, so the work is done
    // inside ChangeList.
    if (!order.newVar)
        return ChangeList(run, order.list, {},
                          [&](Value& list) { return SortInPlace(run, list, order); });

    // With NewVar the sort works on the evaluated value, and the result is assigned to NewVar
    // instead of List. If sorting fails, its status is returned and NewVar isn't assigned.
    Result list = EvalExprValue(run, order.list);
    if (!list) return list.Status();
    if (order.isIndirect) {
        Result positions = GetOrder(run, *list, order);
        return positions ? AssignToExprTarget(run, order.newVar, positions.Take())
                         : positions.Status();
    }
    const int32_t status = SortInPlace(run, *list, order);
    return status ? status : AssignToExprTarget(run, order.newVar, list.Take());
}
