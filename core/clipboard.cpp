#include "core/clipboard.h"

#include <cstring>

#include "core/strings.h"
#include "core/windows_api.h"

namespace {

class OpenedClipboard {
  public:
    explicit OpenedClipboard(void* window) : open_(OpenClipboard(static_cast<HWND>(window))) {}
    OpenedClipboard(const OpenedClipboard&) = delete;
    OpenedClipboard& operator=(const OpenedClipboard&) = delete;
    ~OpenedClipboard() {
        if (open_) CloseClipboard();
    }
    explicit operator bool() const { return open_; }

  private:
    bool open_;
};

// Other programs need not have ended the text with a NUL.
char* CopyBlock(HGLOBAL block) {
    auto* text = static_cast<const char*>(GlobalLock(block));
    char* copy =
        StrDup(std::string_view(text ? text : "", strnlen(text, text ? GlobalSize(block) : 0)));
    GlobalUnlock(block);
    return copy;
}

}  // namespace

int32_t SetClipboardText(const char* text, void* window) {
    size_t size = StrLength(text) + 1;
    if (size == 1) return 0;
    HGLOBAL block = GlobalAlloc(GMEM_MOVEABLE, size);
    if (!block) return 0;
    std::memcpy(GlobalLock(block), text, size);
    GlobalUnlock(block);

    OpenedClipboard clipboard(window);
    bool taken = clipboard && EmptyClipboard() && SetClipboardData(CF_TEXT, block);
    if (!taken) GlobalFree(block);
    return 0;
}

char* GetClipboardText(void* window, uint32_t* error) {
    return GetClipboardFormatText(window, CF_TEXT, error);
}

char* GetClipboardFormatText(void* window, uint32_t format, uint32_t* error) {
    if (error) *error = 0;
    if (!IsClipboardFormatAvailable(format)) return nullptr;
    OpenedClipboard clipboard(window);
    HGLOBAL block = clipboard ? GetClipboardData(format) : nullptr;
    if (block) return CopyBlock(block);
    if (error) *error = GetLastError();
    return nullptr;
}
