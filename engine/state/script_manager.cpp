#include "engine/state/script_manager.h"

#include <algorithm>

#include "base/strings.h"
#include "engine/state/engine_state.h"
#include "engine/state/run_state.h"

THRSTR* FindInstalledRun(const char* name) {
    return engineState && name
               ? static_cast<THRSTR*>(
                     engineState->scriptManager.installedRuns.FindByName(name, true))
               : nullptr;
}

bool IsInstalled(const ZymScript* script) {
    if (!engineState) return false;
    for (THRSTR& run : Items<THRSTR>(engineState->scriptManager.installedRuns))
        if (run.mainScript.Get() == script || run.currentScript == script) return true;
    return false;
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

// ---- What scripts can ask; texts are as the current run has them ----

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

Value TextForRun(const char* text) {
    const std::string known = text ? text : "NoName";
    return Value(execution.run ? execution.run->FromEngineText(known) : known);
}

Value PropertyOf(const InstalledScript& script, int32_t property) {
    switch (property) {
        case InstalledScriptProperty::ScriptName:
            return TextForRun(script.name);
        case InstalledScriptProperty::ScriptFileName:
            return TextForRun(script.path);
        case InstalledScriptProperty::AlwaysInstall:
            return Value(int32_t{script.alwaysInstall});
        case InstalledScriptProperty::CmdSrcType:
            return Value(script.item ? "Standard" : "Event");
    }
    return Value();
}

}  // namespace

Value GetInstalledScriptProperty(int32_t property, const char* scriptName) {
    std::string name(View(scriptName));
    if (execution.run) name = execution.run->ToEngineText(std::move(name));
    if (const StandardScriptItem* item = FindStandardItem(name.c_str())) {
        if (property == InstalledScriptProperty::Command)
            return Value(IdValue{item->menuId, item->commandId});
        return PropertyOf(Describe(*item), property);
    }
    const THRSTR* installed = FindInstalledRun(name.c_str());
    return installed ? PropertyOf(Describe(*installed), property) : Value();
}

Value GetCommandScriptProperty(int32_t property, uint32_t commandId) {
    if (const StandardScriptItem* item = FindStandardItemByCommand(commandId))
        return PropertyOf(Describe(*item), property);
    if (engineState)
        for (THRSTR& installed : Items<THRSTR>(engineState->scriptManager.installedRuns))
            for (const MenuCommandBinding& command : installed.menuCommands)
                if (command.commandId == commandId)
                    return PropertyOf(Describe(installed), property);
    return property == InstalledScriptProperty::CmdSrcType ? Value("Other") : Value();
}
