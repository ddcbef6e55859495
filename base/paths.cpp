#include "base/paths.h"

#include <algorithm>

#include "base/encodings.h"
#include "base/strings.h"
#include "base/text.h"
#include "base/windows_api.h"

#include <sddl.h>
#include <shlobj.h>

namespace {

// 0 without one.
size_t BehindLast(std::string_view separator, std::string_view path) {
    size_t start = 0;
    for (size_t at = 0; (at = FindInText(path, separator, at)) != std::string_view::npos;)
        start = ++at;
    return start;
}

// Where the file name begins: behind the last "\" or "/", else behind the last ":", else at 0.
size_t FileNameStart(std::string_view path) {
    const size_t start = std::max(BehindLast("\\", path), BehindLast("/", path));
    return start > 0 ? start : BehindLast(":", path);
}

bool Exists(const std::wstring& path) {
    return GetFileAttributesW(path.c_str()) != INVALID_FILE_ATTRIBUTES;
}

}  // namespace

std::string GetFileNamePart(const char* path, bool withoutExtension) {
    std::string_view name = View(path).substr(FileNameStart(View(path)));
    if (withoutExtension) name = name.substr(0, name.find('.'));
    return std::string(name);
}

std::string GetDirectoryPart(const char* path) {
    return std::string(View(path).substr(0, FileNameStart(View(path))));
}

std::string GetFileExtension(const char* path) {
    size_t point = View(path).rfind('.');
    return point == std::string_view::npos ? "" : path + point + 1;
}

std::string JoinPath(const char* directory, const char* file) {
    std::string path(View(directory));
    if (path.empty() || FileNameStart(path) != path.size() || path.back() == ':') path += '\\';
    return path += View(file);
}

bool HasDirectoryPart(const char* path) {
    return BehindLast("\\", View(path)) > 0 || BehindLast(":", View(path)) > 0;
}

bool PathExists(const char* path) {
    return Exists(TextToWide(path));
}
bool PathExistsUtf8(const char* path) {
    return Exists(Utf8ToWide(View(path)));
}

bool FileExists(const char* path) {
    DWORD attributes = GetFileAttributesW(TextToWide(path).c_str());
    return attributes != INVALID_FILE_ATTRIBUTES && !(attributes & FILE_ATTRIBUTE_DIRECTORY);
}

void CreateDirectoryPath(const char* path) {
    std::wstring whole = TextToWide(path);
    for (size_t at = 1; (at = whole.find_first_of(L"\\/", at)) != std::wstring::npos; ++at)
        if (whole[at - 1] != L':') CreateDirectoryW(whole.substr(0, at).c_str(), nullptr);
    CreateDirectoryW(whole.c_str(), nullptr);
}

int32_t CreateSharedDirectory(const char* path) {
    // All rights to everyone, inherited by files and folders.
    SECURITY_ATTRIBUTES rights{sizeof rights, nullptr, FALSE};
    if (!ConvertStringSecurityDescriptorToSecurityDescriptorW(
            L"D:(A;OICI;GA;;;WD)", SDDL_REVISION_1, &rights.lpSecurityDescriptor, nullptr))
        return -1;
    int32_t result = SHCreateDirectoryExW(nullptr, TextToWide(path).c_str(), &rights);
    LocalFree(rights.lpSecurityDescriptor);
    return result;
}
