// Install and Uninstall. Neither fails: what went wrong is reported, and the script goes on.
#include <utility>

#include "base/program_info.h"
#include "engine/client/installed_scripts.h"
#include "engine/client/options_file.h"
#include "engine/run/executor.h"
#include "engine/state/engine_state.h"
#include "engine/state/run_state.h"
#include "statements/forms.h"

namespace {

struct Installation {
    HeapText file;
    HeapText name;
    HeapText label;
    HeapText shortcut;
    HeapText menu;
    int32_t enabledWhen = 1;
    int32_t onStartup = 0;
    const ZymCommandOption* newVar = nullptr;
};
constexpr OptionRow<Installation> InstallOptions[] = {
    {"File", FillField<GetArgAsString, &Installation::file>},
    {"Name", FillField<GetArgAsString, &Installation::name>},
    {"Label", FillField<GetArgAsString, &Installation::label>},
    {"ShortCut", FillField<GetArgAsString, &Installation::shortcut>},
    {"When", FillField<GetArgAsInt, &Installation::enabledWhen>},
    {"EnabledWhen", FillField<GetArgAsInt, &Installation::enabledWhen>},
    {"InstallOnStartup", FillField<GetArgAsSwitch, &Installation::onStartup>},
    {"ParentMenu", FillField<GetArgAsString, &Installation::menu>},
    {"NewVar", FillTarget<&Installation::newVar>},
};
// The others are those of Install, and change nothing.
constexpr OptionRow<Installation> UninstallOptions[] = {
    {"Name", FillField<GetArgAsString, &Installation::name>},
    {"File", Ignore},
    {"Label", Ignore},
    {"ShortCut", Ignore},
    {"When", Ignore},
    {"EnabledWhen", Ignore},
    {"InstallOnStartup", Ignore},
    {"ParentMenu", Ignore},
    {"NewVar", Ignore},
};

// Only the user's wish to stop gets through.
int32_t GoOn(int32_t status) {
    return status == Status::StopRun ? status : 0;
}

std::string TextOf(const HeapText& text) {
    return std::string(View(text.get()));
}

int32_t InstallScriptStatement(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    Installation asked;
    // Every wrong option is reported.
    int32_t failed = 0;
    for (ZymCommandOption* option = word->next; option; option = option->next) {
        int32_t status =
            FillFromOption(run, InstallOptions, asked, *option, RefuseOthers(run, command));
        if (status && !IsReportedAlready(status))
            status = ReportRunError(run, command, option->name.c_str(), status);
        KeepFirstFailure(failed, status);
    }
    if (failed) return GoOn(failed);
    if (!asked.file || !*asked.file) return GoOn(MissingParameter(run, command, "File Name"));

    uint32_t commandId = 0;
    RegisterInstalledScript({.path = TextOf(asked.file),
                             .name = TextOf(asked.name),
                             .label = TextOf(asked.label),
                             .shortcut = TextOf(asked.shortcut),
                             .menuName = TextOf(asked.menu),
                             .enabledWhen = asked.enabledWhen,
                             .alwaysInstall = asked.onStartup != 0},
                            nullptr, &commandId);
    if (asked.newVar) SetVarAsId(run, asked.newVar, {0, commandId});
    if (asked.onStartup && engineState) {
        programInfo.optionsChanged = true;
        SaveOptionsOrTell(*engineState);
    }
    return 0;
}

int32_t UninstallScriptStatement(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    Installation asked;
    if (const int32_t status = FillFromOptions(run, command, UninstallOptions, asked, word))
        return GoOn(status);
    if (!asked.name) {
        run->Warn("Nothing is uninstalled without Name");
        return 0;
    }
    if (!*asked.name) return GoOn(MissingParameter(run, command, "Uninstall Name"));
    // One that makes trouble must not be back after a crash.
    const bool hadChanges = std::exchange(programInfo.optionsChanged, false);
    UninstallInstalledScript(run->ToEngineText(asked.name.get()).c_str());
    if (programInfo.optionsChanged && engineState) SaveOptionsOrTell(*engineState);
    programInfo.optionsChanged |= hadChanges;
    return 0;
}

constexpr FormRow InstallForms[] = {{"Script", InstallScriptStatement}};
constexpr FormRow UninstallForms[] = {{"Script", UninstallScriptStatement}};

}  // namespace

int32_t ExecInstallCommand(THRSTR* run, ZymCommand* command) {
    const ZymCommandOption* first = command->options.first;
    if (!first) return 0;
    if (StatementForm* form = FindForm(command, InstallForms)) return form(run, command, first);
    return first->IsPositional() ? InvalidOption(run, command, *first)
                                 : MissingParameter(run, command, "Install type");
}

int32_t ExecUninstallCommand(THRSTR* run, ZymCommand* command) {
    const ZymCommandOption* first = command->options.first;
    if (!first || !first->IsPositional()) return 0;
    StatementForm* form = FindForm(command, UninstallForms);
    return form ? form(run, command, first) : MissingParameter(run, command, "Uninstall Type");
}
