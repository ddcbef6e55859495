#include "base/file_path.h"

#include <io.h>

#include <algorithm>
#include <cstring>

#include "base/ascii_case.h"
#include "base/encodings.h"
#include "base/text.h"
#include "base/windows_api.h"
#include "hostkit/files.h"

namespace {

constexpr size_t None = std::string::npos;

std::wstring Wide(const FilePath& path) {
    return TextToWide(path.AsText());
}

int64_t Joined(DWORD high, DWORD low) {
    return int64_t{high} << 32 | low;
}

bool IsOnDisk(FILE* stream) {
    return GetFileType(reinterpret_cast<HANDLE>(_get_osfhandle(_fileno(stream)))) == FILE_TYPE_DISK;
}

// Calls a function of the system that tells how much room its text needs.
template <class Call>
FilePath SystemPath(Call call) {
    std::wstring text(MAX_PATH, L'\0');
    for (;;) {
        DWORD length = call(text.data(), static_cast<DWORD>(text.size()));
        bool fits = length <= text.size();
        text.resize(length);
        if (fits) return FilePath::FromSystem(text);
    }
}

}  // namespace

FilePath FilePath::FromSystem(std::wstring_view path) {
    std::string text = WideToText(path);
    return TextToWide(text.c_str()) == path ? std::move(text) : std::string();
}

// The second byte of a character can look like a backslash.
size_t FilePath::Separator() const {
    size_t last = None;
    for (const char* at = AsText(); *at; at = GetNextChar(at)) {
        if (*at == '\\') last = at - AsText();
    }
    return last;
}

size_t FilePath::Dot() const {
    size_t dot = text_.rfind('.'), separator = Separator();
    return dot == None || (separator != None && dot < separator) ? None : dot;
}

FilePath FilePath::NamePart() const {
    return text_.substr(Separator() + 1);
}

FilePath FilePath::StemPart() const {
    size_t start = Separator() + 1, dot = Dot();
    return text_.substr(start, dot == None ? None : dot - start);
}

FilePath FilePath::ExtensionPart() const {
    size_t dot = Dot();
    return dot == None ? std::string() : text_.substr(dot + 1);
}

FilePath FilePath::DirectoryPart() const {
    if (IsRootDirectory()) return *this;
    size_t separator = Separator();
    if (separator == None) return {};
    return text_.substr(0, std::max<size_t>(separator, 3));
}

bool FilePath::IsUntitled() const {
    size_t separator = Separator();
    return separator == None || separator + 1 == text_.size();
}

bool FilePath::IsAbsolute() const {
    return text_.starts_with('\\') || (text_.size() > 1 && text_[1] == ':');
}

bool FilePath::IsRootDirectory() const {
    return text_.size() == 3 && text_.ends_with(":\\");
}

bool FilePath::SamePathAs(const FilePath& other) const {
    if (text_ == other.text_) return true;
    const std::wstring name = Wide(WholeForm()), otherName = Wide(other.WholeForm());
    return CompareStringOrdinal(name.c_str(), -1, otherName.c_str(), -1, TRUE) == CSTR_EQUAL;
}

bool FilePath::MatchesPatterns(std::string_view patterns) const {
    std::string path = AsciiLower(text_);
    while (!patterns.empty()) {
        size_t end = std::min(patterns.find(' '), patterns.size());
        std::string_view pattern = patterns.substr(0, end);
        patterns.remove_prefix(std::min(end + 1, patterns.size()));
        if (pattern.starts_with('*') ? path.ends_with(pattern.substr(1))
                                     : !pattern.empty() && path == AsciiLower(pattern)) {
            return true;
        }
    }
    return false;
}

FilePath FilePath::Join(const FilePath& directory, const FilePath& name) {
    if (name.IsAbsolute() || !directory.HasPath()) return name;
    bool separated = directory.Separator() == directory.text_.size() - 1;
    return directory.text_ + (separated ? "" : "\\") + name.text_;
}

FilePath FilePath::AbsoluteForm() const {
    if (!HasPath()) return {};
    const FilePath whole = SystemPath([path = Wide(*this)](wchar_t* text, DWORD size) {
        return GetFullPathNameW(path.c_str(), size, text, nullptr);
    });
    return whole.HasPath() ? whole : *this;
}

// Every short name has a "~", and asking the system about it takes longer than all the rest.
FilePath FilePath::WholeForm() const {
    FilePath whole = AbsoluteForm();
    if (whole.text_.find('~') != None) whole.ToLongName();
    return whole;
}

void FilePath::ToLongName() {
    const std::wstring path = Wide(*this);
    // As a pattern it would find some other file.
    if (path.find_first_of(L"*?<>\"") != path.npos) return;
    const FilePath whole = SystemPath(
        [&path](wchar_t* text, DWORD size) { return GetLongPathNameW(path.c_str(), text, size); });
    if (whole.HasPath()) {
        *this = whole;
        return;
    }
    WIN32_FIND_DATAW found;
    HANDLE search = FindFirstFileW(path.c_str(), &found);
    if (search == INVALID_HANDLE_VALUE) return;
    FindClose(search);
    if (const FilePath name = FromSystem(found.cFileName); name.HasPath())
        *this = Join(DirectoryPart(), name);
}

bool FilePath::Exists() const {
    FILE* stream = OpenStream("rb");
    if (stream) fclose(stream);
    return stream != nullptr;
}

int64_t FilePath::FileLength() const {
    FILE* stream = OpenStream("rb");
    if (!stream) return -1;
    int64_t length = _filelengthi64(_fileno(stream));
    fclose(stream);
    return length;
}

int64_t FilePath::LastWriteTime() const {
    if (IsUntitled()) return 0;
    constexpr DWORD Share = FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE;
    const HANDLE file = CreateFileW(Wide(*this).c_str(), FILE_READ_ATTRIBUTES, Share, nullptr,
                                    OPEN_EXISTING, FILE_FLAG_BACKUP_SEMANTICS, nullptr);
    if (file == INVALID_HANDLE_VALUE) return 0;
    FILETIME written{};
    GetFileTime(file, nullptr, nullptr, &written);
    CloseHandle(file);
    return Joined(written.dwHighDateTime, written.dwLowDateTime);
}

// Takes a tenth of the time that opening the file takes. Of a link it would tell about the link.
FileState FilePath::State() const {
    WIN32_FILE_ATTRIBUTE_DATA found;
    if (!GetFileAttributesExW(Wide(*this).c_str(), GetFileExInfoStandard, &found)) return {};
    if (found.dwFileAttributes & FILE_ATTRIBUTE_REPARSE_POINT)
        return {LastWriteTime(), FileLength()};
    return {Joined(found.ftLastWriteTime.dwHighDateTime, found.ftLastWriteTime.dwLowDateTime),
            Joined(found.nFileSizeHigh, found.nFileSizeLow)};
}

bool FilePath::IsLink() const {
    DWORD attributes = GetFileAttributesW(Wide(*this).c_str());
    return attributes != INVALID_FILE_ATTRIBUTES && (attributes & FILE_ATTRIBUTE_REPARSE_POINT);
}

FILE* FilePath::OpenStream(const char* mode) const {
    const std::wstring path = Wide(*this);
    if (!HasPath() || HostIsDevice(path.c_str())) return nullptr;
    FILE* stream = _wfopen(path.c_str(), std::wstring(mode, mode + strlen(mode)).c_str());
    // A pipe, or a device by another name: reading from it may never end, too.
    if (!stream || *mode != 'r' || IsOnDisk(stream)) return stream;
    fclose(stream);
    return nullptr;
}

bool FilePath::Delete() const {
    return HasPath() && _wremove(Wide(*this).c_str()) == 0;
}

FilePath FilePath::WorkingDirectory() {
    const FilePath path =
        SystemPath([](wchar_t* text, DWORD size) { return GetCurrentDirectoryW(size, text); });
    const std::string& text = path.Text();
    return text.ends_with('\\') ? text.substr(0, text.size() - 1) : text;
}

bool FilePath::ChangeWorkingDirectory() const {
    return SetCurrentDirectoryW(Wide(*this).c_str());
}

void FilePath::ListDirectory(FilePathList& directories, FilePathList& files) const {
    WIN32_FIND_DATAW entry;
    HANDLE search = FindFirstFileW(Wide(Join(*this, "*.*")).c_str(), &entry);
    if (search == INVALID_HANDLE_VALUE) return;
    do {
        const FilePath name = FromSystem(entry.cFileName);
        if (!name.HasPath() || name.Text() == "." || name.Text() == "..") continue;
        bool isDirectory = entry.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY;
        (isDirectory ? directories : files).push_back(Join(*this, name));
    } while (FindNextFileW(search, &entry));
    FindClose(search);
}
