#include "corvak/forms/picture.h"

#include "base/screen_scale.h"
#include "corvak/forms/font.h"
#include "corvak/iface/callbacks.h"
#include "corvak/iface/members.h"

namespace corvak {

static BITMAP Describe(HBITMAP bitmap) {
    BITMAP description{};
    GetObjectW(bitmap, sizeof description, &description);
    return description;
}

static BITMAP Describe(HICON icon) {
    ICONINFO parts{};
    if (!GetIconInfo(icon, &parts)) return {};
    const GdiObject<HBITMAP> colours(parts.hbmColor), mask(parts.hbmMask);
    BITMAP description = Describe(mask.get());
    if (!colours) description.bmHeight /= 2;  // it holds two pictures then
    return description;
}

// As much larger as the form.
template <class Picture>
static Picture LoadPicture(const std::string& file, UINT kind) {
    const auto picture = static_cast<Picture>(
        LoadImageW(nullptr, TextToWide(file).c_str(), kind, 0, 0, LR_LOADFROMFILE));
    const BITMAP size = Describe(picture);
    if (!picture || ToScreen(size.bmWidth) == size.bmWidth) return picture;
    const HANDLE scaled =
        CopyImage(picture, kind, ToScreen(size.bmWidth), ToScreen(size.bmHeight), LR_COPYDELETEORG);
    return scaled ? static_cast<Picture>(scaled) : picture;
}

void Picture::SetBitmap(const std::string& file) {
    bitmapName_ = file;
    bitmap_.reset(LoadPicture<HBITMAP>(file, IMAGE_BITMAP),
                  [](HBITMAP bitmap) { DeleteObject(bitmap); });
}

void Picture::SetIcon(const std::string& file) {
    iconName_ = file;
    systemIcon_ = nullptr;
    icon_.reset(LoadPicture<HICON>(file, IMAGE_ICON), [](HICON icon) { DestroyIcon(icon); });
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
