// Scripts that were changed at random may write and delete anything. Behind the fence the calls of
// this program to the system reach only files of one folder, and start no other program.
#pragma once

#include <filesystem>

// From now on.
void ConfineFiles(const std::filesystem::path& folder);
