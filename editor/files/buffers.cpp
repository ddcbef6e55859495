#include "editor/files/buffers.h"

#include "base/format.h"
#include "base/windows_api.h"
#include "editor/core/zed_ovoved.h"
#include "editor/extensions/extension.h"
#include "editor/files/documents.h"
#include "editor/files/recent_files.h"
#include "editor/files/saving.h"
#include "editor/files/text_layout_settings.h"
#include "editor/pane/find.h"
#include "editor/pane/markers.h"
#include "editor/pane/pane_text.h"
#include "editor/settings/command_names.h"
#include "editor/settings/localisation.h"
#include "editor/tools/command_queue.h"

namespace {

constexpr int32_t BuffersMenu = 7, SeparatorPosition = 5;

// A new document ends its lines with LF, and speaks UTF-8. The text and the file's name change
// together: whatever fails next, nobody must save the one over the other.
void ShowDocument(ZedOVOved& editor, int32_t index) {
    Pane& pane = editor.panes.editor;
    OpenBuffer& buffer = editor.buffers[index];
    const bool isNew = !buffer.document;
    if (isNew) buffer.document = pane.Send(SCI_CREATEDOCUMENT);
    editor.commands->EndUndoGroup();
    FilePath path = buffer.path;
    pane.Send(SCI_SETDOCPOINTER, 0, buffer.document);
    editor.currentPath = std::move(path);
    if (isNew) pane.Send(SCI_SETEOLMODE, SC_EOL_CRLF);
    pane.Send(SCI_SETCODEPAGE, editor.options.codePage);
    editor.Tell(&Extension::BufferActivated, index);
}

// Of the buffer that is shown now.
void ReadBackState(ZedOVOved& editor, const OpenBuffer& buffer) {
    Pane& pane = editor.panes.editor;
    if (buffer.encoding != BufferEncoding::Default) {
        editor.options.codePage = SC_CP_UTF8;
        pane.Send(SCI_SETCODEPAGE, SC_CP_UTF8);
    }
    editor.readOnly = pane.Send(SCI_GETREADONLY);
    for (const FoldState::Header& header : buffer.folds.headers)
        if (static_cast<bool>(pane.Send(SCI_GETFOLDEXPANDED, header.line)) != header.expanded)
            pane.Send(SCI_TOGGLEFOLD, header.line);
}

FoldState ReadFolds(Pane& pane) {
    FoldState folds;
    const int32_t lines = static_cast<int32_t>(pane.Send(SCI_GETLINECOUNT));
    for (int32_t line = 0; line < lines; ++line)
        if (pane.Send(SCI_GETFOLDLEVEL, line) & SC_FOLDLEVELHEADERFLAG)
            folds.headers.push_back({line, pane.Send(SCI_GETFOLDEXPANDED, line) != 0});
    return folds;
}

}  // namespace

// ---- The table and its documents ----

void AllocateBufferTable(ZedOVOved& editor) {
    editor.buffers.Allocate(editor.EditorProperties.LookupNumber("buffers"));
}

void AttachFirstDocument(ZedOVOved& editor) {
    constexpr int32_t ViewMenu = 3;
    OpenBuffer& first = editor.buffers[0];
    if (first.document) return;
    Pane& pane = editor.panes.editor;
    first.document = pane.Send(SCI_GETDOCPOINTER);
    pane.Send(SCI_ADDREFDOCUMENT, 0, first.document);
    pane.Send(SCI_SETEOLMODE, SC_EOL_CRLF);
    if (!editor.buffers.IsSingle()) return;
    editor.DeleteMenuEntry(BuffersMenu, 0);
    editor.DeleteMenuEntry(ViewMenu, IDM_VIEWTABBAR);
}

void ReleaseDocuments(ZedOVOved& editor) {
    Pane& pane = editor.panes.editor;
    pane.Send(SCI_SETDOCPOINTER, 0, editor.buffers[0].document);
    for (int32_t i = 0; i < editor.buffers.Size(); ++i) {
        OpenBuffer& buffer = editor.buffers[i];
        if (buffer.document) pane.Send(SCI_RELEASEDOCUMENT, 0, buffer.document);
        buffer.document = 0;
    }
}

void EmptyDocument(ZedOVOved& editor) {
    Pane& pane = editor.panes.editor;
    pane.Send(SCI_SETREADONLY, false);
    pane.Send(SCI_CLEARALL);
    pane.Send(SCI_EMPTYUNDOBUFFER);
    pane.Send(SCI_SETSAVEPOINT);
    pane.Send(SCI_SETREADONLY, editor.readOnly);
}

// ---- What the user sees of a buffer ----

ViewPosition SaveViewPosition(ZedOVOved& editor) {
    Pane& pane = editor.panes.editor;
    const auto number = [&](uint32_t message, uintptr_t first = 0) {
        return static_cast<int32_t>(pane.Send(message, first));
    };
    return {number(SCI_GETSELECTIONSTART), number(SCI_GETSELECTIONEND),
            FirstVisibleDocumentLine(pane), number(SCI_GETCURRENTPOS)};
}

void RestoreViewPosition(ZedOVOved& editor, const ViewPosition& view) {
    if (view.selectionStart < 0 || view.selectionEnd < 0) return;
    Pane& pane = editor.panes.editor;
    for (const int32_t position : {view.selectionStart, view.selectionEnd})
        pane.Send(SCI_ENSUREVISIBLE, pane.Send(SCI_LINEFROMPOSITION, position));
    pane.Send(SCI_SETSEL, view.selectionEnd, view.selectionStart);
    pane.Send(
        SCI_LINESCROLL, 0,
        pane.Send(SCI_VISIBLEFROMDOCLINE, view.scrollLine) - pane.Send(SCI_GETFIRSTVISIBLELINE));
}

void StoreCurrentBufferState(ZedOVOved& editor) {
    OpenBuffer& buffer = editor.buffers.ShownBuffer();
    buffer.path = editor.currentPath;
    buffer.view = SaveViewPosition(editor);
    buffer.folds = ReadFolds(editor.panes.editor);
    buffer.breakpointLines = MarkedLines(editor.panes.editor, BreakpointMarker);
}

void SwitchToBuffer(ZedOVOved& editor, int32_t index, bool updateUseOrder) {
    OpenBufferTable& buffers = editor.buffers;
    if (index < 0 || index >= buffers.Length() || index == buffers.CurrentIndex()) return;
    StoreCurrentBufferState(editor);
    const OpenBuffer shown = buffers[index];
    buffers.MakeCurrent(index);
    if (updateUseOrder) buffers.MoveToTop(index);
    ShowDocument(editor, index);
    SetCurrentFilePath(editor, shown.path, true);
    editor.ApplyAllSettings();
    ReadBackState(editor, shown);
    editor.SelectTab(index);
    UpdateLineNumberMargin(editor);
    RestoreViewPosition(editor, shown.view);
    editor.UpdateCommandStates();
    editor.UpdateStatusBar(true);
    editor.Tell(&Extension::FileSwitched, editor.currentPath);
}

// ---- Opening and closing ----

bool EnsureRoomForBuffer(ZedOVOved& editor, bool maySave) {
    return editor.buffers.HasFreeBufferSlot() || !maySave ||
           AskSaveIfDirty(editor, false) != IDCANCEL;
}

void NewBuffer(ZedOVOved& editor) {
    OpenBufferTable& buffers = editor.buffers;
    AttachFirstDocument(editor);
    StoreCurrentBufferState(editor);
    const OpenBuffer& first = buffers[0];
    if (buffers.IsSingle()) PushRecentFile(editor, first.path, first.view);
    const bool reusesFirst =
        buffers.Length() < 2 && (buffers.IsSingle() || (!first.dirty && first.path.IsUntitled()));
    if (!reusesFirst) {
        if (buffers.Length() == buffers.Size()) CloseBuffer(editor, {false, false, true});
        buffers.Add();
    }
    const FilePath directory = editor.currentPath.DirectoryPart();
    buffers.ShownBuffer().Reset();
    ShowDocument(editor, buffers.CurrentIndex());
    editor.readOnly = false;
    EmptyDocument(editor);
    SetCurrentFilePath(editor, FilePath(directory, ""), false);
    RebuildRecentMenu(editor);
}

void ApplyNewFileSettings(ZedOVOved& editor) {
    editor.ApplyAllSettings();
    ApplyIndentSettings(editor);
    ApplyEolModeProperty(editor);
}

void CloseBuffer(ZedOVOved& editor, ClosingBuffer how) {
    OpenBufferTable& buffers = editor.buffers;
    const bool closingLast =
        buffers.IsSingle() ? editor.recentFiles->IsEmpty() : buffers.Length() == 1;
    editor.Tell(&Extension::BufferRemoved, buffers.CurrentIndex());
    if (buffers.IsSingle()) {
        buffers[0].Reset();
        editor.currentPath.Clear();
        EmptyDocument(editor);
        if (!how.makingRoom) OpenRecentEntry(editor, 0);
    } else {
        StoreCurrentBufferState(editor);
        PushRecentFile(editor, buffers.ShownBuffer().path, buffers.ShownBuffer().view);
        EmptyDocument(editor);
        editor.currentPath.Clear();
        if (closingLast)
            buffers[0].Reset();
        else
            buffers.RemoveCurrent();
        const OpenBuffer shown = buffers.ShownBuffer();
        ShowDocument(editor, buffers.CurrentIndex());
        if (how.updateUI) {
            SetCurrentFilePath(editor, shown.path, true);
            if (closingLast)
                ApplyNewFileSettings(editor);
            else
                editor.ApplyAllSettings();
            ReadBackState(editor, shown);
            RestoreViewPosition(editor, shown.view);
        } else {
            editor.currentPath = shown.path;
        }
    }
    if (how.updateUI) {
        RebuildBuffersMenu(editor);
        editor.UpdateStatusBar(true);
        if (!closingLast) editor.Tell(&Extension::FileSwitched, editor.currentPath);
    }
    if (closingLast && !how.loadingSession &&
        editor.EditorProperties.LookupNumber("quit.on.close.last"))
        editor.CloseEditorWindow();
}

bool CloseEveryBuffer(ZedOVOved& editor, bool loadingSession) {
    if (SaveDirtyBuffers(editor, false, false) == IDCANCEL) return false;
    while (editor.buffers.Length() > 1) CloseBuffer(editor, {false, loadingSession, false});
    CloseBuffer(editor, {true, loadingSession, false});
    return true;
}

void CloseBufferAtTab(ZedOVOved& editor, int32_t tab) {
    const intptr_t shown = editor.buffers.ShownBuffer().document;
    const bool isOther = tab != editor.buffers.CurrentIndex();
    SwitchToBuffer(editor, tab);
    if (AskSaveIfDirty(editor, false) == IDCANCEL) return;
    CloseBuffer(editor);
    if (!isOther) return;
    editor.panes.editor.Send(SCI_GRABFOCUS);
    SwitchToBuffer(editor, editor.buffers.FindBufferByDocument(shown));
}

// ---- From one to the next ----

void ShowNeighbour(ZedOVOved& editor, int32_t step) {
    const int32_t length = editor.buffers.Length();
    SwitchToBuffer(editor, (editor.buffers.CurrentIndex() + step + length) % length);
    ReloadIfChanged(editor);
}

void ShowNextInUseOrder(ZedOVOved& editor, int32_t step) {
    SwitchToBuffer(editor, editor.buffers.NextInUseOrder(step), false);
    ReloadIfChanged(editor);
}

// ---- The menu and the tabs ----

void RebuildBuffersMenu(ZedOVOved& editor) {
    const OpenBufferTable& buffers = editor.buffers;
    editor.buffers.ShownBuffer().path = editor.currentPath;
    editor.DeleteMenuEntry(BuffersMenu, IDM_BUFFERSEP);
    for (int32_t i = 0; i < OpenBufferTable::MostBuffers; ++i)
        editor.DeleteMenuEntry(BuffersMenu, IDM_BUFFER + i);
    std::vector<std::string> tabs;
    if (!buffers.IsSingle()) {
        editor.SetMenuEntry(BuffersMenu, SeparatorPosition, IDM_BUFFERSEP, "");
        for (int32_t i = 0; i < buffers.Length(); ++i) {
            const FilePath& path = buffers[i].path;
            const std::string number = i < 10 ? FormatText("&%d ", (i + 1) % 10) : "";
            const std::string untitled = Translate(editor, "Untitled");
            const std::string dirty = buffers[i].dirty ? " *" : "";
            const auto label = [&](const std::string& name) {
                return number + (path.IsUntitled() ? untitled : DoubleAmpersands(name)) + dirty;
            };
            editor.SetMenuEntry(BuffersMenu, SeparatorPosition + 1 + i, IDM_BUFFER + i,
                                label(path.Text()));
            tabs.push_back(label(path.NamePart().Text()));
        }
    }
    editor.ShowTabs(tabs);
    editor.UpdateCommandStates();
    editor.LayoutMainWindow();
}

// ---- All of them ----

int32_t ReplaceInAllBuffers(ZedOVOved& editor) {
    const int32_t shown = editor.buffers.CurrentIndex();
    int32_t total = 0;
    bool isReadOnly = false;
    for (int32_t i = 0; i < editor.buffers.Length() && total >= 0; ++i) {
        SwitchToBuffer(editor, i, false);
        const int32_t count = ReplaceAllInRange(editor, false);
        isReadOnly |= count == NothingReplaced::ReadOnly;
        if (count != NothingReplaced::ReadOnly) total = count < 0 ? count : total + count;
    }
    SwitchToBuffer(editor, shown, false);
    editor.EditorProperties.DefineNumber("Replacements", total);
    editor.UpdateStatusBar(false);
    const bool wasKept = total == 0 && isReadOnly;
    TellNothingReplaced(editor, wasKept ? NothingReplaced::ReadOnly : total, "Replace in Buffers");
    return total;
}
