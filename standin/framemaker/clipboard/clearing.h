// Taking the selected text or cells out of a document.
#pragma once

#include "standin/framemaker/layout/tables.h"

namespace framemaker {

void ClearText(Contents& contents, bool keepHidden);
// 0, or the error.
int32_t ClearCells(Contents& contents, Table& table, bool removeThem);
void EmptyCell(Contents& contents, Cell& cell);

}  // namespace framemaker
