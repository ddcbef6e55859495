// How a list of statements ended. This travels beside the status of its last statement: a handler
// answers what it likes, and only the control statements steer.
#pragma once

#include <cstdint>

// Traces print the numbers.
enum class FlowKind {
    GoOn = 0,    // to the end of the list
    Leave = 1,   // as many loops as `levels` says
    Return = 2,  // end the Function
    Next = 3,    // go on with the next round of the innermost loop
};

struct Flow {
    // More loops than can be nested: LeaveSub ends the whole procedure.
    static constexpr int32_t AllLevels = 99999;

    bool GoesOn() const { return kind == FlowKind::GoOn; }

    FlowKind kind = FlowKind::GoOn;
    int32_t levels = 0;
};
