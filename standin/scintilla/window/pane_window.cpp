/*
 * Turns the messages of a pane's window into calls on its widget. Creation opens the widget and
 * stores it in the window; from then on messages go through Handle, which deals with Scintilla's
 * own messages first, then with the mouse, then with the rest. A window without a widget gets
 * Windows' default handling, which covers the time before opening and after destruction. Because a
 * handler may destroy the window, the widget is asked for again after work that may have run one.
 */
#include "standin/scintilla/window/pane_window.h"

int HeldModifiers() {
    // A negative state means that the key is down, as of the message being handled.
    return (GetKeyState(VK_SHIFT) < 0 ? ShiftKey : 0) |
           (GetKeyState(VK_CONTROL) < 0 ? ControlKey : 0) | (GetKeyState(VK_MENU) < 0 ? AltKey : 0);
}

// WM_RBUTTONUP goes on to Windows, which makes it WM_CONTEXTMENU for the parent.
bool PassMouse(HWND window, UINT message, LPARAM place, bool takesFocus) {
    static constexpr struct {
        UINT message;
        MouseAction action;
        MouseButton button;
    } rows[] = {
        {WM_LBUTTONDOWN, MouseAction::Press, MouseButton::Left},
        {WM_LBUTTONUP, MouseAction::Release, MouseButton::Left},
        {WM_LBUTTONDBLCLK, MouseAction::PressAgain, MouseButton::Left},
        {WM_RBUTTONDOWN, MouseAction::Press, MouseButton::Right},
        {WM_MOUSEMOVE, MouseAction::Move, MouseButton::None},
    };
    for (auto& row : rows) {
        if (row.message != message) continue;
        // A press or a double click takes the focus, except in popups, which must leave it with
        // the pane. The left button also captures the mouse, so that a drag goes on outside the
        // window.
        if (row.button != MouseButton::None && row.action != MouseAction::Release) {
            if (takesFocus) SetFocus(window);
            if (row.button == MouseButton::Left) SetCapture(window);
        }
        if (row.action == MouseAction::Release) ReleaseCapture();
        // The coordinates are signed, since a captured mouse may be left of or above the window.
        MoveMouse(WidgetOf(window), row.action, GET_X_LPARAM(place), GET_Y_LPARAM(place),
                  row.button, HeldModifiers());
        return true;
    }
    return false;
}

LRESULT WINAPI CallPane(void* pane, UINT message, WPARAM first, LPARAM second) {
    switch (message) {
        case SCI_GETDIRECTFUNCTION:
            // Programs may fetch this function and the widget's address, then call without
            // messages; such calls get the same special cases as sent ones.
            return reinterpret_cast<LRESULT>(CallPane);
        case SCI_GETDIRECTPOINTER:
            return reinterpret_cast<LRESULT>(pane);
        case SCI_FORMATRANGE:
            if (!second) return 0;  // printing has ended
            return PrintRange(pane, first != 0, *reinterpret_cast<const PrintedRange*>(second));
        case SCI_CANPASTE:
            // The widget itself accepts whatever the clipboard has, so Windows is asked first
            // whether there is text.
            return HasClipboardText() && SendToPane(pane, message, first, second);
        default:
            return SendToPane(pane, message, first, second);
    }
}

// With a hover time Wine looks that often (in ms) whether the pointer has left; without one it
// would tell too late to keep a dwelling from starting.
static void TrackPointer(HWND window) {
    TRACKMOUSEEVENT track{sizeof track, TME_LEAVE | TME_HOVER, window, 50};
    TrackMouseEvent(&track);
}

static LRESULT HandleKey(HWND window, UINT message, WPARAM first, LPARAM second) {
    static bool isTaken;  // the last key was a command, so its character is none
    void* pane = WidgetOf(window);
    if (message == WM_CHAR) {
        // A key's WM_CHAR comes after its WM_KEYDOWN, so the flag must outlive the call. Without
        // it a key that ran a command would also type its character.
        if (!isTaken) TypeCharacter(pane, uint16_t(first));
        return 0;
    }
    isTaken = PressKey(pane, int(first), HeldModifiers());
    // Alt with a key is the menu's when Scintilla has no use for it.
    if (message == WM_KEYDOWN || isTaken) return 0;
    return DefWindowProcW(window, message, first, second);
}

static LRESULT Handle(HWND window, UINT message, WPARAM first, LPARAM second) {
    void* pane = WidgetOf(window);
    // Scintilla's messages go the same way as direct calls.
    if (message >= 2000 && message < 5000) return CallPane(pane, message, first, second);
    // Must come before PassMouse, which finishes with WM_MOUSEMOVE. Tracking ends once it has
    // reported, so each move starts it anew.
    if (message == WM_MOUSEMOVE) TrackPointer(window);
    if (PassMouse(window, message, second, true)) return 0;
    switch (message) {
        case WM_MOUSELEAVE:  // so that no dwelling starts
            MoveMouse(pane, MouseAction::Move, -1, -1, MouseButton::None, 0);
            return 0;
        case WM_PAINT:
            Paint(window);
            // Painting may have ended the pane. The bars come after it because they show what the
            // widget has by then.
            if (WidgetOf(window)) ShowScrollBars(window);
            return 0;
        case WM_ERASEBKGND:
            // Claims that the background is erased; the picture covers it anyway.
            return 1;
        case WM_TIMER:
            WorkForTimer();
            return 0;
        case WM_SIZE:
            ResizePane(pane, LOWORD(second), HIWORD(second));
            return 0;
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
            FocusPane(pane, message == WM_SETFOCUS);
            return 0;
        case WM_GETDLGCODE:
            // Otherwise a dialog would keep keys such as Tab and Enter to itself.
            return DLGC_HASSETSEL | DLGC_WANTALLKEYS;
        case WM_KEYDOWN:
        case WM_SYSKEYDOWN:
        case WM_CHAR:
            return HandleKey(window, message, first, second);
        case WM_VSCROLL:
        case WM_HSCROLL:
            Scroll(window, message == WM_VSCROLL ? SB_VERT : SB_HORZ, LOWORD(first));
            return 0;
        case WM_MOUSEWHEEL:
            ScrollByWheel(window, GET_WHEEL_DELTA_WPARAM(first));
            return 0;
        case WM_SETCURSOR:
            // Over borders and scroll bars the cursor is Windows' affair.
            if (LOWORD(second) != HTCLIENT) break;
            SetCursor(
                LoadCursorW(nullptr, MAKEINTRESOURCEW(ShowsTextCursor(pane) ? 32513 : 32512)));
            return TRUE;
    }
    return DefWindowProcW(window, message, first, second);
}

// Qt's widgets live on one thread; messages may come from any.
static bool Open(HWND window) {
    static DWORD thread;
    if (!thread) thread = GetCurrentThreadId();
    // The first pane settles the thread. On another one WM_CREATE returns -1, and the window isn't
    // created.
    if (thread != GetCurrentThreadId()) return false;
    // All monitors together; the corner is negative if one stands left of or above the main one.
    Area screen{GetSystemMetrics(SM_XVIRTUALSCREEN), GetSystemMetrics(SM_YVIRTUALSCREEN),
                GetSystemMetrics(SM_CXVIRTUALSCREEN), GetSystemMetrics(SM_CYVIRTUALSCREEN)};
    HDC device = GetDC(window);
    int dotsPerInch = GetDeviceCaps(device, LOGPIXELSY);
    ReleaseDC(window, device);
    StartWidgets(windowsDesktop, screen, dotsPerInch);
    // The widgets must be started before a pane is opened. Until the widget is stored, messages to
    // the window get the default handling.
    SetWidget(window, OpenPane(window));
    SetTimer(window, 1, 20, nullptr);
    return true;
}

LRESULT CALLBACK HandlePaneMessage(HWND window, UINT message, WPARAM first, LPARAM second) {
    if (message == WM_CREATE) return Open(window) ? 0 : -1;
    void* pane = WidgetOf(window);
    if (!pane) return DefWindowProcW(window, message, first, second);
    if (message == WM_DESTROY) {
        // Cleared first, so that messages that arrive while the pane closes no longer reach it.
        SetWidget(window, nullptr);
        ClosePane(pane);
        return 0;
    }
    LRESULT result = Handle(window, message, first, second);
    // The message may have left something to paint. Paint asks for itself, and a destroyed window
    // has no widget to ask for.
    if (message != WM_PAINT && WidgetOf(window)) AskForWork(window);
    return result;
}
