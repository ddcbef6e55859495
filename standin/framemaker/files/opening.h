// What files hold, documents made from them, and which of them are open.
#pragma once

#include <string>
#include <string_view>

#include "hostkit/calls.h"

namespace framemaker {

enum class FileKind { Document, Book, Xml, Text, Other };
FileKind KindOfFile(const std::string& name, std::string_view bytes);

// The open document or book of that name; 0 without one.
HostId FindOpenFile(const std::string& name);

// An untitled document or book that isn't shown; 0, with the error word set, when the file is
// damaged or a client has stopped its import. `application` is for XML.
HostId DocumentFromFile(const std::string& name, std::string_view bytes,
                        const std::string& application);

}  // namespace framemaker
