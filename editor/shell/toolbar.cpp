#include "editor/shell/toolbar.h"

#include "base/windows_api.h"

#include <commctrl.h>

#include "dialogs/ids.h"
#include "editor/settings/command_names.h"

namespace {

// Behind the standard images.
enum OwnImage { CloseImage = 15, RunImage = 16 };

struct Button {
    int32_t command;  // 0 parts groups
    int image;
    const char* tip;
};
constexpr Button Buttons[] = {
    {},
    {IDM_NEW, STD_FILENEW, "New"},
    {IDM_OPEN, STD_FILEOPEN, "Open"},
    {IDM_SAVE, STD_FILESAVE, "Save"},
    {IDM_CLOSE, CloseImage, "Close"},
    {},
    {IDM_PRINT, STD_PRINT, "Print"},
    {},
    {IDM_CUT, STD_CUT, "Cut"},
    {IDM_COPY, STD_COPY, "Copy"},
    {IDM_PASTE, STD_PASTE, "Paste"},
    {IDM_CLEAR, STD_DELETE, "Delete"},
    {},
    {IDM_UNDO, STD_UNDO, "Undo"},
    {IDM_REDO, STD_REDOW, "Redo"},
    {},
    {IDM_FIND, STD_FIND, "Find"},
    {IDM_REPLACE, STD_REPLACE, "Replace"},
    {},
    {IDM_GO, RunImage, "Run Script"},
};
constexpr Button MacroTips[] = {
    {IDM_MACRORECORD, 0, "Record Macro"},
    {IDM_MACROSTOPRECORD, 0, "Stop Recording"},
    {IDM_MACROPLAY, 0, "Run Macro"},
};

}  // namespace

const char* ToolTipOf(int32_t command) {
    for (const Button& button : Buttons)
        if (command && button.command == command) return button.tip;
    for (const Button& macro : MacroTips)
        if (macro.command == command) return macro.tip;
    return nullptr;
}

void Toolbar::Create(HWND parent, HINSTANCE resources, bool isLarge) {
    constexpr DWORD Style = WS_CHILD | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | TBSTYLE_FLAT |
                            TBSTYLE_TOOLTIPS | CCS_NORESIZE;
    window_ = CreateWindowExW(0, TOOLBARCLASSNAMEW, L"", Style, 0, 0, 100, 24, parent,
                              reinterpret_cast<HMENU>(INT_PTR{IDM_TOOLWIN}), resources, nullptr);
    const auto send = [&](UINT message, WPARAM first, const void* second) {
        SendMessageW(window_, message, first, reinterpret_cast<LPARAM>(second));
    };
    send(TB_BUTTONSTRUCTSIZE, sizeof(TBBUTTON), nullptr);
    const int size = isLarge ? 24 : 16;
    SendMessageW(window_, TB_LOADIMAGES, isLarge ? IDB_STD_LARGE_COLOR : IDB_STD_SMALL_COLOR,
                 reinterpret_cast<LPARAM>(HINST_COMMCTRL));
    for (const int bitmap : {IDB_CLOSE, IDB_RUN}) {
        const HANDLE image = LoadImageW(resources, MAKEINTRESOURCEW(bitmap), IMAGE_BITMAP, size,
                                        size, LR_LOADMAP3DCOLORS);
        const TBADDBITMAP own{nullptr, reinterpret_cast<UINT_PTR>(image)};
        send(TB_ADDBITMAP, 1, &own);
    }
    for (const Button& button : Buttons) {
        TBBUTTON item{.iBitmap = button.image, .idCommand = button.command};
        item.fsState = TBSTATE_ENABLED;
        item.fsStyle = button.command ? BTNS_BUTTON : BTNS_SEP;
        send(TB_ADDBUTTONSW, 1, &item);
    }
}

void Toolbar::Enable(int32_t command, bool enabled) {
    if (window_) SendMessageW(window_, TB_ENABLEBUTTON, command, enabled);
}
