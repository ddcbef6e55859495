// The editor without its window: the state that its features share, and what they ask of the
// window.
//
// A feature is a set of functions that take the editor as their first argument. What several share
// stands here. What one keeps for itself has a member here, too, but only its own header says what
// that is, so that it can change without the others. `ZarOZWin` (shell/zaroz_win.h) is the editor
// with its window; a test derives a simple one, with or without panes.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/file_path.h"
#include "editor/core/open_buffers.h"
#include "editor/core/panes.h"
#include "editor/extensions/extension_api.h"
#include "editor/settings/editor_options.h"
#include "editor/settings/property_sets.h"

class ApiWordList;
class CommandQueue;
class Extension;
class PaneLexer;
class PausedRun;
class RecentFiles;
struct FindState;
struct MacroState;
struct TypingState;

// Each has a sound of its own, or a flash, in the property that is named here.
enum class Warning {
    FindWrapped,      // "warning.findwrapped"
    NotFound,         // "warning.notfound"
    WrongFile,        // "warning.wrongfile"
    ExecuteOk,        // "warning.executeok"
    ExecuteKo,        // "warning.executeko"
    NoOtherBookmark,  // "warning.nootherbookmark"
};

class ZedOVOved : public ExtensionAPI, public PropertySets {
  public:
    explicit ZedOVOved(FilePath home = {}, FilePath user = {});
    ~ZedOVOved() override;

    // ---- What is open ----
    Panes panes;
    OpenBufferTable buffers;
    FilePath currentPath;  // of the current buffer
    bool readOnly = false;
    // The keys go to the editor pane again.
    void LeaveOutputPane() const;

    // ---- Settings, read for the current file ----
    EditorOptions options;
    std::string language;  // "dvq"; the value of "lexer." for the file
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
    // What stands for "$(1)" to "$(4)" in a command: from a dialog that shows the command, and
    // false when the user cancels it; or as the open dialog has them.
    virtual bool AskForParameters(const std::string& /*command*/) { return true; }
    virtual void StoreParameters() {}

    // ---- What single features keep (made in shell/feature_state.cpp) ----
    const std::unique_ptr<RecentFiles> recentFiles;  // files/recent_files.h
    const std::unique_ptr<PaneLexer> lexer;          // pane/pane_lexer.h
    const std::unique_ptr<ApiWordList> api;          // pane/api_word_list.h
    std::string apiFiles;                            // "api.": what `api` was read from
    const std::unique_ptr<FindState> find;           // pane/find_state.h
    const std::unique_ptr<TypingState> typing;       // pane/typing_state.h
    const std::unique_ptr<MacroState> macros;        // pane/macros.h
    const std::unique_ptr<CommandQueue> commands;    // tools/command_queue.h

    // ---- Who follows and steers the editor from outside ----
    std::shared_ptr<Extension> extension;   // mostly none
    bool extensionChangedSettings = false;  // they are applied when a tool has run
    // Keeps the editor, which a command from outside may delete, until that has returned.
    virtual std::shared_ptr<void> Hold() { return nullptr; }
    // Makes one when the properties ask for it.
    virtual void StartExtensions() {}
    // True when it has handled the event.
    template <class... Parameters>
    bool Tell(bool (Extension::*event)(Parameters...),
              const std::type_identity_t<Parameters>&... arguments) {
        const std::shared_ptr<Extension> heard = extension;  // the editor may close meanwhile
        return heard && (heard.get()->*event)(arguments...);
    }
    // What it can ask in turn (extensions/extension_api.h).
    intptr_t PaneSend(int32_t pane, uint32_t message, uintptr_t first, intptr_t second) override;
    std::string PaneRange(int32_t pane, int32_t start, int32_t end) override;
    void PaneRemove(int32_t pane, int32_t start, int32_t end) override;
    void PaneInsert(int32_t pane, int32_t position, const std::string& text) override;
    void AppendTrace(const std::string& text) override;
    std::string ReadProperty(const std::string& key) override;
    void ChangeProperty(const std::string& key, const std::string& value) override;
    void RemoveProperty(const std::string& key) override;
    HINSTANCE__* GetInstanceHandle() override { return nullptr; }
    void QuitEditor() override;
    void PerformActions(const std::string& text) override;
    void RunMenuCommand(int32_t command) override { DispatchMenuCommand(command); }

    // ---- What the window does ----
    // Without a window nothing happens, and questions are cancelled.

    // A command of the menus, by its number.
    virtual void DispatchMenuCommand(int32_t /*command*/) {}
    // The text is shown as it is: translate it before (`FormatTranslatedMessage`). Answers IDYES
    // and so on.
    virtual int32_t ShowMessageBox(const std::string& /*text*/, uint32_t /*style*/) { return 2; }
    virtual void SignalWarning(Warning /*warning*/) {}
    virtual bool CloseEditorWindow() { return false; }
    virtual void UpdateWindowTitle() {}
    virtual void UpdateStatusBar(bool /*refreshFileData*/) {}
    virtual void UpdateCommandStates() {}
    virtual void UpdateClipboardCommandStates() {}
    virtual void LayoutMainWindow() {}
    virtual void ShowOutputPane() {}  // when it is hidden
    virtual void RedrawAll() {}
    // Is a message box or another dialog of the editor waiting for an answer?
    virtual bool IsDialogOpen() const { return false; }

    // ---- Menus and tabs ----
    // A submenu is named by its position in the bar. The text may be that of an item that is there
    // already, which is changed then; without a text it is a separator. A shortcut works as it is
    // written: "Ctrl+1".
    virtual void SetMenuEntry(int32_t /*submenu*/, int32_t /*position*/, int32_t /*command*/,
                              const std::string& /*text*/, const std::string& /*shortcut*/ = "") {}
    // Command 0: the whole submenu.
    virtual void DeleteMenuEntry(int32_t /*submenu*/, int32_t /*command*/) {}
    virtual void CheckMenuEntry(int32_t /*command*/, bool /*on*/) {}
    virtual void EnableMenuEntry(int32_t /*command*/, bool /*enabled*/) {}  // and its button
    virtual void ShowTabs(const std::vector<std::string>& /*labels*/) {}
    virtual void SelectTab(int32_t /*index*/) {}

    // ---- Files ----
    // Opens the file, or shows its buffer. The flags stand in files/documents.h.
    virtual bool OpenDocument(const FilePath& path, uint32_t flags = 0);
    virtual bool ShowOpenDialog(const FilePath& /*directory*/) { return false; }
    virtual bool ShowSaveAsDialog() { return false; }  // true when it was saved
    virtual void ApplyAllSettings() {}

    // ---- Searches and abbreviations ----
    virtual void ShowFindDialog() {}
    virtual void CloseFindReplace() {}  // whichever is open
    virtual void ShowIncrementalSearch() {}
    // A warning over the open dialog, if there is one. The text may stand in the message: "^0".
    virtual void ShowFindMessage(const std::string& /*message*/, const std::string& /*text*/ = "") {
    }
    // The abbreviation that the user chose, in UTF-8; empty when there is none.
    virtual std::string ShowInsertAbbreviationDialog() { return ""; }

    // ---- Texts on their way between dialogs, which speak UTF-8, and the document ----
    // Of texts that aren't in Unicode: that of the character set they are shown in, if the system
    // knows it, else "code.page".
    virtual uint32_t DefaultCodePage() const { return 0; }
    virtual std::string EncodeDialogText(const std::string& utf8) const { return utf8; }
    virtual std::string DecodeDialogText(const std::string& text) const { return text; }
};
