// What the engine asks of the editor, which comes later than the engine and may be missing: the
// editor fills the record at its start. Until then each service answers that there is no editor.
#pragma once

struct EditorServices {
    bool (*appendOutput)(const char* text) = [](const char*) { return false; };
};
inline EditorServices editorServices;

// Adds a line to the output pane; false without an editor.
inline bool EditorAppendOutput(const char* text) {
    return editorServices.appendOutput(text);
}
