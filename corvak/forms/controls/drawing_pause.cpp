#include "corvak/forms/controls/drawing_pause.h"

#include <algorithm>
#include <vector>

namespace corvak {

namespace {
struct PausedWindow {
    HWND window;
    bool visible;
};
}  // namespace

static std::vector<PausedWindow> pausedWindows;
static constexpr UINT_PTR resumeTimer = 0xF111;

static auto FindPaused(HWND window) {
    return std::find_if(pausedWindows.begin(), pausedWindows.end(),
                        [&](const PausedWindow& paused) { return paused.window == window; });
}

static void CALLBACK OnTimer(HWND window, UINT, UINT_PTR, DWORD) {
    ResumeDrawing(window);
}

void PauseDrawing(HWND window) {
    if (FindPaused(window) != pausedWindows.end()) return;
    const bool visible = GetWindowLongW(window, GWL_STYLE) & WS_VISIBLE;
    pausedWindows.push_back({window, visible});
    if (SetTimer(window, resumeTimer, 0, OnTimer))
        SendMessageW(window, WM_SETREDRAW, false, 0);
    else
        pausedWindows.pop_back();
}

void ResumeDrawing(HWND window) {
    const auto paused = FindPaused(window);
    if (paused == pausedWindows.end()) return;
    const bool visible = paused->visible;
    pausedWindows.erase(paused);
    KillTimer(window, resumeTimer);
    SendMessageW(window, WM_SETREDRAW, true, 0);
    if (!visible) ShowWindow(window, SW_HIDE);  // drawing again shows some kinds of windows
    InvalidateRect(window, nullptr, true);
}

}  // namespace corvak
