// The user's own commands in the Tools menu. Property files define them, each for some kinds of
// files:
//
//     command.name.1.*.dvq=Check
//     command.1.*.dvq=check.exe "$(FilePath)"
//     command.mode.1.*.dvq=savebefore:yes,quiet
#pragma once

#include <cstdint>
#include <string>
#include <vector>

class ZedOVOved;

// How a command is run.
namespace Subsystem {
inline constexpr int32_t Console = 0;
inline constexpr int32_t Windows = 1;
inline constexpr int32_t ShellExecute = 2;
inline constexpr int32_t Extension = 3;
inline constexpr int32_t HtmlHelp = 4;
inline constexpr int32_t WindowsHelp = 5;
inline constexpr int32_t FindInFiles = 6;
}  // namespace Subsystem

namespace JobFlag {
inline constexpr uint32_t Queued = 1;    // a command for the shell waits for its turn
inline constexpr uint32_t HasInput = 2;  // its text is fed to the program
inline constexpr uint32_t Quiet = 4;     // the output pane shows nothing of it
inline constexpr uint32_t ReplaceSelection = 16;
inline constexpr uint32_t ReplaceSelectionIfOk = 32;
inline constexpr uint32_t GroupUndo = 64;
}  // namespace JobFlag

enum class SaveBefore { Ask = 0, Always = 1, Never = 2 };

struct ToolCommand {
    std::string command;  // empty: the file has no such command
    SaveBefore saveBefore = SaveBefore::Ask;
    bool rewritesFile = false;
    int32_t subsystem = Subsystem::Console;
    std::string input;  // as it was written, like the command
    uint32_t flags = 0;
};
// For the current file.
ToolCommand ReadToolCommand(const ZedOVOved& editor, int32_t number);

struct ToolMenuItem {
    int32_t number;
    std::string name, shortcut;
};
inline constexpr int32_t MostToolCommands = 50;
std::vector<ToolMenuItem> ToolMenuItems(const ZedOVOved& editor);

// "1" to "5"; anything else is a console program.
int32_t SubsystemFromChar(char character);
// The key is completed by the number of a tool, unless that is below 0.
int32_t SubsystemFromProperty(const ZedOVOved& editor, const std::string& key, int32_t number = -1);
