#include "engine/run/parameters.h"

#include <vector>

#include "core/format.h"
#include "core/pointers.h"
#include "core/stack_guard.h"
#include "core/status.h"
#include "core/strings.h"
#include "engine/run/arguments.h"
#include "engine/run/control_statements.h"
#include "engine/run/execution.h"
#include "engine/run/run_state.h"

namespace {

// A name that lives as long as the call: in a script, or for ever.
struct ParameterName {
    const char* text;
    NameId id;
};

// PARM1 and the like, for arguments without a name of their own.
ParameterName NumberedName(const char* prefix, size_t number) {
    const NameId id = InternName(FormatText("%s%d", prefix, number));
    return {FoldedName(id).c_str(), id};
}

// ---- Variables ----

void AddValue(THRSTR* run, ZymParmDataSpace* space, ParameterName name, DPKTSTR* value) {
    EVar* variable = FindVar(space, name.id);
    if (!variable) {
        variable = new EVar(EVar::BorrowedName);
        variable->BorrowName(name.text, name.id);
        space->AddTail(variable);
    }
    variable->SetData(run, value);
}

// A by-reference parameter that is passed on stands for what it refers to: otherwise every level of
// a recursion would add a link.
DPKTSTR* ReferredTo(DPKTSTR* argument) {
    if (argument->typeCode != DataType::VarDataReference) return argument;
    auto* parameter = dynamic_cast<EByRefParmVar*>(argument->Slot());
    return parameter ? parameter->GetData() : argument;
}

void AddReference(THRSTR* run, ZymParmDataSpace* space, ParameterName name, DPKTSTR* argument) {
    auto* variable = new EByRefParmVar(EVar::BorrowedName);
    variable->BorrowName(name.text, name.id);
    variable->BindReference(run, ReferredTo(argument));
    if (EVar* former = FindVar(space, name.id)) delete space->Remove(former);
    space->AddTail(variable);
}

// ---- Declarations of a Function ----

struct DeclaredParameter {
    ParameterName name;
    bool byReference;
    const ZymCommandOption* defaultValue;
};

class DeclaredParameters : public PreparedForm {
  public:
    explicit DeclaredParameters(const ZymOptionList& options) {
        bool byReference = false;
        for (const ZymCommandOption& option : options) {
            const std::string& text = option.IsPositional() ? option.value : option.name;
            if (option.IsPositional() && EqualNoCase(text, "BYREF")) {
                byReference = true;
            } else if (option.IsPositional() &&
                       (EqualNoCase(text, "BYVAL") || EqualNoCase(text, "USING"))) {
                byReference = false;
            } else {
                all.push_back({{text.c_str(), InternName(text)},
                               byReference,
                               option.IsPositional() ? nullptr : &option});
                byReference = false;
            }
        }
    }
    static const std::vector<DeclaredParameter>& Of(const ZymProc* function) {
        std::unique_ptr<PreparedForm>& form = function->prepared.form;
        if (!form) form = std::make_unique<DeclaredParameters>(function->parameters);
        return static_cast<DeclaredParameters*>(form.get())->all;
    }

    std::vector<DeclaredParameter> all;
};

// It may call functions, even the one that it belongs to.
DPKTSTR* EvaluateDefault(THRSTR* run, const DeclaredParameter& parameter, int32_t* error) {
    if (!parameter.defaultValue) return MakeResultNull(run, nullptr, error);
    if (RunningProcedure::MustEnd())
        *error = Status::RunError;
    else if (!HasStackLeft())
        *error = EndNestedCalls(run, run->currentStatement);
    return *error ? nullptr : EvalExprValue(run, parameter.defaultValue, error);
}

int32_t BindDefault(THRSTR* run, const DeclaredParameter& parameter, ZymParmDataSpace* space) {
    int32_t error = 0;
    DPKTSTR* value = EvaluateDefault(run, parameter, &error);
    if (!error) AddValue(run, space, parameter.name, value);
    return error;
}

// ---- Options of a Run statement ----

// What an option's `cachedCode` says; any other number is the id of the parameter's name.
constexpr int32_t Unknown = -1;
constexpr int32_t NextByReference = -2;
constexpr int32_t NextByValue = -3;

int32_t ClassifyArgument(const ZymCommandOption& option, int32_t number) {
    if (!option.IsPositional()) return InternName(option.name);
    for (const char* word : {"RETURNS", "RETURN", "BYREF"})
        if (EqualNoCase(option.value, word)) return NextByReference;
    for (const char* word : {"BYVAL", "BYVALUE"})
        if (EqualNoCase(option.value, word)) return NextByValue;
    return NumberedName("PARM", number).id;
}

}  // namespace

DPKTSTR* FollowArgument(THRSTR* run, DPKTSTR* argument, int32_t* error) {
    *error = 0;
    DPKTSTR* value = DereferencePointer(run, argument, false, error);
    return value || *error ? value : MakeResultNull(run, nullptr, error);
}

int32_t BindFunctionArguments(THRSTR* run, const ZymProc* function,
                              std::span<DPKTSTR* const> arguments, ZymParmDataSpace* space) {
    const RunningProcedure called;
    const std::vector<DeclaredParameter>& declared = DeclaredParameters::Of(function);
    int32_t status = 0;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const bool isDeclared = i < declared.size();
        const ParameterName name = isDeclared ? declared[i].name : NumberedName("FuncArg", i + 1);
        status = 0;
        if (isDeclared && declared[i].byReference) {
            AddReference(run, space, name, arguments[i]);
        } else if (DPKTSTR* value = FollowArgument(run, arguments[i], &status)) {
            AddValue(run, space, name, value);
        }
    }
    for (size_t i = arguments.size(); i < declared.size(); ++i)
        status = BindDefault(run, declared[i], space);
    return status;
}

int32_t BindRunArguments(THRSTR* run, const ZymCommand* statement, ZymParmDataSpace* space) {
    int32_t status = 0;
    int32_t number = 0;
    bool byReference = false;
    for (ZymCommandOption* option = statement->options.first->next; option; option = option->next) {
        if (option->cachedCode == Unknown)
            option->cachedCode = ClassifyArgument(*option, number + 1);
        if (option->cachedCode == NextByReference || option->cachedCode == NextByValue) {
            byReference = option->cachedCode == NextByReference;
            continue;
        }
        ++number;
        const NameId id = option->cachedCode;
        const ParameterName name{
            option->IsPositional() ? FoldedName(id).c_str() : option->name.c_str(), id};
        if (byReference) {
            DPKTSTR* target = EvalExprToTarget(run, option, &status);
            if (!status) AddReference(run, space, name, target);
        } else {
            DPKTSTR* value = EvalExprValue(run, option, &status);
            if (!status) AddValue(run, space, name, value);
        }
        byReference = false;
    }
    return status;
}

void BindNamedArguments(THRSTR* run, NamedArgList* arguments, ZymParmDataSpace* space) {
    for (int32_t i = 0; arguments && i < arguments->count; ++i) {
        const char* name = arguments->items[i].name;
        DPKTSTR* value = arguments->Take(i);
        if (name)
            SetOrCreateVar(space, run, name, value, EVar::OwnName);
        else
            ReleaseDataPacket(value);
    }
}
