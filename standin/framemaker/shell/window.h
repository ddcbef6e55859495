// The main window. Clients know it by its title and by its having a child window. Where FrameMaker
// shows documents this one shows its console.
#pragma once

#include <cstdint>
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
    // Soon: drawing each line of a script's output would take longer than the script.
    void ShowOnConsole(const std::string& text);
    void ShowPending();

  private:
    HWND__* window_;
    HWND__* console_;
    std::string pending_;
    uint64_t shownAt_ = 0;  // in milliseconds
};

// Serves windows, timers and DDE until the session is over.
void RunMessageLoop();

}  // namespace framemaker
