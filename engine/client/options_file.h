// The options file: an INI file of the user, read when the engine starts and written when a setting
// has changed. `ZymSession` shows the same settings to scripts.
//
// Others have it, too. A virus scanner or a backup may hold it for a moment, which is waited for;
// and another FrameMaker may have written it since it was read here. What was changed there stays,
// unless it was changed here, too. The encoding and the recent scripts are those of the last one to
// write.
#pragma once

#include <string>

struct EngineState;

// 0, or a negative code when the file can't be opened or read to its end; nothing has changed then.
// What it doesn't say stays as it is.
int32_t ReadOptionsFile(EngineState& state, const char* path);
// 0, or a negative code; the old file is then still there.
int32_t WriteOptionsFile(EngineState& state, const char* path);

// False when changed ones could not be written; they stay to be saved.
bool SaveOptionsIfDirty(EngineState& state);
bool SaveOptionsOrTell(EngineState& state);  // where the user counts on it

// The option of that name, as in "Files.LogFile", or the one whose name is most like it. In
// sections of items every key is one.
std::string FindNearestOption(const std::string& name);

// [General] ProductName of ZymReg.ini, which stands beside the engine; empty when there is none.
std::string ReadProductName(const std::string& clientDirectory);
