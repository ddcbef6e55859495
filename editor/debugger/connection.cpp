#include "editor/debugger/connection.h"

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
    editorServices.clearOutput = EditorEntryPoints::EditorClearOutput;
    editorServices.appendOutput = EditorEntryPoints::EditorAppendOutput;
    editorServices.newRunControl = [](THRSTR* run) -> std::unique_ptr<DebugRunControl> {
        return std::make_unique<EditorRunControl>(run);
    };
    engineAccess.runText = RunScriptTextFromEditor;
    engineAccess.runFile = RunScriptFileFromEditor;
}
