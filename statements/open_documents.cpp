// Open and New for documents and books.
#include "base/status.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/metrics.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"
#include "statements/open_close.h"
#include "statements/operation_parameters.h"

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

struct Opening {
    ZymCommand* command;
    bool isNew;
    OwnedRecord<HostPropValList> list;
    HeapText fileName;
    const ZymCommandOption* newVar = nullptr;
    ReturnTargets returns;
    HostPageLayout layout = PortraitLayout;
    bool hasLayout = false;  // an empty document with this page is wanted
};

// ---- Options ----

template <bool isVisible>
int32_t Show(THRSTR*, ZymCommandOption&, Opening& opening) {
    opening.layout.visible = isVisible;
    SetParamInt(opening.list.record, OpenParameter::MakeVisible, isVisible);
    return 0;
}
// Yes and True, No and False, as they are written.
template <bool Meaning>
int32_t TakeVisible(THRSTR* run, ZymCommandOption& option, Opening& opening) {
    option.used = 1;
    const char answer = option.value.empty() ? '\0' : UpperCase(option.value.front());
    if (answer == 'T' || answer == 'Y') return Show<Meaning>(run, option, opening);
    if (answer == 'F' || answer == 'N') return Show<!Meaning>(run, option, opening);
    return InvalidOption(run, opening.command, option);
}

int32_t TakeFilter(THRSTR* run, ZymCommandOption& option, Opening& opening) {
    HeapText format;
    if (const int32_t status = TakeOption<GetArgAsString>(run, option, &format)) return status;
    if (char* hint = FindImportFilterHint(format.get()))
        SetParamString(opening.list.record, OpenParameter::FileTypeHint, hint);
    return 0;
}

// Only new documents have a layout to choose.
template <auto Getter, auto Field>
int32_t FillLayout(THRSTR* run, ZymCommandOption& option, Opening& opening) {
    if (!opening.isNew) return InvalidOption(run, opening.command, option);
    opening.hasLayout = true;
    return TakeOption<Getter>(run, option, &(opening.layout.*Field));
}

void Turn(HostPageLayout& layout, bool isLandscape) {
    layout.width = isLandscape ? PortraitLayout.height : PortraitLayout.width;
    layout.height = isLandscape ? PortraitLayout.width : PortraitLayout.height;
}
template <bool isLandscape>
int32_t TakeOrientation(THRSTR* run, ZymCommandOption& option, Opening& opening) {
    option.used = 1;
    if (!opening.isNew) return InvalidOption(run, opening.command, option);
    opening.hasLayout = true;
    Turn(opening.layout, isLandscape);
    return 0;
}

template <int32_t Sidedness>
int32_t SetSidedness(THRSTR*, ZymCommandOption&, Opening& opening) {
    opening.layout.sidedness = Sidedness;
    return 0;
}
int32_t TakeSidedness(THRSTR* run, ZymCommandOption& option, Opening& opening) {
    static constexpr CodeNameRow words[] = {
        {0, "SingleSided"}, {1, "FirstPageRight"}, {2, "FirstPageLeft"}, {0, nullptr}};
    option.used = 1;
    uint32_t found = 0;
    const int32_t sidedness = LookupCodeByName(words, option.value.c_str(), &found);
    if (!opening.isNew || !found) return InvalidOption(run, opening.command, option);
    opening.hasLayout = true;
    opening.layout.sidedness = sidedness;
    return 0;
}

constexpr OptionRow<Opening> Options[] = {
    {"File", FillFileName<&Opening::fileName>},
    {"Template", FillFileName<&Opening::fileName>},
    {"Newvar", FillTarget<&Opening::newVar>},
    {"Visible", TakeVisible<true>, Show<true>},
    {"Invisible", TakeVisible<false>, Show<false>},
    {"FilterFormatId", TakeFilter},
    {"Width", FillLayout<GetArgAsMetric, &HostPageLayout::width>},
    {"Height", FillLayout<GetArgAsMetric, &HostPageLayout::height>},
    {"NumCols", FillLayout<GetArgAsInt, &HostPageLayout::columns>},
    {"NumberOfColumns", FillLayout<GetArgAsInt, &HostPageLayout::columns>},
    {"ColGap", FillLayout<GetArgAsMetric, &HostPageLayout::columnGap>},
    {"ColumnGap", FillLayout<GetArgAsMetric, &HostPageLayout::columnGap>},
    {"TopMargin", FillLayout<GetArgAsMetric, &HostPageLayout::topMargin>},
    {"BottomMargin", FillLayout<GetArgAsMetric, &HostPageLayout::bottomMargin>},
    {"LeftInsideMargin", FillLayout<GetArgAsMetric, &HostPageLayout::leftInsideMargin>},
    {"RightOutsideMargin", FillLayout<GetArgAsMetric, &HostPageLayout::rightOutsideMargin>},
    {"Sidedness", TakeSidedness},
    {"DocName", Ignore},
    {"SingleSided", nullptr, SetSidedness<0>},
    {"FirstPageRight", nullptr, SetSidedness<1>},
    {"FirstPageLeft", nullptr, SetSidedness<2>},
    {"Portrait", TakeOrientation<false>, TakeOrientation<false>},
    {"Landscape", TakeOrientation<true>, TakeOrientation<true>},
    {"ReturnStatus", FillReturned<&ReturnTargets::status>},
    {"ReturnFileName", FillReturned<&ReturnTargets::fileName>},
    {"ReturnNativeError", FillReturned<&ReturnTargets::nativeError>},
};

// ---- The document ----

int32_t MakeCustom(const HostPageLayout& layout, HostId& document) {
    HostSetError(0);
    document = HostNewCustomDocument(layout);
    return HostError();
}

int32_t OpenFile(THRSTR* run, Opening& opening, HostId& document) {
    HostPropValList& list = opening.list.record;
    const char* fileName = opening.fileName.get();
    if (!fileName || !*fileName) SetParamInt(list, OpenParameter::ShowBrowser, 1);
    if (opening.isNew) SetParamInt(list, OpenParameter::NewDoc, 1);
    OwnedRecord<HostPropValList> returned;
    HostSetError(0);
    document = ConvOpen(fileName, list, &returned.record);
    int32_t status = HostError();
    // The user would rather have an empty document.
    if (status == HostErrors::WantsCustom || status == HostErrors::WantsPortrait ||
        status == HostErrors::WantsLandscape) {
        HostPageLayout layout = PortraitLayout;
        layout.visible = opening.layout.visible;
        Turn(layout, status == HostErrors::WantsLandscape);
        status = MakeCustom(layout, document);
    }
    const int32_t assigned =
        AssignReturned(run, opening.returns, &returned.record, OpenStatusNames);
    return status ? status : assigned;
}

int32_t OpenDocOrBook(THRSTR* run, ZymCommand* command, bool isNew, const ZymCommandOption* word) {
    HostSetError(0);
    Opening opening{command, isNew, OwnedRecord(ConvGetOpenDefaults())};
    if (HostError()) return Status::MemoryFailure;
    HostPropValList& list = opening.list.record;
    SetParamInt(list, OpenParameter::AlertUserAboutFailure, 1);
    for (int32_t parameter : AskedOnOpen) SetParamInt(list, parameter, HostConstant::DoShowDialog);
    int32_t status = FillFromOperationOptions(run, command, Options, opening, word,
                                              {ScriptParamKind::Open, ObjectType::Doc});
    if (status) return status;

    HostId document = 0;
    if (!opening.hasLayout)
        status = OpenFile(run, opening, document);
    else if (opening.fileName)
        status = MissingParameter(run, command, "");
    else
        status = MakeCustom(opening.layout, document);
    if (status) return status;
    if (opening.newVar) status = SetVarAsId(run, opening.newVar, {document, document});
    if (!status && document) status = ApplyPropertyOptions(run, command, document, document);
    return status;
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
