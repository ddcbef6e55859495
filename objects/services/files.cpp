#include "objects/services/files.h"

#include <algorithm>

#include "base/code_names.h"
#include "base/encodings.h"
#include "base/paths.h"
#include "base/windows_api.h"
#include "objects/services/windows_text.h"

#include <shellapi.h>

WindowsError CreateDirectoryText(const std::string& path) {
    return CreateDirectoryW(TextToWide(path.c_str()).c_str(), nullptr) ? 0 : GetLastError();
}
WindowsError DeleteDirectoryText(const std::string& path) {
    return RemoveDirectoryW(TextToWide(path.c_str()).c_str()) ? 0 : GetLastError();
}

bool IsTooLong(const std::string& path) {
    return TextToWide(FullPathname(path).c_str()).size() >= MAX_PATH;
}

// ---- The shell's operations ----

namespace {

constexpr CodeNameRow Flags[] = {
    {FOF_ALLOWUNDO, "ALLOWUNDO"},
    {FOF_FILESONLY, "FILESONLY"},
    {FOF_SIMPLEPROGRESS, "SIMPLEPROGRESS"},
    {FOF_NOCONFIRMATION, "NOCONFIRM"},
    {FOF_NOCONFIRMMKDIR, "NOCONFIRMDIR"},
    {FOF_NOERRORUI, "NOERRORUI"},
    {FOF_SILENT, "SILENT"},
    {0, nullptr},
};

// The shell's codes from a time before Windows had its own, which mean other things there.
constexpr CodeNameRow ShellErrors[] = {
    {0x71, "The source and the destination are the same file."},
    {0x72, "Several files can't become one."},
    {0x73, "Renaming can't move a file to another folder."},
    {0x74, "The source is a root folder."},
    {0x75, "The operation was cancelled."},
    {0x76, "The destination is inside the source."},
    {0x78, "Access to the source is denied."},
    {0x79, "The path is too long."},
    {0x7C, "The path of the source or of the destination is invalid."},
    {0x7D, "The source and the destination have the same folder."},
    {0x7E, "The destination is a file."},
    {0x80, "The destination is a folder."},
    {0x81, "The file's name is too long."},
    {0x402, "The source or the destination can't be found."},
    {0, nullptr},
};

// The shell wants lists of paths with backslashes, each list ended by a second zero.
std::wstring ShellPath(const std::string& path) {
    std::wstring list = TextToWide(path.c_str()) + L'\0';
    std::ranges::replace(list, L'/', L'\\');
    return list;
}

}  // namespace

uint32_t FileOperationFlag(const std::string& name) {
    uint32_t isFound = 0;
    const int32_t flag = LookupCodeByName(Flags, name.c_str(), &isFound);
    return isFound ? flag : 0;
}

WindowsError OperateOnFiles(FileOperation operation, const std::string& from, const std::string& to,
                            uint32_t flags, const std::string& progressTitle,
                            std::string* message) {
    // A folder with an empty name behind it is a slip, and the folder would go with all files.
    const bool takesAway = operation != FileOperation::Copy;
    if (takesAway && (from.ends_with('\\') || from.ends_with('/'))) return ERROR_INVALID_NAME;
    if (IsTooLong(from) || IsTooLong(to)) return ERROR_FILENAME_EXCED_RANGE;
    const bool isPattern = from.find_first_of("*?") != std::string::npos;
    if (!isPattern && !PathExists(from.c_str())) return ERROR_FILE_NOT_FOUND;
    const std::wstring source = ShellPath(from);
    const std::wstring target = ShellPath(to);
    const std::wstring title = TextToWide(progressTitle.c_str());
    SHFILEOPSTRUCTW request{};
    request.wFunc = static_cast<UINT>(operation);
    request.pFrom = source.c_str();
    request.pTo = operation == FileOperation::Delete ? nullptr : target.c_str();
    request.fFlags = static_cast<FILEOP_FLAGS>(flags);
    request.lpszProgressTitle = title.c_str();
    const auto answer = static_cast<WindowsError>(SHFileOperationW(&request));
    if (answer == 0) return request.fAnyOperationsAborted ? ERROR_CANCELLED : 0;
    uint32_t isFound = 0;
    const char* text = LookupNameByCode(ShellErrors, static_cast<int32_t>(answer), &isFound);
    if (isFound) *message = text;
    return answer;
}

// ---- Paths ----

std::string FullPathname(const std::string& path) {
    const std::wstring name = TextToWide(path.c_str());
    return WideToText(WindowsText([&](wchar_t* buffer, DWORD size) {
        return GetFullPathNameW(name.c_str(), size, buffer, nullptr);
    }));
}

std::string ExtractPathname(const std::string& path) {
    std::string directory = GetDirectoryPart(path.c_str());
    if (directory.ends_with(':')) directory += '\\';
    return directory;
}

namespace {

// Where the last "." of the file's own name stands; a directory's doesn't count.
size_t ExtensionStart(const std::string& path) {
    const size_t point = path.rfind('.');
    return point < GetDirectoryPart(path.c_str()).size() ? std::string::npos : point;
}

}  // namespace

std::string ExtractFileExtension(const std::string& path) {
    const size_t point = ExtensionStart(path);
    return point == std::string::npos ? "" : path.substr(point + 1);
}

std::string RemoveFileExtension(const std::string& path, const std::string& newExtension) {
    std::string rest = path.substr(0, ExtensionStart(path));
    if (!newExtension.empty() && newExtension[0] != '.') rest += '.';
    return rest + newExtension;
}
