#include "engine/state/engine_state.h"

#include <algorithm>

#include "base/script_search.h"
#include "base/status.h"
#include "base/strings.h"
#include "engine/language/script_settings.h"
#include "engine/state/execution.h"
#include "engine/state/run_state.h"
#include "values/object_manager.h"

std::unique_ptr<EngineState> engineState;

// ---- Script objects ----

Result EngineState::NewObject(THRSTR* run, std::string_view typeName, Arguments values) {
    return objectManager ? objectManager->NewObject(run, typeName, values) : Value();
}
int32_t EngineState::DeleteObject(THRSTR* run, ZymObjectInterface* object) {
    return objectManager ? objectManager->DeleteObject(run ? run : execution.run, object)
                         : Status::InternalError;
}
bool EngineState::HasObjectType(std::string_view typeName) const {
    return objectManager && objectManager->IsObjectType(typeName);
}
void EngineState::MarkObjectSingletons() {
    if (objectManager) objectManager->MarkSingletons();
}
void EngineState::DeleteExtensionObjects(THRSTR* run) {
    if (objectManager) objectManager->DeleteAllExtensionObjects(run);
}

// ---- Names ----

const char* EngineState::NameAt(const std::vector<std::string>& names, int32_t index) {
    return static_cast<size_t>(index) < names.size() ? names[index].c_str() : nullptr;
}
int32_t EngineState::IndexOf(const std::vector<std::string>& names, const char* name) {
    const auto found = std::find_if(names.begin(), names.end(), [name](const std::string& each) {
        return EqualNoCase(each, View(name));
    });
    return found == names.end() ? -1 : static_cast<int32_t>(found - names.begin());
}

std::string EngineState::FindFileOnSearchPath(const char* name, const char* extensions) const {
    return FindFileAlongPath(name, scriptSettings.searchPath,
                             extensions ? extensions : scriptSettings.extensions.c_str());
}

std::vector<std::string> EngineState::GetInstalledScriptNames(bool standardScripts,
                                                              bool eventScripts) const {
    std::vector<std::string> names;
    if (eventScripts)
        for (THRSTR& run : Items<THRSTR>(scriptManager.installedRuns))
            if (!StrEqual(run.Name(), "$$ZymEditForm")) names.emplace_back(View(run.Name()));
    if (standardScripts)
        for (const StandardScriptItem& item : scriptManager.standardItems)
            names.push_back(item.name);
    return names;
}
