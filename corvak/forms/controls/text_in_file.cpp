#include "corvak/forms/controls/text_in_file.h"

#include <optional>
#include <utility>

#include "base/encodings.h"
#include "base/status.h"
#include "base/streams.h"
#include "base/windows_api.h"
#include "base/windows_text.h"
#include "corvak/iface/callbacks.h"

namespace corvak {

using Encoding = TextFile::Encoding;

static constexpr uint32_t bufferSize = 4000;

static std::wstring FullPath(const std::wstring& path) {
    std::wstring full(GetFullPathNameW(path.c_str(), 0, nullptr, nullptr), 0);
    full.resize(
        GetFullPathNameW(path.c_str(), static_cast<DWORD>(full.size()), full.data(), nullptr));
    return full;
}

// ---- Encodings ----

static int32_t Decode(const std::wstring& path, std::string& text, Encoding& encoding) {
    FileInputTextStream file;
    if (const int32_t status = file.OpenWide(path, bufferSize)) return status;
    const bool isUtf8 = GetSessionEncoding() == HostEncoding::Utf8;
    const Utf16 order = isUtf8 ? FindUtf16Mark(file) : Utf16::None;
    if (order != Utf16::None) {
        text = WideToUtf8(ReadUtf16(file, order));
        encoding = order == Utf16::BigEndian ? Encoding::Utf16BigEndian : Encoding::Utf16;
        return file.SystemError() ? Status::BadIo : 0;
    }
    const bool hasMark = file.SkipByteOrderMark();
    std::string bytes(file.TotalSize(), 0);
    bytes.resize(file.ReadBlock(bytes.data(), bytes.size()));
    text = isUtf8 ? ReadAsUtf8(bytes) : bytes;
    // A file of both encodings becomes UTF-8.
    const bool isOld = text != bytes && InWindowsCodePage(text) == bytes;
    encoding = isUtf8 && hasMark ? Encoding::Utf8WithMark
               : isOld           ? Encoding::WindowsCodePage
                                 : Encoding::OfScripts;
    return file.SystemError() ? Status::BadIo : 0;
}

static std::string InUtf16(const std::string& text, bool bigEndian) {
    std::wstring wide = L'\xFEFF' + Utf8ToWide(text);
    if (bigEndian)
        for (wchar_t& unit : wide) unit = static_cast<wchar_t>(__builtin_bswap16(unit));
    return {reinterpret_cast<const char*>(wide.data()), wide.size() * sizeof(wchar_t)};
}

// A letter that the code page lacks makes the whole text UTF-8.
static std::string Encode(const std::string& text, Encoding& encoding) {
    if (encoding == Encoding::WindowsCodePage) {
        if (const auto bytes = InWindowsCodePage(text)) return *bytes;
        encoding = Encoding::OfScripts;
    }
    if (encoding == Encoding::OfScripts) return text;
    if (encoding == Encoding::Utf8WithMark) return Utf8ByteOrderMark + text;
    return InUtf16(text, encoding == Encoding::Utf16BigEndian);
}

// For the end of a file. Nothing when the whole of it has to be written anew.
static std::optional<std::string> EncodeRest(const std::string& text, Encoding encoding) {
    if (encoding == Encoding::WindowsCodePage) return InWindowsCodePage(text);
    if (encoding == Encoding::Utf16 || encoding == Encoding::Utf16BigEndian) return {};
    return text;
}

// ---- Files ----

static int32_t WriteBytes(const std::string& bytes, const std::wstring& path, bool append) {
    FileOutputTextStream file;
    if (const int32_t status = file.OpenUtf8(WideToUtf8(path).c_str(), bufferSize, append))
        return status;
    file.WriteString(bytes);
    return file.Close();
}

// A text ends at a 0 for everybody else. What follows there must not be lost: it may be all, in
// UTF-16 without a mark.
static std::string ForField(std::string text) {
    std::erase(text, '\0');
    std::string changed;
    changed.reserve(text.size());
    for (size_t place = 0; place < text.size(); ++place) {
        const bool isReturn = text[place] == '\r';
        if (!isReturn || place + 1 == text.size() || text[place + 1] != '\n')
            changed += isReturn ? '\n' : text[place];
    }
    return changed;
}

int32_t TextFile::Read(const std::string& fileName, std::string& text) {
    const std::wstring path = TextToWide(fileName);
    std::string read;
    Encoding encoding{};
    if (const int32_t status = Decode(path, read, encoding)) return status;
    text = ForField(std::move(read));
    fullPath_ = FullPath(path);
    encoding_ = encoding;
    return 0;
}

int32_t TextFile::Write(const std::string& text, const std::string& fileName, bool append) {
    const std::wstring path = TextToWide(fileName);
    const bool isKnown =
        CompareStringOrdinal(FullPath(path).c_str(), -1, fullPath_.c_str(), -1, true) == CSTR_EQUAL;
    Encoding ofNew = Encoding::OfScripts;
    Encoding& encoding = isKnown ? encoding_ : ofNew;
    std::string former;
    if (append && GetFileAttributesW(path.c_str()) != INVALID_FILE_ATTRIBUTES) {
        if (const int32_t status = Decode(path, former, encoding)) return status;
        // Other programs may write to the end of the file, too.
        if (const auto bytes = EncodeRest(text, encoding)) return WriteBytes(*bytes, path, true);
    }
    return WriteBytes(Encode(former + text, encoding), path, false);
}

}  // namespace corvak
