// Putting what was copied where the selection is. 0, or the error.
#pragma once

#include "standin/framemaker/clipboard/clip.h"

namespace framemaker {

// In place of the selected text. The cursor stands behind it afterwards.
int32_t PasteText(Contents& contents, const Clip& clip, bool keepHidden);

// Whole rows and columns go between those of the table with the selection; other cells replace the
// ones that are there. Outside of tables they become a table.
enum class CellPlace { Before, After, Replace };
int32_t PasteCells(Contents& contents, const Clip& clip, CellPlace place);

}  // namespace framemaker
