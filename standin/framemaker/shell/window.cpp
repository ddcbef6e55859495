#include "standin/framemaker/shell/window.h"

#include <climits>

#include "base/windows_api.h"
#include "hostkit/encodings.h"
#include "standin/framemaker/documents/characters.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/shell/lifetime.h"
#include "standin/framemaker/shell/menu_bar.h"

namespace framemaker {

namespace {

constexpr wchar_t windowClass[] = L"FrameMakerWindow";
constexpr uint32_t consoleInterval = 100;  // milliseconds between two looks of the console
constexpr uintptr_t consoleTimer = 1;

LRESULT CALLBACK HandleMessage(HWND window, UINT message, WPARAM first, LPARAM second) {
    switch (message) {
        case WM_CLOSE:
            QuitSession(false);
            return 0;
        case WM_COMMAND:
            ChooseFromMenuBar(LOWORD(first));
            return 0;
        case WM_SYSCOMMAND:  // comes before a menu opens
            if ((first & 0xFFF0) == SC_MOUSEMENU || (first & 0xFFF0) == SC_KEYMENU)
                RefreshMenuBar(window);
            return DefWindowProcW(window, message, first, second);
        case WM_TIMER:
            reinterpret_cast<MainWindow*>(GetWindowLongPtrW(window, GWLP_USERDATA))->ShowPending();
            return 0;
        case WM_SIZE:
            MoveWindow(GetWindow(window, GW_CHILD), 0, 0, LOWORD(second), HIWORD(second), TRUE);
            return 0;
        default:
            return DefWindowProcW(window, message, first, second);
    }
}

void RegisterMainClass() {
    WNDCLASSEXW description{.cbSize = sizeof description};
    description.lpfnWndProc = HandleMessage;
    description.hInstance = GetModuleHandleW(nullptr);
    description.hCursor = LoadCursorW(nullptr, MAKEINTRESOURCEW(32512));
    description.lpszClassName = windowClass;
    RegisterClassExW(&description);  // fails harmlessly the second time
}

}  // namespace

MainWindow::MainWindow(bool visible) {
    RegisterMainClass();
    HINSTANCE instance = GetModuleHandleW(nullptr);
    window_ =
        CreateWindowExW(0, windowClass, L"Adobe FrameMaker 15", WS_OVERLAPPEDWINDOW, CW_USEDEFAULT,
                        CW_USEDEFAULT, 1000, 700, nullptr, nullptr, instance, nullptr);
    SetWindowLongPtrW(window_, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(this));
    console_ = CreateWindowExW(0, L"EDIT", L"",
                               WS_CHILD | WS_VISIBLE | WS_VSCROLL | ES_MULTILINE | ES_READONLY, 0,
                               0, 0, 0, window_, nullptr, instance, nullptr);
    SendMessageW(console_, EM_SETLIMITTEXT, 0, 0);
    SendMessageW(console_, WM_SETFONT, reinterpret_cast<WPARAM>(GetStockObject(ANSI_FIXED_FONT)),
                 FALSE);
    if (visible) ShowWindow(window_, SW_SHOWNORMAL);
}

MainWindow::~MainWindow() {
    DestroyWindow(window_);
}

void MainWindow::ShowOnConsole(const std::string& text) {
    pending_ += text;
    // While a script runs, nobody handles the timer's message.
    if (GetTickCount64() - shownAt_ >= consoleInterval)
        ShowPending();
    else
        SetTimer(window_, consoleTimer, consoleInterval, nullptr);
}

void MainWindow::ShowPending() {
    KillTimer(window_, consoleTimer);
    std::wstring shown;
    for (wchar_t character : HostTextToWide(pending_, TextEncoding())) {
        if (character == L'\n' && !shown.ends_with(L'\r')) shown += L'\r';
        shown += character;
    }
    SendMessageW(console_, EM_SETSEL, INT_MAX, INT_MAX);
    SendMessageW(console_, EM_REPLACESEL, FALSE, reinterpret_cast<LPARAM>(shown.c_str()));
    pending_.clear();
    shownAt_ = GetTickCount64();
}

void RunMessageLoop() {
    if (TheSession().phase == Session::Phase::Over) return;  // a script ended it at the start
    TheSession().whenOver = [] { PostQuitMessage(0); };
    MSG message;
    while (GetMessageW(&message, nullptr, 0, 0) > 0) {
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
}

}  // namespace framemaker
