// Install and Uninstall. Neither fails: what went wrong is reported, and the script goes on.
#include "base/program_info.h"
#include "engine/client/engine_state.h"
#include "engine/client/installed_scripts.h"
#include "engine/run/run_state.h"
#include "host/statements/forms.h"
#include "host/statements/statements.h"

namespace {

// Starts at 1, so no option shares the 0 of the end row.
enum Option : int32_t { File = 1, Name, Label, Shortcut, When, OnStartup, ParentMenu, NewVar };
constexpr CodeNameRow Words[] = {
    {File, "File"},
    {Name, "Name"},
    {Label, "Label"},
    {Shortcut, "ShortCut"},
    {When, "When"},
    {When, "EnabledWhen"},
    {OnStartup, "InstallOnStartup"},
    {ParentMenu, "ParentMenu"},
    {NewVar, "NewVar"},
    {0, nullptr},
};

// Only the user's wish to stop gets through.
int32_t GoOn(int32_t status) {
    return status == Status::StopRun ? status : 0;
}

// Makes a copy, since the HeapText is freed when the statement ends.
std::string TextOf(const HeapText& text) {
    return std::string(View(text.get()));
}

// Registers a script only if no option failed and File has text. The other options may be left
// out: the script is then enabled with 1, is not installed at startup and has empty texts. The
// options are walked here and not by WalkOptions, so that a wrong one does not end the walk.
int32_t InstallScriptStatement(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    HeapText file, name, label, shortcut, menu;
    int32_t enabledWhen = 1;
    int32_t onStartup = 0;
    const ZymCommandOption* newVar = nullptr;
    const auto take = [&](int32_t code, ZymCommandOption& option) -> int32_t {
        switch (code) {
            case File:
                return TakeOption<GetArgAsString>(run, option, &file);
            case Name:
                return TakeOption<GetArgAsString>(run, option, &name);
            case Label:
                return TakeOption<GetArgAsString>(run, option, &label);
            case Shortcut:
                return TakeOption<GetArgAsString>(run, option, &shortcut);
            case When:
                return TakeOption<GetArgAsInt>(run, option, &enabledWhen);
            case OnStartup:
                return TakeOption<GetArgAsInt>(run, option, &onStartup);
            case ParentMenu:
                return TakeOption<GetArgAsString>(run, option, &menu);
            default:
                return TakeTarget(option, &newVar);
        }
    };
    // Every wrong option is reported.
    int32_t failed = 0;
    for (ZymCommandOption& option : command->options) {
        // The word that chose the form is not in Words and would be refused as invalid.
        if (&option == word) continue;
        uint32_t found = 0;
        const int32_t code = OptionCode(Words, option, &found);
        int32_t status = found ? take(code, option) : InvalidOption(run, command, option);
        // InvalidOption or a taker may have reported the problem itself, and one option should not
        // be reported twice.
        if (status && !IsReportedAlready(status))
            status = ReportRunError(run, command, option.name.c_str(), status);
        // With two wrong options there are two reports, but the first status is the one kept.
        KeepFirstFailure(failed, status);
    }
    // One wrong option is enough to keep the script from being registered, even if File is fine.
    if (failed) return GoOn(failed);
    if (!file || !*file) return GoOn(MissingParameter(run, command, "File Name"));

    uint32_t commandId = 0;
    RegisterInstalledScript({.path = TextOf(file),
                             .name = TextOf(name),
                             .label = TextOf(label),
                             .shortcut = TextOf(shortcut),
                             .menuName = TextOf(menu),
                             .enabledWhen = enabledWhen,
                             .alwaysInstall = onStartup != 0},
                            nullptr, &commandId);
    // The variable holds an id with document 0, because the command belongs to no document.
    if (newVar) SetVarAsId(run, newVar, {0, commandId});
    // A startup script has to outlast this session, so the options are saved at once. The changed
    // flag must be set before the call, which saves only if there is something to save. Without an
    // engine state neither happens.
    if (onStartup && engineState) {
        programInfo.optionsChanged = true;
        engineState->SaveOptionsIfDirty();
    }
    return 0;
}

// Only Name counts. Other options from Words are accepted and ignored, so the options of an
// Install may stand here too.
int32_t UninstallScriptStatement(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    HeapText name;
    const auto take = [&](int32_t code, ZymCommandOption& option) {
        return code == Name ? TakeOption<GetArgAsString>(run, option, &name) : 0;
    };
    if (const int32_t status = WalkOptions(run, command, Words, take, word)) return GoOn(status);
    // A Name that was left out ends the statement quietly, while an empty one is reported.
    if (!name) return 0;
    if (!*name) return GoOn(MissingParameter(run, command, "Uninstall Name"));
    UninstallInstalledScript(run->ToEngineText(name.get()).c_str());
    return 0;
}

// A new kind of install needs a row here and a function that skips the word it is handed.
constexpr FormRow InstallForms[] = {{"SCRIPT", InstallScriptStatement}};
constexpr FormRow UninstallForms[] = {{"SCRIPT", UninstallScriptStatement}};

}  // namespace

int32_t ExecInstallCommand(THRSTR* run, ZymCommand* command) {
    const ZymCommandOption* first = command->options.first;
    if (!first) return 0;
    // The first option decides. SCRIPT runs the form, another bare word is an invalid option, and
    // a named option means that the type was left out.
    if (StatementForm* form = FindForm(command, InstallForms)) return form(run, command, first);
    return first->IsPositional() ? InvalidOption(run, command, *first)
                                 : MissingParameter(run, command, "Install type");
}

int32_t ExecUninstallCommand(THRSTR* run, ZymCommand* command) {
    const ZymCommandOption* first = command->options.first;
    // Unlike Install, a named first option ends the command without a report.
    if (!first || !first->IsPositional()) return 0;
    StatementForm* form = FindForm(command, UninstallForms);
    return form ? form(run, command, first) : MissingParameter(run, command, "Uninstall Type");
}
