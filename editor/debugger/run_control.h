// The debugger's hold on one debug run. At each marker it decides whether the run stops there; then
// the editor shows the line, and the user interface goes on inside the statement until a command
// ends the pause.
#pragma once

#include <memory>

#include "base/file_path.h"
#include "editor/debugger/examine_window.h"
#include "editor/shell/paused_run.h"
#include "engine/services/debugger.h"

class ZymDebugCommand;
struct CallSpace;
struct THRSTR;

class EditorRunControl : public DebugRunControl, public PausedRun {
  public:
    explicit EditorRunControl(THRSTR* run) : run_(run) {}

    // ---- For the engine ----
    void End() override;
    void AfterStatement(ZymCommand* statement) override;
    int32_t AtMarker(ZymCommand* marker) override;

    // ---- For the editor's commands, in a pause ----
    void Go() override { GoOn(UntilBreakpoint); }
    void Stop() override { GoOn(StopRun); }
    void Step() override { GoOn(StopAtNextStatement); }
    void StepOver() override;
    void RunToLine(const FilePath& path, int32_t line) override;
    void ShowExamineWindow() override;
    DebugDisplayState DisplayState() const override { return state_; }

  private:
    // Beside the modes that the engine knows.
    static constexpr int32_t Idle = 1, StopRun = 6;

    void GoOn(int32_t nextMode) {
        mode = nextMode;
        paused_ = false;
    }
    bool StopsAt(const ZymDebugCommand& marker) const;
    void DebugPauseLoop();

    THRSTR* run_;
    DebugDisplayState state_ = DebugDisplayState::AtStatement;
    bool paused_ = false;
    // Where "run to cursor" stops, once.
    FilePath targetPath_;
    int32_t targetLine_ = -1;
    // Only compared: the statement may be gone by then. It may also run in deeper calls of its
    // procedure, which finish it first.
    const ZymCommand* steppedOver_ = nullptr;
    const CallSpace* steppedOverIn_ = nullptr;
    const ZymDebugCommand* marker_ = nullptr;  // while paused
    std::unique_ptr<ExamineDataWindow> examineWindow_;
};
