// Loop: every form of it, alone or combined. The loop goes on while any of its tests says so.
#include "base/format.h"
#include "engine/language/errors.h"
#include "engine/run/arguments.h"
#include "engine/run/control_statements.h"
#include "engine/run/evaluator.h"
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
static bool HoldsTest(THRSTR* run, const ZymLoopCommand* loop, const ForEach* items,
                      int32_t* error) {
    if (loop->forever) return true;
    int32_t ignored = 0;
    if (loop->whileText && EvaluateInteger(run, PreparedOf(*loop->whileText), &ignored) == 1)
        return true;
    if (loop->untilText && GetArgAsInt(run, loop->untilText, error) == 0 && !*error) return true;
    return !*error && items && items->HasItem();
}

bool LoopGoesOn(THRSTR* run, const ZymLoopCommand* loop, const ForEach* items, int32_t* error) {
    const bool goesOn = HoldsTest(run, loop, items, error);
    if (IsTraced(run, &TraceObject::TraceCommands))
        TraceLine(run, goesOn ? "--LoopCondition(TRUE-Continue)" : "--LoopCondition(FALSE-Stop)");
    return goesOn;
}

int32_t BeginLoop(THRSTR* run, const ZymLoopCommand* loop, std::unique_ptr<ForEach>* items) {
    int32_t status = ReportUnknownOptions(run, loop);
    if (!status && loop->forEachText) status = MakeForEach(run, *loop, items);
    if (!status && loop->loopVarText && loop->initText)
        status = SetVarFromExpr(run, loop->loopVarText, loop->initText);
    return !status && *items ? (*items)->MoveToNext() : status;
}

int32_t TakeLoopStep(THRSTR* run, const ZymLoopCommand* loop, ForEach* items) {
    if (const ZymCommandOption* next = loop->incrementText.get()) {
        const int32_t status = run->traceObject
                                   ? SetVarFromExpr(run, loop->loopVarText, next)
                                   : Assign(run, PreparedOf(*loop->loopVarText), PreparedOf(*next));
        if (status) return status;
    }
    return items ? items->MoveToNext() : 0;
}
