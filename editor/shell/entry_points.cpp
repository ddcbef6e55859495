#include "editor/shell/entry_points.h"

#include <algorithm>
#include <map>

#include "base/guarded.h"
#include "base/libraries.h"
#include "base/windows_api.h"
#include "editor/files/buffer_text.h"
#include "editor/pane/markers.h"
#include "editor/pane/pane_text.h"
#include "editor/shell/keyboard_hook.h"
#include "editor/shell/zaroz_win.h"
#include "editor/tools/command_queue.h"

namespace EditorEntryPoints {
namespace {

struct EditorState {
    HINSTANCE resources = nullptr;
    EditorVersion version{};
    FilePath home, user;
    HMODULE component = nullptr;
    std::shared_ptr<ZarOZWin> editor;
    // Of the files that debug runs came to. Each statement asks for them.
    std::map<std::string, std::vector<int32_t>, std::less<>> breakpoints;
    uint32_t breakpointRevision = 0;
};
EditorState state;

// The component registers its window class when it is loaded.
bool LoadEditingComponent() {
    if (!state.component) state.component = LoadComponent(L"Scintilla.dll");
    return state.component;
}

// Whoever handles a message of the editor keeps it for so long.
void ForgetEditor() {
    state.editor.reset();
    state.breakpoints.clear();
    RemoveKeyboardHook();
}

std::shared_ptr<ZarOZWin> EditorWithWindow() {
    return state.editor && state.editor->WindowExists() ? state.editor : nullptr;
}

void GoToPlace(ZarOZWin& editor, int32_t line, int32_t column) {
    const Pane& pane = editor.panes.editor;
    GoToLineRevealed(editor, line);
    intptr_t position = LineStart(pane, line);
    const intptr_t end = pane.Send(SCI_GETLINEENDPOSITION, line);
    for (int32_t i = 1; i < column && position < end; ++i)
        position = pane.Send(SCI_POSITIONAFTER, position);
    pane.Send(SCI_GOTOPOS, position);
}

}  // namespace

std::shared_ptr<ZarOZWin> CurrentEditor() {
    return EditorWithWindow();
}
EditorVersion GetEditorVersion() {
    return state.version;
}

// ---- Start and end ----

int32_t EditorStartup(HINSTANCE resources, int32_t majorVersion, int32_t minorVersion,
                      const char* homeDirectory, const char* userDirectory) {
    state.resources = resources;
    state.version = {majorVersion, minorVersion};
    state.home = homeDirectory;
    state.user = userDirectory;
    return 0;
}

void EditorShow() {
    if (const auto editor = EditorWithWindow()) return editor->Show();
    ForgetEditor();
    if (!state.resources || !LoadEditingComponent() ||
        !ZarOZWin::RegisterWindowClasses(state.resources))
        return;
    const auto editor = std::make_shared<ZarOZWin>(state.resources, state.home, state.user);
    state.editor = editor;
    InstallKeyboardHook(
        [](MSG* message) { return state.editor && state.editor->RouteModelessMessage(message); });
    if (!Guarded(false, [&] { return editor->Start(""); })) ForgetEditor();
}

bool EditorShutdown() {
    if (const auto editor = EditorWithWindow())
        if (!editor->CloseEditorWindow()) return false;
    ForgetEditor();
    // The procedures go with this library, which may be loaded again.
    if (state.resources) ZarOZWin::UnregisterWindowClasses(state.resources);
    return true;
}

// ---- While scripts run ----

HWND EditorWindowHandle() {
    const auto editor = EditorWithWindow();
    return editor ? editor->window : nullptr;
}

// The hook has seen it already, and emptied it when the editor took it.
bool EditorPreTranslateMessage(MSG* message) {
    return EditorWithWindow() && message->message == WM_NULL;
}

bool EditorClearOutput() {
    const auto editor = EditorWithWindow();
    if (editor) editor->panes.output.Send(SCI_CLEARALL);
    return editor != nullptr;
}

bool EditorAppendOutput(const char* text) {
    const auto editor = EditorWithWindow();
    if (!editor) return false;
    editor->ShowOutputPane();
    // Two reports on one line could not be told apart, nor led to their places.
    std::string line = text;
    if (!line.ends_with('\n') && !line.ends_with('\r')) line += "\r\n";
    AppendOutputText(*editor, line);
    return true;
}

// ---- While a debug run is paused ----

namespace {

void MarkExecutionPoint(ZarOZWin& editor, const ExecutionPoint& point) {
    if (!point.path.HasPath() || !editor.OpenDocument(point.path)) return;
    GoToPlace(editor, point.line, point.column);
    AddMarker(editor.panes.editor, ExecutionPointMarker, point.line);
}

// The file stays open, if it is.
void UnmarkExecutionPoint(ZarOZWin& editor, const FilePath& path) {
    if (editor.buffers.FindBufferByPath(path) < 0) return;
    editor.OpenDocument(path);
    // Lines may have moved meanwhile.
    RemoveAllMarkers(editor.panes.editor, ExecutionPointMarker);
}

}  // namespace

void EditorShowExecutionPoint(PausedRun* run, const char* path, int32_t line, int32_t column,
                              bool on) {
    if (on) EditorShow();
    const auto editor = EditorWithWindow();
    if (!editor) return;
    std::vector<ExecutionPoint>& paused = editor->pausedRuns;
    std::erase_if(paused, [run](const ExecutionPoint& point) { return point.run == run; });
    if (on)
        paused.push_back({run, path, line, column});
    else
        UnmarkExecutionPoint(*editor, path);
    // Without this run, the one that it interrupted is there again.
    editor->pausedRun = paused.empty() ? nullptr : paused.back().run;
    if (!paused.empty()) MarkExecutionPoint(*editor, ExecutionPoint(paused.back()));
    editor->UpdateWindowTitle();
    editor->UpdateCommandStates();
}

bool EditorHasBreakpoint(const char* path, int32_t line) {
    if (state.breakpointRevision != breakpointRevision) state.breakpoints.clear();
    state.breakpointRevision = breakpointRevision;
    auto file = state.breakpoints.find(path);
    if (file == state.breakpoints.end()) {
        const auto editor = EditorWithWindow();
        if (!editor) return false;
        file = state.breakpoints.emplace(path, BreakpointLines(*editor, path)).first;
    }
    return std::ranges::binary_search(file->second, line);
}

}  // namespace EditorEntryPoints
