// Whole text files. Inside, a line ends with LF; in a file, with CR LF.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Without a file: nothing, and -2404 or -2801.
std::optional<std::string> ReadTextFile(const char* path, int32_t* status = nullptr);
// 0, -2404, -2801, or -2402 when the text could not be written whole. An old file is then still
// there.
int32_t WriteTextFile(std::string_view text, const char* path, bool append = false);
