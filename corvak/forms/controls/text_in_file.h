// The text of a field in a file.
//
// Scripts in UTF-8 meet files of every kind: in UTF-16, which has a mark, and old ones in the
// Windows code page, which hold bytes that aren't valid UTF-8. What is saved to such a file keeps
// its encoding while that has all the letters. For scripts in another encoding every file is in
// theirs.
#pragma once

#include <cstdint>
#include <string>

namespace corvak {

class TextFile {
  public:
    // Every line end becomes LF.
    int32_t Read(const std::string& fileName, std::string& text);
    // As it stands. A file that can't be written whole stays what it was.
    int32_t Write(const std::string& text, const std::string& fileName, bool append);

    enum class Encoding { OfScripts, WindowsCodePage, Utf8WithMark, Utf16, Utf16BigEndian };

  private:
    // Of the file that was read last.
    std::wstring fullPath_;
    Encoding encoding_ = Encoding::OfScripts;
};

}  // namespace corvak
