// Paths as texts, and what stands at them.
//
// Paths are in the encoding that the engine runs in: UTF-8, or the Windows code page. They are
// searched character by character, since the second byte of a character can look like a backslash.
// A part that a path does not have is an empty text, and so is a null path.
#pragma once

#include <cstdint>
#include <string>

// ---- Parts ----

std::string GetFileNamePart(const char* path, bool withoutExtension = false);
// With its last "\", "/" or ":".
std::string GetDirectoryPart(const char* path);
// Behind the last "." of the whole path.
std::string GetFileExtension(const char* path);
std::string JoinPath(const char* directory, const char* file);
// A script that is named "shapes/areas" has none: it is looked for along the search path.
bool HasDirectoryPart(const char* path);

// ---- Files and directories ----

bool PathExists(const char* path);
bool PathExistsUtf8(const char* path);
bool FileExists(const char* path);  // and is no directory
// Makes every directory along the path that is missing.
void CreateDirectoryPath(const char* path);
// The same, and every user may write there. 0, -1 or the shell's code.
int32_t CreateSharedDirectory(const char* path);
