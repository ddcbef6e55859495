// The host's menus as a menu bar of Windows, for a person at the display.
#pragma once

struct HWND__;

namespace framemaker {

// Shows the menus as they are now.
void RefreshMenuBar(HWND__* window);
// What the person chose: the number that came with WM_COMMAND.
void ChooseFromMenuBar(int windowsNumber);

}  // namespace framemaker
