// The executor's own statements, and what they share. For the sources of this folder.
#pragma once

#include "engine/language/script.h"
#include "engine/run/for_each.h"
#include "engine/state/execution.h"
#include "values/collector.h"

struct THRSTR;

// Makes the items of a ForEach loop, and takes the loop variable to its first value.
int32_t BeginLoop(THRSTR* run, const ZymLoopCommand* loop, std::unique_ptr<ForEach>* items);
// Is there another round?
bool LoopGoesOn(THRSTR* run, const ZymLoopCommand* loop, const ForEach* items, int32_t* error);
// The condition of an If or a loop failed with `status`: it counts as false.
void TellOfCondition(THRSTR* run, const ZymCommandOption& condition, int32_t status);
int32_t TakeLoopStep(THRSTR* run, const ZymLoopCommand* loop, ForEach* items);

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
    if (collectionInterval.IsDue() && isGarbageLikely) CollectGarbage();
}
