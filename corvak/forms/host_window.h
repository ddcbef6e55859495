// What the forms' windows take from their surroundings.
#pragma once

#include "base/windows_api.h"

namespace corvak {

// FrameMaker's main window, which owns the forms; null when it can't be found.
HWND FindHostMainWindow();

HICON LoadFormIcon();

}  // namespace corvak
