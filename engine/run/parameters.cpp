#include "engine/run/parameters.h"

#include <algorithm>

#include "base/format.h"
#include "base/stack_guard.h"
#include "base/status.h"
#include "base/strings.h"
#include "engine/members/members.h"
#include "engine/run/arguments.h"
#include "engine/run/control_statements.h"
#include "engine/run/prepared_procedure.h"
#include "engine/state/run_state.h"
#include "values/reference.h"

namespace {

// PARM1 and the like, for arguments without a name of their own.
Value NumberedName(const char* prefix, size_t number) {
    const NameId id = InternName(FormatText("%s%d", prefix, number));
    return Value::Name(FoldedName(id), id);
}

// ---- Variables ----

void AddValue(THRSTR* run, ZymParmDataSpace& space, const Value& name, Value value) {
    SetOrCreateVar(space, run, name, std::move(value));
}

// A by-reference parameter that is passed on stands for what it refers to: otherwise every level of
// a recursion would add a link.
Value ReferredTo(CallArgument& argument) {
    EVarData* place = argument.place;
    if (!place && argument.value.Is(DataType::VarDataReference))
        place = ReferenceOf(argument.value).slot.Get();
    if (place && place->flags & EVarData::ByReference) return place->GetData();
    return argument.place ? ReferenceTo(argument.place) : std::move(argument.value);
}

void AddReference(ZymParmDataSpace& space, const Value& name, CallArgument argument) {
    auto variable = std::make_unique<EVar>(name, ReferredTo(argument));
    variable->flags |= EVarData::ByReference;
    // A name that is given twice is bound anew; assigning would write into the first caller's.
    if (EVar* former = space.Find(name.AsName())) space.Delete(former);
    space.Add(std::move(variable));
}

// ---- Declarations of a Function ----

// It may call functions, even the one that it belongs to.
Result EvaluateDefault(THRSTR* run, const DeclaredParameter& parameter) {
    if (!parameter.defaultValue) return Value();
    if (RunningProcedure::MustEnd()) return Failure{Status::RunError};
    if (RunningProcedure::AreTooMany() || !HasStackLeft())
        return Failure{EndNestedCalls(run, run->currentStatement)};
    return EvalExprValue(run, parameter.defaultValue);
}

int32_t BindDefaults(THRSTR* run, ZymScript* script, std::span<const DeclaredParameter> missing,
                     ZymParmDataSpace& space) {
    const RunningProcedure called;
    const Scoped<THRSTR::Defaults> defaults(run->defaults, {script, run->dataSpace.call});
    for (const DeclaredParameter& parameter : missing) {
        Result value = EvaluateDefault(run, parameter);
        if (!value) return value.Status();
        AddValue(run, space, parameter.name, value.Take());
    }
    return 0;
}

// An earlier call left the parameters, and all of them get values.
int32_t BindAgain(THRSTR* run, std::span<const DeclaredParameter> declared,
                  const std::span<CallArgument>& arguments, ZymParmDataSpace& space) {
    EVar* const* next = space.begin();
    for (size_t i = 0; i < declared.size(); ++i) {
        const bool byReference = declared[i].byReference;
        Result value =
            byReference ? Result(ReferredTo(arguments[i])) : ValueOfArgument(run, arguments[i]);
        if (!value) return value.Status();
        EVar* const parameter = *next++;
        parameter->SetData(run, value.Take());
        if (byReference) parameter->flags |= EVarData::ByReference;
    }
    return 0;
}

// ---- Declarations of a Sub ----

// Did the script assign anything to its own variable of that name? Reading one makes it, too.
bool HasScriptValue(const THRSTR* run, NameId name) {
    EVar* variable = GlobalDataSpace.Find(name);
    if (!variable) variable = run->dataSpace.runVars.Find(name);
    return variable && !variable->GetData().IsNull() &&
           variable->GetData().NeverSetVariable() != name;
}

// Once for all calls of the Sub.
void WarnOfHiddenDefault(THRSTR* run, const ZymProc* sub, const DeclaredParameter& parameter) {
    const std::string text =
        FormatText("%s has the value that the script gave it, not the default of %s",
                   parameter.name.AsText(), sub->Name());
    if (run->warnings.insert(text).second) run->Warn(text);
}

bool Declares(const ZymProc* sub, NameId name) {
    return std::ranges::any_of(
        PreparedProcedure::Of(*sub).parameters,
        [name](const DeclaredParameter& parameter) { return parameter.name.AsName() == name; });
}

// ---- Options of a Run statement ----

// What an option's `cachedCode` says; any other number is the id of the parameter's name.
constexpr int32_t Unknown = -1;
constexpr int32_t NextByReference = -2;
constexpr int32_t NextByValue = -3;

int32_t ClassifyArgument(const ZymCommandOption& option, size_t number) {
    if (!option.IsPositional()) return static_cast<int32_t>(InternName(option.name));
    for (const char* word : {"RETURNS", "RETURN", "BYREF"})
        if (EqualNoCase(option.value, word)) return NextByReference;
    for (const char* word : {"BYVAL", "BYVALUE"})
        if (EqualNoCase(option.value, word)) return NextByValue;
    return static_cast<int32_t>(NumberedName("PARM", number).AsName());
}

}  // namespace

Result ValueOfArgument(THRSTR* run, CallArgument& argument) {
    return FollowReference(
        run, argument.place ? argument.place->GetData() : std::move(argument.value), false);
}

int32_t BindFunctionArguments(THRSTR* run, ZymScript* script, const ZymProc* function,
                              const std::span<CallArgument>& arguments, ZymParmDataSpace& space) {
    const std::vector<DeclaredParameter>& declared = PreparedProcedure::Of(*function).parameters;
    if (space.Count()) return BindAgain(run, declared, arguments, space);
    for (size_t i = 0; i < arguments.size(); ++i) {
        const DeclaredParameter* parameter = i < declared.size() ? &declared[i] : nullptr;
        if (parameter && parameter->byReference) {
            AddReference(space, parameter->name, std::move(arguments[i]));
            continue;
        }
        Result value = ValueOfArgument(run, arguments[i]);
        if (!value) return value.Status();
        if (parameter && !parameter->isRepeated)
            space.Add(std::make_unique<EVar>(parameter->name, value.Take()));
        else
            AddValue(run, space, parameter ? parameter->name : NumberedName("FuncArg", i + 1),
                     value.Take());
    }
    if (arguments.size() >= declared.size()) return 0;
    return BindDefaults(run, script, std::span(declared).subspan(arguments.size()), space);
}

int32_t BindRunArguments(THRSTR* run, const ZymCommand* statement, const ZymProc* sub,
                         ZymParmDataSpace& space) {
    const std::vector<DeclaredParameter>& declared = PreparedProcedure::Of(*sub).parameters;
    size_t number = 0;
    bool byReference = false;
    for (ZymCommandOption* option = statement->options.first->next; option; option = option->next) {
        if (option->cachedCode == Unknown)
            option->cachedCode = ClassifyArgument(*option, number + 1);
        if (option->cachedCode == NextByReference || option->cachedCode == NextByValue) {
            byReference = option->cachedCode == NextByReference;
            continue;
        }
        ++number;
        const auto id = static_cast<NameId>(option->cachedCode);
        const Value name = Value::Name(option->IsPositional() ? FoldedName(id) : option->name, id);
        byReference = byReference || std::ranges::any_of(declared, [id](const auto& parameter) {
                          return parameter.byReference && parameter.name.AsName() == id;
                      });
        Result value = byReference ? EvalExprToTarget(run, option) : EvalExprValue(run, option);
        if (!value) return value.Status();
        if (byReference && value->IsReference())
            AddReference(space, name, {value.Take()});
        else
            AddValue(run, space, name, value.Take());
        byReference = false;
    }
    return 0;
}

int32_t BindSubDefaults(THRSTR* run, ZymScript* script, const ZymProc* sub,
                        ZymParmDataSpace& space) {
    std::vector<DeclaredParameter> missing;
    for (const DeclaredParameter& parameter : PreparedProcedure::Of(*sub).parameters) {
        const NameId name = parameter.name.AsName();
        if (!parameter.defaultValue || space.Find(name)) continue;
        if (HasScriptValue(run, name))
            WarnOfHiddenDefault(run, sub, parameter);
        else
            missing.push_back(parameter);
    }
    return missing.empty() ? 0 : BindDefaults(run, script, missing, space);
}

bool IsLeftOut(const THRSTR* run, const Value& value) {
    const NameId name = value.NeverSetVariable();
    if (!name) return false;
    for (const SubCall* call = run->subCall; call; call = call->caller) {
        if (!Declares(call->sub, name) || call->arguments->Find(name)) continue;
        return std::ranges::all_of(*call->arguments, [call](const EVar* argument) {
            return Declares(call->sub, argument->name.AsName());
        });
    }
    return false;
}

void BindNamedArguments(THRSTR* run, Arguments arguments, ZymParmDataSpace& space) {
    for (NamedArgument& argument : arguments)
        if (!argument.name.empty())
            SetOrCreateVar(space, run, argument.name, std::move(argument.value));
}
