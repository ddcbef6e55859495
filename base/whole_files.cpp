/*
 * Reads and writes whole files as bytes, so line ends stay as they are. Writing goes to a stream
 * from a SafeFile first, and PutInPlace follows once all has arrived.
 */
#include "base/whole_files.h"

#include <algorithm>
#include <memory>

#include "base/encodings.h"

FILE* OpenStream(SafeFile& file) {
    const std::wstring name = file.Begin();
    return name.empty() ? nullptr : _wfopen(name.c_str(), L"wb");
}

bool CloseStream(FILE* stream) {
    // Asked before fclose, after which the stream is gone; fclose runs even if this fails.
    const bool isWhole = fflush(stream) == 0 && !ferror(stream);
    return fclose(stream) == 0 && isWhole;
}

bool WriteWholeFile(const FilePath& path, std::string_view text) {
    SafeFile safe(TextToWide(path.AsText()));
    FILE* file = OpenStream(safe);
    if (!file) return false;
    const bool written = fwrite(text.data(), 1, text.size(), file) == text.size();
    // Closing comes first, so that a short write doesn't leave the stream open.
    return CloseStream(file) && written && safe.PutInPlace();
}

bool ReadWholeFile(const FilePath& path, std::string& text) {
    const std::unique_ptr<FILE, int (*)(FILE*)> file(path.OpenStream("rb"), fclose);
    if (!file) return false;
    text.clear();
    std::string block(0x20000, '\0');
    while (const size_t length = fread(block.data(), 1, block.size(), file.get()))
        text.append(block, 0, length);
    // The loop ends alike at the end of the file and after an error.
    return !ferror(file.get());
}

std::vector<std::string> ReadLines(const FilePath& path, size_t most) {
    std::string text;
    std::vector<std::string> lines;
    if (!ReadWholeFile(path, text)) return lines;
    for (size_t start = 0; start < text.size() && lines.size() < most;) {
        const size_t end = std::min(text.find_first_of("\r\n", start), text.size());
        // Drops empty lines, and with them the nothing between CR and LF.
        if (end > start) lines.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    return lines;
}
