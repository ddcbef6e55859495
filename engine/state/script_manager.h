// The installed scripts, of two kinds. A Standard script has a `$MAIN`: it is a command in a menu
// and runs afresh each time. An Event script has none: it stays resident in a run of its own, and
// procedures with fixed names answer the host's notifications, menu commands and messages
// (engine/client/events.h).
#pragma once

#include <cstdint>
#include <list>
#include <string>

#include "base/lists.h"
#include "values/value.h"

class ZymScript;
struct THRSTR;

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

// Among the resident runs and the Standard scripts, whatever the case.
THRSTR* FindInstalledRun(const char* name);
StandardScriptItem* FindStandardItem(const char* name);
StandardScriptItem* FindStandardItemByCommand(uint32_t commandId);

// Does a resident run use the script?
bool IsInstalled(const ZymScript* script);

// ---- Properties ----

namespace InstalledScriptProperty {
inline constexpr int32_t ScriptName = 2;
inline constexpr int32_t ScriptFileName = 3;
inline constexpr int32_t AlwaysInstall = 4;
inline constexpr int32_t CmdSrcType = 5;
inline constexpr int32_t Command = 6;  // of a Standard script, by name only
}  // namespace InstalledScriptProperty

// Null when no installed script has the name.
Value GetInstalledScriptProperty(int32_t property, const char* scriptName);
// Of the script that defined a command of the host; Null, or "Other", when none did.
Value GetCommandScriptProperty(int32_t property, uint32_t commandId);
