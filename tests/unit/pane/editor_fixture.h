// The editor on two bare panes, with the settings that it brings along, and a script in the first.
#pragma once

#include <gtest/gtest.h>

#include "editor/core/zed_ovoved.h"
#include "tests/unit/support/bare_pane.h"

class EditorOnPanes : public ZedOVOved {
  public:
    void SignalWarning(Warning warning) override { warnings.push_back(warning); }
    int32_t ShowMessageBox(const std::string& text, uint32_t) override {
        messages.push_back(text);
        return IDOK;
    }
    void ShowFindMessage(const std::string& message, const std::string& text) override {
        messages.push_back(message + "|" + text);
    }
    void ShowFindDialog() override { messages.push_back("find dialog"); }
    std::string ShowInsertAbbreviationDialog() override { return abbreviation; }
    void ApplyAllSettings() override;

    // Empties them.
    std::string TakeMessages();
    int CountWarnings(Warning warning) const;

    std::vector<Warning> warnings;
    std::vector<std::string> messages;
    std::string abbreviation;
};

class PaneTest : public testing::Test {
  protected:
    PaneTest();

    void Set(const char* key, const char* value) { editor.EditorProperties.Define(key, value); }
    // With settings that are kept in `editor.options`.
    void Apply(std::initializer_list<std::pair<const char*, const char*>> settings);
    void HandleNotification(const SCNotification& heard);
    std::vector<int32_t> VisibleLines() const;

    PaneFrame frame;
    BarePane output{frame.AddPane(505, 351)}, pane{frame.AddPane(0, 350)};
    EditorOnPanes editor;
};
