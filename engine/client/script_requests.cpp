/*
 * Runs scripts from files or texts and writes compiled ones. Both ways of running get a hold on a
 * script and give it to `RunAndRelease`, which runs it under a guard, unloads it unless it is
 * installed, and lets the engine end if it may. A text in the second language takes a detour: it
 * goes into a temporary file, and a wrapper script in the first language is run in its place. The
 * editor's functions clear the output and number the arguments before they take the same path.
 */
#include "engine/client/script_requests.h"

#include <memory>
#include <utility>

#include "base/encodings.h"
#include "base/format.h"
#include "base/guarded.h"
#include "base/paths.h"
#include "base/status.h"
#include "base/streams.h"
#include "base/strings.h"
#include "base/windows_api.h"
#include "engine/client/installed_scripts.h"
#include "engine/client/startup.h"
#include "engine/language/compiled_script.h"
#include "engine/language/loaded_scripts.h"
#include "engine/language/report_output.h"
#include "engine/services/editor_services.h"
#include "engine/state/engine_state.h"
#include "engine/state/run_state.h"

namespace {

// ---- Scripts of the second language ----

// A file that goes with its owner.
class TemporaryFile {
  public:
    // Once there is a name the destructor runs, whatever fails then.
    explicit TemporaryFile(std::string_view text) : TemporaryFile() {
        path_ = WideToText(file_);
        FileOutputTextStream file;
        // The file is there already, as `GetTempFileNameW` creates it when its number is 0; this
        // opens it to be filled. On failure the constructor just returns, and the destructor still
        // deletes the file.
        if (path_.empty() || file.Open(path_.c_str(), 1000, false) != 0) return;
        file.WriteString(text);
        file.Close();
    }
    TemporaryFile(const TemporaryFile&) = delete;
    TemporaryFile& operator=(const TemporaryFile&) = delete;
    ~TemporaryFile() {
        if (*file_) DeleteFileW(file_);
    }
    const char* Path() const { return path_.c_str(); }

  private:
    TemporaryFile() {
        wchar_t folder[MAX_PATH + 1];
        // An empty name tells the destructor that there is nothing to delete.
        if (!GetTempPathW(MAX_PATH, folder) || !GetTempFileNameW(folder, L"Ulx", 0, file_))
            *file_ = 0;
    }

    wchar_t file_[MAX_PATH + 1];
    std::string path_;
};

// The mark counts only at the very start; a blank or an empty line before it makes this false.
bool IsKyxText(const char* text) {
    return View(text).starts_with("//ULX");
}

// ---- Runs ----

int32_t GetEffectiveMode(int32_t mode) {
    // The initial script keeps its mode when there is no engine state or when the setting asks for
    // global data. Otherwise it runs as an ordinary one; other modes pass unchanged.
    const bool makesGlobals = !engineState || engineState->globalDataSpaceForInitialScript;
    return mode == RunMode::InitialScript && !makesGlobals ? RunMode::Ordinary : mode;
}

int32_t RunScript(const ScriptHold& script, ScriptRequest& request) {
    // Declared before the run, so it is destroyed after it, and `end` can still be set from the
    // run below.
    SetOffByStatement begun;
    THRSTR run(request.runName, script.Get(),
               {.mode = GetEffectiveMode(request.runMode),
                .debug = request.debug,
                .callerValues = request.callerValues,
                .parameters = std::move(request.parameters)});
    // The second name is tried only when the script has no main procedure, not when that one
    // fails. Neither result is returned: the status is 0 once the run has taken place.
    if (run.RunProcByName(MainProcName, false) == NoSuchProcedure)
        run.RunProcByName("RunCommandExec", false);
    // Must come while the run still lives, as the values are read from its own parameters.
    StoreVarsToPropVals(*run.dataSpace.own.parms, &run, request.callerValues);
    begun.end = run.cancelled;
    return 0;
}

// Runs a script that was just found or loaded, and lets it go.
int32_t RunAndRelease(ScriptHold script, ScriptRequest& request) {
    // A missing script gives a status too and doesn't return early, so the engine's end below is
    // reached either way.
    const int32_t status = script ? GuardedStatus([&] { return RunScript(script, request); })
                                  : Status::MissingCalledScript;
    // The run may have installed the script, or it was installed before; then it has to stay
    // loaded, so this is asked after the run.
    if (script && !IsInstalled(script.Get())) {
        ReleaseLoadedScript(script.Get());
        if (!request.keepsCalledScripts) DeleteCrossScriptLoads();
    }
    // The hold is given up first, so that it doesn't keep the script while the engine ends.
    script = {};
    EndEngineAfterRun();
    return status;
}

// ---- Compiled files ----

int32_t WriteCompiledFile(const ScriptHold& script, const char* output) {
    if (!script) return Status::MissingCalledScript;
    // A source would be gone.
    for (const ScriptFile& file : script->files)
        if (file.path.SamePathAs(output)) return Status::InvalidParameter;
    FileOutputTextStream file;
    if (const int32_t status = file.Open(output, 5000, false)) return status;
    const int32_t status = WriteCompiledScript(*script, file);
    // Closed even when writing failed. The first error wins: a failed close is reported only if
    // the writing returned 0.
    const int32_t closed = file.Close();
    return status ? status : closed;
}

}  // namespace

int32_t RunScriptFile(const char* path, ScriptRequest request) {
    if (IsKyxFile(path)) request.debug = false;  // it would stop in the line that hands it over
    return RunAndRelease(
        FindOrLoadScript(path, ScriptKind::Run, request.debug, request.runMode == RunMode::Editor),
        request);
}

int32_t RunScriptMemory(const char* text, ScriptRequest request) {
    // The flag is cleared as it is read. The call below passes the same request on with the
    // wrapper's text, which would otherwise be wrapped again without end.
    if (std::exchange(request.isKyx, false) || IsKyxText(text)) {
        // Has to outlive the nested call, since the wrapper knows the script only by this path.
        const TemporaryFile script(text);
        return RunScriptMemory(WrapKyxScript(script.Path()).c_str(), std::move(request));
    }
    return RunAndRelease(LoadScriptFromText(request.runName, text, ScriptKind::Run, true,
                                            request.debug, request.runMode == RunMode::Editor),
                         request);
}

ParameterSpace NumberArguments(const std::vector<const char*>& arguments) {
    auto parameters = std::make_unique<ZymParmDataSpace>();
    int32_t number = 0;
    for (const char* argument : arguments) {
        // Null arguments leave no gap in the numbers: "a", null, "b" become Arg1 = "a" and Arg2 =
        // "b". An empty string is an argument like others and takes a number.
        if (!argument) continue;
        SetOrCreateVar(*parameters, nullptr, FormatText("Arg%d", ++number), Value(argument));
    }
    return parameters;
}

void RunScriptTextFromEditor(const char* text, const std::vector<const char*>& arguments,
                             bool isKyx) {
    EditorClearOutput();
    RunScriptMemory(text, {.runName = "ScriptEditor",
                           .runMode = RunMode::Editor,
                           .parameters = NumberArguments(arguments),
                           .isKyx = isKyx});
}

void RunScriptFileFromEditor(const char* path, const std::vector<const char*>& arguments,
                             bool debug) {
    EditorClearOutput();
    RunScriptFile(path, {.runName = "StandardScript",
                         .runMode = RunMode::Editor,
                         .parameters = NumberArguments(arguments),
                         .debug = debug});
}

int32_t CompileScriptFile(const char* source, const char* output) {
    if (IsKyxFile(source)) return Status::InvalidParameter;
    // This may find a script that is already loaded, even an installed one, hence the release
    // below that spares those.
    const ScriptHold script = FindOrLoadScript(source, ScriptKind::Run, false, false);
    const int32_t status = WriteCompiledFile(script, output);
    ReleaseUnlessInstalled(script.Get());
    return status;
}

int32_t CompileScriptTextToFile(const char* text, const char* output) {
    // Only the mark can tell here, as there is no flag for the language as in a request.
    if (IsKyxText(text)) return Status::InvalidParameter;
    return WriteCompiledFile(
        LoadScriptFromText("CompileScript", text, ScriptKind::Run, false, false, false), output);
}
