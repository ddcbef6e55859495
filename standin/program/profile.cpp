#include "standin/program/profile.h"

#include <cwchar>
#include <fstream>
#include <optional>

#include "base/windows_api.h"
#include "hostkit/encodings.h"

namespace {

// No banner, and no alerts about errors: nobody is there to close them.
const std::vector<Assignment> quiet = {{L"General.SignonScreen", L"No"},
                                       {L"General.SignonMessage", L"No"},
                                       {L"ErrorHandling.RunErrorDisplay", L"No"},
                                       {L"ErrorHandling.CompileErrorDisplay", L"No"}};

std::wstring OptionLines(const Assignment& option) {
    const size_t dot = option.name.find(L'.');
    const std::wstring key = dot == option.name.npos ? L"" : option.name.substr(dot + 1);
    return L"[" + option.name.substr(0, dot) + L"]\r\n" + key + L"=" + option.value + L"\r\n";
}

// Before the thread has made its first window.
void EnterOwnWindowStation() {
    HWINSTA station = CreateWindowStationW(nullptr, 0, WINSTA_ALL_ACCESS, nullptr);
    if (!station || !SetProcessWindowStation(station)) return;
    SetThreadDesktop(CreateDesktopW(L"Default", nullptr, nullptr, 0, GENERIC_ALL, nullptr));
}

}  // namespace

RunProfile::RunProfile(const std::vector<Assignment>& options, uint32_t encoding, bool hasDisplay) {
    if (!hasDisplay) EnterOwnWindowStation();
    // The client reads what follows the encoding in that encoding.
    auto isEncoding = [](const Assignment& option) {
        return !_wcsicmp(option.name.c_str(), L"General.Encoding");
    };
    std::wstring text;
    for (bool wanted : {true, false})
        for (const auto* list : {&quiet, &options})
            for (const Assignment& option : *list)
                if (isEncoding(option) == wanted) text += OptionLines(option);

    folder_ = std::filesystem::temp_directory_path() /
              ("FrameMaker-" + std::to_string(GetCurrentProcessId()));
    std::error_code error;
    std::filesystem::remove_all(folder_, error);
    auto userFolder = folder_ / "User/Norvane/Zym/v7/Fm150";
    std::filesystem::create_directories(userFolder, error);
    std::ofstream file(userFolder / "dorvis.ini", std::ios::binary);
    // The client keeps its options as it keeps its paths.
    const bool hasSingleBytes = encoding == HostEncoding::FrameRoman;
    file << HostTextFromWide(text, hasSingleBytes ? HostEncoding::Ansi : encoding);
    file.close();
    if (!file) {
        std::filesystem::remove_all(folder_, error);
        throw UsageError("can't write to " + folder_.string());
    }
    _wputenv_s(L"APPDATA", (folder_ / "User").make_preferred().c_str());
    _wputenv_s(L"ALLUSERSPROFILE", (folder_ / "Shared").make_preferred().c_str());
}

RunProfile::~RunProfile() {
    std::error_code error;
    std::filesystem::remove_all(folder_, error);
}

static std::optional<std::wstring> ReadOption(const std::wstring& folder, const wchar_t* section,
                                              const wchar_t* key) {
    const std::wstring file = folder + L"\\dorvis.ini";
    if (GetFileAttributesW(file.c_str()) == INVALID_FILE_ATTRIBUTES) return {};
    wchar_t value[100];
    GetPrivateProfileStringW(section, key, L"", value, std::size(value), file.c_str());
    return value;
}

std::wstring DeliveredOption(const wchar_t* section, const wchar_t* key,
                             const std::wstring& client) {
    return ReadOption(client.substr(0, client.rfind(L'\\')), section, key).value_or(L"");
}

std::wstring UsersOption(const wchar_t* section, const wchar_t* key, const std::wstring& client) {
    const wchar_t* const user = _wgetenv(L"APPDATA");
    const std::wstring folder = std::wstring(user ? user : L"") + L"\\Norvane\\Zym\\v7";
    for (const std::wstring& place : {folder + L"\\Fm150", folder})
        if (const auto value = ReadOption(place, section, key)) return *value;
    return DeliveredOption(section, key, client);
}
