// The product's menu in FrameMaker: fixed commands, a submenu for installed Standard scripts and
// one for the scripts that were run last.
#pragma once

#include <cstdint>
#include <string>

struct EngineState;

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
