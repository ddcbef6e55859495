#include "statements/operation_parameters.h"

#include <algorithm>
#include <span>

#include "base/status.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/record_copies.h"

namespace {

// What every operation answers.
constexpr int32_t ReturnedFileName = 1;
constexpr int32_t ReturnedNativeError = 2;
constexpr int32_t ReturnedStatus = 3;

constexpr int32_t NoSuchParameter = -4;

template <class List>
auto* FindEntry(List& list, int32_t code) {
    const std::span entries(list.items, list.items ? list.count : 0);
    const auto entry = std::find_if(entries.begin(), entries.end(), [&](const HostPropVal& each) {
        return static_cast<int32_t>(each.identifier.number) == code;
    });
    return entry == entries.end() ? nullptr : &entry->value;
}

int32_t SetEntry(HostPropValList& list, int32_t code, const HostTypedValue& value) {
    HostTypedValue* entry = FindEntry(list, code);
    if (!entry) return NoSuchParameter;
    FreeRecord(*entry);
    *entry = value;
    return 0;
}

// Filters are texts such as "0001MACPTEXTIMP ...": their characters 9 to 12 tell the format.
char* FindFilterHint(const char* formatId, HostProperty filters) {
    constexpr size_t idStart = 8;
    std::string id(formatId ? formatId : "");
    id.resize(4, ' ');
    const OwnedRecord<HostStringList> list(ConvGetStrings(0, 0, filters));
    for (uint32_t i = 0; i < list.record.count; ++i) {
        const char* filter = list.record.items[i];
        if (filter && strlen(filter) >= idStart + id.size() &&
            EqualNoCase(std::string_view(filter + idStart, id.size()), id))
            return StrDup(filter);
    }
    return nullptr;
}

}  // namespace

int32_t SetParamInt(HostPropValList& list, int32_t code, int32_t value) {
    return SetEntry(list, code, {.type = DataType::Integer, .integer = value});
}

int32_t SetParamString(HostPropValList& list, int32_t code, char* value) {
    const int32_t status = SetEntry(list, code, {.type = DataType::String, .text = value});
    if (status) HostFree(value);
    return status;
}

int32_t SetParamRange(HostPropValList& list, int32_t code, const HostTextRange& value) {
    return SetEntry(list, code, {.type = DataType::TextRange, .range = value});
}

const HostTypedValue* GetReturnParam(const HostPropValList* returned, int32_t code) {
    return returned ? FindEntry(*returned, code) : nullptr;
}

// Questions that the host may ask. `No` is an answer to them; every other parameter it switches
// off.
static bool IsQuestion(const HostPropertyRow& parameter) {
    static constexpr const char* names[] = {
        "AllowInconsistentNumProps",
        "AllowNonFMFiles",
        "AllowViewOnlyFiles",
        "BeefyDoc",
        "BookIsInUse",
        "ExportObjectNeedsDpi",
        "FileIsGraphic",
        "FileIsInUse",
        "FileIsMakerDoc",
        "FileIsOldVersion",
        "FileIsSgmlDoc",
        "FileIsStructured",
        "FileIsText",
        "FileIsXmlDoc",
        "FontChangedMetric",
        "FontNotFoundInCatalog",
        "FontNotFoundInDoc",
        "HasUnsupportedHotspotShapes",
        "LanguageNotAvailable",
        "LockCantBeReset",
        "ModDateChanged",
        "OpenFileNotWritable",
        "RefFileNotFound",
        "SaveFileNotWritable",
        "UpdateTextReferences",
        "UpdateXRefs",
        "UseAutoSaveFile",
        "UseRecoverFile",
    };
    return std::ranges::find(names, std::string_view(parameter.name)) != std::end(names);
}

static int32_t SetParameterFromScript(THRSTR* run, HostPropValList& list,
                                      const HostPropertyRow& parameter, Expression value,
                                      bool isOpen) {
    // The document that takes the place of a new window is given as an object.
    const bool isDocument = isOpen && parameter.code == OpenParameter::OpenId;
    int32_t error = 0;
    switch (isDocument ? DataType::Id : parameter.type) {
        case DataType::Integer: {
            const int32_t number = IsQuestion(parameter) ? GetArgAsInt(run, value, &error)
                                                         : GetArgAsSwitch(run, value, &error);
            if (!error) SetParamInt(list, parameter.code, number);
            return error;
        }
        case DataType::String: {
            char* text = GetArgAsString(run, value, &error);
            if (!error) SetParamString(list, parameter.code, text);
            return error;
        }
        case DataType::Id: {
            const IdValue id = GetArgAsDocOrBookId(run, value, &error);
            if (error) return error;
            SetParamInt(list, parameter.code, static_cast<int32_t>(id.object));
            if (isDocument) SetParamInt(list, OpenParameter::OpenInNewWindow, 0);
            return 0;
        }
        case DataType::TextRange: {
            const TextRangeValue text = GetArgAsTextRange(run, value, &error);
            if (!error) SetParamRange(list, parameter.code, text.range);
            return error;
        }
        default:
            return Status::InvalidDataType;
    }
}

int32_t TakeParameter(THRSTR* run, ZymCommand* command, const OperationParameters& known,
                      ZymCommandOption& option, HostPropValList& list) {
    const bool isWord = option.IsPositional();
    const char* name = isWord ? option.value.c_str() : option.name.c_str();
    const HostPropertyRow* parameter =
        isWord && !known.asWords ? nullptr : FindScriptParamByName(name, known.kind);
    if (!parameter) {
        const bool isProperty = !isWord && FindObjectProperty(known.objectType, name);
        return isProperty ? 0 : InvalidOption(run, command, option);
    }
    option.used = 1;
    return SetParameterFromScript(run, list, *parameter,
                                  isWord ? Expression("True") : Expression(&option),
                                  known.kind == ScriptParamKind::Open);
}

int32_t ApplyPropertyOptions(THRSTR* run, ZymCommand* command, HostId document, HostId object) {
    const HostObjectType type = HostTypeOf(object);
    for (const ZymCommandOption& option : command->options) {
        const HostPropertyRow* property =
            option.used ? nullptr : FindObjectProperty(type, option.name.c_str());
        if (!property) continue;
        if (int32_t status = SetHostPropertyFromExpr(run, {document, object}, *property, &option))
            return status;
    }
    return 0;
}

int32_t KeepAsErrorCode(THRSTR* run, int32_t status) {
    if (status) run->SetErrorCode(status);
    return 0;
}

char* FindImportFilterHint(const char* formatId) {
    return FindFilterHint(formatId, PropertyCode::ImportFilters);
}
char* FindExportFilterHint(const char* formatId) {
    return FindFilterHint(formatId, PropertyCode::ExportFilters);
}

int32_t AssignReturned(THRSTR* run, const ReturnTargets& targets, const HostPropValList* returned,
                       HostStringList (*statusNames)(const HostIntList* statuses)) {
    int32_t status = 0;
    if (targets.fileName) {
        const HostTypedValue* name = GetReturnParam(returned, ReturnedFileName);
        KeepFirstFailure(
            status, SetVarAsString(run, targets.fileName, name && name->text ? name->text : ""));
    }
    if (targets.nativeError) {
        const HostTypedValue* error = GetReturnParam(returned, ReturnedNativeError);
        KeepFirstFailure(status, SetVarAsInt(run, targets.nativeError, error ? error->integer : 0));
    }
    if (targets.status) {
        const HostTypedValue* codes = GetReturnParam(returned, ReturnedStatus);
        const OwnedRecord<HostStringList> names(statusNames(codes ? &codes->ints : nullptr));
        KeepFirstFailure(status, SetVarAsStrings(run, targets.status, &names.record));
    }
    return status;
}
