/*
 * Stops a debugged script at its markers and lets the user decide how it goes on. AtMarker asks
 * StopsAt, then runs a message loop of its own inside the engine's call. Commands such as Go or
 * Step reach the object from that loop: they set the next mode and clear paused_, and AtMarker
 * turns the mode into its answer. Stepping over a plain statement also needs AfterStatement, which
 * asks for a stop once that statement is done.
 */
#include "editor/debugger/run_control.h"

#include "base/format.h"
#include "base/guarded.h"
#include "base/platform.h"
#include "base/windows_api.h"
#include "editor/shell/entry_points.h"
#include "editor/shell/zaroz_win.h"
#include "engine/language/script.h"
#include "engine/language/statement_code.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "hostkit/memory.h"

using namespace EditorEntryPoints;

// ---- For the engine ----

void EditorRunControl::End() {
    run_ = nullptr;
    mode = Idle;
    examineWindow_.reset();
}

void EditorRunControl::AfterStatement(ZymCommand* statement) {
    if (!run_ || !steppedOver_ || steppedOver_ != statement) return;
    if (run_->dataSpace.call != steppedOverIn_) return;
    // The stop itself comes at the next marker, since the pause is opened in AtMarker.
    mode = StopAtNextStatement;
    steppedOver_ = nullptr;
}

bool EditorRunControl::StopsAt(const ZymDebugCommand& marker) const {
    if (mode == StopAtNextStatement) return true;
    if (mode != UntilBreakpoint && mode != DebugRunControl::StepOver) return false;
    const int32_t line = marker.line - 1;
    if (line == targetLine_ && targetPath_.SamePathAs(marker.sourceFile)) return true;
    return EditorHasBreakpoint(marker.sourceFile.c_str(), line);
}

int32_t EditorRunControl::AtMarker(ZymCommand* statement) {
    if (!run_ || !statement || statement->code != StatementCode::Debug) return 0;
    const auto& marker = static_cast<const ZymDebugCommand&>(*statement);
    if (!StopsAt(marker)) return 0;
    // A stop uses up the target, also one at a breakpoint before it.
    targetLine_ = -1;
    // In this mode StopsAt refuses, so a marker reached while the pause lasts doesn't open another
    // one. It also stays if there is no window to choose a mode.
    mode = Idle;
    state_ = marker.debugKind == ZymDebugCommand::EndOfSub ? DebugDisplayState::AtEndOfProcedure
             : marker.debugKind == ZymDebugCommand::EndOfScript ? DebugDisplayState::AtEndOfScript
                                                                : DebugDisplayState::AtStatement;
    marker_ = &marker;
    // What the editor lacks is not the script's.
    const Scoped memoryWasShort(hostMemoryWasShort);
    const Scoped waitsForUser(execution.waitsForUser, true);
    // The script may be gone when the pause is over.
    const std::string path = marker.sourceFile;
    const int32_t line = marker.line - 1;
    const auto show = [&](int32_t column, bool on) {
        Guarded([&] { EditorShowExecutionPoint(this, path.c_str(), line, column, on); });
    };
    show(marker.column, true);
    // Without a window nobody could end the pause.
    if (EditorWindowHandle()) DebugPauseLoop();
    show(0, false);
    marker_ = nullptr;
    // After Stop the engine gets -1; 0 lets the run go on.
    return mode == StopRun ? -1 : 0;
}

// ---- The pause ----

void EditorRunControl::DebugPauseLoop() {
    constexpr DWORD IdleInterval = 20;  // milliseconds
    // Set before the refresh, so that a command given during it can still end the pause.
    paused_ = true;
    Guarded([this] {
        if (examineWindow_) examineWindow_->Refresh();
    });
    MSG message{};
    while (paused_) {
        if (!PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
            if (HWND host = GetHostMainWindow())
                SendMessageW(host, WM_ENTERIDLE, MSGF_DIALOGBOX,
                             reinterpret_cast<LPARAM>(EditorWindowHandle()));
            // MWMO_INPUTAVAILABLE makes this return also for input that an earlier peek saw but
            // left in the queue.
            MsgWaitForMultipleObjectsEx(0, nullptr, IdleInterval, QS_ALLINPUT, MWMO_INPUTAVAILABLE);
        } else if (message.message == WM_QUIT) {
            // The host's own loop must hear it, too.
            Stop();
            // Stop has cleared paused_ by now, so this loop ends before it could take the posted
            // WM_QUIT out again.
            PostQuitMessage(static_cast<int>(message.wParam));
        } else if (!EditorPreTranslateMessage(&message) &&
                   !(examineWindow_ && examineWindow_->Route(&message))) {
            TranslateMessage(&message);
            DispatchMessageW(&message);
        }
    }
}

// ---- For the editor's commands ----

// An If or a Loop is stepped over when the run comes to its next line, any other statement when it
// has finished, with all that it calls.
void EditorRunControl::StepOver() {
    // With no statement behind the marker, or just another marker, there is nothing to step over
    // and the run stops at the next marker.
    auto next = marker_ ? static_cast<const ZymCommand*>(marker_->next) : nullptr;
    if (next && next->code == StatementCode::Debug) next = nullptr;
    const bool isBlock =
        next && (next->code == StatementCode::If || next->code == StatementCode::Loop);
    steppedOver_ = isBlock ? nullptr : next;
    // Needs a run, which a pause guarantees; AfterStatement compares this call with the one it is
    // in.
    steppedOverIn_ = run_->dataSpace.call;
    GoOn(!next ? StopAtNextStatement : isBlock ? DebugRunControl::StepOver : UntilBreakpoint);
}

void EditorRunControl::RunToLine(const FilePath& path, int32_t line) {
    targetPath_ = path;
    targetLine_ = line;
    GoOn(UntilBreakpoint);
}

void EditorRunControl::ShowExamineWindow() {
    const auto editor = CurrentEditor();
    if (!run_ || !editor || (examineWindow_ && examineWindow_->IsBusy())) return;
    // Made once and kept over later pauses, each of which refreshes it, until End drops it.
    if (!examineWindow_) examineWindow_ = std::make_unique<ExamineDataWindow>(*editor, run_);
    examineWindow_->Show(editor->resources, editor->window);
    if (!examineWindow_->Window())
        ConvPrintToConsole(
            FormatText("Dlg Error-%s\n", GetSystemErrorText(GetLastError())).c_str());
}
