// What the menus, keys, buttons and other programs can ask of the editor by a number, and when.
#include "base/windows_api.h"

#include <span>

#include "base/encoded_text.h"
#include "base/format.h"
#include "dialogs/ids.h"
#include "editor/dialogs/file_dialogs.h"
#include "editor/dialogs/printing.h"
#include "editor/dialogs/search_dialogs.h"
#include "editor/dialogs/small_dialogs.h"
#include "editor/files/buffer_encoding.h"
#include "editor/files/buffers.h"
#include "editor/files/documents.h"
#include "editor/files/property_commands.h"
#include "editor/files/recent_files.h"
#include "editor/files/saving.h"
#include "editor/pane/abbreviations.h"
#include "editor/pane/braces.h"
#include "editor/pane/call_tips.h"
#include "editor/pane/comments.h"
#include "editor/pane/completion.h"
#include "editor/pane/find.h"
#include "editor/pane/find_state.h"
#include "editor/pane/folding.h"
#include "editor/pane/macros.h"
#include "editor/pane/markers.h"
#include "editor/pane/pane_styles.h"
#include "editor/pane/pane_text.h"
#include "editor/pane/preprocessor.h"
#include "editor/settings/command_names.h"
#include "editor/shell/entry_points.h"
#include "editor/shell/message_jump.h"
#include "editor/shell/run_commands.h"
#include "editor/shell/tools_menu.h"
#include "editor/shell/zaroz_win.h"
#include "editor/tools/command_queue.h"
#include "editor/tools/tool_command.h"

namespace {

using Editor = ZarOZWin;

// ---- Whole ranges of commands ----

struct CommandRange {
    int32_t first, count;
    void (*run)(Editor& editor, int32_t index);
};

void ShowBuffer(Editor& editor, int32_t index) {
    SwitchToBuffer(editor, index);
    ReloadIfChanged(editor);
}

constexpr CommandRange Ranges[] = {
    {IDM_MRUFILE, RecentFiles::MostEntries, [](Editor& e, int32_t i) { OpenRecentEntry(e, i); }},
    {IDM_TOOLS, MostToolCommands, [](Editor& e, int32_t i) { RunToolCommand(e, i); }},
    {IDM_BUFFER, OpenBufferTable::MostBuffers, ShowBuffer},
    {IDM_IMPORT, PropertySets::MostImportedFiles,
     [](Editor& e, int32_t i) { OpenImportedFile(e, i); }},
};

// ---- Steps that take more than a line ----

void MakeNewFile(Editor& editor) {
    if (!EnsureRoomForBuffer(editor, true)) return;
    NewBuffer(editor);
    ApplyNewFileSettings(editor);
    editor.UpdateStatusBar(true);
}

void CloseCurrent(Editor& editor) {
    if (AskSaveIfDirty(editor, false) != IDCANCEL) CloseBuffer(editor);
}

// The order of use, or that of the tabs, or with one buffer only the files that were closed.
void ShowOtherFile(Editor& editor, int32_t step, bool byUse) {
    if (editor.buffers.IsSingle())
        return step > 0 ? CycleRecentForward(editor) : CycleRecentBackward(editor);
    if (byUse && editor.EditorProperties.LookupNumber("buffers.zorder.switching"))
        return ShowNextInUseOrder(editor, step);
    ShowNeighbour(editor, step);
}

void PasteAndGoDown(Editor& editor) {
    const Pane& pane = editor.panes.Focused();
    const intptr_t caret = pane.Send(SCI_GETCURRENTPOS);
    pane.Send(SCI_PASTE);
    pane.Send(SCI_SETCURRENTPOS, caret);
    pane.Send(SCI_CHARLEFT);
    pane.Send(SCI_LINEDOWN);
}

void ForSelection(Editor& editor, uint32_t message) {
    const Pane& pane = editor.SourcePane();
    if (!GetSelectionRange(pane).IsEmpty()) pane.Send(message);
}

void ChangeLines(Editor& editor, uint32_t message) {
    const Pane& pane = editor.panes.Focused();
    pane.Send(SCI_TARGETFROMSELECTION);
    pane.Send(message);
}

void ShowMargin(Editor& editor, int32_t margin, bool visible, int32_t width) {
    editor.panes.editor.Send(SCI_SETMARGINWIDTHN, margin, intptr_t{visible ? width : 0});
}

void SetWrap(const Pane& pane, bool on, int32_t style) {
    pane.Send(SCI_SETWRAPMODE, on ? style : 0);
}

template <int32_t Mode>
void SetEolMode(Editor& editor) {
    editor.panes.editor.Send(SCI_SETEOLMODE, Mode);
    editor.UpdateStatusBar(false);
}

void SwitchPane(Editor& editor) {
    if (editor.panes.output.HasFocus()) {
        editor.panes.editor.Send(SCI_GRABFOCUS);
    } else {
        editor.ShowOutputPane();
        editor.panes.output.Send(SCI_GRABFOCUS);
    }
}

void ToggleOnTop(Editor& editor) {
    editor.alwaysOnTop = !editor.alwaysOnTop;
    SetWindowPos(editor.window, editor.alwaysOnTop ? HWND_TOPMOST : HWND_NOTOPMOST, 0, 0, 0, 0,
                 SWP_NOMOVE | SWP_NOSIZE);
}

void Toggle(bool& flag) {
    flag = !flag;
}
void ToggleBar(Editor& editor, bool EditorOptions::*visible) {
    Toggle(editor.options.*visible);
    editor.LayoutMainWindow();
    editor.UpdateStatusBar(true);
}
void ToggleView(Editor& editor, uint32_t get, uint32_t set) {
    const Pane& pane = editor.panes.editor;
    pane.Send(set, !pane.Send(get));
}

void RunHelp(Editor& editor, const std::string& command, int32_t subsystem) {
    PublishSelectionProperties(editor);
    if (command.empty()) return;
    editor.commands->QueueCommand({.command = command, .subsystem = subsystem});
    editor.commands->PrepareExecution();
}

void ShowVersion(Editor& editor) {
    const auto [major, minor] = EditorEntryPoints::GetEditorVersion();
    ShowAboutDialog(editor, FormatText("%d.%d", major, minor));
}

void FindSelection(Editor& editor, bool reverse) {
    TakeSelectionAsFindText(editor, true);
    FindNext(editor, reverse, true);
}

void WithoutList(Editor& editor, void (*command)(ZedOVOved& editor)) {
    editor.panes.editor.Send(SCI_CANCEL);
    command(editor);
}

// ---- One row a command ----

struct Command {
    int32_t id;
    void (*run)(Editor& editor);
    // Null: always enabled, and never checked.
    bool (*enabled)(const Editor& editor) = nullptr;
    bool (*checked)(const Editor& editor) = nullptr;
};

bool IsPaused(const Editor& editor) {
    return editor.pausedRun;
}
bool IsNoToolRunning(const Editor& editor) {
    return !editor.toolRunning;
}
bool IsToolRunning(const Editor& editor) {
    return editor.toolRunning;
}
bool IsRecording(const Editor& editor) {
    return editor.macros->recording;
}
bool IsNotRecording(const Editor& editor) {
    return !editor.macros->recording;
}
bool IsWritable(const Editor& editor) {
    return !editor.readOnly;
}
bool IsDirty(const Editor& editor) {
    return editor.buffers.ShownBuffer().dirty;
}
// The debugger runs the file, so changes are saved before.
bool CanDebug(const Editor& editor) {
    return !editor.currentPath.IsUntitled() && !editor.toolRunning && !editor.pausedRun;
}
template <uint32_t Message>
bool Asks(const Editor& editor) {
    return editor.panes.editor.Send(Message);
}
template <uint32_t Message>
bool AsksFocused(const Editor& editor) {
    return editor.panes.Focused().Send(Message);
}
template <int32_t Mode>
bool HasEolMode(const Editor& editor) {
    return editor.panes.editor.Send(SCI_GETEOLMODE) == Mode;
}
template <int32_t Encoding>
bool HasEncoding(const Editor& editor) {
    return NamedEncoding(editor) == Encoding;
}
template <int32_t Encoding>
void SetEncoding(Editor& editor) {
    ChangeEncoding(editor, Encoding);
}
template <bool EditorOptions::*Flag>
bool Has(const Editor& editor) {
    return editor.options.*Flag;
}

// Keys and other programs ask for these when no run is paused, too.
template <void (PausedRun::*Command)()>
void Steer(Editor& editor) {
    if (editor.pausedRun) (editor.pausedRun->*Command)();
}
void RunToCaret(Editor& editor) {
    if (editor.pausedRun)
        editor.pausedRun->RunToLine(editor.currentPath, CaretLine(editor.panes.editor));
}

constexpr Command FileCommands[] = {
    {IDM_NEW, MakeNewFile},
    {IDM_OPEN, [](Editor& e) { e.ShowOpenDialog(e.currentPath.DirectoryPart()); }},
    {IDM_OPENSELECTED, [](Editor& e) { OpenSelectedName(e); }},
    {IDM_REVERT, [](Editor& e) { RevertFromDisk(e); }},
    {IDM_CLOSE, CloseCurrent},
    {IDM_SAVE, [](Editor& e) { SaveCurrent(e); }, IsDirty},
    {IDM_SAVEAS, [](Editor& e) { e.ShowSaveAsDialog(); }},
    {IDM_SAVEACOPY, [](Editor& e) { ShowSaveCopyDialog(e); }},
    {IDM_SAVEASHTML, [](Editor& e) { ShowExportDialog(e, ExportFormat::Html); }},
    {IDM_SAVEASRTF, [](Editor& e) { ShowExportDialog(e, ExportFormat::Rtf); }},
    {IDM_SAVEASPDF, [](Editor& e) { ShowExportDialog(e, ExportFormat::Pdf); }},
    {IDM_SAVEASTEX, [](Editor& e) { ShowExportDialog(e, ExportFormat::Tex); }},
    {IDM_SAVEASXML, [](Editor& e) { ShowExportDialog(e, ExportFormat::Xml); }},
    {IDM_PRINTSETUP, [](Editor& e) { ShowPageSetup(e); }},
    {IDM_PRINT, [](Editor& e) { PrintDocument(e, true); }},
    {IDM_LOADSESSION, [](Editor& e) { ShowLoadSessionDialog(e); }},
    {IDM_SAVESESSION, [](Editor& e) { ShowSaveSessionDialog(e); }},
    {IDM_QUIT, [](Editor& e) { e.CloseEditorWindow(); }},
    {IDM_ENCODING_DEFAULT, SetEncoding<BufferEncoding::WindowsCodePage>, nullptr,
     HasEncoding<BufferEncoding::WindowsCodePage>},
    {IDM_ENCODING_UCS2BE, SetEncoding<BufferEncoding::Utf16BigEndian>, nullptr,
     HasEncoding<BufferEncoding::Utf16BigEndian>},
    {IDM_ENCODING_UCS2LE, SetEncoding<BufferEncoding::Utf16LittleEndian>, nullptr,
     HasEncoding<BufferEncoding::Utf16LittleEndian>},
    {IDM_ENCODING_UTF8, SetEncoding<BufferEncoding::Utf8WithMark>, nullptr,
     HasEncoding<BufferEncoding::Utf8WithMark>},
    {IDM_ENCODING_UCOOKIE, SetEncoding<BufferEncoding::Utf8ByCookie>, nullptr,
     HasEncoding<BufferEncoding::Utf8ByCookie>},
};

constexpr Command EditCommands[] = {
    {IDM_UNDO, [](Editor& e) { e.SourcePane().Send(SCI_UNDO); }, AsksFocused<SCI_CANUNDO>},
    {IDM_REDO, [](Editor& e) { e.SourcePane().Send(SCI_REDO); }, AsksFocused<SCI_CANREDO>},
    {IDM_CUT, [](Editor& e) { ForSelection(e, SCI_CUT); }},
    {IDM_COPY, [](Editor& e) { ForSelection(e, SCI_COPY); }},
    {IDM_PASTE, [](Editor& e) { e.SourcePane().Send(SCI_PASTE); }},
    {IDM_CLEAR, [](Editor& e) { e.SourcePane().Send(SCI_CLEAR); }},
    {IDM_SELECTALL, [](Editor& e) { e.SourcePane().Send(SCI_SELECTALL); }},
    {IDM_PASTEANDDOWN, PasteAndGoDown},
    {IDM_COPYASRTF, [](Editor& e) { CopyAsRichText(e); }},
    {IDM_FIND, [](Editor& e) { e.ShowFindDialog(); }},
    {IDM_REPLACE, [](Editor& e) { ShowReplaceDialog(e); }},
    {IDM_FINDINFILES, [](Editor& e) { ShowFindInFilesDialog(e); }, IsNoToolRunning},
    {IDM_INCSEARCH, [](Editor& e) { e.ShowIncrementalSearch(); }},
    {IDM_GOTO, [](Editor& e) { ShowGoToLineDialog(e); }},
    {IDM_BOOKMARK_NEXT, [](Editor& e) { GoToNextBookmark(e, true, false); }},
    {IDM_BOOKMARK_PREV, [](Editor& e) { GoToNextBookmark(e, false, false); }},
    {IDM_BOOKMARK_NEXT_SELECT, [](Editor& e) { GoToNextBookmark(e, true, true); }},
    {IDM_BOOKMARK_PREV_SELECT, [](Editor& e) { GoToNextBookmark(e, false, true); }},
    {IDM_BOOKMARK_TOGGLE, [](Editor& e) { ToggleMarker(e.panes.editor, BookmarkMarker); }},
    {IDM_EXPAND, [](Editor& e) { e.panes.editor.Send(SCI_TOGGLEFOLD, CaretLine(e.panes.editor)); }},
    {IDM_TOGGLE_FOLDALL, [](Editor& e) { ToggleFoldAll(e); }},
    {IDM_TOGGLE_FOLDRECURSIVE, [](Editor& e) { ToggleFoldTree(e, CaretLine(e.panes.editor)); }},
    {IDM_EXPAND_ENSURECHILDRENVISIBLE,
     [](Editor& e) { ExpandFoldRecursive(e, CaretLine(e.panes.editor)); }},
    {IDM_UPRCASE, [](Editor& e) { e.panes.Focused().Send(SCI_UPPERCASE); }},
    {IDM_LWRCASE, [](Editor& e) { e.panes.Focused().Send(SCI_LOWERCASE); }},
    {IDM_JOIN, [](Editor& e) { ChangeLines(e, SCI_LINESJOIN); }},
    {IDM_SPLIT, [](Editor& e) { ChangeLines(e, SCI_LINESSPLIT); }},
    {IDM_DUPLICATE, [](Editor& e) { e.SourcePane().Send(SCI_SELECTIONDUPLICATE); }, IsWritable},
};

constexpr Command PaneCommands[] = {
    {IDM_FINDNEXT, [](Editor& e) { FindNext(e, e.find->reverse, true); }},
    {IDM_FINDNEXTBACK, [](Editor& e) { FindNext(e, !e.find->reverse, true); }},
    {IDM_FINDNEXTSEL, [](Editor& e) { FindSelection(e, e.find->reverse); }},
    {IDM_FINDNEXTBACKSEL, [](Editor& e) { FindSelection(e, !e.find->reverse); }},
    {IDM_ENTERSELECTION, [](Editor& e) { TakeSelectionAsFindText(e, true); }},
    {IDM_BOOKMARK_CLEARALL,
     [](Editor& e) {
         RemoveAllMarkers(e.panes.editor, BookmarkMarker);
         ClearFindMarks(e);
     }},
    {IDM_MATCHBRACE, [](Editor& e) { GoToMatchingBrace(e, false); }},
    {IDM_SELECTTOBRACE, [](Editor& e) { GoToMatchingBrace(e, true); }},
    {IDM_PREVMATCHPPC, [](Editor& e) { GoToMatchingPreprocessorCondition(e, false, false); }},
    {IDM_SELECTTOPREVMATCHPPC,
     [](Editor& e) { GoToMatchingPreprocessorCondition(e, false, true); }},
    {IDM_NEXTMATCHPPC, [](Editor& e) { GoToMatchingPreprocessorCondition(e, true, false); }},
    {IDM_SELECTTONEXTMATCHPPC, [](Editor& e) { GoToMatchingPreprocessorCondition(e, true, true); }},
    {IDM_SHOWCALLTIP, [](Editor& e) { OpenCallTip(e); }},
    {IDM_COMPLETE, [](Editor& e) { StartApiCompletion(e); }},
    {IDM_COMPLETEWORD, [](Editor& e) { StartWordCompletion(e, false); }},
    {IDM_ABBREV, [](Editor& e) { WithoutList(e, ExpandAbbreviation); }},
    {IDM_INS_ABBREV, [](Editor& e) { WithoutList(e, InsertAbbreviation); }},
    {IDM_BLOCK_COMMENT, [](Editor& e) { ToggleBlockComment(e); }},
    {IDM_STREAM_COMMENT, [](Editor& e) { InsertStreamComment(e); }},
    {IDM_BOX_COMMENT, [](Editor& e) { InsertBoxComment(e); }},
    {IDM_MACRORECORD, [](Editor& e) { StartMacroRecording(e); }, IsNotRecording},
    {IDM_MACROSTOPRECORD, [](Editor& e) { StopMacroRecording(e); }, IsRecording},
    {IDM_MACROPLAY, [](Editor& e) { PlayMacro(e); }, IsNotRecording},
    {IDM_MACROLIST, [](Editor& e) { RequestMacroList(e); }},
};

constexpr Command RunCommands[] = {
    {IDM_GO, RunScript, IsNoToolRunning},
    {IDM_STOPEXECUTE, [](Editor& e) { e.commands->StopExecution(); }, IsToolRunning},
    {IDM_FINISHEDEXECUTE,
     [](Editor& e) {
         e.commands->FinishExecution();
         ReloadIfChanged(e);
     }},
    {IDM_NEXTMSG, [](Editor& e) { JumpToMessage(e, 1); }},
    {IDM_PREVMSG, [](Editor& e) { JumpToMessage(e, -1); }},
    {IDM_DEBUG_START, RunScriptWithDebug, CanDebug},
    {IDM_DEBUG_STOP, Steer<&PausedRun::Stop>, IsPaused},
    {IDM_DEBUG_STEP_OVER, Steer<&PausedRun::StepOver>, IsPaused},
    {IDM_DEBUG_STEP, Steer<&PausedRun::Step>, IsPaused},
    {IDM_DEBUG_RUN_TO_CURSOR, RunToCaret, IsPaused},
    {IDM_DEBUG_EXAMINE, Steer<&PausedRun::ShowExamineWindow>, IsPaused},
    {IDM_TOGGLE_BREAKPOINT, [](Editor& e) { ToggleMarker(e.panes.editor, BreakpointMarker); }},
    {IDM_CLEAR_BREAKPOINTS, [](Editor& e) { RemoveAllMarkers(e.panes.editor, BreakpointMarker); }},
};

constexpr Command ViewCommands[] = {
    {IDM_SPLITVERTICAL,
     [](Editor& e) {
         e.layout.SetSideBySide(!e.layout.SideBySide());
         e.LayoutPanes();
     },
     nullptr, [](const Editor& e) { return e.layout.SideBySide(); }},
    {IDM_VIEWSPACE, [](Editor& e) { SetWhitespaceView(e, !Asks<SCI_GETVIEWWS>(e)); }, nullptr,
     Asks<SCI_GETVIEWWS>},
    {IDM_VIEWEOL, [](Editor& e) { ToggleView(e, SCI_GETVIEWEOL, SCI_SETVIEWEOL); }, nullptr,
     Asks<SCI_GETVIEWEOL>},
    {IDM_VIEWGUIDES,
     [](Editor& e) { ToggleView(e, SCI_GETINDENTATIONGUIDES, SCI_SETINDENTATIONGUIDES); }, nullptr,
     Asks<SCI_GETINDENTATIONGUIDES>},
    {IDM_SELMARGIN,
     [](Editor& e) {
         Toggle(e.options.margin);
         ShowMargin(e, 1, e.options.margin, e.options.marginWidth);
     },
     nullptr, Has<&EditorOptions::margin>},
    {IDM_FOLDMARGIN,
     [](Editor& e) {
         Toggle(e.options.foldMargin);
         ShowMargin(e, 2, e.options.foldMargin, e.options.foldMarginWidth);
     },
     nullptr, Has<&EditorOptions::foldMargin>},
    {IDM_LINENUMBERMARGIN,
     [](Editor& e) {
         Toggle(e.options.lineNumbers);
         UpdateLineNumberMargin(e);
     },
     nullptr, Has<&EditorOptions::lineNumbers>},
    {IDM_VIEWTOOLBAR, [](Editor& e) { ToggleBar(e, &EditorOptions::toolbarVisible); }, nullptr,
     Has<&EditorOptions::toolbarVisible>},
    {IDM_VIEWTABBAR, [](Editor& e) { ToggleBar(e, &EditorOptions::tabbarVisible); }, nullptr,
     Has<&EditorOptions::tabbarVisible>},
    {IDM_VIEWSTATUSBAR, [](Editor& e) { ToggleBar(e, &EditorOptions::statusbarVisible); }, nullptr,
     Has<&EditorOptions::statusbarVisible>},
    {IDM_TOGGLEOUTPUT, [](Editor& e) { e.ToggleOutputPane(); }, nullptr,
     [](const Editor& e) { return e.layout.OutputSize() > 0; }},
    {IDM_TOGGLEPARAMETERS, [](Editor& e) { ToggleParametersDialog(e); }, nullptr,
     [](const Editor& e) { return e.dialogs.parameters != nullptr; }},
    {IDM_CATALOGUE, [](Editor& e) { e.catalogue.Show(e.resources, e.window); }},
    {IDM_CARET_COMMAND, [](Editor& e) { e.caretCommand.Show(e.resources, e.window); }},
    {IDM_OPENFILESHERE, [](Editor& e) { e.uniqueInstance.Toggle(e.window); }, nullptr,
     [](const Editor& e) { return e.uniqueInstance.AcceptsFiles(); }},
    {IDM_WRAP,
     [](Editor& e) {
         Toggle(e.options.wrap);
         SetWrap(e.panes.editor, e.options.wrap, e.options.wrapStyle);
     },
     nullptr, Has<&EditorOptions::wrap>},
    {IDM_WRAPOUTPUT,
     [](Editor& e) {
         Toggle(e.options.wrapOutput);
         SetWrap(e.panes.output, e.options.wrapOutput, e.options.wrapStyle);
     },
     nullptr, Has<&EditorOptions::wrapOutput>},
    {IDM_READONLY,
     [](Editor& e) {
         Toggle(e.readOnly);
         e.panes.editor.Send(SCI_SETREADONLY, e.readOnly);
         e.UpdateStatusBar(true);
     },
     nullptr, [](const Editor& e) { return e.readOnly; }},
    {IDM_CLEAROUTPUT, [](Editor& e) { e.panes.output.Send(SCI_CLEARALL); }},
    {IDM_SWITCHPANE, SwitchPane},
    {IDM_EOL_CRLF, SetEolMode<SC_EOL_CRLF>, nullptr, HasEolMode<SC_EOL_CRLF>},
    {IDM_EOL_CR, SetEolMode<SC_EOL_CR>, nullptr, HasEolMode<SC_EOL_CR>},
    {IDM_EOL_LF, SetEolMode<SC_EOL_LF>, nullptr, HasEolMode<SC_EOL_LF>},
    {IDM_EOL_CONVERT,
     [](Editor& e) { e.panes.editor.Send(SCI_CONVERTEOLS, e.panes.editor.Send(SCI_GETEOLMODE)); }},
    {IDM_TABSIZE,
     [](Editor& e) {
         ShowTabSizeDialog(e);
         e.SaveWindowSettings();  // they are read again whenever a property file is saved
     }},
    {IDM_MONOFONT,
     [](Editor& e) {
         Toggle(e.buffers.ShownBuffer().monospaced);
         ApplyFontSettings(e);
         UpdateLineNumberMargin(e);
     },
     nullptr, [](const Editor& e) { return e.buffers.ShownBuffer().monospaced; }},
    {IDM_OPENLOCALPROPERTIES, [](Editor& e) { EditPropertyFile(e, IDM_OPENLOCALPROPERTIES); }},
    {IDM_OPENUSERPROPERTIES, [](Editor& e) { EditPropertyFile(e, IDM_OPENUSERPROPERTIES); }},
    {IDM_OPENGLOBALPROPERTIES, [](Editor& e) { EditPropertyFile(e, IDM_OPENGLOBALPROPERTIES); }},
    {IDM_OPENABBREVPROPERTIES, [](Editor& e) { EditPropertyFile(e, IDM_OPENABBREVPROPERTIES); }},
    {IDM_OPENDIRECTORYPROPERTIES,
     [](Editor& e) { EditPropertyFile(e, IDM_OPENDIRECTORYPROPERTIES); },
     [](const Editor& e) {
         return e.EditorProperties.LookupNumber("properties.directory.enable") != 0;
     }},
    {IDM_ONTOP, ToggleOnTop, nullptr, [](const Editor& e) { return e.alwaysOnTop; }},
    {IDM_FULLSCREEN,
     [](Editor& e) {
         e.fullScreen.Toggle(e.window, e.EditorProperties.LookupNumber("full.screen.hides.menu"));
     },
     nullptr, [](const Editor& e) { return e.fullScreen.IsOn(); }},
};

constexpr Command OtherCommands[] = {
    {IDM_PREVFILE, [](Editor& e) { ShowOtherFile(e, -1, false); }},
    {IDM_NEXTFILE, [](Editor& e) { ShowOtherFile(e, 1, false); }},
    {IDM_PREVFILESTACK, [](Editor& e) { ShowOtherFile(e, -1, true); }},
    {IDM_NEXTFILESTACK, [](Editor& e) { ShowOtherFile(e, 1, true); }},
    {IDM_CLOSEALL, [](Editor& e) { CloseEveryBuffer(e); }},
    {IDM_SAVEALL, [](Editor& e) { SaveDirtyBuffers(e, false, true); }},
    {IDM_HELP,
     [](Editor& e) {
         RunHelp(e, e.EditorProperties.LookupByFile("command.help.", e.FileNameForPatterns()),
                 SubsystemFromProperty(e, "command.help.subsystem."));
     }},
    {VOR_EDEZ_AZODI,
     [](Editor& e) {
         const std::string kind = e.EditorProperties.LookupExpanded("command.zaroz.help.subsystem");
         RunHelp(e, e.EditorProperties.Lookup("command.zaroz.help"),
                 SubsystemFromChar(kind.c_str()[0]));
     }},
    {IDM_ABOUT, ShowVersion},
};

constexpr std::span<const Command> Groups[] = {FileCommands, EditCommands, PaneCommands,
                                               RunCommands,  ViewCommands, OtherCommands};

const Command* Find(int32_t id) {
    for (const auto group : Groups)
        for (const Command& command : group)
            if (command.id == id) return &command;
    return nullptr;
}

}  // namespace

void ZarOZWin::DispatchMenuCommand(int32_t id) {
    // A word chosen afterwards would go to where the caret was, or into another file.
    panes.editor.Send(SCI_AUTOCCANCEL);
    for (const CommandRange& range : Ranges)
        if (id >= range.first && id < range.first + range.count)
            return range.run(*this, id - range.first);
    const Command* command = Find(id);
    if (!command) return;
    command->run(*this);
    const bool isOfFiles = id < IDM_UNDO;
    if (isOfFiles) LeaveOutputPane();
    if (window) UpdateCommandStates();
}

void ZarOZWin::HandleCommand(uintptr_t first, intptr_t second) {
    const int32_t id = LOWORD(first), notification = HIWORD(first);
    switch (id) {
        case IDM_SRCWIN:
        case IDM_RUNWIN:
            return HandlePaneFocus(id, notification);
        case IDM_ACTIVATE:
            return OnApplicationActivate(*this, second);
    }
    // Keys and buttons mean the pane that has the focus.
    if (notification == 1 || second) commandSource = 0;
    DispatchMenuCommand(id);
}

void ZarOZWin::UpdateCommandStates() {
    if (!window) return;
    UpdateClipboardCommandStates();
    for (const auto group : Groups) {
        for (const Command& command : group) {
            if (command.enabled) EnableMenuEntry(command.id, command.enabled(*this));
            if (command.checked) CheckMenuEntry(command.id, command.checked(*this));
        }
    }
    for (int32_t i = 0; i < MostToolCommands; ++i) EnableMenuEntry(IDM_TOOLS + i, !toolRunning);
    for (int32_t i = 0; i < buffers.Length(); ++i)
        CheckMenuEntry(IDM_BUFFER + i, i == buffers.CurrentIndex());
    SelectTab(buffers.CurrentIndex());
}

void ZarOZWin::UpdateClipboardCommandStates() {
    const Pane& pane = panes.Focused();
    const bool selected = !GetSelectionRange(pane).IsEmpty();
    for (const int32_t command : {IDM_CUT, IDM_COPY, IDM_CLEAR}) EnableMenuEntry(command, selected);
    EnableMenuEntry(IDM_PASTE, pane.Send(SCI_CANPASTE));
}
