// Calls: how the procedures and methods run that a statement or an expression names.
#include <algorithm>

#include "core/format.h"
#include "core/pointers.h"
#include "core/status.h"
#include "core/strings.h"
#include "engine/run/arguments.h"
#include "engine/run/callable.h"
#include "engine/run/control_statements.h"
#include "engine/run/execution.h"
#include "engine/run/executor.h"
#include "engine/run/parameters.h"

namespace {

// ---- Procedures ----

// A call has parameters and locals of its own, and its script is the current one.
class CallFrame {
  public:
    CallFrame(THRSTR* run, ZymScript* script, ParameterSpace parameters)
        : run_(run),
          script_(script),
          callersScript_(std::exchange(run->currentScript, script)),
          callersParameters_(SwapParmSpace(&run->dataSpace, parameters.release())),
          callersLocals_(SwapLocalVarList(&run->dataSpace, nullptr)) {}
    CallFrame(const CallFrame&) = delete;
    CallFrame& operator=(const CallFrame&) = delete;
    ~CallFrame() {
        ReplaceLocalVarList(&run_->dataSpace, callersLocals_);
        ReplaceParmSpace(&run_->dataSpace, callersParameters_);
        run_->currentScript = callersScript_;
    }

  private:
    THRSTR* run_;
    const ScriptHold script_;
    ZymScript* callersScript_;
    ZymParmDataSpace* callersParameters_;
    EVarList* callersLocals_;
};

// Positive answers are a statement's own business.
int32_t RunProcedure(THRSTR* run, ZymProc* procedure) {
    return std::min(ExecuteCommandList(run, procedure, procedure->commands.First()), 0);
}

void TraceCall(THRSTR* run, int32_t TraceObject::*topic, const char* what, const char* name) {
    if (IsTraced(run, topic)) TraceLine(run, FormatText("ETrace--%s (%s)", what, View(name)));
}

void TraceResult(THRSTR* run, int32_t TraceObject::*topic, const char* what, const char* name,
                 DPKTSTR* result) {
    if (!IsTraced(run, topic)) return;
    const HeapText text(result ? result->GetTextCopy(run) : StrDup("NULL"));
    TraceLine(run, FormatText("ETrace--%s (%s) Result(%s)", what, View(name), View(text.get())));
}

int32_t CallSub(THRSTR* run, const Callable& sub, ParameterSpace parameters) {
    const char* name = sub.procedure->Name();
    const CallFrame frame(run, sub.script.Get(), std::move(parameters));
    TraceCall(run, &TraceObject::TraceSubs, "Sub", name);
    const int32_t status = RunProcedure(run, sub.procedure);
    TraceCall(run, &TraceObject::TraceSubs, "EndSub", name);
    return status;
}

int32_t CallFunction(THRSTR* run, ZymScript* script, ZymProc* function,
                     std::span<DPKTSTR* const> arguments, DataPacket* result) {
    constexpr auto Topic = &TraceObject::TraceUserFunctions;
    auto parameters = std::make_unique<ZymParmDataSpace>();
    int32_t status = BindFunctionArguments(run, function, arguments, parameters.get());
    if (status) return status;
    const char* name = function->Name();
    const CallFrame frame(run, script, std::move(parameters));
    SetResultVar(&run->dataSpace, run, MakeResultNull(run, nullptr));
    TraceCall(run, Topic, "UserFunction", name);
    status = RunProcedure(run, function);
    if (!status) result->packet = GetResultValue(&run->dataSpace);
    if (!result->packet) result->packet = MakeResultNull(run, nullptr);
    TraceResult(run, Topic, "EndUserFunction", name, result->packet);
    return status;
}

// ---- Methods of script objects ----

int32_t CallMethod(THRSTR* run, const Callable& callable, NamedArgList* arguments,
                   DataPacket* result, const char* kind) {
    ObjectCall object(callable.object.Get());
    if (!object) return run->Fail(Status::MissingObject, "Missing ZymObject");
    const int32_t status = object->RunMethod(run, callable.method.c_str(), arguments, result);
    if (status == Status::MissingSubroutine)
        run->Fail(status, FormatText("Missing ZymObject %s(%s)", kind, callable.method));
    return status;
}

int32_t CallMethodAsFunction(THRSTR* run, const Callable& callable,
                             std::span<DPKTSTR* const> arguments, DataPacket* result) {
    constexpr auto Topic = &TraceObject::TraceSystemFunctions;
    const bool hasData = static_cast<bool>(callable.methodData);
    NamedArgList named(arguments.size() + hasData);
    const auto add = [&](int32_t index, DPKTSTR* argument) {
        int32_t error = 0;
        DPKTSTR* value = FollowArgument(run, argument, &error);
        if (value) named.Set(index, FormatText("FuncArg%d", index + 1).c_str(), value);
        return error;
    };
    int32_t status = hasData ? add(0, DuplicateDataPacket(callable.methodData.Get())) : 0;
    for (size_t i = 0; i < arguments.size() && !status; ++i)
        status = add(i + hasData, arguments[i]);
    if (status) return status;
    TraceCall(run, Topic, "Function", callable.method.c_str());
    status = CallMethod(run, callable, &named, result, "Function");
    if (!result->packet) result->packet = MakeResultNull(run, nullptr);
    if (!status) TraceResult(run, Topic, "EndFunction", callable.method.c_str(), result->packet);
    return status;
}

// A bare word is an argument of that name with the value 1.
int32_t RunMethod(THRSTR* run, const ZymCommand* statement, const Callable& callable) {
    const ZymCommandOption* newVariable = nullptr;
    std::vector<const ZymCommandOption*> given;
    for (ZymCommandOption* option = statement->options.first->next; option; option = option->next) {
        const bool isNewVariable = EqualNoCase(option->name, "NEWVAR");
        if (isNewVariable)
            newVariable = option;
        else
            given.push_back(option);
    }
    NamedArgList arguments(given.size());
    for (size_t i = 0; i < given.size(); ++i) {
        int32_t error = 0;
        const bool isWord = given[i]->IsPositional();
        DPKTSTR* value = isWord ? MakeResultInteger(run, nullptr, 1, &error)
                                : EvalExprValue(run, given[i], &error);
        if (error) return error;
        arguments.Set(i, (isWord ? given[i]->value : given[i]->name).c_str(), value);
    }
    TraceCall(run, &TraceObject::TraceSubs, "Method", callable.method.c_str());
    DataPacket result;
    const int32_t status = CallMethod(run, callable, &arguments, &result, "Method");
    TraceCall(run, &TraceObject::TraceSubs, "EndMethod", callable.method.c_str());
    if (!status && newVariable && result.packet)
        return AssignToExprTarget(run, newVariable, result.packet);
    ReleasePacket(run, result.packet);
    return status;
}

// What a Run statement names: a procedure of the script at hand, or any value that can be called.
int32_t ResolveRun(THRSTR* run, const ZymCommandOption* name, Callable& callable) {
    callable.procedure = run->currentScript->FindProc(name->value);
    if (callable.procedure) {
        callable.script = run->currentScript;
        return 0;
    }
    int32_t error = 0;
    DPKTSTR* value = EvalExpr(run, name, &error);
    // A method stays a reference to its object, which carries the name.
    const bool isMethod = value && value->typeCode == DataType::ZymObjectReference;
    if (!error && !isMethod) value = FollowArgument(run, value, &error);
    const SpentPacket called(value);
    return error ? error : Resolve(run, called.Get(), callable);
}

}  // namespace

// ---- Statements ----

int32_t ExecuteRun(THRSTR* run, ZymCommand* statement) {
    const ZymCommandOption* name = statement->options.first;
    if (!name || !name->IsPositional())
        return run->Fail(Status::MissingSubroutine, "Missing Subroutine name");
    Callable callable;
    if (const int32_t status = ResolveRun(run, name, callable)) return status;
    if (callable.isMethod) return RunMethod(run, statement, callable);
    if (callable.IsFunction())
        return run->Fail(Status::MissingSubroutine,
                         FormatText("Cannot use Function Name(%s) for a Subroutine call",
                                    callable.procedure->Name()));
    if (!callable.procedure)
        return run->Fail(Status::MissingSubroutine, "Invalid data type for a Subroutine call");
    auto parameters = std::make_unique<ZymParmDataSpace>();
    const int32_t status = BindRunArguments(run, statement, parameters.get());
    return status ? status : CallSub(run, callable, std::move(parameters));
}

int32_t ExecuteRunFunction(THRSTR* run, ZymCommand* statement) {
    const ZymCommandOption* call = statement->options.first;
    if (!call || !call->IsPositional()) return Status::MissingSubroutine;
    int32_t error = 0;
    ReleasePacket(run, EvalExprValue(run, call, &error));
    return error;
}

// ---- Calls from elsewhere ----

int32_t THRSTR::CallOwnFunction(ZymProc* function, std::span<DPKTSTR* const> arguments,
                                DataPacket* result) {
    return CallFunction(this, currentScript, function, arguments, result);
}

int32_t THRSTR::CallUserFunction(DPKTSTR* called, std::span<DPKTSTR* const> arguments,
                                 DataPacket* result) {
    Callable callable;
    if (const int32_t status = Resolve(this, called, callable)) return status;
    result->packet = nullptr;
    if (callable.isMethod) return CallMethodAsFunction(this, callable, arguments, result);
    if (callable.IsFunction())
        return CallFunction(this, callable.script.Get(), callable.procedure, arguments, result);
    if (!callable.procedure) return Status::MissingSubroutine;
    return Fail(Status::MissingSubroutine,
                FormatText("Cannot use subroutine (%s) Name for a Function call",
                           callable.procedure->Name()));
}

int32_t THRSTR::CallSubReference(DPKTSTR* sub, NamedArgList* arguments) {
    if (!sub || sub->typeCode != DataType::SubVar) return 0;
    Callable callable;
    if (sub->value.sub.object) {
        Resolve(this, sub, callable);
        DataPacket result;
        const int32_t status = CallMethod(this, callable, arguments, &result, "Subroutine");
        ReleasePacket(this, result.packet);
        return status;
    }
    callable.script = sub->Script();
    callable.procedure = callable.script ? sub->value.sub.procedure : nullptr;
    if (!callable.procedure) {
        const std::string scriptName(View(sub->value.sub.scriptName));
        const std::string subName(View(sub->value.sub.subName));
        if (scriptName.empty() || subName.empty()) return Status::MissingSubroutine;
        callable.script = FindCalledScript(this, scriptName.c_str());
        callable.procedure = callable.script ? callable.script->FindProc(subName) : nullptr;
        if (!callable.procedure) return 0;
        // Later calls find it at once.
        sub->SetSubVarByName(scriptName.c_str(), subName.c_str(), callable.script.Get(),
                             callable.procedure);
    }
    auto parameters = std::make_unique<ZymParmDataSpace>();
    BindNamedArguments(this, arguments, parameters.get());
    return CallSub(this, callable, std::move(parameters));
}

int32_t THRSTR::RunProcWithArgs(ZymScript* script, const char* procedureName, int32_t* returned,
                                NamedArgList* arguments) {
    if (!script || !procedureName) return 0;
    auto parameters = std::make_unique<ZymParmDataSpace>();
    BindNamedArguments(this, arguments, parameters.get());
    const EventScope event(this);
    execution.script = mainScript.Get();
    const CallFrame frame(this, script, std::move(parameters));
    if (IsTraced(this, &TraceObject::TraceSubs))
        TraceLine(this, FormatText("ETrace--Event(%s)", procedureName));
    RunProcByName(procedureName, true);
    if (returned) *returned = returnValue;
    if (IsTraced(this, &TraceObject::TraceSubs))
        TraceLine(this, FormatText("ETrace--EndEvent(%s)", procedureName));
    return 0;
}
