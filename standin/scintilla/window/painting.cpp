#include <algorithm>

#include "standin/scintilla/window/pane_window.h"

static bool isAsked;  // a WM_PAINT is on its way

// One dot is enough to be asked to paint.
void AskForWork(HWND window) {
    RECT dot{0, 0, 1, 1};
    if (!isAsked && HaveWidgetsWork()) isAsked = InvalidateRect(window, &dot, FALSE);
}

// What direct calls changed, the caret, and dwelling.
void WorkForTimer() {
    isAsked = false;
    LetWidgetsWork();
}

static void CopyPicture(HDC device, const Picture& picture, const RECT& area) {
    int height = std::min<int>(area.bottom, picture.height) - area.top;
    if (!picture.pixels || height <= 0) return;
    BITMAPINFO info{{sizeof(BITMAPINFOHEADER), picture.width, -height, 1, 32, BI_RGB}};
    auto* first = static_cast<const uint32_t*>(picture.pixels) + SIZE_T(area.top) * picture.width;
    SetDIBitsToDevice(device, area.left, area.top, area.right - area.left, height, area.left, 0, 0,
                      height, first, &info, DIB_RGB_COLORS);
}

void Paint(HWND window) {
    LetWidgetsWork();  // Scintilla paints here, which adds to what is to be copied
    PAINTSTRUCT paint;
    HDC device = BeginPaint(window, &paint);
    // Painting may have ended the pane.
    if (void* widget = WidgetOf(window)) CopyPicture(device, PictureOf(widget), paint.rcPaint);
    EndPaint(window, &paint);
    isAsked = false;
    AskForWork(window);
}
