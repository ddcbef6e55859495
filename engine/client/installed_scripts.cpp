#include "engine/client/installed_scripts.h"

#include <algorithm>
#include <memory>

#include "base/format.h"
#include "base/guarded.h"
#include "base/log_file.h"
#include "base/paths.h"
#include "base/program_info.h"
#include "base/status.h"
#include "base/strings.h"
#include "base/text.h"
#include "engine/client/event_delivery.h"
#include "engine/client/events.h"
#include "engine/client/script_menu_items.h"
#include "engine/client/script_requests.h"
#include "engine/language/loaded_scripts.h"
#include "engine/language/report_output.h"
#include "engine/state/engine_state.h"
#include "engine/state/execution.h"
#include "engine/state/run_state.h"
#include "host/symbols/numbers.h"
#include "hostkit/calls.h"
#include "hostkit/error_word.h"

namespace {

// ---- Names ----

bool IsNameTaken(const std::string& name) {
    return FindInstalledRun(name.c_str()) || FindStandardItem(name.c_str());
}

// The given name, or the first free one of the pattern.
int32_t ChooseName(const char* kind, const char* pattern, std::string& name) {
    for (int32_t number = 1; name.empty(); ++number) {
        const std::string candidate = FormatText(pattern, number);
        if (!IsNameTaken(candidate)) name = candidate;
    }
    if (!IsNameTaken(name)) return 0;
    if (execution.run)
        WriteLogLine(FormatText("Duplicate %s Script name--%s", kind, name).c_str(), true, true);
    return Status::DuplicateName;
}

// ---- Standard scripts ----

// 0 for the Scripts menu.
HostId FindMenuOf(const StandardScriptItem& item) {
    if (item.menuName.empty()) return 0;
    const HostId menu =
        HostGetNamedObject(0, ObjectType::Menu, ToHostCharset(item.menuName).c_str());
    return IsTakenAway(menu) ? 0 : menu;
}

void AddToMenu(StandardScriptItem& item, HostId menu) {
    item.menuId = menu;
    HostAddToMenu(menu ? menu : engineState->menus.scripts.id, item.commandId);
}

int32_t InstallStandardScript(InstallRequest request, uint32_t* commandId) {
    if (!engineState->menus.scripts.isShown) return 0;
    if (const int32_t status = ChooseName("Standard", "StandardScriptName%d", request.name))
        return status;
    ZymScriptManager& manager = engineState->scriptManager;
    if (request.label.empty()) request.label = FormatText("Script %d", ++manager.labelNumber);
    const int32_t number = nextCommandNumber++;
    const uint32_t command = HostDefineCommand(number, FormatText("ZYMSSRUN%d", number).c_str(),
                                               ToHostCharset(request.label).c_str(),
                                               ToHostCharset(request.shortcut).c_str());
    manager.standardItems.push_back({request.path, request.name, request.label, request.shortcut,
                                     request.menuName, request.enabledWhen, number, 0, command,
                                     request.alwaysInstall});
    if (command) {
        HostSetInt(0, command, PropertyCode::EnabledWhen, request.enabledWhen);
        AddToMenu(manager.standardItems.back(), FindMenuOf(manager.standardItems.back()));
    }
    if (commandId) *commandId = command;
    return 0;
}

void RemoveStandardItem(StandardScriptItem& item) {
    if (item.commandId) TakeAwayMenuItem(item.commandId);
    if (item.alwaysInstall) programInfo.optionsChanged = true;
    engineState->scriptManager.standardItems.remove_if(
        [&item](const StandardScriptItem& each) { return &each == &item; });
}

// ---- Event scripts ----

int32_t InstallEventScript(ZymScript& script, InstallRequest request, THRSTR** installed) {
    if (const int32_t status = ChooseName("Event", "ProgramScriptName%d", request.name))
        return status;
    const int32_t mode = request.alwaysInstall ? RunMode::AlwaysInstalled : RunMode::Resident;
    auto made = std::make_unique<THRSTR>(request.name.c_str(), &script,
                                         RunOptions{.mode = mode, .resident = true});
    if (!made->Name()) return Status::MemoryFailure;  // nobody could uninstall it
    THRSTR* const run = made.release();
    engineState->scriptManager.installedRuns.AddTail(run);
    const ResidentCall call(*run);
    run->BindNotifications(&script);
    const int32_t status = run->RunProcByName("INITIALIZE", false);
    const bool isInstalled = run->Owner();  // it may have uninstalled itself
    if (request.listed) request.listed->hasLeft = isInstalled && run->stopFlag;
    if (run->stopFlag)
        RemoveInstalledRun(*run);
    else if (isInstalled)
        *installed = run;
    return status == NoSuchProcedure ? 0 : status;
}

}  // namespace

void PlaceStandardItems() {
    if (!engineState) return;
    const int32_t error = HostError();
    for (StandardScriptItem& item : engineState->scriptManager.standardItems) {
        const HostId menu = FindMenuOf(item);
        if (!item.commandId || menu == item.menuId) continue;
        RemoveMenuItemEverywhere(item.commandId);
        AddToMenu(item, menu);
    }
    HostSetError(error);
}

void RemoveInstalledRun(THRSTR& run) {
    const ResidentHold hold(&run);
    run.UnbindNotifications();
    if (run.Owner()) run.Owner()->Remove(&run);
}

// A file is empty while a new one is copied to its place. As an Event script without events it
// would lose its label and its menu.
static int32_t RefuseEmptyScript(const InstallRequest& request) {
    static constexpr char failure[] = "has no statements, so it can't be installed";
    if (request.listed)
        request.listed->failure = failure;
    else
        WriteLogLine(FormatText("%s %s", request.path, failure).c_str(), true, true);
    return Status::MissingSubroutine;
}

static int32_t Install(const InstallRequest& request, THRSTR** installed, uint32_t* commandId) {
    // The options file has one line for each script.
    if (HasLineEnd(request.name + request.label + request.shortcut + request.menuName))
        return Status::InvalidParameter;
    const char* path = request.path.c_str();
    const bool isKyx = IsKyxFile(path);
    const ScriptHold script =
        isKyx ? ScriptHold() : FindOrLoadScript(path, ScriptKind::Installed, false, false);
    const bool isMissing =
        isKyx ? engineState->FindFileOnSearchPath(path, nullptr).empty() : !script;
    if (isMissing) return Status::MissingCalledScript;
    if (!isKyx && !script->procedures.head) {
        ReleaseUnlessInstalled(script.Get());
        return RefuseEmptyScript(request);
    }
    const int32_t status = isKyx || script->FindProc(MainProcName)
                               ? InstallStandardScript(request, commandId)
                               : InstallEventScript(*script, request, installed);
    if (!status && request.alwaysInstall) {
        if (!request.listed) programInfo.optionsChanged = true;
        // A line of its own, left from a start that could not install it, would be one too many.
        if (IsNameTaken(request.name))
            ForgetListedScripts(*engineState, request.name, request.path);
    }
    ReleaseUnlessInstalled(script.Get());
    return status;
}

THRSTR* RegisterInstalledScript(const InstallRequest& given, int32_t* error, uint32_t* commandId) {
    InstallRequest request = given;
    const bool inPlatformEncoding =
        request.inPlatformEncoding ||
        (execution.run && execution.run->GetPlatformEncodingMode() != 0);
    if (!inPlatformEncoding)
        for (std::string* text :
             {&request.path, &request.name, &request.label, &request.shortcut, &request.menuName})
            *text = FromHostCharset(*text);

    THRSTR* installed = nullptr;
    // The others are installed nevertheless, and this one stays in the options.
    const int32_t status = GuardedStatus([&] { return Install(request, &installed, commandId); });
    if (status) {
        ++reportedErrors;
        WriteLogLine(FormatText("Error Processing Install Command ERRCODE(%d)", status).c_str(),
                     !request.listed, true);
    }
    if (error) *error = status ? Status::CommandError : 0;
    return installed;
}

void Terminate(THRSTR& run) {
    if (std::exchange(run.isEnding, true)) return;
    const ResidentCall call(run);
    run.RunProcByName("TERMINATE", false);
}

int32_t UninstallInstalledScript(const char* name) {
    if (THRSTR* run = FindInstalledRun(name)) {
        if (run->isEnding) return 0;
        const ResidentHold hold(run);
        const ScriptHold script = run->mainScript;
        if (run->runMode == RunMode::AlwaysInstalled) programInfo.optionsChanged = true;
        Terminate(*run);
        TakeAwayMenuItemsOf(*run);
        RemoveInstalledRun(*run);
        ReleaseUnlessInstalled(script.Get());
    } else if (StandardScriptItem* item = FindStandardItem(name)) {
        RemoveStandardItem(*item);
    } else if (engineState && !ForgetListedScripts(*engineState, std::string(View(name)))) {
        // No error: scripts make sure in this way that they are installed once.
        ReportToConsole(
            FormatText("%s--There is no installed script %s\n", programInfo.productName, name));
    }
    return 0;
}

void ReleaseUnlessInstalled(ZymScript* script) {
    if (!IsInstalled(script)) ReleaseLoadedScript(script);
}
