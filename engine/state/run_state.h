// One run of a script: everything that lives as long as one execution of its `$MAIN`, or as long as
// an installed Event script stays resident. Every statement handler, value operation and object
// operation gets the run as its first argument.
//
// Runs live on the host's user-interface thread.
#pragma once

#include <bitset>
#include <list>
#include <memory>
#include <set>
#include <span>
#include <string>
#include <utility>

#include "base/status.h"
#include "engine/language/errors.h"
#include "engine/language/report_output.h"
#include "engine/language/script.h"
#include "engine/services/debugger.h"
#include "engine/state/execution.h"
#include "engine/state/file_channels.h"
#include "engine/state/notifications.h"
#include "engine/state/trace.h"
#include "hostkit/memory.h"
#include "values/data_space.h"

struct CallArgument;
struct SubCall;

namespace RunMode {
inline constexpr int32_t Ordinary = 2;
inline constexpr int32_t Editor = 3;         // errors also go to the editor's output pane
inline constexpr int32_t InitialScript = 4;  // makes the persistent variables
inline constexpr int32_t SystemScript = 5;   // reaches the privilege cell as `ThrHiPriCode`
inline constexpr int32_t Resident = 7;
inline constexpr int32_t AlwaysInstalled = 8;
}  // namespace RunMode

// What `RunProcByName` answers when the script lacks the procedure.
inline constexpr int32_t NoSuchProcedure = 5;

// Commands of scripts are numbered from here on, in the whole process.
inline int32_t nextCommandNumber = 100;

// A number that scripts read and write as a system variable.
class RunCell : public EVarData {
  public:
    RunCell() : EVarData(Value(0)) { declaredType = DataType::Integer; }
    int32_t Get() { return GetData().Is(DataType::Integer) ? GetData().AsInteger() : 0; }
    void Set(int32_t number) { SetData(nullptr, Value(number)); }
};

// A command that a script defined, and the procedure that it calls.
struct MenuCommandBinding {
    int32_t commandNumber;
    uint32_t commandId;
    std::string tag;
    std::string procedureName;
};

// What a procedure that handles structured reading or writing sees of its event.
struct StructEventContext {
    uint64_t host = 0;
    uint64_t object = 0;
    int32_t result = 0;
};

struct RunOptions {
    int32_t mode = RunMode::Ordinary;
    bool resident = false;
    bool debug = false;
    const HostPropValList* callerValues = nullptr;  // become parameters
    std::unique_ptr<ZymParmDataSpace> parameters;
};

struct THRSTR : public ENamedDoubleListObject {
    THRSTR(const char* name, ZymScript* script, RunOptions options = {});
    ~THRSTR() override;

    LinkRecord* HoldLink() { return links_.HoldLink(this); }

    // ---- The numbers that scripts see ----
    void SetErrorCode(int32_t code) { errorCode.Set(code); }
    int32_t GetErrorCode() { return errorCode.Get(); }
    void SetPrivilegeCell(int32_t level) { privilege.Set(level); }
    int32_t GetPrivilegeCell() { return privilege.Get(); }
    int32_t GetPlatformEncodingMode() { return platformEncodingMode.Get(); }
    int32_t GetDeclareVarMode() { return declareVarMode.Get(); }
    // A text of the run as the engine keeps texts, and one of the engine's as the run does.
    std::string ToEngineText(std::string text);
    std::string FromEngineText(std::string text);

    // ---- Errors ----
    // Goes into the next report.
    void AddRunError(int32_t code, const char* text, const ZymCommand* statement);
    // Likewise for the statement at hand; answers the code.
    int32_t Fail(int32_t code, const std::string& text) {
        AddRunError(code, text.c_str(), currentStatement);
        return code;
    }
    // Whatever the work throws is an error of the statement at hand, whose report says what it was.
    template <class Work>
    int32_t Try(Work work) {
        try {
            return work();
        } catch (...) {
            return FailForThrown();
        }
    }
    // Tells of a probable mistake in the statement at hand, which goes on.
    void Warn(const std::string& text) { ReportRunWarning(this, currentStatement, text); }
    // Does the statement at hand use what a call gives? Otherwise only a warning tells of failures.
    bool UsesAnswers() const;
    // Of work that needs another script. When that doesn't compile, its own report is enough.
    template <class Work>
    int32_t WithScript(Work work) {
        const uint32_t reported = reportedErrors;
        const int32_t status = work();
        if (status != Status::MissingCalledScript || reportedErrors == reported) return status;
        errors.ClearErrors();
        SetErrorCode(status);
        return Status::RunError;
    }
    // 0 to go on, -2999 to end the list.
    int32_t HandleCommandError(ZymCommand* statement, int32_t code);
    // The whole run ends: no more is reported, and no further statement runs.
    enum Ending : int32_t { GoesOn = 0, EndedByUser, OutOfMemory };
    void Cancel(Ending why = EndedByUser) {
        stopFlag = 1;
        cancelled = why;
    }

    // ---- Calls ----
    // In the current script or in the main one: 0 for a null name, 5 when there is no such
    // procedure.
    int32_t RunProcByName(const char* procedureName, bool inCurrentScript);
    // A call written name{arguments}. The arguments are used up.
    Result CallUserFunction(const Value& callable, std::span<CallArgument> arguments);
    // Likewise a Function of the current script.
    Result CallOwnFunction(ZymProc* function, std::span<CallArgument> arguments);
    // Calls what a SubVar refers to; 0 for any other value.
    int32_t CallSubReference(const Value& sub, Arguments arguments);
    // Runs a procedure of any script inside this run, and hands out what it gave with Return.
    int32_t RunProcWithArgs(ZymScript* script, const char* procedureName, int32_t* returned,
                            Arguments arguments);

    // ---- Files ----
    int32_t OpenReadChannel(const char* path, uint32_t bufferSize, int32_t* id, int32_t* hasBom);
    int32_t OpenWriteChannel(const char* path, const char* mode, bool writeBom, int32_t* id);
    // Null and -2404 for an unknown number. Look a channel up again after code that may run a
    // script.
    FileChannel* GetChannel(int32_t id, int32_t* error = nullptr);
    int32_t CloseChannel(int32_t id);
    char* GetChannelFileName(int32_t id);  // "" for an unknown number

    // ---- Notifications of the host ----
    void BindNotifications(ZymScript* script);
    void UnbindNotifications();

    const ScriptHold mainScript;
    ZymScript* currentScript;  // whoever switches it holds the script meanwhile
    // While a Function's defaults are evaluated among its caller's names: where more procedures
    // are. Calls that they make don't see them.
    struct Defaults {
        ZymScript* script = nullptr;
        const CallSpace* caller = nullptr;
    } defaults;
    const SubCall* subCall = nullptr;  // the innermost one
    ZymProc* currentProcedure = nullptr;
    ZymCommand* currentStatement = nullptr;  // null between lists

    RunCell errorCode;
    RunCell privilege;
    RunCell platformEncodingMode;
    RunCell declareVarMode;
    RunCell quickEvalMode;
    RunCell shortLogicalEvalMode;

    const int32_t runMode;
    const bool resident;
    const bool debug;

    int32_t returnValueSet = 0;  // a Return outside a Function gave the value below
    int32_t returnValue = 0;
    int32_t stopFlag = 0;  // no further statement runs
    Ending cancelled = GoesOn;

    int32_t runningEvents = 0;  // of a resident run
    bool isEnding = false;      // its Terminate runs, and may uninstall scripts, itself as well

    std::bitset<HighestNotification + 1> subscriptions;  // by the code of the notification
    std::list<MenuCommandBinding> menuCommands;
    std::list<FileChannel> channels;
    std::unique_ptr<ZymObjectInterface> defaultVMObject;  // the system variable EDefKyxVM
    EDataSpace dataSpace;
    ZymErrorHandler errors;
    std::set<std::string> warnings;  // that were told
    std::unique_ptr<TraceObject> traceObject;
    std::unique_ptr<DebugRunControl> debugger;  // only in debug runs
    StructEventContext structRead;
    StructEventContext structWrite;

  private:
    int32_t FailForThrown();

    std::unique_ptr<ZymParmDataSpace> parameters_;  // those that the run began with
    LinkTarget<THRSTR> links_;
};

// What a statement sets off: an event, or another script. A user who cancels that means the
// statement's run, too, which might set it off for ever. What he set off himself ends alone.
// A shortage of memory stays with the statement that met it; one outside of all runs is nobody's.
class SetOffByStatement {
  public:
    SetOffByStatement() = default;
    SetOffByStatement(const SetOffByStatement&) = delete;
    SetOffByStatement& operator=(const SetOffByStatement&) = delete;
    ~SetOffByStatement() {
        hostMemoryWasShort |= memoryWasShort_;
        if (end == THRSTR::EndedByUser && run_) run_->Cancel();
    }

    THRSTR::Ending end = THRSTR::GoesOn;

  private:
    THRSTR* const run_ = RunAtWork();
    const bool memoryWasShort_ = std::exchange(hostMemoryWasShort, false);
};

// An event may come while its run is at work. What it does with Return or LeaveScript is its own
// and doesn't reach that work.
class EventScope {
  public:
    explicit EventScope(THRSTR* run)
        : run_(run),
          returnValueSet_(run->returnValueSet, 0),
          returnValue_(run->returnValue, 0),
          stopFlag_(run->stopFlag, 0),
          cancelled_(run->cancelled, THRSTR::GoesOn) {}
    ~EventScope() { event_.end = run_->cancelled; }

  private:
    SetOffByStatement event_;  // destroyed last, when the run is again as it was
    const THRSTR* const run_;
    const ExecutionScope executing_;
    const RunningProcedure::Event procedures_;
    const Scoped<int32_t> returnValueSet_;
    const Scoped<int32_t> returnValue_;
    const Scoped<int32_t> stopFlag_;
    const Scoped<THRSTR::Ending> cancelled_;
};

inline bool IsTraced(const THRSTR* run, int32_t TraceObject::*topic) {
    return run->traceObject && run->traceObject->Traces(topic);
}
// The run was stopped, or is on its way out of calls that nest too deep.
inline bool MustEnd(const THRSTR* run) {
    return run->stopFlag || RunningProcedure::MustEnd();
}

ZymProc* FindScriptProc(THRSTR* run, ZymScript* script, const char* name);
