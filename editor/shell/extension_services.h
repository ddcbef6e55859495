// What the editor tells an extension about its settings, when a director asks.
#pragma once

#include <string>

class ZedOVOved;

// Every entry of one set, without those that it falls back to: "dyn", "local", "directory", "user",
// "base", "embed" or "abbrev".
void EnumerateProperties(ZedOVOved& editor, const std::string& kind);
void SendPropertyToExtension(ZedOVOved& editor, const std::string& kind, const std::string& key,
                             const std::string& value);
// As it was written.
void SendPropertyToDirector(ZedOVOved& editor, const std::string& key);
