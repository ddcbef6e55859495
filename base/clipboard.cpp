#include "base/clipboard.h"

#include <cstring>

#include "base/encodings.h"
#include "base/strings.h"
#include "base/windows_api.h"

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

// Other programs need not have ended a text with a NUL, so `copy` gets the block with its size.
template <class Copy>
char* GetData(void* window, uint32_t format, uint32_t* error, Copy copy) {
    if (error) *error = 0;
    if (!IsClipboardFormatAvailable(format)) return nullptr;
    OpenedClipboard clipboard(window);
    HGLOBAL block = clipboard ? GetClipboardData(format) : nullptr;
    if (!block) {
        if (error) *error = GetLastError();
        return nullptr;
    }
    auto* bytes = static_cast<const char*>(GlobalLock(block));
    char* text = copy(std::string_view(bytes, bytes ? GlobalSize(block) : 0));
    GlobalUnlock(block);
    return text;
}

}  // namespace

int32_t SetClipboardText(const char* text, void* window) {
    if (!text || !*text) return 0;
    std::wstring wide = TextToWide(text);
    size_t size = (wide.size() + 1) * sizeof(wchar_t);
    HGLOBAL block = GlobalAlloc(GMEM_MOVEABLE, size);
    if (!block) return 0;
    std::memcpy(GlobalLock(block), wide.c_str(), size);
    GlobalUnlock(block);

    OpenedClipboard clipboard(window);
    bool taken = clipboard && EmptyClipboard() && SetClipboardData(CF_UNICODETEXT, block);
    if (!taken) GlobalFree(block);
    return 0;
}

char* GetClipboardText(void* window, uint32_t* error) {
    return GetData(window, CF_UNICODETEXT, error, [](std::string_view bytes) {
        std::wstring text(bytes.size() / sizeof(wchar_t), L'\0');
        std::memcpy(text.data(), bytes.data(), text.size() * sizeof(wchar_t));
        return StrDup(WideToText(text.c_str()));
    });
}

char* GetClipboardFormatText(void* window, uint32_t format, uint32_t* error) {
    return GetData(window, format, error, [](std::string_view bytes) {
        return StrDup(bytes.substr(0, bytes.find('\0')));
    });
}
