#include "objects/services/fonts.h"

#include <algorithm>
#include <functional>

#include "base/encodings.h"
#include "base/format.h"
#include "base/guarded.h"
#include "base/platform.h"
#include "base/windows_api.h"
#include "objects/services/print_names.h"

namespace {

std::string NameOf(CodeNameTable names, int32_t code, const char* otherwise) {
    uint32_t isFound = 0;
    const char* name = LookupNameByCode(names, code, &isFound);
    return isFound ? name : otherwise;
}

std::string CharsetName(const LOGFONTW& font) {
    return NameOf(FontCharsets, font.lfCharSet, font.lfCharSet == ANSI_CHARSET ? "ANSI" : "");
}

using Visitor = std::function<void(const LOGFONTW&)>;

int CALLBACK Visit(const LOGFONTW* font, const TEXTMETRICW*, DWORD, LPARAM visitor) {
    return Guarded(0, [=] {
        (*reinterpret_cast<const Visitor*>(visitor))(*font);
        return 1;
    });
}

void ForEachFont(const std::string& name, const Visitor& visitor) {
    HWND window = RefindHostMainWindow();
    HDC context = window ? GetDC(window) : nullptr;
    if (!context) return;
    LOGFONTW wanted{};
    wanted.lfCharSet = DEFAULT_CHARSET;
    TextToWide(name.c_str()).copy(wanted.lfFaceName, LF_FACESIZE - 1);
    EnumFontFamiliesExW(context, &wanted, Visit, reinterpret_cast<LPARAM>(&visitor), 0);
    ReleaseDC(window, context);
}

}  // namespace

std::vector<std::string> GetFontCharsetList(const std::string& font) {
    std::vector<std::string> names;
    ForEachFont(font, [&](const LOGFONTW& each) {
        const std::string name = CharsetName(each);
        if (std::ranges::find(names, name) == names.end()) names.push_back(name);
    });
    return names;
}

std::vector<std::string> GetFontInfo(const std::string& font) {
    std::vector<std::string> fonts;
    ForEachFont(font, [&](const LOGFONTW& each) {
        fonts.push_back(FormatText(
            "FontName=%s;CharSet=%s;Italic=%s;Weight=%s;Height=%d;Width=%d",
            WideToText(each.lfFaceName), CharsetName(each), each.lfItalic ? "True" : "False",
            NameOf(FontWeights, each.lfWeight, "NORMAL"), each.lfHeight, each.lfWidth));
    });
    return fonts;
}
