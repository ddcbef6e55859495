#include "corvak/forms/picture.h"

#include "corvak/iface/callbacks.h"
#include "corvak/iface/members.h"

namespace corvak {

static HANDLE LoadPicture(const std::string& file, UINT kind) {
    return LoadImageW(nullptr, TextToWide(file).c_str(), kind, 0, 0, LR_LOADFROMFILE);
}

void Picture::SetBitmap(const std::string& file) {
    bitmapName_ = file;
    bitmap_.reset(static_cast<HBITMAP>(LoadPicture(file, IMAGE_BITMAP)),
                  [](HBITMAP bitmap) { DeleteObject(bitmap); });
}

void Picture::SetIcon(const std::string& file) {
    iconName_ = file;
    systemIcon_ = nullptr;
    icon_.reset(static_cast<HICON>(LoadPicture(file, IMAGE_ICON)),
                [](HICON icon) { DestroyIcon(icon); });
}

void Picture::SetSystemIcon(const std::string& name) {
    static const struct {
        const char* name;
        const wchar_t* icon;
    } icons[] = {
        {"Application", reinterpret_cast<const wchar_t*>(IDI_APPLICATION)},
        {"Information", reinterpret_cast<const wchar_t*>(IDI_ASTERISK)},
        {"Error", reinterpret_cast<const wchar_t*>(IDI_HAND)},
        {"Warning", reinterpret_cast<const wchar_t*>(IDI_EXCLAMATION)},
        {"Question", reinterpret_cast<const wchar_t*>(IDI_QUESTION)},
        {"WinLogo", reinterpret_cast<const wchar_t*>(IDI_WINLOGO)},
    };
    iconName_ = name;
    icon_.reset();
    systemIcon_ = nullptr;
    for (const auto& row : icons)
        if (IsOneOf(row.name, name)) systemIcon_ = LoadIconW(nullptr, row.icon);
}

}  // namespace corvak
