// The name of a file or folder, as it was given. Its parts are parted by backslashes. One file has
// many names: whoever wants to know whether two are the same asks `SamePathAs`. The empty path
// stands for no file, and every question about one has a harmless answer. Its text is in the
// encoding that the engine runs in (base/text.h).
#pragma once

#include <cstdint>
#include <cstdio>
#include <string>
#include <string_view>
#include <vector>

class FilePath;
using FilePathList = std::vector<FilePath>;

// Another one tells that the file was written since.
struct FileState {
    int64_t time = 0;
    int64_t length = 0;
    bool operator==(const FileState&) const = default;
};

class FilePath {
  public:
    FilePath() = default;
    FilePath(std::string text) : text_(std::move(text)) {}
    FilePath(const char* text) : text_(text ? text : "") {}
    FilePath(const FilePath& directory, const FilePath& name) : FilePath(Join(directory, name)) {}

    // As the system has it. Empty when the encoding lacks one of its characters: what stands in for
    // that would name another file.
    static FilePath FromSystem(std::wstring_view path);

    void Set(std::string text) { text_ = std::move(text); }
    void Set(const FilePath& path) { text_ = path.text_; }
    void Clear() { text_.clear(); }
    const char* AsText() const { return text_.c_str(); }
    const std::string& Text() const { return text_; }
    bool HasPath() const { return !text_.empty(); }

    // ---- Parts ----
    FilePath NamePart() const;
    FilePath StemPart() const;  // the name without its extension
    FilePath ExtensionPart() const;
    FilePath DirectoryPart() const;  // a root keeps its backslash

    // ---- Kinds ----
    // New buffers have a folder as path, or a bare name.
    bool IsUntitled() const;
    bool IsAbsolute() const;
    bool IsRootDirectory() const;
    // Is it the same file? It may be named from the working directory, with "/" or "..", by its
    // short name, and in any case.
    bool SamePathAs(const FilePath& other) const;
    // Patterns between blanks, in lower case: "*.dvq" matches the end of a path, others all of it.
    bool MatchesPatterns(std::string_view patterns) const;

    // ---- Joining ----
    static FilePath Join(const FilePath& directory, const FilePath& name);

    // ---- What the system says ----
    FilePath AbsoluteForm() const;
    void ToLongName();           // as the names are stored
    bool Exists() const;         // and can be read
    int64_t FileLength() const;  // -1 when it can't be read
    // In units of 100 nanoseconds, so that two changes within a second differ. 0: no such file.
    int64_t LastWriteTime() const;
    FileState State() const;  // of no file: as none
    // A linked folder may lead back to one above it.
    bool IsLink() const;
    FILE* OpenStream(const char* mode) const;
    bool Delete() const;
    static FilePath WorkingDirectory();
    bool ChangeWorkingDirectory() const;
    void ListDirectory(FilePathList& directories, FilePathList& files) const;

  private:
    size_t Separator() const;  // the last one
    size_t Dot() const;        // of the extension
    FilePath WholeForm() const;

    std::string text_;
};
