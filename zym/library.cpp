// Puts the parts of the system together: what each folder offers to the engine is handed in here,
// before the host calls for the first time.
#include "core/windows_api.h"
#include "editor/shell/engine_access.h"
#include "editor/shell/entry_points.h"
#include "engine/client/script_manager.h"
#include "engine/editor_services.h"
#include "host/statements/statements.h"

namespace {

void ConnectEditor() {
    editorServices.startup = [](HINSTANCE resources, int32_t majorVersion, int32_t minorVersion,
                                const char* engineDirectory, const char* userDataDirectory) {
        EditorEntryPoints::EditorStartup(resources, majorVersion, minorVersion, engineDirectory,
                                         userDataDirectory);
    };
    editorServices.shutdown = EditorEntryPoints::EditorShutdown;
    editorServices.show = EditorEntryPoints::EditorShow;
    editorServices.clearOutput = EditorEntryPoints::EditorClearOutput;
    editorServices.appendOutput = EditorEntryPoints::EditorAppendOutput;
    engineAccess.runText = RunScriptTextFromEditor;
    engineAccess.runFile = RunScriptFileFromEditor;
}

}  // namespace

BOOL WINAPI DllMain(HINSTANCE, DWORD reason, void*) {
    if (reason == DLL_PROCESS_ATTACH) {
        RegisterHostStatements();
        ConnectEditor();
    }
    return TRUE;
}
