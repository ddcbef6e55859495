// The four functions that the host calls. They may come at any time, also while a script is
// running, and before the start and after the end of the engine.
#include "base/file_choice.h"
#include "base/format.h"
#include "base/guarded.h"
#include "base/paths.h"
#include "base/program_info.h"
#include "base/status.h"
#include "base/text.h"
#include "engine/client/event_delivery.h"
#include "engine/client/events.h"
#include "engine/client/installed_scripts.h"
#include "engine/client/menus.h"
#include "engine/client/messages.h"
#include "engine/client/script_requests.h"
#include "engine/client/startup.h"
#include "engine/language/report_output.h"
#include "engine/services/editor_services.h"
#include "engine/services/vm_services.h"
#include "engine/state/engine_state.h"
#include "engine/state/late_events.h"
#include "engine/state/run_state.h"
#include "host/symbols/numbers.h"
#include "hostkit/calls.h"
#include "hostkit/error_word.h"

namespace {

constexpr int32_t StartsClient = 1;
constexpr int32_t HostIsReady = 3;
constexpr int32_t CancelOperation = -10001;

// The script of a menu item. Its file may have gone since the item was made.
void RunFromMenu(const std::string& path, ScriptRequest request) {
    if (engineState->FindFileOnSearchPath(path.c_str(), nullptr).empty())
        ReportInAlert(FormatText("Cannot find script--%s", path), AlertStyle::Warning);
    else
        RunScriptFile(path.c_str(), std::move(request));
}

void RunUserScript(const std::string& path) {
    RunFromMenu(path, {.runName = "StandardScript", .runMode = RunMode::Ordinary});
}

void RunSystemScript(const char* file, const char* runName, ParameterSpace parameters = {}) {
    RunFromMenu(JoinPath(programInfo.engineDirectory.c_str(), file),
                {.runName = runName,
                 .runMode = RunMode::SystemScript,
                 .parameters = std::move(parameters)});
}

// The script itself sees only what is installed now.
void ChooseAndUninstall() {
    std::vector<std::string> names = ListWaitingScriptNames(*engineState);
    for (std::string& name : names) name = ToHostCharset(std::move(name));
    const HostStringList waiting = MakeHostStringList(names);
    RunSystemScript(
        "SysScripts\\UninstallScript", "UninstallScript",
        EventVariables().Add("vWaiting", Value::Adopt<DataType::Strings>(waiting)).Take());
}

void ChooseAndRun() {
    std::string path;
    if (ChooseScriptFile(&path) != 0) return;
    AddRecentScript(*engineState, path);
    RunUserScript(path);
}

void ChooseAndCompile() {
    std::string source;
    std::string output;
    if (ChooseScriptFile(&source) != 0) return;
    const std::string name = GetFileNamePart(source.c_str(), true) + ".dvp";
    if (ChooseSaveFile(&output, "Enter output file name", name.c_str()) != 0) return;
    if (CompileScriptFile(source.c_str(), output.c_str()) == 0)
        ReportInAlert(FormatText("Output to %s complete", output), AlertStyle::Note);
    else
        ReportInAlert("Error compiling script", AlertStyle::Warning);
}

// The host's error word tells a statement how its call went. What scripts do before that call has
// returned doesn't count.
class KeptHostError {
  public:
    KeptHostError() = default;
    KeptHostError(const KeptHostError&) = delete;
    KeptHostError& operator=(const KeptHostError&) = delete;
    ~KeptHostError() { HostSetError(error_); }

  private:
    int32_t error_ = HostError();
};

// A command that a script defined, or that stands for a Standard script.
void RunScriptCommand(int32_t number) {
    if (RunMenuCommandEvent(number) || vmServices.runCommand(number)) return;
    for (const StandardScriptItem& item : engineState->scriptManager.standardItems) {
        if (item.commandNumber != number) continue;
        const std::string path = item.path;  // the script may uninstall itself
        RunFromMenu(path, {.runName = "StandardMenuScript", .runMode = RunMode::Ordinary});
        return;
    }
}

void Initialize(int32_t code) {
    if (code == HostIsReady) RunAfterFrameInitEvent();
    if (code != StartsClient || ClientStartup() != 0) return;
    if (engineState->menus.main.isShown) BuildProductMenus(*engineState);
    InstallListedScripts(*engineState);
    RunInitialScripts();
}

void AskBeforeQuit() {
    const int32_t status = HostPreQuit();
    if (status != 0 && status != Status::SignonFailure) HostSetReply(CancelOperation);
}

void HandleCommand(int32_t number) {
    switch (number) {
        case ProductCommand::Run:
            return ChooseAndRun();
        case ProductCommand::Install:
            return RunSystemScript("SysScripts\\InstallScript", "InstallScript");
        case ProductCommand::Uninstall:
            return ChooseAndUninstall();
        case ProductCommand::ScriptWindow:
            return EditorShow();
        case ProductCommand::Options:
            return RunSystemScript("SysScripts\\Options", "OptionsScript");
        case ProductCommand::Compile:
            return ChooseAndCompile();
    }
    if (const std::string* path = FindRecentScript(*engineState, number))
        return RunUserScript(std::string(*path));
    RunScriptCommand(number);
}

}  // namespace

void HostInitialize(int32_t code) {
    Guarded([=] { Initialize(code); });
}

void HostNotify(int32_t code, uint32_t document, const char* text, int32_t parameter) {
    const KeptHostError kept;
    Guarded([=] {
        if (LateEvents::Keep(code, document, text, parameter)) return;
        if (engineState && code == Notification::NoteClientCall)
            HandleClientCallMessage(document, text, parameter);
        else
            RunNotifyEvent(code, document, text, parameter);
        vmServices.notify(code, document, text, parameter);
    });
    // Without an answer of the editor and the scripts the host must not go.
    if (code == Notification::NotePreQuitSession && !Guarded(AskBeforeQuit))
        HostSetReply(CancelOperation);
    if (code == Notification::NotePostQuitSession) Guarded(HostQuit);
}

void HostCommand(int32_t number) {
    const KeptHostError kept;
    if (!engineState) {
        HostAlert("Internal Error", AlertStyle::Warning);
        return;
    }
    Guarded([=] { HandleCommand(number); });
}

void HostMessage(const char* text, uint32_t document, uint32_t object) {
    const KeptHostError kept;
    if (!engineState) return;
    Guarded([=] {
        HandleMessage(text, document, object);
        vmServices.sendMessage(text);
    });
}
