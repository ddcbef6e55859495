#include "corvak/forms/host_window.h"

#include <cwchar>
#include <iterator>

namespace corvak {

static BOOL CALLBACK TakeHostMainWindow(HWND window, LPARAM found) {
    static constexpr wchar_t beginning[] = L"Adobe FrameMaker";
    DWORD process = 0;
    GetWindowThreadProcessId(window, &process);
    // Another FrameMaker's window must not be disabled.
    if (process != GetCurrentProcessId()) return true;
    wchar_t title[300] = L"";
    GetWindowTextW(window, title, 300);
    if (_wcsnicmp(title, beginning, std::size(beginning) - 1) || !GetWindow(window, GW_CHILD))
        return true;
    *reinterpret_cast<HWND*>(found) = window;
    return false;
}

HWND FindHostMainWindow() {
    static HWND window;
    if (IsWindow(window)) return window;
    window = nullptr;
    EnumWindows(TakeHostMainWindow, reinterpret_cast<LPARAM>(&window));
    return window;
}

HICON LoadFormIcon() {
    HMODULE library = nullptr;
    GetModuleHandleExW(
        GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS | GET_MODULE_HANDLE_EX_FLAG_UNCHANGED_REFCOUNT,
        reinterpret_cast<LPCWSTR>(LoadFormIcon), &library);
    return LoadIconW(library, MAKEINTRESOURCEW(131));
}

}  // namespace corvak
