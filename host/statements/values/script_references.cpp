// References to libraries of scripts, to scripts and to their Subs.
#include "engine/language/loaded_scripts.h"
#include "engine/run/run_state.h"
#include "host/statements/values/value_options.h"
#include "host/statements/values/values.h"
#include "values/called_values.h"

namespace {

// The codes also index the texts in NewScriptRefValue, and WordCount gives the size of that array,
// so a new word belongs before WordCount.
enum Word : int32_t { NewVar = ValueOption::NewVar, File, Path, SubName, ScriptText, WordCount };

constexpr CodeNameRow Words[] = {
    {NewVar, "NewVar"},         {File, "File"}, {Path, "Path"}, {SubName, "SubName"},
    {ScriptText, "ScriptText"}, {0, nullptr},
};

// The value owns the script.
int32_t NewScriptOfText(THRSTR* run, const ZymCommandOption* target, const char* text) {
    // The hold keeps the script alive while the value is built from it.
    const ScriptHold script = LoadScriptFromText("MemoryScript", text, ScriptKind::Run, false,
                                                 run->debug, run->runMode == RunMode::Editor);
    if (!script) return Status::MissingCalledScript;
    return AssignToExprTarget(run, target,
                              Value::Adopt<DataType::ScriptVar>(ScriptVarValue(script.Get())));
}

}  // namespace

int32_t NewScriptRefValue(THRSTR* run, ZymCommand* command, int32_t kind) {
    const ZymCommandOption* target = nullptr;
    HeapText texts[WordCount];
    const int32_t status = WalkValueOptions(
        run, command, &target,
        [&](int32_t code, ZymCommandOption& option) {
            // The first text of each word counts; a second File is not read.
            return texts[code] ? 0 : TakeOption<GetArgAsString>(run, option, &texts[code]);
        },
        Words);
    if (status || !target) return MissingParameter(run, command, "Script Value");

    const char* file = texts[File].get();
    switch (kind) {
        case DataType::LibVar:
            if (!texts[Path]) return MissingParameter(run, command, "Path Name");
            return AssignValue<DataType::LibVar>(run, target, {texts[Path].get()});
        case DataType::ScriptVar:
            // File goes before ScriptText when both are given. The value gets only the name; no
            // script is loaded here.
            if (file)
                return AssignValue<DataType::ScriptVar>(run, target, ScriptVarValue(file, nullptr));
            if (texts[ScriptText]) return NewScriptOfText(run, target, texts[ScriptText].get());
            return MissingParameter(run, command, "File Name");
        case DataType::SubVar: {
            // Without File the Sub belongs to the running script, and both its name and the script
            // itself go into the value. With File only the given name goes in and script stays
            // null. A Sub with neither a file nor a running script is reported like one without a
            // name.
            ZymScript* script = file ? nullptr : run->currentScript;
            if (!texts[SubName] || (!file && !script))
                return MissingParameter(run, command, "Sub Name");
            return AssignToExprTarget(run, target,
                                      MakeSubValue(View(file ? file : script->Name()),
                                                   texts[SubName].get(), script, nullptr));
        }
    }
    return 0;
}
