// Save, Close and Quit. Scripts look at ErrorCode behind the first two.
#include "base/status.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"
#include "statements/forms.h"
#include "statements/open_close.h"
#include "statements/operation_parameters.h"
#include "values/documents.h"

namespace {

// What is closed or saved when no option names it: after Document only a document, after Book only
// a book, and without either what is active.
HostId FindActive(const ZymCommandOption* word) {
    return word ? HostGetId(0, 0, ActiveAfter(word)) : ActiveDocumentOrBook();
}

// ---- Close ----

struct Closing {
    ZymCommand* command;
    FileOrObject closed;
    HostId document = 0;
    int32_t ignoresChanges = 0;
};

int32_t TakeClosed(THRSTR* run, ZymCommandOption& option, Closing& closing) {
    int32_t status = TakeOption<GetArgAsFileOrObject>(run, option, &closing.closed);
    if (!status && closing.closed.channel == NoChannel)
        closing.document = DocOrBookOf(closing.closed.object, &status);
    return status ? ReportRunError(run, closing.command, "File Type", status) : 0;
}

constexpr OptionRow<Closing> CloseOptions[] = {
    {"DocObject", TakeClosed},
    {"BookObject", TakeClosed},
    {"Object", TakeClosed},
    {"IgnoreMods", FillField<GetArgAsSwitch, &Closing::ignoresChanges>,
     SetField<&Closing::ignoresChanges, 1>},
};

int32_t CloseDocOrFile(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    Closing asked{command};
    if (const int32_t status = FillFromOptions(run, command, CloseOptions, asked, word))
        return status;
    if (asked.closed.channel != NoChannel) return run->CloseChannel(asked.closed.channel);
    const bool isFile = FileObjectOf(command) == FileObject::TextFile;
    if (!asked.document && !isFile) asked.document = FindActive(word);
    if (!asked.document)
        return MissingParameter(run, command, word ? word->value.c_str() : "Document");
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

// Formats whose file isn't the document any more, which would be lost.
bool IsForeign(int32_t format) {
    using namespace HostConstant;
    return format == SaveFmtText || format == SaveFmtFilter || format == SaveFmtPdf ||
           format == SaveFmtSgml || format == SaveFmtXml || format == SaveFmtCompositeDoc;
}
// Such a file can't take the place of the document's own, unless that has the format already.
bool WouldReplaceDocument(HostId document, const HostPropValList& list) {
    const auto given = [&](int32_t parameter) {
        const HostTypedValue* value = GetReturnParam(&list, parameter);
        return value ? value->integer : 0;
    };
    const bool asksUser = given(SaveParameter::SaveMode) == HostConstant::ModeSaveAs &&
                          given(SaveParameter::SaveAsModeName) == HostConstant::SaveAsNameAskUser;
    const int32_t format = given(SaveParameter::FileType);
    return !asksUser && IsForeign(format) &&
           HostGetInt(document, document, PropertyCode::DocSaveType) != format;
}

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
    if (!document.object) document.object = FindActive(word);
    if (!document.object) {
        if (word || fileName)
            return MissingParameter(run, command, word ? word->value.c_str() : "Document");
        run->Warn("There is no document to save");
        return 0;
    }

    const bool hasOwnName = !fileName;
    if (hasOwnName)
        fileName.reset(ConvGetString(document.object, document.object, PropertyCode::Name));
    if (!fileName || !*fileName) {
        SetParamInt(list.record, SaveParameter::SaveMode, HostConstant::ModeSaveAs);
        SetParamInt(list.record, SaveParameter::SaveAsModeName, HostConstant::SaveAsNameAskUser);
    } else if (hasOwnName && WouldReplaceDocument(document.object, list.record)) {
        return MissingParameter(run, command, "File");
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
