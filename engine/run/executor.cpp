#include "engine/run/executor.h"

#include <array>
#include <new>
#include <utility>

#include "core/collector.h"
#include "core/format.h"
#include "core/stack_guard.h"
#include "core/text.h"
#include "engine/language/report_output.h"
#include "engine/run/arguments.h"
#include "engine/run/control_statements.h"
#include "engine/run/debugger.h"
#include "engine/run/execution.h"
#include "host/symbols/symbols.h"
#include "hostkit/calls.h"
#include "hostkit/error_word.h"
#include "hostkit/memory.h"
#include "hostkit/records.h"

static std::array<StatementHandler, StatementCode::Debug + 1> handlers{};

void RegisterStatements(std::span<const StatementRow> rows) {
    for (const StatementRow& row : rows) handlers.at(row.code) = row.handler;
}

// ---- Traces ----

static void TraceStatement(THRSTR* run, const ZymCommand* statement) {
    std::string line = FormatText("ETrace--%s", statement->Name());
    const ZymCommandOption* first = statement->options.first;
    if (statement->code == StatementCode::New && first && first->IsPositional())
        line += "(" + first->value + ")";
    line += FormatText(" Line(%d)", statement->line);
    // These two go on with the line.
    const bool staysOpen =
        statement->code == StatementCode::If || statement->code == StatementCode::Set;
    staysOpen ? Trace(run, line) : TraceLine(run, line);
}

static void TraceResult(THRSTR* run, const ZymCommand* statement, int32_t result) {
    TraceLine(run, FormatText("ETrace--**Error**(%d) Message(%s)--Command(%s) Line(%d)", result,
                              ErrorCodeText(result), statement->Name(), statement->line));
}

// ---- Control statements ----

static bool IsTrue(THRSTR* run, const ZymCommandOption* condition) {
    const bool isTrue = condition && GetArgAsBool(run, condition) != 0;
    if (IsTraced(run, &TraceObject::TraceCommands))
        TraceLine(run, FormatText("--Condition(%s)--(%s)", condition ? condition->value : "",
                                  isTrue ? "TRUE" : "FALSE"));
    return isTrue;
}

static int32_t ExecuteIf(THRSTR* run, ZymIfCommand* statement, Flow& flow) {
    SteppedBlock stepped(run->debugger.get());
    const bool isTrue = IsTrue(run, statement->Condition());
    stepped.ConditionIsKnown();
    ZymCommand* first = (isTrue ? statement->thenCommands : statement->elseCommands).First();
    return first ? ExecuteBlock(run, first, flow) : 0;
}

static int32_t ExecuteLeaveLoop(THRSTR* run, const ZymCommand* statement, Flow& flow) {
    const ZymCommandOption* levels = statement->options.first;
    flow = {FlowKind::Leave, levels ? GetArgAsInt(run, levels) : 1};
    return 0;
}

static int32_t ExecuteReturnFromFunction(THRSTR* run, const ZymCommand* statement, Flow& flow) {
    flow = {FlowKind::Return, Flow::AllLevels};
    if (!statement->options.first) return 0;
    Result value = EvalExprValue(run, statement->options.first);
    if (value) SetResultVar(run->dataSpace, run, value.Take());
    return value.Status();
}

static int32_t ExecuteDebugMarker(THRSTR* run, ZymCommand* marker) {
    if (!run->debugger || DebugStatementHook(run->debugger.get(), marker) >= 0) return 0;
    run->Cancel();
    return Status::StopRun;
}

// A handler marks the options that it has used. When one of them calls a function that comes to the
// same statement, the outer execution finds its marks as they were.
class OptionMarks {
  public:
    explicit OptionMarks(ZymCommand* statement) : statement_(statement) {
        if (statement_->running)
            for (const ZymCommandOption& option : statement_->options) kept_.push_back(option.used);
        ++statement_->running;
    }
    OptionMarks(const OptionMarks&) = delete;
    OptionMarks& operator=(const OptionMarks&) = delete;
    ~OptionMarks() {
        if (--statement_->running == 0) return;
        const uint32_t* mark = kept_.data();
        for (ZymCommandOption& option : statement_->options) option.used = *mark++;
    }

  private:
    ZymCommand* const statement_;
    std::vector<uint32_t> kept_;
};

static int32_t CallHandler(THRSTR* run, ZymCommand* statement, int32_t formerStatus) {
    const uint32_t code = static_cast<uint32_t>(statement->code);
    const StatementHandler handler = code < handlers.size() ? handlers[code] : nullptr;
    if (!handler) return formerStatus;
    const OptionMarks marks(statement);
    return handler(run, statement);
}

// Statements that steer, and calls, are the executor's own. A statement without a handler leaves
// the status as the one before it did.
static int32_t Dispatch(THRSTR* run, ZymCommand* statement, int32_t formerStatus, Flow& flow) {
    switch (statement->code) {
        case StatementCode::If:
            return ExecuteIf(run, static_cast<ZymIfCommand*>(statement), flow);
        case StatementCode::Loop:
            return ExecuteLoop(run, static_cast<ZymLoopCommand*>(statement), flow);
        case StatementCode::Run:
            return ExecuteRun(run, statement);
        case StatementCode::RunFunction:
            return ExecuteRunFunction(run, statement);
        case StatementCode::LeaveLoop:
            return ExecuteLeaveLoop(run, statement, flow);
        case StatementCode::LeaveSub:
            flow = {FlowKind::Leave, Flow::AllLevels};
            return 0;
        case StatementCode::LeaveScript:
            flow = {FlowKind::Leave, Flow::AllLevels};
            run->stopFlag = 1;
            return 0;
        case StatementCode::LoopNext:
            flow = {FlowKind::Next, 0};
            return 0;
        case StatementCode::Return:
            if (run->currentProcedure->IsFunction())
                return ExecuteReturnFromFunction(run, statement, flow);
            break;
        case StatementCode::Set: {
            const ZymCommandOption* target = statement->options.first;
            int32_t status = 0;
            if (target && SetVarQuickly(run, target, target->next, &status)) return status;
            break;
        }
        case StatementCode::Debug:
            return ExecuteDebugMarker(run, statement);
        case StatementCode::Quit: {
            const int32_t status = CallHandler(run, statement, formerStatus);
            quitRequested = true;
            return status;
        }
        case StatementCode::Read: {
            const int32_t status = CallHandler(run, statement, formerStatus);
            if (status > 0) run->SetErrorCode(status);
            return status;
        }
    }
    return CallHandler(run, statement, formerStatus);
}

// Not just for one large thing: there is hardly any left.
static bool IsMemoryUsedUp() {
    constexpr size_t Little = 1 << 20;
    const HostOwned<void> block(HostAllocate(Little));
    hostMemoryWasShort = false;
    return !block;
}

// A shortage of memory is an error of the statement that met it, also where part of the work was
// left out without a word; the script goes on as after others. But one that has used up the memory
// ends, and so do the calls that it is nested in: what it held is needed to go on, by the host,
// too.
static int32_t DispatchWithinMemory(THRSTR* run, ZymCommand* statement, int32_t formerStatus,
                                    Flow& flow) {
    int32_t status = Status::MemoryFailure;
    try {
        status = Dispatch(run, statement, formerStatus, flow);
    } catch (const std::bad_alloc&) {
    }
    if (!std::exchange(hostMemoryWasShort, false)) return status;
    const bool isTold = IsReportedAlready(status) || run->GetErrorCode() == Status::MemoryFailure;
    if (!isTold) status = Status::MemoryFailure;
    if (!IsMemoryUsedUp()) return status;
    RunningProcedure::EndAllButFirst();
    ReportRunError(run, statement, nullptr, status);
    run->Cancel(THRSTR::OutOfMemory);
    return Status::StopRun;
}

// ---- Lists ----

// The host is asked now and then whether the user wants to stop.
bool AskWhetherUserCancels(THRSTR* run) {
    if (!HostIsCancelPending()) return false;
    const char* name = run->currentScript->Name();
    ReportInAlert(FormatText("User Aborted Script!!\n%s", name ? name : "NoName"),
                  AlertStyle::Warning);
    run->Cancel();
    return true;
}

int32_t THRSTR::HandleCommandError(ZymCommand* statement, int32_t code) {
    if (cancelled) return Status::StopRun;
    if (ReportRunError(this, statement, nullptr, code) != Status::StopRun) return 0;
    Cancel();
    return Status::StopRun;
}

static int32_t ExecuteStatement(THRSTR* run, ZymCommand* statement, int32_t formerStatus,
                                Flow& flow) {
    run->currentStatement = statement;
    run->notesBeforeStatement = static_cast<int32_t>(run->errors.count);
    if (IsTraced(run, &TraceObject::TraceCommands)) TraceStatement(run, statement);
    HostSetError(0);
    int32_t status = DispatchWithinMemory(run, statement, formerStatus, flow);
    const int32_t result = status ? status : static_cast<int32_t>(flow.kind);
    if (result && IsTraced(run, &TraceObject::TraceCommands)) TraceResult(run, statement, result);
    if (status < 0) status = run->HandleCommandError(statement, status);
    if (run->debugger) run->debugger->AfterStatement(statement);
    if (flow.GoesOn()) run->lastResult = status;
    return status;
}

int32_t EndNestedCalls(THRSTR* run, ZymCommand* statement) {
    RunningProcedure::EndAllButFirst();
    run->AddRunError(Status::InternalError, "Too many nested calls", statement);
    return ReportRunError(run, statement, nullptr, Status::InternalError);
}

int32_t ExecuteBlock(THRSTR* run, ZymCommand* first, Flow& flow) {
    const Scoped currentStatement(run->currentStatement, first);
    if (first && !HasStackLeft()) {
        // People don't know of the markers in between.
        const bool isMarker = first->code == StatementCode::Debug && first->next;
        return EndNestedCalls(run, isMarker ? static_cast<ZymCommand*>(first->next) : first);
    }
    int32_t status = 0;
    for (ZymCommand* statement = first; !MustEnd(run);
         statement = static_cast<ZymCommand*>(statement->next)) {
        // A marker stands between any two statements of a debug run, and must not slow it down.
        if (statement && statement->code == StatementCode::Debug &&
            !IsTraced(run, &TraceObject::TraceCommands)) {
            run->currentStatement = statement;
            const int32_t failure = DispatchWithinMemory(run, statement, 0, flow);
            if (failure < 0) status = run->HandleCommandError(statement, failure);
            continue;
        }
        const bool cancelled = IsUserCancelling(run);
        if (statement && !cancelled) status = ExecuteStatement(run, statement, status, flow);
        CollectWhenDue();
        if (!statement || cancelled || !flow.GoesOn()) break;
    }
    return run->cancelled ? Status::StopRun : status;
}

int32_t ExecuteCommandList(THRSTR* run, ZymProc* procedure, ZymCommand* first, Flow* flow) {
    const RunningProcedure running;
    const ExecutionScope executing({run->mainScript.Get(), run->currentScript, run, procedure});
    const Scoped currentProcedure(run->currentProcedure, procedure);
    const Scoped<ZymCommand*> currentStatement(run->currentStatement, nullptr);
    Flow own;
    return ExecuteBlock(run, first, flow ? *flow : own);
}
