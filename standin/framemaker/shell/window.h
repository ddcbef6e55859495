// The main window. Clients know it by its title and by its having a child window. Where FrameMaker
// shows documents this one shows its console.
#pragma once

#include <string>

struct HWND__;

namespace framemaker {

class MainWindow {
  public:
    explicit MainWindow(bool visible);
    MainWindow(const MainWindow&) = delete;
    MainWindow& operator=(const MainWindow&) = delete;
    ~MainWindow();

    HWND__* Handle() const { return window_; }
    void ShowOnConsole(const std::string& text);

  private:
    HWND__* window_;
    HWND__* console_;
};

// Serves windows, timers and DDE until the session is over.
void RunMessageLoop();

}  // namespace framemaker
