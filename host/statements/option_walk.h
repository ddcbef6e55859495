// How a statement reads its options. It knows them by a table of words and takes them one after the
// other, until one fails:
//
//     int32_t status = WalkOptions(run, command, words, [&](int32_t code, ZymCommandOption& option)
//     {
//         switch (code) {
//             case Width: return TakeOption<GetArgAsMetric>(run, option, &width);
//             case NewVar: return TakeTarget(option, &newVar);
//             default: return InvalidOption(run, command, option);
//         }
//     });
//     if (!status && newVar) status = SetVarAsId(run, newVar, made);
#pragma once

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

// The code of an option's name; what was found once stays with the option. Bare expressions have
// the name PositionalOptionName. A statement has one table for its options.
inline int32_t OptionCode(CodeNameTable words, ZymCommandOption& option, uint32_t* found) {
    *found = option.cachedCode >= 0;
    if (!*found) {
        const int32_t code = LookupCodeByName(words, option.name.c_str(), found);
        if (*found) option.cachedCode = code;
    }
    return *found ? option.cachedCode : 0;
}

// `skipped` was read before: the word that says what a statement is about. The walk ends with the
// first status that isn't 0.
template <class Take>
int32_t WalkOptions(THRSTR* run, ZymCommand* command, CodeNameTable words, Take take,
                    const ZymCommandOption* skipped = nullptr) {
    command->ClearOptionUsedFlags();
    for (ZymCommandOption& option : command->options) {
        if (&option == skipped) continue;
        uint32_t found = 0;
        const int32_t code = OptionCode(words, option, &found);
        const int32_t status = found ? take(code, option) : InvalidOption(run, command, option);
        if (status) return status;
    }
    return 0;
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

// ---- Options that fill a record ----

// The other way to read options: each goes into a field of a record, and its row says how.
//
//     constexpr OptionRow<Layout> Options[] = {
//         {"Width", FillField<GetArgAsMetric, &Layout::width>},
//         {"NewVar", FillTarget<&Layout::newVar>},
//     };
//     Layout layout;
//     int32_t status = FillFromOptions(run, command, Options, layout);
template <class Record>
struct OptionRow {
    const char* name;
    int32_t (*take)(THRSTR* run, ZymCommandOption& option, Record& record);
};

template <auto Getter, auto Field, class Record>
int32_t FillField(THRSTR* run, ZymCommandOption& option, Record& record) {
    return TakeOption<Getter>(run, option, &(record.*Field));
}
template <auto Field, class Record>
int32_t FillText(THRSTR* run, ZymCommandOption& option, Record& record) {
    return TakeText(run, option, &(record.*Field));
}
template <auto Field, class Record>
int32_t FillTarget(THRSTR*, ZymCommandOption& option, Record& record) {
    return TakeTarget(option, &(record.*Field));
}

// `skipped` was read before. Properties of the type of object that the statement makes are left to
// ApplyPropertyOptions.
template <class Record, size_t count>
int32_t FillFromOptions(THRSTR* run, ZymCommand* command, const OptionRow<Record> (&rows)[count],
                        Record& record, const ZymCommandOption* skipped, int32_t objectType = 0) {
    command->ClearOptionUsedFlags();
    for (ZymCommandOption& option : command->options) {
        if (&option == skipped) continue;
        for (size_t i = 0; option.cachedCode < 0 && i < count; ++i)
            if (StrEqualNoCase(rows[i].name, option.name.c_str()))
                option.cachedCode = static_cast<int32_t>(i);
        if (option.cachedCode < 0) TellKnownNames(option.name.c_str(), rows);
        int32_t status = 0;
        if (option.cachedCode >= 0)
            status = rows[option.cachedCode].take(run, option, record);
        else if (!FindObjectProperty(objectType, option.name.c_str()))
            status = InvalidOption(run, command, option);
        if (status) return status;
    }
    return 0;
}
// The first option is the word that says what the statement is about.
template <class Record, size_t count>
int32_t FillFromOptions(THRSTR* run, ZymCommand* command, const OptionRow<Record> (&rows)[count],
                        Record& record) {
    return FillFromOptions(run, command, rows, record, command->options.first);
}
