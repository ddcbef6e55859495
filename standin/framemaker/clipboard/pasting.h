// Putting what was copied where the selection is.
#pragma once

#include "standin/framemaker/clipboard/clip.h"

namespace framemaker {

// In place of the selected text. The cursor stands behind it afterwards.
void PasteText(Contents& contents, const Clip& clip, bool keepHidden);

// Whole rows and columns go between those of the table with the selection; other cells replace the
// ones that are there. Outside of tables they become a table.
enum class CellPlace { Before, After, Replace };
// 0, or the error.
int32_t PasteCells(Contents& contents, const Clip& clip, CellPlace place);

}  // namespace framemaker
