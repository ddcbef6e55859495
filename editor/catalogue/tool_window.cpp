/*
 * Runs a dialog as a window that stays open beside its owner. Show creates it and passes `this`
 * along; Procedure stores that pointer with the window and hands the messages to Handle, which
 * calls the methods of the derived class. window_ is set from WM_INITDIALOG to WM_DESTROY and
 * tells whether the window is open. Its place is read when it opens and written when it is
 * destroyed.
 */
#include "editor/catalogue/tool_window.h"

#include "base/guarded.h"
#include "base/platform.h"
#include "base/windows_api.h"
#include "dialogs/ids.h"

void ToolWindow::Show(HINSTANCE__* resources, HWND__* owner) {
    resources_ = resources;
    owner_ = owner;
    if (!window_)
        CreateDialogParamW(resources, MAKEINTRESOURCEW(dialog_), owner,
                           reinterpret_cast<DLGPROC>(Procedure), reinterpret_cast<LPARAM>(this));
    // Procedure has set window_ during the creation. If it is still null, there is no window to
    // show.
    if (window_) ShowWindow(window_, SW_SHOWNORMAL);
}

void ToolWindow::Close() {
    if (window_) DestroyWindow(window_);
}

// For the message loop: what IsDialogMessageW took is already translated and dispatched, and must
// not be dispatched again.
bool ToolWindow::Route(MSG* message) const {
    return window_ && IsDialogMessageW(window_, message);
}

intptr_t __stdcall ToolWindow::Procedure(HWND__* window, uint32_t message, uintptr_t first,
                                         intptr_t second) {
    // This comes before CreateDialogParamW returns, and Open, which runs for this same message,
    // already needs window_.
    if (message == WM_INITDIALOG) {
        SetWindowLongPtrW(window, DWLP_USER, second);
        reinterpret_cast<ToolWindow*>(second)->window_ = window;
    }
    const auto tool = reinterpret_cast<ToolWindow*>(GetWindowLongPtrW(window, DWLP_USER));
    // Some messages, such as WM_SETFONT, come before WM_INITDIALOG, and WM_NCDESTROY comes after
    // the pointer was cleared. They are left to the dialog's default handling.
    if (!tool) return FALSE;
    return Guarded<intptr_t>(FALSE, [=] { return tool->Handle(message, first, second); });
}

intptr_t ToolWindow::Handle(uint32_t message, uintptr_t first, intptr_t second) {
    switch (message) {
        case WM_INITDIALOG:
            Open();
            return TRUE;
        case WM_SIZE:
            Resize(LOWORD(second), HIWORD(second));
            return TRUE;
        case WM_NOTIFY: {
            const auto header = reinterpret_cast<const NMHDR*>(second);
            Notify(static_cast<int32_t>(header->idFrom), header->code, second);
            return FALSE;
        }
        case WM_COMMAND: {
            const int32_t id = LOWORD(first);
            // IDCANCEL also comes from the Escape key and from the close button of the title bar.
            if (id == IDCANCEL || id == IDC_CLOSE_WINDOW)
                Close();
            else if (HIWORD(first) == BN_CLICKED)
                Command(id);
            return TRUE;
        }
        case WM_KEYDOWN:
        case WM_CHAR:
            SendMessageW(owner_, WM_CHAR, first, second);
            return TRUE;
        case WM_DESTROY: {
            // The window and its controls still exist here. This must come before window_ is
            // cleared, since it asks for the window's rectangle.
            Guarded([this] { FinishAndKeepPlace(); });
            SetWindowLongPtrW(window_, DWLP_USER, 0);
            window_ = nullptr;
            return TRUE;
        }
    }
    return FALSE;
}

void ToolWindow::Open() {
    const HANDLE icon = LoadImageW(resources_, L"ZAROZ", IMAGE_ICON, 16, 16, LR_SHARED);
    SendMessageW(window_, WM_SETICON, ICON_SMALL, reinterpret_cast<LPARAM>(icon));
    Initialise();

    // The screen that it was on may be gone.
    WindowPlacement place;
    RECT area{};
    if (ReadWindowPlacement(placementName_, &place) == 0)
        area = {place.left, place.top, place.left + place.width, place.top + place.height};
    // A place is used only when it has a size and touches a monitor. Otherwise the window stays
    // where its creation put it.
    if (MonitorFromRect(&area, MONITOR_DEFAULTTONULL) && place.width > 0 && place.height > 0)
        MoveWindow(window_, place.left, place.top, place.width, place.height, FALSE);
    // The controls are laid out even if the window wasn't moved. A client area starts at 0, so
    // right and bottom are its width and height.
    GetClientRect(window_, &area);
    Resize(area.right, area.bottom);
}

void ToolWindow::FinishAndKeepPlace() {
    Finish();
    RECT place;
    GetWindowRect(window_, &place);
    // Left 100 and right 500 are stored as 100 and a width of 400; Open adds them up again.
    WriteWindowPlacement(placementName_, {place.left, place.top, place.right - place.left,
                                          place.bottom - place.top});
}

HWND__* ToolWindow::Item(int32_t id) const {
    return GetDlgItem(window_, id);
}

void ToolWindow::MoveItem(int32_t id, int32_t x, int32_t y, int32_t width, int32_t height) const {
    MoveWindow(Item(id), x, y, width, height, TRUE);
}

int32_t ToolWindow::ItemHeight(int32_t id) const {
    RECT place;
    GetWindowRect(Item(id), &place);
    return place.bottom - place.top;
}
