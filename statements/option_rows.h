// How a statement reads its options: each has a row in a table, which tells where it goes.
//
//     struct Layout {
//         HostMetric width = 0;
//         bool isWide = false;
//         const ZymCommandOption* newVar = nullptr;
//     };
//     constexpr OptionRow<Layout> Options[] = {
//         {"Width", FillField<GetArgAsMetric, &Layout::width>},
//         {"Wide", nullptr, SetField<&Layout::isWide, true>},
//         {"NewVar", FillTarget<&Layout::newVar>},
//     };
//
//     Layout layout;
//     int32_t status = FillFromOptions(run, command, Options, layout);
//     if (!status && layout.newVar) status = SetVarAsId(run, layout.newVar, made);
#pragma once

#include <algorithm>
#include <span>
#include <utility>
#include <vector>

#include "base/code_names.h"
#include "base/strings.h"
#include "engine/language/errors.h"
#include "engine/language/script.h"
#include "engine/run/arguments.h"
#include "host/symbols/symbols.h"
#include "hostkit/record_copies.h"

inline int32_t InvalidOption(THRSTR* run, const ZymCommand* command,
                             const ZymCommandOption& option) {
    return ReportCommandParmError(run, command, &option, nullptr);
}

inline int32_t MissingParameter(THRSTR* run, const ZymCommand* command, const char* parameter) {
    return ReportCommandParmError(run, command, nullptr, parameter);
}

// ---- Values ----

// What a getter answered goes into a plain value, or to an owner that frees what it had.
template <class Value>
void KeepTaken(Value& into, Value value) {
    into = value;
}
inline void KeepTaken(HeapText& into, char* text) {
    into.reset(text);
}
template <class Record>
void KeepTaken(OwnedRecord<Record>& into, const Record& record) {
    FreeRecord(into.record);
    into.record = record;
}

// The option's value as one of the getters of engine/run/arguments.h reads it. After an error the
// value is as it was.
template <auto Getter, class Value>
int32_t TakeOption(THRSTR* run, ZymCommandOption& option, Value* value) {
    option.used = 1;
    int32_t error = 0;
    auto taken = Getter(run, &option, &error);
    if (error) return error;
    KeepTaken(*value, taken);
    return 0;
}

// What is on or off: the word alone switches it on, a value may.
inline int32_t TakeSwitch(THRSTR* run, ZymCommandOption& option, int32_t* on) {
    *on = 1;
    return option.IsPositional() ? 0 : TakeOption<GetArgAsSwitch>(run, option, on);
}

// A value of any type.
inline int32_t TakeValue(THRSTR* run, ZymCommandOption& option, Value* value) {
    option.used = 1;
    return Keep(EvalExprValue(run, &option), *value);
}

// A text that the statement only reads: the value shares it, however long it is.
inline int32_t TakeText(THRSTR* run, ZymCommandOption& option, Value* text) {
    option.used = 1;
    return Keep(EvalExprAs(run, &option, DataType::String), *text);
}

// A file's name, with backslashes. The first one counts, the others aren't evaluated.
int32_t TakeFileName(THRSTR* run, ZymCommandOption& option, HeapText* name);

// An option that names a variable for a result; the first one counts. One without a name is none.
inline int32_t TakeTarget(ZymCommandOption& option, const ZymCommandOption** target) {
    option.used = 1;
    if (!*target && !option.value.empty()) *target = &option;
    return 0;
}

// ---- Rows ----

// What a statement takes of all the options whose rows don't say `All`. With `One` it refuses a
// second one, for what would be deleted then.
enum class Takes { All, First, Last, One };

template <class Record>
struct OptionRow {
    using Take = int32_t (*)(THRSTR* run, ZymCommandOption& option, Record& record);
    const char* name;         // PositionalOptionName: of every expression that is none of the words
    Take take;                // of Name(value); null when it must be a word
    Take takeWord = nullptr;  // of the name alone; null when it needs a value
    Takes takes = Takes::All;
};

template <auto Getter, auto Field, class Record>
int32_t FillField(THRSTR* run, ZymCommandOption& option, Record& record) {
    return TakeOption<Getter>(run, option, &(record.*Field));
}
template <auto Field, class Record>
int32_t FillValue(THRSTR* run, ZymCommandOption& option, Record& record) {
    return TakeValue(run, option, &(record.*Field));
}
template <auto Field, class Record>
int32_t FillText(THRSTR* run, ZymCommandOption& option, Record& record) {
    return TakeText(run, option, &(record.*Field));
}
template <auto Field, class Record>
int32_t FillFileName(THRSTR* run, ZymCommandOption& option, Record& record) {
    return TakeFileName(run, option, &(record.*Field));
}
template <auto Field, class Record>
int32_t FillTarget(THRSTR*, ZymCommandOption& option, Record& record) {
    return TakeTarget(option, &(record.*Field));
}

// What a word chooses.
template <auto Field, auto Choice, class Record>
int32_t SetField(THRSTR*, ZymCommandOption&, Record& record) {
    record.*Field = Choice;
    return 0;
}
template <auto Field, auto Flag, class Record>
int32_t AddFlag(THRSTR*, ZymCommandOption&, Record& record) {
    record.*Field |= Flag;
    return 0;
}

// Older scripts have options that change nothing, which is told.
void TellIgnored(THRSTR* run, ZymCommandOption& option);
template <class Record>
int32_t Ignore(THRSTR* run, ZymCommandOption& option, Record&) {
    TellIgnored(run, option);
    return 0;
}
// Some statements miss something where others call the option invalid: a word that they know, or
// the value behind it.
template <class Record>
int32_t Miss(THRSTR* run, ZymCommandOption& option, Record& record) {
    const std::string& name = option.IsPositional() ? option.value : option.name;
    return MissingParameter(run, record.command, name.c_str());
}

// Names that go the same way mean the same.
template <class Record>
void TellKnownOptions(const ZymCommandOption& option, std::span<const OptionRow<Record>> rows) {
    if (!unknownNameAsked) return;
    std::vector<CodeNameRow> known;
    for (const OptionRow<Record>& row : rows) {
        const auto same = std::ranges::find_if(rows, [&](const OptionRow<Record>& each) {
            return each.take == row.take && each.takeWord == row.takeWord;
        });
        known.push_back({static_cast<int32_t>(same - rows.begin()), row.name});
    }
    unknownNameAsked((option.IsPositional() ? option.value : option.name).c_str(), known);
}

// The index of the option's row.
inline constexpr int32_t NotAsked = -1, NoRow = -2;
template <class Record>
int32_t FindOptionRow(std::span<const OptionRow<Record>> rows, const ZymCommandOption& option) {
    const auto find = [&](const std::string& name, bool isWord) {
        const auto row = std::ranges::find_if(rows, [&](const OptionRow<Record>& each) {
            return (isWord ? each.takeWord : each.take) && StrEqualNoCase(each.name, name.c_str());
        });
        return row == rows.end() ? NoRow : static_cast<int32_t>(row - rows.begin());
    };
    int32_t row = option.IsPositional() ? find(option.value, true) : NoRow;
    if (row < 0) row = find(option.name, false);
    if (row < 0) TellKnownOptions(option, rows);
    return row;
}

// What was found once stays with the option, so a statement has one table for its options. Null
// without a row.
template <class Record, size_t count>
const OptionRow<Record>* RowOf(const OptionRow<Record> (&rows)[count], ZymCommandOption& option) {
    if (option.cachedCode == NotAsked) option.cachedCode = FindOptionRow<Record>(rows, option);
    return option.cachedCode == NoRow ? nullptr : &rows[option.cachedCode];
}
// `takeOther` gets an option without a row.
template <class Record, size_t count, class Other>
int32_t FillFromOption(THRSTR* run, const OptionRow<Record> (&rows)[count], Record& record,
                       ZymCommandOption& option, Other takeOther) {
    const OptionRow<Record>* row = RowOf(rows, option);
    if (!row) return takeOther(option);
    const bool isWord = row->takeWord && option.IsPositional();
    return (isWord ? row->takeWord : row->take)(run, option, record);
}

inline auto RefuseOthers(THRSTR* run, ZymCommand* command) {
    return [=](ZymCommandOption& option) { return InvalidOption(run, command, option); };
}
// Properties of the type of object that the statement makes are left to ApplyPropertyOptions.
inline auto LeaveProperties(THRSTR* run, ZymCommand* command, int32_t objectType) {
    return [=](ZymCommandOption& option) {
        const bool isProperty = FindObjectProperty(objectType, option.name.c_str());
        return isProperty ? 0 : InvalidOption(run, command, option);
    };
}

// For statements without options.
inline int32_t IgnoreOptions(THRSTR* run, const ZymCommand* command) {
    for (const ZymCommandOption& option : command->options)
        if (const int32_t status = IgnoreOption(run, command, option)) return status;
    return 0;
}

// Those behind `word`, which says what the statement is about; all without one. The first that
// fails ends it.
template <class Record, size_t count, class Other>
int32_t FillFromOptions(THRSTR* run, ZymCommand* command, const OptionRow<Record> (&rows)[count],
                        Record& record, const ZymCommandOption* word, Other takeOther) {
    command->ClearOptionUsedFlags();
    for (ZymCommandOption* option = word ? word->next : command->options.first; option;
         option = option->next)
        if (const int32_t status = FillFromOption(run, rows, record, *option, takeOther))
            return status;
    return 0;
}
// Before any value is read: that may call functions. What the statement has no use for joins the
// others in `ignored`.
using IgnoredOptions = std::vector<const ZymCommandOption*>;
template <class Record, size_t count>
int32_t CheckOptions(THRSTR* run, ZymCommand* command, const OptionRow<Record> (&rows)[count],
                     const ZymCommandOption* word, IgnoredOptions& ignored) {
    const ZymCommandOption* last = nullptr;
    for (ZymCommandOption* option = word ? word->next : command->options.first; option;
         option = option->next) {
        const OptionRow<Record>* row = RowOf(rows, *option);
        if (!row) return InvalidOption(run, command, *option);
        if (row->takes == Takes::All) continue;
        const ZymCommandOption* const former = std::exchange(last, option);
        if (!former) continue;
        if (row->takes == Takes::One || IsNextStatement(*run, *option))
            return InvalidOption(run, command, *option);
        ignored.push_back(row->takes == Takes::First ? option : former);
    }
    return 0;
}
template <class Record, size_t count>
int32_t FillFromOptions(THRSTR* run, ZymCommand* command, const OptionRow<Record> (&rows)[count],
                        Record& record, const ZymCommandOption* word) {
    IgnoredOptions ignored;
    int32_t status = CheckOptions(run, command, rows, word, ignored);
    if (!status)
        status = FillFromOptions(run, command, rows, record, word, RefuseOthers(run, command));
    if (status) return status;
    for (const ZymCommandOption* option : ignored) ReportIgnoredOption(run, command, *option);
    return 0;
}
template <class Record, size_t count>
int32_t FillFromOptions(THRSTR* run, ZymCommand* command, const OptionRow<Record> (&rows)[count],
                        Record& record) {
    return FillFromOptions(run, command, rows, record, command->options.first);
}

// The variable for a result, also when another option has failed before this one was read.
template <auto Field, class Record, size_t count>
const ZymCommandOption* FindTarget(ZymCommand* command, const OptionRow<Record> (&rows)[count]) {
    const ZymCommandOption* target = nullptr;
    for (ZymCommandOption& option : command->options) {
        const OptionRow<Record>* row = RowOf(rows, option);
        if (row && row->take == FillTarget<Field, Record>) TakeTarget(option, &target);
    }
    return target;
}
