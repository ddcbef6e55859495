#include "engine/client/installed_scripts.h"

#include <algorithm>

#include "core/format.h"
#include "core/log_file.h"
#include "core/program_info.h"
#include "core/result_packets.h"
#include "core/status.h"
#include "core/strings.h"
#include "core/text.h"
#include "core/utilities.h"
#include "engine/client/engine_state.h"
#include "engine/client/event_delivery.h"
#include "engine/client/events.h"
#include "engine/language/loaded_scripts.h"
#include "engine/run/execution.h"
#include "engine/run/run_state.h"
#include "host/symbols/numbers.h"
#include "hostkit/calls.h"

namespace {

bool IsInUse(const ZymScript* script) {
    for (THRSTR& run : Items<THRSTR>(engineState->scriptManager.installedRuns))
        if (run.mainScript.Get() == script) return true;
    return false;
}
void ReleaseUnlessInstalled(ZymScript* script) {
    if (!IsInUse(script)) ReleaseLoadedScript(script);
}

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
        execution.run->Fail(Status::DuplicateName,
                            FormatText("Duplicate %s Script name--%s", kind, name));
    return Status::DuplicateName;
}

// ---- Standard scripts ----

void AddToItsMenu(StandardScriptItem& item) {
    const HostId menu =
        item.menuName.empty()
            ? 0
            : HostGetNamedObject(0, ObjectType::Menu, ToHostCharset(item.menuName).c_str());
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
        AddToItsMenu(manager.standardItems.back());
    }
    if (commandId) *commandId = command;
    return 0;
}

void RemoveStandardItem(StandardScriptItem& item) {
    const HostId menu = item.menuId ? item.menuId : engineState->menus.scripts.id;
    if (item.commandId) HostRemoveFromMenu(menu, item.commandId);
    if (item.alwaysInstall) programInfo.optionsChanged = true;
    engineState->scriptManager.standardItems.remove_if(
        [&item](const StandardScriptItem& each) { return &each == &item; });
}

// ---- Event scripts ----

int32_t InstallEventScript(ZymScript& script, InstallRequest request, THRSTR** installed) {
    if (const int32_t status = ChooseName("Event", "ProgramScriptName%d", request.name))
        return status;
    const int32_t mode = request.alwaysInstall ? RunMode::AlwaysInstalled : RunMode::Resident;
    auto* run =
        new (std::nothrow) THRSTR(request.name.c_str(), &script, {.mode = mode, .resident = true});
    if (!run) return Status::MemoryFailure;
    engineState->scriptManager.installedRuns.AddTail(run);
    run->BindNotifications(&script);
    const ResidentCall call(*run);
    const int32_t status = run->RunProcByName("INITIALIZE", false);
    if (run->stopFlag)
        RemoveInstalledRun(*run);
    else if (run->Owner())  // it may have uninstalled itself
        *installed = run;
    return status == NoSuchProcedure ? 0 : status;
}

}  // namespace

void RemoveInstalledRun(THRSTR& run) {
    const ResidentCall call(run);
    run.UnbindNotifications();
    if (run.Owner()) run.Owner()->Remove(&run);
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
    int32_t status = Status::MissingCalledScript;
    if (const ScriptHold script =
            FindOrLoadScript(request.path.c_str(), ScriptKind::Installed, false, false)) {
        status = script->FindProc(MainProcName) ? InstallStandardScript(request, commandId)
                                                : InstallEventScript(*script, request, &installed);
        if (!status && request.alwaysInstall) programInfo.optionsChanged = true;
        ReleaseUnlessInstalled(script.Get());
    }
    if (status)
        WriteLogLine(FormatText("Error Processing Install Command ERRCODE(%d)", status).c_str(),
                     true, true);
    if (error) *error = status ? Status::CommandError : 0;
    return installed;
}

int32_t UninstallInstalledScript(const char* name) {
    if (THRSTR* run = FindInstalledRun(name)) {
        const ResidentCall call(*run);
        const ScriptHold script = run->mainScript;
        if (run->runMode == RunMode::AlwaysInstalled) programInfo.optionsChanged = true;
        run->RunProcByName("TERMINATE", false);
        RemoveInstalledRun(*run);
        ReleaseUnlessInstalled(script.Get());
    } else if (StandardScriptItem* item = FindStandardItem(name)) {
        RemoveStandardItem(*item);
    }
    return 0;
}

THRSTR* FindInstalledRun(const char* name) {
    return engineState && name
               ? static_cast<THRSTR*>(
                     engineState->scriptManager.installedRuns.FindByName(name, true))
               : nullptr;
}

template <class Matches>
static StandardScriptItem* FindItem(Matches matches) {
    if (!engineState) return nullptr;
    auto& items = engineState->scriptManager.standardItems;
    const auto item = std::find_if(items.begin(), items.end(), matches);
    return item == items.end() ? nullptr : &*item;
}
StandardScriptItem* FindStandardItem(const char* name) {
    return FindItem([name = View(name)](const auto& item) { return EqualNoCase(item.name, name); });
}
StandardScriptItem* FindStandardItemByCommand(uint32_t commandId) {
    return FindItem([commandId](const auto& item) { return item.commandId == commandId; });
}

HostStringList EngineState::GetInstalledScriptNames(bool standardScripts, bool eventScripts) const {
    std::vector<std::string> names;
    if (eventScripts)
        for (THRSTR& run : Items<THRSTR>(scriptManager.installedRuns))
            if (!StrEqual(run.Name(), "$$ZymEditForm")) names.emplace_back(View(run.Name()));
    if (standardScripts)
        for (const StandardScriptItem& item : scriptManager.standardItems)
            names.push_back(item.name);
    return MakeHostStringList(names);
}

// ---- The options file: "path,name" and "path,name,label,shortcut,flags,Menu,menu name" ----

// An entry with a comma stands in double quotes; in there a double quote is written twice.
static std::vector<std::string> SplitLine(std::string_view line) {
    std::vector<std::string> entries(1);
    bool quoted = false;
    for (size_t i = 0; i < line.size(); ++i) {
        if (line[i] == ',' && !quoted) {
            entries.emplace_back();
        } else if (line[i] != '"' || !(quoted || entries.back().empty())) {
            entries.back() += line[i];
        } else if (quoted && line.substr(i + 1).starts_with('"')) {
            entries.back() += line[i++];
        } else {
            quoted = !quoted;
        }
    }
    return entries;
}

static std::string JoinLine(const std::vector<std::string>& entries) {
    std::string line;
    for (std::string entry : entries) {
        if (entry.find(',') != std::string::npos || entry.starts_with('"')) {
            ReplaceAllOccurrences(entry, "\"", "\"\"");
            entry = '"' + entry + '"';
        }
        line += entry + ',';
    }
    line.pop_back();
    return line;
}

static InstallRequest ReadInstallLine(const std::string& line) {
    std::vector<std::string> entries = SplitLine(line);
    entries.resize(std::max<size_t>(entries.size(), 7));
    const bool hasMenu = EqualNoCase(TrimBlanks(entries[5]), "MENU");
    return {.path = entries[0],
            .name = entries[1],
            .label = entries[2],
            .shortcut = entries[3],
            .menuName = hasMenu ? entries[6] : "",
            .enabledWhen = static_cast<int32_t>(ParseIntInRadix(10, entries[4])),
            .alwaysInstall = true,
            .inPlatformEncoding = true};
}

// A line stays for the next start when its script can't be installed this time. A script may save
// the options while it is being installed: it stands in the list of lines or in that of the
// installed scripts, never in both.
static void InstallListed(std::vector<std::string>& lines) {
    for (size_t i = 0; i < lines.size();) {
        const std::string line = lines[i];
        lines.erase(lines.begin() + i);
        int32_t error = 0;
        RegisterInstalledScript(ReadInstallLine(line), &error);
        if (error) lines.insert(lines.begin() + i++, line);
    }
}

void InstallListedScripts(EngineState& state) {
    InstallListed(state.eventScriptsToInstall);
    if (state.menus.scripts.isShown) InstallListed(state.standardScriptsToInstall);
}

std::vector<std::string> ListEventScriptLines(const EngineState& state) {
    std::vector<std::string> lines = state.eventScriptsToInstall;
    for (THRSTR& run : Items<THRSTR>(state.scriptManager.installedRuns))
        if (run.runMode == RunMode::AlwaysInstalled)
            lines.push_back(JoinLine({run.mainScript->Name(), run.Name()}));
    return lines;
}

std::vector<std::string> ListStandardScriptLines(const EngineState& state) {
    std::vector<std::string> lines = state.standardScriptsToInstall;
    for (const StandardScriptItem& item : state.scriptManager.standardItems) {
        if (!item.alwaysInstall) continue;
        std::vector<std::string> entries = {item.path, item.name, item.label, item.shortcut,
                                            FormatText("%d", item.enabledWhen)};
        if (!item.menuName.empty()) entries.insert(entries.end(), {"Menu", item.menuName});
        lines.push_back(JoinLine(entries));
    }
    return lines;
}

// ---- Properties ----

namespace {

struct InstalledScript {
    const char* name;
    const char* path;
    bool alwaysInstall;
    const StandardScriptItem* item;  // of a Standard script
};

InstalledScript Describe(const StandardScriptItem& item) {
    return {item.name.c_str(), item.path.c_str(), item.alwaysInstall, &item};
}
InstalledScript Describe(const THRSTR& run) {
    return {run.Name(), run.mainScript->Name(), run.runMode == RunMode::AlwaysInstalled, nullptr};
}

DPKTSTR* MakeProperty(THRSTR* run, DPKTSTR* packet, int32_t property, const InstalledScript& script,
                      int32_t* error) {
    const auto text = [&](const char* value) {
        return MakeResultString(run, packet, value ? value : "NoName", error);
    };
    switch (property) {
        case InstalledScriptProperty::ScriptName:
            return text(script.name);
        case InstalledScriptProperty::ScriptFileName:
            return text(script.path);
        case InstalledScriptProperty::AlwaysInstall:
            return MakeResultInteger(run, packet, script.alwaysInstall, error);
        case InstalledScriptProperty::CmdSrcType:
            return text(script.item ? "Standard" : "Event");
    }
    return MakeResultNull(run, packet, error);
}

}  // namespace

DPKTSTR* GetInstalledScriptProperty(THRSTR* run, DPKTSTR* packet, int32_t property,
                                    const char* scriptName, int32_t* error) {
    if (error) *error = 0;
    if (const StandardScriptItem* item = FindStandardItem(scriptName)) {
        if (property == InstalledScriptProperty::Command)
            return MakeResultId(run, packet, {item->menuId, item->commandId}, error);
        return MakeProperty(run, packet, property, Describe(*item), error);
    }
    const THRSTR* installed = FindInstalledRun(scriptName);
    return installed ? MakeProperty(run, packet, property, Describe(*installed), error) : nullptr;
}

DPKTSTR* GetCommandScriptProperty(THRSTR* run, DPKTSTR* packet, int32_t property,
                                  uint32_t commandId, int32_t* error) {
    if (const StandardScriptItem* item = FindStandardItemByCommand(commandId))
        return MakeProperty(run, packet, property, Describe(*item), error);
    if (engineState)
        for (THRSTR& installed : Items<THRSTR>(engineState->scriptManager.installedRuns))
            for (const MenuCommandBinding& command : installed.menuCommands)
                if (command.commandId == commandId)
                    return MakeProperty(run, packet, property, Describe(installed), error);
    return property == InstalledScriptProperty::CmdSrcType
               ? MakeResultString(run, packet, "Other", error)
               : MakeResultNull(run, packet, error);
}
