// Looks for a text in all files below a folder, and tells every line that has it as
// "path:number:line". It runs beside the user interface and knows none of it.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "base/file_path.h"

namespace SearchFlag {
inline constexpr uint32_t WholeWord = 1;
inline constexpr uint32_t MatchCase = 2;
inline constexpr uint32_t DotDirectories = 8;  // whose names begin with a dot
inline constexpr uint32_t BinaryFiles = 16;
}  // namespace SearchFlag

// "wcdb": whole word, case, folders whose names begin with a dot, binary files; any other character
// in a letter's place leaves that off.
uint32_t SearchFlagsFromLetters(std::string_view letters);

struct FileSearch {
    std::string text;       // UTF-8
    uint32_t codePage = 0;  // of lines that aren't UTF-8; when that is UTF-8, the one of Windows
    std::string fileTypes;  // patterns between blanks, in lower case: "*.dvq *.txt"
    uint32_t flags = 0;
    // Gets the lines that were found in the files of one folder, each with its line end.
    std::function<void(const std::string&)> found;
    // Asked before every file and folder; may be empty.
    std::function<bool()> stopped;
};

void SearchDirectory(const FileSearch& search, const FilePath& directory);
