// Writes a file beside the old one and puts it in place when it is complete, so that a full disk or
// a crash leaves the old text whole. Where no file can be made beside it, or the name is a link, it
// is written directly.
#pragma once

#include <cstdio>
#include <string>
#include <string_view>
#include <vector>

#include "editor/files/file_path.h"

class SafeFile {
  public:
    explicit SafeFile(FilePath target) : target_(std::move(target)) {}
    SafeFile(const SafeFile&) = delete;
    SafeFile& operator=(const SafeFile&) = delete;
    ~SafeFile();  // takes away what was not put in place

    // Null when nothing can be written there. The caller closes it.
    FILE* Open();
    // When everything was written and the stream was closed without an error.
    bool PutInPlace();

  private:
    FilePath target_, beside_;
};

// Whether all that was written to it has arrived: fclose alone doesn't tell.
bool CloseStream(FILE* stream);
bool WriteWholeFile(const FilePath& path, std::string_view text);
// Nothing without the file, or when it can't be read to its end.
bool ReadWholeFile(const FilePath& path, std::string& text);
// The lines that aren't empty, without their ends.
std::vector<std::string> ReadLines(const FilePath& path, size_t most);
