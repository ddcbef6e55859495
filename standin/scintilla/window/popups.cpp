/*
 * Gives each visible popup of a widget a window of its own, which shows the popup's picture and
 * passes the mouse back. There is no table of popups: a window stores its widget, and a search by
 * class finds it again. The windows never take the activation, so typing goes on in the pane.
 */
#include "standin/scintilla/window/pane_window.h"

static HWND FindPopup(void* widget) {
    HWND window = nullptr;
    // The search goes on behind the last window found and ends with null when none is left.
    while ((window = FindWindowExW(nullptr, window, L"ScintillaPopup", nullptr)))
        if (WidgetOf(window) == widget) break;
    return window;
}

static HWND CreatePopup(HWND pane, void* widget) {
    // The pane's top window owns the popup, which therefore stays above it and is destroyed with
    // it.
    HWND window = CreateWindowExW(WS_EX_NOACTIVATE | WS_EX_TOPMOST | WS_EX_TOOLWINDOW,
                                  L"ScintillaPopup", nullptr, WS_POPUP, 0, 0, 0, 0,
                                  GetAncestor(pane, GA_ROOT), nullptr, nullptr, nullptr);
    // Messages sent during creation find no widget yet and get the default handling.
    SetWidget(window, widget);
    return window;
}

void ShowPopup(void* pane, void* widget, Area area) {
    HWND window = FindPopup(widget);
    if (!window) window = CreatePopup(static_cast<HWND>(pane), widget);
    SetWindowPos(window, HWND_TOPMOST, area.x, area.y, area.width, area.height,
                 SWP_NOACTIVATE | SWP_SHOWWINDOW);
    // Also called when the widget has only painted, so the whole picture is copied again.
    InvalidateRect(window, nullptr, FALSE);
}

void HidePopup(void*, void* widget) {
    // Hiding and destroying a widget both lead here; the second time there is no window left.
    if (HWND window = FindPopup(widget)) DestroyWindow(window);
}

LRESULT CALLBACK HandlePopupMessage(HWND window, UINT message, WPARAM first, LPARAM second) {
    if (!WidgetOf(window)) return DefWindowProcW(window, message, first, second);
    switch (message) {
        case WM_MOUSEACTIVATE:
            return MA_NOACTIVATE;
        case WM_MOUSEWHEEL: {
            // Unlike other mouse messages, the wheel's gives screen coordinates.
            POINT at{GET_X_LPARAM(second), GET_Y_LPARAM(second)};
            ScreenToClient(window, &at);
            TurnWheel(WidgetOf(window), at.x, at.y, GET_WHEEL_DELTA_WPARAM(first));
            return 0;
        }
        case WM_PAINT:
            Paint(window);
            return 0;
        default:
            if (PassMouse(window, message, second, false)) return 0;
            return DefWindowProcW(window, message, first, second);
    }
}
