// Finding and replacing in the editor pane, by what the editor's `find` says.
#pragma once

#include <cstdint>
#include <string>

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
inline constexpr int32_t ReadOnly = -3;
}  // namespace NothingReplaced
int32_t ReplaceAllInRange(ZedOVOved& editor, bool inSelection);
// Tells the number, or why there was nothing to replace. See also `ReplaceInAllBuffers`
// (files/buffers.h).
int32_t ReplaceAll(ZedOVOved& editor, bool inSelection);
// A message, unless something was replaced. The command is named as its button is.
void TellNothingReplaced(ZedOVOved& editor, int32_t count, const std::string& command);

// Gives each line with a match a bookmark, and the matches the colour "find.mark". Answers their
// number.
int32_t MarkAll(ZedOVOved& editor);
void ClearFindMarks(ZedOVOved& editor);

// The selection or the word at the caret, unless it has several lines.
void TakeSelectionAsFindText(ZedOVOved& editor, bool stripLineEnd);
