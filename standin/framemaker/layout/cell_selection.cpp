/*
 * Keeps one selection of table cells per document as a record in its contents: the table, the top
 * and bottom rows by id, and the left and right columns by number. The host call checks a range
 * and writes that record; the derived properties and SelectedRange read it back. Nothing is stored
 * in the tables themselves, so their properties are worked out from the record at each read.
 */
#include "standin/framemaker/layout/cell_selection.h"

#include <climits>

#include "host/symbols/numbers.h"
#include "standin/framemaker/layout/layout.h"
#include "standin/framemaker/layout/tables.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// Rows and columns count from 0.
int32_t SelectCells(HostId document, HostId tableId, int32_t topRow, int32_t bottomRow,
                    int32_t leftColumn, int32_t rightColumn) {
    // INT_MIN as the top row selects the whole table and the other three numbers are ignored: 3
    // rows and 4 columns give rows 0 to 2 and columns 0 to 3.
    constexpr int32_t wholeTable = INT_MIN;
    Object* table = FindObject(document, tableId, ObjectType::Tbl);
    if (!table) return TheSession().error;
    Contents& contents = *FindContents(document);
    if (topRow == wholeTable) {
        topRow = leftColumn = 0;
        bottomRow = table->Int(TblNumRows) - 1;
        rightColumn = table->Int(TblNumCols) - 1;
    }
    Row* top = RowAt(contents, *table, topRow);
    Row* bottom = RowAt(contents, *table, bottomRow);
    // All checks come before the record is touched, so a refused call leaves the old selection as
    // it was.
    if (!top || !bottom || topRow > bottomRow || leftColumn < 0 || leftColumn > rightColumn ||
        rightColumn >= table->Int(TblNumCols))
        return Fail(HostErrors::OutOfRange);
    // Resets the whole selection and not just its cells, so that nothing selected before stays
    // beside the new cells.
    contents.selection = {};
    contents.selection.cells = {tableId, top->id, bottom->id, leftColumn, rightColumn};
    return 0;
}

// ---- Properties: zeros for tables without selected cells ----

SelectedCells SelectedIn(const Target& target) {
    const SelectedCells& cells = FindContents(target.document)->selection.cells;
    return cells.table == target.object->id ? cells : SelectedCells{};
}

Value GetTable(const Target& target) {
    return Value::Id(target.object->contents->selection.cells.table);
}
template <HostId SelectedCells::*row>
Value GetRow(const Target& target) {
    return Value::Id(SelectedIn(target).*row);
}
template <int32_t SelectedCells::*number>
Value GetNumber(const Target& target) {
    return Value::Integer(SelectedIn(target).*number);
}
template <int32_t SelectedCells::*number>
Value GetColumn(const Target& target) {
    SelectedCells cells = SelectedIn(target);
    const Contents& contents = *FindContents(target.document);
    // Without the test for a table, the zeros of an empty record would be taken for column 0 and
    // name the first column.
    return IdOrNone(cells.table ? ColumnAt(contents, *target.object, cells.*number) : nullptr);
}

}  // namespace

Table* SelectedTable(const Contents& contents) {
    return static_cast<Table*>(contents.Find(contents.selection.cells.table));
}

// Without selected cells this still gives one row and one column, with row id 0, so ask
// SelectedTable first.
CellRange SelectedRange(const Contents& contents) {
    const SelectedCells& cells = contents.selection.cells;
    CellRange range{cells.top, 1, cells.left, cells.right - cells.left + 1};
    // Walks the chain of rows and needs the bottom row to follow the top one, which SelectCells
    // checks. From row 2 to row 4 it takes two steps, and the count goes from 1 to 3.
    for (HostId row = cells.top; row != cells.bottom; ++range.rows)
        row = contents.Find(row)->Id(NextRowInTbl);
    return range;
}

void AddCellSelectionRules(PropertyRules& rules) {
    constexpr HostObjectType table = ObjectType::Tbl;
    rules.Derive(ObjectType::Doc, SelectedTbl, GetTable);
    rules.Derive(table, TopRowSelection, GetRow<&SelectedCells::top>);
    rules.Derive(table, BottomRowSelection, GetRow<&SelectedCells::bottom>);
    rules.Derive(table, LeftColNum, GetNumber<&SelectedCells::left>);
    rules.Derive(table, RightColNum, GetNumber<&SelectedCells::right>);
    rules.Derive(table, FirstColumnInSelection, GetColumn<&SelectedCells::left>);
    rules.Derive(table, LastColumnInSelection, GetColumn<&SelectedCells::right>);
}

void ServeCellSelection(HostCallTable& calls) {
    calls.SelectCells = SelectCells;
}

}  // namespace framemaker
