// What a document or book holds: its objects, and what is no object.
#pragma once

#include "standin/framemaker/books/conditions.h"
#include "standin/framemaker/objects/object.h"

namespace framemaker {

struct Contents : ObjectSpace {
    Conditions conditions;
};

}  // namespace framemaker
