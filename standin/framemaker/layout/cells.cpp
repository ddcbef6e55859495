// Cells as they follow each other in rows, columns, tables and texts, and the footnotes in them.
#include "host/symbols/numbers.h"
#include "standin/framemaker/layout/layout.h"
#include "standin/framemaker/layout/tables.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// Takes a null row, so that callers can pass on the result of a lookup that may have run past the
// edge of the table.
Object* FirstCellOf(const Contents& contents, const Object* row) {
    return row ? contents.Find(row->Id(FirstCellInRow)) : nullptr;
}
// Columns count from 0, so in a table with 4 columns the last cell is the one at 3.
Object* LastCellOf(const Contents& contents, const Object* row) {
    return row ? CellAt(contents, *row, TableOf(contents, *row).Int(TblNumCols) - 1) : nullptr;
}

// Goes to the row above or below, whichever link the template argument names, and takes the cell
// with the same column number there. Null when there is no such row.
template <HostProperty step>
Object* Neighbour(const Contents& contents, const Object& cell) {
    const Object* row = contents.Find(contents.Find(cell.Id(CellRow))->Id(step));
    return row ? CellAt(contents, *row, cell.Int(CellColNum)) : nullptr;
}

// At the end of a row it goes on with the first cell of the next row. In a table of 2 by 2 the
// order is (0,0), (0,1), (1,0), (1,1) and then null.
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
    // Reached from the last cell of a table, which is followed by the first cell of the table
    // anchored after it.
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

// Makes a property getter of a finder. The finder is a template argument, so that each one yields
// a plain function to register, and a null result is read as no object.
template <Object* (*find)(const Contents&, const Object&)>
Value GetFound(const Target& target) {
    return IdOrNone(find(*FindContents(target.document), *target.object));
}

// Hiding either the row or the column is enough to hide the cell.
Value GetIsShown(const Target& target) {
    const Contents& contents = *FindContents(target.document);
    const Object& cell = *target.object;
    return Value::Integer(IsShown(contents, *contents.Find(cell.Id(CellRow))) &&
                          IsShown(contents, *ColumnOf(contents, cell)));
}

// ---- Text frames and their columns ----

Object* FirstInFrame(const Contents& contents, const Object& frame) {
    // The frame has no link to cells of its own. The way leads from the text shown in it to the
    // first table anchored there and to the first row of that table; a text without tables gives
    // null.
    const TextObject* text = ShownText(contents, frame);
    const Anchored* table = text ? FirstAnchored(*text, ObjectType::Tbl) : nullptr;
    return table ? FirstCellOf(contents, contents.Find(table->Id(FirstRowInTbl))) : nullptr;
}
Object* LastInFrame(const Contents& contents, const Object& frame) {
    const TextObject* text = ShownText(contents, frame);
    const Anchored* table = text ? LastAnchored(*text, ObjectType::Tbl) : nullptr;
    return table ? LastCellOf(contents, contents.Find(table->Id(LastRowInTbl))) : nullptr;
}

// ---- Where a cell is: where its table is anchored ----

Object* TextFrameAround(const Contents& contents, const Object& cell) {
    // The cast holds because AddCellRules registers this finder for cells alone.
    return contents.Find(TextFrameOf(contents, static_cast<const Cell&>(cell)));
}
Object* TextAround(const Contents& contents, const Object& cell) {
    // A table that is anchored in no text has no container, and its cells then have no text around
    // them.
    const TextObject* text = ContainerOf(TableOf(contents, cell));
    return text ? contents.Find(HolderAsSeen(contents, *text)) : nullptr;
}

// ---- Footnotes: those of a table follow each other through its cells ----

template <Anchored* (*find)(const TextObject&, HostObjectType), auto step>
Object* FootnoteFrom(const Contents& contents, const Object* cell) {
    // The given cell itself is searched first, and cells without footnotes are passed over. Both
    // arguments must run the same way: FirstAnchored goes with NextInTable, LastAnchored with
    // PreviousInTable. Mixed, they would skip footnotes in cells that have several.
    for (; cell; cell = step(contents, *cell))
        if (Object* found = find(static_cast<const Cell&>(*cell), ObjectType::Fn)) return found;
    return nullptr;
}

// Looks in the footnote's own text first and goes on to other cells when there is none left. With
// footnotes a and b in one cell, nothing in the next and c in the third, a leads to b, and b leads
// to c.
template <Anchored* (*findBeside)(const Anchored&),
          Anchored* (*find)(const TextObject&, HostObjectType), auto step>
Object* FootnoteBeside(const Contents& contents, const Object& footnote) {
    const Anchored& anchored = static_cast<const Anchored&>(footnote);
    if (Object* found = findBeside(anchored)) return found;
    const TextObject* text = ContainerOf(anchored);
    // Outside of a cell the search ends with the text, since there is no row of cells to follow.
    bool isInCell = text && text->Type() == ObjectType::Cell;
    return isInCell ? FootnoteFrom<find, step>(contents, step(contents, *text)) : nullptr;
}

// A table without rows gives a null cell, and the search then ends at once with null.
Object* FirstFootnote(const Contents& contents, const Object& table) {
    return FootnoteFrom<FirstAnchored, NextInTable>(
        contents, FirstCellOf(contents, contents.Find(table.Id(FirstRowInTbl))));
}

}  // namespace

void AddCellRules(PropertyRules& rules) {
    constexpr HostObjectType cell = ObjectType::Cell;
    rules.Derive(cell, NextCellInTbl, GetFound<NextInTable>);
    rules.Derive(cell, CellAboveInCol, GetFound<Neighbour<PrevRowInTbl>>);
    rules.Derive(cell, CellBelowInCol, GetFound<Neighbour<NextRowInTbl>>);
    // Shares its finder with CellBelowInCol, so a change to Neighbour shows in both.
    rules.Derive(cell, CellBelowInTbl, GetFound<Neighbour<NextRowInTbl>>);
    rules.Derive(cell, NextCell, GetFound<NextInText>);
    rules.Derive(cell, PrevCell, GetFound<PreviousInText>);
    rules.Derive(cell, CellColumn, GetFound<ColumnOf>);
    rules.Derive(cell, CellIsShown, GetIsShown);
    // The finders above reach other rows, columns and tables through these two, so a value set
    // from outside would lead them to the wrong cells.
    rules.Protect(cell, CellRow);
    rules.Protect(cell, CellColNum);
    rules.Derive(cell, InTextFrame, GetFound<TextFrameAround>);
    rules.Derive(cell, InTextObj, GetFound<TextAround>);
    // Both types share the same finders, which leave it to ShownText to find the text for either.
    for (HostObjectType type : {ObjectType::TextFrame, ObjectType::SubCol}) {
        rules.Derive(type, FirstCell, GetFound<FirstInFrame>);
        rules.Derive(type, LastCell, GetFound<LastInFrame>);
    }
    rules.Add(ObjectType::Tbl, FirstFn, "FirstFn", GetFound<FirstFootnote>);
    rules.Derive(ObjectType::Fn, NextFn,
                 GetFound<FootnoteBeside<NextAnchored, FirstAnchored, NextInTable>>);
    rules.Derive(ObjectType::Fn, PrevFn,
                 GetFound<FootnoteBeside<PreviousAnchored, LastAnchored, PreviousInTable>>);
}

}  // namespace framemaker
