// Runs scripts on request, and keeps the installed ones.
//
// A request is served at once, also while another script is running. Installed scripts are of two
// kinds. A Standard script has a `$MAIN`: it is a command in a menu and runs afresh each time. An
// Event script has none: it stays resident in a run of its own, and procedures with fixed names
// answer the host's notifications, menu commands and messages (engine/client/events.h).
#pragma once

#include <cstdint>
#include <list>
#include <string>
#include <vector>

#include "base/lists.h"
#include "engine/run/parameters.h"
#include "hostkit/records.h"

struct THRSTR;

// ---- Runs ----

struct ScriptRequest {
    const char* runName;
    int32_t runMode;
    HostPropValList* callerValues = nullptr;  // become parameters, and get their last values
    bool keepsCalledScripts = false;          // scripts that were loaded for its calls stay loaded
    ParameterSpace parameters;
    bool debug = false;
    bool isKyx = false;  // a text in the second language, even without its mark
};
// 0, -2406 without a usable script, or -2801. What goes wrong in the run is reported there.
int32_t RunScriptFile(const char* path, ScriptRequest request);
int32_t RunScriptMemory(const char* text, ScriptRequest request);

// Every argument that is there becomes a parameter: Arg1, Arg2 ...
ParameterSpace NumberArguments(const std::vector<const char*>& arguments);
void RunScriptTextFromEditor(const char* text, const std::vector<const char*>& arguments,
                             bool isKyx);
void RunScriptFileFromEditor(const char* path, const std::vector<const char*>& arguments,
                             bool debug);

// ---- Compiled files ----

// Of the first language only.
int32_t CompileScriptFile(const char* source, const char* output);
int32_t CompileScriptTextToFile(const char* text, const char* output);

// ---- Installed scripts ----

struct StandardScriptItem {
    std::string path;
    std::string name;
    std::string label;
    std::string shortcut;
    std::string menuName;  // empty: the product's Scripts menu
    int32_t enabledWhen;
    int32_t commandNumber;
    uint32_t menuId;     // 0 for the Scripts menu
    uint32_t commandId;  // 0 when the host refused the command
    bool alwaysInstall;
};

class ZymScriptManager {
  public:
    ZymScriptManager() = default;
    ZymScriptManager(const ZymScriptManager&) = delete;
    ZymScriptManager& operator=(const ZymScriptManager&) = delete;

    ENamedDoubleListHeader installedRuns;  // resident runs, in the order of their installation
    std::list<StandardScriptItem> standardItems;
    int32_t labelNumber = 0;  // of "Script %d"
};
