// Cells that reach over others. The first cell of a straddle knows how many rows and columns it
// covers; the others are marked as straddled, and their text has gone into the first one.
//
// Whoever adds or deletes rows and columns takes the straddles there off, changes them along with
// the table, and puts them back.
#pragma once

#include <vector>

#include "standin/framemaker/layout/tables.h"

namespace framemaker {

// Those that have a cell in this range.
std::vector<CellRange> TakeStraddles(const Contents& contents, const CellRange& range);
// One of a single cell is none.
void PutStraddle(const Contents& contents, const CellRange& straddle);
// Of cells that are in no straddle: for one that goes with its row or column, and whose text stays.
void ExchangeCells(Contents& contents, Cell& cell, Cell& other);
// After a text was put into a cell: when a straddle covers it, the text goes on to the first one.
void ShowCoveredText(Contents& contents, Cell& cell);

}  // namespace framemaker
