#include "corvak/forms/controls/grid_cells.h"

#include <algorithm>
#include <numeric>

#include "base/windows_api.h"

namespace corvak {

void GridSpan::Include(int32_t index) {
    if (first > last) first = last = index;
    first = std::min(first, index);
    last = std::max(last, index);
}

void GridSpan::Inserted(int32_t at) {
    if (at <= first) ++first;
    if (at <= last) ++last;
}

void GridSpan::Removed(int32_t at) {
    if (at < first) --first;
    if (at <= last) --last;
}

// ---- Rows and columns ----

void GridCells::CountSelected(const Row& row, int32_t factor) {
    selectedCount_ +=
        factor * static_cast<int32_t>(std::count_if(
                     row.begin(), row.end(), [](const GridCell& cell) { return cell.selected; }));
}

void GridCells::SetRowCount(int32_t count) {
    for (int32_t row = count; selectedCount_ && row < rows.Count(); ++row)
        CountSelected(cells_[row], -1);
    cells_.resize(count, Row(columns.Count()));
    rows.SetCount(count);
    selectedWithin_.rows.last = std::min(selectedWithin_.rows.last, count - 1);
}

void GridCells::SetColumnCount(int32_t count) {
    selectedCount_ = 0;
    for (Row& row : cells_) {
        row.resize(count);
        CountSelected(row, 1);
    }
    columns.SetCount(count);
    selectedWithin_.columns.last = std::min(selectedWithin_.columns.last, count - 1);
}

void GridCells::InsertRow(int32_t at) {
    cells_.insert(cells_.begin() + at, Row(columns.Count()));
    rows.Insert(at);
    selectedWithin_.rows.Inserted(at);
}

void GridCells::InsertColumn(int32_t at) {
    for (Row& row : cells_) row.insert(row.begin() + at, GridCell());
    columns.Insert(at);
    selectedWithin_.columns.Inserted(at);
}

void GridCells::DeleteRow(int32_t at) {
    CountSelected(cells_[at], -1);
    cells_.erase(cells_.begin() + at);
    rows.Remove(at);
    selectedWithin_.rows.Removed(at);
}

void GridCells::DeleteColumn(int32_t at) {
    for (Row& row : cells_) {
        selectedCount_ -= row[at].selected;
        row.erase(row.begin() + at);
    }
    columns.Remove(at);
    selectedWithin_.columns.Removed(at);
}

void GridCells::Sort(int32_t column, bool ascending) {
    std::vector<int32_t> order(rows.Count());
    std::iota(order.begin(), order.end(), 0);
    const auto isBefore = [&](int32_t a, int32_t b) {
        if (!ascending) std::swap(a, b);
        return lstrcmpiW(cells_[a][column].text.c_str(), cells_[b][column].text.c_str()) < 0;
    };
    std::stable_sort(order.begin() + rows.FirstMoving(), order.end(), isBefore);

    std::vector<Row> sorted;
    sorted.reserve(order.size());
    for (const int32_t index : order) sorted.push_back(std::move(cells_[index]));
    cells_.swap(sorted);
    rows.Reorder(order);
    if (selectedCount_) selectedWithin_.rows = {0, rows.Count() - 1};
}

// ---- The selection ----

void GridCells::Select(const GridRange& range, bool select) {
    const GridRange within = {{std::max(range.rows.first, rows.FirstMoving()),
                               std::min(range.rows.last, rows.Count() - 1)},
                              {std::max(range.columns.first, columns.FirstMoving()),
                               std::min(range.columns.last, columns.Count() - 1)}};
    for (int32_t row = within.rows.first; row <= within.rows.last; ++row) {
        for (int32_t column = within.columns.first; column <= within.columns.last; ++column) {
            GridCell& cell = cells_[row][column];
            if (cell.selected == select) continue;
            cell.selected = select;
            selectedCount_ += select ? 1 : -1;
            if (!select) continue;
            selectedWithin_.rows.Include(row);
            selectedWithin_.columns.Include(column);
        }
    }
}

void GridCells::DeselectAll() {
    // Headers too: they may have been plain cells when they were selected.
    if (selectedCount_)
        for (int32_t row = selectedWithin_.rows.first; row <= selectedWithin_.rows.last; ++row)
            for (GridCell& cell : cells_[row]) cell.selected = false;
    selectedCount_ = 0;
    selectedWithin_ = {};
}

GridRange GridCells::Selection() const {
    GridRange selection;
    if (!selectedCount_) return selection;
    for (int32_t row = selectedWithin_.rows.first; row <= selectedWithin_.rows.last; ++row) {
        const Row& cells = cells_[row];
        for (int32_t column = selectedWithin_.columns.first; column <= selectedWithin_.columns.last;
             ++column) {
            if (!cells[column].selected) continue;
            selection.rows.Include(row);
            selection.columns.Include(column);
        }
    }
    return selection;
}

}  // namespace corvak
