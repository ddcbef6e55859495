// Paragraphs and tables that somebody has changed: they differ from the formats that they are named
// after.
#pragma once

#include "standin/framemaker/documents/text.h"

namespace framemaker {

bool HasOverride(const Contents& contents, const Object& paragraphOrTable);

}  // namespace framemaker
