// Finding and replacing in the editor pane, by what the editor's `find` says.
#pragma once

#include <cstdint>

class ZedOVOved;

// Selects the next match and answers its position, or -1. Without a text to find it opens the find
// dialog. Warnings say that there is none.
int32_t FindNext(ZedOVOved& editor, bool reverse, bool showWarnings);
// Replaces the match that was found, and goes on to the next one.
void ReplaceOnce(ZedOVOved& editor);

// The number of replacements.
namespace NothingReplaced {
inline constexpr int32_t NoFindText = -1;
inline constexpr int32_t NoSelection = -2;
}  // namespace NothingReplaced
int32_t ReplaceAllInRange(ZedOVOved& editor, bool inSelection);
// These tell when there was nothing to replace.
int32_t ReplaceAll(ZedOVOved& editor, bool inSelection);
int32_t ReplaceInAllBuffers(ZedOVOved& editor);

// Gives each line with a match a bookmark, and the matches the colour "find.mark". Answers their
// number.
int32_t MarkAll(ZedOVOved& editor);
void ClearFindMarks(ZedOVOved& editor);

// The selection or the word at the caret, unless it has several lines.
void TakeSelectionAsFindText(ZedOVOved& editor, bool stripLineEnd);
