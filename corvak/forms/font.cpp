#include "corvak/forms/font.h"

#include <cstdlib>

#include "corvak/iface/callbacks.h"
#include "corvak/iface/members.h"

namespace corvak {

static const struct {
    const char* name;
    BYTE code;
} charsets[] = {
    {"ANSI", 0},         {"DEFAULT", 1},          {"SYMBOL", 2},       {"BALTIC", 186},
    {"MAC", 77},         {"RUSSIAN", 204},        {"EASTEUROPE", 238}, {"THAI", 222},
    {"VIETNAMESE", 163}, {"TURKISH", 162},        {"GREEK", 161},      {"ARABIC", 178},
    {"HEBREW", 177},     {"JOHAB", 130},          {"OEM", 255},        {"CHINESEBIG5", 136},
    {"GB2312", 134},     {"HANGUL|HANGEUL", 129}, {"SHIFTJIS", 128},
};

static BYTE CharsetOf(const std::string& name) {
    for (const auto& charset : charsets)
        if (IsOneOf(charset.name, name)) return charset.code;
    return DEFAULT_CHARSET;
}

LOGFONTW FontChoice::Describe() const {
    LOGFONTW font{};
    font.lfHeight = -ToScreen(std::abs(size));
    font.lfWeight = IsOneOf("BOLD", weight) ? FW_BOLD : FW_NORMAL;
    font.lfItalic = IsOneOf("ITALIC", angle);
    font.lfCharSet = CharsetOf(charset);
    const std::wstring face = TextToWide(name.empty() ? "MS Sans Serif" : name);
    face.copy(font.lfFaceName, LF_FACESIZE - 1);
    return font;
}

namespace {
// A window's drawing context with a font in it.
class FontContext {
  public:
    FontContext(HWND window, HFONT font)
        : window_(window), context_(GetDC(window)), former_(SelectObject(context_, font)) {}
    FontContext(const FontContext&) = delete;
    FontContext& operator=(const FontContext&) = delete;
    ~FontContext() {
        if (former_) SelectObject(context_, former_);
        if (context_) ReleaseDC(window_, context_);
    }
    operator HDC() const { return context_; }

  private:
    HWND window_;
    HDC context_;
    HGDIOBJ former_;
};
}  // namespace

FontMetrics MeasureFont(HWND window, HFONT font) {
    const FontContext context(window, font);
    TEXTMETRICW metrics{};
    if (!GetTextMetricsW(context, &metrics)) return {};
    return {metrics.tmAveCharWidth, metrics.tmHeight + metrics.tmExternalLeading};
}

SIZE MeasureTextIn(HWND window, HFONT font, const std::wstring& text) {
    const FontContext context(window, font);
    SIZE size{};
    GetTextExtentPoint32W(context, text.data(), static_cast<int>(text.size()), &size);
    return size;
}

}  // namespace corvak
