// The options file: an INI file of the user, read when the engine starts and written when a setting
// has changed. `ZymSession` shows the same settings to scripts.
#pragma once

#include <string>

struct EngineState;

// 0, or -2404 when the file can't be opened. What it doesn't say stays as it is.
int32_t ReadOptionsFile(EngineState& state, const char* path);
// 0, or a negative code; the old file is then still there.
int32_t WriteOptionsFile(const EngineState& state, const char* path);

// The option of that name, as in "Files.LogFile", or the one whose name is most like it. In
// sections of items every key is one.
std::string FindNearestOption(const std::string& name);

// [General] ProductName of ZymReg.ini, which stands beside the engine; empty when there is none.
std::string ReadProductName(const std::string& clientDirectory);
