#include "standin/framemaker/layout/cell_selection.h"

#include <climits>

#include "host/symbols/numbers.h"
#include "standin/framemaker/layout/layout.h"
#include "standin/framemaker/layout/tables.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

void SetBounds(Object& table, HostId top, HostId bottom, int32_t left, int32_t right) {
    table.Set(TopRowSelection, Value::Id(top));
    table.Set(BottomRowSelection, Value::Id(bottom));
    table.Set(LeftColNum, Value::Integer(left));
    table.Set(RightColNum, Value::Integer(right));
}

// Rows and columns count from 0.
int32_t SelectCells(HostId document, HostId tableId, int32_t topRow, int32_t bottomRow,
                    int32_t leftColumn, int32_t rightColumn) {
    constexpr int32_t wholeTable = INT_MIN;
    Object* table = FindObject(document, tableId);
    if (!table) return TheSession().error;
    if (table->Type() != ObjectType::Tbl) return Fail(HostErrors::BadObjId);
    Contents& contents = *FindContents(document);
    if (topRow == wholeTable) {
        topRow = leftColumn = 0;
        bottomRow = table->Int(TblNumRows) - 1;
        rightColumn = table->Int(TblNumCols) - 1;
    }
    Row* top = RowAt(contents, *table, topRow);
    Row* bottom = RowAt(contents, *table, bottomRow);
    if (!top || !bottom || topRow > bottomRow || leftColumn < 0 || leftColumn > rightColumn ||
        rightColumn >= table->Int(TblNumCols))
        return Fail(HostErrors::OutOfRange);
    SelectNoCells(contents);
    contents.selection.text = {};
    contents.selection.elements = {};
    contents.file.Set(SelectedTbl, Value::Id(tableId));
    SetBounds(*table, top->id, bottom->id, leftColumn, rightColumn);
    return 0;
}

template <HostProperty number>
Value GetColumn(const Target& target) {
    const Object& table = *target.object;
    const Contents& contents = *FindContents(target.document);
    Column* column =
        table.Id(TopRowSelection) ? ColumnAt(contents, table, table.Int(number)) : nullptr;
    return Value::Id(column ? column->id : 0);
}

}  // namespace

Table* SelectedTable(const Contents& contents) {
    return static_cast<Table*>(contents.Find(contents.file.Id(SelectedTbl)));
}

CellRange SelectedRange(const Contents& contents, const Table& table) {
    CellRange range{table.Id(TopRowSelection), 1, table.Int(LeftColNum), 0};
    range.columns = table.Int(RightColNum) - range.column + 1;
    for (HostId row = range.row; row != table.Id(BottomRowSelection); ++range.rows)
        row = contents.Find(row)->Id(NextRowInTbl);
    return range;
}

void SelectNoCells(Contents& contents) {
    if (Table* table = SelectedTable(contents)) SetBounds(*table, 0, 0, 0, 0);
    contents.file.Set(SelectedTbl, Value::Id(0));
}

void AddCellSelectionRules(PropertyRules& rules) {
    constexpr HostObjectType table = ObjectType::Tbl;
    rules.Protect(ObjectType::Doc, SelectedTbl);
    for (HostProperty bound : {TopRowSelection, BottomRowSelection, LeftColNum, RightColNum})
        rules.Protect(table, bound);
    rules.Derive(table, FirstColumnInSelection, GetColumn<LeftColNum>);
    rules.Derive(table, LastColumnInSelection, GetColumn<RightColNum>);
}

void ServeCellSelection(HostCallTable& calls) {
    calls.SelectCells = SelectCells;
}

}  // namespace framemaker
