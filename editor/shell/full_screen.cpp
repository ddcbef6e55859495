/*
 * Covers the screen by making the window so large that its frame and caption lie outside the
 * edges, with the taskbar hidden and the work area widened. Toggle saves the desktop and the
 * window's placement on the way in and puts them back on the way out. While it is on, AllowSize
 * must answer the window's question about its size limits.
 */
#include "editor/shell/full_screen.h"

#include "base/windows_api.h"

struct FullScreen::State {
    RECT workArea;
    WINDOWPLACEMENT placement;
};

namespace {

// Affects the whole desktop: other windows are notified, but the user's profile isn't written.
void SetWorkArea(RECT area) {
    SystemParametersInfoW(SPI_SETWORKAREA, 0, &area, SPIF_SENDCHANGE);
}
void ShowTaskbar(bool visible) {
    if (HWND taskbar = FindWindowW(L"Shell_TrayWnd", nullptr))
        ShowWindow(taskbar, visible ? SW_SHOW : SW_HIDE);
}

}  // namespace

FullScreen::FullScreen() : state_(new State{}) {}

// The taskbar must not stay away when the library goes.
FullScreen::~FullScreen() {
    if (on_) {
        ShowTaskbar(true);
        SetWorkArea(state_->workArea);
    }
    delete state_;
}

void FullScreen::Toggle(HWND window, bool hidesMenu) {
    // Switched before the window is resized, since AllowSize may be asked during that and lifts
    // the limit only when this is set.
    on_ = !on_;
    if (on_) {
        SystemParametersInfoW(SPI_GETWORKAREA, 0, &state_->workArea, 0);
        const int width = GetSystemMetrics(SM_CXSCREEN), height = GetSystemMetrics(SM_CYSCREEN);
        SetWorkArea({0, 0, width, height});
        ShowTaskbar(false);
        // GetWindowPlacement fails unless the length is filled in.
        state_->placement = {.length = sizeof(WINDOWPLACEMENT)};
        GetWindowPlacement(window, &state_->placement);
        const int frameWidth = GetSystemMetrics(SM_CXSIZEFRAME);
        const int frameHeight = GetSystemMetrics(SM_CYSIZEFRAME);
        const int above = GetSystemMetrics(SM_CYEDGE) + GetSystemMetrics(SM_CYCAPTION) +
                          (hidesMenu ? GetSystemMetrics(SM_CYMENU) : 0);
        // With a frame of 4 and a screen 1920 wide, the window starts at -5 and is 1930 wide, so
        // it ends at 1925, beyond both edges.
        SetWindowPos(window, HWND_TOP, -frameWidth - 1, -2 - above, 2 * frameWidth + width + 2,
                     above + frameHeight + height + 3, 0);
    } else {
        ShowTaskbar(true);
        SetWorkArea(state_->workArea);
        const bool wasMaximised = state_->placement.showCmd == SW_SHOWMAXIMIZED;
        // The window still counts as maximised, so it is restored first for the saved placement to
        // take effect anew.
        if (wasMaximised) ShowWindow(window, SW_RESTORE);
        SetWindowPlacement(window, &state_->placement);
    }
    SetForegroundWindow(window);
}

void FullScreen::AllowSize(MINMAXINFO* limits) const {
    if (!on_) return;
    limits->ptMaxTrackSize.x =
        2 * GetSystemMetrics(SM_CXSIZEFRAME) + 2 + GetSystemMetrics(SM_CXSCREEN);
    limits->ptMaxTrackSize.y = 2 * GetSystemMetrics(SM_CYSIZEFRAME) + GetSystemMetrics(SM_CYMENU) +
                               GetSystemMetrics(SM_CYCAPTION) + GetSystemMetrics(SM_CYSCREEN) + 3;
}
