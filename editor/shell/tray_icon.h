// The window as an icon beside the clock, for those who set "minimize.to.tray".
#pragma once

struct HINSTANCE__;
struct HWND__;

class TrayIcon {
  public:
    // Its window hears WM_APP when something happens to the icon.
    bool Minimise(HWND__* window, HINSTANCE__* resources);
    void Restore(HWND__* window);
    void Remove(HWND__* window);
    bool IsShown() const { return shown_; }

  private:
    bool shown_ = false;
};
