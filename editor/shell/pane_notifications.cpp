// What the panes tell, handed on to the features that care.
#include "base/windows_api.h"
#include "editor/extensions/extension.h"
#include "editor/files/buffers.h"
#include "editor/pane/braces.h"
#include "editor/pane/call_tips.h"
#include "editor/pane/find.h"
#include "editor/pane/folding.h"
#include "editor/pane/macros.h"
#include "editor/pane/markers.h"
#include "editor/pane/pane_lexer.h"
#include "editor/pane/pane_text.h"
#include "editor/pane/typing.h"
#include "editor/settings/command_names.h"
#include "editor/shell/message_jump.h"
#include "editor/shell/zaroz_win.h"
#include "editor/tools/command_queue.h"

namespace {

// An extension that answers true takes over the dirty flag; the title and the buffers menu are
// brought up to date either way.
void HandleSavePoint(ZarOZWin& editor, bool left) {
    if (!editor.Tell(left ? &Extension::SavePointLeft : &Extension::SavePointReached)) {
        OpenBuffer& buffer = editor.buffers.ShownBuffer();
        // Getting back to the save point doesn't make a buffer clean when changedForGood is set.
        buffer.dirty = left || buffer.changedForGood;
        // A script would run as the file has it, and not as it is shown.
        if (!buffer.dirty && buffer.KeepsOldText())
            PostMessageW(editor.window, WM_COMMAND, IDM_ACTIVATE, true);
    }
    editor.UpdateWindowTitle();
    RebuildBuffersMenu(editor);
}

constexpr int TextChange = SC_MOD_INSERTTEXT | SC_MOD_DELETETEXT;

// The commands are for the pane that has the focus.
void ShowWhatCanBeUndone(ZarOZWin& editor, const Pane& changed, int modification) {
    // Modifications that neither change text nor end an undo or redo, such as a change of folds,
    // leave both menu entries as they are.
    if (!(modification & (TextChange | SC_LASTSTEPINUNDOREDO))) return;
    if (&changed != &editor.panes.Focused()) return;
    editor.EnableMenuEntry(IDM_UNDO, changed.Send(SCI_CANUNDO));
    editor.EnableMenuEntry(IDM_REDO, changed.Send(SCI_CANREDO));
}

void HandleModified(ZarOZWin& editor, const SCNotification& told) {
    // A reference, so the assignment below changes the state kept in the buffer, which
    // HandleUpdate reads later.
    FindMarks& marks = editor.buffers.ShownBuffer().findMarks;
    const bool isNew = !(told.modificationType & SC_LASTSTEPINUNDOREDO);
    if (isNew && told.modificationType & TextChange && marks == FindMarks::Marked)
        marks = FindMarks::TextChangedSince;
    // linesAdded is negative when lines were removed, so deletions count, too.
    if (told.linesAdded) ++breakpointRevision;
    if (told.linesAdded && editor.options.lineNumbers && editor.options.lineNumbersExpand)
        UpdateLineNumberMargin(editor);
    if (told.modificationType & SC_MOD_CHANGEFOLD)
        HandleFoldChanged(editor, static_cast<int32_t>(told.line), told.foldLevelNow,
                          told.foldLevelPrev);
}

// The tool gets the bytes that the pane holds.
void TypeIntoTool(ZarOZWin& editor, int32_t character) {
    // ASCII goes on as one byte. Other characters may take several, so they are read back from the
    // pane, where the caret stands behind the new character: "é" in UTF-8 gives the two bytes C3
    // A9.
    if (character < 0x80) return editor.commands->TypeIntoTool(static_cast<char>(character));
    const Pane& pane = editor.panes.output;
    const int32_t caret = static_cast<int32_t>(pane.Send(SCI_GETCURRENTPOS));
    const int32_t start = static_cast<int32_t>(pane.Send(SCI_POSITIONBEFORE, caret));
    for (const char byte : GetPaneRange(pane, start, caret)) editor.commands->TypeIntoTool(byte);
}

// An extension that answers true replaces the work on braces, status bar and clipboard commands,
// but not the clearing of find marks.
void HandleUpdate(ZarOZWin& editor, const Pane& pane) {
    if (!editor.Tell(&Extension::UpdatedUI)) {
        HighlightBraces(editor, pane);
        if (&pane == &editor.panes.editor) editor.UpdateStatusBar(false);
        editor.UpdateClipboardCommandStates();
    }
    // HandleModified just notes the change. The marks go here, once the modification is over,
    // because the component forbids changing the document while it reports SCN_MODIFIED.
    if (editor.buffers.ShownBuffer().findMarks == FindMarks::TextChangedSince)
        ClearFindMarks(editor);
}

void ShowWordTip(ZarOZWin& editor, int32_t position) {
    // The component gives -1 when the mouse rests away from the text.
    if (position < 0) return;
    const Pane& pane = editor.panes.editor;
    TextRange range{position, position};
    const std::string word = GrabExtendedRange(editor, pane, range, IsWordCharForSelection, true);
    if (!word.empty()) pane.Send(SCI_CALLTIPSHOW, range.start, word.c_str());
}

}  // namespace

void ZarOZWin::HandlePaneFocus(int32_t pane, int32_t notification) {
    // Losing the focus leaves focusedPane as it is, so it still names the pane that had the focus
    // last.
    if (notification == SCEN_SETFOCUS) focusedPane = panes.ById(pane).Window();
    if (notification == SCEN_SETFOCUS || notification == SCEN_KILLFOCUS) UpdateCommandStates();
}

// Sorts the notifications of both panes. Where Tell asks an extension first, true from it keeps
// the built-in reaction from running; the tests of fromEditor hold back what makes sense for the
// source text alone.
void ZarOZWin::HandlePaneNotification(const SCNotification& told) {
    const bool fromEditor = told.nmhdr.idFrom == IDM_SRCWIN;
    const Pane& pane = fromEditor ? panes.editor : panes.output;
    const int32_t position = static_cast<int32_t>(told.position);
    switch (told.nmhdr.code) {
        case SCN_STYLENEEDED:
            // The output pane is styled by a lexer of the component, which ApplyLanguage sets.
            if (!fromEditor) break;
            // Both branches serve the container lexer, which ApplyLanguage chooses when there is
            // no language or when the lexer object does the styling itself.
            if (language.empty())
                StyleByExtension(*this, position);
            else
                lexer->StyleNeeded(pane, position);
            break;
        case SCN_CHARADDED:
            // The tool gets the character before extensions are asked, so their answer can't hold
            // it back.
            if (!fromEditor) TypeIntoTool(*this, told.ch);
            if (Tell(&Extension::CharAdded, told.ch)) break;
            if (fromEditor)
                HandleCharAdded(*this, told.ch);
            else
                HandleOutputCharAdded(*this, told.ch);
            break;
        case SCN_SAVEPOINTREACHED:
        case SCN_SAVEPOINTLEFT:
            if (fromEditor) HandleSavePoint(*this, told.nmhdr.code == SCN_SAVEPOINTLEFT);
            break;
        case SCN_DOUBLECLICK:
            // Tell stands first in the test, so extensions hear of double clicks in both panes.
            // Direction 0 takes the message under the caret.
            if (!Tell(&Extension::DoubleClicked) && !fromEditor) JumpToMessage(*this, 0);
            break;
        case SCN_UPDATEUI:
            HandleUpdate(*this, pane);
            break;
        case SCN_MODIFIED:
            ShowWhatCanBeUndone(*this, pane, told.modificationType);
            if (fromEditor) HandleModified(*this, told);
            break;
        case SCN_MARGINCLICK:
            // Margin 2 is the fold margin that ApplyFolding sets up.
            if (!Tell(&Extension::MarginClicked) && fromEditor && told.margin == 2)
                HandleMarginClick(*this, position, told.modifiers);
            break;
        case SCN_MACRORECORD:
            if (fromEditor) RecordMacroStep(*this, told);
            break;
        case SCN_USERLISTSELECTION:
            // Numbers above MacroListType are lists of extensions; lower ones are passed over.
            if (told.listType == MacroListType)
                PlayChosenMacro(*this, told.text);
            else if (told.listType > MacroListType)
                Tell(&Extension::UserListSelected, told.listType, told.text);
            break;
        case SCN_NEEDSHOWN:
            RevealRange(*this, position, position + static_cast<int32_t>(told.length), false);
            break;
        case SCN_DWELLSTART:
            // ShowWordTip reads the editor pane, the one for which PaneNumbers sets a dwell time.
            ShowWordTip(*this, position);
            break;
        case SCN_DWELLEND:
            panes.editor.Send(SCI_CALLTIPCANCEL);
            break;
        case SCN_ZOOM:
            UpdateLineNumberMargin(*this);
            break;
        case SCN_CALLTIPCLICK:
            HandleCallTipClick(*this, position);
            break;
    }
}
