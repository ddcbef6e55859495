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

struct Saving {
    OwnedRecord<HostPropValList> list;
    HeapText fileName;
    IdValue document{};
    ReturnTargets returns;
};

int32_t TakeFilter(THRSTR* run, ZymCommandOption& option, Saving& saving) {
    HeapText format;
    if (const int32_t status = TakeOption<GetArgAsString>(run, option, &format)) return status;
    if (char* hint = FindExportFilterHint(format.get()))
        SetParamString(saving.list.record, SaveParameter::SaveFileTypeHint, hint);
    SetParamInt(saving.list.record, SaveParameter::FileType, HostConstant::SaveFmtFilter);
    return 0;
}

constexpr OptionRow<Saving> SaveOptions[] = {
    {"NewFile", FillFileName<&Saving::fileName>},
    {"File", FillFileName<&Saving::fileName>},
    {"DocObject", FillField<GetArgAsDocOrBookId, &Saving::document>},
    {"BookObject", FillField<GetArgAsDocOrBookId, &Saving::document>},
    {"Object", FillField<GetArgAsDocOrBookId, &Saving::document>},
    {"FilterFormatId", TakeFilter},
    {"ReturnStatus", FillReturned<&ReturnTargets::status>},
    {"ReturnFileName", FillReturned<&ReturnTargets::fileName>},
    {"ReturnNativeError", FillReturned<&ReturnTargets::nativeError>},
};

int32_t SaveDocOrBook(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    HostSetError(0);
    Saving saving{.list = OwnedRecord(ConvGetSaveDefaults())};
    if (HostError()) return Status::MemoryFailure;
    auto& [list, fileName, document, returns] = saving;
    SetParamInt(list.record, SaveParameter::AlertUserAboutFailure, 1);
    for (int32_t asked : {SaveParameter::FileIsInUse, SaveParameter::LockCantBeReset,
                          SaveParameter::ModDateChanged, SaveParameter::SaveFileNotWritable})
        SetParamInt(list.record, asked, HostConstant::DoShowDialog);
    int32_t status = FillFromOperationOptions(run, command, SaveOptions, saving, word,
                                              {ScriptParamKind::Save, ObjectType::Doc});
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
