// The editor without its window: the state that its features share, and what they ask of the
// window.
//
// A feature is a set of functions in a folder of its own that take the editor as their first
// argument. State that others need stands here; state of its own stands in a member of its own,
// whose type the feature's folder defines. `ZarOZWin` (shell/zaroz_win.h) is the editor with its
// window; a test derives a simple one, with or without panes.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "editor/files/file_path.h"
#include "editor/files/open_buffers.h"
#include "editor/lexers/pane_lexer.h"
#include "editor/pane/panes.h"
#include "editor/settings/command_names.h"
#include "editor/settings/editor_options.h"
#include "editor/settings/property_sets.h"
#include "editor/shell/paused_run.h"
#include "editor/tools/command_queue.h"

// Each has a sound of its own, or a flash, in the property that is named here.
enum class Warning {
    FindWrapped,      // "warning.findwrapped"
    NotFound,         // "warning.notfound"
    WrongFile,        // "warning.wrongfile"
    ExecuteOk,        // "warning.executeok"
    ExecuteKo,        // "warning.executeko"
    NoOtherBookmark,  // "warning.nootherbookmark"
};

class ZedOVOved : public PropertySets {
  public:
    using PropertySets::PropertySets;
    virtual ~ZedOVOved() = default;

    // ---- What is open ----
    Panes panes;
    OpenBufferTable buffers;
    FilePath currentPath;  // of the current buffer
    bool readOnly = false;

    // ---- Settings, read for the current file ----
    EditorOptions options;
    std::string language;  // "dvq"; the value of "lexer." for the file
    PaneLexer lexer;
    // The name by which settings with patterns are looked up.
    std::string FileNameForPatterns() const;
    // "calltip.*.ignorecase": of the language, else of all.
    std::string LanguageSetting(std::string_view pattern, std::string_view otherwise = "") const;
    std::string ByFile(std::string_view keyBase) const {
        return EditorProperties.LookupByFileExpanded(keyBase, FileNameForPatterns());
    }

    // ---- What runs ----
    bool running = false;            // a script that Go or Debug started
    bool toolRunning = false;        // a job of the command queue
    PausedRun* pausedRun = nullptr;  // the debug run that waits at a statement
    CommandQueue commands{*this};
    // What stands for "$(1)" to "$(4)" in a command: from a dialog that shows the command, and false
    // when the user cancels it; or as the open dialog has them.
    virtual bool AskForParameters(const std::string& /*command*/) { return true; }
    virtual void StoreParameters() {}

    // ---- What the window does ----
    // A command of the menus, by its number.
    virtual void DispatchMenuCommand(int32_t command) = 0;
    // The text is shown as it is: translate it before (`FormatTranslatedMessage`). Answers IDYES
    // and so on.
    virtual int32_t ShowMessageBox(const std::string& text, uint32_t style) = 0;
    virtual void SignalWarning(Warning warning) = 0;
    virtual void UpdateWindowTitle() = 0;
    virtual void UpdateStatusBar(bool refreshFileData) = 0;
    virtual void UpdateCommandStates() = 0;
    virtual void UpdateClipboardCommandStates() = 0;
    virtual void LayoutMainWindow() = 0;
    virtual void ShowOutputPane() = 0;  // when it is hidden
    virtual void RedrawAll() = 0;

    // ---- Files ----
    // Opens the file, or shows its buffer. The flags stand in files/documents.h.
    virtual bool OpenDocument(const FilePath& path, uint32_t flags = 0) = 0;
    virtual void ApplyAllSettings() = 0;

    // ---- Texts on their way between dialogs, which speak UTF-8, and the document ----
    virtual std::string EncodeDialogText(const std::string& utf8) const { return utf8; }
    virtual std::string DecodeDialogText(const std::string& text) const { return text; }
};
