// Import and Export: files become a part of a document, formats go from one document to another,
// and objects become files. Scripts look at ErrorCode behind them.
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"
#include "statements/forms.h"
#include "statements/open_close.h"
#include "statements/operation_parameters.h"

namespace {

// ---- Import File ----

struct FileImport {
    OwnedRecord<HostPropValList> list;
    HeapText fileName;
    IdValue document{};
    ZymCommandOption* place = nullptr;  // read last
    const ZymCommandOption* newVar = nullptr;
    ReturnTargets returns;
};

int32_t TakeHint(THRSTR* run, ZymCommandOption& option, FileImport& asked) {
    HeapText hint;
    if (int32_t status = TakeOption<GetArgAsString>(run, option, &hint)) return status;
    if (hint) SetParamString(asked.list.record, ImportParameter::FileTypeHint, hint.release());
    return 0;
}
int32_t TakeFilter(THRSTR* run, ZymCommandOption& option, FileImport& asked) {
    HeapText format;
    if (int32_t status = TakeOption<GetArgAsString>(run, option, &format)) return status;
    if (char* hint = FindImportFilterHint(format.get()))
        SetParamString(asked.list.record, ImportParameter::FileTypeHint, hint);
    return 0;
}
int32_t TakePlace(THRSTR*, ZymCommandOption& option, FileImport& asked) {
    option.used = 1;
    asked.place = &option;
    return 0;
}

constexpr OptionRow<FileImport> ImportOptions[] = {
    {"File", FillFileName<&FileImport::fileName>},
    {"NewVar", FillTarget<&FileImport::newVar>},
    {"ByCopy", Ignore, SetParameter<ImportParameter::HowToImport, HostConstant::DoByCopy>},
    {"ByRef", Ignore, SetParameter<ImportParameter::HowToImport, HostConstant::DoByRef>},
    {"FilterFormatId", TakeFilter},
    {"TextLoc", TakePlace},
    {"DocObject", FillField<GetArgAsDocOrBookId, &FileImport::document>},
    {"ImportHint", TakeHint},
    {"ReturnStatus", FillReturned<&ReturnTargets::status>},
    {"ReturnFileName", FillReturned<&ReturnTargets::fileName>},
    {"ReturnNativeError", FillReturned<&ReturnTargets::nativeError>},
};

int32_t FindPlace(THRSTR* run, const FileImport& asked, TextLocValue& place) {
    place = {};
    int32_t status = asked.place ? TakePlace(run, *asked.place, &place, NoneGiven::AsCursor) : 0;
    HostId document = asked.document.object;
    if (!status) status = JoinDocument(&document, place.document);
    if (!status) status = NeedDocument(&document);
    if (status) return status;
    place.document = document;
    if (place.location.object) return 0;
    HostSetError(0);
    place.location = HostGetTextRange(document, document, PropertyCode::TextSelection).begin;
    return HostError();
}

int32_t ImportFile(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    HostSetError(0);
    FileImport asked{.list = OwnedRecord(ConvGetImportDefaults())};
    if (HostError()) return Status::MemoryFailure;
    HostPropValList& list = asked.list.record;
    SetParamInt(list, ImportParameter::AlertUserAboutFailure, 1);
    int32_t status = FillFromOperationOptions(run, command, ImportOptions, asked, word,
                                              {ScriptParamKind::Import, ObjectType::Inset});
    TextLocValue place{};
    if (!status) status = FindPlace(run, asked, place);
    if (status) return status;

    const auto& [document, location] = place;
    const char* fileName = asked.fileName.get();
    if (!fileName || !*fileName) SetParamInt(list, ImportParameter::ShowBrowser, 1);
    OwnedRecord<HostPropValList> returned;
    HostSetError(0);
    const HostId imported = ConvImport(document, location, fileName, list, &returned.record);
    status = HostError();
    KeepFirstFailure(status,
                     AssignReturned(run, asked.returns, &returned.record, ImportStatusNames));
    if (!status && asked.newVar) status = SetVarAsId(run, asked.newVar, {document, imported});
    if (!status && imported) status = ApplyPropertyOptions(run, command, document, imported);
    return status;
}

// ---- Import Formats and Import ElementDefs ----

struct CatalogueImport {
    IdValue target{};
    IdValue source{};
    uint32_t flags = 0;
};
constexpr auto TakeTarget =
    FillField<GetArgAsDocOrBookId, &CatalogueImport::target, CatalogueImport>;
constexpr auto TakeSource =
    FillField<GetArgAsDocOrBookId, &CatalogueImport::source, CatalogueImport>;
template <uint32_t Flag>
constexpr OptionRow<CatalogueImport> FlagRow(const char* name) {
    return {name, nullptr, AddFlag<&CatalogueImport::flags, Flag>};
}

constexpr OptionRow<CatalogueImport> FormatOptions[] = {
    {"DocObject", TakeTarget},
    {"BookObject", TakeTarget},
    {"FromDocObject", TakeSource},
    FlagRow<1>("Pgf"),
    FlagRow<2>("Font"),
    FlagRow<4>("Page"),
    FlagRow<8>("Table"),
    FlagRow<16>("Cond"),
    FlagRow<32>("RefPage"),
    FlagRow<64>("Var"),
    FlagRow<128>("XRef"),
    FlagRow<256>("Color"),
    FlagRow<512>("Math"),
    FlagRow<1024>("DocumentProps"),
    FlagRow<2048>("CombinedFonts"),
    FlagRow<4096>("Fba"),
    FlagRow<8192>("Style"),
    FlagRow<16384>("RemovePageBreaks"),
    FlagRow<32768>("RemoveExceptions"),
    FlagRow<65535>("All"),
};
constexpr OptionRow<CatalogueImport> ElementDefOptions[] = {
    {"DocObject", TakeTarget},
    {"BookObject", TakeTarget},
    {"FromDocObject", TakeSource},
    FlagRow<1>("RemoveOverrides"),
    FlagRow<2>("RemoveBookInfo"),
    FlagRow<4>("DoNotImportEDD"),
    FlagRow<8>("NoNotify"),
    FlagRow<16>("DeleteEmptyPages"),
    FlagRow<64>("DoNotImportStructApp"),
};

template <size_t count, class ImportCall>
int32_t ImportCatalogue(THRSTR* run, ZymCommand* command,
                        const OptionRow<CatalogueImport> (&options)[count], ImportCall import) {
    CatalogueImport asked;
    int32_t status = FillFromOptions(run, command, options, asked, command->options.first,
                                     LeaveProperties(run, command, ObjectType::Doc));
    if (status) return status;
    HostId& target = asked.target.object;
    status = NeedDocument(&target);
    if (!status) status = NeedDocument(&asked.source.object);
    if (!status) status = import(target, asked.source.object, asked.flags);
    return status ? status : ApplyPropertyOptions(run, command, target, target);
}

// ---- Export ----

struct ObjectExport {
    OwnedRecord<HostPropValList> list;
    HeapText fileName;
    IdValue object{};
    bool hasFormat = false;
    ReturnTargets returns;
};

int32_t TakeObject(THRSTR* run, ZymCommandOption& option, ObjectExport& asked) {
    IdValue& object = asked.object;
    if (int32_t status = TakeOption<GetArgAsId>(run, option, &object)) return status;
    if (DocOrBookOf(object)) return Status::InvalidDataType;
    HostPropValList& list = asked.list.record;
    SetParamInt(list, ExportParameter::Export, HostConstant::ExportObject);
    SetParamInt(list, ExportParameter::ExportObjectId, static_cast<int32_t>(object.object));
    return 0;
}

bool SetFilter(HostPropValList& list, const char* formatId) {
    char* hint = FindExportFilterHint(formatId);
    if (!hint) return false;
    SetParamString(list, ExportParameter::ExportFileTypeHint, hint);
    SetParamInt(list, ExportParameter::ExportType, HostConstant::SaveFmtFilter);
    return true;
}
int32_t TakeFormat(THRSTR* run, ZymCommandOption& option, ObjectExport& asked) {
    HeapText format;
    const int32_t status = TakeOption<GetArgAsString>(run, option, &format);
    asked.hasFormat = true;
    if (!status) SetFilter(asked.list.record, format.get());
    return status;
}

constexpr OptionRow<ObjectExport> ExportOptions[] = {
    {"NewFile", FillFileName<&ObjectExport::fileName>},
    {"File", FillFileName<&ObjectExport::fileName>},
    {"DocObject", TakeObject},
    {"BookObject", TakeObject},
    {"Object", TakeObject},
    {"FilterFormatId", TakeFormat},
    {"ReturnStatus", FillReturned<&ReturnTargets::status>},
    {"ReturnFileName", FillReturned<&ReturnTargets::fileName>},
    {"ReturnNativeError", FillReturned<&ReturnTargets::nativeError>},
};

int32_t CheckRequired(THRSTR* run, ZymCommand* command, const ObjectExport& asked) {
    const char* fileName = asked.fileName.get();
    if (!asked.object.object && !HostGetId(0, 0, PropertyCode::ActiveDoc))
        return MissingParameter(run, command, "Missing Export Object");
    if (!fileName || !*fileName) return MissingParameter(run, command, "Missing Export file name");
    return asked.object.object ? 0 : MissingParameter(run, command, "Missing Export Object");
}

int32_t Export(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    HostSetError(0);
    ObjectExport asked{.list = OwnedRecord(ConvGetExportDefaults())};
    if (HostError()) return Status::MemoryFailure;
    HostPropValList& list = asked.list.record;
    SetParamInt(list, ExportParameter::AlertUserAboutFailure, 1);
    // There is no object that properties could be set of.
    int32_t status = FillFromOperationOptions(run, command, ExportOptions, asked, word,
                                              {ScriptParamKind::Export, 0, false});
    if (!status) status = CheckRequired(run, command, asked);
    if (!asked.hasFormat && !SetFilter(list, "GIF "))
        KeepFirstFailure(status, MissingParameter(run, command, "Missing Export filter"));
    if (status) return status;

    OwnedRecord<HostPropValList> returned;
    status = HostErrorOf(ConvExport, asked.object.document, asked.object.object,
                         asked.fileName.get(), list, &returned.record);
    KeepFirstFailure(status,
                     AssignReturned(run, asked.returns, &returned.record, ExportStatusNames));
    return status;
}

int32_t Import(THRSTR* run, ZymCommand* command) {
    const FileObject object = FileObjectOf(command);
    switch (object) {
        case FileObject::Formats:
            return ImportCatalogue(run, command, FormatOptions, HostImportFormats);
        case FileObject::ElementDefs:
            return ImportCatalogue(run, command, ElementDefOptions, HostImportElementDefs);
        default:
            return ImportFile(run, command,
                              object == FileObject::File ? command->options.first : nullptr);
    }
}

}  // namespace

int32_t ExecImportCommand(THRSTR* run, ZymCommand* command) {
    return KeepAsErrorCode(run, Import(run, command));
}

int32_t ExecExportCommand(THRSTR* run, ZymCommand* command) {
    const bool isForm = FileObjectOf(command) == FileObject::Object;
    const ZymCommandOption* word = isForm ? command->options.first : nullptr;
    return KeepAsErrorCode(run, Export(run, command, word));
}
