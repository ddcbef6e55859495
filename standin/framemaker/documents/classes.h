// Objects of any type, for whoever makes them without knowing more: copies, and documents that are
// read from a file.
#pragma once

#include <memory>

#include "standin/framemaker/objects/object.h"

namespace framemaker {

// Of the class that its type needs; it is in no document yet.
std::unique_ptr<Object> MakeObject(HostId id);

}  // namespace framemaker
