// The whole text of a window, however long it is.
#pragma once

#include "base/windows_api.h"

#include <string>

namespace corvak {

inline std::wstring WindowText(HWND window) {
    std::wstring text(GetWindowTextLengthW(window), 0);
    text.resize(GetWindowTextW(window, text.data(), static_cast<int>(text.size()) + 1));
    return text;
}

}  // namespace corvak
