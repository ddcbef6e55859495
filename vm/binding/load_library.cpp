#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "base/windows_api.h"
#include "vm/binding/library_calls.h"

namespace {

HMODULE libraryModule = nullptr;

constexpr wchar_t LibraryFile[] = L"kyx64.dll";

std::optional<std::wstring> ReadEnvironment(const wchar_t* name) {
    const wchar_t* value = _wgetenv(name);
    return value ? std::optional<std::wstring>(value) : std::nullopt;
}

std::wstring Join(std::wstring folder, std::wstring_view name) {
    if (!folder.ends_with(L'\\')) folder += L'\\';
    return folder.append(name);
}

// By its full path: the current folder may be that of somebody's document.
bool Load(const std::wstring& folder, const wchar_t* file = LibraryFile) {
    if (folder.empty()) return false;
    const std::wstring given = Join(folder, file);
    wchar_t path[MAX_PATH * 4];
    const DWORD length = GetFullPathNameW(given.c_str(), std::size(path), path, nullptr);
    if (!length || length >= std::size(path) || GetFileAttributesW(path) == INVALID_FILE_ATTRIBUTES)
        return false;
    libraryModule = LoadLibraryExW(path, nullptr, LOAD_WITH_ALTERED_SEARCH_PATH);
    return libraryModule != nullptr;
}

bool LoadFromRegistry() {
    wchar_t folder[400];
    DWORD size = sizeof folder;
    return RegGetValueW(HKEY_LOCAL_MACHINE, L"SOFTWARE\\Norvane\\Kyx", L"Loc", RRF_RT_REG_SZ,
                        nullptr, folder, &size) == ERROR_SUCCESS &&
           Load(folder);
}

bool LoadFromPath(std::wstring_view folders) {
    while (!folders.empty()) {
        const size_t end = std::min(folders.find(L';'), folders.size());
        if (Load(std::wstring(folders.substr(0, end)))) return true;
        folders.remove_prefix(std::min(end + 1, folders.size()));
    }
    return false;
}

bool FindLibrary() {
    const auto own = ReadEnvironment(L"KyxLoc"), path = ReadEnvironment(L"PATH");
    if ((own && Load(*own)) || LoadFromRegistry() || (path && LoadFromPath(*path))) return true;
    auto programs = ReadEnvironment(L"ProgramFiles(x86)");
    if (!programs) programs = ReadEnvironment(L"ProgramFiles");
    return programs && Load(Join(*programs, L"Norvane\\kyx"));
}

// The table stands in the module.
void UnloadLibrary() {
    kyxFunctionTable = nullptr;
    if (libraryModule) FreeLibrary(std::exchange(libraryModule, nullptr));
}

}  // namespace

int32_t KyxLoadLibrary() {
    UnloadLibrary();
    if (!FindLibrary())
        return ReadEnvironment(L"PATH") ? KyxStatus::NotFound : KyxStatus::NotInitialized;
    const auto initialize = reinterpret_cast<KyxInitialize>(
        reinterpret_cast<void*>(GetProcAddress(libraryModule, KyxInitializeName)));
    int32_t status = KyxStatus::Success;
    kyxFunctionTable = initialize ? initialize(&status) : nullptr;
    if (!kyxFunctionTable && !status) status = KyxStatus::NotInitialized;
    if (status) UnloadLibrary();
    return status;
}
