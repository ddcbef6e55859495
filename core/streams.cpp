#include "core/streams.h"

#include <algorithm>
#include <cstring>
#include <exception>
#include <new>
#include <utility>

#include "core/encodings.h"
#include "core/status.h"
#include "core/strings.h"
#include "core/windows_api.h"
#include "hostkit/files.h"

namespace {

constexpr DWORD ShareAll = FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE;

// Null, not INVALID_HANDLE_VALUE, when it can't be opened.
HANDLE OpenFileHandle(const std::wstring& path, DWORD access, DWORD disposition) {
    if (HostIsDevice(path.c_str())) {
        SetLastError(ERROR_FILE_NOT_FOUND);
        return nullptr;
    }
    HANDLE file = CreateFileW(path.c_str(), access, ShareAll, nullptr, disposition,
                              FILE_ATTRIBUTE_NORMAL, nullptr);
    return file == INVALID_HANDLE_VALUE ? nullptr : file;
}

uint64_t FileSize(HANDLE file) {
    LARGE_INTEGER size;
    return GetFileSizeEx(file, &size) ? size.QuadPart : 0;
}

void CloseFile(void*& file) {
    if (file) CloseHandle(std::exchange(file, nullptr));
}

// An old file that somebody has open can't make way: then its contents are replaced. The new file
// stays when even that fails, since it may be the only whole copy.
bool PutInPlace(const std::wstring& temporary, const std::wstring& path) {
    const HostReplacingTurn turn;
    HANDLE alone = CreateFileW(path.c_str(), GENERIC_READ | DELETE, 0, nullptr, OPEN_EXISTING,
                               FILE_ATTRIBUTE_NORMAL, nullptr);
    if (alone != INVALID_HANDLE_VALUE) {
        CloseHandle(alone);
        // Keeps the old file's rights and attributes.
        if (ReplaceFileW(path.c_str(), temporary.c_str(), nullptr, REPLACEFILE_IGNORE_MERGE_ERRORS,
                         nullptr, nullptr))
            return true;
    }
    return CopyFileW(temporary.c_str(), path.c_str(), FALSE) && DeleteFileW(temporary.c_str());
}

}  // namespace

// ---- Reading ----

int32_t InputTextStream::Start(uint64_t totalSize, uint32_t bufferSize) {
    bufferSize_ = std::max(bufferSize, 1u);
    buffer_.reset(new (std::nothrow) uint8_t[bufferSize_]);
    if (!buffer_) return Status::MemoryFailure;
    totalSize_ = totalSize;
    open_ = true;
    Seek(0);
    return 0;
}

void InputTextStream::Close() {
    buffer_.reset();
    filled_ = position_ = 0;
    sourceOffset_ = totalSize_ = 0;
    atEnd_ = true;
    open_ = false;
}

bool InputTextStream::Fill() {
    filled_ = buffer_ ? ReadSource(buffer_.get(), bufferSize_) : 0;
    position_ = 0;
    sourceOffset_ += filled_;
    atEnd_ = filled_ == 0;
    return !atEnd_;
}

size_t InputTextStream::ReadBlock(void* bytes, size_t count) {
    auto* out = static_cast<uint8_t*>(bytes);
    size_t done = 0;
    while (done < count && (position_ < filled_ || Fill())) {
        size_t part = std::min(count - done, filled_ - position_);
        std::memcpy(out + done, buffer_.get() + position_, part);
        position_ += part;
        done += part;
    }
    return done;
}

std::string InputTextStream::ReadLine() {
    std::string line;
    while (true) {
        char character = static_cast<char>(ReadByte());
        if (atEnd_ || character == '\n') return line;
        if (character == '\r') break;
        line += character;
    }
    if (PeekByte() == '\n') ReadByte();
    return line;
}

void InputTextStream::Seek(uint64_t offset) {
    if (!open_) return;
    MoveSource(offset);
    sourceOffset_ = offset;
    atEnd_ = false;
    Fill();
}

void InputTextStream::Skip(uint64_t count) {
    uint64_t buffered = filled_ - position_;
    if (count < buffered) {
        position_ += count;
    } else {
        Seek(sourceOffset_ + count - buffered);
    }
}

int32_t FileInputTextStream::Open(const char* path, uint32_t bufferSize) {
    return OpenWide(TextToWide(path), bufferSize);
}

int32_t FileInputTextStream::OpenUtf8(const char* path, uint32_t bufferSize) {
    return OpenWide(Utf8ToWide(View(path)), bufferSize);
}

int32_t FileInputTextStream::OpenWide(const std::wstring& path, uint32_t bufferSize) {
    Close();
    file_ = OpenFileHandle(path, GENERIC_READ, OPEN_EXISTING);
    systemError_ = file_ ? 0 : GetLastError();
    // A pipe, or a device by another name: reading from it may never end, too.
    if (file_ && GetFileType(file_) != FILE_TYPE_DISK) {
        CloseFile(file_);
        systemError_ = ERROR_FILE_NOT_FOUND;
    }
    return file_ ? Start(FileSize(file_), bufferSize) : Status::MissingFile;
}

void FileInputTextStream::Close() {
    InputTextStream::Close();
    CloseFile(file_);
}

size_t FileInputTextStream::ReadSource(void* bytes, size_t count) {
    DWORD done = 0;
    return ReadFile(file_, bytes, static_cast<DWORD>(count), &done, nullptr) ? done : 0;
}

void FileInputTextStream::MoveSource(uint64_t offset) {
    LARGE_INTEGER place;
    place.QuadPart = static_cast<LONGLONG>(offset);
    SetFilePointerEx(file_, place, nullptr, FILE_BEGIN);
}

int32_t MemBufInputTextStream::Open(const void* block, size_t size, uint32_t bufferSize) {
    Close();
    block_ = {static_cast<const char*>(block), block ? size : 0};
    return Start(block_.size(), bufferSize) == 0 ? 0 : -1;
}

void MemBufInputTextStream::SetSource(const void* block, size_t size) {
    block_ = {static_cast<const char*>(block), block ? size : 0};
    Rewind();
}

size_t MemBufInputTextStream::ReadSource(void* bytes, size_t count) {
    size_t part = std::min(count, block_.size() - offset_);
    if (part) std::memcpy(bytes, block_.data() + offset_, part);
    offset_ += part;
    return part;
}

void MemBufInputTextStream::MoveSource(uint64_t offset) {
    offset_ = std::min<uint64_t>(offset, block_.size());
}

// ---- Writing ----

int32_t OutputTextStream::Start(uint64_t totalSize, uint32_t bufferSize) {
    bufferSize_ = std::max(bufferSize, 1u);
    buffer_.reset(new (std::nothrow) uint8_t[bufferSize_]);
    failed_ = !buffer_;
    if (failed_) return Status::MemoryFailure;
    totalSize_ = totalSize;
    open_ = true;
    return 0;
}

size_t OutputTextStream::WriteBlock(const void* bytes, size_t count) {
    auto* in = static_cast<const uint8_t*>(bytes);
    size_t done = 0;
    while (open_ && !failed_ && done < count) {
        size_t part = std::min(count - done, bufferSize_ - pending_);
        std::memcpy(buffer_.get() + pending_, in + done, part);
        pending_ += part;
        done += part;
        if (pending_ == bufferSize_) Flush();
    }
    return done;
}

int32_t OutputTextStream::Flush() {
    if (pending_ && WriteTarget(buffer_.get(), pending_) != pending_) failed_ = true;
    pending_ = 0;
    return failed_ ? Status::BadIo : 0;
}

int32_t OutputTextStream::Close() {
    int32_t status = Flush();
    buffer_.reset();
    totalSize_ = 0;
    open_ = failed_ = false;
    return status;
}

FileOutputTextStream::~FileOutputTextStream() {
    if (std::uncaught_exceptions()) Fail();
    Close();
}

int32_t FileOutputTextStream::Open(const char* path, uint32_t bufferSize, bool append) {
    return OpenWide(TextToWide(path), bufferSize, append);
}

int32_t FileOutputTextStream::OpenUtf8(const char* path, uint32_t bufferSize, bool append) {
    return OpenWide(Utf8ToWide(View(path)), bufferSize, append);
}

int32_t FileOutputTextStream::OpenWide(const std::wstring& path, uint32_t bufferSize, bool append) {
    Close();
    path_ = path;
    file_ = OpenTarget(path, append);
    return file_ ? Start(FileSize(file_), bufferSize) : Status::MissingFile;
}

void* FileOutputTextStream::OpenTarget(const std::wstring& path, bool append) {
    const HostReplacingTurn turn;
    if (append) return OpenFileHandle(path, FILE_APPEND_DATA, OPEN_EXISTING);
    // Writing to the old file must be allowed, though nothing is written to it.
    void* old = OpenFileHandle(path, GENERIC_WRITE, OPEN_EXISTING);
    if (!old) return OpenFileHandle(path, GENERIC_WRITE, CREATE_NEW);
    bool isPrecious = GetFileType(old) == FILE_TYPE_DISK && FileSize(old) > 0;
    if (!isPrecious) return old;
    void* beside = OpenBeside(path);
    if (beside) {
        CloseFile(old);
        return beside;
    }
    // A folder where no file can be made: only the file itself can be written.
    SetEndOfFile(old);
    return old;
}

void* FileOutputTextStream::OpenBeside(const std::wstring& path) {
    for (int number = 1; number < 1000; ++number) {
        temporary_ = path + L".~" + std::to_wstring(number);
        if (void* file = OpenFileHandle(temporary_, GENERIC_WRITE, CREATE_NEW)) return file;
        if (GetLastError() != ERROR_FILE_EXISTS) break;
    }
    temporary_.clear();
    return nullptr;
}

int32_t FileOutputTextStream::Close() {
    int32_t status = OutputTextStream::Close();
    if (!file_) return status;
    if (!temporary_.empty() && !FlushFileBuffers(file_)) status = Status::BadIo;
    if (!CloseHandle(std::exchange(file_, nullptr))) status = Status::BadIo;
    if (temporary_.empty()) return status;

    if (status != 0) {
        DeleteFileW(temporary_.c_str());
    } else if (!PutInPlace(temporary_, path_)) {
        status = Status::BadIo;
    }
    temporary_.clear();
    return status;
}

size_t FileOutputTextStream::WriteTarget(const void* bytes, size_t count) {
    DWORD done = 0;
    return WriteFile(file_, bytes, static_cast<DWORD>(count), &done, nullptr) ? done : 0;
}

int32_t MemBufOutputTextStream::Open(void* block, size_t size, uint32_t bufferSize) {
    Close();
    block_ = static_cast<uint8_t*>(block);
    size_ = block ? size : 0;
    offset_ = 0;
    return Start(0, bufferSize) == 0 ? 0 : -1;
}

size_t MemBufOutputTextStream::WriteTarget(const void* bytes, size_t count) {
    size_t part = std::min(count, size_ - offset_);
    if (part) std::memcpy(block_ + offset_, bytes, part);
    offset_ += part;
    return part;
}

bool SkipByteOrderMark(InputTextStream& stream) {
    char start[3];
    if (stream.ReadBlock(start, 3) == 3 && std::memcmp(start, Utf8ByteOrderMark, 3) == 0)
        return true;
    stream.Rewind();
    return false;
}

int32_t WriteTextToChannel(OutputTextStream* channel, const char* text, bool addNewline) {
    if (!channel) return Status::MissingFile;
    channel->WriteString(View(text));
    if (addNewline) channel->WriteNewline();
    return channel->HasFailed() || !channel->IsOpen() ? Status::BadIo : 0;
}
