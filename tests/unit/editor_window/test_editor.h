// The real editor with its window, in a folder of its own. Questions get the answers that a test
// has prepared, and are kept.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/windows_api.h"
#include "editor/shell/zaroz_win.h"

class TestEditor : public ZarOZWin {
  public:
    // The command line comes from a user's own editor; settings are lines of a property file.
    static std::shared_ptr<TestEditor> Start(const std::string& settings = "",
                                             const std::string& commandLine = "");
    using ZarOZWin::ZarOZWin;

    int32_t ShowMessageBox(const std::string& text, uint32_t style) override;
    bool ShowSaveAsDialog() override;

    std::string Text() const;
    void SetText(std::string_view text);  // as the user does
    std::string Title() const;
    std::vector<std::string> OpenNames() const;

    std::vector<std::string> questions;
    std::deque<int32_t> answers;  // without one: Cancel, or No where there is none
    FilePath savesAs;             // what the user chooses there; none: cancelled
};

FilePath TestFile(const std::string& name);  // in the folder of the test
void WriteTestFile(const FilePath& path, std::string_view text);
std::string ReadTestFile(const FilePath& path);
void EmptyTestFolder();
void HandleMessages();
