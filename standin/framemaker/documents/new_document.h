// Documents without text.
#pragma once

#include "hostkit/calls.h"

namespace framemaker {

// US Letter, one column, margins of an inch.
HostPageLayout UsualPageLayout();

// An open document with a body page, whose text frame begins the main flow, with master, reference
// and hidden pages and with one or more formats of each kind. A document that is read from a file
// brings its own: that begins with OpenNew (objects/open_files.h).
HostId NewDocument(const HostPageLayout& layout);

}  // namespace framemaker
