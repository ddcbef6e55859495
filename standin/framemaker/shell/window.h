// The main window. Clients know it by its title and by the child window that documents would stand
// in.
#pragma once

struct HWND__;

namespace framemaker {

class MainWindow {
  public:
    explicit MainWindow(bool visible);
    MainWindow(const MainWindow&) = delete;
    MainWindow& operator=(const MainWindow&) = delete;
    ~MainWindow();

    HWND__* Handle() const { return window_; }

  private:
    HWND__* window_;
};

// Serves windows, timers and DDE until the session is over.
void RunMessageLoop();

}  // namespace framemaker
