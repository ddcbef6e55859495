// MsgBox and DialogBox: one statement that shows FrameMaker's dialogs, and two of the system's own.
#include <algorithm>

#include "base/utilities.h"
#include "engine/run/executor.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "hostkit/error_word.h"
#include "statements/dialog_scripts.h"
#include "statements/forms.h"
#include "values/list_values.h"

namespace {

// ---- Words that are taken as they are written ----

enum DialogType : int32_t { Integer = 1, Metric, String, Alert, ChooseFile, ScrollBox, MultiEdit };
constexpr CodeNameRow Types[] = {
    {Integer, "INT"},         {Integer, "INTEGER"}, {Metric, "METRIC"},
    {String, "STRING"},       {Alert, "ALERT"},     {ChooseFile, "CHOOSEFILE"},
    {ScrollBox, "SCROLLBOX"}, {MultiEdit, "MEDIT"}, {0, nullptr},
};

enum AlertButtons : int32_t { OkCancel, CancelOk, Note, Warn, YesNo, NoYes, YesNoCancel, DnsOk };
constexpr CodeNameRow AlertStyles[] = {
    {CancelOk, "CANCELOK"}, {OkCancel, "OKCANCEL"}, {YesNo, "YESNO"}, {NoYes, "NOYES"},
    {Warn, "WARN"},         {Warn, "WARNING"},      {Note, "NOTE"},   {YesNoCancel, "YESNOCANCEL"},
    {DnsOk, "DNSOK"},       {0, nullptr},
};
constexpr CodeNameRow FileModes[] = {
    {0, "SELECTFILE"}, {1, "OPENFILE"},      {2, "SAVEFILE"},
    {4, "OPENDIR"},    {4, "OPENDIRECTORY"}, {0, nullptr},
};

// 0 is "Yes" and "OK", and nobody said that when the host failed or the dialog wasn't shown.
constexpr int32_t Cancelled = 1;

int32_t MapAlertAnswer(int32_t style, int32_t answer) {
    if (answer == 0) return 0;
    if (style == YesNo || style == NoYes) return 2;
    return style == YesNoCancel && answer == 1 ? 2 : 1;
}

// ---- Options ----

struct Dialog {
    const ZymCommandOption* initial = nullptr;
    int32_t type = Alert;
    const ZymCommandOption* mode = nullptr;
    HostMetric unit = 4718592;  // an inch
    HeapText title;
    HeapText title2;
    HeapText caption;
    HeapText directory;
    HeapText filter;
    int32_t checksDirectory = 1;
    OwnedRecord<HostStringList> list;
    HeapText labels[3];
    HeapText buttons[2];
    HeapText edits[3];
    const ZymCommandOption* editTargets[3] = {};
    HeapText boxLabels[4];
    int32_t boxes[4] = {};
    const ZymCommandOption* boxTargets[4] = {};
    // Where the answers go.
    const ZymCommandOption* button = nullptr;
    const ZymCommandOption* newVar = nullptr;
    const ZymCommandOption* index = nullptr;

    // Known after all options: a mode's number, and the text to begin with.
    int32_t modeCode = 0;
    HeapText text;
    int32_t initialItem = -1;
};

int32_t FillFirstText(THRSTR* run, ZymCommandOption& option, HeapText& text) {
    option.used = 1;
    return text ? 0 : TakeOption<GetArgAsString>(run, option, &text);
}
template <auto Text>
int32_t FillText(THRSTR* run, ZymCommandOption& option, Dialog& dialog) {
    return FillFirstText(run, option, dialog.*Text);
}
template <auto Texts, size_t n>
int32_t FillTextOf(THRSTR* run, ZymCommandOption& option, Dialog& dialog) {
    return FillFirstText(run, option, (dialog.*Texts)[n]);
}
template <size_t n>
int32_t FillEdit(THRSTR* run, ZymCommandOption& option, Dialog& dialog) {
    if (dialog.editTargets[n]) return 0;
    TakeTarget(option, &dialog.editTargets[n]);
    return FillFirstText(run, option, dialog.edits[n]);
}
template <size_t n>
int32_t FillBox(THRSTR* run, ZymCommandOption& option, Dialog& dialog) {
    if (dialog.boxTargets[n]) return 0;
    TakeTarget(option, &dialog.boxTargets[n]);
    const int32_t status = TakeOption<GetArgAsSwitch>(run, option, &dialog.boxes[n]);
    dialog.boxes[n] = dialog.boxes[n] != 0;
    return status;
}

bool IsQuestion(const ZymCommandOption& word) {
    uint32_t found = 0;
    const int32_t mode = LookupCodeByName(AlertStyles, word.value.c_str(), &found);
    return found && mode != Note && mode != Warn;
}
bool AsksWithoutMode(ZymCommand* command);  // behind the options, which tell
int32_t TakeInitial(THRSTR* run, ZymCommandOption& option, Dialog& dialog) {
    // Without `Mode` a question is a note, and who asks for the answer would take its OK for Yes.
    const bool isQuestion = dialog.type == Alert && dialog.initial &&
                            (IsQuestion(option) || IsQuestion(*dialog.initial));
    if (isQuestion && AsksWithoutMode(run->currentStatement))
        return InvalidOption(run, run->currentStatement, option);
    return TakeTarget(option, &dialog.initial);
}
int32_t FillType(THRSTR* run, ZymCommandOption& option, Dialog& dialog) {
    uint32_t found = 0;
    dialog.type = LookupCodeByName(Types, option.value.c_str(), &found);
    return found ? 0 : InvalidOption(run, run->currentStatement, option);
}
int32_t FillUnit(THRSTR* run, ZymCommandOption& option, Dialog& dialog) {
    dialog.unit = LookupUnitFactor(option.value);
    return dialog.unit ? 0 : InvalidOption(run, run->currentStatement, option);
}
int32_t FillList(THRSTR* run, ZymCommandOption& option, Dialog& dialog) {
    return dialog.list.record.count ? 0 : TakeOption<GetArgAsStrings>(run, option, &dialog.list);
}

constexpr OptionRow<Dialog> Options[] = {
    {PositionalOptionName, TakeInitial, nullptr, Takes::First},
    {"Init", TakeInitial, nullptr, Takes::First},
    {"Type", FillType},
    {"Button", FillTarget<&Dialog::button>},
    {"ButtonPushed", FillTarget<&Dialog::button>},
    {"Title", FillText<&Dialog::title>},
    {"Mode", FillTarget<&Dialog::mode>},
    {"Directory", FillText<&Dialog::directory>},
    {"List", FillList},
    {"NewVar", FillTarget<&Dialog::newVar>},
    {"ReturnVar", FillTarget<&Dialog::newVar>},
    {"Units", FillUnit},
    {"Title2", FillText<&Dialog::title2>},
    {"Label1", FillTextOf<&Dialog::labels, 0>},
    {"Label2", FillTextOf<&Dialog::labels, 1>},
    {"Label3", FillTextOf<&Dialog::labels, 2>},
    {"Button3Label", FillTextOf<&Dialog::buttons, 0>},
    {"Button4Label", FillTextOf<&Dialog::buttons, 1>},
    {"Edit1", FillEdit<0>},
    {"Edit2", FillEdit<1>},
    {"Edit3", FillEdit<2>},
    {"CheckBox1", FillBox<0>},
    {"CheckBox2", FillBox<1>},
    {"CheckBox3", FillBox<2>},
    {"CheckBox4", FillBox<3>},
    {"CheckBox1Label", FillTextOf<&Dialog::boxLabels, 0>},
    {"CheckBox2Label", FillTextOf<&Dialog::boxLabels, 1>},
    {"CheckBox3Label", FillTextOf<&Dialog::boxLabels, 2>},
    {"CheckBox4Label", FillTextOf<&Dialog::boxLabels, 3>},
    {"ReturnIndex", FillTarget<&Dialog::index>},
    {"Caption", FillText<&Dialog::caption>},
    {"CheckDir", FillField<GetArgAsSwitch, &Dialog::checksDirectory>},
    {"FormatStr", FillText<&Dialog::filter>},
    {"FormatString", FillText<&Dialog::filter>},
};

bool AsksWithoutMode(ZymCommand* command) {
    return FindTarget<&Dialog::button>(command, Options) &&
           !FindTarget<&Dialog::mode>(command, Options);
}

// What depends on the type of the dialog.
int32_t Complete(THRSTR* run, ZymCommand* command, Dialog& dialog) {
    if (dialog.type == Alert) dialog.modeCode = Note;
    const bool hasMode = dialog.type == Alert || dialog.type == ChooseFile;
    if (dialog.mode && hasMode) {
        uint32_t found = 0;
        dialog.modeCode = LookupCodeByName(dialog.type == Alert ? AlertStyles : FileModes,
                                           dialog.mode->value.c_str(), &found);
        if (!found) return InvalidOption(run, command, *dialog.mode);
    }
    if (!dialog.title)
        dialog.title.reset(StrDup(dialog.type == ChooseFile  ? "Select File"
                                  : dialog.type == ScrollBox ? "Select Item"
                                                             : "Enter Data"));
    int32_t status = 0;
    if (dialog.type != ScrollBox) {
        if (dialog.initial) dialog.text.reset(GetArgAsString(run, dialog.initial, &status));
        if (!dialog.text) dialog.text.reset(StrDup(""));
        return status;
    }
    if (dialog.initial) dialog.initialItem = GetArgAsInt(run, dialog.initial, &status);
    if (!dialog.list.record.count) InsertIntoList(dialog.list.record, "<EMPTY LIST>");
    if (dialog.initialItem > static_cast<int32_t>(dialog.list.record.count))
        dialog.initialItem = -1;
    return status;
}

// ---- Dialogs: each puts its answer there, and gives the entered value to its variable ----

int32_t AnswerOf(int32_t answer) {
    return HostError() || answer ? Cancelled : 0;
}
int32_t Give(THRSTR* run, const ZymCommandOption* target, int32_t answer, const Value& value) {
    return target && !answer && !HostError() ? AssignToExprTarget(run, target, value) : 0;
}

int32_t AskForInteger(THRSTR* run, Dialog& dialog, int32_t* answer) {
    int32_t value = 0;
    *answer = AnswerOf(ConvPromptInt(&value, dialog.title.get(), dialog.text.get()));
    return Give(run, dialog.newVar, *answer, Value(value));
}
int32_t AskForMetric(THRSTR* run, Dialog& dialog, int32_t* answer) {
    HostMetric value = 0;
    *answer =
        AnswerOf(ConvPromptMetric(&value, dialog.title.get(), dialog.text.get(), dialog.unit));
    return Give(run, dialog.newVar, *answer, Value::Metric(value));
}
int32_t AskForString(THRSTR* run, Dialog& dialog, int32_t* answer) {
    char* typed = nullptr;
    *answer = AnswerOf(ConvPromptString(&typed, dialog.title.get(), dialog.text.get()));
    const HeapText text(typed);
    return Give(run, dialog.newVar, *answer, Value(text.get()));
}
int32_t ShowAlert(THRSTR*, Dialog& dialog, int32_t* answer) {
    *answer = ConvAlert(dialog.text.get(), dialog.modeCode);
    *answer = HostError() ? Cancelled : MapAlertAnswer(dialog.modeCode, *answer);
    return 0;
}
int32_t ShowFileChooser(THRSTR* run, Dialog& dialog, int32_t* answer) {
    const char* wanted = dialog.directory.get();
    const bool isUsed = wanted && (!dialog.checksDirectory || !*wanted || ConvPathExists(wanted));
    const HeapText own(isUsed ? nullptr : ConvGetClientDirectory());
    HostSetError(0);
    char* path = nullptr;
    *answer = AnswerOf(ConvChooseFile(&path, dialog.title.get(), isUsed ? wanted : own.get(),
                                      dialog.text.get(), dialog.modeCode, "", dialog.filter.get()));
    const HeapText chosen(path);
    return Give(run, dialog.newVar, *answer, Value(chosen.get()));
}
int32_t ShowScrollBox(THRSTR* run, Dialog& dialog, int32_t* answer) {
    const HostStringList& items = dialog.list.record;
    const int32_t initialIndex = dialog.initialItem - 1;
    const char* caption = dialog.caption ? dialog.caption.get() : "Scroll Box";
    int32_t index = 0;
    if (RunScrollBoxScript(run, dialog.title.get(), caption, items, initialIndex, &index, answer) <
        0)
        *answer = ConvScrollBox(&index, dialog.title.get(), items, initialIndex);
    *answer = AnswerOf(*answer);
    int32_t status = Give(run, dialog.index, *answer, Value(index + 1));
    if (index >= 0 && static_cast<uint32_t>(index) < items.count)
        KeepFirstFailure(status, Give(run, dialog.newVar, *answer, Value(items.items[index])));
    return status;
}
int32_t ShowMultiEdit(THRSTR* run, Dialog& dialog, int32_t* answer) {
    MultiEditDialog shown{};
    shown.caption = dialog.title.get();
    shown.title = dialog.title2.get();
    const auto showAll = [](const auto& texts, auto& into) {
        for (size_t i = 0; i < std::size(texts); ++i) into[i] = texts[i].get();
    };
    showAll(dialog.labels, shown.labels);
    showAll(dialog.edits, shown.edits);
    showAll(dialog.buttons, shown.buttons);
    showAll(dialog.boxLabels, shown.boxLabels);
    std::ranges::copy(dialog.boxes, shown.boxes);
    *answer = RunMultiEditScript(run, shown);
    if (*answer == 1) return 0;
    int32_t status = 0;
    for (size_t i = 0; i < std::size(shown.texts); ++i)
        if (dialog.editTargets[i])
            KeepFirstFailure(status,
                             AssignToExprTarget(run, dialog.editTargets[i], Value(shown.texts[i])));
    for (size_t i = 0; i < std::size(shown.boxes); ++i)
        if (dialog.boxTargets[i])
            KeepFirstFailure(status, SetVarAsInt(run, dialog.boxTargets[i], shown.boxes[i] == 1));
    return status;
}

constexpr int32_t (*Dialogs[])(THRSTR* run, Dialog& dialog, int32_t* answer) = {
    AskForInteger,   AskForMetric,  AskForString,  ShowAlert,
    ShowFileChooser, ShowScrollBox, ShowMultiEdit,
};

int32_t Show(THRSTR* run, ZymCommand* command, int32_t* answer) {
    Dialog dialog;
    int32_t status = FillFromOptions(run, command, Options, dialog, nullptr);
    if (!status) status = Complete(run, command, dialog);
    if (status) return status;
    HostSetError(0);
    return Dialogs[dialog.type - 1](run, dialog, answer);
}

}  // namespace

int32_t ExecDialogBoxCommand(THRSTR* run, ZymCommand* command) {
    int32_t answer = Cancelled;
    int32_t status = Show(run, command, &answer);
    if (const ZymCommandOption* button = FindTarget<&Dialog::button>(command, Options))
        KeepFirstFailure(status, SetVarAsInt(run, button, status ? Cancelled : answer));
    return status;
}
