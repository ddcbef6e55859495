// The debugger's side of a debug run: it looks at every marker that the compiler put between the
// statements, and may pause there.
#pragma once

#include <cstdint>

class ZymCommand;

class DebugRunControl {
  public:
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

inline int32_t DebugStatementHook(DebugRunControl* record, ZymCommand* marker) {
    return record->suppressed ? 0 : record->AtMarker(marker);
}
