// Import and Export: files become a part of a document, formats go from one document to another,
// and objects become files. Scripts look at ErrorCode behind them.
#include "host/operations/host_calls.h"
#include "host/statements/forms.h"
#include "host/statements/open_close.h"
#include "host/statements/operation_parameters.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"

namespace {

// Shared by the Import and the Export words. File is 0, the same code as the end row of both
// tables, so a zero code alone does not mean that a word is unknown.
enum Option : int32_t {
    File,
    NewVar,
    ByCopy,
    ByRef,
    FilterFormatId,
    TextLoc,
    Object,
    Hint,
    ReturnStatus,
    ReturnFileName,
    ReturnNativeError,
};

// Both classes come here from their default case. A code that is neither ReturnStatus nor
// ReturnFileName ends as nativeError, so a new Option value needs a case of its own before that.
int32_t TakeReturnTarget(int32_t code, ZymCommandOption& option, ReturnTargets& returns) {
    return TakeTarget(option, code == ReturnStatus     ? &returns.status
                              : code == ReturnFileName ? &returns.fileName
                                                       : &returns.nativeError);
}

// ---- Import File ----

constexpr CodeNameRow ImportWords[] = {
    {File, "File"},
    {NewVar, "NewVar"},
    {ByCopy, "ByCopy"},
    {ByRef, "ByRef"},
    {FilterFormatId, "FilterFormatId"},
    {TextLoc, "TextLoc"},
    {Object, "DocObject"},
    {Hint, "ImportHint"},
    {ReturnStatus, "ReturnStatus"},
    {ReturnFileName, "ReturnFileName"},
    {ReturnNativeError, "ReturnNativeError"},
    {0, nullptr},
};

// Runs one file import in three steps: the options fill list_ and the members, FindPlace settles
// the document and the location, and ImportIt makes the host call and hands out its results. A
// failing step ends the run with its status. The record and the file name are owned here, while
// the kept options belong to the command, which must outlive this object.
class FileImport {
  public:
    FileImport(THRSTR* run, ZymCommand* command) : run_(run), command_(command) {}

    // The word is the option that chose the form, or null if the form was not named and the first
    // option is an ordinary one.
    int32_t Run(const ZymCommandOption* word) {
        HostSetError(0);
        // The walk below writes into this same record, so the defaults have to be in it first.
        list_.record = ConvGetImportDefaultParams();
        if (HostError()) return Status::MemoryFailure;
        SetParamInt(list_.record, ImportParameter::AlertUserAboutFailure, 1);

        const OperationWords known = {ImportWords, ScriptParamKind::Import, ObjectType::Inset};
        const auto take = [this](int32_t code, ZymCommandOption& option) {
            return option.IsPositional() ? TakeWord(code, option) : TakeNamed(code, option);
        };
        int32_t status = WalkOperationOptions(run_, command_, known, list_.record, take, word);
        if (!status) status = FindPlace();
        return status ? status : ImportIt();
    }

  private:
    // Only ByCopy and ByRef may stand bare. Both write HowToImport, so the later one wins: ByCopy
    // followed by ByRef imports by reference.
    int32_t TakeWord(int32_t code, ZymCommandOption& option) {
        if (code != ByCopy && code != ByRef) return InvalidOption(run_, command_, option);
        option.used = 1;
        SetParamInt(list_.record, ImportParameter::HowToImport,
                    code == ByCopy ? HostConstant::DoByCopy : HostConstant::DoByRef);
        return 0;
    }

    int32_t TakeNamed(int32_t code, ZymCommandOption& option) {
        option.used = 1;
        switch (code) {
            case File:
                return TakeFileName(run_, option, &fileName_);
            case NewVar:
                return TakeTarget(option, &newVar_);
            case ByCopy:
            case ByRef:  // words, without a value
                return 0;
            case FilterFormatId:
            case Hint:
                return TakeHint(option, code == Hint);
            case TextLoc:
                // Only the option is kept. FindPlace evaluates it after the whole command has been
                // walked, so DocObject may stand before or behind TextLoc.
                placeOption_ = &option;
                return 0;
            case Object: {
                IdValue document{};
                const int32_t status = TakeOption<GetArgAsDocOrBookId>(run_, option, &document);
                document_ = document.object;
                return status;
            }
            default:
                return TakeReturnTarget(code, option, returns_);
        }
    }

    // ImportHint gives the whole hint, while FilterFormatId is only a key for
    // FindImportFilterHint. Both end in the same parameter, so the later one wins. A format
    // without a hint leaves the parameter as it was and is no error.
    int32_t TakeHint(ZymCommandOption& option, bool isWhole) {
        HeapText text;
        if (int32_t status = TakeOption<GetArgAsString>(run_, option, &text)) return status;
        // release gives the string up, so that text does not free what the record now points to.
        char* hint = isWhole ? text.release() : FindImportFilterHint(text.get());
        if (hint) SetParamString(list_.record, ImportParameter::FileTypeHint, hint);
        return 0;
    }

    // TextLoc and DocObject can both bring a document, so JoinDocument sees the two before
    // NeedDocument has to deal with one that is still 0. Without TextLoc the place stays zero, and
    // the import goes to the start of the document's text selection. The same happens for a
    // TextLoc whose location has no object.
    int32_t FindPlace() {
        TextLocValue place{};
        int32_t status = placeOption_ ? TakeInsertionPlace(run_, *placeOption_, &place) : 0;
        if (!status) status = JoinDocument(&document_, place.document);
        if (!status) status = NeedDocument(&document_);
        if (status) return status;
        place_ = place.location;
        if (place_.object) return 0;
        HostSetError(0);
        place_ = HostGetTextRange(document_, document_, PropertyCode::TextSelection).begin;
        return HostError();
    }

    int32_t ImportIt() {
        // A file name that was left out or is empty is no error here, unlike in Export: the record
        // asks for the file browser instead.
        if (!fileName_ || !*fileName_) SetParamInt(list_.record, ImportParameter::ShowBrowser, 1);
        OwnedRecord<HostPropValList> returned;
        HostSetError(0);
        const HostId imported =
            ConvImport(document_, place_, fileName_.get(), list_.record, &returned.record);
        int32_t status = HostError();
        // The return targets are assigned after a failed import as well, since that is when a
        // script needs its status. HostError is read before that, and KeepFirstFailure lets the
        // import's own error stand over one from the assignment.
        KeepFirstFailure(status,
                         AssignReturned(run_, returns_, &returned.record, ImportStatusNames));
        // The new variable is set after any import without an error, even if the id is 0.
        // Properties need an object, so they are applied only to a real id.
        if (!status && newVar_) status = SetVarAsId(run_, newVar_, {document_, imported});
        if (!status && imported) status = ApplyPropertyOptions(run_, command_, document_, imported);
        return status;
    }

    THRSTR* run_;
    ZymCommand* command_;
    OwnedRecord<HostPropValList> list_;
    HeapText fileName_;
    HostId document_ = 0;
    ZymCommandOption* placeOption_ = nullptr;
    HostTextLocation place_{};
    // Points into the command's options, as placeOption_ does; null means that the option was not
    // given.
    const ZymCommandOption* newVar_ = nullptr;
    ReturnTargets returns_;
};

// ---- Import Formats and Import ElementDefs ----

constexpr CodeNameRow FormatFlags[] = {
    {1, "Pgf"},
    {2, "Font"},
    {4, "Page"},
    {8, "Table"},
    {16, "Cond"},
    {32, "RefPage"},
    {64, "Var"},
    {128, "XRef"},
    {256, "Color"},
    {512, "Math"},
    {1024, "DocumentProps"},
    {2048, "CombinedFonts"},
    {4096, "Fba"},
    {8192, "Style"},
    {16384, "RemovePageBreaks"},
    {32768, "RemoveExceptions"},
    {65535, "All"},
    {0, nullptr},
};
constexpr CodeNameRow ElementDefFlags[] = {
    {1, "RemoveOverrides"},   {2, "RemoveBookInfo"},        {4, "DoNotImportEDD"}, {8, "NoNotify"},
    {16, "DeleteEmptyPages"}, {64, "DoNotImportStructApp"}, {0, nullptr},
};

// The walk behind both catalogue imports, which differ in their flag words and in the host call.
// Bare words are flags and named options are documents. Another name passes only if it is a
// property of a document; it stays unmarked here and is left to ApplyPropertyOptions, which runs
// after the import.
template <class ImportCall>
int32_t ImportCatalogue(THRSTR* run, ZymCommand* command, CodeNameTable flagWords,
                        ImportCall import) {
    enum { Target = 1, Source };
    static constexpr CodeNameRow words[] = {
        {Target, "DocObject"}, {Target, "BookObject"}, {Source, "FromDocObject"}, {0, nullptr}};
    IdValue target{};
    IdValue source{};
    uint32_t flags = 0;
    // Marks left on the options from before would mix with those this walk sets.
    command->ClearOptionUsedFlags();
    for (ZymCommandOption& option : command->options) {
        // The first option is the word that chose the form. It is in neither table and would be
        // refused as an unknown flag.
        if (&option == command->options.first) continue;
        const bool bare = option.IsPositional();
        uint32_t found = 0;
        const int32_t code = bare ? LookupCodeByName(flagWords, option.value.c_str(), &found)
                                  : LookupCodeByName(words, option.name.c_str(), &found);
        int32_t status = 0;
        if (!found) {
            // A bare word has no value that a property could take, so it is refused without a look
            // at the properties.
            if (bare || !FindObjectProperty(ObjectType::Doc, option.name.c_str()))
                status = InvalidOption(run, command, option);
        } else if (bare) {
            option.used = 1;
            // Flags add up over the options: Pgf and Table give 1 | 8 = 9. All is 65535 and covers
            // the sixteen single format flags.
            flags |= static_cast<uint32_t>(code);
        } else {
            status =
                TakeOption<GetArgAsDocOrBookId>(run, option, code == Target ? &target : &source);
        }
        if (status) return status;
    }
    // Target and source are settled in the same way and before the import, so a failure here
    // leaves both documents untouched by it.
    int32_t status = NeedDocument(&target.object);
    if (!status) status = NeedDocument(&source.object);
    if (!status) status = import(target.object, source.object, flags);
    // Properties are set on the target document itself, hence the same id as document and as
    // object, and only once the import has succeeded.
    return status ? status : ApplyPropertyOptions(run, command, target.object, target.object);
}

// ---- Export ----

constexpr CodeNameRow ExportWords[] = {
    {File, "NewFile"},
    {File, "File"},
    {Object, "DocObject"},
    {Object, "BookObject"},
    {Object, "Object"},
    {FilterFormatId, "FilterFormatId"},
    {ReturnStatus, "ReturnStatus"},
    {ReturnFileName, "ReturnFileName"},
    {ReturnNativeError, "ReturnNativeError"},
    {0, nullptr},
};

// Runs one export: the options fill list_ and the members, CheckRequired looks for an object and a
// file name, a filter is chosen if none was given, and ExportIt makes the host call. Apart from
// the word that names the form, bare words are refused. As in FileImport, the record and the file
// name are freed with this object.
class ObjectExport {
  public:
    ObjectExport(THRSTR* run, ZymCommand* command) : run_(run), command_(command) {}

    int32_t Run(const ZymCommandOption* word) {
        HostSetError(0);
        list_.record = ConvGetExportDefaultParams();
        if (HostError()) return Status::MemoryFailure;
        SetParamInt(list_.record, ExportParameter::AlertUserAboutFailure, 1);

        // There is no object that properties could be set of.
        const OperationWords known = {ExportWords, ScriptParamKind::Export, 0, false};
        const auto take = [this](int32_t code, ZymCommandOption& option) {
            return Take(code, option);
        };
        int32_t status = WalkOperationOptions(run_, command_, known, list_.record, take, word);
        if (!status) status = CheckRequired();
        // GIF stands in when FilterFormatId was left out. If that filter is not found either, the
        // export ends here, but an earlier failure remains the result.
        if (!hasFormat_ && !SetFilter("GIF "))
            KeepFirstFailure(status, ReportMissing("Missing Export filter"));
        return status ? status : ExportIt();
    }

  private:
    int32_t Take(int32_t code, ZymCommandOption& option) {
        if (option.IsPositional()) return InvalidOption(run_, command_, option);
        switch (code) {
            case File:
                return TakeFileName(run_, option, &fileName_);
            case Object:
                return TakeObject(option);
            case FilterFormatId: {
                HeapText format;
                const int32_t status = TakeOption<GetArgAsString>(run_, option, &format);
                // Says that the option was given, not that its format was found, so the GIF
                // default never replaces a format the script asked for.
                hasFormat_ = true;
                if (!status) SetFilter(format.get());
                return status;
            }
            default:
                return TakeReturnTarget(code, option, returns_);
        }
    }

    // DocObject, BookObject and Object all lead here, and the last one given sets both object_ and
    // the id in the record. The two must agree, as ExportIt passes object_ and the record to the
    // same call.
    int32_t TakeObject(ZymCommandOption& option) {
        if (int32_t status = TakeOption<GetArgAsId>(run_, option, &object_)) return status;
        if (DocOrBookOf(object_)) return Status::InvalidDataType;
        SetParamInt(list_.record, ExportParameter::Export, HostConstant::ExportObject);
        SetParamInt(list_.record, ExportParameter::ExportObjectId,
                    static_cast<int32_t>(object_.object));
        return 0;
    }

    // Sets the hint and the export type together, since the hint is of use only with the filter
    // type. If no hint is found, the record stays as it was and the result is false.
    bool SetFilter(const char* formatId) {
        char* hint = FindExportFilterHint(formatId);
        if (!hint) return false;
        SetParamString(list_.record, ExportParameter::ExportFileTypeHint, hint);
        SetParamInt(list_.record, ExportParameter::ExportType, HostConstant::SaveFmtFilter);
        return true;
    }

    int32_t ReportMissing(const char* what) {
        return ReportCommandParmError(run_, command_, nullptr, what);
    }
    // The order decides what is reported when both object and file name are missing. With an
    // active document it is the file name, without one the object. The object is required in
    // either case; an active document does not take its place.
    int32_t CheckRequired() {
        if (!object_.object && !HostGetId(0, 0, PropertyCode::ActiveDoc))
            return ReportMissing("Missing Export Object");
        if (!fileName_ || !*fileName_) return ReportMissing("Missing Export file name");
        return object_.object ? 0 : ReportMissing("Missing Export Object");
    }

    // The return targets are filled after a failed export too, and the export's own error is kept
    // over one from assigning them.
    int32_t ExportIt() {
        OwnedRecord<HostPropValList> returned;
        int32_t status = HostErrorOf(ConvExport, object_.document, object_.object, fileName_.get(),
                                     list_.record, &returned.record);
        KeepFirstFailure(status,
                         AssignReturned(run_, returns_, &returned.record, ExportStatusNames));
        return status;
    }

    THRSTR* run_;
    ZymCommand* command_;
    OwnedRecord<HostPropValList> list_;
    HeapText fileName_;
    IdValue object_{};
    bool hasFormat_ = false;
    ReturnTargets returns_;
};

// What is neither Formats nor ElementDefs is treated as a file import. The first option is passed
// as the form's word only if it is File; otherwise it is walked like the rest, so that it is not
// lost.
int32_t Import(THRSTR* run, ZymCommand* command) {
    const FileObject object = FileObjectOf(command);
    switch (object) {
        case FileObject::Formats:
            return ImportCatalogue(run, command, FormatFlags, HostImportFormats);
        case FileObject::ElementDefs:
            return ImportCatalogue(run, command, ElementDefFlags, HostImportElementDefs);
        default:
            return FileImport(run, command)
                .Run(object == FileObject::File ? command->options.first : nullptr);
    }
}

}  // namespace

// Each way out of Import, early option errors included, goes through KeepAsErrorCode, so a new
// return belongs in Import and not here.
int32_t ExecImportCommand(THRSTR* run, ZymCommand* command) {
    return KeepAsErrorCode(run, Import(run, command));
}

int32_t ExecExportCommand(THRSTR* run, ZymCommand* command) {
    // Without the Object form, the first option is an ordinary one and must not be passed as the
    // form's word.
    const bool isForm = FileObjectOf(command) == FileObject::Object;
    const ZymCommandOption* word = isForm ? command->options.first : nullptr;
    return KeepAsErrorCode(run, ObjectExport(run, command).Run(word));
}
