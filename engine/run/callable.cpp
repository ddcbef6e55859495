#include "engine/run/callable.h"

#include "base/format.h"
#include "base/status.h"
#include "base/strings.h"
#include "engine/language/loaded_scripts.h"
#include "engine/run/arguments.h"
#include "engine/state/run_state.h"
#include "values/called_values.h"
#include "values/reference.h"

namespace {

// Loaded if need be; null when there is none.
ScriptHold FindCalledScript(THRSTR* run, const std::string& name) {
    if (run->currentScript->IsNamed(name.c_str())) return run->currentScript;
    return FindOrLoadScript(run->ToEngineText(name).c_str(), ScriptKind::CrossScript, run->debug,
                            run->runMode == RunMode::Editor);
}

// The name of a procedure, or an expression that gives it.
ZymProc* FindProcOrNamed(THRSTR* run, ZymScript& script, const std::string& name) {
    if (ZymProc* procedure = script.FindProc(name)) return procedure;
    const Result value = EvalExprValue(run, name.c_str());
    return value && value->Is(DataType::String) ? script.FindProc(value->AsText()) : nullptr;
}

int32_t ResolveByName(THRSTR* run, const std::string& scriptName, const std::string& procedureName,
                      Callable& callable) {
    if (scriptName.empty())
        return run->Fail(Status::MissingCalledScript, "Missing Subroutine--No Script name");
    const int32_t status = run->WithScript([&] {
        callable.script = FindCalledScript(run, scriptName);
        if (callable.script) return 0;
        return run->Fail(Status::MissingCalledScript,
                         FormatText("Missing Subroutine--Cannot find script--%s", scriptName));
    });
    if (status) return status;
    callable.procedure = FindProcOrNamed(run, *callable.script, procedureName);
    if (!callable.procedure)
        return run->Fail(Status::MissingSubroutine,
                         FormatText("Missing Subroutine--Cannot find subname--%s", procedureName));
    return 0;
}

int32_t ResolveText(THRSTR* run, std::string_view text, Callable& callable) {
    if (text.empty())
        return run->Fail(Status::MissingSubroutine, "Missing Subroutine--String is empty");
    callable.procedure = run->currentScript->FindProc(text);
    if (!callable.procedure) return ResolveByName(run, std::string(text), MainProcName, callable);
    callable.script = run->currentScript;
    return 0;
}

int32_t ResolveScript(THRSTR* run, const ScriptVarValue& value, Callable& callable) {
    callable.script = value.Script();
    if (!callable.script) return ResolveByName(run, value.path, MainProcName, callable);
    callable.procedure = callable.script->FindProc(MainProcName);
    if (callable.procedure) return 0;
    return run->Fail(Status::MissingSubroutine,
                     "Missing Subroutine--ScriptVar does not have a main subroutine");
}

int32_t SetMethod(Callable& callable, Value object, std::string_view method) {
    callable.isMethod = true;
    callable.object = std::move(object);
    callable.method = method;
    return 0;
}

int32_t ResolveSub(THRSTR* run, const SubVarValue& sub, Callable& callable) {
    if (sub.object.Is(DataType::ZymObject)) {
        callable.methodData = sub.methodData;
        return SetMethod(callable, sub.object, sub.subName);
    }
    callable.script = sub.Script();
    callable.procedure = callable.script ? sub.procedure : nullptr;
    if (callable.procedure) return 0;
    return ResolveByName(run, sub.scriptName, sub.subName, callable);
}

}  // namespace

int32_t Resolve(THRSTR* run, const Value& value, Callable& callable) {
    switch (value.Type()) {
        case DataType::String:
            return ResolveText(run, value.AsText(), callable);
        case DataType::ZymObject:
            return SetMethod(callable, value, MainProcName);
        case DataType::ScriptVar:
            return ResolveScript(run, value.As<DataType::ScriptVar>(), callable);
        case DataType::LibVar:
            return ResolveByName(run, value.As<DataType::LibVar>().path + "\\MAIN", MainProcName,
                                 callable);
        case DataType::SubVar:
            return ResolveSub(run, value.As<DataType::SubVar>(), callable);
        case DataType::ZymObjectPointer:
        case DataType::ZymObjectReference: {
            const Reference& reference = ReferenceOf(value);
            if (reference.keys.empty() || reference.keys.back().isIndex) return 0;
            return SetMethod(callable, reference.value, reference.keys.back().value.AsText());
        }
    }
    return run->Fail(Status::MissingSubroutine,
                     "Missing Subroutine--Invalid data type for subroutine name");
}
