// The editor with its window: a menu bar, a toolbar, tabs, the two panes and a status bar.
//
// It has no message loop of its own. FrameMaker's loop delivers its messages, and while a debug run
// is paused the debugger's does; a hook on the thread gives the editor's keys their meaning in
// both.
//
// Any command can run a script, and a script can close the editor. So whoever handles a message
// holds the object until it has returned; the window may be gone by then.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "editor/catalogue/caret_command_window.h"
#include "editor/catalogue/catalogue_window.h"
#include "editor/dialogs/dialog_owner.h"
#include "editor/settings/command_names.h"
#include "editor/shell/full_screen.h"
#include "editor/shell/menu_bar.h"
#include "editor/shell/paused_run.h"
#include "editor/shell/single_instance.h"
#include "editor/shell/toolbar.h"
#include "editor/shell/tray_icon.h"
#include "editor/shell/window_layout.h"

class DirectorExtension;
struct HFONT__;
struct HINSTANCE__;
struct HWND__;
struct tagMSG;

class ZarOZWin : public DialogOwner, public std::enable_shared_from_this<ZarOZWin> {
  public:
    static bool RegisterWindowClasses(HINSTANCE__* resources);
    static void UnregisterWindowClasses(HINSTANCE__* resources);

    ZarOZWin(HINSTANCE__* resources, FilePath home, FilePath user);
    ~ZarOZWin() override;

    // Makes the window and shows it. False when another editor took the command line over.
    bool Start(const std::string& commandLine);
    bool WindowExists() const { return window; }
    void Show();
    // Asks to save what was changed; false when the user cancels.
    bool CloseEditorWindow() override;
    // A queued message: true when a dialog or a shortcut took it.
    bool RouteModelessMessage(tagMSG* message);

    // ---- The window and its parts ----
    HWND__* content = nullptr;
    HWND__* tabBar = nullptr;
    HWND__* focusedPane = nullptr;  // the one that had the focus last
    Toolbar toolbar;
    MenuBar menuBar;
    WindowLayout layout;
    FullScreen fullScreen;
    TrayIcon trayIcon;
    UniqueInstance uniqueInstance;
    CatalogWindow catalogue{*this};
    CaretCommandWindow caretCommand{*this};
    bool alwaysOnTop = false;
    // The pane for which a context menu was opened: IDM_SRCWIN, IDM_RUNWIN or 0.
    int32_t commandSource = 0;
    int32_t statusTextNumber = 1;
    std::vector<UserShortcut> userShortcuts;
    std::vector<ExecutionPoint> pausedRuns;  // the latest last; `pausedRun` is that one

    // ---- What the features ask of the window ----
    void DispatchMenuCommand(int32_t command) override;
    void UpdateWindowTitle() override;
    void UpdateStatusBar(bool refreshFileData) override;
    void UpdateCommandStates() override;
    void UpdateClipboardCommandStates() override;
    void LayoutMainWindow() override;
    void LayoutPanes();
    void ShowOutputPane() override;
    void ToggleOutputPane();
    void RedrawAll() override;

    void SetMenuEntry(int32_t submenu, int32_t position, int32_t command, const std::string& text,
                      const std::string& shortcut) override;
    void DeleteMenuEntry(int32_t submenu, int32_t command) override;
    void CheckMenuEntry(int32_t command, bool on) override;
    void EnableMenuEntry(int32_t command, bool enabled) override;
    void ShowTabs(const std::vector<std::string>& labels) override;
    void SelectTab(int32_t index) override;

    void ApplyAllSettings() override;
    void SaveWindowSettings();

    void StartExtensions() override;
    HINSTANCE__* GetInstanceHandle() override { return resources; }
    std::shared_ptr<void> Hold() override { return shared_from_this(); }

    uint32_t DefaultCodePage() const override;
    std::string EncodeDialogText(const std::string& utf8) const override;
    std::string DecodeDialogText(const std::string& text) const override;

    // ---- Messages (main_window.cpp) ----
    intptr_t HandleMessage(uint32_t message, uintptr_t first, intptr_t second);
    intptr_t HandleContentMessage(uint32_t message, uintptr_t first, intptr_t second);
    bool HandleKey(uint32_t virtualKey);
    void HandleNotification(intptr_t notification);
    void HandlePaneNotification(const SCNotification& notification);
    void HandleCommand(uintptr_t first, intptr_t second);
    void HandlePaneFocus(int32_t pane, int32_t notification);
    // -1 and -1: at the caret. False when neither pane is there.
    bool ShowContextMenu(int32_t x, int32_t y);
    const Pane& SourcePane() { return panes.ById(commandSource); }

  private:
    void CreateChildWindows();
    HWND__* CreatePane(const wchar_t* name, int32_t id);
    void CreateMainWindow();
    void DestroyMainWindow();
    int32_t TabRows() const;
    void ShowStatusText();

    std::shared_ptr<DirectorExtension> director_;
    HFONT__* tabFont_ = nullptr;
    bool firstPass_ = true;
    WindowLayout::Bars bars_;
    std::string statusText_;
};
