// Making tables, and adding and deleting their rows and columns.
#include <unordered_set>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/documents/text_insets.h"
#include "standin/framemaker/layout/layout.h"
#include "standin/framemaker/layout/straddles.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/structured/column_markup.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// The cast holds because FindObject is asked for a Tbl, and tables are made here as Table. Null
// leaves the session's error set, which the callers return.
Table* FindTable(HostId document, HostId id) {
    return static_cast<Table*>(FindObject(document, id, ObjectType::Tbl));
}

// A table of more cells is a mistake of its client, and would take the host's memory.
bool IsTooLarge(int64_t rows, int64_t columns) {
    constexpr int64_t mostCells = 1'000'000;
    // The single tests come first, so the product of two numbers of at most a million cannot
    // overflow. 2000 rows of 500 columns just pass, 501 columns do not. Callers widen to 64 bits
    // before they add, for the same reason.
    return rows > mostCells || columns > mostCells || rows * columns > mostCells;
}

CellRange WholeColumns(const Table& table, int32_t first, int32_t count) {
    return {table.Id(FirstRowInTbl), table.Int(TblNumRows), first, count};
}

// ---- New tables ----

void AppendRows(Contents& contents, Table& table, int32_t part, int32_t count) {
    // Each row goes after the last one at that moment, so the order of the calls is the order of
    // the parts in the table.
    for (; count > 0; --count) AddRow(contents, table, table.Id(LastRowInTbl), part);
}

// A table looks as its format says. What the format holds for its paragraphs is no property of
// tables.
void ApplyFormat(const Object& format, Table& table) {
    for (const PropertyBag::Entry& entry : format.properties.Entries()) {
        const Property* property = FindProperty(ObjectType::Tbl, entry.property);
        if (property && !property->readOnly) table.Set(entry.property, entry.value);
    }
    table.Set(TblTag, Value::String(format.Text(Name)));
}

HostId NewTable(HostId document, const char* formatName, int32_t columns, int32_t bodyRows,
                int32_t headingRows, int32_t footingRows, HostTextLocation location) {
    Contents* contents = FindContents(document);
    if (!contents || !CanAnchor(*contents, ObjectType::Tbl, location)) return 0;
    bool isNamed = formatName && *formatName;
    // No name, or an empty one, takes the document's first format, if it has one; a name that is
    // not found is an error.
    const Object* format = isNamed ? contents->FindNamed(ObjectType::TblFmt, formatName)
                                   : contents->First(ObjectType::TblFmt);
    if (isNamed && !format) return Fail(HostErrors::NameNotFound), 0;

    auto orUsual = [&](int32_t wanted, HostProperty usual) {
        // -1 asks for the format's number: columns -1 with TblInitNumCols 5 gives 5. Without a
        // format, -1 stays and fails the check below.
        return wanted == -1 && format ? format->Int(usual) : wanted;
    };
    columns = orUsual(columns, TblInitNumCols);
    headingRows = orUsual(headingRows, TblInitNumHRows);
    bodyRows = orUsual(bodyRows, TblInitNumBodyRows);
    footingRows = orUsual(footingRows, TblInitNumFRows);
    // All is checked before the table is made, so a refused call leaves nothing behind. A part may
    // be empty, but not all three.
    if (columns < 1 || std::min({headingRows, bodyRows, footingRows}) < 0 ||
        std::max({headingRows, bodyRows, footingRows}) < 1 ||
        IsTooLarge(int64_t{headingRows} + bodyRows + footingRows, columns))
        return Fail(HostErrors::OutOfRange), 0;

    Table& table = contents->Make<Table>(ObjectType::Tbl);
    if (format) ApplyFormat(*format, table);
    if (table.Int(TblTitlePosition)) AddParagraph(*contents, table, nullptr);
    framemaker::AddColumns(*contents, table, 0, columns);
    AppendRows(*contents, table, HostConstant::ROWHEADING, headingRows);
    AppendRows(*contents, table, HostConstant::ROWBODY, bodyRows);
    AppendRows(*contents, table, HostConstant::ROWFOOTING, footingRows);
    Anchor(*contents, table, location);
    MarkModified(document);
    return table.id;
}

// ---- Rows ----

// The last row of a part of the table or, when that is empty, of the parts above it.
HostId LastRowOf(const Contents& contents, const Table& table, int32_t part) {
    HostId row = table.Id(LastRowInTbl);
    // Relies on the row types rising from heading over body to footing. When the table has neither
    // the part nor one above it, the walk ends at 0, and the new rows go to the top.
    while (row && contents.Find(row)->Int(RowType) > part)
        row = contents.Find(row)->Id(PrevRowInTbl);
    return row;
}

// The last new row; 0, with the error word set, when there is none.
HostId PutRows(HostId document, HostId rowId, int32_t place, int32_t count) {
    Object* row = FindObject(document, rowId, ObjectType::Row);
    if (!row) return 0;
    if (place < HostConstant::Body || place > HostConstant::Below || count < 1)
        return Fail(HostErrors::OutOfRange), 0;
    Contents& contents = *FindContents(document);
    Table& table = TableOf(contents, *row);
    if (CheckLock(contents, table)) return 0;
    if (IsTooLarge(int64_t{table.Int(TblNumRows)} + count, table.Int(TblNumCols)))
        return Fail(HostErrors::OutOfRange), 0;
    // Above and Below take the part of the given row. The other three add at the end of the part
    // they name, and the row only says which table is meant.
    int32_t part = place == HostConstant::Heading   ? HostConstant::ROWHEADING
                   : place == HostConstant::Body    ? HostConstant::ROWBODY
                   : place == HostConstant::Footing ? HostConstant::ROWFOOTING
                                                    : row->Int(RowType);
    HostId previous = place == HostConstant::Above   ? row->Id(PrevRowInTbl)
                      : place == HostConstant::Below ? rowId
                                                     : LastRowOf(contents, table, part);
    HostId next = previous ? contents.Find(previous)->Id(NextRowInTbl) : table.Id(FirstRowInTbl);
    // A straddle from above to below the new rows reaches over them as well.
    std::vector<CellRange> straddles;
    if (next) straddles = TakeStraddles(contents, {next, 1, 0, table.Int(TblNumCols)});
    for (int32_t i = 0; i < count; ++i) previous = AddRow(contents, table, previous, part).id;
    for (CellRange& straddle : straddles) {
        // A straddle that starts in next lies wholly under the new rows and only moves down. The
        // others start above and reach next, so they grow: 3 rows become 5 when 2 are added.
        if (straddle.row != next) straddle.rows += count;
        PutStraddle(contents, straddle);
    }
    MarkModified(document);
    return previous;
}

const Element* FirstCellElement(const Contents& contents, const Object& row) {
    for (const Object* cell = contents.Find(row.Id(FirstCellInRow)); cell;
         cell = contents.Find(cell->Id(NextCellInRow)))
        if (const Element* element = FindElement(contents, cell->Id(HighestLevelElement)))
            return element;
    return nullptr;
}

// A row of a structured table has elements like those of the row beside it.
void AddElements(Contents& contents, Object& row, const Object& beside) {
    const Element* like = FindElement(contents, beside.Id(PropertyCode::Element));
    const Element* cellLike = FirstCellElement(contents, beside);
    // Without both, as in a plain table, the row stays without elements. The element of the first
    // cell that has one serves as the model for all new cells.
    if (!like || !cellLike) return;
    const Object& definition = *contents.Find(cellLike->Id(ElementDef));
    auto& element = contents.Make<Element>(ObjectType::Element);
    element.Set(ElementDef, Value::Id(like->Id(ElementDef)));
    element.Set(PropertyCode::Object, Value::Id(row.id));
    row.Set(PropertyCode::Element, Value::Id(element.id));
    for (HostId id = row.Id(FirstCellInRow); id; id = contents.Find(id)->Id(NextCellInRow)) {
        auto& cell = static_cast<Cell&>(*contents.Find(id));
        const Element& made = InsertElement(contents, definition, {cell.first, 0}, true);
        cell.Set(PropertyCode::Element, Value::Id(made.id));
    }
}

int32_t AddRows(HostId document, HostId rowId, int32_t place, int32_t count) {
    HostId last = PutRows(document, rowId, place, count);
    if (!last) return TheSession().error;
    Contents& contents = *FindContents(document);
    // PutRows gives the last new row, so this goes up from there through exactly count rows. The
    // given row is the model, whatever the place.
    for (; count > 0; --count) {
        Object& row = *contents.Find(last);
        AddElements(contents, row, *contents.Find(rowId));
        last = row.Id(PrevRowInTbl);
    }
    return 0;
}

// What is left of a straddle without some of the rows.
void Shrink(const Contents& contents, CellRange& straddle, const std::vector<HostId>& gone) {
    std::unordered_set<HostId> without(gone.begin(), gone.end());
    HostId row = straddle.row;
    straddle.row = 0;
    // The old rows are walked through their chain, so this must run before they are deleted. Of
    // rows A, B, C, D without A and B, the straddle becomes 2 rows from C. With none left, row and
    // rows are 0.
    for (int32_t i = std::exchange(straddle.rows, 0); i > 0; --i) {
        if (!without.contains(row) && !straddle.rows++) straddle.row = row;
        row = contents.Find(row)->Id(NextRowInTbl);
    }
}

int32_t DeleteRows(HostId document, HostId tableId, HostId firstRow, int32_t count) {
    Table* table = FindTable(document, tableId);
    Object* row = table ? FindObject(document, firstRow, ObjectType::Row) : nullptr;
    if (!row) return TheSession().error;
    if (row->Id(RowTbl) != tableId) return Fail(HostErrors::BadObjId);
    Contents& contents = *FindContents(document);
    if (int32_t error = CheckLock(contents, *table)) return error;
    std::vector<HostId> gone;
    for (HostId id = firstRow; id && std::ssize(gone) < count;) {
        gone.push_back(id);
        id = contents.Find(id)->Id(NextRowInTbl);
    }
    // Too few rows from the first one on is an error, not a shorter deletion, and one row must
    // stay in the table.
    if (count < 1 || std::ssize(gone) < count || count == table->Int(TblNumRows))
        return Fail(HostErrors::OutOfRange);
    auto straddles = TakeStraddles(contents, {firstRow, count, 0, table->Int(TblNumCols)});
    for (CellRange& straddle : straddles) {
        // Found before Shrink moves the straddle's start. When this cell's row goes but others of
        // the straddle stay, it changes places with the covered cell of the first row that stays,
        // so that the text survives.
        Cell& first = *CellAt(contents, *contents.Find(straddle.row), straddle.column);
        Shrink(contents, straddle, gone);
        if (straddle.row && straddle.row != first.Id(CellRow))
            ExchangeCells(contents, first,
                          *CellAt(contents, *contents.Find(straddle.row), straddle.column));
    }
    DeleteFrom(document, std::move(gone));
    for (const CellRange& straddle : straddles)
        if (straddle.row) PutStraddle(contents, straddle);
    MarkModified(document);
    return 0;
}

// ---- Columns ----

int32_t AddColumns(HostId document, HostId tableId, int32_t column, int32_t place, int32_t count) {
    Table* table = FindTable(document, tableId);
    if (!table) return TheSession().error;
    if (column < 0 || column >= table->Int(TblNumCols) || count < 1 ||
        (place != HostConstant::Left && place != HostConstant::Right) ||
        IsTooLarge(table->Int(TblNumRows), int64_t{table->Int(TblNumCols)} + count))
        return Fail(HostErrors::OutOfRange);
    Contents& contents = *FindContents(document);
    if (int32_t error = CheckLock(contents, *table)) return error;
    // Right of column 2 means new columns from number 3. A straddle with a cell there either
    // starts there and moves, or starts before and widens: from column 1 with 3 columns, 2 new
    // ones make 5.
    int32_t number = column + (place == HostConstant::Right);
    auto straddles = TakeStraddles(contents, WholeColumns(*table, number, 1));
    AddColumnMarkup(contents, *table, number, count);
    framemaker::AddColumns(contents, *table, number, count);
    for (CellRange& straddle : straddles) {
        (straddle.column < number ? straddle.columns : straddle.column) += count;
        PutStraddle(contents, straddle);
    }
    MarkModified(document);
    return 0;
}

int32_t DeleteColumns(HostId document, HostId tableId, int32_t first, int32_t count) {
    Table* table = FindTable(document, tableId);
    if (!table) return TheSession().error;
    int32_t columns = table->Int(TblNumCols);
    // Written with a subtraction, as first + count could overflow. A table keeps at least one
    // column.
    if (first < 0 || count < 1 || count >= columns || first > columns - count)
        return Fail(HostErrors::OutOfRange);
    Contents& contents = *FindContents(document);
    if (int32_t error = CheckLock(contents, *table)) return error;
    auto straddles = TakeStraddles(contents, WholeColumns(*table, first, count));
    for (const CellRange& straddle : straddles) {
        const Object& row = *contents.Find(straddle.row);
        // The first cell would go with its column though part of the straddle stays. It changes
        // places with the cell just right of the deleted columns, and so keeps the text.
        if (straddle.column >= first && straddle.column + straddle.columns > first + count)
            ExchangeCells(contents, *CellAt(contents, row, straddle.column),
                          *CellAt(contents, row, first + count));
    }
    DeleteColumnMarkup(contents, *table, first, count);
    DeleteFrom(document, TakeColumns(contents, *table, first, count));
    for (CellRange& straddle : straddles) {
        int32_t end = straddle.column + straddle.columns;
        // lost is the overlap of both ranges. Without columns 0 and 1, a straddle over 1 to 4
        // loses 2 - 1 = 1 and becomes 3 columns from 0.
        int32_t lost = std::min(end, first + count) - std::max(straddle.column, first);
        straddle.column = std::min(straddle.column, first);
        straddle.columns -= lost;
        PutStraddle(contents, straddle);
    }
    MarkModified(document);
    return 0;
}

HostId GetTableColumn(HostId document, HostId tableId, int32_t number) {
    // A missing table and a number without a column both give 0.
    Table* table = FindTable(document, tableId);
    Column* column = table ? ColumnAt(*FindContents(document), *table, number) : nullptr;
    return column ? column->id : 0;
}

}  // namespace

// Adds rows without elements, also to a structured table, and turns the id from PutRows into an
// error code.
int32_t AddPlainRows(HostId document, HostId row, int32_t place, int32_t count) {
    return PutRows(document, row, place, count) ? 0 : TheSession().error;
}

void ServeTables(HostCallTable& calls) {
    calls.NewTable = NewTable;
    calls.AddRows = AddRows;
    calls.DeleteRows = DeleteRows;
    calls.AddColumns = AddColumns;
    calls.DeleteColumns = DeleteColumns;
    calls.GetTableColumn = GetTableColumn;
}

}  // namespace framemaker
