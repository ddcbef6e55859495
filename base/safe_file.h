// Replaces a file only by a whole one: what is written goes into a file beside it, which takes its
// place when it is complete. So a full disk or a crash leaves the old text, and never nothing.
//
// Behind a link the file that it names is replaced, and the link stays. When a file can be written
// but not replaced, because a program holds it open, because it has other names or because its
// folder refuses new files, the new text is written into it, and the whole new file stays until
// that has succeeded. Where there is no room nothing is written.
#pragma once

#include <string>

class SafeFile {
  public:
    explicit SafeFile(std::wstring path) : target_(std::move(path)) {}
    SafeFile(const SafeFile&) = delete;
    SafeFile& operator=(const SafeFile&) = delete;
    ~SafeFile();  // takes away what was not put in place

    // The file to write, and to close before it is put in place. Empty when nothing can be written.
    std::wstring Begin();
    // When all was written without an error.
    bool PutInPlace();

  private:
    bool WriteInto();

    std::wstring target_, beside_;
};
