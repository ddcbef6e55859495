// Save, Close and Quit. Scripts look at ErrorCode behind the first two.
#include "base/status.h"
#include "engine/run/run_state.h"
#include "host/operations/host_calls.h"
#include "host/statements/open_close.h"
#include "host/statements/operation_parameters.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"
#include "values/documents.h"

namespace {

// ---- Close ----

struct Closing {
    ZymCommand* command;
    FileOrObject closed;
    HostId document = 0;
    int32_t ignoresChanges = 0;
};

int32_t TakeClosed(THRSTR* run, ZymCommandOption& option, Closing& closing) {
    if (TakeOption<GetArgAsFileOrObject>(run, option, &closing.closed) == 0) {
        closing.document = DocOrBookOf(closing.closed.object);
        if (closing.document || closing.closed.channel != NoChannel) return 0;
    }
    return ReportRunError(run, closing.command, "File Type", Status::InvalidDataType);
}

constexpr OptionRow<Closing> CloseOptions[] = {
    {"DOCOBJECT", TakeClosed},
    {"BOOKOBJECT", TakeClosed},
    {"OBJECT", TakeClosed},
    {"IGNOREMODS", FillField<GetArgAsInt, &Closing::ignoresChanges>,
     SetField<&Closing::ignoresChanges, 1>},
};

int32_t CloseDocOrFile(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    Closing asked{command};
    if (const int32_t status = FillFromOptions(run, command, CloseOptions, asked, word))
        return status;
    if (asked.closed.channel != NoChannel) return run->CloseChannel(asked.closed.channel);
    if (!asked.document) asked.document = ActiveDocumentOrBook();
    if (!asked.document) return ReportCommandParmError(run, command, nullptr, "Document");
    return HostErrorOf(HostClose, asked.document, asked.ignoresChanges != 0);
}

// ---- Save ----

enum SaveOption : int32_t {
    File = 1,
    SavedObject,
    FilterFormatId = 5,
    ReturnStatus = 30,
    ReturnFileName,
    ReturnNativeError,
};
constexpr CodeNameRow SaveWords[] = {
    {File, "NewFile"},
    {File, "File"},
    {SavedObject, "DocObject"},
    {SavedObject, "BookObject"},
    {SavedObject, "Object"},
    {FilterFormatId, "FilterFormatId"},
    {ReturnStatus, "ReturnStatus"},
    {ReturnFileName, "ReturnFileName"},
    {ReturnNativeError, "ReturnNativeError"},
    {0, nullptr},
};

int32_t TakeFilter(THRSTR* run, ZymCommandOption& option, HostPropValList& list) {
    HeapText format;
    if (const int32_t status = TakeOption<GetArgAsString>(run, option, &format)) return status;
    if (char* hint = FindExportFilterHint(format.get()))
        SetParamString(list, SaveParameter::SaveFileTypeHint, hint);
    SetParamInt(list, SaveParameter::FileType, HostConstant::SaveFmtFilter);
    return 0;
}

int32_t SaveDocOrBook(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    HostSetError(0);
    OwnedRecord<HostPropValList> list(ConvGetSaveDefaultParams());
    if (HostError()) return Status::MemoryFailure;
    SetParamInt(list.record, SaveParameter::AlertUserAboutFailure, 1);
    for (int32_t asked : {SaveParameter::FileIsInUse, SaveParameter::LockCantBeReset,
                          SaveParameter::ModDateChanged, SaveParameter::SaveFileNotWritable})
        SetParamInt(list.record, asked, HostConstant::DoShowDialog);

    HeapText fileName;
    IdValue document{};
    ReturnTargets returns;
    const OperationWords known = {SaveWords, ScriptParamKind::Save, ObjectType::Doc};
    const auto take = [&](int32_t code, ZymCommandOption& option) -> int32_t {
        if (option.IsPositional()) return InvalidOption(run, command, option);
        switch (code) {
            case File:
                return TakeFileName(run, option, &fileName);
            case SavedObject:
                return TakeOption<GetArgAsDocOrBookId>(run, option, &document);
            case FilterFormatId:
                return TakeFilter(run, option, list.record);
            case ReturnStatus:
                return TakeTarget(option, &returns.status);
            case ReturnFileName:
                return TakeTarget(option, &returns.fileName);
            default:
                return TakeTarget(option, &returns.nativeError);
        }
    };
    int32_t status = WalkOperationOptions(run, command, known, list.record, take, word);
    if (status) return status;
    if (!document.object) document.object = ActiveDocumentOrBook();
    if (!document.object) return 0;

    if (!fileName)
        fileName.reset(ConvGetString(document.object, document.object, PropertyCode::Name));
    if (!fileName || !*fileName) {
        SetParamInt(list.record, SaveParameter::SaveMode, HostConstant::ModeSaveAs);
        SetParamInt(list.record, SaveParameter::SaveAsModeName, HostConstant::SaveAsNameAskUser);
    }
    OwnedRecord<HostPropValList> returned;
    HostSetError(0);
    const HostId saved = ConvSave(document.object, fileName.get(), list.record, &returned.record);
    status = HostError();
    if (!saved && !status) status = HostErrors::MissingFile;
    const int32_t assigned = AssignReturned(run, returns, &returned.record, SaveStatusNames);
    if (!status) status = assigned;
    return status ? status : ApplyPropertyOptions(run, command, document.object, document.object);
}

const ZymCommandOption* FirstIf(const ZymCommand* command, bool isForm) {
    return isForm ? command->options.first : nullptr;
}

}  // namespace

int32_t ExecCloseCommand(THRSTR* run, ZymCommand* command) {
    const FileObject object = FileObjectOf(command);
    const bool isForm = object == FileObject::Document || object == FileObject::TextFile;
    return KeepAsErrorCode(run, CloseDocOrFile(run, command, FirstIf(command, isForm)));
}

int32_t ExecSaveCommand(THRSTR* run, ZymCommand* command) {
    const bool isForm = FileObjectOf(command) == FileObject::Document;
    return KeepAsErrorCode(run, SaveDocOrBook(run, command, FirstIf(command, isForm)));
}

// Nobody is asked about unsaved changes.
int32_t ExecQuitCommand(THRSTR*, ZymCommand*) {
    HostClose(0, true);
    return 0;
}
