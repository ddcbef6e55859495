#include "editor/debugger/connection.h"

#include "base/guarded.h"
#include "editor/debugger/run_control.h"
#include "editor/shell/engine_access.h"
#include "editor/shell/entry_points.h"
#include "engine/client/script_requests.h"
#include "engine/services/editor_services.h"

void ConnectEditor() {
    editorServices.startup = [](HINSTANCE__* resources, int32_t majorVersion, int32_t minorVersion,
                                const char* engineDirectory, const char* userDataDirectory) {
        EditorEntryPoints::EditorStartup(resources, majorVersion, minorVersion, engineDirectory,
                                         userDataDirectory);
    };
    editorServices.shutdown = EditorEntryPoints::EditorShutdown;
    editorServices.show = EditorEntryPoints::EditorShow;
    // Reports come here in the midst of a script, which must not end with them.
    editorServices.clearOutput = [] {
        return Guarded(false, EditorEntryPoints::EditorClearOutput);
    };
    editorServices.appendOutput = [](const char* text) {
        return Guarded(false, [=] { return EditorEntryPoints::EditorAppendOutput(text); });
    };
    editorServices.newRunControl = [](THRSTR* run) -> std::unique_ptr<DebugRunControl> {
        return std::make_unique<EditorRunControl>(run);
    };
    engineAccess.runText = RunScriptTextFromEditor;
    engineAccess.runFile = RunScriptFileFromEditor;
}
