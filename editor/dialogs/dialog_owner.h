// The editor as its dialogs know it: the window that they stand over, where their templates are,
// and what they keep between two times. `ZarOZWin` (shell/zaroz_win.h) adds the window itself.
#pragma once

#include <cstdint>
#include <string>

#include "editor/core/zed_ovoved.h"
#include "editor/dialogs/dialog_windows.h"
#include "editor/dialogs/page_setup.h"

struct HINSTANCE__;
struct HWND__;

class DialogOwner : public ZedOVOved {
  public:
    DialogOwner(HINSTANCE__* resources, FilePath home, FilePath user)
        : ZedOVOved(std::move(home), std::move(user)), resources(resources) {}

    HINSTANCE__* const resources;
    HWND__* window = nullptr;
    HWND__* statusBar = nullptr;  // the incremental search covers it
    DialogWindows dialogs;
    PageSetup pageSetup;

    int32_t ShowMessageBox(const std::string& text, uint32_t style) override;
    int32_t ShowMessageOver(HWND__* owner, const std::wstring& text, uint32_t style);
    void SignalWarning(Warning warning) override;
    bool IsDialogOpen() const override { return dialogs.onScreen > 0; }

    bool AskForParameters(const std::string& command) override;
    void StoreParameters() override;
    bool ShowOpenDialog(const FilePath& directory) override;
    bool ShowSaveAsDialog() override;
    void ShowFindDialog() override;
    void CloseFindReplace() override;
    void ShowIncrementalSearch() override;
    void ShowFindMessage(const std::string& message, const std::string& text) override;
    std::string ShowInsertAbbreviationDialog() override;
};
