// Installing and removing scripts, and what is known of the installed ones.
#pragma once

#include <string>
#include <vector>

#include "engine/state/script_manager.h"

struct EngineState;
class DPKTSTR;
class ZymScript;

// How it went with a script that the options file lists.
struct ListedOutcome {
    bool hasLeft = false;  // Initialize left the script, which ends it
    const char* failure = "can't be installed";
};

struct InstallRequest {
    std::string path;
    std::string name;   // empty: one is made up
    std::string label;  // from here on for the menu command of a Standard script
    std::string shortcut;
    std::string menuName;  // empty: the product's Scripts menu
    int32_t enabledWhen = 1;
    bool alwaysInstall = false;       // at every start
    bool inPlatformEncoding = false;  // the texts; otherwise they are in the host's
    // Whoever reads the options file gives it, and tells the user of all that failed at once.
    ListedOutcome* listed = nullptr;
};

// The resident run of an Event script, else null. `commandId` gets the host's command of a Standard
// script.
THRSTR* RegisterInstalledScript(const InstallRequest& request, int32_t* error = nullptr,
                                uint32_t* commandId = nullptr);
// Tells the script, once, that it ends.
void Terminate(THRSTR& run);
// An unknown name is no error.
int32_t UninstallInstalledScript(const char* name);

// Puts Standard scripts into the menus that they were installed for, which come and go with the
// scripts that make them. Without its menu a script stands in the Scripts menu.
void PlaceStandardItems();

// For who is done with a script: a resident run may still use it.
void ReleaseUnlessInstalled(ZymScript* script);

// ---- The options file ----

void InstallListedScripts(EngineState& state);
// Those that are listed without being installed now: they are missing, or left at once. An empty
// path stands for any.
std::vector<std::string> ListWaitingScriptNames(const EngineState& state);
bool ForgetListedScripts(EngineState& state, const std::string& name, const std::string& path = {});
std::vector<std::string> ListEventScriptLines(const EngineState& state);
std::vector<std::string> ListStandardScriptLines(const EngineState& state);
// The engine's own lines, with what others have changed in the file since it held `before`.
std::vector<std::string> MergeScriptLines(std::vector<std::string> own,
                                          const std::vector<std::string>& before,
                                          const std::vector<std::string>& now);
