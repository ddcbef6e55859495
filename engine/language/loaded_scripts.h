// Finding scripts by name and loading them, from files or from texts.
//
// A script is loaded once and then shared: the list holds each one until it is released, or its
// files have changed. Whoever still runs a released script keeps it; the next one who asks for it
// gets it anew.
#pragma once

#include <string>
#include <vector>

#include "engine/language/errors.h"
#include "engine/language/script.h"

namespace ScriptKind {
inline constexpr uint32_t Installed = 1;
inline constexpr uint32_t Run = 2;
inline constexpr uint32_t CrossScript = 3;  // loaded for a call from another script
}  // namespace ScriptKind

// The editor's window text goes by this name, which is no file.
inline constexpr char ScriptWindowName[] = "ScriptWindow";

// Fills a script from its file or text. 0 or a negative code; compile errors go to the list.
int32_t LoadOrCompileScript(ZymScript& script, ZymErrorHandler& errors, bool debug);

// Is it written in the second language? Its machine reads the file at each run.
bool IsKyxFile(const char* path);
// The text of a script that hands such a file to the machine.
std::string WrapKyxScript(std::string path);

// Null when there is no such script, or when it has errors, which are then reported. A file of the
// second language is loaded as the script that runs it.
ScriptHold FindOrLoadScript(const char* name, uint32_t kind, bool debug, bool toEditor);
ScriptHold LoadScriptFromText(const char* name, const char* text, uint32_t kind, bool addToList,
                              bool debug, bool toEditor);

// Among the loaded ones, whatever the case.
ZymScript* FindLoadedScript(const char* name);
std::vector<ZymScript*> ListLoadedScripts();
// A script that is not in the list is left alone.
void ReleaseLoadedScript(ZymScript* script);
int32_t DeleteCrossScriptLoads();
void DeleteAllLoadedScripts();
