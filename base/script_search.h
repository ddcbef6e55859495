// Where scripts and the engine's own files are found. Each answers the path of the first file that
// exists, or an empty text.
#pragma once

#include <string>
#include <vector>

// One of the engine's files: as given, when the name has a directory; in the engine's directory; or
// where the environment variable ZYM5_NAME says.
std::string LocateProgramFile(const char* name);
std::string FindFileInInstallDir(const char* name, const char* subdirectory = nullptr);
std::string FindFileByEnvironment(const char* name);

// The name itself, or with each extension when it has none; extensions may begin with ".".
std::string FindFileWithExtensions(const char* name, const std::vector<std::string>& extensions);
// The same along the directories, unless the name has one of its own.
std::string FindFileInDirs(const char* name, const std::vector<std::string>& directories,
                           const std::vector<std::string>& extensions);
// The same with extensions as "dvp,dvq".
std::string FindFileAlongPath(const char* name, const std::vector<std::string>& directories,
                              const char* extensions);
