// Loop: every form of it, alone or combined. The loop goes on while any of its tests says so.
#include "core/format.h"
#include "engine/language/errors.h"
#include "engine/run/arguments.h"
#include "engine/run/control_statements.h"
#include "engine/run/debugger.h"
#include "engine/run/for_each.h"
#include "engine/run/run_state.h"

// A loop runs without the options that it doesn't know, and ErrorCode stays as it was. But they are
// reported: without a semicolon after the head, the first statement of the body is one of them.
static int32_t ReportUnknownOptions(THRSTR* run, const ZymLoopCommand* loop) {
    const int32_t errorCode = run->GetErrorCode();
    for (const ZymCommandOption& option : loop->options) {
        if (option.used) continue;
        if (ReportCommandParmError(run, loop, &option, nullptr) == Status::StopRun)
            return Status::StopRun;
        run->SetErrorCode(errorCode);
    }
    return 0;
}

// A WHILE test that can't be evaluated counts as 0; an UNTIL test would then never end the loop, so
// its error does.
static bool GoesOn(THRSTR* run, const ZymLoopCommand* loop, const ForEach* items, int32_t* error) {
    if (loop->forever) return true;
    if (loop->whileText && GetArgAsInt(run, loop->whileText) == 1) return true;
    if (loop->untilText && GetArgAsInt(run, loop->untilText, error) == 0 && !*error) return true;
    return !*error && items && items->HasItem();
}

static int32_t TakeStep(THRSTR* run, const ZymLoopCommand* loop, ForEach* items) {
    if (loop->incrementText) {
        const ZymCommandOption* next = loop->incrementText.get();
        int32_t status = 0;
        if (!SetVarQuickly(run, loop->loopVarText, next, &status))
            status = SetVarFromExpr(run, loop->loopVarText, next);
        if (status) return status;
    }
    return items ? items->MoveToNext() : 0;
}

// False when the user stopped the run at the end of a round.
static bool EndRound(THRSTR* run, ZymLoopCommand* loop) {
    return !run->debugger || !loop->debugCommand ||
           DebugStatementHook(run->debugger.get(), loop->debugCommand) >= 0;
}

static int32_t RunRounds(THRSTR* run, ZymLoopCommand* loop, ForEach* items, SteppedBlock& stepped,
                         Flow& flow) {
    int32_t status = 0;
    while (!status && !MustEnd(run)) {
        const bool goesOn = GoesOn(run, loop, items, &status);
        stepped.ConditionIsKnown();
        if (IsTraced(run, &TraceObject::TraceCommands))
            TraceLine(run,
                      goesOn ? "--LoopCondition(TRUE-Continue)" : "--LoopCondition(FALSE-Stop)");
        if (!goesOn) break;
        if (ZymCommand* first = loop->body.First()) {
            status = std::min(ExecuteBlock(run, first, flow), 0);
        } else {
            IsUserCancelling(run);  // an empty loop must end, too
        }
        if (flow.kind == FlowKind::Next) flow = {};
        if (MustEnd(run)) break;
        if (!EndRound(run, loop)) run->Cancel();
        stepped.Begin(run->debugger.get());
        if (!flow.GoesOn() || MustEnd(run)) break;
        if (!status) status = TakeStep(run, loop, items);
        CollectWhenDue();
    }
    return run->cancelled ? Status::StopRun : status;
}

int32_t ExecuteLoop(THRSTR* run, ZymLoopCommand* loop, Flow& flow) {
    SteppedBlock stepped(run->debugger.get());
    std::unique_ptr<ForEach> items;
    int32_t status = ReportUnknownOptions(run, loop);
    if (!status && loop->forEachText) status = MakeForEach(run, *loop, &items);
    if (!status && loop->loopVarText && loop->initText)
        status = SetVarFromExpr(run, loop->loopVarText, loop->initText);
    if (!status && items) status = items->MoveToNext();
    if (!status) status = RunRounds(run, loop, items.get(), stepped, flow);
    if (IsTraced(run, &TraceObject::TraceCommands)) TraceLine(run, "ETrace--EndLoop");
    // This loop is one of those that were to be left.
    if (flow.kind == FlowKind::Leave && --flow.levels < 1) flow = {};
    return status;
}
