/*
 * Hands out a text byte by byte, from memory or from a file. The base class holds a view of the
 * current part and an index into it; when the part is used up, AtEnd gets the next one from Fill,
 * and all reading goes through AtEnd. Seek drops the part before GoTo moves the source.
 */
#include "editor/catalogue/text_stream.h"

#include <algorithm>
#include <utility>

// May replace part_, so a view into the old part is out of date afterwards. An empty part means
// the end.
bool GenInputTextStream::AtEnd() {
    if (index_ < part_.size()) return false;
    part_ = Fill();
    index_ = 0;
    return part_.empty();
}

std::string GenInputTextStream::Read(size_t most) {
    std::string bytes;
    while (bytes.size() < most && !AtEnd()) bytes += GetChar();
    return bytes;
}

std::string GenInputTextStream::ReadString() {
    std::string text;
    while (const char character = GetChar()) text += character;
    return text;
}

std::string GenInputTextStream::ReadLine() {
    std::string line;
    while (!AtEnd()) {
        const char character = GetChar();
        // Peeking fetches the next part if need be, so a pair that is split between two parts
        // still counts as one line end.
        if (character == '\r' && PeekChar() == '\n') GetChar();
        if (character == '\r' || character == '\n') break;
        line += character;
    }
    return line;
}

int32_t GenInputTextStream::ReadInt32() {
    uint32_t value = 0;
    // The bytes 10 27 00 00 (hex) give 0x2710, which is 10000. The cast to uint8_t keeps a byte
    // above 127 from spreading its sign.
    for (int shift = 0; shift < 32; shift += 8)
        value |= uint32_t{static_cast<uint8_t>(GetChar())} << shift;
    return static_cast<int32_t>(value);
}

void GenInputTextStream::Skip(size_t bytes) {
    while (bytes && !AtEnd()) {
        const size_t step = std::min(bytes, part_.size() - index_);
        index_ += step;
        bytes -= step;
    }
}

void GenInputTextStream::Seek(size_t offset) {
    part_ = {};
    index_ = 0;
    GoTo(offset);
}

// ---- Memory ----

std::string_view GenMemBufInputTextStream::Fill() {
    // The whole text is one part; the second call finds nothing left and so reports the end.
    return std::exchange(rest_, {});
}
void GenMemBufInputTextStream::GoTo(size_t offset) {
    // substr throws when the offset lies behind the end.
    rest_ = text_.substr(std::min(offset, text_.size()));
}

// ---- Files ----

GenFileInputTextStream::GenFileInputTextStream(const FilePath& path, size_t capacity)
    : file_(path.OpenStream("rb")), buffer_(capacity, '\0') {}

std::string_view GenFileInputTextStream::Fill() {
    return {buffer_.data(), file_ ? fread(buffer_.data(), 1, buffer_.size(), file_.get()) : 0};
}
void GenFileInputTextStream::GoTo(size_t offset) {
    if (file_) _fseeki64(file_.get(), static_cast<int64_t>(offset), SEEK_SET);
}
