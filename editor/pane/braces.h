// The brace at the caret and the one that belongs to it.
#pragma once

#include <cstdint>

class Pane;
class ZedOVOved;

struct BraceMatch {
    int32_t atCaret = -1, opposite = -1;  // positions, -1: none
    bool isInside = false;                // the caret stands between them
};
// The brace before the caret; with `sloppy`, else the one behind it.
BraceMatch FindMatchingBrace(const ZedOVOved& editor, const Pane& pane, bool sloppy);

// After every change and move in a pane.
void HighlightBraces(ZedOVOved& editor, const Pane& pane);
void GoToMatchingBrace(ZedOVOved& editor, bool select);
