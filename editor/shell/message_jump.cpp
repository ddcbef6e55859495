/*
 * Takes the user from a printed message in the output pane to the place it names. JumpToMessage
 * finds a message line, marks it, decodes it, opens its file and shows the line there; it stops
 * when there is no message, no place in it, or a file that can't be opened. FindMessage starts
 * from the output pane's caret, and JumpToMessage moves that caret to the line found, so repeated
 * jumps walk through the messages and wrap round at the ends.
 */
#include "editor/shell/message_jump.h"

#include "base/ascii_case.h"
#include "base/numbers.h"
#include "base/utilities.h"
#include "editor/core/zed_ovoved.h"
#include "editor/files/documents.h"
#include "editor/pane/markers.h"
#include "editor/pane/pane_styles.h"
#include "editor/pane/pane_text.h"
#include "editor/tools/command_queue.h"
#include "editor/tools/message_place.h"

namespace {

constexpr int32_t CtagsStyle = 9;
constexpr int32_t SmallRectangle = 3, Circle = 0;  // shapes of markers

int32_t StyleOfLine(const Pane& output, int32_t line) {
    return static_cast<int32_t>(output.Send(SCI_GETSTYLEAT, LineStart(output, line)));
}

// Much of what is printed is no message, and the component can't tell the engine's from the rest.
bool HasPlace(const Pane& output, int32_t line) {
    // Styles other than the default are taken at their word. A line in the default style has to
    // decode to a line number, which keeps plain output out of the search.
    const int32_t style = StyleOfLine(output, line);
    return style != MessageStyle::Default ||
           DecodeMessageLine(GetPaneLine(output, line), style).line >= 0;
}

// The message's line, or -1.
int32_t FindMessage(const Pane& output, int32_t direction) {
    // The component styles only what it has shown.
    output.Send(SCI_COLOURISE, 0, intptr_t{-1});
    const int32_t count = static_cast<int32_t>(output.Send(SCI_GETLINECOUNT));
    const int32_t current = LineOfPosition(output, GetSelectionRange(output).start);
    // Here the style alone decides, so the line may still name no place; JumpToMessage checks
    // place.line for that.
    if (direction == 0) return IsMessageStyle(StyleOfLine(output, current)) ? current : -1;
    for (int32_t line = current;;) {
        line = (line + direction + count) % count;
        // The walk is back at its start, so a message under the caret isn't found again, even when
        // it is the sole one.
        if (line == current) return -1;
        if (IsMessageStyle(StyleOfLine(output, line)) && HasPlace(output, line)) return line;
    }
}

void MarkLine(const ZedOVOved& editor, const Pane& pane, int32_t shape, int32_t line) {
    // Red is the lowest byte: 0x7F is red 127, and 0xFFFF is red and green in full.
    constexpr uint32_t DarkRed = 0x7F, Yellow = 0xFFFF;
    pane.Send(SCI_MARKERDEFINE, ErrorLineMarker, intptr_t{shape});
    pane.Send(SCI_MARKERSETFORE, ErrorLineMarker,
              intptr_t{ColourSetting(editor, "error.marker.fore", DarkRed)});
    pane.Send(SCI_MARKERSETBACK, ErrorLineMarker,
              intptr_t{ColourSetting(editor, "error.marker.back", Yellow)});
    AddMarker(pane, ErrorLineMarker, line);
}

// ---- The file ----

// Where tools were run, where the current file is, and among the open files.
FilePath FindFileForMessage(const ZedOVOved& editor, const FilePath& name) {
    // The first directory that has the file wins. After that a buffer with the same file name will
    // do, whatever its directory.
    for (const FilePath& directory :
         {editor.commands->directoryAtExecution, editor.commands->directoryForExecution,
          editor.currentPath.DirectoryPart(), FilePath()}) {
        const FilePath path(directory, name);
        if (path.Exists()) return path.AbsoluteForm();
    }
    for (int32_t i = 0; i < editor.buffers.Length(); ++i)
        if (editor.buffers[i].path.NamePart().SamePathAs(name.NamePart()))
            return editor.buffers[i].path;
    return {};
}

// False when there is such a file, but it can't be shown.
bool ShowFile(ZedOVOved& editor, const FilePath& name) {
    const FilePath shown = editor.currentPath.NamePart();
    // The message's name is compared whole, so one with a directory goes through the search even
    // when it means the current file.
    if (!name.HasPath() || EqualAsciiNoCase(name.Text(), shown.Text())) return true;
    const FilePath path = FindFileForMessage(editor, name);
    // A file that is found nowhere counts as shown, and the line is then marked in the current
    // one.
    if (!path.HasPath()) return true;
    if (!editor.OpenDocument(path)) return false;
    ReloadIfChanged(editor);
    return true;
}

// ---- The line ----

// A tags file gives a number, or the text of the line.
int32_t LineOfTag(ZedOVOved& editor, int32_t otherwise) {
    editor.panes.output.Send(SCI_GRABFOCUS);
    const std::string address = ReadTagAddressAfterSelection(editor);
    if (address.empty()) return otherwise;
    if (const int32_t number = ParseInteger(address.c_str()); number >= 1) return number - 1;
    const Pane& pane = editor.panes.editor;
    pane.Send(SCI_SETTARGETRANGE, 0, intptr_t{DocumentLength(pane)});
    pane.Send(SCI_SETSEARCHFLAGS, SCFIND_MATCHCASE);
    const intptr_t found = pane.Send(SCI_SEARCHINTARGET, address.size(), address.c_str());
    return found < 0 ? otherwise : LineOfPosition(pane, static_cast<int32_t>(found));
}

void ShowPlace(ZedOVOved& editor, int32_t line, int32_t column) {
    const Pane& pane = editor.panes.editor;
    RemoveAllMarkers(pane, ErrorLineMarker);
    MarkLine(editor, pane, Circle, line);
    int32_t start = LineStart(pane, line);
    const int32_t next = LineStart(pane, line + 1);
    if (column >= 0)
        start = static_cast<int32_t>(pane.Send(SCI_FINDCOLUMN, line, intptr_t{column}));
    RevealRange(editor, start, start, true);
    // With the setting at 1 the selection reaches from the place to the start of the next line;
    // otherwise both its ends are start, a bare caret.
    const bool selects = editor.EditorProperties.LookupNumber("error.select.line") == 1;
    SetSelectionRange(pane, selects ? next : start, start);
}

}  // namespace

void JumpToMessage(ZedOVOved& editor, int32_t direction) {
    const Pane& output = editor.panes.output;
    const int32_t line = FindMessage(output, direction);
    if (line < 0) return;
    // For the component, -1 means the markers of all numbers, so the mark of the last jump goes.
    output.Send(SCI_MARKERDELETEALL, static_cast<uintptr_t>(-1));
    MarkLine(editor, output, SmallRectangle, line);
    const int32_t start = LineStart(output, line);
    SetSelectionRange(output, start, start);

    std::string text = GetPaneLine(output, line);
    const int32_t style = StyleOfLine(output, line);
    const MessagePlace place = DecodeMessageLine(text, style);
    if (place.line < 0 || !ShowFile(editor, place.file)) return;
    // LineOfTag searches the editor pane, so it has to come after ShowFile. It also depends on the
    // selection set in the output pane above.
    ShowPlace(editor, style == CtagsStyle ? LineOfTag(editor, place.line) : place.line,
              place.column);

    ReplaceCharInPlace(text.data(), '\t', ' ');
    editor.EditorProperties.DefineText("CurrentMessage", text);
    editor.UpdateStatusBar(false);
    // LineOfTag may have moved the focus to the output pane.
    editor.panes.editor.Send(SCI_GRABFOCUS);
}
