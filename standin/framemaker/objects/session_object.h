// What the session says about itself: id 0. Which files are open is told by open_files.h.
#pragma once

#include "standin/framemaker/objects/object.h"

namespace framemaker {

struct SelfObject : Object {
    SelfObject();
};

}  // namespace framemaker
