// What a document or book holds: its objects, and what is no object.
#pragma once

#include "standin/framemaker/books/conditions.h"
#include "standin/framemaker/documents/selection.h"
#include "standin/framemaker/objects/object.h"

namespace framemaker {

struct Contents : ObjectSpace {
    explicit Contents(Object& file) : file(file) {}

    Object& file;  // the document or book
    Selection selection;
    Conditions conditions;
};

}  // namespace framemaker
