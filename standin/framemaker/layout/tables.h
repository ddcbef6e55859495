// Tables: rows of cells, and the columns beside them. Headings come first, then the body, then
// footings. Every cell holds text of its own; so does the table, for its title.
//
// All links and counts are stored as the properties in which clients read them, so every step takes
// the same time in a large table as in a small one.
#pragma once

#include "host/symbols/numbers.h"
#include "hostkit/metrics.h"
#include "standin/framemaker/documents/text.h"
#include "standin/framemaker/objects/tree.h"

namespace framemaker {

struct Table : TextObject {
    using TextObject::TextObject;
    void Detach(HostId document, std::vector<HostId>& doomed) override;
};

struct Row : Object {
    using Object::Object;
    void Detach(HostId document, std::vector<HostId>& doomed) override;
};

struct Cell : TextObject {
    using TextObject::TextObject;
    void Detach(HostId document, std::vector<HostId>& doomed) override;
};

struct Column : Object {
    using Object::Object;
    void Detach(HostId document, std::vector<HostId>& doomed) override;
};

// Cells side by side, from a row and a column on.
struct CellRange {
    HostId row;
    int32_t rows;
    int32_t column;
    int32_t columns;
};

Tree RowsOf(Contents& contents, Object& table);
Tree CellsOf(Contents& contents, Object& row);
Tree ColumnsOf(Contents& contents, Object& table);

// After `previous`, or first, with empty cells.
Row& AddRow(Contents& contents, Table& table, HostId previous, int32_t rowType);
// As the call AddRows does it, but without elements: what fills the rows brings its own.
int32_t AddPlainRows(HostId document, HostId row, int32_t place, int32_t count);
// The first new column has this number.
void AddColumns(Contents& contents, Table& table, int32_t number, int32_t count);
// Out of the table. The columns and their cells are left to be deleted.
std::vector<HostId> TakeColumns(Contents& contents, Table& table, int32_t number, int32_t count);

// Rows and columns count from 0; null when there is none.
Row* RowAt(const Contents& contents, const Object& table, int32_t number);
Cell* CellAt(const Contents& contents, const Object& row, int32_t column);
Column* ColumnAt(const Contents& contents, const Object& table, int32_t number);
// Whether a row or column can be seen: a condition may hide it.
bool IsShown(const Contents& contents, const Object& part);
// The cells of a row that can be seen, from left to right.
std::vector<Cell*> ShownCells(const Contents& contents, const Object& row);
// Of a row, cell or column.
Table& TableOf(const Contents& contents, const Object& part);

// Visits the cells of a range, row by row. Those beyond the table are left out.
template <class Visit>
void ForEachCell(const Contents& contents, const CellRange& range, Visit visit) {
    const Object* row = contents.Find(range.row);
    for (int32_t i = 0; row && i < range.rows; ++i) {
        Cell* cell = CellAt(contents, *row, range.column);
        for (int32_t j = 0; cell && j < range.columns; ++j) {
            visit(*cell);
            cell = static_cast<Cell*>(contents.Find(cell->Id(PropertyCode::NextCellInRow)));
        }
        row = contents.Find(row->Id(PropertyCode::NextRowInTbl));
    }
}

inline constexpr HostMetric usualColumnWidth = 72 * HostOnePoint;
std::vector<HostMetric> WidthsOf(const Object& table);  // of its columns

// New tables of the format have 5 columns, a heading and 4 rows, until it is told otherwise.
Object& AddTableFormat(ObjectSpace& contents);

}  // namespace framemaker
