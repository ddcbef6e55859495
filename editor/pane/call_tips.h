// Shows how a function is called while its arguments are typed, with the current one highlighted.
#pragma once

#include <cstdint>

class ZedOVOved;

// For the function around the caret.
void OpenCallTip(ZedOVOved& editor);
// After each character.
void UpdateCallTipHighlight(ZedOVOved& editor);
// Several functions may have one name: the arrows (1 up, 2 down) show the others.
void HandleCallTipClick(ZedOVOved& editor, int32_t arrow);
