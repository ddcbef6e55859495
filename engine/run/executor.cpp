#include "engine/run/executor.h"

#include <array>
#include <utility>

#include "base/format.h"
#include "base/stack_guard.h"
#include "base/status.h"
#include "engine/language/report_output.h"
#include "engine/language/statement_code.h"
#include "engine/run/arguments.h"
#include "engine/run/control_statements.h"
#include "engine/run/evaluator.h"
#include "engine/run/prepared_procedure.h"
#include "engine/services/debugger.h"
#include "engine/state/execution.h"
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

static void TraceFailure(THRSTR* run, const ZymCommand* statement, int32_t result) {
    TraceLine(run, FormatText("ETrace--**Error**(%d) Message(%s)--Command(%s) Line(%d)", result,
                              ErrorCodeText(result), statement->Name(), statement->line));
}

// ---- Statements ----

static bool IsTrue(THRSTR* run, ZymIfCommand* statement) {
    const ZymCommandOption* condition = statement->Condition();
    int32_t status = 0;
    const bool isTrue = condition && EvaluateTruth(run, PreparedOf(*condition), &status);
    if (status) TellOfCondition(run, *condition, status);
    if (IsTraced(run, &TraceObject::TraceCommands))
        TraceLine(run, FormatText("--Condition(%s)--(%s)", condition ? condition->value : "",
                                  isTrue ? "TRUE" : "FALSE"));
    return isTrue;
}

static int32_t ReturnFromFunction(THRSTR* run, const ZymCommandOption* option) {
    if (!option) return 0;
    Result value = Evaluate(run, PreparedOf(*option));
    if (value) SetResultVar(run->dataSpace, run, value.Take());
    return value.Status();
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
static int32_t EndForMemory(THRSTR* run, ZymCommand* statement, int32_t status) {
    hostMemoryWasShort = false;
    const bool isTold = IsReportedAlready(status) || run->GetErrorCode() == Status::MemoryFailure;
    if (!isTold) status = Status::MemoryFailure;
    if (!IsMemoryUsedUp()) return status;
    ReportRunError(run, statement, nullptr, status);
    RunningProcedure::EndAllButFirst();
    run->Cancel(THRSTR::OutOfMemory);
    return Status::StopRun;
}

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

int32_t EndNestedCalls(THRSTR* run, ZymCommand* statement) {
    run->AddRunError(Status::InternalError, "Too many nested calls", statement);
    const int32_t status = ReportRunError(run, statement, nullptr, Status::InternalError);
    RunningProcedure::EndAllButFirst();
    return status;
}

// ---- Procedures ----

namespace {

// Where a statement leads that ends blocks early.
enum class WayOut {
    None,
    Leave,   // as many loops as `levels` says
    Return,  // end the Function
    Next,    // go on with the next round of the innermost loop
};

// Carries out the steps of one procedure. A way out passes the end of each block that it leaves.
class ProcedureRun {
  public:
    ProcedureRun(THRSTR* run, const PreparedProcedure& procedure)
        : run_(run), procedure_(procedure) {}

    // Answers -2999 when the run was cancelled.
    int32_t CarryOut();

  private:
    // More loops than can be nested: LeaveSub ends the whole procedure.
    static constexpr int32_t AllLevels = 99999;
    // What a ForEach loop walks.
    struct Items {
        const ZymCommand* loop;
        std::unique_ptr<ForEach> walk;
    };

    bool Begin(const ProcedureStep& step);
    int32_t Dispatch(ZymCommand* statement);
    int32_t Steer(WayOut way, int32_t levels) {
        way_ = way;
        levels_ = levels;
        return 0;
    }
    const ProcedureStep* Finish(const ProcedureStep& step, int32_t status);
    const ProcedureStep* PassMarker(const ProcedureStep& step);
    const ProcedureStep* EnterIf(const ProcedureStep& step);
    const ProcedureStep* EnterLoop(const ProcedureStep& step);
    const ProcedureStep* EndRound(const ProcedureStep& step);
    const ProcedureStep* EndLoop(const ProcedureStep& step);
    ForEach* ItemsOf(const ZymCommand* loop) const {
        return items_.empty() || items_.back().loop != loop ? nullptr : items_.back().walk.get();
    }

    THRSTR* const run_;
    const PreparedProcedure& procedure_;
    int32_t status_ = 0;  // of the last statement
    WayOut way_ = WayOut::None;
    int32_t levels_ = 0;
    std::vector<Items> items_;
};

int32_t ProcedureRun::CarryOut() {
    for (const ProcedureStep* step = procedure_.First();;) {
        switch (step->kind) {
            case ProcedureStep::Statement:
                step = Begin(*step)
                           ? Finish(*step, run_->Try([&] { return Dispatch(step->statement); }))
                           : step->wayOut;
                break;
            case ProcedureStep::Marker:
                step = PassMarker(*step);
                break;
            case ProcedureStep::If:
                step = EnterIf(*step);
                break;
            case ProcedureStep::Loop:
                step = EnterLoop(*step);
                break;
            case ProcedureStep::EndBlock:
                if (!MustEnd(run_)) IsUserCancelling(run_);
                CollectWhenDue();
                step = step->wayOut;
                break;
            case ProcedureStep::EndRound:
                step = EndRound(*step);
                break;
            case ProcedureStep::EndIf:
                step = Finish(*step, run_->cancelled ? Status::StopRun : status_);
                break;
            case ProcedureStep::EndLoop:
                step = EndLoop(*step);
                break;
            case ProcedureStep::Begin:
            case ProcedureStep::End:
                if (run_->cancelled) return Status::StopRun;
                return RunningProcedure::MustEnd() ? Status::RunError : status_;
        }
    }
}

// False when the run must end, or the user wants it to.
inline bool ProcedureRun::Begin(const ProcedureStep& step) {
    if (MustEnd(run_) || IsUserCancelling(run_)) return false;
    RunningProcedure::GoOn();
    run_->currentStatement = step.statement;
    if (IsTraced(run_, &TraceObject::TraceCommands)) TraceStatement(run_, step.statement);
    HostSetError(0);
    return true;
}

// Statements that steer, and calls, are the executor's own. One without a handler leaves the status
// as the one before it did.
inline int32_t ProcedureRun::Dispatch(ZymCommand* statement) {
    const ZymCommandOption* option = statement->options.first;
    switch (statement->code) {
        case StatementCode::Set:
            if (!option || !option->next || option->next->value.empty() || run_->traceObject) break;
            return Assign(run_, PreparedOf(*option), PreparedOf(*option->next));
        case StatementCode::Run:
            return ExecuteRun(run_, statement);
        case StatementCode::RunFunction:
            return ExecuteRunFunction(run_, statement);
        case StatementCode::Return:
            if (!run_->currentProcedure->IsFunction()) break;
            Steer(WayOut::Return, AllLevels);
            return ReturnFromFunction(run_, option);
        case StatementCode::LeaveLoop:
            return Steer(WayOut::Leave, option ? GetArgAsInt(run_, option) : 1);
        case StatementCode::LeaveScript:
            run_->stopFlag = 1;
            return Steer(WayOut::Leave, AllLevels);
        case StatementCode::LeaveSub:
            return Steer(WayOut::Leave, AllLevels);
        case StatementCode::LoopNext:
            return Steer(WayOut::Next, 0);
        case StatementCode::Quit: {
            const int32_t status = CallHandler(run_, statement, status_);
            quitRequested = true;
            return status;
        }
        case StatementCode::Read: {
            const int32_t status = CallHandler(run_, statement, status_);
            if (status > 0) run_->SetErrorCode(status);
            return status;
        }
    }
    return CallHandler(run_, statement, status_);
}

// Tells what came of a statement, and answers where it leads.
inline const ProcedureStep* ProcedureRun::Finish(const ProcedureStep& step, int32_t status) {
    if (hostMemoryWasShort) [[unlikely]]
        status = EndForMemory(run_, step.statement, status);
    if (status < 0 && IsTraced(run_, &TraceObject::TraceCommands))
        TraceFailure(run_, step.statement, status);
    status_ = status < 0 ? run_->HandleCommandError(step.statement, status) : status;
    if (run_->debugger) run_->debugger->AfterStatement(step.statement);
    CollectWhenDue();
    return way_ == WayOut::None ? &step + 1 : step.wayOut;
}

// A marker stands between any two statements of a debug run, and must not slow it down.
const ProcedureStep* ProcedureRun::PassMarker(const ProcedureStep& step) {
    const bool isTraced = IsTraced(run_, &TraceObject::TraceCommands);
    if (isTraced ? !Begin(step) : MustEnd(run_)) return step.wayOut;
    run_->currentStatement = step.statement;
    if (run_->debugger && DebugStatementHook(run_->debugger.get(), step.statement) < 0)
        run_->Cancel();
    return &step + 1;
}

// ---- Blocks ----

const ProcedureStep* ProcedureRun::EnterIf(const ProcedureStep& step) {
    if (!Begin(step)) return step.wayOut;
    bool isTrue = false;
    const SteppedBlock stepped(run_->debugger.get());
    status_ = run_->Try([&] {
        isTrue = IsTrue(run_, static_cast<ZymIfCommand*>(step.statement));
        return 0;
    });
    return status_ ? procedure_.EndOf(step) : isTrue ? &step + 1 : procedure_.Otherwise(step);
}

const ProcedureStep* ProcedureRun::EnterLoop(const ProcedureStep& step) {
    if (!Begin(step)) return step.wayOut;
    auto* loop = static_cast<ZymLoopCommand*>(step.statement);
    bool goesOn = false;
    const SteppedBlock stepped(run_->debugger.get());
    status_ = run_->Try([&] {
        std::unique_ptr<ForEach> walk;
        int32_t status = BeginLoop(run_, loop, &walk);
        const ForEach* items = walk.get();
        if (walk) items_.push_back({loop, std::move(walk)});
        if (!status && !MustEnd(run_)) goesOn = LoopGoesOn(run_, loop, items, &status);
        return status;
    });
    return goesOn ? &step + 1 : procedure_.EndOf(step) + 1;
}

// Ways out come here, too.
const ProcedureStep* ProcedureRun::EndRound(const ProcedureStep& step) {
    auto* loop = static_cast<ZymLoopCommand*>(step.statement);
    run_->currentStatement = loop;
    status_ = 0;
    if (way_ == WayOut::Next) way_ = WayOut::None;
    if (MustEnd(run_)) return &step + 1;
    RunningProcedure::GoOn();
    if (run_->debugger && loop->debugCommand &&
        DebugStatementHook(run_->debugger.get(), loop->debugCommand) < 0)
        run_->Cancel();
    // Each round is stepped over on its own, also the one that left the loop.
    const SteppedBlock stepped(run_->debugger.get());
    if (way_ != WayOut::None || MustEnd(run_)) return &step + 1;
    bool goesOn = false;
    status_ = run_->Try([&] {
        ForEach* const items = ItemsOf(loop);
        int32_t status = TakeLoopStep(run_, loop, items);
        CollectWhenDue();
        if (!status && !MustEnd(run_)) goesOn = LoopGoesOn(run_, loop, items, &status);
        return status;
    });
    return goesOn ? &procedure_.BlockOf(step) + 1 : &step + 1;
}

const ProcedureStep* ProcedureRun::EndLoop(const ProcedureStep& step) {
    if (IsTraced(run_, &TraceObject::TraceCommands)) TraceLine(run_, "ETrace--EndLoop");
    if (ItemsOf(step.statement)) items_.pop_back();
    // This loop is one of those that were to be left.
    if (way_ == WayOut::Leave && --levels_ < 1) way_ = WayOut::None;
    return Finish(step, run_->cancelled ? Status::StopRun : status_);
}

}  // namespace

int32_t ExecuteCommandList(THRSTR* run, ZymProc* procedure) {
    const RunningProcedure running;
    const ExecutionScope executing(run->mainScript.Get(), run->currentScript, run, procedure);
    const Scoped currentProcedure(run->currentProcedure, procedure);
    ZymCommand* const first = procedure->commands.First();
    const Scoped currentStatement(run->currentStatement, first);
    if (first && (RunningProcedure::AreTooMany() || !HasStackLeft())) {
        // People don't know of the markers in between.
        const bool isMarker = first->code == StatementCode::Debug && first->next;
        return EndNestedCalls(run, isMarker ? static_cast<ZymCommand*>(first->next) : first);
    }
    return ProcedureRun(run, PreparedProcedure::Of(*procedure)).CarryOut();
}
