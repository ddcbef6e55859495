// What documents and books keep under a name beside their objects: expressions that decide which
// conditional text shows, and a book's conditional settings.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "standin/framemaker/objects/value.h"

namespace framemaker {

struct Conditions {
    std::map<std::string, std::string> expressions;
    std::string active;
    std::map<uint32_t, Value> settings;  // by the code of the parameter
};

}  // namespace framemaker
