#include "base/platform.h"

#include <clocale>
#include <string_view>

#include "base/encodings.h"
#include "base/format.h"
#include "base/paths.h"
#include "base/program_info.h"
#include "base/strings.h"
#include "base/windows_api.h"

// ---- The system ----

// Not through GetVersionEx, which tells an old version to programs without a manifest.
WindowsVersion GetWindowsVersion() {
    using Function = LONG(WINAPI*)(OSVERSIONINFOW*);
    OSVERSIONINFOW version{sizeof version};
    HMODULE system = GetModuleHandleW(L"ntdll.dll");
    if (auto ask = reinterpret_cast<Function>(GetProcAddress(system, "RtlGetVersion")))
        ask(&version);
    return {version.dwMajorVersion, version.dwMinorVersion};
}

const char* GetWindowsVersionName(uint32_t major, uint32_t minor) {
    constexpr const char* Fifth[] = {"Windows 2000", "Windows XP"};
    constexpr const char* Sixth[] = {"Windows Vista", "Windows 7", "Windows 8", "Windows 8.1"};
    if (major == 10) return "Windows 10";
    if (major == 5) return minor < std::size(Fifth) ? Fifth[minor] : "Windows Server 2000";
    if (major == 6 && minor < std::size(Sixth)) return Sixth[minor];
    return "Windows Unknown";
}

std::string GetSystemErrorText(uint32_t code) {
    wchar_t* message = nullptr;
    DWORD length = FormatMessageW(
        FORMAT_MESSAGE_ALLOCATE_BUFFER | FORMAT_MESSAGE_FROM_SYSTEM | FORMAT_MESSAGE_IGNORE_INSERTS,
        nullptr, code, MAKELANGID(LANG_NEUTRAL, SUBLANG_DEFAULT),
        reinterpret_cast<wchar_t*>(&message), 0, nullptr);
    std::string text = WideToText({message ? message : L"", length});
    LocalFree(message);
    return text;
}

std::string CopyEnvironmentVariable(const char* name) {
    std::wstring wideName = TextToWide(name);
    std::wstring value(GetEnvironmentVariableW(wideName.c_str(), nullptr, 0), L'\0');
    value.resize(
        GetEnvironmentVariableW(wideName.c_str(), value.data(), static_cast<DWORD>(value.size())));
    return WideToText(value);
}

bool SetLocaleByName(int category, const std::string& name) {
    if (std::setlocale(category, name.c_str())) return true;
    wchar_t language[9];  // its three letters, which the C library knows as well
    if (!GetLocaleInfoEx(TextToWide(name.c_str()).c_str(), LOCALE_SABBREVLANGNAME, language,
                         std::size(language)))
        return false;
    return std::setlocale(category, WideToText(language).c_str());
}

bool CanReadMemory(uint64_t address, size_t size) {
    std::string copy(size, '\0');
    return ReadProcessMemory(GetCurrentProcess(), reinterpret_cast<const void*>(address),
                             copy.data(), size, nullptr);
}

HINSTANCE__* LoadLibraryLogged(const char* fileName) {
    if (!FileExists(fileName)) return nullptr;
    HMODULE library = LoadLibraryW(TextToWide(fileName).c_str());
    if (library) return library;
    DWORD error = GetLastError();
    std::string message = FormatText("IN PLTloadLibrary-Load Failure code=%ld  Msg=%s\n", error,
                                     GetSystemErrorText(error));
    programServices.printToConsole(message.c_str());
    return nullptr;
}

HICON__* LoadStandardIconByName(const char* name) {
    static constexpr struct {
        const char* name;
        WORD id;
    } icons[] = {{"Application", 32512}, {"Information", 32516}, {"Error", 32513},
                 {"Warning", 32515},     {"Question", 32514},    {"WinLogo", 32517}};
    for (const auto& icon : icons)
        if (StrEqualNoCase(icon.name, name)) return LoadIconW(nullptr, MAKEINTRESOURCEW(icon.id));
    return nullptr;
}

// ---- FrameMaker's main window ----

namespace {

constexpr std::wstring_view MainWindowTitle = L"Adobe FrameMaker";

struct MainWindowSearch {
    HWND found = nullptr;
    HWND last = nullptr;
};

BOOL CALLBACK LookAtWindow(HWND window, LPARAM parameter) {
    auto& search = *reinterpret_cast<MainWindowSearch*>(parameter);
    DWORD process = 0;
    GetWindowThreadProcessId(window, &process);
    if (process != GetCurrentProcessId()) return TRUE;
    search.last = window;
    wchar_t title[MainWindowTitle.size() + 1] = {};
    GetWindowTextW(window, title, static_cast<int>(std::size(title)));
    if (title == MainWindowTitle && GetWindow(window, GW_CHILD)) search.found = window;
    return !search.found;
}

HWND hostMainWindow;

MainWindowSearch FindMainWindow() {
    MainWindowSearch search;
    EnumWindows(LookAtWindow, reinterpret_cast<LPARAM>(&search));
    hostMainWindow = search.found;
    return search;
}

}  // namespace

HWND__* GetHostMainWindow() {
    return IsWindow(hostMainWindow) ? hostMainWindow : FindMainWindow().found;
}

HWND__* RefindHostMainWindow() {
    MainWindowSearch search = FindMainWindow();
    return search.found ? search.found : search.last;
}

// ---- Placement of windows ----

namespace {

struct PlacementValue {
    const wchar_t* name;
    int32_t WindowPlacement::*field;
};
constexpr PlacementValue PlacementValues[] = {
    {L"Left", &WindowPlacement::left},
    {L"Top", &WindowPlacement::top},
    {L"Width", &WindowPlacement::width},
    {L"Height", &WindowPlacement::height},
};

std::wstring PlacementKey(const char* name) {
    return L"Software\\Norvane\\Zym\\6.0\\" + TextToWide(name);
}

}  // namespace

int32_t ReadWindowPlacement(const char* name, WindowPlacement* placement) {
    if (!name) return -3;
    HKEY key;
    if (RegOpenKeyExW(HKEY_CURRENT_USER, PlacementKey(name).c_str(), 0, KEY_QUERY_VALUE, &key))
        return -2;
    int32_t status = 0;
    for (const PlacementValue& value : PlacementValues) {
        int32_t number;
        DWORD size = sizeof number;
        if (RegGetValueW(key, nullptr, value.name, RRF_RT_REG_DWORD, nullptr, &number, &size)) {
            status = -1;
        } else {
            placement->*value.field = number;
        }
    }
    RegCloseKey(key);
    return status;
}

int32_t WriteWindowPlacement(const char* name, const WindowPlacement& placement) {
    if (!name) return -3;
    HKEY key;
    if (RegCreateKeyExW(HKEY_CURRENT_USER, PlacementKey(name).c_str(), 0, nullptr, 0, KEY_SET_VALUE,
                        nullptr, &key, nullptr))
        return -2;
    int32_t status = 0;
    for (const PlacementValue& value : PlacementValues)
        if (RegSetValueExW(key, value.name, 0, REG_DWORD,
                           reinterpret_cast<const BYTE*>(&(placement.*value.field)), sizeof(DWORD)))
            status = -1;
    RegCloseKey(key);
    return status;
}
