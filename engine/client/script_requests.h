// Runs scripts on request, at once, also while another script is running.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/run/parameters.h"
#include "hostkit/records.h"

struct THRSTR;

struct ScriptRequest {
    const char* runName;
    int32_t runMode;
    HostPropValList* callerValues = nullptr;  // become parameters, and get their last values
    bool keepsCalledScripts = false;          // scripts that were loaded for its calls stay loaded
    ParameterSpace parameters;
    bool debug = false;
    bool isKyx = false;  // a text in the second language, even without its mark
};
// 0, -2406 without a usable script, or -2801. What goes wrong in the run is reported there.
int32_t RunScriptFile(const char* path, ScriptRequest request);
int32_t RunScriptMemory(const char* text, ScriptRequest request);

// Every argument that is there becomes a parameter: Arg1, Arg2 ...
ParameterSpace NumberArguments(const std::vector<const char*>& arguments);
void RunScriptTextFromEditor(const char* text, const std::vector<const char*>& arguments,
                             bool isKyx);
void RunScriptFileFromEditor(const char* path, const std::vector<const char*>& arguments,
                             bool debug);

// ---- Compiled files ----

// Of the first language only.
int32_t CompileScriptFile(const char* source, const char* output);
int32_t CompileScriptTextToFile(const char* text, const char* output);
