// The grid control: a child window of the class "CorvakGrid". It draws the cells, scrolls, and lets
// its user select, edit, sort and resize them.
//
//     const std::shared_ptr<GridWindow> grid = GridWindow::Of(window);
//     grid->Change({row, column}).text = L"text";
//
// Its parent is told what the user does with WM_NOTIFY and a `GridNotice`, which can refuse some of
// it. Whoever is told may do anything, destroying the grid included. Changes that come through this
// interface are not told.
#pragma once

#include "base/windows_api.h"

#include <memory>
#include <string>
#include <vector>

#include "corvak/forms/controls/grid_cells.h"
#include "corvak/forms/font.h"

namespace corvak {

struct GridNotice {
    enum Code : UINT {
        SelectionChanging = 1,  // an answer that isn't 0 refuses it
        SelectionChanged,
        BeginEdit,
        EndEdit,  // the cell has its new text already; an answer that isn't 0 restores the old one
    };
    NMHDR header;
    GridPlace cell;
};

struct GridFont {
    LOGFONTW record{};
    GdiObject<HFONT> handle;
};

// Which rows count when a column is sized to its contents.
enum class GridSizing : int32_t { Default, Header, Data, Both };

// How the grid looks and what its user may do. All of it can change at any time.
struct GridSettings {
    int32_t sizing = 3;  // a GridSizing, for a double click on a column's border
    int32_t lines = 3;   // 1 below rows, 2 beside columns
    int32_t editable = 1;
    int32_t listMode = 0;            // whole rows are selected
    int32_t singleRowSelection = 0;  // one of them; counts only in list mode
    int32_t singleColumnSelection = 0;
    int32_t cellSelection = 1;
    int32_t fixedRowSelection = 1;     // a click on a column's header selects the column
    int32_t fixedColumnSelection = 1;  // a click on a row's header selects the row
    int32_t rowResize = 1;
    int32_t columnResize = 1;
    int32_t tabKey = 1;
    int32_t titleTips = 1;   // the whole text of a cell that is too small for it
    int32_t trackFocus = 1;  // the focus cell's headers stand out
    int32_t frameFocus = 1;
    int32_t unhideRows = 1;  // hidden ones can be dragged out
    int32_t unhideColumns = 1;
    int32_t hideRows = 1;  // they can be dragged shut
    int32_t hideColumns = 1;
    int32_t headerSort = 1;  // a click on a column's header sorts by it
    // What no cell covers. 16 is the number of a system colour: the grey of shadows.
    int32_t backColor = 16;
    int32_t lineColor = 0x00C0C0C0;
    int32_t tipBackColor = static_cast<int32_t>(GridDefaultColor);
    int32_t tipTextColor = static_cast<int32_t>(GridDefaultColor);
};

class GridWindow {
  public:
    static const wchar_t* ClassName();  // registers the class
    // Null for any other window. Who holds the answer while the window goes has a grid without one.
    static std::shared_ptr<GridWindow> Of(HWND window);

    explicit GridWindow(HWND window);
    GridWindow(const GridWindow&) = delete;
    GridWindow& operator=(const GridWindow&) = delete;

    const GridCells& Cells() const { return cells_; }
    const GridSettings& Settings() const { return settings_; }
    void SetSettings(const GridSettings& settings);

    // ---- Rows, columns, cells ----

    // For one change at a time: what is got here is drawn anew.
    GridCells& Change();
    GridCell& Change(GridPlace cell) { return Change().At(cell); }
    // The same for the number and the order of rows and columns. Nothing stays in editing.
    GridCells& Rebuild();

    void InsertRow(int32_t at, const std::wstring& text);
    void InsertColumn(int32_t at, const std::wstring& heading);
    void DeleteRow(int32_t at);
    void DeleteColumn(int32_t at);
    void Clear();
    void ClearMovingRows();
    void Sort(int32_t column, bool ascending);

    // The cell's own, or the grid's.
    const LOGFONTW& FontOf(GridPlace cell) const;
    // Kept as long as the grid; equal records share one.
    const GridFont* FindFont(const LOGFONTW& record);

    // ---- Where the user is ----

    GridPlace Focus() const;  // none in a grid without cells
    void SetFocusCell(GridPlace cell);
    void Select(const GridRange& range);  // nothing else stays selected
    bool IsVisible(GridPlace cell);
    void ScrollIntoView(GridPlace cell);
    bool IsEditing(GridPlace cell) const { return edit_ && editing_ == cell; }

    // ---- Sizes ----

    SIZE Measure(GridPlace cell, const std::wstring& text) const;
    void FitColumn(int32_t column, GridSizing sizing);
    void FitRow(int32_t row);
    void FitColumns(GridSizing sizing);
    void FitRows();
    // What is left of the window is shared among the rows or columns that aren't hidden.
    void ExpandRows(bool fixedToo) { Expand(cells_.rows, fixedToo, Extent().cy); }
    void ExpandColumns(bool fixedToo) { Expand(cells_.columns, fixedToo, Extent().cx); }
    void ExpandLastColumn();

  private:
    static LRESULT CALLBACK Procedure(HWND window, UINT message, WPARAM word, LPARAM value);
    static LRESULT CALLBACK EditProcedure(HWND edit, UINT message, WPARAM word, LPARAM value);
    LRESULT Handle(UINT message, WPARAM word, LPARAM value);
    bool HandleInput(UINT message, WPARAM word, LPARAM value);  // in grid_input.cpp
    // False when the parent refused, or when the grid is gone.
    bool Notify(GridNotice::Code code, GridPlace cell);

    // Layout.
    SIZE Extent();
    void SetFont(HFONT font);
    void Repaint();
    void UpdateScrollBars();
    void Scroll(GridAxis& axis, int32_t bar, int32_t action);
    void ScrollBy(GridAxis& axis, int32_t distance);
    void Expand(GridAxis& axis, bool fixedToo, int32_t extent);

    // Painting (grid_paint.cpp).
    void Paint();
    void DrawOn(HDC target, SIZE extent) const;
    void DrawCell(HDC target, GridPlace place, const RECT& bounds) const;
    void DrawHeader(HDC target, GridPlace place, const RECT& bounds) const;

    // The user (grid_input.cpp).
    enum class Choice { One, Extend, Add };
    void Choose(GridPlace cell, Choice choice);
    void ChooseHeader(GridPlace header);
    GridRange Widen(GridPlace from, GridPlace to) const;
    GridPlace CellAt(POINT point) const;
    struct Border {
        GridAxis* axis = nullptr;
        int32_t index = -1;
    };
    Border BorderAt(POINT point);
    void Press(POINT point, WPARAM keys);
    void Drag(POINT point);
    void Resize(POINT point);
    void DoubleClick(POINT point);
    bool PressKey(WPARAM key);
    void TabOn(bool back);
    void ShowTip(POINT point);

    // Editing (grid_edit.cpp).
    void BeginEdit(GridPlace cell, wchar_t typed = 0);
    void EndEdit(bool keep);
    std::wstring CloseEdit();
    bool PressEditKey(WPARAM key);

    HWND window_;
    GridCells cells_;
    GridSettings settings_;
    std::vector<std::unique_ptr<GridFont>> fonts_;
    HFONT font_ = nullptr;  // the parent's
    LOGFONTW fontRecord_{};

    GridPlace focus_;
    GridPlace anchor_;  // where an extended selection begins
    int32_t sortedBy_ = -1;
    bool ascending_ = false;

    bool stale_ = false;  // a repaint is on its way
    bool layoutStale_ = true;
    bool selecting_ = false;  // the mouse is dragged over cells
    Border resized_;

    HWND edit_ = nullptr;
    WNDPROC editProcedure_ = nullptr;
    GridPlace editing_;

    HWND tip_ = nullptr;
    GridPlace tipCell_;
};

}  // namespace corvak
