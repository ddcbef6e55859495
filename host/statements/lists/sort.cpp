// Sort: a list where it stands, or a sorted copy, or the order as a list of positions.
#include <algorithm>
#include <concepts>
#include <cstring>
#include <numeric>

#include "base/text.h"
#include "engine/run/run_state.h"
#include "host/statements/lists/changed_list.h"
#include "host/statements/statements.h"

namespace {

enum Option : int32_t {
    List,
    Ascending,
    Descending,
    Indirect,
    NewVar,
    Word,
    Case,
    NoCase,
    CompareType,
};
constexpr CodeNameRow Words[] = {
    {List, "LIST"},         {Ascending, "ASCENDING"}, {Descending, "DESCENDING"},
    {Indirect, "INDIRECT"}, {NewVar, "NEWVAR"},       {Word, PositionalOptionName},
    {Case, "CASE"},         {NoCase, "NOCASE"},       {CompareType, "CMPTYPE"},
    {0, nullptr},
};

struct SortOrder {
    bool isAscending = true;
    bool withCase = false;
    // Any value but 0 chooses strcmp over CompareText. It is not looked at unless withCase is set.
    int32_t comparesBytes = 0;  // with case
};

int CompareItems(const char* a, const char* b, const SortOrder& order) {
    if (!order.withCase) return CompareTextNoCase(a, b);
    return order.comparesBytes ? std::strcmp(a, b) : CompareText(a, b);
}
template <std::integral Number>
int CompareItems(Number a, Number b, const SortOrder&) {
    // Gives -1, 0 or 1 without a subtraction of the items, which could overflow or, for unsigned
    // ones, wrap. For 2 and 5 it is 0 - 1 = -1.
    return (a > b) - (a < b);
}

// Equal items keep their order. With `positions`, from 1, the list stays as it is.
template <uint32_t Type>
void SortItems(Value& list, const SortOrder& order, std::vector<int32_t>* positions) {
    // Descending swaps the two items instead of negating the result. Equal items are then still
    // not before each other, which stable_sort requires and which keeps their order in both
    // directions.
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
    // The positions are sorted by the items they stand for, hence the - 1 when reading. For 30,
    // 10, 20 in ascending order, 1 2 3 becomes 2 3 1: the smallest item is at position 2.
    std::iota(positions->begin(), positions->end(), 1);
    std::stable_sort(positions->begin(), positions->end(),
                     [&](int32_t a, int32_t b) { return isBefore(items[a - 1], items[b - 1]); });
}

// The item type is a template argument, so each list type needs a case of its own. Another type is
// refused before anything is changed. Null positions mean sorting the list itself.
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

// A DataList sorts itself and is given only direction and case, so comparesBytes has no effect on
// it.
int32_t SortInPlace(THRSTR* run, Value& list, const SortOrder& order) {
    if (!list.Is(DataType::DataList)) return SortListValue(list, order, nullptr);
    return list.Change<DataType::DataList>().Sort(run, order.isAscending, order.withCase);
}

// Gives the positions in sorted order and leaves the list as it is. As in SortInPlace, a DataList
// does its own work without comparesBytes.
Result GetOrder(THRSTR* run, Value& list, const SortOrder& order) {
    if (list.Is(DataType::DataList))
        return list.As<DataType::DataList>().SortIndirect(run, order.isAscending, order.withCase);
    std::vector<int32_t> positions;
    if (const int32_t status = SortListValue(list, order, &positions)) return Failure{status};
    // The result needs its own copy, since the vector is gone after the return.
    return Value::CopyOf<DataType::Ints>(
        {static_cast<uint32_t>(positions.size()), positions.data()});
}

}  // namespace

// Has three ways to end. Without NEWVAR the list is sorted through ChangeList, with NEWVAR a
// sorted value is assigned to it, and with INDIRECT as well the variable gets the positions.
int32_t ExecSortCommand(THRSTR* run, ZymCommand* command) {
    const ZymCommandOption *listOption = nullptr, *newVar = nullptr;
    SortOrder order;
    bool isIndirect = false;
    const auto takeWord = [&](ZymCommandOption& option) {
        uint32_t found = 0;
        // An unknown word is turned into Word, which has no case here and so ends in the report
        // below, as bare LIST and NEWVAR do. Without this its code could be mistaken for List,
        // which is 0.
        switch (const int32_t word = LookupCodeByName(Words, option.value.c_str(), &found);
                found ? word : Word) {
            case Ascending:
            case Descending:
                // Later words replace earlier ones: ASCENDING DESCENDING sorts in descending
                // order.
                order.isAscending = word == Ascending;
                return 0;
            case Case:
            case NoCase:
                order.withCase = word == Case;
                return 0;
            case Indirect:
                isIndirect = true;
                return 0;
            case CompareType:
                // Without a value, CMPTYPE goes back to CompareText, even after one that asked for
                // bytes.
                order.comparesBytes = 0;
                return 0;
        }
        return MissingParameter(run, command, option.value.c_str());
    };
    // Only LIST, NEWVAR and CMPTYPE take a value. The direction, case and INDIRECT words have to
    // stand bare and are refused as named options.
    const auto take = [&](int32_t code, ZymCommandOption& option) {
        switch (code) {
            case List:
                return TakeTarget(option, &listOption);
            case NewVar:
                return TakeTarget(option, &newVar);
            case CompareType:
                return TakeOption<GetArgAsInt>(run, option, &order.comparesBytes);
            case Word:
                return takeWord(option);
        }
        return InvalidOption(run, command, option);
    };
    if (!command->options.first) return Status::MissingObject;
    if (const int32_t status = WalkOptions(run, command, Words, take)) return status;
    if (!listOption) return Status::MissingObject;
    // Positions are a new list and are not written over the one they describe, so they need a
    // variable. This is checked before the list is evaluated.
    if (isIndirect && !newVar) {
        run->Fail(Status::MissingRequiredParameter,
                  "The NewVar option is required when Indirect is specified on the Sort command");
        return MissingParameter(run, command, "Needs NewVar Parm");
    }
    if (!newVar)
        return ChangeList(run, listOption, {},
                          [&](Value& list) { return SortInPlace(run, list, order); });

    Result list = EvalExprValue(run, listOption);
    if (!list) return list.Status();
    if (isIndirect) {
        Result positions = GetOrder(run, *list, order);
        // NEWVAR is assigned only if the order could be made; on a failure it keeps its value.
        return positions ? AssignToExprTarget(run, newVar, positions.Take()) : positions.Status();
    }
    // Sorts the evaluated value and then moves it to NEWVAR. The LIST option itself is not
    // assigned on this way.
    const int32_t status = SortInPlace(run, *list, order);
    return status ? status : AssignToExprTarget(run, newVar, list.Take());
}
