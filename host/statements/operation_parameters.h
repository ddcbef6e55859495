// The parameters of the host's operations on files: open, save, import, export, update a book, make
// a structured document. The host hands out a list with every parameter of an operation; the
// options of the statement change entries of it, and the operation answers with a second list.
#pragma once

#include "base/code_names.h"
#include "base/strings.h"
#include "engine/run/arguments.h"
#include "host/statements/option_walk.h"
#include "host/symbols/symbols.h"
#include "hostkit/calls.h"

// ---- Entries of a list: -4 when it has none with that code, which callers may ignore ----

int32_t SetParamInt(HostPropValList& list, int32_t code, int32_t value);
int32_t SetParamString(HostPropValList& list, int32_t code, char* value);  // takes the text over
int32_t SetParamRange(HostPropValList& list, int32_t code, const HostTextRange& value);
const HostTypedValue* GetReturnParam(const HostPropValList* returned, int32_t code);

// ---- Options that are parameters ----

// A bare word that names a parameter stands for `Parameter(True)`.
int32_t SetParamFromScript(THRSTR* run, HostPropValList& list, const HostPropertyRow& parameter,
                           Expression value, bool isOpen = false);

// What an operation knows its options by.
struct OperationWords {
    CodeNameTable words;  // the statement's own, for names and for bare words
    int32_t parameters;   // ScriptParamKind: whose names are options as well
    int32_t objectType;   // whose properties are left to ApplyPropertyOptions
    bool takesBareParameters = true;
};

// Takes the statement's own options and words, sets parameters, and leaves properties alone.
// `take` gets the code of an option's name or of a bare word; option.IsPositional() tells which.
template <class Take>
int32_t WalkOperationOptions(THRSTR* run, ZymCommand* command, const OperationWords& known,
                             HostPropValList& list, Take take,
                             const ZymCommandOption* skipped = nullptr) {
    command->ClearOptionUsedFlags();
    for (ZymCommandOption& option : command->options) {
        if (&option == skipped) continue;
        const bool bare = option.IsPositional();
        const char* name = bare ? option.value.c_str() : option.name.c_str();
        uint32_t found = 0;
        const int32_t code = LookupCodeByName(known.words, name, &found);
        int32_t status = 0;
        if (found) {
            status = take(code, option);
        } else if (const auto* parameter = bare && !known.takesBareParameters
                                               ? nullptr
                                               : FindScriptParamByName(name, known.parameters)) {
            option.used = 1;
            const Expression value = bare ? Expression("True") : Expression(&option);
            status = SetParamFromScript(run, list, *parameter, value,
                                        known.parameters == ScriptParamKind::Open);
        } else if (bare || !FindObjectProperty(known.objectType, name)) {
            status = InvalidOption(run, command, option);
        }
        if (status) return status;
    }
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
int32_t AssignReturned(THRSTR* run, const ReturnTargets& targets, const HostPropValList* returned,
                       HostStringList (*statusNames)(const HostIntList* statuses));
