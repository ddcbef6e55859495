// Whole texts in files, in the encoding of scripts.
#pragma once

#include <cstdint>
#include <string>

namespace corvak {

// Every line end becomes LF.
int32_t ReadText(const std::string& fileName, std::string& text);
// As it stands. A file that can't be written whole stays what it was.
int32_t WriteText(const std::string& text, const std::string& fileName, bool append);

}  // namespace corvak
