// Scripts measure windows in dots of which 96 make an inch. A screen with small dots has more of
// them, and where FrameMaker tells Windows that it can deal with those, nobody enlarges its
// windows. So forms are enlarged here: what a script gives is converted on its way to Windows, and
// what it reads on the way back, the screen's own size included.
#pragma once

#include <cstdint>

int32_t ToScreen(int32_t size);
// Gives back what `ToScreen` was given.
int32_t ToScript(int32_t size);
