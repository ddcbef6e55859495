// Open and New for documents and books.
#include "engine/run/run_state.h"
#include "host/operations/host_calls.h"
#include "host/statements/open_close.h"
#include "host/statements/operation_parameters.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/metrics.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"

FileObject FileObjectOf(const ZymCommand* command) {
    constexpr auto row = [](FileObject object, const char* name) {
        return CodeNameRow{static_cast<int32_t>(object), name};
    };
    static constexpr CodeNameRow words[] = {
        row(FileObject::Document, "DOCUMENT"),
        row(FileObject::Document, "BOOK"),
        row(FileObject::Document, "DOC"),
        row(FileObject::TextFile, "TEXTFILE"),
        row(FileObject::File, "FILE"),
        row(FileObject::Formats, "FORMATS"),
        row(FileObject::ElementDefs, "ELEMENTDEFS"),
        row(FileObject::ElementDefs, "ELTDEFS"),
        row(FileObject::Object, "OBJECT"),
        row(FileObject::AllBookComponents, "AllBookComponents"),
        row(FileObject::BookComponent, "BookComponent"),
        {0, nullptr},
    };
    const ZymCommandOption* first = command->options.first;
    if (!first || !first->IsPositional()) return FileObject::None;
    uint32_t known = 0;
    const int32_t code = LookupCodeByName(words, first->value.c_str(), &known);
    return known ? static_cast<FileObject>(code) : FileObject::None;
}

namespace {

enum Option : int32_t {
    File = 1,
    NewVar,
    Visible,
    Invisible,
    FilterFormatId,
    Width = 11,
    Height,
    NumCols,
    ColGap,
    TopMargin,
    BottomMargin,
    LeftInsideMargin,
    RightOutsideMargin,
    Sidedness,
    DocName = 22,
    SingleSided = 24,
    FirstPageRight,
    FirstPageLeft,
    Portrait,
    Landscape,
    ReturnStatus = 30,
    ReturnFileName,
    ReturnNativeError,
};

constexpr CodeNameRow Words[] = {
    {File, "File"},
    {File, "Template"},
    {NewVar, "Newvar"},
    {Visible, "Visible"},
    {Invisible, "Invisible"},
    {FilterFormatId, "FilterFormatId"},
    {Width, "Width"},
    {Height, "Height"},
    {NumCols, "NumCols"},
    {NumCols, "NumberOfColumns"},
    {ColGap, "ColGap"},
    {ColGap, "ColumnGap"},
    {TopMargin, "TopMargin"},
    {BottomMargin, "BottomMargin"},
    {LeftInsideMargin, "LeftInsideMargin"},
    {RightOutsideMargin, "RightOutsideMargin"},
    {Sidedness, "SidedNESS"},
    {DocName, "DocName"},
    {SingleSided, "SingleSided"},
    {FirstPageRight, "FirstPageRight"},
    {FirstPageLeft, "FirstPageLeft"},
    {Portrait, "Portrait"},
    {Landscape, "Landscape"},
    {ReturnStatus, "ReturnStatus"},
    {ReturnFileName, "ReturnFileName"},
    {ReturnNativeError, "ReturnNativeError"},
    {0, nullptr},
};

constexpr HostMetric Points(int32_t points) {
    return points * HostOnePoint;
}

constexpr HostPageLayout PortraitLayout = {
    .width = Points(612),
    .height = Points(792),
    .columns = 1,
    .columnGap = Points(18),
    .topMargin = Points(72),
    .bottomMargin = Points(72),
    .leftInsideMargin = Points(72),
    .rightOutsideMargin = Points(72),
    .sidedness = 0,
    .visible = true,
};

// What the host should ask the user about when a file has a peculiarity.
constexpr int32_t AskedOnOpen[] = {
    OpenParameter::BeefyDoc,
    OpenParameter::BookIsInUse,
    OpenParameter::FileIsInUse,
    OpenParameter::FileIsOldVersion,
    OpenParameter::FileIsStructured,
    OpenParameter::FontChangedMetric,
    OpenParameter::FontNotFoundInCatalog,
    OpenParameter::FontNotFoundInDoc,
    OpenParameter::LanguageNotAvailable,
    OpenParameter::LockCantBeReset,
    OpenParameter::RefFileNotFound,
    OpenParameter::UseAutoSaveFile,
    OpenParameter::UseRecoverFile,
    OpenParameter::OpenFileNotWritable,
};

class DocumentOpener {
  public:
    DocumentOpener(THRSTR* run, ZymCommand* command, bool isNew)
        : run_(run), command_(command), isNew_(isNew) {}

    int32_t Open(const ZymCommandOption* word) {
        HostSetError(0);
        list_.record = ConvGetOpenDefaultParams();
        if (HostError()) return Status::MemoryFailure;
        SetParamInt(list_.record, OpenParameter::AlertUserAboutFailure, 1);
        for (int32_t parameter : AskedOnOpen)
            SetParamInt(list_.record, parameter, HostConstant::DoShowDialog);

        const OperationWords known = {Words, ScriptParamKind::Open, ObjectType::Doc};
        const auto take = [this](int32_t code, ZymCommandOption& option) {
            option.used = 1;
            return option.IsPositional() ? TakeWord(code, option) : TakeNamed(code, option);
        };
        int32_t status = WalkOperationOptions(run_, command_, known, list_.record, take, word);
        if (status) return status;

        HostId document = 0;
        if (!hasLayout_)
            status = OpenFile(document);
        else if (fileName_)
            status = ReportCommandParmError(run_, command_, nullptr, "");
        else
            status = MakeCustom(document);
        if (status) return status;
        if (newVar_) status = SetVarAsId(run_, newVar_, {document, document});
        if (!status && document) status = ApplyPropertyOptions(run_, command_, document, document);
        return status;
    }

  private:
    int32_t TakeWord(int32_t code, ZymCommandOption& option) {
        switch (code) {
            case Visible:
            case Invisible:
                return SetVisible(code == Visible);
            case SingleSided:
            case FirstPageRight:
            case FirstPageLeft:
                layout_.sidedness = code - SingleSided;
                return 0;
            case Portrait:
            case Landscape:
                return TakeNamed(code, option);
            default:
                return InvalidOption(run_, command_, option);
        }
    }

    int32_t TakeNamed(int32_t code, ZymCommandOption& option) {
        switch (code) {
            case File:
                return TakeFileName(run_, option, &fileName_);
            case NewVar:
                return TakeTarget(option, &newVar_);
            case Visible:
            case Invisible:
                return TakeVisible(option, code == Visible);
            case FilterFormatId:
                return TakeFilter(option);
            case DocName:
                return 0;
            case ReturnStatus:
                return TakeTarget(option, &returns_.status);
            case ReturnFileName:
                return TakeTarget(option, &returns_.fileName);
            case ReturnNativeError:
                return TakeTarget(option, &returns_.nativeError);
            default:
                if (!isNew_) return InvalidOption(run_, command_, option);
                hasLayout_ = true;
                return TakeLayout(code, option);
        }
    }

    int32_t TakeLayout(int32_t code, ZymCommandOption& option) {
        switch (code) {
            case Width:
                return TakeOption<GetArgAsMetric>(run_, option, &layout_.width);
            case Height:
                return TakeOption<GetArgAsMetric>(run_, option, &layout_.height);
            case NumCols:
                return TakeOption<GetArgAsInt>(run_, option, &layout_.columns);
            case ColGap:
                return TakeOption<GetArgAsMetric>(run_, option, &layout_.columnGap);
            case TopMargin:
                return TakeOption<GetArgAsMetric>(run_, option, &layout_.topMargin);
            case BottomMargin:
                return TakeOption<GetArgAsMetric>(run_, option, &layout_.bottomMargin);
            case LeftInsideMargin:
                return TakeOption<GetArgAsMetric>(run_, option, &layout_.leftInsideMargin);
            case RightOutsideMargin:
                return TakeOption<GetArgAsMetric>(run_, option, &layout_.rightOutsideMargin);
            case Portrait:
            case Landscape:
                Turn(code == Landscape);
                return 0;
            case Sidedness: {
                const int32_t word = LookupCodeByName(Words, option.value.c_str());
                if (word < SingleSided || word > FirstPageLeft) break;
                layout_.sidedness = word - SingleSided;
                return 0;
            }
        }
        return InvalidOption(run_, command_, option);
    }

    void Turn(bool landscape) {
        layout_.width = landscape ? PortraitLayout.height : PortraitLayout.width;
        layout_.height = landscape ? PortraitLayout.width : PortraitLayout.height;
    }

    // Yes and True, No and False, as they are written.
    int32_t TakeVisible(const ZymCommandOption& option, bool meaning) {
        const char answer = option.value.empty() ? '\0' : UpperCase(option.value.front());
        if (answer == 'T' || answer == 'Y') return SetVisible(meaning);
        if (answer == 'F' || answer == 'N') return SetVisible(!meaning);
        return InvalidOption(run_, command_, option);
    }
    int32_t SetVisible(bool visible) {
        layout_.visible = visible;
        SetParamInt(list_.record, OpenParameter::MakeVisible, visible);
        return 0;
    }

    int32_t TakeFilter(ZymCommandOption& option) {
        HeapText format;
        const int32_t status = TakeOption<GetArgAsString>(run_, option, &format);
        if (status) return status;
        if (char* hint = FindImportFilterHint(format.get()))
            SetParamString(list_.record, OpenParameter::FileTypeHint, hint);
        return 0;
    }

    int32_t OpenFile(HostId& document) {
        if (!fileName_ || !*fileName_) SetParamInt(list_.record, OpenParameter::ShowBrowser, 1);
        if (isNew_) SetParamInt(list_.record, OpenParameter::NewDoc, 1);
        OwnedRecord<HostPropValList> returned;
        HostSetError(0);
        document = ConvOpen(fileName_.get(), list_.record, &returned.record);
        int32_t status = HostError();
        // The user would rather have an empty document.
        if (status == HostErrors::WantsCustom || status == HostErrors::WantsPortrait ||
            status == HostErrors::WantsLandscape) {
            const bool visible = layout_.visible;
            layout_ = PortraitLayout;
            layout_.visible = visible;
            Turn(status == HostErrors::WantsLandscape);
            status = MakeCustom(document);
        }
        const int32_t assigned = AssignReturned(run_, returns_, &returned.record, OpenStatusNames);
        return status ? status : assigned;
    }

    int32_t MakeCustom(HostId& document) {
        HostSetError(0);
        document = HostNewCustomDocument(layout_);
        return HostError();
    }

    THRSTR* run_;
    ZymCommand* command_;
    bool isNew_;
    OwnedRecord<HostPropValList> list_;
    HeapText fileName_;
    const ZymCommandOption* newVar_ = nullptr;
    ReturnTargets returns_;
    HostPageLayout layout_ = PortraitLayout;
    bool hasLayout_ = false;  // an empty document with this page is wanted
};

int32_t OpenDocOrBook(THRSTR* run, ZymCommand* command, bool isNew, const ZymCommandOption* word) {
    return DocumentOpener(run, command, isNew).Open(word);
}

}  // namespace

int32_t ExecOpenCommand(THRSTR* run, ZymCommand* command, bool isNew) {
    const FileObject object = FileObjectOf(command);
    const ZymCommandOption* word = command->options.first;
    switch (object) {
        case FileObject::TextFile:
            return OpenTextFileChannel(run, command, isNew, word);
        case FileObject::AllBookComponents:
            return isNew ? 0 : OpenAllBookComponents(run, command, word);
        case FileObject::BookComponent:
            return isNew ? 0 : OpenBookComponent(run, command, word);
        default:
            return OpenDocOrBook(run, command, isNew,
                                 object == FileObject::Document ? word : nullptr);
    }
}
int32_t ExecOpenCommand(THRSTR* run, ZymCommand* command) {
    return ExecOpenCommand(run, command, false);
}
