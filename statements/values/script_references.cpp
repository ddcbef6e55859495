// References to libraries of scripts, to scripts and to their Subs.
#include "engine/language/loaded_scripts.h"
#include "engine/state/run_state.h"
#include "statements/values/value_options.h"
#include "statements/values/values.h"
#include "values/called_values.h"

namespace {

struct ScriptReference {
    const ZymCommandOption* target = nullptr;
    HeapText file;
    HeapText path;
    HeapText subName;
    HeapText text;
};
template <auto Field>
int32_t FillFirst(THRSTR* run, ZymCommandOption& option, ScriptReference& reference) {
    return reference.*Field ? 0 : TakeOption<GetArgAsString>(run, option, &(reference.*Field));
}
constexpr OptionRow<ScriptReference> Options[] = {
    {"NewVar", FillTarget<&ScriptReference::target>},
    {"File", FillFirst<&ScriptReference::file>},
    {"Path", FillFirst<&ScriptReference::path>},
    {"SubName", FillFirst<&ScriptReference::subName>},
    {"ScriptText", FillFirst<&ScriptReference::text>},
};

// The value owns the script.
int32_t NewScriptOfText(THRSTR* run, const ZymCommandOption* target, const char* text) {
    const ScriptHold script = LoadScriptFromText("MemoryScript", text, ScriptKind::Run, false,
                                                 run->debug, run->runMode == RunMode::Editor);
    if (!script) return Status::MissingCalledScript;
    return AssignToExprTarget(run, target,
                              Value::Adopt<DataType::ScriptVar>(ScriptVarValue(script.Get())));
}

}  // namespace

int32_t NewScriptRefValue(THRSTR* run, ZymCommand* command, int32_t kind) {
    ScriptReference given;
    if (FillFromOptions(run, command, Options, given) || !given.target)
        return MissingParameter(run, command, "Script Value");

    const ZymCommandOption* target = given.target;
    const char* file = given.file.get();
    switch (kind) {
        case DataType::LibVar:
            if (!given.path) return MissingParameter(run, command, "Path Name");
            return AssignValue<DataType::LibVar>(run, target, {given.path.get()});
        case DataType::ScriptVar:
            if (file)
                return AssignValue<DataType::ScriptVar>(run, target, ScriptVarValue(file, nullptr));
            if (given.text)
                return run->WithScript(
                    [&] { return NewScriptOfText(run, target, given.text.get()); });
            return MissingParameter(run, command, "File Name");
        case DataType::SubVar: {
            ZymScript* script = file ? nullptr : run->currentScript;
            if (!given.subName || (!file && !script))
                return MissingParameter(run, command, "Sub Name");
            return AssignToExprTarget(run, target,
                                      MakeSubValue(View(file ? file : script->Name()),
                                                   given.subName.get(), script, nullptr));
        }
    }
    return 0;
}
