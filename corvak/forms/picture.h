// The bitmap or the icon that a button or an image box shows.
#pragma once

#include "base/windows_api.h"

#include <memory>
#include <string>

namespace corvak {

class Picture {
  public:
    // A file that can't be loaded gives no picture, and no error.
    void SetBitmap(const std::string& file);
    void SetIcon(const std::string& file);
    // "Application", "Information", "Error", "Warning", "Question" or "WinLogo".
    void SetSystemIcon(const std::string& name);

    const std::string& BitmapName() const { return bitmapName_; }
    const std::string& IconName() const { return iconName_; }

    // A bitmap counts before an icon.
    HBITMAP Bitmap() const { return bitmap_.get(); }
    HICON Icon() const { return icon_ ? icon_.get() : systemIcon_; }

  private:
    std::string bitmapName_;
    std::string iconName_;  // a file's or a system icon's
    std::shared_ptr<std::remove_pointer_t<HBITMAP>> bitmap_;
    std::shared_ptr<std::remove_pointer_t<HICON>> icon_;
    HICON systemIcon_ = nullptr;  // Windows owns it
};

}  // namespace corvak
