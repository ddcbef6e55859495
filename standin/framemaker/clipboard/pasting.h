// Putting what was copied where the selection is.
#pragma once

#include "standin/framemaker/clipboard/clip.h"

namespace framemaker {

// Puts the text in at a place. The place behind it.
Place PasteText(Contents& contents, const Clip& clip, Place place);

// Whole rows and columns go between those of the table with the selection; other cells replace the
// ones that are there. Outside of tables they become a table.
enum class CellPlace { Before, After, Replace };
// 0, or the error.
int32_t PasteCells(Contents& contents, const Clip& clip, CellPlace place);

}  // namespace framemaker
