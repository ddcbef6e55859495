#include "corvak/forms/controls/clipboard_text.h"

#include <algorithm>
#include <cstring>

namespace corvak {

namespace {
class OpenedClipboard {
  public:
    explicit OpenedClipboard(HWND owner) : open_(OpenClipboard(owner)) {}
    OpenedClipboard(const OpenedClipboard&) = delete;
    OpenedClipboard& operator=(const OpenedClipboard&) = delete;
    ~OpenedClipboard() {
        if (open_) CloseClipboard();
    }
    explicit operator bool() const { return open_; }

  private:
    const bool open_;
};
}  // namespace

void CopyToClipboard(HWND owner, const std::wstring& text) {
    if (text.empty()) return;
    const size_t size = (text.size() + 1) * sizeof(wchar_t);
    const HGLOBAL block = GlobalAlloc(GMEM_MOVEABLE, size);
    if (!block) return;
    std::memcpy(GlobalLock(block), text.c_str(), size);
    GlobalUnlock(block);
    const OpenedClipboard clipboard(owner);
    const bool taken =
        clipboard && EmptyClipboard() && SetClipboardData(CF_UNICODETEXT, block) != nullptr;
    if (!taken) GlobalFree(block);
}

// The characters up to the first zero: other programs need not have put one.
template <class Character>
static std::basic_string<Character> Read(HWND owner, UINT format, DWORD& error) {
    error = 0;
    if (!IsClipboardFormatAvailable(format)) return {};
    const OpenedClipboard clipboard(owner);
    const HGLOBAL block = clipboard ? GetClipboardData(format) : nullptr;
    const auto* content = block ? static_cast<const Character*>(GlobalLock(block)) : nullptr;
    if (!content) {
        error = GetLastError();
        return {};
    }
    std::basic_string<Character> text(content, GlobalSize(block) / sizeof(Character));
    GlobalUnlock(block);
    text.resize(std::min(text.size(), text.find(Character())));
    return text;
}

std::wstring TextOnClipboard(HWND owner, DWORD& error) {
    return Read<wchar_t>(owner, CF_UNICODETEXT, error);
}

std::string BytesOnClipboard(HWND owner, UINT format, DWORD& error) {
    return Read<char>(owner, format, error);
}

}  // namespace corvak
