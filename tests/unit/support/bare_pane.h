// An editing pane in a window of its own, and a person who types and clicks there. What the pane
// tells its parent is kept. Tests wait for what they expect, never for a time.
#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "base/windows_api.h"
#include "editor/core/scintilla.h"

// Handles messages until the condition holds; false when it doesn't within seconds.
bool Until(const std::function<bool()>& condition);
// Handles all messages, until the panes have nothing to do any more.
void Settle();

class PaneFrame {
  public:
    PaneFrame();
    ~PaneFrame();
    PaneFrame(const PaneFrame&) = delete;

    HWND AddPane(int left, int id);
    int Count(uint32_t notification) const;
    int CountCommands(int code) const;
    void Forget();

    HWND window;
    std::vector<SCNotification> heard;
    std::vector<int> commands;  // the codes of WM_COMMAND, and WM_CONTEXTMENU
    std::function<void(const SCNotification&)> onNotification;
};

// A pane that is called directly.
class BarePane {
  public:
    explicit BarePane(HWND window);

    intptr_t operator()(uint32_t message, uintptr_t first = 0, intptr_t second = 0) const;
    intptr_t operator()(uint32_t message, uintptr_t first, std::string_view text) const;
    std::string Text() const;
    // Marks in the text: "[" the anchor, "]" the caret, "|" both.
    void SetText(std::string_view marked) const;
    std::string MarkedText() const;

    HWND window;

  private:
    ScintillaDirectFunction function_;
    void* pointer_;
};

void PressKeys(std::initializer_list<int> heldAndLast);
void Type(std::u16string_view text);
void PointAt(HWND window, int x, int y);
void PressButton(DWORD action);  // MOUSEEVENTF_...
void Click(HWND window, int x, int y);
void DoubleClick(HWND window, int x, int y);

// A list or a call tip that is shown; null when none is.
HWND ShownPopup();
