// Calls: what a value that is called stands for, and how its procedure or method runs.
#include <algorithm>

#include "core/format.h"
#include "core/pointers.h"
#include "core/status.h"
#include "core/strings.h"
#include "core/text.h"
#include "engine/language/loaded_scripts.h"
#include "engine/run/arguments.h"
#include "engine/run/control_statements.h"
#include "engine/run/execution.h"
#include "engine/run/executor.h"
#include "engine/run/parameters.h"

namespace {

// ---- What is called ----

struct Callable {
    bool IsMethod() const { return isMethod; }
    bool IsFunction() const { return procedure && procedure->IsFunction(); }

    ScriptHold script;
    ZymProc* procedure = nullptr;
    // Or the method of an object.
    bool isMethod = false;
    ObjectReference object;
    std::string method;
    PacketGuard methodData;  // goes before the arguments of a function call
};

// The text goes into the next report.
int32_t Fail(THRSTR* run, int32_t code, const std::string& text) {
    run->AddRunError(code, text.c_str(), run->currentStatement);
    return code;
}

std::string NameFromHost(THRSTR* run, const char* name) {
    const std::string text(View(name));
    return run->GetPlatformEncodingMode() ? text : FromHostCharset(text);
}

ScriptHold FindScript(THRSTR* run, const char* name) {
    if (EqualNoCase(View(name), View(run->currentScript->Name()))) return run->currentScript;
    return FindOrLoadScript(NameFromHost(run, name).c_str(), ScriptKind::CrossScript, run->debug,
                            run->runMode == RunMode::Editor);
}

// The name of a procedure, or an expression that gives it.
ZymProc* FindProcOrNamed(THRSTR* run, ZymScript& script, const char* name) {
    if (ZymProc* procedure = script.FindProc(View(name))) return procedure;
    const SpentPacket value(EvalExprValue(run, name));
    const bool isName = value.Get() && value.Get()->typeCode == DataType::String;
    return isName ? script.FindProc(View(value.Get()->value.text)) : nullptr;
}

int32_t ResolveByName(THRSTR* run, const char* scriptName, const char* procedureName,
                      Callable& callable) {
    if (View(scriptName).empty())
        return Fail(run, Status::MissingCalledScript, "Missing Subroutine--No Script name");
    callable.script = FindScript(run, scriptName);
    if (!callable.script)
        return Fail(run, Status::MissingCalledScript,
                    FormatText("Missing Subroutine--Cannot find script--%s", scriptName));
    callable.procedure = FindProcOrNamed(run, *callable.script, procedureName);
    if (!callable.procedure)
        return Fail(run, Status::MissingSubroutine,
                    FormatText("Missing Subroutine--Cannot find subname--%s", procedureName));
    return 0;
}

int32_t ResolveText(THRSTR* run, const char* text, Callable& callable) {
    if (View(text).empty())
        return Fail(run, Status::MissingSubroutine, "Missing Subroutine--String is empty");
    callable.procedure = run->currentScript->FindProc(View(text));
    if (!callable.procedure) return ResolveByName(run, text, MainProcName, callable);
    callable.script = run->currentScript;
    return 0;
}

int32_t ResolveScript(THRSTR* run, const DPKTSTR* value, Callable& callable) {
    callable.script = value->Script();
    if (!callable.script)
        return ResolveByName(run, value->value.script.path, MainProcName, callable);
    callable.procedure = callable.script->FindProc(MainProcName);
    if (callable.procedure) return 0;
    return Fail(run, Status::MissingSubroutine,
                "Missing Subroutine--ScriptVar does not have a main subroutine");
}

int32_t SetMethod(Callable& callable, ZymObjectInterface* object, const char* method) {
    callable.isMethod = true;
    callable.object = ObjectReference(object);
    callable.method = View(method);
    return 0;
}

int32_t ResolveSub(THRSTR* run, const DPKTSTR* value, Callable& callable) {
    const SubVarValue& sub = value->value.sub;
    if (sub.object) {
        callable.methodData.Reset(sub.methodData);
        return SetMethod(callable, value->Object(), sub.subName);
    }
    callable.script = value->Script();
    callable.procedure = callable.script ? sub.procedure : nullptr;
    if (callable.procedure) return 0;
    return ResolveByName(run, sub.scriptName, sub.subName, callable);
}

int32_t Resolve(THRSTR* run, const DPKTSTR* value, Callable& callable) {
    switch (value ? value->typeCode : DataType::Null) {
        case DataType::String:
            return ResolveText(run, value->value.text, callable);
        case DataType::ZymObject:
            return SetMethod(callable, value->Object(), MainProcName);
        case DataType::ScriptVar:
            return ResolveScript(run, value, callable);
        case DataType::LibVar:
            return ResolveByName(run,
                                 FormatText("%s\\MAIN", View(value->value.library.path)).c_str(),
                                 MainProcName, callable);
        case DataType::SubVar:
            return ResolveSub(run, value, callable);
        case DataType::ZymObjectPointer:
        case DataType::ZymObjectReference: {
            E_ZymObjectPointer* pointer = value->value.objectPointer;
            DPKTSTR* key = pointer ? pointer->GetPropertyKey() : nullptr;
            if (key && key->typeCode == DataType::VarName)
                return SetMethod(callable, pointer->object.Get(), key->value.text);
            return 0;
        }
    }
    return Fail(run, Status::MissingSubroutine,
                "Missing Subroutine--Invalid data type for subroutine name");
}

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
    if (!object) return Fail(run, Status::MissingObject, "Missing ZymObject");
    const int32_t status = object->RunMethod(run, callable.method.c_str(), arguments, result);
    if (status == Status::MissingSubroutine)
        Fail(run, status, FormatText("Missing ZymObject %s(%s)", kind, callable.method));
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
        return Fail(run, Status::MissingSubroutine, "Missing Subroutine name");
    Callable callable;
    if (const int32_t status = ResolveRun(run, name, callable)) return status;
    if (callable.IsMethod()) return RunMethod(run, statement, callable);
    if (callable.IsFunction())
        return Fail(run, Status::MissingSubroutine,
                    FormatText("Cannot use Function Name(%s) for a Subroutine call",
                               callable.procedure->Name()));
    if (!callable.procedure)
        return Fail(run, Status::MissingSubroutine, "Invalid data type for a Subroutine call");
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
    if (callable.IsMethod()) return CallMethodAsFunction(this, callable, arguments, result);
    if (callable.IsFunction())
        return CallFunction(this, callable.script.Get(), callable.procedure, arguments, result);
    if (!callable.procedure) return Status::MissingSubroutine;
    return Fail(this, Status::MissingSubroutine,
                FormatText("Cannot use subroutine (%s) Name for a Function call",
                           callable.procedure->Name()));
}

int32_t THRSTR::CallSubReference(DPKTSTR* sub, NamedArgList* arguments) {
    if (!sub || sub->typeCode != DataType::SubVar) return 0;
    Callable callable;
    if (sub->value.sub.object) {
        ResolveSub(this, sub, callable);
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
        callable.script = FindScript(this, scriptName.c_str());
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
