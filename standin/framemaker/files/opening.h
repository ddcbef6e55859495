// What files hold, and documents made from them.
#pragma once

#include <string>
#include <string_view>

#include "hostkit/calls.h"

namespace framemaker {

enum class FileKind { Document, Book, Xml, Text, Other };
FileKind KindOfFile(const std::string& name, std::string_view bytes);

// An untitled document or book that isn't shown; 0 when the file is damaged.
HostId DocumentFromFile(std::string_view bytes);

}  // namespace framemaker
