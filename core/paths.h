// Paths as texts, and what stands at them. Paths of scripts are in the encoding that the engine
// runs in: UTF-8, or the Windows code page. They are walked character by character, since the
// second byte of a character can look like a backslash.
#pragma once

#include <string>

// The path as Windows takes it.
std::wstring SystemPath(const char* path);
