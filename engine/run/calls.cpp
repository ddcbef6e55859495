// Calls: how the procedures and methods run that a statement or an expression names.
#include "engine/run/calls.h"

#include <algorithm>
#include <optional>

#include "base/format.h"
#include "base/short_array.h"
#include "base/status.h"
#include "base/strings.h"
#include "engine/language/errors.h"
#include "engine/members/members.h"
#include "engine/run/arguments.h"
#include "engine/run/callable.h"
#include "engine/run/control_statements.h"
#include "engine/run/executor.h"
#include "engine/run/parameters.h"
#include "engine/run/prepared_procedure.h"
#include "engine/state/execution.h"
#include "engine/state/run_state.h"
#include "values/called_values.h"
#include "values/conversions.h"

CallFrame::CallFrame(THRSTR* run, ZymScript* script, CallSpace& space)
    : script_(script),
      currentScript_(run->currentScript, script),
      call_(run->dataSpace.call, &space) {}

SubCall::SubCall(THRSTR* run, const ZymProc* sub, const ZymParmDataSpace* arguments)
    : sub(sub), arguments(arguments), caller(run->subCall), innermost_(run->subCall, this) {}

namespace {

// ---- Procedures ----

// Positive answers are a statement's own business.
int32_t RunProcedure(THRSTR* run, ZymProc* procedure) {
    return std::min(ExecuteCommandList(run, procedure), 0);
}

template <class Name>
void TraceCall(THRSTR* run, int32_t TraceObject::*topic, const char* what, const Name& name) {
    if (IsTraced(run, topic)) TraceLine(run, FormatText("ETrace--%s (%s)", what, name));
}

template <class Name>
void TraceResult(THRSTR* run, int32_t TraceObject::*topic, const char* what, const Name& name,
                 const Value& result) {
    if (IsTraced(run, topic))
        TraceLine(run,
                  FormatText("ETrace--%s (%s) Result(%s)", what, name, TextOfValue(run, result)));
}

int32_t CallSub(THRSTR* run, const Callable& sub, CallSpace& space) {
    const char* name = sub.procedure->Name();
    if (const int32_t status = BindSubDefaults(run, sub.script.Get(), sub.procedure, *space.parms))
        return status;
    const CallFrame frame(run, sub.script.Get(), space);
    const SubCall call(run, sub.procedure, space.parms);
    TraceCall(run, &TraceObject::TraceSubs, "Sub", name);
    const int32_t status = RunProcedure(run, sub.procedure);
    TraceCall(run, &TraceObject::TraceSubs, "EndSub", name);
    return status;
}

// The arguments go on by reference. A copy would have to wait for what was written just before.
Result RunFunction(THRSTR* run, ZymScript* script, ZymProc* function,
                   const std::span<CallArgument>& arguments, CallSpace& space) {
    constexpr auto Topic = &TraceObject::TraceUserFunctions;
    if (const int32_t status =
            BindFunctionArguments(run, script, function, arguments, *space.parms))
        return Failure{status};
    const CallFrame frame(run, script, space);
    space.hasResult = true;
    if (run->debugger) MakeResultVar(space);  // it is shown from the beginning
    if (run->traceObject) TraceCall(run, Topic, "UserFunction", function->Name());
    int32_t status = RunProcedure(run, function);
    // The script has ended: the statement that called must do nothing more with what it lacks.
    if (!status && run->stopFlag) status = Status::RunError;
    Value result = status ? Value() : TakeResultValue(run->dataSpace);
    if (run->traceObject) TraceResult(run, Topic, "EndUserFunction", function->Name(), result);
    if (status) return Failure{status};
    return result;
}

Result CallFunction(THRSTR* run, ZymScript* script, ZymProc* function,
                    const std::span<CallArgument>& arguments) {
    const PreparedProcedure& prepared = PreparedProcedure::Of(*function);
    std::unique_ptr<FunctionSpace> space = prepared.TakeSpace(run, arguments.size());
    Result result = RunFunction(run, script, function, arguments, *space);
    prepared.LeaveSpace(std::move(space));
    return result;
}

// ---- Methods of script objects ----

Result CallMethod(THRSTR* run, const Callable& callable, Arguments arguments, const char* kind) {
    ObjectCall object(callable.object.AsObject());
    if (!object) return Failure{run->Fail(Status::MissingObject, "Missing ZymObject")};
    Result result = object->RunMethod(run, callable.method, arguments);
    if (result.Status() == Status::MissingSubroutine)
        run->Fail(result.Status(), FormatText("Missing ZymObject %s(%s)", kind, callable.method));
    return result;
}

// Arguments of a function call, named by their position.
using PositionalArguments = ShortArray<NamedArgument, 4>;

int32_t SetArgument(THRSTR* run, PositionalArguments& arguments, size_t i, CallArgument& given) {
    Result value = ValueOfArgument(run, given);
    if (value) arguments[i] = {NameOfArgument(i + 1), value.Take(), given.place};
    return value.Status();
}

Result CallMethodAsFunction(THRSTR* run, const Callable& callable,
                            std::span<CallArgument> arguments) {
    constexpr auto Topic = &TraceObject::TraceSystemFunctions;
    const bool hasData = !callable.methodData.IsNull();
    PositionalArguments named(arguments.size() + hasData);
    if (hasData) named[0] = {NameOfArgument(1), callable.methodData};
    for (size_t i = 0; i < arguments.size(); ++i)
        if (const int32_t status = SetArgument(run, named, i + hasData, arguments[i]))
            return Failure{status};
    TraceCall(run, Topic, "Function", callable.method);
    Result result = CallMethod(run, callable, named, "Function");
    if (result) TraceResult(run, Topic, "EndFunction", callable.method, *result);
    return result;
}

bool IsWord(const ZymCommandOption& option) {
    return option.IsPositional() && IsVariableName(option.value) &&
           !(option.value[0] >= '0' && option.value[0] <= '9');
}

// A word may have been meant as the variable of that name.
bool HidesVariable(THRSTR* run, const ZymCommandOption& option) {
    if (!IsWord(option)) return false;
    EVar* variable = FindVarInScopes(run->dataSpace, InternName(option.value));
    return variable && !variable->GetData().IsNull();
}

void WarnOfArgument(THRSTR* run, const ZymCommand* statement, const std::string& method,
                    const ZymCommandOption& option, const NamedArgument& argument) {
    const std::string& written = option.IsPositional() ? option.value : option.name;
    if (HidesVariable(run, option))
        ReportRunWarning(run, statement,
                         FormatText("%s is a word here, not the variable; write %s{%s}", written,
                                    method, written));
    else if (argument.ignored)
        ReportRunWarning(run, statement, FormatText("%s ignores %s", method, written));
}

// A bare word is an argument of that name with the value 1. Any other value without a name has its
// position, as in braces.
int32_t RunMethod(THRSTR* run, const ZymCommand* statement, const Callable& callable) {
    const ZymCommandOption* newVariable = nullptr;
    std::vector<const ZymCommandOption*> options;
    std::vector<NamedArgument> arguments;
    for (ZymCommandOption* option = statement->options.first->next; option; option = option->next) {
        if (EqualNoCase(option->name, "NEWVAR")) {
            newVariable = option;
            continue;
        }
        const bool isWord = IsWord(*option);
        Result value = isWord ? Result(Value(1)) : EvalExprValue(run, option);
        if (!value) return value.Status();
        // Behind a forgotten semicolon.
        if (option->line && value->Is(DataType::SubVar))
            return ReportCommandParmError(run, statement, option, nullptr);
        options.push_back(option);
        const std::string_view name = isWord                   ? std::string_view(option->value)
                                      : option->IsPositional() ? NameOfArgument(options.size())
                                                               : std::string_view(option->name);
        arguments.push_back({name, value.Take()});
    }
    TraceCall(run, &TraceObject::TraceSubs, "Method", callable.method);
    Result result = CallMethod(run, callable, arguments, "Method");
    TraceCall(run, &TraceObject::TraceSubs, "EndMethod", callable.method);
    const bool hasRun = result.Status() != Status::MissingSubroutine;
    for (size_t i = 0; hasRun && i < options.size(); ++i)
        WarnOfArgument(run, statement, callable.method, *options[i], arguments[i]);
    if (result && newVariable) return AssignToExprTarget(run, newVariable, result.Take());
    return result.Status();
}

// What a Run statement names: a procedure of the script at hand, or any value that can be called.
int32_t ResolveRun(THRSTR* run, const ZymCommandOption* name, Callable& callable) {
    callable.procedure = run->currentScript->FindProc(name->value);
    if (callable.procedure) {
        callable.script = run->currentScript;
        return 0;
    }
    Result place = EvalExprToTarget(run, name);
    if (!place) return place.Status();
    // A method of an object is called by its name; reading it would look for a property first.
    std::optional<PartKey> last;
    if (place->IsReference() && !ReferenceOf(*place).keys.empty()) {
        std::vector<PartKey>& keys = place->Change<DataType::VarDataReference>().keys;
        last = std::move(keys.back());
        keys.pop_back();
    }
    Result called = FollowReference(run, place.Take(), false);
    if (called && last) {
        if (called->AsObject() && last->value.Is(DataType::VarName)) {
            callable.isMethod = true;
            callable.object = called.Take();
            callable.method = last->value.AsText();
            return 0;
        }
        called = GetPart(run, *called, *last);
        if (called) called = FollowReference(run, called.Take(), false);
    }
    return called ? Resolve(run, *called, callable) : called.Status();
}

}  // namespace

Result CallMethod(THRSTR* run, ZymObjectInterface& target, const ObjectMethod& method,
                  std::span<CallArgument> arguments) {
    constexpr auto Topic = &TraceObject::TraceSystemFunctions;
    PositionalArguments named(arguments.size());
    for (size_t i = 0; i < arguments.size(); ++i)
        if (const int32_t status = SetArgument(run, named, i, arguments[i])) return Failure{status};
    ObjectCall object(&target);
    TraceCall(run, Topic, "Function", method.name);
    Result result = method.call(*object, run, named);
    if (result) TraceResult(run, Topic, "EndFunction", method.name, *result);
    return result;
}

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
    CallSpace space;
    const int32_t status = BindRunArguments(run, statement, callable.procedure, *space.parms);
    return status ? status : CallSub(run, callable, space);
}

int32_t ExecuteRunFunction(THRSTR* run, ZymCommand* statement) {
    const ZymCommandOption* call = statement->options.first;
    if (!call || !call->IsPositional()) return Status::MissingSubroutine;
    for (const ZymCommandOption* option = call->next; option; option = option->next)
        if (const int32_t status = IgnoreOption(run, statement, *option)) return status;
    return EvalExprValue(run, call).Status();
}

// ---- Calls from elsewhere ----

Result THRSTR::CallOwnFunction(ZymProc* function, std::span<CallArgument> arguments) {
    return CallFunction(this, currentScript, function, arguments);
}

Result THRSTR::CallUserFunction(const Value& called, std::span<CallArgument> arguments) {
    Callable callable;
    if (const int32_t status = Resolve(this, called, callable)) return Failure{status};
    if (callable.isMethod) return CallMethodAsFunction(this, callable, arguments);
    if (callable.IsFunction())
        return CallFunction(this, callable.script.Get(), callable.procedure, arguments);
    if (!callable.procedure) return Failure{Status::MissingSubroutine};
    return Failure{Fail(Status::MissingSubroutine,
                        FormatText("Cannot use subroutine (%s) Name for a Function call",
                                   callable.procedure->Name()))};
}

// Forms may name Subs that their script doesn't have: these are told, and nothing runs.
int32_t THRSTR::CallSubReference(const Value& called, Arguments arguments) {
    if (!called.Is(DataType::SubVar)) return 0;
    Callable callable;
    if (Resolve(this, called, callable)) {
        errors.ClearErrors();
        Warn(FormatText("There is no Sub %s", called.As<DataType::SubVar>().subName));
        return 0;
    }
    int32_t status = 0;
    if (callable.isMethod) {
        status = CallMethod(this, callable, arguments, "Subroutine").Status();
    } else {
        CallSpace space;
        BindNamedArguments(this, arguments, *space.parms);
        status = CallSub(this, callable, space);
    }
    return status ? ReportRunError(this, currentStatement, nullptr, status) : 0;
}

int32_t THRSTR::RunProcByName(const char* procedureName, bool inCurrentScript) {
    if (!procedureName) return 0;
    const RunningScript script(inCurrentScript ? currentScript : mainScript.Get());
    ZymProc* procedure = FindScriptProc(this, script.Get(), procedureName);
    if (!procedure) return NoSuchProcedure;
    // The parameters are the caller's, the local variables its own.
    CallSpace space(dataSpace.call->parms);
    if (const int32_t status =
            Try([&] { return BindSubDefaults(this, script.Get(), procedure, *space.parms); }))
        return ReportRunError(this, nullptr, procedureName, status);
    const Scoped call(dataSpace.call, &space);
    const SubCall subCall(this, procedure, space.parms);
    return std::min(ExecuteCommandList(this, procedure), 0);
}

int32_t THRSTR::RunProcWithArgs(ZymScript* script, const char* procedureName, int32_t* returned,
                                Arguments arguments) {
    if (!script || !procedureName) return 0;
    CallSpace space;
    BindNamedArguments(this, arguments, *space.parms);
    const EventScope event(this);
    execution.script = mainScript.Get();
    const CallFrame frame(this, script, space);
    if (IsTraced(this, &TraceObject::TraceSubs))
        TraceLine(this, FormatText("ETrace--Event(%s)", procedureName));
    RunProcByName(procedureName, true);
    if (returned) *returned = returnValue;
    if (IsTraced(this, &TraceObject::TraceSubs))
        TraceLine(this, FormatText("ETrace--EndEvent(%s)", procedureName));
    return 0;
}
