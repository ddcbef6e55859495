// What scripts can ask about installed scripts.
#include "core/result_packets.h"
#include "engine/client/engine_state.h"
#include "engine/client/installed_scripts.h"
#include "engine/run/run_state.h"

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
