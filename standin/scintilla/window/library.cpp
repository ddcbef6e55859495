// The library as programs load it: its window classes, and what the widgets ask of Windows.
#include "standin/scintilla/window/pane_window.h"

static void Notify(void* pane, PaneNotification& notification) {
    HWND window = static_cast<HWND>(pane);
    notification.header.window = window;
    notification.header.id = GetDlgCtrlID(window);
    // Sent, not posted: the parent is done with the notification when this returns, so the caller
    // may keep it on the stack.
    SendMessageW(GetParent(window), WM_NOTIFY, notification.header.id,
                 reinterpret_cast<LPARAM>(&notification));
}

static void Command(void* pane, int code) {
    HWND window = static_cast<HWND>(pane);
    // The low word carries the control's id, the high word the code.
    SendMessageW(GetParent(window), WM_COMMAND, MAKEWPARAM(GetDlgCtrlID(window), code),
                 reinterpret_cast<LPARAM>(window));
}

static void Painted(void* pane, Area area) {
    RECT painted{area.x, area.y, area.x + area.width, area.y + area.height};
    // Only asks for a WM_PAINT; the picture is copied when that comes. Nothing is erased before,
    // which would flicker.
    InvalidateRect(static_cast<HWND>(pane), &painted, FALSE);
}

static void TakeFocus(void* pane) {
    SetFocus(static_cast<HWND>(pane));
}

static Area Place(void* pane) {
    RECT place;
    GetClientRect(static_cast<HWND>(pane), &place);
    POINT corner{0, 0};
    ClientToScreen(static_cast<HWND>(pane), &corner);
    // A client area starts at 0, 0, so right and bottom are its width and height; the corner is in
    // screen coordinates.
    return {corner.x, corner.y, place.right, place.bottom};
}

// The order must be that of Desktop's members.
const Desktop windowsDesktop{Notify,    Command,   Painted,         TakeFocus,         Place,
                             ShowPopup, HidePopup, CopyToClipboard, PasteFromClipboard};

// Windows of any program and library may have the classes.
static bool RegisterClasses(HINSTANCE instance) {
    // The extra bytes of a window hold its widget, where WidgetOf and SetWidget look for it.
    // CS_DBLCLKS brings the double clicks that PassMouse has a row for. The popup's class is
    // copied before the names are set and so shares all this.
    WNDCLASSEXW pane{sizeof pane, CS_GLOBALCLASS | CS_DBLCLKS, HandlePaneMessage, 0, sizeof(void*),
                     instance};
    WNDCLASSEXW popup = pane;
    pane.lpszClassName = L"Scintilla";
    popup.lpszClassName = L"ScintillaPopup";
    popup.lpfnWndProc = HandlePopupMessage;
    return RegisterClassExW(&pane) && RegisterClassExW(&popup);
}

// Qt can't be unloaded.
static void StayLoaded() {
    HMODULE itself;
    // Any address inside the module serves to find it, whatever its file is called.
    GetModuleHandleExW(GET_MODULE_HANDLE_EX_FLAG_PIN | GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS,
                       reinterpret_cast<const WCHAR*>(&windowsDesktop), &itself);
}

extern "C" BOOL WINAPI DllMain(HINSTANCE instance, DWORD reason, void*) {
    if (reason != DLL_PROCESS_ATTACH) return TRUE;
    RegisterColumnFormat();
    StayLoaded();
    // If a class can't be registered, the library doesn't load.
    return RegisterClasses(instance);
}
