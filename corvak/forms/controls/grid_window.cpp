#include "corvak/forms/controls/grid_window.h"

#include <commctrl.h>

#include <algorithm>
#include <cstring>
#include <utility>

#include "base/guarded.h"
#include "corvak/forms/controls/text_ruler.h"

namespace corvak {

// Around a cell's text, the lines included.
static constexpr int32_t spaceAcross = 9;
static constexpr int32_t spaceDown = 5;

// ---- The window ----

static ATOM RegisterGrid(WNDPROC procedure) {
    INITCOMMONCONTROLSEX controls{sizeof(controls), ICC_BAR_CLASSES};  // for the tips
    InitCommonControlsEx(&controls);
    WNDCLASSEXW description{sizeof(description)};
    description.style = CS_DBLCLKS;
    description.lpfnWndProc = procedure;
    description.cbWndExtra = sizeof(void*);
    description.hInstance = GetModuleHandleW(nullptr);
    description.hCursor = LoadCursor(nullptr, IDC_ARROW);
    description.lpszClassName = L"CorvakGrid";
    return RegisterClassExW(&description);
}

static ATOM gridClass;

const wchar_t* GridWindow::ClassName() {
    if (!gridClass) gridClass = RegisterGrid(Procedure);
    return L"CorvakGrid";
}

// The window holds its grid. So does every message that is being handled: what a script does
// meanwhile can destroy the window.
using GridSlot = std::shared_ptr<GridWindow>;

static GridSlot* SlotOf(HWND window) {
    if (!gridClass || GetClassLongW(window, GCW_ATOM) != gridClass) return nullptr;
    return reinterpret_cast<GridSlot*>(GetWindowLongPtrW(window, 0));
}

GridSlot GridWindow::Of(HWND window) {
    const GridSlot* slot = SlotOf(window);
    return slot ? *slot : nullptr;
}

GridWindow::GridWindow(HWND window) : window_(window) {
    SetFont(nullptr);
}

LRESULT CALLBACK GridWindow::Procedure(HWND window, UINT message, WPARAM word, LPARAM value) {
    return Guarded<LRESULT>(0, [&] {
        if (message == WM_NCCREATE)
            SetWindowLongPtrW(
                window, 0,
                reinterpret_cast<LONG_PTR>(new GridSlot(std::make_shared<GridWindow>(window))));
        const GridSlot grid = Of(window);
        const LRESULT answer = grid ? grid->Handle(message, word, value)
                                    : DefWindowProcW(window, message, word, value);
        if (message == WM_NCDESTROY && grid) {
            grid->window_ = nullptr;
            delete SlotOf(window);
            SetWindowLongPtrW(window, 0, 0);
        }
        return answer;
    });
}

LRESULT GridWindow::Handle(UINT message, WPARAM word, LPARAM value) {
    const HWND window = window_;
    switch (message) {
        case WM_DESTROY:
            if (edit_) CloseEdit();
            if (tip_) DestroyWindow(std::exchange(tip_, nullptr));
            return 0;
        case WM_SETFONT:
            SetFont(reinterpret_cast<HFONT>(word));
            return 0;
        case WM_GETFONT:
            return reinterpret_cast<LRESULT>(font_);
        case WM_SIZE:
            layoutStale_ = true;
            Repaint();
            return 0;
        case WM_ERASEBKGND:
            return 1;
        case WM_PAINT:
            Paint();
            return 0;
        case WM_PRINTCLIENT:
            DrawOn(reinterpret_cast<HDC>(word), Extent());
            return 0;
        case WM_VSCROLL:
            Scroll(cells_.rows, SB_VERT, LOWORD(word));
            return 0;
        case WM_HSCROLL:
            Scroll(cells_.columns, SB_HORZ, LOWORD(word));
            return 0;
        case WM_MOUSEWHEEL:
            ScrollBy(cells_.rows,
                     -GET_WHEEL_DELTA_WPARAM(word) * 3 * cells_.rows.DefaultSize() / WHEEL_DELTA);
            return 0;
        case WM_GETDLGCODE:
            return DLGC_WANTARROWS | DLGC_WANTCHARS | (settings_.tabKey ? DLGC_WANTTAB : 0);
    }
    if (HandleInput(message, word, value)) return 0;
    return DefWindowProcW(window, message, word, value);
}

bool GridWindow::Notify(GridNotice::Code code, GridPlace cell) {
    GridNotice notice{{window_, static_cast<UINT_PTR>(GetDlgCtrlID(window_)), code}, cell};
    const LRESULT refused = SendMessageW(GetParent(window_), WM_NOTIFY, notice.header.idFrom,
                                         reinterpret_cast<LPARAM>(&notice));
    return window_ && !refused;
}

void GridWindow::SetSettings(const GridSettings& settings) {
    settings_ = settings;
    tipCell_ = {};
    Repaint();
}

// ---- Rows, columns, cells ----

GridCells& GridWindow::Change() {
    layoutStale_ = true;
    // The tip shows a cell as it was, and stands where it was.
    if (tip_ && std::exchange(tipCell_, {}) != GridPlace{}) SendMessageW(tip_, TTM_POP, 0, 0);
    Repaint();
    return cells_;
}

GridCells& GridWindow::Rebuild() {
    if (edit_) CloseEdit();
    return Change();
}

void GridWindow::InsertRow(int32_t at, const std::wstring& text) {
    // A text needs a cell.
    if (!cells_.columns.Count() && !text.empty()) Rebuild().SetColumnCount(1);
    Rebuild().InsertRow(at);
    if (focus_.row >= at) ++focus_.row;
    if (!text.empty()) cells_.At({at, 0}).text = text;
}

void GridWindow::InsertColumn(int32_t at, const std::wstring& heading) {
    if (!cells_.rows.Count() && !heading.empty()) Rebuild().SetRowCount(1);
    Rebuild().InsertColumn(at);
    if (focus_.column >= at) ++focus_.column;
    if (sortedBy_ >= at) ++sortedBy_;
    for (int32_t row = 0; row < cells_.rows.Count(); ++row)
        cells_.At({row, at}).format = DT_CENTER | DT_VCENTER | DT_SINGLELINE;
    if (!heading.empty()) cells_.At({0, at}).text = heading;
}

void GridWindow::DeleteRow(int32_t at) {
    Rebuild().DeleteRow(at);
    if (focus_.row > at) --focus_.row;
}

void GridWindow::DeleteColumn(int32_t at) {
    Rebuild().DeleteColumn(at);
    if (focus_.column > at) --focus_.column;
    if (sortedBy_ == at) sortedBy_ = -1;
    if (sortedBy_ > at) --sortedBy_;
}

void GridWindow::Clear() {
    Rebuild().SetRowCount(0);
    cells_.SetColumnCount(0);
    sortedBy_ = -1;
}

void GridWindow::ClearMovingRows() {
    Rebuild().SetRowCount(cells_.rows.FirstMoving());
}

void GridWindow::Sort(int32_t column, bool ascending) {
    Rebuild().Sort(column, ascending);
    sortedBy_ = column;
    ascending_ = ascending;
}

// ---- Fonts and sizes ----

void GridWindow::SetFont(HFONT font) {
    font_ = font ? font : static_cast<HFONT>(GetStockObject(DEFAULT_GUI_FONT));
    fontRecord_ = {};
    GetObjectW(font_, sizeof(fontRecord_), &fontRecord_);
    cells_.rows.SetNaturalSize(TextRuler(window_).Measure(L"M", font_, 0).cy + spaceDown);
    Change();
}

const LOGFONTW& GridWindow::FontOf(GridPlace cell) const {
    const GridFont* font = cells_.At(cell).font;
    return font ? font->record : fontRecord_;
}

const GridFont* GridWindow::FindFont(const LOGFONTW& record) {
    for (const auto& font : fonts_)
        if (!std::memcmp(&font->record, &record, sizeof(record))) return font.get();
    auto font = std::make_unique<GridFont>();
    font->record = record;
    font->handle.reset(CreateFontIndirectW(&record));
    return fonts_.emplace_back(std::move(font)).get();
}

static HFONT HandleOf(const GridFont* font, HFONT otherwise) {
    return font ? font->handle.get() : otherwise;
}

SIZE GridWindow::Measure(GridPlace place, const std::wstring& text) const {
    const GridCell& cell = cells_.At(place);
    return TextRuler(window_).Measure(text, HandleOf(cell.font, font_), cell.format);
}

void GridWindow::FitColumn(int32_t column, GridSizing sizing) {
    if (sizing == GridSizing::Default) sizing = static_cast<GridSizing>(settings_.sizing);
    const int32_t firstMoving = cells_.rows.FirstMoving();
    const int32_t first = sizing == GridSizing::Data ? firstMoving : 0;
    const int32_t end = sizing == GridSizing::Header ? firstMoving : cells_.rows.Count();
    TextRuler ruler(window_);
    LONG width = 0;
    for (int32_t row = first; row < end; ++row) {
        const GridCell& cell = cells_.At({row, column});
        if (cell.text.empty()) continue;
        width =
            std::max(width, ruler.Measure(cell.text, HandleOf(cell.font, font_), cell.format).cx +
                                spaceAcross);
    }
    // An empty column stays as it is; it would be gone otherwise.
    if (width) Change().columns.SetSize(column, width);
}

void GridWindow::FitRow(int32_t row) {
    TextRuler ruler(window_);
    LONG height = cells_.rows.DefaultSize();
    for (int32_t column = 0; column < cells_.columns.Count(); ++column) {
        const GridCell& cell = cells_.At({row, column});
        const int32_t width = std::max(1, cells_.columns.Size(column) - spaceAcross);
        height = std::max(
            height, ruler.Measure(cell.text, HandleOf(cell.font, font_), cell.format, width).cy +
                        spaceDown);
    }
    Change().rows.SetSize(row, height);
}

void GridWindow::FitColumns(GridSizing sizing) {
    for (int32_t column = 0; column < cells_.columns.Count(); ++column) FitColumn(column, sizing);
}

void GridWindow::FitRows() {
    for (int32_t row = 0; row < cells_.rows.Count(); ++row) FitRow(row);
}

void GridWindow::Expand(GridAxis& axis, bool fixedToo, int32_t extent) {
    int32_t spare = extent - axis.Total();
    std::vector<int32_t> shown;
    for (int32_t index = fixedToo ? 0 : axis.FirstMoving(); index < axis.Count(); ++index)
        if (axis.Size(index)) shown.push_back(index);
    if (spare <= 0 || shown.empty()) return;
    int32_t left = static_cast<int32_t>(shown.size());
    for (const int32_t index : shown) {
        const int32_t share = spare / left--;
        axis.SetSize(index, axis.Size(index) + share);
        spare -= share;
    }
    Change();
}

void GridWindow::ExpandLastColumn() {
    const int32_t spare = Extent().cx - cells_.columns.Total();
    const int32_t last = cells_.columns.Count() - 1;
    if (last >= 0 && spare > 0) Change().columns.SetSize(last, cells_.columns.Size(last) + spare);
}

// ---- Layout ----

SIZE GridWindow::Extent() {
    UpdateScrollBars();
    RECT client{};
    GetClientRect(window_, &client);
    return {client.right, client.bottom};
}

void GridWindow::Repaint() {
    // Thousands of cells can be set before the next painting.
    if (!std::exchange(stale_, true)) InvalidateRect(window_, nullptr, FALSE);
}

void GridWindow::UpdateScrollBars() {
    if (!std::exchange(layoutStale_, false)) return;
    RECT client{};
    GetClientRect(window_, &client);
    const LONG style = GetWindowLongW(window_, GWL_STYLE);
    const int32_t barWidth = GetSystemMetrics(SM_CXVSCROLL);
    const int32_t barHeight = GetSystemMetrics(SM_CYHSCROLL);
    int32_t width = client.right + (style & WS_VSCROLL ? barWidth : 0);
    int32_t height = client.bottom + (style & WS_HSCROLL ? barHeight : 0);
    // Each bar takes room that can make the other one necessary.
    const bool tall = cells_.rows.Total() > height;
    const bool wide = cells_.columns.Total() > width - (tall ? barWidth : 0);
    if (wide) height -= barHeight;
    if (cells_.rows.Total() > height) width -= barWidth;

    const auto set = [&](int32_t bar, GridAxis& axis, int32_t extent) {
        axis.ScrollTo(axis.Scrolled(), extent);
        SCROLLINFO info{sizeof(info), SIF_ALL};
        info.nMax = std::max(0, axis.Total() - 1);
        info.nPage = std::max(0, extent);
        info.nPos = axis.Scrolled();
        SetScrollInfo(window_, bar, &info, TRUE);
    };
    set(SB_VERT, cells_.rows, height);
    set(SB_HORZ, cells_.columns, width);
}

void GridWindow::Scroll(GridAxis& axis, int32_t bar, int32_t action) {
    const SIZE extent = Extent();
    const int32_t page = (bar == SB_VERT ? extent.cy : extent.cx) - axis.FixedEnd();
    SCROLLINFO info{sizeof(info), SIF_TRACKPOS};
    GetScrollInfo(window_, bar, &info);
    switch (action) {
        case SB_LINEUP:
            return ScrollBy(axis, -axis.DefaultSize());
        case SB_LINEDOWN:
            return ScrollBy(axis, axis.DefaultSize());
        case SB_PAGEUP:
            return ScrollBy(axis, -page);
        case SB_PAGEDOWN:
            return ScrollBy(axis, page);
        case SB_THUMBPOSITION:
        case SB_THUMBTRACK:
            return ScrollBy(axis, info.nTrackPos - axis.Scrolled());
        case SB_TOP:
            return ScrollBy(axis, -axis.Scrolled());
        case SB_BOTTOM:
            return ScrollBy(axis, axis.Total());
    }
}

void GridWindow::ScrollBy(GridAxis& axis, int32_t distance) {
    EndEdit(true);
    if (!window_) return;
    const SIZE extent = Extent();
    if (axis.ScrollTo(axis.Scrolled() + distance, &axis == &cells_.rows ? extent.cy : extent.cx))
        Change();
}

bool GridWindow::IsVisible(GridPlace cell) {
    const SIZE extent = Extent();
    return cells_.rows.IsVisible(cell.row, extent.cy) &&
           cells_.columns.IsVisible(cell.column, extent.cx);
}

void GridWindow::ScrollIntoView(GridPlace cell) {
    const SIZE extent = Extent();
    const bool down = cells_.rows.ScrollIntoView(cell.row, extent.cy);
    const bool across = cells_.columns.ScrollIntoView(cell.column, extent.cx);
    if (down || across) Change();
}

// ---- Where the user is ----

GridPlace GridWindow::Focus() const {
    const GridPlace focus{std::min(focus_.row, cells_.rows.Count() - 1),
                          std::min(focus_.column, cells_.columns.Count() - 1)};
    return cells_.IsValid(focus) ? focus : GridPlace{};
}

void GridWindow::SetFocusCell(GridPlace cell) {
    focus_ = anchor_ = cell;
    ScrollIntoView(cell);
    Repaint();
}

void GridWindow::Select(const GridRange& range) {
    Change().DeselectAll();
    cells_.Select(range);
}

}  // namespace corvak
