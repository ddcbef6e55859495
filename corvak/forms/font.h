// Fonts of windows, as scripts name them.
#pragma once

#include "base/windows_api.h"

#include <memory>
#include <string>
#include <type_traits>

#include "base/screen_scale.h"

namespace corvak {

// Owns a font, a bitmap or a brush.
struct GdiDeleter {
    void operator()(void* object) const { DeleteObject(object); }
};
template <class Handle>
using GdiObject = std::unique_ptr<std::remove_pointer_t<Handle>, GdiDeleter>;

struct FontChoice {
    std::string name;
    std::string weight;  // "Bold", or anything else
    std::string angle;   // "Italic", or anything else
    std::string charset;
    int32_t size = 0;  // 0 leaves it to Windows
    int32_t codePage = 0;

    LOGFONTW Describe() const;
};

// What columns and lines of text are counted in.
struct FontMetrics {
    int32_t width = 15;   // of an average character
    int32_t height = 15;  // from one line to the next

    FontMetrics InScript() const { return {ToScript(width), ToScript(height)}; }
};

// Both in dots of the screen.
FontMetrics MeasureFont(HWND window, HFONT font);
SIZE MeasureTextIn(HWND window, HFONT font, const std::wstring& text);

}  // namespace corvak
