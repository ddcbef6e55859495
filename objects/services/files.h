// Files and directories, and the parts of their paths as scripts get them. `PathExists` and
// `GetFileNamePart` in base/paths.h do the rest.
#pragma once

#include <cstdint>
#include <string>

#include "objects/services/environment.h"

WindowsError CreateDirectoryText(const std::string& path);  // one level
WindowsError DeleteDirectoryText(const std::string& path);  // which must be empty
// Some functions of Windows have room for MAX_PATH characters, whatever they are given.
bool IsTooLong(const std::string& path);

// ---- The shell's operations: they know wildcards, and ask the user unless a flag forbids it ----

enum class FileOperation : uint32_t { Move = 1, Copy, Delete, Rename };
// The flag of that name, in any case; 0 without one.
uint32_t FileOperationFlag(const std::string& name);
// What the user stops is an error, too. The shell has errors of its own, and then a `message`.
WindowsError OperateOnFiles(FileOperation operation, const std::string& from, const std::string& to,
                            uint32_t flags, const std::string& progressTitle, std::string* message);

// ---- Paths ----

std::string FullPathname(const std::string& path);     // empty when there can be none
std::string ExtractPathname(const std::string& path);  // with a "\" at its end, or empty
std::string ExtractFileExtension(const std::string& path);
// With another extension behind it, when one is given; its "." may be there or not.
std::string RemoveFileExtension(const std::string& path, const std::string& newExtension);
