// Taking the selected text or cells out of a document. 0, or the error.
#pragma once

#include "standin/framemaker/layout/tables.h"

namespace framemaker {

int32_t ClearText(Contents& contents, bool keepHidden);
int32_t ClearCells(Contents& contents, Table& table, bool removeThem);
void EmptyCell(Contents& contents, Cell& cell);

}  // namespace framemaker
