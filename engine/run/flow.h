// How a list of statements ended. This travels beside the status of its last statement: a handler
// answers what it likes, and only the control statements steer.
#pragma once

#include <cstdint>

enum class FlowKind {
    GoOn,            // to the end of the list
    LeaveLoops,      // as many as `loops` says; then on behind the last one
    NextRound,       // of the innermost loop
    LeaveProcedure,  // LeaveSub, and Return in a Function
    Stopped,         // the whole run ends
};

struct Flow {
    FlowKind kind = FlowKind::GoOn;
    int32_t loops = 0;

    bool GoesOn() const { return kind == FlowKind::GoOn; }
};
