/*
 * Writes files by way of a new one beside the target, which is then moved over it, and reads whole
 * files. A writer calls Open, writes, closes the stream and only then calls PutInPlace. The path
 * of the new file is what the steps share: while it is set, the destructor deletes that file, and
 * when it is empty the target was written directly or the move is done.
 */
#include "editor/files/safe_file.h"

#include <fcntl.h>
#include <io.h>
#include <sys/stat.h>

#include <algorithm>
#include <cerrno>
#include <utility>

#include "core/encodings.h"
#include "core/format.h"
#include "core/windows_api.h"
#include "hostkit/files.h"

namespace {

std::wstring Wide(const FilePath& path) {
    return TextToWide(path.AsText());
}

DWORD Attributes(const FilePath& path) {
    const DWORD attributes = GetFileAttributesW(Wide(path).c_str());
    // Zero stands for no file, so a new target passes the tests in Open.
    return attributes == INVALID_FILE_ATTRIBUTES ? 0 : attributes;
}

// Null, with the reason in errno, also when there is such a file already.
FILE* CreateFileBeside(const FilePath& path) {
    // _O_EXCL makes an existing file fail with EEXIST, so no other file is overwritten.
    const int file = _wopen(Wide(path).c_str(), _O_CREAT | _O_EXCL | _O_WRONLY | _O_BINARY,
                            _S_IREAD | _S_IWRITE);
    if (file < 0) return nullptr;
    FILE* stream = _fdopen(file, "wb");
    if (!stream) _close(file);
    return stream;
}

}  // namespace

FILE* SafeFile::Open() {
    if (HostIsDevice(Wide(target_).c_str())) return nullptr;
    const DWORD attributes = Attributes(target_);
    if (attributes & (FILE_ATTRIBUTE_READONLY | FILE_ATTRIBUTE_DIRECTORY)) return nullptr;
    // Moving a file over a link would replace the link and not what it points to, so a link is
    // written through.
    if (!(attributes & FILE_ATTRIBUTE_REPARSE_POINT)) {
        for (int number = 1; number < 1000; ++number) {
            FilePath beside = target_.Text() + FormatText(".%d~", number);
            if (FILE* file = CreateFileBeside(beside)) {
                beside_ = std::move(beside);
                return file;
            }
            // For "a.txt" the names are "a.txt.1~", "a.txt.2~" and so on. Only a name in use is
            // worth another number; any other error leads to writing directly.
            if (errno != EEXIST) break;
        }
    }
    return target_.OpenStream("wb");
}

bool SafeFile::PutInPlace() {
    if (!beside_.HasPath()) return true;
    const HostReplacingTurn turn;
    // What can't be written to can't be replaced either, though the folder would allow it.
    if (const DWORD attributes = Attributes(target_)) {
        // "r+b" asks for the right to write but keeps the contents, where "wb" would empty the old
        // file.
        FILE* writable = target_.OpenStream("r+b");
        if (!writable) return false;
        fclose(writable);
        SetFileAttributesW(Wide(beside_).c_str(), attributes);
    }
    if (!MoveFileExW(Wide(beside_).c_str(), Wide(target_).c_str(),
                     MOVEFILE_REPLACE_EXISTING | MOVEFILE_WRITE_THROUGH))
        return false;
    // Forgetting the path leaves the destructor nothing to delete. After a failed move it stays
    // set, and the new file goes while the old one remains.
    beside_.Clear();
    return true;
}

SafeFile::~SafeFile() {
    beside_.Delete();
}

bool CloseStream(FILE* stream) {
    // The error state has to be read before fclose, after which the stream is gone.
    const bool isWhole = fflush(stream) == 0 && !ferror(stream);
    return fclose(stream) == 0 && isWhole;
}

bool WriteWholeFile(const FilePath& path, std::string_view text) {
    SafeFile safe(path);
    FILE* file = safe.Open();
    if (!file) return false;
    const bool written = fwrite(text.data(), 1, text.size(), file) == text.size();
    // The stream is closed even when writing failed, and the file is put in place only when both
    // went well.
    return CloseStream(file) && written && safe.PutInPlace();
}

bool ReadWholeFile(const FilePath& path, std::string& text) {
    FILE* file = path.OpenStream("rb");
    if (!file) return false;
    text.clear();
    std::string block(0x20000, '\0');
    while (const size_t length = fread(block.data(), 1, block.size(), file))
        text.append(block, 0, length);
    // fread gives 0 at the end and on an error alike; only ferror tells them apart. After an error
    // the text holds what was read so far.
    const bool whole = !ferror(file);
    fclose(file);
    return whole;
}

std::vector<std::string> ReadLines(const FilePath& path, size_t most) {
    std::string text;
    std::vector<std::string> lines;
    if (!ReadWholeFile(path, text)) return lines;
    for (size_t start = 0; start < text.size() && lines.size() < most;) {
        // In "a\r\nb" the "\n" behind "\r" makes an empty line, which is skipped. A last line
        // without an end runs to the end of the text.
        const size_t end = std::min(text.find_first_of("\r\n", start), text.size());
        if (end > start) lines.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    return lines;
}
