// The Windows half: the window class "Scintilla", and windows for its call tips and completion
// lists. What Scintilla itself decides happens in widget/.
#pragma once

#define WIN32_LEAN_AND_MEAN
#define NOMINMAX
#include <windows.h>
#include <windowsx.h>

#include "standin/scintilla/seam.h"

// The messages that mean something to this half, too.
enum {
    SCI_FORMATRANGE = 2151,
    SCI_LINESCROLL = 2168,
    SCI_CANPASTE = 2173,
    SCI_GETDIRECTFUNCTION = 2184,
    SCI_GETDIRECTPOINTER = 2185,
    SCI_ZOOMIN = 2333,
    SCI_ZOOMOUT = 2334,
};

inline void* WidgetOf(HWND window) {
    return reinterpret_cast<void*>(GetWindowLongPtrW(window, 0));
}
inline void SetWidget(HWND window, void* widget) {
    SetWindowLongPtrW(window, 0, reinterpret_cast<LONG_PTR>(widget));
}
int HeldModifiers();

extern const Desktop windowsDesktop;  // what the widgets ask of Windows

// Popups.
void ShowPopup(void* pane, void* widget, Area area);
void HidePopup(void* pane, void* widget);
LRESULT CALLBACK HandlePopupMessage(HWND window, UINT message, WPARAM first, LPARAM second);

// Painting: widgets paint when Windows asks for it, that is, when no input waits.
void AskForWork(HWND window);
void WorkForTimer();
void Paint(HWND window);

// Scroll bars.
void ShowScrollBars(HWND window);
void Scroll(HWND window, int bar, int action);
void ScrollByWheel(HWND window, int delta);

bool PassMouse(HWND window, UINT message, LPARAM place, bool takesFocus);

// Text on the clipboard.
void RegisterColumnFormat();
bool HasClipboardText();
void CopyToClipboard(const uint16_t* text, int length, bool isRectangular);
int PasteFromClipboard(uint16_t* text, int room, bool& isRectangular);

struct PrintedRange {  // as programs give it
    HDC device, target;
    RECT area, page;
    LONG from, to;
};
LRESULT PrintRange(void* pane, bool draws, const PrintedRange& range);

// What a program gets as the direct function: it comes here without a window message.
extern "C" LRESULT WINAPI CallPane(void* pane, UINT message, WPARAM first, LPARAM second);
LRESULT CALLBACK HandlePaneMessage(HWND window, UINT message, WPARAM first, LPARAM second);
