// What the properties of tables, rows, cells and columns tell beyond the links that are stored.
#include <numeric>
#include <span>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/layout/layout.h"
#include "standin/framemaker/layout/tables.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

Value IdOrNone(const Object* object) {
    return Value::Id(object ? object->id : 0);
}

// ---- Cells ----

Object* FirstCellOf(const Contents& contents, const Object* row) {
    return row ? contents.Find(row->Id(FirstCellInRow)) : nullptr;
}
Object* LastCellOf(const Contents& contents, const Object* row) {
    return row ? CellAt(contents, *row, TableOf(contents, *row).Int(TblNumCols) - 1) : nullptr;
}

template <HostProperty step>
Object* Neighbour(const Contents& contents, const Object& cell) {
    const Object* row = contents.Find(contents.Find(cell.Id(CellRow))->Id(step));
    return row ? CellAt(contents, *row, cell.Int(CellColNum)) : nullptr;
}

Object* NextInTable(const Contents& contents, const Object& cell) {
    if (Object* next = contents.Find(cell.Id(NextCellInRow))) return next;
    return FirstCellOf(contents, contents.Find(contents.Find(cell.Id(CellRow))->Id(NextRowInTbl)));
}
Object* PreviousInTable(const Contents& contents, const Object& cell) {
    if (Object* previous = contents.Find(cell.Id(PrevCellInRow))) return previous;
    return LastCellOf(contents, contents.Find(contents.Find(cell.Id(CellRow))->Id(PrevRowInTbl)));
}

// The cells of a text follow each other through all of its tables.
Object* NextInText(const Contents& contents, const Object& cell) {
    if (Object* next = NextInTable(contents, cell)) return next;
    const Anchored* table = NextAnchored(TableOf(contents, cell));
    return table ? FirstCellOf(contents, contents.Find(table->Id(FirstRowInTbl))) : nullptr;
}
Object* PreviousInText(const Contents& contents, const Object& cell) {
    if (Object* previous = PreviousInTable(contents, cell)) return previous;
    const Anchored* table = PreviousAnchored(TableOf(contents, cell));
    return table ? LastCellOf(contents, contents.Find(table->Id(LastRowInTbl))) : nullptr;
}

Object* ColumnOf(const Contents& contents, const Object& cell) {
    return ColumnAt(contents, TableOf(contents, cell), cell.Int(CellColNum));
}

template <Object* (*find)(const Contents&, const Object&)>
Value GetFound(const Target& target) {
    return IdOrNone(find(*FindContents(target.document), *target.object));
}

Value GetIsShown(const Target& target) {
    const Contents& contents = *FindContents(target.document);
    const Object& cell = *target.object;
    return Value::Integer(contents.Find(cell.Id(CellRow))->Int(RowIsShown) &&
                          ColumnOf(contents, cell)->Int(ColumnIsShown));
}

// ---- Columns ----

// The object itself, or the next one along the chain, that is shown.
template <HostProperty start, HostProperty step>
Object* Visible(const Contents& contents, const Object& object) {
    Object* column = contents.Find(object.Id(start));
    while (column && !column->Int(ColumnIsShown)) column = contents.Find(column->Id(step));
    return column;
}

// ---- Tables ----

Value GetWidth(const Target& target) {
    std::vector<HostMetric> widths = WidthsOf(*target.object);
    return Value::Metric(std::accumulate(widths.begin(), widths.end(), HostMetric{}));
}

// One for each column; fewer change the first ones.
int32_t SetColumnWidths(const Target& target, const Value& value) {
    std::vector<HostMetric> widths = WidthsOf(*target.object);
    const HostMetricList& wanted = value.Record().metrics;
    if (wanted.count > widths.size()) return HostErrors::OutOfRange;
    std::copy_n(wanted.items, wanted.count, widths.begin());
    target.object->Set(TblColWidths, Value::Metrics(widths));
    return 0;
}

// A table without a title has no text of its own.
int32_t SetTitlePosition(const Target& target, const Value& value) {
    Table& table = static_cast<Table&>(*target.object);
    table.Set(TblTitlePosition, value);
    bool hasTitle = value.Record().integer != HostConstant::TBLNOTITLE;
    if (hasTitle && !table.first) AddParagraph(*FindContents(target.document), table, nullptr);
    std::vector<HostId> gone;
    while (!hasTitle && table.first) {
        gone.push_back(table.first->id);
        Unlink(*table.first);
    }
    DeleteFrom(target.document, std::move(gone));
    return 0;
}

Value GetFormatTag(const Target& target) {
    return Value::String(target.object->Text(Name));
}
int32_t SetFormatTag(const Target& target, const Value& value) {
    target.object->Set(Name, value);
    return 0;
}

}  // namespace

void AddTableRules(PropertyRules& rules) {
    constexpr HostObjectType cell = ObjectType::Cell;
    rules.Derive(cell, NextCellInTbl, GetFound<NextInTable>);
    rules.Derive(cell, CellAboveInCol, GetFound<Neighbour<PrevRowInTbl>>);
    rules.Derive(cell, CellBelowInCol, GetFound<Neighbour<NextRowInTbl>>);
    rules.Derive(cell, CellBelowInTbl, GetFound<Neighbour<NextRowInTbl>>);
    rules.Derive(cell, NextCell, GetFound<NextInText>);
    rules.Derive(cell, PrevCell, GetFound<PreviousInText>);
    rules.Derive(cell, CellColumn, GetFound<ColumnOf>);
    rules.Derive(cell, CellIsShown, GetIsShown);
    rules.Protect(cell, CellRow);
    rules.Protect(cell, CellColNum);

    constexpr HostObjectType column = ObjectType::Column;
    rules.Derive(column, NextVisibleColumnInTbl,
                 GetFound<Visible<NextColumnInTbl, NextColumnInTbl>>);
    rules.Derive(column, PrevVisibleColumnInTbl,
                 GetFound<Visible<PrevColumnInTbl, PrevColumnInTbl>>);
    rules.Protect(column, ColumnTbl);
    rules.Protect(column, ColumnNum);

    constexpr HostObjectType table = ObjectType::Tbl;
    rules.Derive(table, FirstVisibleColumnInTbl,
                 GetFound<Visible<FirstColumnInTbl, NextColumnInTbl>>);
    rules.Derive(table, LastVisibleColumnInTbl,
                 GetFound<Visible<LastColumnInTbl, PrevColumnInTbl>>);
    rules.Derive(table, TblWidth, GetWidth);
    rules.Derive(table, TblColWidths, nullptr, SetColumnWidths);
    rules.Derive(table, TblTitlePosition, nullptr, SetTitlePosition);
    rules.Protect(table, TblNumRows);
    rules.Protect(table, TblNumCols);

    // A table format has its tag as its name.
    rules.Derive(ObjectType::TblFmt, TblTag, GetFormatTag, SetFormatTag);
    rules.Protect(ObjectType::Row, RowTbl);
    rules.Protect(ObjectType::Row, RowType);
}

}  // namespace framemaker
