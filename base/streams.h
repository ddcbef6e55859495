// Buffered byte streams over files and blocks of memory: everything that the engine reads and
// writes goes through them. They move bytes as they are; only `ReadLine` knows line ends.
//
// A new file takes the old one's place when the stream is closed (base/safe_file.h): a write that
// fails leaves the old file whole. So the last word on a written file is `Close`.
//
// `Open` takes a path as scripts have it (base/encodings.h), `OpenUtf8` one in UTF-8.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "base/object.h"
#include "base/safe_file.h"

// ---- Reading ----

class InputTextStream : public EObject {
  public:
    InputTextStream(const InputTextStream&) = delete;
    InputTextStream& operator=(const InputTextStream&) = delete;

    // The next byte; 0 at the end, which `AtEnd` then tells from a byte 0.
    uint8_t ReadByte() { return position_ < filled_ || Fill() ? buffer_[position_++] : 0; }
    uint8_t PeekByte() { return position_ < filled_ || Fill() ? buffer_[position_] : 0; }
    // The number of bytes that there were.
    size_t ReadBlock(void* bytes, size_t count);
    // The text up to the next CR, LF or CR LF, without it.
    std::string ReadLine();

    virtual void Close();
    void Rewind() { Seek(textBegin_); }
    void Seek(uint64_t offset);
    // Of a text that has just been opened: passes its byte-order mark; was there one? The text then
    // begins behind it. One in UTF-16 is read as it would be in the engine's encoding.
    bool SkipByteOrderMark();
    // The same for a script. Old ones are in the Windows code page: while the engine runs in UTF-8,
    // they are read as if they were, too.
    void BeginScript();

    // True once a read found nothing left, or when nothing could be opened.
    bool AtEnd() const { return atEnd_; }
    bool IsOpen() const { return open_; }
    uint64_t TotalSize() const { return totalSize_; }
    // What compile messages call the source.
    const char* Name() const { return name_.c_str(); }
    void SetName(const char* text) { name_ = text ? text : ""; }

  protected:
    InputTextStream() = default;
    // Makes the buffer and fills it; 0 or -2801.
    int32_t Start(uint64_t totalSize, uint32_t bufferSize);
    virtual size_t ReadSource(void* bytes, size_t count) = 0;
    virtual void MoveSource(uint64_t offset) = 0;

  private:
    bool Fill();

    std::unique_ptr<uint8_t[]> buffer_;
    size_t bufferSize_ = 0;
    size_t filled_ = 0;
    size_t position_ = 0;
    uint64_t sourceOffset_ = 0;  // of the buffer's end
    uint64_t totalSize_ = 0;
    uint64_t textBegin_ = 0;
    std::optional<std::string> converted_;  // in place of the source, which is in UTF-16
    bool atEnd_ = true;
    bool open_ = false;
    std::string name_;
};

class FileInputTextStream : public InputTextStream {
  public:
    FileInputTextStream() = default;
    ~FileInputTextStream() override { Close(); }
    // 0, -2404 or -2801.
    int32_t Open(const char* path, uint32_t bufferSize);
    int32_t OpenUtf8(const char* path, uint32_t bufferSize);
    int32_t OpenWide(const std::wstring& path, uint32_t bufferSize);
    void Close() override;
    // Why the file could not be opened, or not be read to its end.
    uint32_t SystemError() const { return systemError_; }

  protected:
    size_t ReadSource(void* bytes, size_t count) override;
    void MoveSource(uint64_t offset) override;

  private:
    void* file_ = nullptr;
    uint32_t systemError_ = 0;
};

// Reads a block that somebody else owns.
class MemBufInputTextStream : public InputTextStream {
  public:
    MemBufInputTextStream() = default;
    // 0, or -1 when memory is short.
    int32_t Open(const void* block, size_t size, uint32_t bufferSize);
    // Goes on with the start of another block.
    void SetSource(const void* block, size_t size);

  protected:
    size_t ReadSource(void* bytes, size_t count) override;
    void MoveSource(uint64_t offset) override;

  private:
    std::string_view block_;
    size_t offset_ = 0;
};

// ---- Writing ----

class OutputTextStream {
  public:
    OutputTextStream(const OutputTextStream&) = delete;
    OutputTextStream& operator=(const OutputTextStream&) = delete;
    virtual ~OutputTextStream() = default;

    // The number of bytes taken. After a failure none are.
    size_t WriteBlock(const void* bytes, size_t count);
    size_t WriteString(std::string_view text) { return WriteBlock(text.data(), text.size()); }
    size_t WriteNewline() { return WriteString("\r\n"); }

    // 0, or -2402 when anything since the opening could not be written.
    int32_t Flush();
    virtual int32_t Close();

    bool HasFailed() const { return failed_; }
    bool IsOpen() const { return open_; }
    uint64_t TotalSize() const { return totalSize_; }  // of the file when it was opened

  protected:
    OutputTextStream() = default;
    int32_t Start(uint64_t totalSize, uint32_t bufferSize);
    void Fail() { failed_ = true; }
    virtual size_t WriteTarget(const void* bytes, size_t count) = 0;

  private:
    std::unique_ptr<uint8_t[]> buffer_;
    size_t bufferSize_ = 0;
    size_t pending_ = 0;
    uint64_t totalSize_ = 0;
    bool open_ = false;
    bool failed_ = false;
};

class FileOutputTextStream : public OutputTextStream {
  public:
    FileOutputTextStream() = default;
    // Closes the file; but an exception on its way means that the text is not whole.
    ~FileOutputTextStream() override;
    // 0, -2404 or -2801. Appending needs a file that exists; to one in UTF-16 it is refused with
    // -2402, since the text would come in another encoding.
    int32_t Open(const char* path, uint32_t bufferSize, bool append);
    int32_t OpenUtf8(const char* path, uint32_t bufferSize, bool append);
    int32_t Close() override;

  protected:
    size_t WriteTarget(const void* bytes, size_t count) override;

  private:
    int32_t OpenWide(const std::wstring& path, uint32_t bufferSize, bool append);
    void* OpenNew(const std::wstring& path);

    void* file_ = nullptr;
    std::optional<SafeFile> whole_;  // unless it is appended to
};

// Fills a block that somebody else owns; what does not fit is a failure.
class MemBufOutputTextStream : public OutputTextStream {
  public:
    MemBufOutputTextStream() = default;
    ~MemBufOutputTextStream() override { Close(); }
    // 0, or -1 when memory is short.
    int32_t Open(void* block, size_t size, uint32_t bufferSize);

  protected:
    size_t WriteTarget(const void* bytes, size_t count) override;

  private:
    uint8_t* block_ = nullptr;
    size_t size_ = 0;
    size_t offset_ = 0;
};

inline constexpr char Utf8ByteOrderMark[] = "\xEF\xBB\xBF";
enum class Utf16 { None, LittleEndian, BigEndian };
// By the mark at the start of a stream, which then stands there again.
Utf16 FindUtf16Mark(InputTextStream& stream);
// The rest of a stream in UTF-16, without the mark.
std::wstring ReadUtf16(InputTextStream& stream, Utf16 order);

// A script's text, with a line end when asked: 0, -2404 without a channel, -2402 when it was not
// taken.
int32_t WriteTextToChannel(OutputTextStream* channel, const char* text, bool addNewline);
