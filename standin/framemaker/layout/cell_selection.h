// The selected cells of a document: a rectangle in one table. A document has selected cells or a
// text selection, never both.
#pragma once

#include "standin/framemaker/layout/tables.h"

namespace framemaker {

Table* SelectedTable(const Contents& contents);  // null for none
CellRange SelectedRange(const Contents& contents, const Table& table);
void SelectNoCells(Contents& contents);

}  // namespace framemaker
