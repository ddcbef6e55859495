#include "engine/run/callable.h"

#include "core/format.h"
#include "core/pointers.h"
#include "core/status.h"
#include "core/strings.h"
#include "core/text.h"
#include "engine/language/loaded_scripts.h"
#include "engine/run/arguments.h"
#include "engine/run/run_state.h"

static std::string NameFromHost(THRSTR* run, const char* name) {
    const std::string text(View(name));
    return run->GetPlatformEncodingMode() ? text : FromHostCharset(text);
}

ScriptHold FindCalledScript(THRSTR* run, const char* name) {
    if (EqualNoCase(View(name), View(run->currentScript->Name()))) return run->currentScript;
    return FindOrLoadScript(NameFromHost(run, name).c_str(), ScriptKind::CrossScript, run->debug,
                            run->runMode == RunMode::Editor);
}

namespace {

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
        return run->Fail(Status::MissingCalledScript, "Missing Subroutine--No Script name");
    callable.script = FindCalledScript(run, scriptName);
    if (!callable.script)
        return run->Fail(Status::MissingCalledScript,
                         FormatText("Missing Subroutine--Cannot find script--%s", scriptName));
    callable.procedure = FindProcOrNamed(run, *callable.script, procedureName);
    if (!callable.procedure)
        return run->Fail(Status::MissingSubroutine,
                         FormatText("Missing Subroutine--Cannot find subname--%s", procedureName));
    return 0;
}

int32_t ResolveText(THRSTR* run, const char* text, Callable& callable) {
    if (View(text).empty())
        return run->Fail(Status::MissingSubroutine, "Missing Subroutine--String is empty");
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
    return run->Fail(Status::MissingSubroutine,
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

}  // namespace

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
    return run->Fail(Status::MissingSubroutine,
                     "Missing Subroutine--Invalid data type for subroutine name");
}
