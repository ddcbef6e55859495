// Import: XML becomes a structured document, with a client that hears of each event.
#pragma once

#include <string>
#include <string_view>

#include "hostkit/calls.h"

namespace framemaker {

// An untitled document that isn't shown; 0 when the file can't be read or the client cancelled. The
// log says why. `application` is also the name of the script that hears of the events; without one
// the type of the document is.
HostId DocumentFromXml(const std::string& file, std::string_view bytes,
                       const std::string& application);

}  // namespace framemaker
