/*
 * Joins table cells into straddles and takes them apart again. A straddle is stored on its cells
 * alone: the first has the counts, the others a mark, and Mark is the one function here that
 * writes them. Callers lift straddles with TakeStraddles, change the table or the ranges, and
 * restore them with PutStraddle; in between, the cells look unstraddled, which ExchangeCells
 * relies on. Text goes one way, from covered cells into the first, and taking a straddle off does
 * not bring it back.
 */
#include "standin/framemaker/layout/straddles.h"

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/documents/text_insets.h"
#include "standin/framemaker/layout/layout.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// 0 is stored for cells outside straddles and for covered ones; both count as covering one row and
// one column, their own.
template <HostProperty count>
int32_t Covered(const Object& cell) {
    return std::max(cell.Int(count), 1);
}

bool IsFirst(const Object& cell) {
    return Covered<CellNumRowsStraddled>(cell) > 1 || Covered<CellNumColsStraddled>(cell) > 1;
}

CellRange OfFirst(const Object& cell) {
    return {cell.Id(CellRow), Covered<CellNumRowsStraddled>(cell), cell.Int(CellColNum),
            Covered<CellNumColsStraddled>(cell)};
}

// The first cell of the straddle that covers another one: above it, to its left, or both.
const Object* FirstOver(const Contents& contents, const Object& covered) {
    int32_t column = covered.Int(CellColNum);
    const Object* row = contents.Find(covered.Id(CellRow));
    // below is how many rows the covered cell lies under this row. A first cell at column 0 with 3
    // rows and 2 columns covers column 1 two rows down, as 3 > 2 and 0 + 2 > 1.
    for (int32_t below = 0; row; ++below) {
        for (const Object* cell = contents.Find(row->Id(FirstCellInRow));
             cell && cell->Int(CellColNum) <= column;
             cell = contents.Find(cell->Id(NextCellInRow))) {
            CellRange straddle = OfFirst(*cell);
            // The covered cell meets itself in its own row and passes the other tests as a range
            // of one, so IsFirst is needed to leave it out.
            if (straddle.rows > below && straddle.column + straddle.columns > column &&
                IsFirst(*cell))
                return cell;
        }
        row = contents.Find(row->Id(PrevRowInTbl));
    }
    return nullptr;
}

void Mark(const Contents& contents, const CellRange& straddle, bool isStraddled) {
    ForEachCell(contents, straddle, [&](Object& cell) {
        bool isFirst = cell.Id(CellRow) == straddle.row && cell.Int(CellColNum) == straddle.column;
        int32_t rows = isFirst && isStraddled ? straddle.rows : 0;
        int32_t columns = isFirst && isStraddled ? straddle.columns : 0;
        cell.Set(CellNumRowsStraddled, Value::Integer(rows));
        cell.Set(CellNumColsStraddled, Value::Integer(columns));
        cell.Set(CellIsStraddled, Value::Integer(isStraddled && !isFirst));
    });
}

// All in one part of the table, which headings, body and footings are.
bool IsInOnePart(const Contents& contents, const CellRange& range) {
    // Also false when the table ends before the range does, so StraddleCells needs no other check
    // of the lower end.
    const Object* row = contents.Find(range.row);
    int32_t part = row->Int(RowType);
    for (int32_t i = 0; i < range.rows; ++i) {
        if (!row || row->Int(RowType) != part) return false;
        row = contents.Find(row->Id(NextRowInTbl));
    }
    return true;
}

bool Contains(const Contents& contents, const CellRange& outer, const CellRange& inner) {
    HostId row = outer.row;
    // A straddle that starts above the outer range is never met on the way down; above then ends
    // at outer.rows, and the sum is too large. One of 2 rows that starts in the second of 3 gives
    // 1 + 2 <= 3 and fits.
    int32_t above = 0;
    for (; row != inner.row && above < outer.rows; ++above)
        row = contents.Find(row)->Id(NextRowInTbl);
    return above + inner.rows <= outer.rows && inner.column >= outer.column &&
           inner.column + inner.columns <= outer.column + outer.columns;
}

Cell* FindCell(HostId document, HostId id) {
    return static_cast<Cell*>(FindObject(document, id, ObjectType::Cell));
}

void MoveTextInto(Contents& contents, Cell& first, Cell& covered) {
    // The element that stands for the cell goes; others move with the text.
    if (Element* element = FindElement(contents, covered.Id(PropertyCode::Element))) {
        covered.Set(PropertyCode::Element, Value::Id(0));
        Dissolve(contents, *element);
    }
    MoveParagraphs(contents, covered, first);
}

int32_t StraddleCells(HostId document, HostId cellId, int32_t rows, int32_t columns) {
    Cell* first = FindCell(document, cellId);
    if (!first) return TheSession().error;
    if (int32_t error = CheckLock(*FindContents(document), *first)) return error;
    Contents& contents = *FindContents(document);
    CellRange wanted{first->Id(CellRow), rows, first->Int(CellColNum), columns};
    int32_t room = TableOf(contents, *first).Int(TblNumCols) - wanted.column;
    if (rows < 1 || columns < 1 || columns > room || !IsInOnePart(contents, wanted))
        return Fail(HostErrors::OutOfRange);
    // Old straddles inside the wanted one are merged into it. One that reaches out of it stops the
    // call, and all that were taken are put back, so a refused call leaves the straddles as they
    // were.
    std::vector<CellRange> old = TakeStraddles(contents, wanted);
    for (const CellRange& straddle : old) {
        if (Contains(contents, wanted, straddle)) continue;
        for (const CellRange& one : old) PutStraddle(contents, one);
        return Fail(HostErrors::OutOfRange);
    }
    PutStraddle(contents, wanted);
    ForEachCell(contents, wanted, [&](Object& cell) {
        if (&cell != first) MoveTextInto(contents, *first, static_cast<Cell&>(cell));
    });
    MarkModified(document);
    return 0;
}

int32_t UnstraddleCells(HostId document, HostId cellId, int32_t rows, int32_t columns) {
    Cell* first = FindCell(document, cellId);
    if (!first) return TheSession().error;
    if (int32_t error = CheckLock(*FindContents(document), *first)) return error;
    if (rows < 1 || columns < 1) return Fail(HostErrors::OutOfRange);
    // A straddle that touches the range goes as a whole, also where it reaches outside. The texts
    // stay together in its first cell.
    TakeStraddles(*FindContents(document),
                  {first->Id(CellRow), rows, first->Int(CellColNum), columns});
    MarkModified(document);
    return 0;
}

template <HostProperty count>
Value GetCovered(const Target& target) {
    return Value::Integer(Covered<count>(*target.object));
}

}  // namespace

std::vector<CellRange> TakeStraddles(const Contents& contents, const CellRange& range) {
    std::vector<CellRange> taken;
    ForEachCell(contents, range, [&](Object& cell) {
        const Object* first = cell.Int(CellIsStraddled) ? FirstOver(contents, cell) : &cell;
        if (!first || !IsFirst(*first)) return;
        taken.push_back(OfFirst(*first));
        // Taken off at once, so that its other cells, met later, count as plain ones and it is not
        // taken twice.
        Mark(contents, taken.back(), false);
    });
    return taken;
}

void PutStraddle(const Contents& contents, const CellRange& straddle) {
    if (straddle.rows > 1 || straddle.columns > 1) Mark(contents, straddle, true);
}

void ExchangeCells(Contents& contents, Cell& cell, Cell& other) {
    Object& row = *contents.Find(cell.Id(CellRow));
    Object& otherRow = *contents.Find(other.Id(CellRow));
    const int32_t column = cell.Int(CellColNum), otherColumn = other.Int(CellColNum);
    const HostId before = cell.Id(PrevCellInRow);
    CellsOf(contents, row).Remove(cell.id);
    // Read after cell is out: when cell stands directly before other, this is then the neighbour
    // on the left of both. From A, cell, other, B the result is A, other, cell, B. The other way
    // round, before would name other itself, so cell must not directly follow other.
    const HostId otherBefore = other.Id(PrevCellInRow);
    CellsOf(contents, otherRow).Remove(other.id);
    // In this order, or cells side by side would lose each other.
    CellsOf(contents, otherRow).Insert(otherRow.id, otherBefore, cell.id);
    CellsOf(contents, row).Insert(row.id, before, other.id);
    cell.Set(CellColNum, Value::Integer(otherColumn));
    other.Set(CellColNum, Value::Integer(column));
}

void ShowCoveredText(Contents& contents, Cell& cell) {
    const Object* first = cell.Int(CellIsStraddled) ? FirstOver(contents, cell) : nullptr;
    if (first) MoveTextInto(contents, static_cast<Cell&>(*contents.Find(first->id)), cell);
}

void AddStraddleRules(PropertyRules& rules) {
    constexpr HostObjectType cell = ObjectType::Cell;
    // Clients read 1 where 0 is stored; the counts change through StraddleCells and
    // UnstraddleCells, which keep the cells in step.
    rules.Derive(cell, CellNumRowsStraddled, GetCovered<CellNumRowsStraddled>);
    rules.Derive(cell, CellNumColsStraddled, GetCovered<CellNumColsStraddled>);
    rules.Protect(cell, CellIsStraddled);
}

void ServeStraddles(HostCallTable& calls) {
    calls.StraddleCells = StraddleCells;
    calls.UnstraddleCells = UnstraddleCells;
}

}  // namespace framemaker
