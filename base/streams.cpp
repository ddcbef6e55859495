/*
 * Moves bytes between callers and files or memory blocks through one buffer per stream. The base
 * classes keep the buffer and its places; the derived ones supply the raw steps ReadSource,
 * MoveSource and WriteTarget. Reading refills through Fill, which takes its bytes from the source
 * or, once a text was converted, from `converted_`, so readers see no difference. Writing collects
 * bytes until the buffer is full and Flush hands them on; a failure is remembered until Close.
 * SkipByteOrderMark and BeginScript come right after opening and leave the stream at the start of
 * its text.
 */
#include "base/streams.h"

#include <algorithm>
#include <cstring>
#include <exception>
#include <new>
#include <utility>

#include "base/encodings.h"
#include "base/status.h"
#include "base/strings.h"
#include "base/text_settings.h"
#include "base/windows_api.h"
#include "base/windows_text.h"
#include "hostkit/files.h"

namespace {

constexpr DWORD ShareAll = FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE;

// Null, not INVALID_HANDLE_VALUE, when it can't be opened.
HANDLE OpenFileHandle(const std::wstring& path, DWORD access, DWORD disposition) {
    if (HostIsDevice(path.c_str())) {
        // No Windows call has failed here, so the error is set for callers that ask GetLastError
        // after a null.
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

// The handle becomes null in the same step, so closing twice does nothing.
void CloseFile(void*& file) {
    if (file) CloseHandle(std::exchange(file, nullptr));
}

}  // namespace

// ---- Reading ----

int32_t InputTextStream::Start(uint64_t totalSize, uint32_t bufferSize) {
    // With a buffer of 0 bytes Fill would read nothing and take that for the end.
    bufferSize_ = std::max(bufferSize, 1u);
    buffer_.reset(new (std::nothrow) uint8_t[bufferSize_]);
    if (!buffer_) return Status::MemoryFailure;
    totalSize_ = totalSize;
    // Must come before Seek, which does nothing on a closed stream.
    open_ = true;
    Seek(0);
    return 0;
}

// Without a buffer Fill finds nothing, so later reads answer 0. textBegin_ goes back to 0, or the
// next text would start behind this one's mark.
void InputTextStream::Close() {
    buffer_.reset();
    filled_ = position_ = 0;
    sourceOffset_ = totalSize_ = textBegin_ = 0;
    converted_.reset();
    atEnd_ = true;
    open_ = false;
}

// Replaces the whole buffer. With 4000 bytes of buffer and a text of 5000, sourceOffset_ goes to
// 4000, then 5000; the third call gets nothing and sets atEnd_.
bool InputTextStream::Fill() {
    if (converted_) {
        // Seek takes any offset, but std::string::copy throws when it lies behind the end.
        const size_t offset = std::min<uint64_t>(sourceOffset_, converted_->size());
        filled_ = converted_->copy(reinterpret_cast<char*>(buffer_.get()), bufferSize_, offset);
    } else {
        filled_ = buffer_ ? ReadSource(buffer_.get(), bufferSize_) : 0;
    }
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
        // The end also reads as a byte 0, so it is checked before the byte is added. A last line
        // without a line end is still returned.
        if (atEnd_ || character == '\n') return line;
        if (character == '\r') break;
        line += character;
    }
    // Peeking leaves any byte but LF to the next line, and refills the buffer when CR was its last
    // byte.
    if (PeekByte() == '\n') ReadByte();
    return line;
}

void InputTextStream::Seek(uint64_t offset) {
    if (!open_) return;
    // MoveSource places the file or block, sourceOffset_ the converted text; Fill then drops the
    // old buffer. At the end of the text atEnd_ is set here already.
    MoveSource(offset);
    sourceOffset_ = offset;
    atEnd_ = false;
    Fill();
}

bool InputTextStream::SkipByteOrderMark() {
    if (const Utf16 order = FindUtf16Mark(*this); order != Utf16::None) {
        converted_ = WideToText(ReadUtf16(*this, order));
        totalSize_ = converted_->size();
    } else {
        char start[3];
        if (ReadBlock(start, 3) == 3 && std::memcmp(start, Utf8ByteOrderMark, 3) == 0)
            textBegin_ = 3;
    }
    // The tests have used up bytes, and Rewind goes to textBegin_, so it has to follow them.
    Rewind();
    return textBegin_ || converted_;
}

void InputTextStream::BeginScript() {
    SkipByteOrderMark();
    if (converted_ || textSettings.EncodingMode != EncodingModes::Utf8) return;
    std::string text(totalSize_ - textBegin_, '\0');
    text.resize(ReadBlock(text.data(), text.size()));
    converted_ = ReadAsUtf8(text);
    totalSize_ = converted_->size();
    // The converted text was read from behind the mark; a 3 left here would skip its first three
    // bytes.
    textBegin_ = 0;
    Rewind();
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
    // The count never exceeds the buffer's 32-bit size, so the cast loses nothing. To Fill a
    // failed read looks like the end; only SystemError tells them apart.
    if (ReadFile(file_, bytes, static_cast<DWORD>(count), &done, nullptr)) return done;
    systemError_ = GetLastError();
    return 0;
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
    // Refills the buffer from the new block, and brings offset_ within its size before ReadSource
    // subtracts it.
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
    // With a buffer of 0 bytes the loop in WriteBlock would never advance.
    bufferSize_ = std::max(bufferSize, 1u);
    buffer_.reset(new (std::nothrow) uint8_t[bufferSize_]);
    failed_ = !buffer_;
    if (failed_) return Status::MemoryFailure;
    totalSize_ = totalSize;
    open_ = true;
    return 0;
}

// Bytes count as taken once they are in the buffer, so a failed write may show only in HasFailed,
// Flush or Close.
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
    // Emptied after a failure too, while failed_ stays set, so each later Flush answers -2402
    // until the stream is closed.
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
    // Makes Close answer a failure, and so keeps it from putting a half-written text in place.
    if (std::uncaught_exceptions()) Fail();
    try {
        Close();
    } catch (const std::bad_alloc&) {  // the old file stays
    }
}

int32_t FileOutputTextStream::Open(const char* path, uint32_t bufferSize, bool append) {
    return OpenWide(TextToWide(path), bufferSize, append);
}

int32_t FileOutputTextStream::OpenUtf8(const char* path, uint32_t bufferSize, bool append) {
    return OpenWide(Utf8ToWide(View(path)), bufferSize, append);
}

int32_t FileOutputTextStream::OpenWide(const std::wstring& path, uint32_t bufferSize, bool append) {
    Close();
    if (append) {
        FileInputTextStream old;
        if (old.OpenWide(path, 16) == 0 && FindUtf16Mark(old) != Utf16::None) return Status::BadIo;
        old.Close();
        const HostReplacingTurn turn;
        // With this access alone Windows writes at the file's end. whole_ stays empty, so Close
        // has nothing to put in place.
        file_ = OpenFileHandle(path, FILE_APPEND_DATA, OPEN_EXISTING);
    } else {
        file_ = OpenNew(path);
    }
    return file_ ? Start(FileSize(file_), bufferSize) : Status::MissingFile;
}

void* FileOutputTextStream::OpenNew(const std::wstring& path) {
    const std::wstring name = whole_.emplace(path).Begin();
    void* file = name.empty() ? nullptr : OpenFileHandle(name, GENERIC_WRITE, OPEN_ALWAYS);
    // OPEN_ALWAYS keeps the content of a file that is there; cutting at the start, where a new
    // handle stands, empties it.
    if (file) SetEndOfFile(file);
    return file;
}

int32_t FileOutputTextStream::Close() {
    // The order matters: the last bytes need the open handle, and the new file takes its place
    // only after flushing and closing have both succeeded.
    int32_t status = OutputTextStream::Close();
    if (file_ && !CloseHandle(std::exchange(file_, nullptr))) status = Status::BadIo;
    if (whole_ && status == 0 && !whole_->PutInPlace()) status = Status::BadIo;
    whole_.reset();
    return status;
}

size_t FileOutputTextStream::WriteTarget(const void* bytes, size_t count) {
    DWORD done = 0;
    return WriteFile(file_, bytes, static_cast<DWORD>(count), &done, nullptr) ? done : 0;
}

int32_t MemBufOutputTextStream::Open(void* block, size_t size, uint32_t bufferSize) {
    // Flushes what is pending into the old block before block_ names the new one.
    Close();
    block_ = static_cast<uint8_t*>(block);
    size_ = block ? size : 0;
    offset_ = 0;
    return Start(0, bufferSize) == 0 ? 0 : -1;
}

size_t MemBufOutputTextStream::WriteTarget(const void* bytes, size_t count) {
    // With 2 bytes left and 4 to write, 2 are copied and the short answer makes Flush record a
    // failure.
    size_t part = std::min(count, size_ - offset_);
    if (part) std::memcpy(block_ + offset_, bytes, part);
    offset_ += part;
    return part;
}

Utf16 FindUtf16Mark(InputTextStream& stream) {
    // Past the end ReadByte answers 0, so a text shorter than two bytes matches neither mark.
    const uint8_t first = stream.ReadByte(), second = stream.ReadByte();
    stream.Rewind();
    return first == 0xFF && second == 0xFE   ? Utf16::LittleEndian
           : first == 0xFE && second == 0xFF ? Utf16::BigEndian
                                             : Utf16::None;
}

std::wstring ReadUtf16(InputTextStream& stream, Utf16 order) {
    std::wstring text(stream.TotalSize() / sizeof(wchar_t), L'\0');
    // Keeps whole characters only: of 7 bytes, 3 characters.
    text.resize(stream.ReadBlock(text.data(), text.size() * sizeof(wchar_t)) / sizeof(wchar_t));
    if (order == Utf16::BigEndian)
        for (wchar_t& character : text)
            character = static_cast<wchar_t>(__builtin_bswap16(character));
    if (text.starts_with(L'\xFEFF')) text.erase(0, 1);
    return text;
}

int32_t WriteTextToChannel(OutputTextStream* channel, const char* text, bool addNewline) {
    if (!channel) return Status::MissingFile;
    channel->WriteString(View(text));
    if (addNewline) channel->WriteNewline();
    // A closed channel takes nothing without having failed, so both are asked. Success may mean
    // that the text is still in the buffer.
    return channel->HasFailed() || !channel->IsOpen() ? Status::BadIo : 0;
}
