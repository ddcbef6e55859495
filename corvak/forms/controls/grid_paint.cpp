// How the grid draws itself.
#include "corvak/forms/controls/grid_window.h"

namespace corvak {

static void Fill(HDC target, const RECT& area, COLORREF color) {
    SetBkColor(target, color);
    ExtTextOutW(target, 0, 0, ETO_OPAQUE, &area, nullptr, 0, nullptr);
}

static COLORREF ColorOr(uint32_t color, int32_t systemColor) {
    return color == GridDefaultColor ? GetSysColor(systemColor) : color;
}

// Windows centres single lines only.
static void DrawAligned(HDC target, const std::wstring& text, UINT format, RECT area) {
    // These would only measure, or write into the text.
    format &= ~(DT_CALCRECT | DT_MODIFYSTRING);
    // Cells have no shortcuts: "A & B" is what it says.
    format |= DT_NOPREFIX;
    const int length = static_cast<int>(text.size());
    if (format & (DT_CENTER | DT_RIGHT)) {
        RECT needed = area;
        DrawTextW(target, text.data(), length, &needed, format | DT_CALCRECT);
        // What doesn't fit shows its beginning.
        if (needed.right - needed.left > area.right - area.left) format &= ~(DT_CENTER | DT_RIGHT);
    }
    if (!(format & DT_SINGLELINE) && (format & (DT_VCENTER | DT_BOTTOM))) {
        RECT needed = area;
        DrawTextW(target, text.data(), length, &needed, format | DT_CALCRECT);
        const LONG spare = (area.bottom - area.top) - (needed.bottom - needed.top);
        if (spare > 0) area.top += format & DT_BOTTOM ? spare : spare / 2;
    }
    DrawTextW(target, text.data(), length, &area, format);
}

void GridWindow::Paint() {
    const SIZE extent = Extent();
    stale_ = false;
    PAINTSTRUCT painting{};
    const HDC screen = BeginPaint(window_, &painting);
    // Drawn aside, since it would flicker otherwise.
    const HDC buffer = CreateCompatibleDC(screen);
    const GdiObject<HBITMAP> picture(CreateCompatibleBitmap(screen, extent.cx, extent.cy));
    const HGDIOBJ former = SelectObject(buffer, picture.get());
    DrawOn(buffer, extent);
    BitBlt(screen, 0, 0, extent.cx, extent.cy, buffer, 0, 0, SRCCOPY);
    SelectObject(buffer, former);
    DeleteDC(buffer);
    EndPaint(window_, &painting);
}

void GridWindow::DrawOn(HDC target, SIZE extent) const {
    constexpr int32_t shadows = 16;
    Fill(target, {0, 0, extent.cx, extent.cy},
         settings_.backColor == shadows
             ? GetSysColor(COLOR_BTNSHADOW)
             : ColorOr(static_cast<uint32_t>(settings_.backColor), COLOR_WINDOW));
    const HGDIOBJ former = SelectObject(target, font_);
    // The headers come last and cover what is scrolled beneath them.
    const std::vector<int32_t> columns = cells_.columns.Visible(extent.cx);
    for (const int32_t row : cells_.rows.Visible(extent.cy)) {
        for (const int32_t column : columns) {
            DrawCell(target, {row, column},
                     {cells_.columns.Start(column), cells_.rows.Start(row),
                      cells_.columns.End(column), cells_.rows.End(row)});
        }
    }
    SelectObject(target, former);
}

void GridWindow::DrawCell(HDC target, GridPlace place, const RECT& bounds) const {
    const GridCell& cell = cells_.At(place);
    const bool fixed = cells_.IsFixed(place);
    RECT inside = bounds;
    if (!fixed) {
        const COLORREF lines = ColorOr(static_cast<uint32_t>(settings_.lineColor), COLOR_BTNFACE);
        if (settings_.lines & 1)
            Fill(target, {bounds.left, --inside.bottom, bounds.right, bounds.bottom}, lines);
        if (settings_.lines & 2)
            Fill(target, {--inside.right, bounds.top, bounds.right, bounds.bottom}, lines);
    }
    const bool selected = cell.selected && !fixed;
    Fill(target, inside,
         selected ? GetSysColor(COLOR_HIGHLIGHT)
                  : ColorOr(cell.backColor, fixed ? COLOR_BTNFACE : COLOR_WINDOW));
    if (fixed) DrawHeader(target, place, bounds);

    SetBkMode(target, TRANSPARENT);
    SetTextColor(target, selected
                             ? GetSysColor(COLOR_HIGHLIGHTTEXT)
                             : ColorOr(cell.textColor, fixed ? COLOR_BTNTEXT : COLOR_WINDOWTEXT));
    SelectObject(target, cell.font ? cell.font->handle.get() : font_);
    DrawAligned(target, cell.text, cell.format,
                {inside.left + 4, inside.top + 2, inside.right - 4, inside.bottom - 2});
    if (settings_.frameFocus && place == Focus() && !fixed && GetFocus() == window_) {
        SetTextColor(target, 0);
        SetBkColor(target, 0xFFFFFF);
        DrawFocusRect(target, &inside);
    }
}

void GridWindow::DrawHeader(HDC target, GridPlace place, const RECT& bounds) const {
    const GridPlace focus = Focus();
    const bool tracked = settings_.trackFocus && focus != GridPlace{} &&
                         (place.row == focus.row || place.column == focus.column);
    RECT edge = bounds;
    DrawEdge(target, &edge, tracked ? BDR_SUNKENOUTER : BDR_RAISEDINNER, BF_RECT);
    // The sorted column's last header shows a small arrow.
    if (place.column != sortedBy_ || place.row != cells_.rows.FirstMoving() - 1) return;
    for (LONG line = 0; line < 4; ++line) {
        const LONG half = ascending_ ? line : 3 - line;
        const LONG top = bounds.top + 3 + line, middle = bounds.right - 8;
        Fill(target, {middle - half, top, middle + half + 1, top + 1},
             GetSysColor(COLOR_BTNSHADOW));
    }
}

}  // namespace corvak
