// What the session says about itself: id 0. Which files are open is told by open_files.h.
#pragma once

#include "standin/framemaker/objects/object.h"

namespace framemaker {

struct SelfObject : Object {
    SelfObject();
    // The encoding of all texts at the border to the client, by its name.
    void SetEncoding(const char* name);
};

}  // namespace framemaker
