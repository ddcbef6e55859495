// The formats, colours, variables and marker types that a new document begins with.
#pragma once

#include "standin/framemaker/objects/contents.h"

namespace framemaker {

void FillCatalogues(Contents& contents);

}  // namespace framemaker
