// Files in other encodings, for an editor that keeps bytes: UTF-8, or a Windows code page. These
// two stand between it and the file, a block at a time, and whatever a file held goes back into it
// unchanged, halves of characters included.
#pragma once

#include <cstdint>
#include <cstdio>
#include <string>
#include <string_view>

namespace BufferEncoding {
inline constexpr int32_t Default = 0;  // bytes as they are
inline constexpr int32_t Utf16BigEndian = 1;
inline constexpr int32_t Utf16LittleEndian = 2;
inline constexpr int32_t Utf8WithMark = 3;
inline constexpr int32_t Utf8ByCookie = 4;     // without a mark, or named in the text
inline constexpr int32_t WindowsCodePage = 5;  // of old files, while the default is UTF-8
}  // namespace BufferEncoding

class BomTextReader {
  public:
    // The text of the next block; it stands until the next call. The first block tells the encoding
    // by its byte-order mark.
    std::string_view Convert(std::string_view block);
    // What the last block ended in the middle of.
    std::string_view ConvertRest();
    int32_t DetectedEncoding() const { return encoding_; }

  private:
    void TakeUnit(uint16_t unit);

    int32_t encoding_ = BufferEncoding::Default;
    bool first_ = true;
    // Half a unit and half a pair of units, at the end of a block.
    std::string halfUnit_;
    uint16_t highSurrogate_ = 0;
    std::string converted_;
};

// Owns its file.
class BomTextWriter {
  public:
    BomTextWriter() = default;
    BomTextWriter(const BomTextWriter&) = delete;
    BomTextWriter& operator=(const BomTextWriter&) = delete;
    ~BomTextWriter() { Close(); }

    void SetEncoding(int32_t encoding) { encoding_ = encoding; }
    void SetFile(FILE* file);
    bool Write(std::string_view text);
    // False when anything could not be written; the text may have been waiting until now. An empty
    // text still gets its mark.
    bool Close();

  private:
    bool WriteMark();
    bool WriteBytes(std::string_view bytes);
    bool IsUtf16() const {
        return encoding_ == BufferEncoding::Utf16BigEndian ||
               encoding_ == BufferEncoding::Utf16LittleEndian;
    }
    void AppendUnit(std::string& bytes, uint32_t unit) const;

    int32_t encoding_ = BufferEncoding::Default;
    FILE* file_ = nullptr;
    bool first_ = true, failed_ = false;
    std::string rest_;  // the last block ended in the middle of a character
};
