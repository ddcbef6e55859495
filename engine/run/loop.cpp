// Loop: every form of it, alone or combined. The loop goes on while any of its tests says so.
#include "base/format.h"
#include "base/status.h"
#include "engine/language/errors.h"
#include "engine/language/statement_code.h"
#include "engine/run/arguments.h"
#include "engine/run/control_statements.h"
#include "engine/run/evaluator.h"
#include "engine/run/for_each.h"
#include "engine/state/run_state.h"
#include "host/symbols/symbols.h"

// Without a misspelt Incr a loop would go on for ever, and without In through another document.
static bool LacksOption(const ZymLoopCommand* loop) {
    if (loop->forEachText) return !loop->inText || !loop->loopVarText;
    const bool counts = loop->loopVarText || loop->initText || loop->incrText;
    return counts && !(loop->loopVarText && loop->initText && loop->incrText);
}

// Its only statement may be what the loop doesn't know, a misspelt call.
static bool NeverEnds(const ZymLoopCommand* loop) {
    if (loop->forEachText || loop->incrementText) return false;
    for (const ZymCommand& statement : Items<ZymCommand>(loop->body))
        if (statement.code != StatementCode::Debug) return false;
    return true;
}

static int32_t IgnoreUnknownOptions(THRSTR* run, const ZymLoopCommand* loop) {
    for (const ZymCommandOption& option : loop->options) {
        if (option.used) continue;
        const bool isNamed = !option.IsPositional() || ZymLoopCommand::IsOptionName(option.value);
        // Any word may be the document whose option lacks its name.
        const bool isNeeded =
            (isNamed && LacksOption(loop)) || (loop->forEachText && !loop->inText);
        // Behind a forgotten semicolon.
        const bool isMethod = option.line && option.value.find('.') != std::string::npos;
        const int32_t status = isNeeded || isMethod || NeverEnds(loop)
                                   ? ReportCommandParmError(run, loop, &option, nullptr)
                                   : IgnoreOption(run, loop, option);
        if (status) return status;
    }
    return 0;
}

// A function or a method that isn't there, a variable that had to be declared, a missing bracket
// and a list in place of a number are told: what the block should do would be left out without a
// word. But it is no error: scripts go on with `While(vNode.HasNext{})` until there is no node.
void TellOfCondition(THRSTR* run, const ZymCommandOption& condition, int32_t status) {
    if (status == Status::MissingSubroutine || status == Status::MissingCalledScript ||
        status == Status::VariableNotFound || status == Status::ExpressionError ||
        status == Status::InvalidDataType)
        run->Warn(FormatText("%s counts as false: %s", condition.value, ErrorCodeText(status)));
    run->errors.ClearErrors();  // the next report is about something else
}

// A WHILE test that can't be evaluated counts as 0; an UNTIL test would then never end the loop, so
// its error does.
static bool HoldsTest(THRSTR* run, const ZymLoopCommand* loop, const ForEach* items,
                      int32_t* error) {
    if (loop->forever) return true;
    if (items) {
        // Nothing could end a loop with `Until(vFound)` behind its last item.
        if (loop->whileText || loop->untilText)
            run->Warn("ForEach goes on to its last item: only LeaveLoop ends it before");
        return items->HasItem();
    }
    int32_t status = 0;
    if (loop->whileText) {
        const int32_t wish = EvaluateInteger(run, PreparedOf(*loop->whileText), &status);
        if (wish == 1) return true;
        if (wish)
            run->Warn(
                FormatText("While goes on with 1 alone: write %s<>0", loop->whileText->value));
    }
    if (status) TellOfCondition(run, *loop->whileText, status);
    return loop->untilText && GetArgAsInt(run, loop->untilText, error) == 0 && !*error;
}

bool LoopGoesOn(THRSTR* run, const ZymLoopCommand* loop, const ForEach* items, int32_t* error) {
    const bool goesOn = HoldsTest(run, loop, items, error);
    if (IsTraced(run, &TraceObject::TraceCommands))
        TraceLine(run, goesOn ? "--LoopCondition(TRUE-Continue)" : "--LoopCondition(FALSE-Stop)");
    return goesOn;
}

int32_t BeginLoop(THRSTR* run, const ZymLoopCommand* loop, std::unique_ptr<ForEach>* items) {
    int32_t status = IgnoreUnknownOptions(run, loop);
    if (!loop->forever && !loop->whileText && !loop->untilText && !loop->forEachText)
        run->Warn("Nothing is repeated without While, Until, ForEach or Forever");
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
