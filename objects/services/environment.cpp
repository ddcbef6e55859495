#include "objects/services/environment.h"

#include "base/encodings.h"
#include "base/screen_scale.h"
#include "base/windows_api.h"
#include "hostkit/waiting.h"
#include "objects/services/windows_text.h"

// ---- Environment ----

WindowsError SetEnvironmentText(const std::string& name, const std::string& value) {
    return SetEnvironmentVariableW(TextToWide(name.c_str()).c_str(),
                                   TextToWide(value.c_str()).c_str())
               ? 0
               : GetLastError();
}

std::string ExpandEnvironmentText(const std::string& text) {
    const std::wstring source = TextToWide(text.c_str());
    std::wstring expanded = WindowsText([&](wchar_t* buffer, DWORD size) {
        return ExpandEnvironmentStringsW(source.c_str(), buffer, size);
    });
    return WideToText(expanded.c_str());  // its length counts the terminator
}

// ---- Directories and names ----

std::string CurrentDirectory() {
    return WideToText(WindowsText(
        [](wchar_t* buffer, DWORD size) { return GetCurrentDirectoryW(size, buffer); }));
}

WindowsError SetCurrentDirectoryText(const std::string& path) {
    return SetCurrentDirectoryW(TextToWide(path.c_str()).c_str()) ? 0 : GetLastError();
}

std::string WindowsDirectory() {
    return WideToText(WindowsText(GetWindowsDirectoryW));
}

namespace {

// For calls that take the size and put the length there.
template <class Call>
std::string NameFrom(Call call) {
    wchar_t name[1024] = {};
    DWORD size = std::size(name);
    return call(name, &size) ? WideToText(name) : "";
}

}  // namespace

std::string UserName() {
    return NameFrom(GetUserNameW);
}
std::string ComputerName() {
    return NameFrom(GetComputerNameW);
}

int32_t GetScreenSize(ScreenSize size) {
    return ToScript(GetSystemMetrics(static_cast<int>(size)));
}

// ---- Programs ----

WindowsError RunProgram(const std::string& commandLine, int32_t milliseconds, int32_t* exitCode) {
    STARTUPINFOW start{sizeof start};
    PROCESS_INFORMATION process;
    std::wstring line = TextToWide(commandLine.c_str());  // Windows writes into it
    if (!CreateProcessW(nullptr, line.data(), nullptr, nullptr, FALSE, 0, nullptr, nullptr, &start,
                        &process))
        return GetLastError();
    HostWaitFor(process.hProcess, milliseconds < 0 ? NoTimeLimit : milliseconds);
    DWORD code = 0;
    GetExitCodeProcess(process.hProcess, &code);
    *exitCode = static_cast<int32_t>(code);
    CloseHandle(process.hThread);
    CloseHandle(process.hProcess);
    return 0;
}

void HandleOneMessage() {
    MSG message;
    if (!PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) return;
    // FrameMaker's own loop must see that it is to end.
    if (message.message == WM_QUIT) return PostQuitMessage(static_cast<int>(message.wParam));
    TranslateMessage(&message);
    DispatchMessageW(&message);
}
