// Folds the blocks of the editor pane, and keeps lines from staying hidden when the text changes.
#pragma once

#include <cstdint>

class ZedOVOved;

void ToggleFoldAll(ZedOVOved& editor);  // the outermost blocks
// The block of a line, with all blocks inside: the other way round, or shown.
void ToggleFoldTree(ZedOVOved& editor, int32_t line);
void ExpandFoldRecursive(ZedOVOved& editor, int32_t line);

// A click in the fold margin: Shift shows all inside, Ctrl toggles it, both toggle everything.
void HandleMarginClick(ZedOVOved& editor, int32_t position, int32_t modifiers);
// Levels as the component tells them.
void HandleFoldChanged(ZedOVOved& editor, int32_t line, int32_t now, int32_t before);
