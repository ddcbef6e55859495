// Set, Local and GlobalVar.
#include "engine/language/errors.h"
#include "engine/run/arguments.h"
#include "engine/run/executor.h"
#include "engine/state/trace.h"
#include "values/data_space.h"

// The compiler leaves the target in the first option and the value in the second.
int32_t ExecSetCommand(THRSTR* run, ZymCommand* command) {
    ZymCommandOption* target = command->options.first;
    if (!target) return ReportCommandParmError(run, command, nullptr, "Missing Data name");
    target->used = 0;
    ZymCommandOption* value = target->next;
    // `vSum = ;` makes it Null, but `vRange.Text = ;` would delete the text.
    if (!value || (value->value.empty() && !IsVariableName(target->value)))
        return ReportCommandParmError(run, command, nullptr, "Missing Expression");
    value->used = 0;
    if (IsTraced(run, &TraceObject::TraceCommands))
        TraceLine(run, "---SetVar(" + target->value + ") To(" +
                           (NamesPassword(target->value) ? "***" : value->value) + ")");
    return SetVarFromExpr(run, target, value);
}

namespace {

struct Declaration {
    int32_t (*declare)(THRSTR* run, const char* name, const Expression* value);
    const char* traceName;
    const char* traceOfNoValue;
};

// `Local a b(5)`: a name alone stands as a positional option, one with a value as an option of that
// name. Every variable is declared, whatever became of those before it; the first failure is told.
int32_t DeclareVariables(THRSTR* run, ZymCommand* command, const Declaration& declaration) {
    const bool traced = IsTraced(run, &TraceObject::TraceCommands);
    int32_t status = 0;
    for (ZymCommandOption& option : command->options) {
        option.used = 0;
        if (!option.AssignedPlace().empty()) continue;  // the compiler has warned of `vCount = 0`
        const bool hasValue = !option.IsPositional();
        const std::string& name = hasValue ? option.name : option.value;
        if (traced)
            TraceLine(run, std::string(hasValue ? "ETrace---" : "ETrace----") +
                               declaration.traceName + "(" + name + ") Init(" +
                               (hasValue ? option.value : declaration.traceOfNoValue) + ")");
        const Expression value(&option);
        const int32_t failure = declaration.declare(run, name.c_str(), hasValue ? &value : nullptr);
        if (!status) status = failure;
    }
    return status;
}

}  // namespace

int32_t ExecLocalVarCommand(THRSTR* run, ZymCommand* command) {
    return DeclareVariables(run, command, {SetLocalVarFromExpr, "SetLocalVar", "NULL"});
}
int32_t ExecGlobalVarCommand(THRSTR* run, ZymCommand* command) {
    return DeclareVariables(run, command, {SetGlobalVarFromExpr, "SetGlobalVar", "0"});
}
