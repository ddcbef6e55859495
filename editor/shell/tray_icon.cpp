#include "editor/shell/tray_icon.h"

#include "base/windows_api.h"

#include <shellapi.h>

namespace {

constexpr UINT IconNumber = 1;
constexpr int IconSize = 16;

}  // namespace

bool TrayIcon::Minimise(HWND window, HINSTANCE resources) {
    NOTIFYICONDATAW data{.cbSize = sizeof data, .hWnd = window, .uID = IconNumber};
    data.uFlags = NIF_ICON | NIF_MESSAGE | NIF_TIP;
    data.uCallbackMessage = WM_APP;
    data.hIcon = static_cast<HICON>(
        LoadImageW(resources, L"ZAROZ", IMAGE_ICON, IconSize, IconSize, LR_DEFAULTCOLOR));
    lstrcpyW(data.szTip, L"NorvStudio");
    // Without the icon nobody could bring the window back.
    const bool added = shown_ || Shell_NotifyIconW(NIM_ADD, &data);
    if (data.hIcon) DestroyIcon(data.hIcon);
    if (!added) return false;
    shown_ = true;
    ShowWindow(window, SW_MINIMIZE);
    ShowWindow(window, SW_HIDE);
    return true;
}

void TrayIcon::Restore(HWND window) {
    if (!shown_) return;
    ShowWindow(window, SW_SHOW);
    ShowWindow(window, SW_RESTORE);
    Sleep(100);
    Remove(window);
}

void TrayIcon::Remove(HWND window) {
    if (!shown_) return;
    NOTIFYICONDATAW data{.cbSize = sizeof data, .hWnd = window, .uID = IconNumber};
    Shell_NotifyIconW(NIM_DELETE, &data);
    shown_ = false;
}
