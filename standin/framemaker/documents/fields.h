// Variables and cross-references: text that the host makes from a format. Nobody types into it.
#pragma once

#include "standin/framemaker/documents/text.h"

namespace framemaker {

// Puts the text in that belongs there now.
void RefreshField(Contents& contents, Anchored& field);

// The place itself or, inside of a field, the one before or after the field.
Place BeforeField(Place place);
Place AfterField(Place place);

}  // namespace framemaker
