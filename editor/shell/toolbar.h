// The buttons below the menu bar. They are the commands of some menu items, and follow their state.
#pragma once

#include <cstdint>

struct HINSTANCE__;
struct HWND__;

class Toolbar {
  public:
    // Large images are for screens of high resolution.
    void Create(HWND__* parent, HINSTANCE__* resources, bool isLarge);
    void Forget() { window_ = nullptr; }
    HWND__* Window() const { return window_; }
    void Enable(int32_t command, bool enabled);

  private:
    HWND__* window_ = nullptr;
};

// In English; null for commands without a button.
const char* ToolTipOf(int32_t command);
