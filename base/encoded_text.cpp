#include "base/encoded_text.h"

#include <utility>

#include "base/utf8.h"
#include "base/whole_files.h"

namespace {

// By encoding.
constexpr std::string_view Marks[] = {"", "\xFE\xFF", "\xFF\xFE", "\xEF\xBB\xBF", ""};

constexpr bool IsHighSurrogate(uint32_t unit) {
    return unit >= 0xD800 && unit < 0xDC00;
}
constexpr bool IsLowSurrogate(uint32_t unit) {
    return unit >= 0xDC00 && unit < 0xE000;
}

}  // namespace

// ---- Reading ----

std::string_view BomTextReader::Convert(std::string_view block) {
    if (std::exchange(first_, false)) {
        for (int32_t encoding : {BufferEncoding::Utf16BigEndian, BufferEncoding::Utf16LittleEndian,
                                 BufferEncoding::Utf8WithMark}) {
            if (!block.starts_with(Marks[encoding])) continue;
            encoding_ = encoding;
            block.remove_prefix(Marks[encoding].size());
            break;
        }
    }
    if (encoding_ == BufferEncoding::Default || encoding_ == BufferEncoding::Utf8WithMark) {
        return block;
    }

    converted_.clear();
    size_t high = encoding_ == BufferEncoding::Utf16BigEndian ? 0 : 1;
    for (char byte : block) {
        halfUnit_ += byte;
        if (halfUnit_.size() < 2) continue;
        TakeUnit(static_cast<uint16_t>(static_cast<uint8_t>(halfUnit_[high]) << 8 |
                                       static_cast<uint8_t>(halfUnit_[1 - high])));
        halfUnit_.clear();
    }
    return converted_;
}

// Two units make one character above U+FFFF. Half of such a pair stays a character of its own.
void BomTextReader::TakeUnit(uint16_t unit) {
    uint16_t before = std::exchange(highSurrogate_, 0);
    if (before && IsLowSurrogate(unit)) {
        AppendUtf8(converted_, 0x10000 + ((before - 0xD800) << 10) + (unit - 0xDC00));
        return;
    }
    if (before) AppendUtf8(converted_, before);
    if (IsHighSurrogate(unit)) {
        highSurrogate_ = unit;
    } else {
        AppendUtf8(converted_, unit);
    }
}

std::string_view BomTextReader::ConvertRest() {
    converted_.clear();
    if (highSurrogate_) AppendUtf8(converted_, std::exchange(highSurrogate_, 0));
    return converted_;
}

// ---- Writing ----

void BomTextWriter::SetFile(FILE* file) {
    Close();
    file_ = file;
    first_ = true;
    failed_ = false;
}

bool BomTextWriter::WriteBytes(std::string_view bytes) {
    if (!bytes.empty() && fwrite(bytes.data(), 1, bytes.size(), file_) != bytes.size()) {
        failed_ = true;
    }
    return !failed_;
}

bool BomTextWriter::WriteMark() {
    return !std::exchange(first_, false) || WriteBytes(Marks[encoding_]);
}

void BomTextWriter::AppendUnit(std::string& bytes, uint32_t unit) const {
    char high = static_cast<char>(unit >> 8), low = static_cast<char>(unit);
    bool highFirst = encoding_ == BufferEncoding::Utf16BigEndian;
    bytes += highFirst ? high : low;
    bytes += highFirst ? low : high;
}

bool BomTextWriter::Write(std::string_view text) {
    if (!file_ || !WriteMark()) return false;
    if (!IsUtf16()) return WriteBytes(text);

    std::string whole = std::exchange(rest_, {}).append(text), bytes;
    text = whole;
    bytes.reserve(text.size() * 2);
    while (!text.empty()) {
        Utf8Character character = FirstUtf8Character(text);
        if (character.length == 0) {
            rest_ = text;
            break;
        }
        if (character.code >= 0x10000) {
            AppendUnit(bytes, 0xD800 + ((character.code - 0x10000) >> 10));
            AppendUnit(bytes, 0xDC00 + (character.code & 0x3FF));
        } else {
            AppendUnit(bytes, character.code);
        }
        text.remove_prefix(character.length);
    }
    return WriteBytes(bytes);
}

bool BomTextWriter::Close() {
    if (!file_) return true;
    std::string bytes;
    for (char byte : std::exchange(rest_, {})) AppendUnit(bytes, static_cast<uint8_t>(byte));
    WriteMark() && WriteBytes(bytes);
    if (!CloseStream(std::exchange(file_, nullptr))) failed_ = true;
    return !failed_;
}
