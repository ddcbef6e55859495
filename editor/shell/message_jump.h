// From a message in the output pane to the line that it is about.
#pragma once

#include <cstdint>

class ZedOVOved;

// 1: to the next message, -1: to the one before, 0: to that at the output pane's caret.
void JumpToMessage(ZedOVOved& editor, int32_t direction);
