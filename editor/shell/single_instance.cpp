#include "editor/shell/single_instance.h"

#include <algorithm>

#include "base/file_path.h"
#include "base/windows_api.h"

namespace {

constexpr UINT MostMilliseconds = 200;

std::wstring DesktopName() {
    wchar_t name[256];
    const HDESK desktop = GetThreadDesktop(GetCurrentThreadId());
    return GetUserObjectInformationW(desktop, UOI_NAME, name, sizeof name, nullptr) ? name
                                                                                    : L"Win9x";
}

struct Search {
    HWND own;
    UINT message;
    HWND found;
};

BOOL CALLBACK AskWindow(HWND window, LPARAM parameter) {
    Search& search = *reinterpret_cast<Search*>(parameter);
    DWORD_PTR answer = 0;
    if (window == search.own ||
        !SendMessageTimeoutW(window, search.message, 0, 0, SMTO_ABORTIFHUNG, MostMilliseconds,
                             &answer) ||
        answer != search.message)
        return true;
    search.found = window;
    return false;
}

void SendText(HWND window, HWND own, std::string text) {
    COPYDATASTRUCT data{0, static_cast<DWORD>(text.size() + 1), text.data()};
    SendMessageW(window, WM_COPYDATA, reinterpret_cast<WPARAM>(own),
                 reinterpret_cast<LPARAM>(&data));
}

}  // namespace

UniqueInstance::UniqueInstance() : message_(RegisterWindowMessageW(L"ZarOZInstanceIdentifier")) {}

bool UniqueInstance::Take() {
    accepts_ = true;
    mutex_ = CreateMutexW(nullptr, false, (L"ZarOZ-UniqueInstanceMutex-" + DesktopName()).c_str());
    return mutex_ && GetLastError() != ERROR_ALREADY_EXISTS;
}

void UniqueInstance::GiveUp() {
    accepts_ = false;
    if (mutex_) CloseHandle(mutex_);
    mutex_ = nullptr;
}

void UniqueInstance::Initialise() {
    otherHasIt_ = !Take();
    if (otherHasIt_) GiveUp();
}

HWND UniqueInstance::FindOther(HWND own) const {
    Search search{own, message_, nullptr};
    if (message_) EnumWindows(AskWindow, reinterpret_cast<LPARAM>(&search));
    return search.found;
}

bool UniqueInstance::HandOver(HWND own, const std::string& commandLine) {
    HWND other = otherHasIt_ ? FindOther(own) : nullptr;
    if (!other) return false;
    if (IsIconic(other)) ShowWindow(other, SW_RESTORE);
    SetForegroundWindow(other);
    std::string directory = FilePath::WorkingDirectory().Text();
    std::ranges::replace(directory, '\\', '/');
    SendText(other, own, "\"-cwd:" + directory + "\"");
    SendText(other, own, commandLine);
    return true;
}

void UniqueInstance::Toggle(HWND own) {
    if (accepts_) return GiveUp();
    if (Take()) return;
    if (HWND other = FindOther(own)) SendMessageW(other, message_, 0, 1);
}

intptr_t UniqueInstance::HandleMessage(uint32_t message, intptr_t givesUp) {
    if (message != message_ || !message_ || !accepts_) return 0;
    if (givesUp) GiveUp();
    return message_;
}
