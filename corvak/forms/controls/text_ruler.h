// Measures many texts in one drawing context.
#pragma once

#include "base/windows_api.h"

#include <string>

namespace corvak {

class TextRuler {
  public:
    explicit TextRuler(HWND window) : window_(window), context_(GetDC(window)) {}
    TextRuler(const TextRuler&) = delete;
    TextRuler& operator=(const TextRuler&) = delete;
    ~TextRuler() {
        if (former_) SelectObject(context_, former_);
        ReleaseDC(window_, context_);
    }

    // `format` has flags of DrawText. Lines are broken at the width, if the format breaks them.
    SIZE Measure(const std::wstring& text, HFONT font, UINT format, int32_t width = 0) {
        const HGDIOBJ last = SelectObject(context_, font);
        if (!former_) former_ = last;
        constexpr UINT counting = DT_EXPANDTABS | DT_SINGLELINE | DT_WORDBREAK;
        RECT bounds{0, 0, width, 0};
        DrawTextW(
            context_, text.data(), static_cast<int>(text.size()), &bounds,
            (format & (width ? counting : counting & ~DT_WORDBREAK)) | DT_NOPREFIX | DT_CALCRECT);
        return {bounds.right, bounds.bottom};
    }

  private:
    HWND window_;
    HDC context_;
    HGDIOBJ former_ = nullptr;
};

}  // namespace corvak
