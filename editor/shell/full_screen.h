// The window over the whole screen, without the taskbar.
#pragma once

struct HWND__;
struct tagMINMAXINFO;

class FullScreen {
  public:
    FullScreen();
    FullScreen(const FullScreen&) = delete;
    FullScreen& operator=(const FullScreen&) = delete;
    ~FullScreen();

    bool IsOn() const { return on_; }
    void Toggle(HWND__* window, bool hidesMenu);
    void Leave(HWND__* window) {
        if (on_) Toggle(window, false);
    }
    // A window may not grow beyond the screen unless it says so.
    void AllowSize(tagMINMAXINFO* limits) const;

  private:
    struct State;
    State* state_;  // of the window and the desktop before
    bool on_ = false;
};
