#include "hostkit/files.h"

#include <windows.h>

#include <io.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "hostkit/encodings.h"
#include "hostkit/waiting.h"

namespace {

// A path record is its UTF-16 text.
const wchar_t* Text(const HostFilePath* path) {
    return path ? reinterpret_cast<const wchar_t*>(path) : L"";
}

HostOwned<HostFilePath> MakePath(const std::wstring& text) {
    size_t size = (text.size() + 1) * sizeof(wchar_t);
    void* block = text.empty() ? nullptr : HostAllocate(size);
    if (block) std::memcpy(block, text.c_str(), size);
    return HostOwned<HostFilePath>(static_cast<HostFilePath*>(block));
}

}  // namespace

HostOwned<HostFilePath> HostPathFromText(const char* text) {
    return MakePath(HostTextToWide(text ? text : "", HostFileNameEncoding()));
}

HostOwned<char> HostTextFromPath(const HostFilePath* path) {
    std::string text = HostTextFromWide(Text(path), HostFileNameEncoding());
    auto* copy = path ? static_cast<char*>(HostAllocate(text.size() + 1)) : nullptr;
    if (copy) std::memcpy(copy, text.c_str(), text.size() + 1);
    return HostOwned<char>(copy);
}

bool HostIsDevice(const wchar_t* path) {
    constexpr std::wstring_view deviceFolder = L"\\\\.\\";
    std::wstring full(GetFullPathNameW(path, 0, nullptr, nullptr), 0);
    full.resize(GetFullPathNameW(path, static_cast<DWORD>(full.size()), full.data(), nullptr));
    return full.starts_with(deviceFolder);
}

bool HostFileExists(const HostFilePath* path) {
    return GetFileAttributesW(Text(path)) != INVALID_FILE_ATTRIBUTES;
}

bool HostDeleteFile(const HostFilePath* path) {
    return DeleteFileW(Text(path)) || RemoveDirectoryW(Text(path));
}

HostReplacingTurn::HostReplacingTurn()
    : mutex_(CreateMutexW(nullptr, FALSE, L"Local\\DorvishReplacesFile")),
      isMine_(mutex_ && HostWaitFor(mutex_, 10'000)) {}

HostReplacingTurn::~HostReplacingTurn() {
    if (isMine_) ReleaseMutex(mutex_);
    if (mutex_) CloseHandle(mutex_);
}

// ---- Folders ----

struct HostFolder {
    std::wstring prefix;  // with its backslash
    std::vector<std::wstring> names;
    size_t next = 0;
};

HostFolder* HostOpenFolder(const HostFilePath* path) {
    DWORD attributes = GetFileAttributesW(Text(path));
    if (attributes == INVALID_FILE_ATTRIBUTES || !(attributes & FILE_ATTRIBUTE_DIRECTORY))
        return nullptr;
    auto* folder = new HostFolder{Text(path), {}};
    if (folder->prefix.back() != L'\\') folder->prefix += L'\\';
    WIN32_FIND_DATAW entry;
    HANDLE search = FindFirstFileW((folder->prefix + L"*").c_str(), &entry);
    if (search == INVALID_HANDLE_VALUE) return folder;  // the root of an empty drive
    do {
        std::wstring name = entry.cFileName;
        if (name != L"." && name != L"..") folder->names.push_back(std::move(name));
    } while (FindNextFileW(search, &entry));
    FindClose(search);
    std::ranges::sort(folder->names, [](const std::wstring& a, const std::wstring& b) {
        return CompareStringOrdinal(a.c_str(), -1, b.c_str(), -1, TRUE) == CSTR_LESS_THAN;
    });
    return folder;
}

HostOwned<HostFilePath> HostNextEntry(HostFolder* folder) {
    if (!folder || folder->next == folder->names.size()) return nullptr;
    return MakePath(folder->prefix + folder->names[folder->next++]);
}

void HostCloseFolder(HostFolder* folder) {
    delete folder;
}

// ---- Channels ----

struct HostChannel {
    std::FILE* file;
};

namespace {

std::optional<HostChannelCall> failing;

bool MustFail(HostChannelCall call) {
    if (failing != call) return false;
    failing.reset();
    return true;
}

bool IsOnDisk(std::FILE* file) {
    return GetFileType(reinterpret_cast<HANDLE>(_get_osfhandle(_fileno(file)))) == FILE_TYPE_DISK;
}

}  // namespace

void HostFailNext(HostChannelCall call) {
    failing = call;
}

HostChannel* HostOpenChannel(const HostFilePath* path, const char* mode) {
    if (HostIsDevice(Text(path))) return nullptr;
    // At first the run-time library opens 512, and 2048 at the most.
    [[maybe_unused]] static const int most = _setmaxstdio(2048);
    std::wstring binaryMode(mode, mode + std::strlen(mode));
    // Made before the file is opened: without memory for it, nobody could close that again.
    auto channel = std::make_unique<HostChannel>();
    channel->file = _wfopen(Text(path), (binaryMode + L"b").c_str());
    if (!channel->file) return nullptr;
    if (*mode == 'r' && !IsOnDisk(channel->file)) {  // a device or a pipe by another name
        std::fclose(channel->file);
        return nullptr;
    }
    return channel.release();
}

size_t HostReadChannel(HostChannel* channel, void* bytes, size_t count) {
    return channel ? std::fread(bytes, 1, count, channel->file) : 0;
}

size_t HostWriteChannel(HostChannel* channel, const void* bytes, size_t count) {
    if (!channel || MustFail(HostChannelCall::Write)) return 0;
    return std::fwrite(bytes, 1, count, channel->file);
}

bool HostFlushChannel(HostChannel* channel) {
    return channel && !MustFail(HostChannelCall::Flush) && std::fflush(channel->file) == 0;
}

bool HostCloseChannel(HostChannel* channel) {
    if (!channel) return false;
    // fclose doesn't report what it fails to write.
    bool isWhole = std::fflush(channel->file) == 0;
    isWhole = std::fclose(channel->file) == 0 && isWhole;
    delete channel;
    return !MustFail(HostChannelCall::Close) && isWhole;
}
