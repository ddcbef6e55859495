/*
 * Keeps the window's scroll bars and the widget's scroll positions in step. The widget's positions
 * count: input moves the widget, and the bars are then set from it.
 */
#include "standin/scintilla/window/pane_window.h"

void ShowScrollBars(HWND window) {
    ScrollBar bars[2];
    ReadScrollBars(WidgetOf(window), bars[SB_HORZ], bars[SB_VERT]);
    for (int i = SB_HORZ; i <= SB_VERT; i++) {
        SCROLLINFO old{sizeof old, SIF_ALL};
        SCROLLINFO now{sizeof now, SIF_RANGE | SIF_PAGE | SIF_POS};
        // Windows' range includes its end, so 100 lines give 0 to 99. An unwanted bar gets an
        // empty range.
        now.nMax = bars[i].wanted ? bars[i].range - 1 : 0;
        now.nPage = bars[i].page;
        now.nPos = bars[i].position;
        GetScrollInfo(window, i, &old);
        // Bars that already show the right values aren't drawn again.
        if (old.nMax != now.nMax || old.nPage != now.nPage || old.nPos != now.nPos)
            SetScrollInfo(window, i, &now, TRUE);
    }
}

static int PlaceAfter(int action, int line, const SCROLLINFO& info) {
    switch (action) {
        case SB_LINEUP:
            return info.nPos - line;
        case SB_LINEDOWN:
            return info.nPos + line;
        case SB_PAGEUP:
            return info.nPos - int(info.nPage);
        case SB_PAGEDOWN:
            return info.nPos + int(info.nPage);
        case SB_TOP:
            return 0;
        case SB_BOTTOM:
            return info.nMax;
        case SB_THUMBTRACK:
        case SB_THUMBPOSITION:
            // The message has only 16 bits for the position; this one is whole.
            return info.nTrackPos;
        default:
            return info.nPos;
    }
}

void Scroll(HWND window, int bar, int action) {
    SCROLLINFO info{sizeof info, SIF_ALL};
    GetScrollInfo(window, bar, &info);
    // A step is one line down, but 20 sideways.
    ScrollPane(WidgetOf(window), bar == SB_VERT, PlaceAfter(action, bar == SB_VERT ? 1 : 20, info));
    ShowScrollBars(window);
}

void ScrollByWheel(HWND window, int delta) {
    void* pane = WidgetOf(window);
    if (GetKeyState(VK_CONTROL) < 0) {
        SendToPane(pane, delta > 0 ? SCI_ZOOMIN : SCI_ZOOMOUT, 0, 0);
        return;
    }
    static int rest;  // of a wheel that turns in small steps
    UINT lines = 3;
    SystemParametersInfoW(SPI_GETWHEELSCROLLLINES, 0, &lines, 0);
    rest += delta * int(lines);
    // Turning by 30 at 3 lines gives 90, which is no line yet; the next 30 makes 180, one line
    // with 60 left. Turning forward is positive and scrolls up, hence the minus. Backward turns
    // keep a negative rest.
    SendToPane(pane, SCI_LINESCROLL, 0, -(rest / WHEEL_DELTA));
    rest %= WHEEL_DELTA;
}
