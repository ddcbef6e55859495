#include "base/safe_file.h"

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

#include "base/windows_api.h"
#include "hostkit/files.h"

namespace {

class OpenedFile {
  public:
    OpenedFile(const std::wstring& path, DWORD access, DWORD disposition = OPEN_EXISTING)
        : handle_(CreateFileW(path.c_str(), access,
                              FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE, nullptr,
                              disposition, FILE_ATTRIBUTE_NORMAL, nullptr)) {}
    OpenedFile(const OpenedFile&) = delete;
    OpenedFile& operator=(const OpenedFile&) = delete;
    ~OpenedFile() { Close(); }

    explicit operator bool() const { return handle_ != INVALID_HANDLE_VALUE; }
    operator HANDLE() const { return handle_; }
    void Close() {
        if (*this) CloseHandle(std::exchange(handle_, INVALID_HANDLE_VALUE));
    }

  private:
    HANDLE handle_;
};

bool IsMissing(DWORD error) {
    return error == ERROR_FILE_NOT_FOUND || error == ERROR_PATH_NOT_FOUND;
}

// The path behind all links; empty when the system can't tell.
std::wstring FinalPath(HANDLE file) {
    std::wstring path(GetFinalPathNameByHandleW(file, nullptr, 0, 0), L'\0');
    path.resize(GetFinalPathNameByHandleW(file, path.data(), static_cast<DWORD>(path.size()), 0));
    return path;
}

bool HasOtherNames(HANDLE file) {
    BY_HANDLE_FILE_INFORMATION information;
    return GetFileInformationByHandle(file, &information) && information.nNumberOfLinks > 1;
}

std::vector<char> Rights(const std::wstring& path) {
    DWORD size = 0;
    GetFileSecurityW(path.c_str(), DACL_SECURITY_INFORMATION, nullptr, 0, &size);
    std::vector<char> rights(size);
    if (!GetFileSecurityW(path.c_str(), DACL_SECURITY_INFORMATION, rights.data(), size, &size))
        rights.clear();
    return rights;
}

// What only a few may read stays theirs.
void TakeOverRights(const std::wstring& from, const std::wstring& to) {
    std::vector<char> rights = Rights(from);
    if (!rights.empty() && rights != Rights(to))
        SetFileSecurityW(to.c_str(), DACL_SECURITY_INFORMATION, rights.data());
}

bool IsFull(DWORD error) {
    constexpr DWORD DiskQuotaExceeded = 1295;  // not every winerror.h has it
    return error == ERROR_DISK_FULL || error == ERROR_HANDLE_DISK_FULL ||
           error == DiskQuotaExceeded;
}

std::wstring NewTemporaryFile() {
    wchar_t folder[MAX_PATH + 1], name[MAX_PATH];
    return GetTempPathW(MAX_PATH, folder) && GetTempFileNameW(folder, L"dvq", 0, name) ? name : L"";
}

// -1 when there is none.
int64_t SizeOf(HANDLE file) {
    LARGE_INTEGER size;
    return GetFileSizeEx(file, &size) ? size.QuadPart : -1;
}

bool MoveTo(HANDLE file, int64_t place) {
    return SetFilePointerEx(file, LARGE_INTEGER{.QuadPart = place}, nullptr, FILE_BEGIN);
}

bool CopyPart(HANDLE from, HANDLE to, int64_t start, int64_t end) {
    std::vector<char> block(1 << 20);
    if (!MoveTo(from, start) || !MoveTo(to, start)) return false;
    while (start < end) {
        const auto size = static_cast<DWORD>(std::min<int64_t>(block.size(), end - start));
        DWORD count, written;
        if (!ReadFile(from, block.data(), size, &count, nullptr) || count == 0) return false;
        if (!WriteFile(to, block.data(), count, &written, nullptr) || written < count) return false;
        start += count;
    }
    return FlushFileBuffers(to);
}

}  // namespace

std::wstring SafeFile::Begin() {
    if (target_.empty() || HostIsDevice(target_.c_str())) return {};
    const HostReplacingTurn turn;
    const DWORD attributes = GetFileAttributesW(target_.c_str());
    const bool isThere = attributes != INVALID_FILE_ATTRIBUTES;
    // What can't be written to can't be replaced either, though the folder would allow it.
    if (isThere && attributes & FILE_ATTRIBUTE_READONLY) return {};
    if (OpenedFile old(target_, GENERIC_WRITE); old) {
        if (GetFileType(old) != FILE_TYPE_DISK) return target_;
        if (std::wstring path = FinalPath(old); !path.empty()) target_ = std::move(path);
    } else if (!IsMissing(GetLastError())) {
        return {};
    } else if (isThere) {
        return target_;  // a link to a file that isn't there yet
    }
    for (int number = 1; number < 1000; ++number) {
        std::wstring beside = target_ + L"." + std::to_wstring(number) + L"~";
        if (OpenedFile(beside, GENERIC_WRITE, CREATE_NEW)) return beside_ = std::move(beside);
        const DWORD error = GetLastError();
        if (IsFull(error)) return {};
        if (error != ERROR_FILE_EXISTS) break;
    }
    return isThere ? beside_ = NewTemporaryFile() : target_;
}

bool SafeFile::PutInPlace() {
    if (beside_.empty()) return true;
    const HostReplacingTurn turn;
    bool canMakeWay = true;
    if (OpenedFile old(target_, GENERIC_WRITE); old) {
        canMakeWay = !HasOtherNames(old);
        old.Close();
        // The new text must have arrived before the old one goes.
        if (!FlushFileBuffers(OpenedFile(beside_, GENERIC_WRITE))) return false;
        TakeOverRights(target_, beside_);
        // It may have gone meanwhile, and no attributes at all would read as every one of them.
        const DWORD attributes = GetFileAttributesW(target_.c_str());
        if (attributes != INVALID_FILE_ATTRIBUTES) SetFileAttributesW(beside_.c_str(), attributes);
    } else if (!IsMissing(GetLastError())) {
        return false;
    }
    if (!canMakeWay || !MoveFileExW(beside_.c_str(), target_.c_str(),
                                    MOVEFILE_REPLACE_EXISTING | MOVEFILE_WRITE_THROUGH))
        return WriteInto();
    beside_.clear();
    return true;
}

bool SafeFile::WriteInto() {
    const OpenedFile whole(beside_, GENERIC_READ), target(target_, GENERIC_WRITE);
    const int64_t before = SizeOf(target), now = SizeOf(whole);
    if (before < 0 || now < 0) return false;
    const auto cutAt = [&](int64_t size) { return MoveTo(target, size) && SetEndOfFile(target); };
    // What is longer than the old text comes first: without room for it that is still whole.
    if (before < now && !CopyPart(whole, target, before, now)) {
        cutAt(before);
        return false;
    }
    if (cutAt(now) && CopyPart(whole, target, 0, std::min(before, now))) return true;
    beside_.clear();  // it stays: the only whole copy may be this one
    return false;
}

SafeFile::~SafeFile() {
    if (!beside_.empty()) DeleteFileW(beside_.c_str());
}
