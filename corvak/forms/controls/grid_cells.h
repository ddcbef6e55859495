// What a grid contains: its cells, their looks and which of them are selected. Rows and columns
// count from 0 here.
//
// Fixed cells are headers: they can't be selected or sorted.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/screen_scale.h"
#include "corvak/forms/controls/grid_axis.h"

namespace corvak {

struct GridFont;

// Stands where a cell has no colour of its own.
inline constexpr uint32_t GridDefaultColor = 0xFF000000;

struct GridCell {
    // In the middle of the height, on one line, cut with an ellipsis; no "&" is a shortcut.
    static constexpr uint32_t defaultFormat = 4 | 32 | 2048 | 32768;

    std::wstring text;
    uint32_t format = defaultFormat;  // flags of DrawText
    int32_t data = 0;                 // a script's
    uint32_t backColor = GridDefaultColor;
    uint32_t textColor = GridDefaultColor;
    const GridFont* font = nullptr;  // null for the grid's own
    bool modified = false;           // by the user
    bool selected = false;
};

struct GridPlace {
    int32_t row = -1;
    int32_t column = -1;
    bool operator==(const GridPlace&) const = default;
};

// Both ends belong to it. Empty while `first` is behind `last`.
struct GridSpan {
    int32_t first = 0;
    int32_t last = -1;

    bool Has(int32_t index) const { return index >= first && index <= last; }
    void Include(int32_t index);
    void Inserted(int32_t at);
    void Removed(int32_t at);
};
struct GridRange {
    GridSpan rows, columns;
};

class GridCells {
  public:
    GridCells() : rows(ToScreen(20)), columns(ToScreen(80)) {}

    // Sizes and headers. The number of rows and columns is changed here, not there.
    GridAxis rows, columns;

    bool IsValid(GridPlace place) const {
        return place.row >= 0 && place.row < rows.Count() && place.column >= 0 &&
               place.column < columns.Count();
    }
    bool IsFixed(GridPlace place) const {
        return rows.IsFixed(place.row) || columns.IsFixed(place.column);
    }
    GridCell& At(GridPlace place) { return cells_[place.row][place.column]; }
    const GridCell& At(GridPlace place) const { return cells_[place.row][place.column]; }

    void SetRowCount(int32_t count);
    void SetColumnCount(int32_t count);
    void InsertRow(int32_t at);
    void InsertColumn(int32_t at);
    void DeleteRow(int32_t at);
    void DeleteColumn(int32_t at);
    // By the column's texts, as the user's language orders them. Equal rows keep their order.
    void Sort(int32_t column, bool ascending);

    // Of the range, what can be selected.
    void Select(const GridRange& range, bool select = true);
    void DeselectAll();
    int32_t SelectedCount() const { return selectedCount_; }
    // The smallest range that has all selected cells.
    GridRange Selection() const;

  private:
    using Row = std::vector<GridCell>;

    void CountSelected(const Row& row, int32_t factor);

    std::vector<Row> cells_;
    int32_t selectedCount_ = 0;
    // No selected cell is outside, so that a single one is found at once in a large grid.
    GridRange selectedWithin_;
};

}  // namespace corvak
