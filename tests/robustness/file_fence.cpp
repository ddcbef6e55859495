#include "tests/robustness/file_fence.h"

#include "base/windows_api.h"

#include <shellapi.h>

#include <cstdio>
#include <cstring>
#include <string>
#include <type_traits>

#include "tests/checking_heap/checking_heap.h"

namespace {

std::wstring allowed;  // with its backslash

// Devices such as "NUL" get a path outside of all folders.
bool IsInside(const wchar_t* path) {
    if (!path) return true;
    const PausedFailures paused;  // it is no code of the engine
    std::wstring whole(GetFullPathNameW(path, 0, nullptr, nullptr), L'\0');
    whole.resize(GetFullPathNameW(path, static_cast<DWORD>(whole.size()), whole.data(), nullptr));
    if (whole.starts_with(L"\\\\?\\")) whole.erase(0, 4);  // a path that the system gave
    return !_wcsnicmp((whole + L'\\').c_str(), allowed.c_str(), allowed.size());
}
template <class Argument>
bool IsInside(Argument) {
    return true;
}

// The answer to what is refused: false, null or, where a handle is expected, no handle.
template <class Result>
Result Refuse() {
    SetLastError(ERROR_ACCESS_DENIED);
    if constexpr (std::is_same_v<Result, HANDLE>) return INVALID_HANDLE_VALUE;
    return Result();
}

// Stands in for a function of the system that takes paths as wide texts.
template <auto Function>
struct Fenced;
template <class Result, class... Parameters, Result (*Function)(Parameters...)>
struct Fenced<Function> {
    static inline decltype(Function) original;
    static Result Call(Parameters... arguments) {
        return (IsInside(arguments) && ...) ? original(arguments...) : Refuse<Result>();
    }
};
// The second text isn't a path but says how to open it.
template <>
struct Fenced<_wfopen> {
    static inline decltype(&_wfopen) original;
    static FILE* Call(const wchar_t* path, const wchar_t* mode) {
        return IsInside(path) ? original(path, mode) : Refuse<FILE*>();
    }
};
template <auto Function>
struct Refused;
template <class Result, class... Parameters, Result (*Function)(Parameters...)>
struct Refused<Function> {
    static inline decltype(Function) original;
    static Result Call(Parameters...) { return Refuse<Result>(); }
};

struct Row {
    const char* name;
    void* replacement;
    void** original;
};
#define ROW(kind, name)                                        \
    {                                                          \
#name, reinterpret_cast < void*>(kind <name>::Call),   \
            reinterpret_cast < void**>(&kind <name>::original) \
    }
const Row rows[] = {
    ROW(Fenced, CreateFileW),
    ROW(Fenced, DeleteFileW),
    ROW(Fenced, CopyFileW),
    ROW(Fenced, MoveFileW),
    ROW(Fenced, MoveFileExW),
    ROW(Fenced, CreateDirectoryW),
    ROW(Fenced, RemoveDirectoryW),
    ROW(Fenced, FindFirstFileW),
    ROW(Fenced, _wfopen),
    ROW(Fenced, _wremove),
    ROW(Fenced, _wrename),
    ROW(Fenced, _wunlink),
    ROW(Fenced, ReplaceFileW),
    ROW(Refused, CreateProcessW),
    ROW(Refused, CreateProcessA),
    ROW(Refused, ShellExecuteW),
    ROW(Refused, ShellExecuteExW),
    ROW(Refused, SHFileOperationW),
    ROW(Refused, WinExec),
    ROW(Refused, SetCurrentDirectoryW),
    ROW(Refused, SendMessageA),
    ROW(Refused, SendDlgItemMessageA),
    ROW(Refused, WritePrivateProfileStringW),
};
#undef ROW

// The program calls the system through a table that its loader has filled.
template <class Visit>
void ForEachImport(Visit visit) {
    auto* base = reinterpret_cast<char*>(GetModuleHandleW(nullptr));
    auto* headers = reinterpret_cast<IMAGE_NT_HEADERS*>(
        base + reinterpret_cast<IMAGE_DOS_HEADER*>(base)->e_lfanew);
    const DWORD imports =
        headers->OptionalHeader.DataDirectory[IMAGE_DIRECTORY_ENTRY_IMPORT].VirtualAddress;
    for (auto* library = reinterpret_cast<IMAGE_IMPORT_DESCRIPTOR*>(base + imports); library->Name;
         ++library) {
        auto* name = reinterpret_cast<IMAGE_THUNK_DATA*>(base + library->OriginalFirstThunk);
        auto* entry = reinterpret_cast<IMAGE_THUNK_DATA*>(base + library->FirstThunk);
        for (; name->u1.AddressOfData; ++name, ++entry) {
            if (IMAGE_SNAP_BY_ORDINAL(name->u1.Ordinal)) continue;
            auto* import = reinterpret_cast<IMAGE_IMPORT_BY_NAME*>(base + name->u1.AddressOfData);
            visit(reinterpret_cast<const char*>(import->Name),
                  reinterpret_cast<void**>(&entry->u1.Function));
        }
    }
}

}  // namespace

void ConfineFiles(const std::filesystem::path& folder) {
    allowed = std::filesystem::absolute(folder).make_preferred().wstring() + L'\\';
    ForEachImport([](const char* name, void** entry) {
        for (const Row& row : rows) {
            if (std::strcmp(row.name, name)) continue;
            DWORD access;
            VirtualProtect(entry, sizeof *entry, PAGE_READWRITE, &access);
            *row.original = *entry;
            *entry = row.replacement;
            VirtualProtect(entry, sizeof *entry, access, &access);
        }
    });
}
