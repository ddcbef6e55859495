#include "standin/framemaker/shell/window.h"

#include "core/windows_api.h"
#include "standin/framemaker/control.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/shell/lifetime.h"

namespace framemaker {

namespace {

constexpr wchar_t windowClass[] = L"FrameMakerWindow";
constexpr wchar_t clientAreaClass[] = L"FrameMakerClientArea";

LRESULT CALLBACK HandleMessage(HWND window, UINT message, WPARAM first, LPARAM second) {
    switch (message) {
        case WM_CLOSE:
            QuitSession(false);
            return 0;
        case WM_SIZE:
            MoveWindow(GetWindow(window, GW_CHILD), 0, 0, LOWORD(second), HIWORD(second), TRUE);
            return 0;
        default:
            return DefWindowProcW(window, message, first, second);
    }
}

void RegisterWindowClass(const wchar_t* name, WNDPROC procedure, int color) {
    WNDCLASSEXW description{.cbSize = sizeof description};
    description.lpfnWndProc = procedure;
    description.hInstance = GetModuleHandleW(nullptr);
    description.hCursor = LoadCursorW(nullptr, MAKEINTRESOURCEW(32512));
    description.hbrBackground = GetSysColorBrush(color);
    description.lpszClassName = name;
    RegisterClassExW(&description);  // fails harmlessly the second time
}

}  // namespace

MainWindow::MainWindow(bool visible) {
    RegisterWindowClass(windowClass, HandleMessage, COLOR_WINDOW);
    RegisterWindowClass(clientAreaClass, DefWindowProcW, COLOR_APPWORKSPACE);
    HINSTANCE instance = GetModuleHandleW(nullptr);
    window_ =
        CreateWindowExW(0, windowClass, L"Adobe FrameMaker 15", WS_OVERLAPPEDWINDOW, CW_USEDEFAULT,
                        CW_USEDEFAULT, 1000, 700, nullptr, nullptr, instance, nullptr);
    CreateWindowExW(0, clientAreaClass, L"", WS_CHILD | WS_VISIBLE, 0, 0, 0, 0, window_, nullptr,
                    instance, nullptr);
    if (visible) ShowWindow(window_, SW_SHOWNORMAL);
}

MainWindow::~MainWindow() {
    DestroyWindow(window_);
}

void RunMessageLoop() {
    TheSession().whenOver = [] { PostQuitMessage(0); };
    MSG message;
    while (GetMessageW(&message, nullptr, 0, 0) > 0) {
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
}

}  // namespace framemaker
