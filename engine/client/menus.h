// The product's menu in FrameMaker: fixed commands, a submenu for installed Standard scripts and
// one for the scripts that were run last.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct EngineState;

struct ProductMenuItem {
    std::string label;
    bool isShown = true;
    uint32_t id = 0;  // the host's; 0 while there is none
};

struct ProductMenu {
    ProductMenuItem main;  // titled with the product's name unless the options say otherwise
    ProductMenuItem run{"Run..."};
    ProductMenuItem runDebug{"Run Debug..."};  // a label without a menu item
    ProductMenuItem install{"Install..."};
    ProductMenuItem uninstall{"Uninstall..."};
    ProductMenuItem options{"Options..."};
    ProductMenuItem scriptWindow{"Script Window..."};
    ProductMenuItem compile{"Compile..."};
    ProductMenuItem scripts{"Scripts"};
    ProductMenuItem recentScripts{"Recent Scripts"};
    std::vector<uint32_t> recentScriptIds;
};

// The host's numbers of the menu's commands.
namespace ProductCommand {
inline constexpr int32_t Run = 4501;
inline constexpr int32_t Install = 4503;
inline constexpr int32_t Uninstall = 4504;
inline constexpr int32_t ScriptWindow = 4505;
inline constexpr int32_t Options = 4506;
inline constexpr int32_t Compile = 4507;
inline constexpr int32_t FirstRecentScript = 4600;
}  // namespace ProductCommand

// 0, or -2 when there can be no menu.
int32_t BuildProductMenus(EngineState& state);
void AddRecentScript(EngineState& state, const std::string& path);
// Null when the command is none of them.
const std::string* FindRecentScript(const EngineState& state, int32_t command);
