// The commands that reach the script engine. The debugger's work only while a debug run is paused.
#pragma once

#include <cstdint>

class ZarOZWin;

// They have no names in property files.
namespace DebugCommand {
inline constexpr int32_t Start = 601;
inline constexpr int32_t Stop = 602;
inline constexpr int32_t StepOver = 603;
inline constexpr int32_t Step = 604;
inline constexpr int32_t ToggleBreakpoint = 606;
inline constexpr int32_t ClearBreakpoints = 607;
inline constexpr int32_t RunToCursor = 610;
inline constexpr int32_t Examine = 611;
}  // namespace DebugCommand

// The file, or the text when it was changed or has no file; in a pause the paused run goes on.
void RunScript(ZarOZWin& editor);
// Always the file, which is saved before.
void RunScriptWithDebug(ZarOZWin& editor);
