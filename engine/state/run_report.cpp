#include <cstring>

#include "base/format.h"
#include "base/guarded.h"
#include "base/log_file.h"
#include "base/program_info.h"
#include "base/status.h"
#include "base/windows_api.h"
#include "engine/language/errors.h"
#include "engine/language/report_output.h"
#include "engine/language/script_settings.h"
#include "engine/services/editor_services.h"
#include "engine/state/execution.h"
#include "engine/state/run_state.h"
#include "host/symbols/symbols.h"
#include "hostkit/calls.h"
#include "hostkit/memory.h"

namespace {

// Where the statement's line is counted.
const char* SourceFileOf(const ZymCommand* statement) {
    if (statement && statement->includeFile) return statement->includeFile;
    const char* name = execution.script ? execution.script->Name() : nullptr;
    return name ? name : "NONAME";
}

std::string WithPlace(const std::string& problem, const ZymCommand* statement) {
    return FormatText("%s: %s on command (%s) At Line(%d) in File(%s)", programInfo.productName,
                      problem, statement ? statement->Name() : "NONAME",
                      statement ? statement->line : 0, SourceFileOf(statement));
}

// Shows what went wrong, where, and what the run has noted since its last report. A run that has
// ended says nothing more: its statements fail for want of what they waited for.
void Report(THRSTR& run, const ZymCommand* statement, const std::string& problem,
            const char* consoleEnd) {
    if (run.stopFlag) return;
    ++reportedErrors;
    const ErrorSwitches& switches = scriptSettings.runErrors;
    if (!switches.console && !switches.display && !switches.logFile) return;

    std::string text = WithPlace(problem, statement);
    if (run.errors.count) text += "\r\n";
    EStrBuf noted;
    for (const ZymErrorListItem& error : Items<ZymErrorListItem>(run.errors)) {
        error.FormatWithPosition(noted, true);
        text += noted.String();
    }

    if (switches.logFile) WriteLogLine(text.c_str(), false, false);
    if (run.runMode == RunMode::Editor) EditorAppendOutput(text.c_str());
    if (switches.display && ReportInAlert(text, AlertStyle::Cancellable) != 0) run.Cancel();
    if (switches.console) ReportToConsole(text + consoleEnd);
}

// While calls that nest too deep end, each waiting statement fails for want of their value.
bool FailsForEndedCalls(THRSTR* run) {
    if (!RunningProcedure::WereTooMany()) return false;
    run->errors.ClearErrors();
    return true;
}

}  // namespace

// Without three quiet seconds in between it is the same failure still: what fails whenever a letter
// is typed or a window is painted must leave the user room to save.
static bool IsToldAlready(const Thrown& thrown) {
    constexpr uint64_t Quiet = 3000;
    static Thrown last{};
    static uint64_t lastTime = 0;
    const uint64_t now = GetTickCount64();
    const bool isSame = !std::strcmp(last.text, thrown.text) && now - lastTime < Quiet;
    last = thrown;
    lastTime = now;
    return isSame;
}

static void ReportInternalError(const char* text) {
    const std::string problem = FormatText("Internal Error (%s)", text);
    const ZymCommand* statement = RunAtWork() ? RunAtWork()->currentStatement : nullptr;
    const std::string report = statement ? WithPlace(problem, statement)
                                         : FormatText("%s: %s", programInfo.productName, problem);
    const ErrorSwitches& switches = scriptSettings.runErrors;
    if (switches.logFile) WriteLogLine(report.c_str(), false, false);
    if (switches.console) ReportToConsole(report + "\n");
    if (switches.display || !statement) ReportInAlert(report, AlertStyle::Warning);
}

void ReportThrown(const Thrown& thrown) noexcept {
    const bool isShortage = thrown.status == Status::MemoryFailure;
    if (isShortage && RunAtWork()) return void(hostMemoryWasShort = true);  // its statement tells
    ++reportedErrors;
    if (IsToldAlready(thrown)) return;
    try {
        if (isShortage)
            HostAlert("Memory Failure--Aborting", AlertStyle::Warning);
        else
            ReportInternalError(thrown.text);
    } catch (...) {
        HostAlert("Internal Error", AlertStyle::Warning);
    }
    IsToldAlready(thrown);  // the quiet begins with the answer
}

bool IsReportedAlready(int32_t code) {
    return code == Status::StopRun || (code >= -2099 && code <= -2000);
}

void THRSTR::AddRunError(int32_t code, const char* text, const ZymCommand* statement) {
    errors.AddError(ErrorKind::Run, code, text ? text : "Run Error", SourceFileOf(statement),
                    statement ? statement->line : 0, 0, ErrorSeverity::Fatal);
}

// For a shortage there may be no words left, and its code says enough.
int32_t THRSTR::FailForThrown() {
    const Thrown thrown = LookAtThrown();
    if (thrown.status != Status::MemoryFailure) Fail(thrown.status, thrown.text);
    return thrown.status;
}

int32_t ReportRunError(THRSTR* run, const ZymCommand* statement, const char* extraText,
                       int32_t code) {
    if (IsReportedAlready(code)) return code;
    if (FailsForEndedCalls(run)) return Status::RunError;
    if (code < -1000) {
        std::string problem = FormatText("Run Error (%s)", ErrorCodeText(code));
        if (extraText) problem += FormatText(" (%s)", extraText);
        Report(*run, statement, problem, "\r\n");
        run->errors.ClearErrors();
    }
    run->SetErrorCode(code);
    return run->cancelled ? Status::StopRun : Status::RunError;
}

int32_t ReportCommandParmError(THRSTR* run, const ZymCommand* statement,
                               const ZymCommandOption* option, const char* missingParameter) {
    if (FailsForEndedCalls(run)) return Status::RunError;
    std::string problem = "Missing Parm";
    if (option && option->IsPositional()) {
        problem = FormatText("Invalid Option(%s)", option->value);
    } else if (option) {
        problem = FormatText("Invalid Option(%s) Value(%s)", option->name, option->value);
    } else if (missingParameter) {
        problem += FormatText(" (%s)", missingParameter);
    }
    Report(*run, statement, problem, "\n");
    run->errors.ClearErrors();
    if (run->cancelled) return Status::StopRun;
    run->SetErrorCode(Status::ParameterError);
    return Status::ParameterError;
}

void ReportIgnoredOption(THRSTR* run, const ZymCommand* statement, const ZymCommandOption& option) {
    ReportRunWarning(run, statement,
                     FormatText("%s ignores %s", statement->Name(),
                                option.IsPositional() ? option.value : option.name));
}

bool IsNextStatement(const THRSTR& run, const ZymCommandOption& option) {
    if (!option.IsPositional()) return false;
    const ZymProc* called = run.currentScript ? run.currentScript->FindProc(option.value) : nullptr;
    return (called && !called->IsFunction()) || !option.AssignedPlace().empty();
}

int32_t IgnoreOption(THRSTR* run, const ZymCommand* statement, const ZymCommandOption& option) {
    const bool isFunction = option.IsPositional() && option.value.ends_with('}');
    if (isFunction || IsNextStatement(*run, option))
        return ReportCommandParmError(run, statement, &option, nullptr);
    ReportIgnoredOption(run, statement, option);
    return 0;
}

void ReportRunWarning(THRSTR* run, const ZymCommand* statement, const std::string& text) {
    if (run->stopFlag) return;
    const std::string line = WithPlace(FormatText("Warning (%s)", text), statement);
    if (!run->warnings.insert(line).second) return;
    const ErrorSwitches& switches = scriptSettings.runErrors;
    if (switches.logFile) WriteLogLine(line.c_str(), false, false);
    if (run->runMode == RunMode::Editor) EditorAppendOutput(line.c_str());
    if (switches.console) ReportToConsole(line + "\n");
}
