// Files, by their names as clients give them.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace framemaker {

// Names without a folder lie beside the file that names them, else in the session's current folder.
std::string FullName(const std::string& name, const std::string& namedBy = {});
// "../pictures/a.png": the other way round, for whole names. On another drive the name stays whole.
std::string NameSeenFrom(const std::string& namedBy, const std::string& name);
bool IsSameFile(const std::string& name, const std::string& other);

bool IsFile(const std::string& name);
std::optional<std::string> ReadWhole(const std::string& name);
// No more than so many bytes; none of a file that can't be read.
std::string ReadBegin(const std::string& name, size_t most);
// Beside the old file, which is replaced when the new one is complete. False leaves it as it was.
bool WriteWhole(const std::string& name, std::string_view bytes);

}  // namespace framemaker
