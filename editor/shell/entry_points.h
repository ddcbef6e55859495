// The editor as the engine and the debugger know it: one for the whole process, made when it is
// first shown. All of these belong to the thread of the user interface. The engine reaches them
// through engine/services/editor_services.h.
#pragma once

#include <cstdint>
#include <memory>

class PausedRun;
class ZarOZWin;
struct HINSTANCE__;
struct HWND__;
struct tagMSG;

namespace EditorEntryPoints {

// The library of resources, and where the product and the user's own files are.
int32_t EditorStartup(HINSTANCE__* resources, int32_t majorVersion, int32_t minorVersion,
                      const char* homeDirectory, const char* userDirectory);
// False when the user cancelled a question.
bool EditorShutdown();
void EditorShow();
HWND__* EditorWindowHandle();
// A queued message: true when the editor took it.
bool EditorPreTranslateMessage(tagMSG* message);
// Marks the line where a run is paused, or takes the mark away. Lines count from 0, columns from 1.
void EditorShowExecutionPoint(PausedRun* run, const char* path, int32_t line, int32_t column,
                              bool on);
bool EditorHasBreakpoint(const char* path, int32_t line);
// False without a window.
bool EditorClearOutput();
bool EditorAppendOutput(const char* text);

// Null before it is shown, and after it was closed.
std::shared_ptr<ZarOZWin> CurrentEditor();
struct EditorVersion {
    int32_t major, minor;
};
EditorVersion GetEditorVersion();

}  // namespace EditorEntryPoints
