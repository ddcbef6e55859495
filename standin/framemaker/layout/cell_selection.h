// The cells that are selected in a document.
#pragma once

#include "standin/framemaker/layout/tables.h"

namespace framemaker {

Table* SelectedTable(const Contents& contents);  // null for none
CellRange SelectedRange(const Contents& contents);

}  // namespace framemaker
