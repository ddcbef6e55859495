/*
 * Links the macro recorder of the component with an extension. Recording turns each notification
 * into a line of text and passes it on. For playing, the extension gets a name, and
 * PerformMacroStep takes single steps, splits them up and performs or answers them. One table,
 * RecordedMessages, serves both ways: it tells what kind of argument belongs to a message, and it
 * limits what a step may perform. A second list holds the questions that a step may ask.
 */
#include "editor/pane/macros.h"

#include <algorithm>
#include <cstdlib>

#include "base/windows_api.h"
#include "editor/core/zed_ovoved.h"
#include "editor/extensions/extension.h"
#include "editor/pane/pane_text.h"
#include "editor/settings/command_names.h"

namespace {

// LengthAndText is for messages whose number is the length of the text. With Text the number isn't
// a length, but a position, for example.
enum class Arguments { None, Number, Text, LengthAndText };

// What the component records.
struct RecordedMessage {
    uint32_t first, last;
    Arguments arguments;
};
constexpr RecordedMessage RecordedMessages[] = {
    {SCI_ADDTEXT, SCI_ADDTEXT, Arguments::LengthAndText},
    {SCI_INSERTTEXT, SCI_INSERTTEXT, Arguments::Text},
    {SCI_CLEARALL, SCI_CLEARALL, Arguments::None},
    {SCI_SELECTALL, SCI_SELECTALL, Arguments::None},
    {SCI_GOTOLINE, SCI_GOTOPOS, Arguments::Number},
    {SCI_REPLACESEL, SCI_REPLACESEL, Arguments::Text},
    {SCI_CUT, SCI_CLEAR, Arguments::None},
    {SCI_APPENDTEXT, SCI_APPENDTEXT, Arguments::LengthAndText},
    {2300, 2332, Arguments::None},  // the commands of keys, without zooming
    {2335, 2349, Arguments::None},
    {2354, 2354, Arguments::None},
    {2366, 2366, Arguments::None},  // the start of a search, which goes on with flags and a text
    {2367, 2368, Arguments::Text},
    {2390, 2393, Arguments::None},
    {2395, 2396, Arguments::None},
    {2404, 2404, Arguments::None},
    {2413, 2416, Arguments::None},
    {SCI_SETSELECTIONMODE, SCI_SETSELECTIONMODE, Arguments::Number},
    {2426, 2442, Arguments::None},
    {2450, 2455, Arguments::None},
    {2469, 2469, Arguments::None},
    {2518, 2519, Arguments::None},
    {2619, 2621, Arguments::None},
    {2628, 2629, Arguments::None},
    {2652, 2653, Arguments::None},
};

// Null means that the message has no row: recording then leaves out its text, and Repeat sends
// nothing.
const RecordedMessage* FindRecorded(uint32_t message) {
    const auto row = std::ranges::find_if(RecordedMessages, [&](const RecordedMessage& each) {
        return message >= each.first && message <= each.last;
    });
    return row == std::end(RecordedMessages) ? nullptr : row;
}

// They take up to two numbers, and answer with one.
constexpr uint32_t Questions[] = {SCI_GETLENGTH,
                                  SCI_GETCHARAT,
                                  SCI_GETCURRENTPOS,
                                  SCI_GETANCHOR,
                                  SCI_GETSTYLEAT,
                                  SCI_CANREDO,
                                  SCI_GETVIEWWS,
                                  SCI_POSITIONFROMPOINT,
                                  SCI_GETENDSTYLED,
                                  SCI_GETEOLMODE,
                                  SCI_MARKERGET,
                                  SCI_MARKERNEXT,
                                  SCI_MARKERPREVIOUS,
                                  SCI_GETTABWIDTH,
                                  SCI_GETINDENT,
                                  SCI_GETUSETABS,
                                  SCI_GETLINEINDENTATION,
                                  SCI_GETLINEINDENTPOSITION,
                                  SCI_GETCOLUMN,
                                  SCI_GETLINEENDPOSITION,
                                  SCI_GETCODEPAGE,
                                  SCI_GETREADONLY,
                                  SCI_GETSELECTIONSTART,
                                  SCI_GETSELECTIONEND,
                                  SCI_GETFIRSTVISIBLELINE,
                                  SCI_GETLINECOUNT,
                                  SCI_GETMODIFY,
                                  SCI_POINTXFROMPOSITION,
                                  SCI_POINTYFROMPOSITION,
                                  SCI_LINEFROMPOSITION,
                                  SCI_POSITIONFROMLINE,
                                  SCI_CANPASTE,
                                  SCI_CANUNDO,
                                  SCI_GETTEXTLENGTH,
                                  SCI_GETOVERTYPE,
                                  SCI_VISIBLEFROMDOCLINE,
                                  SCI_DOCLINEFROMVISIBLE,
                                  SCI_GETFOLDLEVEL,
                                  SCI_GETLASTCHILD,
                                  SCI_GETFOLDPARENT,
                                  SCI_GETLINEVISIBLE,
                                  SCI_GETFOLDEXPANDED,
                                  SCI_WORDSTARTPOSITION,
                                  SCI_WORDENDPOSITION,
                                  SCI_GETWRAPMODE,
                                  SCI_LINELENGTH,
                                  SCI_BRACEMATCH,
                                  SCI_GETVIEWEOL,
                                  SCI_LINESONSCREEN,
                                  SCI_SELECTIONISRECTANGLE,
                                  SCI_GETZOOM,
                                  SCI_GETXOFFSET,
                                  SCI_POSITIONBEFORE,
                                  SCI_POSITIONAFTER,
                                  SCI_GETSELECTIONMODE,
                                  SCI_GETLINESELSTARTPOSITION,
                                  SCI_GETLINESELENDPOSITION,
                                  SCI_FINDCOLUMN};

constexpr uint32_t FormerGoToLine = 92024;  // in older macros

// Cuts the next field off the front and moves the view behind the semicolon: "2170;0;1;text" gives
// "2170" and leaves "0;1;text". When nothing is left it gives empty fields, which read as the
// number 0.
std::string_view TakeField(std::string_view& step) {
    const size_t end = std::min(step.find(';'), step.size());
    const std::string_view field = step.substr(0, end);
    step.remove_prefix(std::min(end + 1, step.size()));
    return field;
}

int32_t NumberIn(std::string_view field) {
    return atoi(std::string(field).c_str());
}
int32_t ReadNumberField(std::string_view& step) {
    return NumberIn(TakeField(step));
}

}  // namespace

// ---- Recording ----

void StartMacroRecording(ZedOVOved& editor) {
    // Set before the component starts to tell of steps, and taken back in StopMacroRecording only
    // after it was told to stop, so the flag covers the whole recording.
    editor.macros->recording = true;
    editor.UpdateCommandStates();
    editor.panes.editor.Send(SCI_STARTRECORD);
}

void RecordMacroStep(ZedOVOved& editor, const SCNotification& told) {
    const RecordedMessage* row = FindRecorded(told.message);
    // This is an address only for messages with a text. For others it can be a plain number, so it
    // isn't followed unless the row says so.
    const auto text = reinterpret_cast<const char*>(told.lParam);
    std::string step =
        std::to_string(told.message) + ";" + std::to_string(static_cast<int32_t>(told.wParam));
    // Three added letters become "2001;3;1;abc". SCI_ADDTEXT promises no zero at the end, so there
    // the length decides how much is read.
    if (text && row && row->arguments == Arguments::Text)
        step += std::string(";1;") + text;
    else if (text && row && row->arguments == Arguments::LengthAndText)
        step += ";1;" + std::string(text, told.wParam);
    else
        step += ";0;";
    editor.Tell(&Extension::MacroEvent, "macro:record", step);
}

void StopMacroRecording(ZedOVOved& editor) {
    editor.panes.editor.Send(SCI_STOPRECORD);
    editor.Tell(&Extension::MacroEvent, "macro:stoprecord", "");
    editor.macros->recording = false;
    editor.UpdateCommandStates();
}

// ---- Playing ----

void RequestMacroList(ZedOVOved& editor) {
    editor.Tell(&Extension::MacroEvent, "macro:getlist", "");
}

void ShowMacroList(ZedOVOved& editor, const std::string& words) {
    if (!words.empty()) editor.panes.editor.Send(SCI_USERLISTSHOW, MacroListType, words.c_str());
}

// The list is still closing, and the macro may close the editor.
void PlayChosenMacro(ZedOVOved& editor, const std::string& name) {
    if (name.empty() || !editor.extension) return;
    // The posted command carries no name, so PlayMacro finds it here.
    editor.macros->current = name;
    PostMessageW(GetAncestor(editor.panes.editor.Window(), GA_ROOT), WM_COMMAND, IDM_MACROPLAY, 0);
}

void PlayMacro(ZedOVOved& editor) {
    editor.Tell(&Extension::MacroEvent, "macro:run", editor.macros->current);
}

// ---- Single steps ----

namespace {

std::string SelectedText(const Pane& pane) {
    // The first call just tells the length. One byte more leaves room for the closing zero, and
    // the return through c_str() drops what is left over.
    std::string text(pane.Send(SCI_GETSELTEXT) + 1, '\0');
    pane.Send(SCI_GETSELTEXT, 0, static_cast<const char*>(text.data()));
    return text.c_str();
}

std::string WholeLine(const Pane& pane, int32_t line) {
    const int32_t start = LineStart(pane, line);
    return GetPaneRange(pane, start, start + static_cast<int32_t>(pane.Send(SCI_LINELENGTH, line)));
}

// These messages would want the address of a buffer, which a step can't give, so the text is
// fetched here. For another message the answer is empty.
std::string AskForText(const Pane& pane, uint32_t message, int32_t number) {
    switch (message) {
        case SCI_GETSELTEXT:
            return SelectedText(pane);
        case SCI_GETCURLINE:
            return WholeLine(pane, CaretLine(pane));
        case SCI_GETLINE:
            return WholeLine(pane, number);
        case SCI_GETTEXT:
            return GetPaneRange(pane, 0, DocumentLength(pane));
        default:
            return "";
    }
}

// Arguments are sent as the row says and not as the step says: a message without arguments gets
// none, and one that needs a text isn't sent without it.
intptr_t Repeat(const Pane& pane, uint32_t message, int32_t number, const std::string* text) {
    const RecordedMessage* row = FindRecorded(message);
    if (!row) return 0;
    switch (row->arguments) {
        case Arguments::None:
            return pane.Send(message);
        case Arguments::Number:
            return pane.Send(message, number);
        case Arguments::LengthAndText:
            // The length is taken from the text itself, whatever number the step gave, so the
            // component doesn't read beyond its end.
            return text ? pane.Send(message, text->size(), text->c_str()) : 0;
        case Arguments::Text:
            // A position from outside is brought into the document: with 100 bytes, 500 becomes
            // 100 and -5 becomes 0.
            if (message == SCI_INSERTTEXT) number = std::clamp(number, 0, DocumentLength(pane));
            return text ? pane.Send(message, number, text->c_str()) : 0;
    }
    return 0;
}

}  // namespace

void PerformMacroStep(ZedOVOved& editor, std::string_view step) {
    const Pane& pane = editor.panes.editor;
    uint32_t message = ReadNumberField(step);
    // The older number has no row of its own, so it has to be replaced before the lookup.
    if (message == FormerGoToLine) message = SCI_GOTOLINE;
    // The padding lets all three kinds be read even when the field is short or empty. A kind that
    // isn't given counts as 0, which means no answer or no argument.
    const std::string kinds = std::string(TakeField(step)) + "000";
    const int32_t number = ReadNumberField(step);
    // Whatever remains is the second argument, semicolons included, copied so that it ends with a
    // zero.
    const std::string rest(step);

    std::string answer;
    if (kinds[0] == 'S') {
        answer = "stringinfo:" + AskForText(pane, message, number);
    } else {
        // The list of questions matters only when an answer is wanted. "2008;I00;0;" asks for the
        // caret's position and may be answered with "intinfo:57". A message that isn't in the list
        // goes to Repeat, which holds it against its own table.
        const bool asks = kinds[0] != '0' && std::ranges::count(Questions, message);
        const intptr_t result =
            asks ? pane.Send(message, number, intptr_t{kinds[2] == 'I' ? NumberIn(rest) : 0})
                 : Repeat(pane, message, number, kinds[2] == 'S' ? &rest : nullptr);
        if (kinds[0] == '0') return;
        answer = "intinfo:" + (kinds[0] == 'I' ? std::to_string(result) : "");
    }
    editor.Tell(&Extension::MacroEvent, "macro", answer);
}
