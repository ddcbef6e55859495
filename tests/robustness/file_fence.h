// Scripts that were changed at random may write and delete anything. Behind the fence the calls of
// this program to the system reach only files of one folder, start no other program and send no
// messages to windows.
#pragma once

#include <filesystem>

// From now on.
void ConfineFiles(const std::filesystem::path& folder);
