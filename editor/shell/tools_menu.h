// The user's own commands in the Tools menu.
#pragma once

#include <cstdint>

class ZedOVOved;

// For the current file. With macros there are items to record and play them, too.
void RebuildToolsMenu(ZedOVOved& editor, bool hasMacros = false);
// Saves the file as the command wants it, and runs the command.
void RunToolCommand(ZedOVOved& editor, int32_t number);
