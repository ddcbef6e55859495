// The host's file dialogs. They start in the folder where a script was last chosen, and remember
// the next.
#pragma once

#include <cstdint>
#include <string>

// 0, or -2404 when the user cancels.
int32_t ChooseScriptFile(std::string* path);
// 0, or -1 when the user cancels.
int32_t ChooseSaveFile(std::string* path, const char* title, const char* defaultName);
