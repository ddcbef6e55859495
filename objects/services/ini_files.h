// INI files, through Windows: it keeps comments and the order of what others wrote, and finds a
// name without a directory in its own one.
#pragma once

#include <string>
#include <vector>

#include "objects/services/environment.h"

struct IniPlace {
    std::string file;
    std::string section;
    std::string key;
    // Texts go into the file byte by byte as they are, whatever encoding the engine runs in.
    bool usesBytes = false;
};

std::string GetIniValue(const IniPlace& place, const std::string& otherwise);
// 1113 when the file's code page lacks a character: it would be lost.
WindowsError SetIniValue(const IniPlace& place, const std::string& value);
WindowsError DeleteIniKey(const IniPlace& place);
WindowsError DeleteIniSection(const IniPlace& place);
std::vector<std::string> ListIniSections(const IniPlace& place);
std::vector<std::string> ListIniKeys(const IniPlace& place);  // without a section: the sections
