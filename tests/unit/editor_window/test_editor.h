// The real editor with its window, in a folder of its own. Questions get the answers that a test
// has prepared, and are kept.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/text_settings.h"
#include "base/windows_api.h"
#include "editor/shell/zaroz_win.h"
#include "tests/unit/support/test_folder.h"

class TestEditor : public ZarOZWin {
  public:
    using ZarOZWin::ZarOZWin;

    int32_t ShowMessageBox(const std::string& text, uint32_t style) override;
    bool ShowSaveAsDialog() override;
    void ShowFindMessage(const std::string& message, const std::string&) override {
        questions.push_back(message);
        if (whileTold) whileTold();
    }

    std::string Text() const;
    void SetText(std::string_view text);  // as the user does
    std::string Title() const;
    std::vector<std::string> OpenNames() const;

    std::vector<std::string> questions;
    std::function<void()> whileTold;
    std::function<void()> whileAsked;  // once
    std::deque<int32_t> answers;       // without one: Cancel, or No where there is none
    FilePath savesAs;                  // what the user chooses there; none: cancelled
};

// The folder is the user's and the product's.
class EditorTest : public TestFolder {
  protected:
    // The settings are lines of the user's property file.
    std::shared_ptr<TestEditor> Start(const std::string& settings = "",
                                      const std::string& commandLine = "",
                                      TextSettings encoding = {EncodingModes::Utf8, 5}) const;
    FilePath File(const std::string& name) const;
    void Write(const FilePath& path, std::string_view text) const;
    std::string Read(const FilePath& path) const;
};
