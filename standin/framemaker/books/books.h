// Books: their components, which stand in a tree of files and folders.
#pragma once

#include "standin/framemaker/objects/object.h"

namespace framemaker {

// After `previous`, or first. 0, with the error word set, when that can't be.
HostId NewComponent(HostId book, HostId previous);

}  // namespace framemaker
