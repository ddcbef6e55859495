/*
 * Prints a range of text by way of a picture in memory, or just measures how much fits.
 */
#include "standin/scintilla/window/pane_window.h"

// Scintilla draws on a picture, which goes to the device: 300 dots an inch are plenty and keep it
// small.
LRESULT PrintRange(void* pane, bool draws, const PrintedRange& range) {
    int dots = GetDeviceCaps(range.device, LOGPIXELSX);
    // Rounded up, so the picture doesn't exceed 300 dots an inch: 600 gives 2 and 300 dots, 720
    // gives 3 and 240, 96 stays as it is.
    int shrink = (dots + 299) / 300;
    int width = range.area.right - range.area.left;
    int height = range.area.bottom - range.area.top;
    Picture page{nullptr, width / shrink, height / shrink};
    if (draws)
        page.pixels =
            VirtualAlloc(nullptr, SIZE_T(page.width) * page.height * 4, MEM_COMMIT, PAGE_READWRITE);
    LRESULT next = FormatPage(pane, page, dots / shrink, range.from, range.to);
    // Without pixels the text was only measured, and the result is all there is.
    if (!page.pixels) return next;
    // A negative height means that the top row comes first.
    BITMAPINFO info{{sizeof(BITMAPINFOHEADER), page.width, -page.height, 1, 32, BI_RGB}};
    StretchDIBits(range.device, range.area.left, range.area.top, width, height, 0, 0, page.width,
                  page.height, page.pixels, &info, DIB_RGB_COLORS, SRCCOPY);
    VirtualFree(const_cast<void*>(page.pixels), 0, MEM_RELEASE);
    return next;
}
