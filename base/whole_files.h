// Whole files, read and written at once.
#pragma once

#include <cstdio>
#include <string>
#include <string_view>
#include <vector>

#include "base/file_path.h"
#include "base/safe_file.h"

// Null when nothing can be written there. The caller closes it.
FILE* OpenStream(SafeFile& file);
// Whether all that was written to it has arrived: fclose alone doesn't tell.
bool CloseStream(FILE* stream);
bool WriteWholeFile(const FilePath& path, std::string_view text);
// Nothing without the file, or when it can't be read to its end.
bool ReadWholeFile(const FilePath& path, std::string& text);
// The lines that aren't empty, without their ends.
std::vector<std::string> ReadLines(const FilePath& path, size_t most);
