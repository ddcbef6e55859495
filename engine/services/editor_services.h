// What the engine asks of the editor and its debugger, which come later than the engine and may be
// missing: the editor fills the record at its start. Until then each service answers that there is
// no editor.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/services/debugger.h"

struct HINSTANCE__;
struct THRSTR;

struct EditorServices {
    void (*startup)(HINSTANCE__* dialogLibrary, int32_t majorVersion, int32_t minorVersion,
                    const char* engineDirectory, const char* userDataDirectory) =
        [](HINSTANCE__*, int32_t, int32_t, const char*, const char*) {};
    bool (*shutdown)() = [] { return true; };
    void (*show)() = [] {};
    bool (*clearOutput)() = [] { return false; };
    bool (*appendOutput)(const char* text) = [](const char*) { return false; };
    std::unique_ptr<DebugRunControl> (*newRunControl)(THRSTR* run) = [](THRSTR*) {
        return std::unique_ptr<DebugRunControl>();
    };
};
inline EditorServices editorServices;

inline void EditorStartup(HINSTANCE__* dialogLibrary, int32_t majorVersion, int32_t minorVersion,
                          const char* engineDirectory, const char* userDataDirectory) {
    editorServices.startup(dialogLibrary, majorVersion, minorVersion, engineDirectory,
                           userDataDirectory);
}
// Asks the user to save; false when the user would rather go on.
inline bool EditorShutdown() {
    return editorServices.shutdown();
}
inline void EditorShow() {
    editorServices.show();
}
// False without an editor.
inline bool EditorClearOutput() {
    return editorServices.clearOutput();
}
// Adds a line to the output pane; false without an editor.
inline bool EditorAppendOutput(const char* text) {
    return editorServices.appendOutput(text);
}
