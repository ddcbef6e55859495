// Scripts fill lists and trees entry by entry, and Windows lays them out anew after each: with
// 10,000 entries that takes seconds, in a tree a minute. So the first entry switches the drawing
// off. It goes on when the script has time for messages, which is when anybody could see it.
#pragma once

#include "base/windows_api.h"

namespace corvak {

// Once is enough; it can be called for every entry.
void PauseDrawing(HWND window);
// For those who can't wait: who asks for what depends on the layout, who shows or hides the window,
// and who is about to lose it.
void ResumeDrawing(HWND window);

}  // namespace corvak
