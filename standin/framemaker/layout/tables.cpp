/*
 * Builds tables and takes them apart as linked objects. Rows, cells and columns hang together by
 * id properties, and the counts, column numbers and widths stored beside them are brought up to
 * date in the same call. AddRow gives a row as many cells as TblNumCols says, while AddColumns and
 * TakeColumns change the column chain first and then go through the rows, so that cell n of a row
 * stays under column n. The Detach methods serve deletion: they unhook an object from its table
 * and put into `doomed` the ids that go with it.
 */
#include "standin/framemaker/layout/tables.h"

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/conditional_text.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

constexpr TreeLinks rowLinks = {.parent = RowTbl,
                                .firstChild = FirstRowInTbl,
                                .lastChild = LastRowInTbl,
                                .next = NextRowInTbl,
                                .previous = PrevRowInTbl};
// No lastChild is named here, unlike for rows and columns. Code in this file reaches a row's cells
// by walking from the first.
constexpr TreeLinks cellLinks = {.parent = CellRow,
                                 .firstChild = FirstCellInRow,
                                 .next = NextCellInRow,
                                 .previous = PrevCellInRow};
constexpr TreeLinks columnLinks = {.parent = ColumnTbl,
                                   .firstChild = FirstColumnInTbl,
                                   .lastChild = LastColumnInTbl,
                                   .next = NextColumnInTbl,
                                   .previous = PrevColumnInTbl};

// A negative change counts down, as when Row::Detach passes -1.
void AddTo(Object& object, HostProperty count, int32_t change) {
    object.Set(count, Value::Integer(object.Int(count) + change));
}

// Takes `number` steps along `next`: 0 gives the first object itself, 2 the third. A negative
// number or one past the end gives null, and AddColumns counts on that when it asks for number - 1
// of 0.
Object* At(const Contents& contents, HostId first, HostProperty next, int32_t number) {
    Object* object = number < 0 ? nullptr : contents.Find(first);
    while (object && number-- > 0) object = contents.Find(object->Id(next));
    return object;
}

// With `previous` 0 the cell becomes the first of the row. It gets its paragraph here but no
// CellColNum, so callers run Number over the row afterwards.
HostId AddCell(Contents& contents, Object& row, HostId previous) {
    Cell& cell = contents.Make<Cell>(ObjectType::Cell);
    AddParagraph(contents, cell, nullptr);
    CellsOf(contents, row).Insert(row.id, previous, cell.id);
    return cell.id;
}

// The objects of a chain count from 0, beginning with this one.
void Number(const Contents& contents, HostId id, HostProperty next, HostProperty number,
            int32_t value) {
    // Ends where Find gives null, so an id of 0 numbers nothing. That happens when the columns
    // taken were the last ones.
    while (Object* object = contents.Find(id)) {
        object->Set(number, Value::Integer(value++));
        id = object->Id(next);
    }
}

// Reads the next link from each object, so the ids in the chain must still belong to existing
// objects. It only lists them and unlinks nothing.
void AddAll(const Contents& contents, HostId first, HostProperty next, std::vector<HostId>& ids) {
    for (HostId id = first; id; id = contents.Find(id)->Id(next)) ids.push_back(id);
}

}  // namespace

Tree RowsOf(Contents& contents, Object& table) {
    return {contents, table, rowLinks};
}
Tree CellsOf(Contents& contents, Object& row) {
    return {contents, row, cellLinks};
}
Tree ColumnsOf(Contents& contents, Object& table) {
    return {contents, table, columnLinks};
}

Row& AddRow(Contents& contents, Table& table, HostId previous, int32_t rowType) {
    Row& row = contents.Make<Row>(ObjectType::Row);
    row.Set(RowType, Value::Integer(rowType));
    // IsShown reads this flag before it looks at conditions, so a new row has to carry it.
    row.Set(RowIsShown, Value::Integer(1));
    RowsOf(contents, table).Insert(table.id, previous, row.id);
    AddTo(table, TblNumRows, 1);
    HostId cell = 0;
    // Each cell goes after the one made before it, from left to right. A table without columns
    // gets a row without cells.
    for (int32_t i = table.Int(TblNumCols); i > 0; --i) cell = AddCell(contents, row, cell);
    Number(contents, row.Id(FirstCellInRow), NextCellInRow, CellColNum, 0);
    return row;
}

// They are as wide as the one beside them.
void AddColumns(Contents& contents, Table& table, int32_t number, int32_t count) {
    // For number 0 there is no column beside, and `previous` 0 then puts the new columns first.
    const Column* beside = ColumnAt(contents, table, number - 1);
    HostId previous = beside ? beside->id : 0, first = 0;
    for (int32_t i = 0; i < count; ++i) {
        Column& column = contents.Make<Column>(ObjectType::Column);
        column.Set(ColumnIsShown, Value::Integer(1));
        ColumnsOf(contents, table).Insert(table.id, previous, column.id);
        previous = column.id;
        if (!first) first = column.id;
    }
    // Also moves up the columns behind the new ones. With 3 columns and 2 added at 1, the new ones
    // get 1 and 2, and the old 1 and 2 become 3 and 4.
    Number(contents, first, NextColumnInTbl, ColumnNum, number);
    AddTo(table, TblNumCols, count);
    SelectedCells& selected = contents.selection.cells;
    // Keeps the selected cells selected. If columns 1 to 2 are selected, two new ones at 1 make
    // that 3 to 4; two new ones at 2 move only the right bound, giving 1 to 4.
    for (int32_t* bound : {&selected.left, &selected.right})
        if (selected.table == table.id && *bound >= number) *bound += count;
    std::vector<HostMetric> widths = WidthsOf(table);
    // At number 0 this is the width of the column that was first until now, as max turns -1 into
    // 0.
    const HostMetric width = widths.empty() ? usualColumnWidth : widths[std::max(number - 1, 0)];
    widths.insert(widths.begin() + number, count, width);
    table.Set(TblColWidths, Value::Metrics(widths));
    for (HostId id = table.Id(FirstRowInTbl); id; id = contents.Find(id)->Id(NextRowInTbl)) {
        Object& row = *contents.Find(id);
        // The cells go to the same place in the row as the columns in the table. ShownCells walks
        // both chains side by side and would pair cells with the wrong columns otherwise.
        const Cell* neighbour = CellAt(contents, row, number - 1);
        HostId cell = neighbour ? neighbour->id : 0, firstCell = 0;
        for (int32_t i = 0; i < count; ++i) {
            cell = AddCell(contents, row, cell);
            if (!firstCell) firstCell = cell;
        }
        Number(contents, firstCell, NextCellInRow, CellColNum, number);
    }
}

// All columns from `number` to number + count - 1 must exist, since what ColumnAt and CellAt find
// is used unchecked. The result lists the columns first, then the cells row by row; Column::Detach
// relies on that order.
std::vector<HostId> TakeColumns(Contents& contents, Table& table, int32_t number, int32_t count) {
    if (contents.selection.cells.table == table.id) contents.selection.cells = {};
    std::vector<HostId> taken;
    const auto take = [&](Tree parts, HostId part, HostProperty next, HostProperty ownNumber) {
        for (int32_t i = 0; i < count; ++i) {
            taken.push_back(part);
            // The next part is read before Remove takes this one out of the chain.
            part = parts.Next(part);
            parts.Remove(taken.back());
        }
        // `part` is now the first one that stays and takes over the number of the first one taken.
        // Of 5 columns, taking 2 at 1 turns the old 3 and 4 into 1 and 2.
        Number(contents, part, next, ownNumber, number);
    };
    take(ColumnsOf(contents, table), ColumnAt(contents, table, number)->id, NextColumnInTbl,
         ColumnNum);
    AddTo(table, TblNumCols, -count);
    std::vector<HostMetric> widths = WidthsOf(table);
    widths.erase(widths.begin() + number, widths.begin() + number + count);
    table.Set(TblColWidths, Value::Metrics(widths));
    for (HostId id = table.Id(FirstRowInTbl); id; id = contents.Find(id)->Id(NextRowInTbl)) {
        Object& row = *contents.Find(id);
        take(CellsOf(contents, row), CellAt(contents, row, number)->id, NextCellInRow, CellColNum);
    }
    return taken;
}

Row* RowAt(const Contents& contents, const Object& table, int32_t number) {
    return static_cast<Row*>(At(contents, table.Id(FirstRowInTbl), NextRowInTbl, number));
}
Cell* CellAt(const Contents& contents, const Object& row, int32_t column) {
    return static_cast<Cell*>(At(contents, row.Id(FirstCellInRow), NextCellInRow, column));
}
Column* ColumnAt(const Contents& contents, const Object& table, int32_t number) {
    return static_cast<Column*>(At(contents, table.Id(FirstColumnInTbl), NextColumnInTbl, number));
}

// Whatever is not a row is read as a column, so a cell must not be passed.
bool IsShown(const Contents& contents, const Object& part) {
    const bool isRow = part.Type() == ObjectType::Row;
    return part.Int(isRow ? RowIsShown : ColumnIsShown) && !IsHidden(contents, part.properties);
}

std::vector<Cell*> ShownCells(const Contents& contents, const Object& row) {
    std::vector<Cell*> cells;
    if (!IsShown(contents, row)) return cells;
    // Moves along with the cells, one column for each cell. If column 1 of 4 is hidden, cells 0, 2
    // and 3 are returned.
    const Object* column = ColumnAt(contents, TableOf(contents, row), 0);
    for (HostId id = row.Id(FirstCellInRow); id; id = contents.Find(id)->Id(NextCellInRow)) {
        if (IsShown(contents, *column)) cells.push_back(static_cast<Cell*>(contents.Find(id)));
        column = contents.Find(column->Id(NextColumnInTbl));
    }
    return cells;
}

// A cell knows only its row, so its way to the table leads through that row. The part must still
// be linked, which is why Row::Detach and Column::Detach test the link before they call this.
Table& TableOf(const Contents& contents, const Object& part) {
    const Object* row = part.Type() == ObjectType::Cell ? contents.Find(part.Id(CellRow)) : &part;
    bool isColumn = part.Type() == ObjectType::Column;
    return static_cast<Table&>(*contents.Find(row->Id(isColumn ? ColumnTbl : RowTbl)));
}

// Returns a copy that callers can change and store again. A table without the property gives an
// empty list.
std::vector<HostMetric> WidthsOf(const Object& table) {
    const Value* widths = table.Find(TblColWidths);
    if (!widths) return {};
    const HostMetricList& list = widths->Record().metrics;
    return {list.items, list.items + list.count};
}

Object& AddTableFormat(ObjectSpace& contents) {
    Object& format = contents.Make(ObjectType::TblFmt);
    format.Set(TblInitNumCols, Value::Integer(5));
    format.Set(TblInitNumHRows, Value::Integer(1));
    format.Set(TblInitNumBodyRows, Value::Integer(4));
    return format;
}

// ---- Going ----

void Table::Detach(HostId document, std::vector<HostId>& doomed) {
    Contents& contents = *FindContents(document);
    if (contents.selection.cells.table == id) contents.selection.cells = {};
    TextObject::Detach(document, doomed);
    AddAll(contents, Id(FirstRowInTbl), NextRowInTbl, doomed);
    AddAll(contents, Id(FirstColumnInTbl), NextColumnInTbl, doomed);
    for (HostProperty part : {TblHeaderElement, TblBodyElement, TblFooterElement})
        doomed.push_back(Id(part));
}

void Row::Detach(HostId document, std::vector<HostId>& doomed) {
    doomed.push_back(Id(PropertyCode::Element));
    // A row that names no table has no chain to leave and no count to lower; only its element goes
    // along.
    if (!Id(RowTbl)) return;
    Contents& contents = *FindContents(document);
    Table& table = TableOf(contents, *this);
    SelectedCells& selected = contents.selection.cells;
    // The selection names just its top and bottom row. When a row between them goes, both ids
    // still hold.
    if (selected.top == id || selected.bottom == id) selected = {};
    RowsOf(contents, table).Remove(id);
    AddTo(table, TblNumRows, -1);
    AddAll(contents, Id(FirstCellInRow), NextCellInRow, doomed);
}

void Cell::Detach(HostId document, std::vector<HostId>& doomed) {
    TextObject::Detach(document, doomed);
    Contents& contents = *FindContents(document);
    // If the row can't be found any more, there is no chain to leave.
    if (Object* row = contents.Find(Id(CellRow))) CellsOf(contents, *row).Remove(id);
}

void Column::Detach(HostId document, std::vector<HostId>& doomed) {
    if (!Id(ColumnTbl)) return;
    Contents& contents = *FindContents(document);
    Table& table = TableOf(contents, *this);
    // Table::Detach lists the columns and rows itself, so the cells need not be taken out column
    // by column.
    if (table.isGoing) return;
    std::vector<HostId> taken = TakeColumns(contents, table, Int(ColumnNum), 1);
    // The first id taken is this column, whose deletion is already under way. In a table of 3 rows
    // the 3 cells are added.
    doomed.insert(doomed.end(), taken.begin() + 1, taken.end());  // without this one
}

}  // namespace framemaker
