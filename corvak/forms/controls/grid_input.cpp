// What the grid's user does with the mouse and the keyboard.
//
// The parent is told before and after most of it, and can do anything then: after `Notify`, and
// after the focus was moved, the grid may have no window and other cells.
#include "corvak/forms/controls/grid_window.h"

#include <commctrl.h>
#include <windowsx.h>

#include <algorithm>

namespace corvak {

static bool IsDown(int32_t key) {
    return GetKeyState(key) < 0;
}

bool GridWindow::HandleInput(UINT message, WPARAM word, LPARAM value) {
    const POINT point{GET_X_LPARAM(value), GET_Y_LPARAM(value)};
    if (tip_ && message >= WM_MOUSEFIRST && message <= WM_MBUTTONUP) {
        MSG relayed{window_, message, word, value};
        SendMessageW(tip_, TTM_RELAYEVENT, 0, reinterpret_cast<LPARAM>(&relayed));
    }
    switch (message) {
        case WM_LBUTTONDOWN:
            Press(point, word);
            return true;
        case WM_LBUTTONDBLCLK:
            DoubleClick(point);
            return true;
        case WM_MOUSEMOVE:
            if (resized_.axis)
                Resize(point);
            else if (selecting_)
                Drag(point);
            else
                ShowTip(point);
            return true;
        case WM_LBUTTONUP:
            if (GetCapture() == window_) ReleaseCapture();
            return true;
        case WM_CAPTURECHANGED:
            resized_ = {};
            selecting_ = false;
            return true;
        case WM_SETCURSOR: {
            POINT mouse{};
            GetCursorPos(&mouse);
            ScreenToClient(window_, &mouse);
            const GridAxis* axis = LOWORD(value) == HTCLIENT ? BorderAt(mouse).axis : nullptr;
            if (!axis) return false;
            SetCursor(LoadCursor(nullptr, axis == &cells_.rows ? IDC_SIZENS : IDC_SIZEWE));
            return true;
        }
        case WM_SETFOCUS:
        case WM_KILLFOCUS:
            Repaint();
            return true;
        case WM_KEYDOWN:
            return PressKey(word);
        case WM_CHAR:
            // AltGr types letters, and is Ctrl and Alt together.
            if (word < L' ' || (IsDown(VK_CONTROL) && !IsDown(VK_MENU))) return false;
            BeginEdit(Focus(), static_cast<wchar_t>(word));
            return true;
    }
    return false;
}

// ---- Selecting ----

// What is selected when the user goes from one cell to another.
GridRange GridWindow::Widen(GridPlace from, GridPlace to) const {
    GridRange range;
    range.rows.Include(from.row);
    range.rows.Include(to.row);
    range.columns.Include(from.column);
    range.columns.Include(to.column);
    if (settings_.listMode) {
        range.columns = {cells_.columns.FirstMoving(), cells_.columns.Count() - 1};
        if (settings_.singleRowSelection) range.rows = {to.row, to.row};
    } else if (settings_.singleColumnSelection) {
        range.columns = {to.column, to.column};
    }
    return range;
}

void GridWindow::Choose(GridPlace cell, Choice choice) {
    if (!cells_.IsValid(cell) || cells_.IsFixed(cell)) return;
    if (!cells_.IsValid(anchor_)) anchor_ = cell;
    if (settings_.listMode && settings_.singleRowSelection) choice = Choice::One;
    if (!Notify(GridNotice::SelectionChanging, cell) || !cells_.IsValid(cell)) return;

    const bool wasSelected = cells_.At(cell).selected;
    focus_ = cell;
    if (choice != Choice::Extend || !cells_.IsValid(anchor_)) anchor_ = cell;
    if (choice != Choice::Add) cells_.DeselectAll();
    if (settings_.cellSelection)
        cells_.Select(Widen(anchor_, cell), choice != Choice::Add || !wasSelected);
    ScrollIntoView(cell);
    Repaint();
    Notify(GridNotice::SelectionChanged, cell);
}

// A column's header selects the column, a row's the row, and the corner everything.
void GridWindow::ChooseHeader(GridPlace header) {
    const bool ofColumn = cells_.rows.IsFixed(header.row);
    const bool ofRow = cells_.columns.IsFixed(header.column);
    if (ofColumn && !ofRow && settings_.headerSort)
        Sort(header.column, sortedBy_ != header.column || !ascending_);
    if (!settings_.cellSelection || (ofColumn && !settings_.fixedRowSelection) ||
        (ofRow && !settings_.fixedColumnSelection))
        return;
    // Only rows can be selected in a list.
    if (settings_.listMode && (ofColumn || settings_.singleRowSelection)) return;
    if (!Notify(GridNotice::SelectionChanging, header)) return;
    const GridSpan all{0, INT32_MAX};
    Select({ofColumn ? all : GridSpan{header.row, header.row},
            ofRow ? all : GridSpan{header.column, header.column}});
    Notify(GridNotice::SelectionChanged, header);
}

// ---- The mouse ----

GridPlace GridWindow::CellAt(POINT point) const {
    return {cells_.rows.At(point.y), cells_.columns.At(point.x)};
}

// Only headers have borders that can be dragged.
GridWindow::Border GridWindow::BorderAt(POINT point) {
    Border border;
    if (settings_.columnResize && point.y < cells_.rows.FixedEnd())
        border = {&cells_.columns, cells_.columns.EndingNear(point.x, settings_.unhideColumns)};
    if (border.index < 0 && settings_.rowResize && point.x < cells_.columns.FixedEnd())
        border = {&cells_.rows, cells_.rows.EndingNear(point.y, settings_.unhideRows)};
    return border.index < 0 ? Border() : border;
}

void GridWindow::Press(POINT point, WPARAM keys) {
    SetFocus(window_);  // ends the editing of a cell
    if (!window_) return;
    resized_ = BorderAt(point);
    if (resized_.axis) {
        SetCapture(window_);
        return;
    }
    const GridPlace cell = CellAt(point);
    if (!cells_.IsValid(cell)) return;
    if (cells_.IsFixed(cell)) return ChooseHeader(cell);
    SetCapture(window_);
    selecting_ = true;
    Choose(cell, keys & MK_SHIFT ? Choice::Extend : keys & MK_CONTROL ? Choice::Add : Choice::One);
}

void GridWindow::Drag(POINT point) {
    const GridPlace cell = CellAt(point);
    if (cell != focus_) Choose(cell, Choice::Extend);
}

void GridWindow::Resize(POINT point) {
    const bool row = resized_.axis == &cells_.rows;
    if (resized_.index >= resized_.axis->Count()) return;
    const int32_t size = (row ? point.y : point.x) - resized_.axis->Start(resized_.index);
    constexpr int32_t smallest = 4;
    const bool hide = size < smallest && (row ? settings_.hideRows : settings_.hideColumns);
    resized_.axis->SetSize(resized_.index, hide ? 0 : std::max(size, smallest));
    Change();
}

void GridWindow::DoubleClick(POINT point) {
    const Border border = BorderAt(point);
    if (border.axis == &cells_.columns) return FitColumn(border.index, GridSizing::Default);
    if (border.axis) return FitRow(border.index);
    const GridPlace cell = CellAt(point);
    if (!cells_.IsValid(cell)) return;
    if (cells_.IsFixed(cell)) return ChooseHeader(cell);
    BeginEdit(cell);
}

// Shows the whole text of the cell below the mouse, if the cell cuts it.
void GridWindow::ShowTip(POINT point) {
    const GridPlace cell = CellAt(point);
    if (cell == tipCell_) return;
    tipCell_ = cell;
    const bool cut = settings_.titleTips && cells_.IsValid(cell) &&
                     Measure(cell, cells_.At(cell).text).cx > cells_.columns.Size(cell.column) - 8;
    if (!cut && !tip_) return;
    TTTOOLINFOW tool{TTTOOLINFOW_V1_SIZE, TTF_IDISHWND, window_,
                     reinterpret_cast<UINT_PTR>(window_)};
    std::wstring text = cut ? cells_.At(cell).text : L"";
    tool.lpszText = text.data();
    if (!tip_) {
        tip_ = CreateWindowExW(0, TOOLTIPS_CLASSW, nullptr, WS_POPUP | TTS_NOPREFIX | TTS_ALWAYSTIP,
                               0, 0, 0, 0, window_, nullptr, nullptr, nullptr);
        SendMessageW(tip_, TTM_ADDTOOLW, 0, reinterpret_cast<LPARAM>(&tool));
    }
    const auto color = [&](UINT message, int32_t color, int32_t systemColor) {
        const bool own = static_cast<uint32_t>(color) != GridDefaultColor;
        SendMessageW(tip_, message, own ? color : GetSysColor(systemColor), 0);
    };
    color(TTM_SETTIPBKCOLOR, settings_.tipBackColor, COLOR_INFOBK);
    color(TTM_SETTIPTEXTCOLOR, settings_.tipTextColor, COLOR_INFOTEXT);
    SendMessageW(tip_, TTM_POP, 0, 0);
    SendMessageW(tip_, TTM_UPDATETIPTEXTW, 0, reinterpret_cast<LPARAM>(&tool));
    SendMessageW(tip_, TTM_ACTIVATE, cut, 0);
}

// ---- The keyboard ----

// So many steps over what isn't hidden, as far as there is something.
static int32_t Walk(const GridAxis& axis, int32_t from, int32_t steps) {
    const int32_t direction = steps < 0 ? -1 : 1;
    int32_t reached = from;
    for (int32_t next = from + direction;
         steps && next >= axis.FirstMoving() && next < axis.Count(); next += direction) {
        if (!axis.Size(next)) continue;
        reached = next;
        steps -= direction;
    }
    return reached;
}

bool GridWindow::PressKey(WPARAM key) {
    const bool ctrl = IsDown(VK_CONTROL);
    const GridPlace from = Focus();
    if (key == VK_TAB && settings_.tabKey && !ctrl) {
        TabOn(IsDown(VK_SHIFT));
        return true;
    }
    if (key == VK_F2) {
        BeginEdit(from);
        return true;
    }
    const int32_t page =
        std::max<int32_t>(1, (Extent().cy - cells_.rows.FixedEnd()) / cells_.rows.DefaultSize());
    constexpr int32_t all = INT32_MAX;
    const struct {
        WPARAM key;
        int32_t rows, columns;
    } moves[] = {
        {VK_UP, -1, 0},
        {VK_DOWN, 1, 0},
        {VK_LEFT, 0, -1},
        {VK_RIGHT, 0, 1},
        {VK_PRIOR, -page, 0},
        {VK_NEXT, page, 0},
        {VK_HOME, ctrl ? -all : 0, -all},
        {VK_END, ctrl ? all : 0, all},
    };
    for (const auto& move : moves) {
        if (move.key != key) continue;
        // The first key in a grid where nobody was yet finds the first cell.
        const GridPlace first{cells_.rows.FirstMoving(), cells_.columns.FirstMoving()};
        const GridPlace to = from == GridPlace{} || cells_.IsFixed(from)
                                 ? first
                                 : GridPlace{Walk(cells_.rows, from.row, move.rows),
                                             Walk(cells_.columns, from.column, move.columns)};
        if (to != from) Choose(to, IsDown(VK_SHIFT) ? Choice::Extend : Choice::One);
        return true;
    }
    return false;
}

// To the next cell, row by row, and after the last one to the form's next control.
void GridWindow::TabOn(bool back) {
    const int32_t step = back ? -1 : 1;
    GridPlace to = Focus();
    if (to != GridPlace{}) {
        to.column = Walk(cells_.columns, to.column, step);
        if (to.column == focus_.column) {
            to.row = Walk(cells_.rows, to.row, step);
            to.column = Walk(cells_.columns, to.column, -step * INT32_MAX);
            if (to.row == focus_.row) to = {};
        }
    }
    if (to != GridPlace{}) return Choose(to, Choice::One);
    if (const HWND next = GetNextDlgTabItem(GetParent(window_), window_, back)) SetFocus(next);
}

}  // namespace corvak
