// Export: a structured document becomes XML, with a client that hears of each event.
#pragma once

#include <string>

#include "hostkit/calls.h"

namespace framemaker {

bool IsStructured(HostId document);

struct WrittenXml {
    std::string text;        // in UTF-8
    int32_t error = 0;       // of HostErrors: why there is none
    bool mayReplace = true;  // a file that is there already
};
// `application` is also the name of the script that hears of the events; without one that is the
// document's own.
WrittenXml DocumentToXml(HostId document, const std::string& file, const std::string& application);

}  // namespace framemaker
