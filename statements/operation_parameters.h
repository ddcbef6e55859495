// The parameters of the host's operations on files: open, save, import, export, update a book, make
// a structured document. The host hands out a list with every parameter of an operation; the
// options of the statement change entries of it, and the operation answers with a second list.
#pragma once

#include "base/code_names.h"
#include "engine/run/arguments.h"
#include "host/symbols/symbols.h"
#include "hostkit/calls.h"
#include "statements/option_rows.h"

// ---- Entries of a list: -4 when it has none with that code, which callers may ignore ----

int32_t SetParamInt(HostPropValList& list, int32_t code, int32_t value);
int32_t SetParamString(HostPropValList& list, int32_t code, char* value);  // takes the text over
int32_t SetParamRange(HostPropValList& list, int32_t code, const HostTextRange& value);
const HostTypedValue* GetReturnParam(const HostPropValList* returned, int32_t code);

// ---- Options that are parameters ----

// What an operation takes beside the statement's own options.
struct OperationParameters {
    int32_t kind;        // ScriptParamKind: whose names are options
    int32_t objectType;  // whose properties are left to ApplyPropertyOptions
    bool asWords = true;
};
// A bare word that names a parameter stands for `Parameter(True)`.
int32_t TakeParameter(THRSTR* run, ZymCommand* command, const OperationParameters& known,
                      ZymCommandOption& option, HostPropValList& list);

// `Record` has the operation's `list`, and the statement's own options have rows.
template <class Record, size_t count>
int32_t FillFromOperationOptions(THRSTR* run, ZymCommand* command,
                                 const OptionRow<Record> (&rows)[count], Record& record,
                                 const ZymCommandOption* word, const OperationParameters& known) {
    return FillFromOptions(run, command, rows, record, word, [&](ZymCommandOption& option) {
        return TakeParameter(run, command, known, option, record.list.record);
    });
}

// A word that sets a parameter.
template <int32_t Parameter, int32_t Value, class Record>
int32_t SetParameter(THRSTR*, ZymCommandOption&, Record& record) {
    SetParamInt(record.list.record, Parameter, Value);
    return 0;
}

// The options that are left over become properties of an object that the statement made. The first
// failure ends it.
int32_t ApplyPropertyOptions(THRSTR* run, ZymCommand* command, HostId document, HostId object);

// ---- File formats and results ----

// Most operations on files leave their failure in ErrorCode, and the script goes on.
int32_t KeepAsErrorCode(THRSTR* run, int32_t status);

// The host's filter for a format of four characters, or null; the caller frees it.
char* FindImportFilterHint(const char* formatId);
char* FindExportFilterHint(const char* formatId);

// Which variables get what the operation tells about itself: ReturnStatus(vStatus) and so on.
struct ReturnTargets {
    const ZymCommandOption* fileName = nullptr;
    const ZymCommandOption* nativeError = nullptr;
    const ZymCommandOption* status = nullptr;
};
template <auto Field, class Record>
int32_t FillReturned(THRSTR*, ZymCommandOption& option, Record& record) {
    return TakeTarget(option, &(record.returns.*Field));
}
int32_t AssignReturned(THRSTR* run, const ReturnTargets& targets, const HostPropValList* returned,
                       HostStringList (*statusNames)(const HostIntList* statuses));
