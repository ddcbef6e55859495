// The debugger's side of a debug run: it looks at every marker that the compiler put between the
// statements, and may pause there.
#pragma once

#include <cstdint>

class ZymCommand;

class DebugRunControl {
  public:
    static constexpr int32_t UntilBreakpoint = 2;
    static constexpr int32_t StopAtNextStatement = 3;
    static constexpr int32_t StepOver = 4;  // until the statement at hand is finished

    virtual ~DebugRunControl() = default;
    // Lets go of the run, which is about to end.
    virtual void End() = 0;
    virtual void AfterStatement(ZymCommand* statement) = 0;
    // A negative answer ends the run.
    virtual int32_t AtMarker(ZymCommand* marker) = 0;

    int32_t mode = StopAtNextStatement;
    int32_t suppressed = 0;  // while an extension library shows a form, nothing stops
};

// Stepping over an If or a Loop stops at the next line that runs: not in what its first condition
// calls, and behind the block when nothing in it runs.
class SteppedBlock {
  public:
    explicit SteppedBlock(DebugRunControl* record) {
        if (!record || record->mode != DebugRunControl::StepOver) return;
        record->mode = DebugRunControl::UntilBreakpoint;
        record_ = record;
    }
    SteppedBlock(const SteppedBlock&) = delete;
    SteppedBlock& operator=(const SteppedBlock&) = delete;
    ~SteppedBlock() { ConditionIsKnown(); }

    void ConditionIsKnown() {
        // The user may have decided something else at a breakpoint.
        if (record_ && record_->mode == DebugRunControl::UntilBreakpoint)
            record_->mode = DebugRunControl::StopAtNextStatement;
        record_ = nullptr;
    }

  private:
    DebugRunControl* record_ = nullptr;
};

inline int32_t DebugStatementHook(DebugRunControl* record, ZymCommand* marker) {
    return record->suppressed ? 0 : record->AtMarker(marker);
}
