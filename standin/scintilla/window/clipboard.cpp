/*
 * Moves UTF-16 text between the widgets and Windows' clipboard, along with a mark for rectangular
 * selections. The mark is a clipboard format of its own, which must be registered before text is
 * copied or pasted.
 */
#include <algorithm>
#include <cstring>

#include "standin/scintilla/window/pane_window.h"

static UINT columnFormat;  // how Windows programs mark a rectangular selection

void RegisterColumnFormat() {
    columnFormat = RegisterClipboardFormatW(L"MSDEVColumnSelect");
}

bool HasClipboardText() {
    return IsClipboardFormatAvailable(CF_UNICODETEXT);
}

void CopyToClipboard(const uint16_t* text, int length, bool isRectangular) {
    // The clipboard takes movable memory only; the extra character is the closing zero.
    HGLOBAL memory = GlobalAlloc(GMEM_MOVEABLE, (length + 1) * sizeof(WCHAR));
    auto* target = static_cast<WCHAR*>(GlobalLock(memory));
    if (!target || !OpenClipboard(nullptr)) {
        GlobalFree(memory);
        return;
    }
    std::memcpy(target, text, length * sizeof(WCHAR));
    target[length] = 0;
    GlobalUnlock(memory);
    EmptyClipboard();
    // From here on the memory is the system's and must not be freed.
    SetClipboardData(CF_UNICODETEXT, memory);
    if (isRectangular) SetClipboardData(columnFormat, GlobalAlloc(GMEM_MOVEABLE, 1));
    CloseClipboard();
}

// Returns the whole length, however little room there is: with 5 characters and room for 3, it
// copies 3 and returns 5. A null text just asks for the length.
int PasteFromClipboard(uint16_t* text, int room, bool& isRectangular) {
    if (!OpenClipboard(nullptr)) return 0;
    int length = 0;
    HANDLE memory = GetClipboardData(CF_UNICODETEXT);
    if (auto* source = memory ? static_cast<const WCHAR*>(GlobalLock(memory)) : nullptr) {
        length = lstrlenW(source);
        if (text) std::memcpy(text, source, std::min(room, length) * sizeof(WCHAR));
        GlobalUnlock(memory);
    }
    isRectangular = IsClipboardFormatAvailable(columnFormat);
    CloseClipboard();
    return length;
}
