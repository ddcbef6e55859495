#include "engine/language/loaded_scripts.h"

#include <algorithm>
#include <memory>
#include <new>
#include <utility>

#include "base/paths.h"
#include "base/script_search.h"
#include "base/status.h"
#include "base/streams.h"
#include "base/strings.h"
#include "base/utilities.h"
#include "base/windows_api.h"
#include "engine/language/compiled_script.h"
#include "engine/language/compiler.h"
#include "engine/language/script_settings.h"

namespace {

constexpr uint32_t BufferSize = 5000;

ENamedDoubleListHeader LoadedScriptList;

std::string FindScriptFile(const char* name, const std::vector<std::string>& directories) {
    return FindFileAlongPath(name, directories, scriptSettings.extensions.c_str());
}

std::unique_ptr<InputTextStream> OpenFile(const char* path) {
    auto file = std::make_unique<FileInputTextStream>();
    file->Open(path, BufferSize);
    return file;
}

std::unique_ptr<InputTextStream> OpenText(const char* text) {
    auto stream = std::make_unique<MemBufInputTextStream>();
    stream->Open(text, View(text).size(), BufferSize);
    return stream;
}

// Without those of compiled scripts.
std::vector<std::string> SourceExtensions() {
    std::vector<std::string> extensions = SplitText(scriptSettings.extensions, ",", true);
    std::erase_if(extensions, [](std::string_view extension) {
        return EqualNoCase(extension.substr(extension.starts_with('.')), "dvp");
    });
    return extensions;
}

// Include files lie beside the file that names them, or along the search path. They are sources: a
// compiled script can't be read as a part of another.
class IncludesOnDisk : public IncludeFiles {
  public:
    std::string Find(const std::string& name, const std::string& includingFile) override {
        const std::string directory = GetDirectoryPart(includingFile.c_str());
        const std::vector<std::string> extensions = SourceExtensions();
        if (!directory.empty() && !HasDirectoryPart(name.c_str())) {
            std::string path = FindFileInDirs(name.c_str(), {directory}, extensions);
            if (!path.empty()) return path;
        }
        return FindFileInDirs(name.c_str(), scriptSettings.searchPath, extensions);
    }
    std::unique_ptr<InputTextStream> Open(const std::string& path) override {
        auto file = OpenFile(path.c_str());
        return IsCompiledScript(*file) ? nullptr : std::move(file);
    }
};

int32_t FillScript(ZymScript& script, InputTextStream& stream, ZymErrorHandler& errors,
                   bool debug) {
    stream.SetName(script.Name());
    script.debug = debug;
    if (IsCompiledScript(stream)) {
        script.debug = 0;
        script.fromCompiledFile = 1;
        int32_t status = ReadCompiledScript(script, stream);
        if (status != 0)
            errors.AddError(ErrorKind::Compile, status, "Damaged compiled script", script.Name(), 0,
                            0, ErrorSeverity::Fatal);
        return status;
    }
    stream.BeginScript();
    IncludesOnDisk includes;
    return CompileScriptText(script, stream, errors, includes);
}

void AddToLoadedScripts(ZymScript& script) {
    script.Hold();
    LoadedScriptList.AddHead(&script);
}

// Scripts that call each other go on as they began, and may do so in a loop: then the includes are
// looked at once in a tick of the clock. Whoever begins anew gets what the files say.
bool IsOutdated(ZymScript& script, uint32_t kind, bool debug) {
    if (script.sourceKind != ZymScript::FileSource) return false;
    const bool isCall = kind == ScriptKind::CrossScript;
    if (isCall && script.running) return false;
    if (debug && !script.debug && !script.fromCompiledFile) return true;
    if (script.files.front().HasChanged()) return true;
    const uint64_t now = GetTickCount64();
    if (std::exchange(script.includesSeenAt, now) == now && isCall) return false;
    return std::ranges::any_of(script.files, &ScriptFile::HasChanged);
}

// Null after errors, which are then reported.
ScriptHold LoadAndReport(ScriptHold script, uint32_t kind, bool debug, bool toEditor) {
    ZymErrorHandler errors;
    int32_t status = LoadOrCompileScript(*script, errors, debug);
    ReportCompileWarnings(errors, toEditor);
    if (status != 0) {
        ReportCompileErrors(errors, script->sourceKind == ZymScript::FileSource, toEditor);
        return {};
    }
    script->kind = kind;
    return script;
}

// Finds one without an extension, too, which the search for files passes over.
ZymScript* FindLoadedScriptAlongPath(const char* name) {
    ZymScript* script = FindLoadedScript(name);
    if (script || HasDirectoryPart(name)) return script;
    for (const std::string& directory : scriptSettings.searchPath) {
        std::string path = JoinPath(directory.c_str(), name);
        script = FindLoadedScript(path.c_str());
        if (script && FileExists(path.c_str())) return script;
    }
    return nullptr;
}

}  // namespace

int32_t LoadOrCompileScript(ZymScript& script, ZymErrorHandler& errors, bool debug) try {
    script.errorCode = 0;
    bool isFile = script.sourceKind == ZymScript::FileSource;
    if (isFile) script.files.emplace_front(script.Name());
    auto stream = isFile ? OpenFile(script.Name()) : OpenText(script.text);
    if (!stream->IsOpen()) return script.errorCode = Status::MissingScriptFile;

    int32_t status = FillScript(script, *stream, errors, debug);
    if (errors.count == 0) return status;
    return script.errorCode = errors.lastCode;
} catch (const std::bad_alloc&) {
    return script.errorCode = Status::MemoryFailure;
} catch (const std::exception& problem) {
    errors.AddError(ErrorKind::Compile, Status::InternalError, problem.what(), script.Name(), 0, 0,
                    ErrorSeverity::Fatal);
    return script.errorCode = errors.lastCode;
}

bool IsKyxFile(const char* path) {
    return EqualNoCase(GetFileExtension(path), "ulx");
}

std::string WrapKyxScript(std::string path) {
    ReplaceAllOccurrences(path, "'", "'+Quote+'");
    return "  New KyxVm NewVar(gvKyxVM);  gvRc=gvKyxVM.RunKyxScript{'" + path + "'};  ";
}

ScriptHold FindOrLoadScript(const char* name, uint32_t kind, bool debug, bool toEditor) {
    if (StrEqualNoCase(name, ScriptWindowName)) return FindLoadedScript(name);

    std::string path = FindScriptFile(name, scriptSettings.searchPath);
    if (path.empty()) path = View(name);
    if (ZymScript* loaded = FindLoadedScriptAlongPath(path.c_str())) {
        if (!IsOutdated(*loaded, kind, debug)) return loaded;
        ReleaseLoadedScript(loaded);
    }

    if (IsKyxFile(path.c_str())) {
        // The machine has folders of its own for bare names, but a call must fail without a script.
        const bool mustBeHere = kind == ScriptKind::CrossScript || HasDirectoryPart(path.c_str());
        if (mustBeHere && !FileExists(path.c_str())) return {};
        return LoadScriptFromText(path.c_str(), WrapKyxScript(path).c_str(), kind, true, debug,
                                  toEditor);
    }

    ScriptHold script = LoadAndReport(new ZymScript(path.c_str()), kind, debug, toEditor);
    if (script) AddToLoadedScripts(*script);
    return script;
}

ScriptHold LoadScriptFromText(const char* name, const char* text, uint32_t kind, bool addToList,
                              bool debug, bool toEditor) {
    ScriptHold script = LoadAndReport(new ZymScript(name, text), kind, debug, toEditor);
    if (!script) return {};
    script->text = nullptr;  // the caller's, who may free it now
    if (addToList) AddToLoadedScripts(*script);
    return script;
}

ZymScript* FindLoadedScript(const char* name) {
    for (ZymScript& script : Items<ZymScript>(LoadedScriptList))
        if (script.IsNamed(name)) return &script;
    return nullptr;
}

std::vector<ZymScript*> ListLoadedScripts() {
    std::vector<ZymScript*> scripts;
    for (ZymScript& script : Items<ZymScript>(LoadedScriptList)) scripts.push_back(&script);
    return scripts;
}

void ReleaseLoadedScript(ZymScript* script) {
    if (!script || !LoadedScriptList.Contains(script)) return;
    LoadedScriptList.Remove(script);
    script->LetGo();
}

int32_t DeleteCrossScriptLoads() {
    int32_t deleted = 0;
    for (ZymScript& script : Items<ZymScript>(LoadedScriptList)) {
        if (script.kind != ScriptKind::CrossScript) continue;
        ReleaseLoadedScript(&script);
        ++deleted;
    }
    return deleted;
}

void DeleteAllLoadedScripts() {
    while (EDoubleListObject* script = LoadedScriptList.First()) {
        ReleaseLoadedScript(static_cast<ZymScript*>(script));
    }
}
