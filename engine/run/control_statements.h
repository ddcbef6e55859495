// The executor's own statements, and what they share. For the sources of this folder.
#pragma once

#include "core/collector.h"
#include "engine/language/script.h"
#include "engine/run/execution.h"
#include "engine/run/flow.h"

struct THRSTR;

// Runs statements of the procedure that is being executed.
int32_t ExecuteBlock(THRSTR* run, ZymCommand* first, Flow& flow);
int32_t ExecuteLoop(THRSTR* run, ZymLoopCommand* loop, Flow& flow);
int32_t ExecuteRun(THRSTR* run, ZymCommand* statement);
int32_t ExecuteRunFunction(THRSTR* run, ZymCommand* statement);

// Reports that calls nest too deep, and ends them.
int32_t EndNestedCalls(THRSTR* run, ZymCommand* statement);
// Both are due after so many statements. A cancel ends the run.
bool AskWhetherUserCancels(THRSTR* run);
inline bool IsUserCancelling(THRSTR* run) {
    return userAbortInterval.IsDue() && AskWhetherUserCancels(run);
}
inline void CollectWhenDue() {
    if (collectionInterval.IsDue()) CollectGarbage();
}
