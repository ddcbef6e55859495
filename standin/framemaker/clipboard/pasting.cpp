/*
 * Puts a clip into a document through a Copier, which leaves the clip itself unchanged for the
 * next paste. Text is inserted paragraph by paragraph at a place. Cells first get a range: the
 * selected cells, the cell around the cursor, or new rows or columns made for them; Replace then
 * fills it. Without any cell to go by, the copied table is anchored in the text. Rows and columns
 * are added before the filling, so an error there comes before any cell is overwritten.
 */
#include "standin/framemaker/clipboard/pasting.h"

#include "host/symbols/numbers.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/clipboard/clearing.h"
#include "standin/framemaker/documents/copies.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/documents/fields.h"
#include "standin/framemaker/layout/cell_selection.h"
#include "standin/framemaker/layout/straddles.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// Lines of text in a drawing take the words and leave the rest.
Place PasteWords(Contents& contents, Place place, const TextObject& text) {
    // Paragraphs run together, as no break is inserted: "ab" and "cd" become "abcd". The place
    // moves on with each run, so that the next one goes behind it.
    for (Paragraph* paragraph = text.first; paragraph; paragraph = paragraph->next)
        for (const Run& run : paragraph->runs.All())
            if (!run.item) place = InsertRuns(contents, place, {run});
    return place;
}

// Whether the text is nothing but elements that are paragraphs, or tables, which have one of their
// own.
bool AreParagraphElements(const Contents& contents, const Paragraph* paragraph) {
    // While this is set, runs are skipped up to the end of the same object, across paragraphs too.
    // The end of a nested element has another id and doesn't close it.
    HostId open = 0;  // the outermost one
    bool isAny = false;
    for (; paragraph; paragraph = paragraph->next) {
        for (const Run& run : paragraph->runs.All()) {
            if (open) {
                if (run.item == TextItemType::ElementEnd && run.object == open) open = 0;
                continue;
            }
            const Element* element = run.item == TextItemType::ElementBegin
                                         ? FindElement(contents, run.object)
                                         : nullptr;
            const Object* definition = element ? contents.Find(element->Id(ElementDef)) : nullptr;
            // Also the way out for words or other items between the elements, for which no element
            // was looked up. A text without any runs gives false at the end.
            if (!definition) return false;
            const bool isTable = HostTypeOf(element->Id(PropertyCode::Object)) == ObjectType::Tbl;
            if (!isTable && !IsParagraphElement(contents, *definition)) return false;
            open = run.object;
            isAny = true;
        }
    }
    return isAny;
}

// ---- Cells ----

Cell* CellAround(const Contents& contents, HostId paragraph) {
    // Null when the id isn't that of a paragraph, or when the paragraph stands outside the cells.
    const Paragraph* found = FindParagraph(contents, paragraph);
    TextObject* container = found ? found->container : nullptr;
    bool isCell = container && container->Type() == ObjectType::Cell;
    return isCell ? static_cast<Cell*>(container) : nullptr;
}

// Cells beyond the edge of the table find no place. Rows that were made for them are like those
// that were copied.
void Replace(Contents& contents, const CellRange& range, const Clip& clip, bool areRowsNew) {
    // Rows of the clip and of the document are walked in step until either runs out. Of the range
    // only the first row and column count here; the size comes from the clip.
    Copier copier(clip.contents, contents);
    const Object* from = clip.contents.Find(clip.cells->Id(FirstRowInTbl));
    Object* to = contents.Find(range.row);
    for (; from && to; from = clip.contents.Find(from->Id(NextRowInTbl))) {
        // Rows that were there before keep their own look.
        if (areRowsNew) copier.CopyRowLook(*from, *to);
        Cell* source = CellAt(clip.contents, *from, 0);
        ForEachCell(contents, {to->id, 1, range.column, clip.cells->Int(TblNumCols)},
                    [&](Cell& cell) {
                        EmptyCell(contents, cell);
                        copier.CopyLook(*source, cell);
                        copier.CopyText(*source, cell);
                        ShowCoveredText(contents, cell);
                        // The next cell is found by number in the row of the clip, so that it
                        // keeps pace with the cells that are visited in the document.
                        source = CellAt(clip.contents, *from, source->Int(CellColNum) + 1);
                    });
        to = contents.Find(to->Id(NextRowInTbl));
    }
}

// Where the first of the new rows or columns is. 0, or the error.
int32_t AddRowsAt(Contents& contents, CellRange& range, int32_t count, bool after) {
    // For 2 rows after a range of rows 3 and 4, this moves to row 4, adds below it and steps
    // forward once to the first new row. Before the range, the rows go above row 3, and 2 steps
    // back lead to the first of them.
    HostId row = range.row;
    for (int32_t i = 1; after && i < range.rows; ++i) row = contents.Find(row)->Id(NextRowInTbl);
    int32_t place = after ? HostConstant::Below : HostConstant::Above;
    if (int32_t error = AddPlainRows(contents.file.id, row, place, count)) return error;
    if (after) row = contents.Find(row)->Id(NextRowInTbl);
    for (int32_t i = 0; !after && i < count; ++i) row = contents.Find(row)->Id(PrevRowInTbl);
    range = {row, count, 0, 0};
    return 0;
}

int32_t AddColumnsAt(Contents& contents, Table& table, CellRange& range, const Clip& clip,
                     bool after) {
    // For a range of columns 2 and 3, new columns after it are added to the right of 3 and begin
    // at 3 + 1 = 4. Before it, they are added to the left of 2 and begin at 2, where the old
    // column was.
    int32_t column = after ? range.column + range.columns - 1 : range.column;
    int32_t place = after ? HostConstant::Right : HostConstant::Left;
    int32_t count = clip.cells->Int(TblNumCols);
    range = {table.Id(FirstRowInTbl), 0, column + after, count};
    if (int32_t error = Services().AddColumns(contents.file.id, table.id, column, place, count))
        return error;
    Copier(clip.contents, contents).CopyColumnLooks(*clip.cells, 0, count, table, range.column);
    return 0;
}

int32_t PasteTable(Contents& contents, const Clip& clip) {
    HostTextLocation location = contents.selection.text.begin;
    if (!location.object) return Fail(HostErrors::BadSelectionForOperation);
    // Asked before the table is copied, so that a refusal leaves no table without an anchor in the
    // document.
    if (!CanAnchor(contents, ObjectType::Tbl, location)) return TheSession().error;
    Copier copier(clip.contents, contents);
    Anchor(contents, static_cast<Table&>(copier.CopyObject(*clip.cells)), location);
    return 0;
}

}  // namespace

// A paragraph's look goes with its end. Whatever follows the pasted text keeps its own. Text at the
// rim of an element goes into it; elements stay between the others.
Place PasteText(Contents& contents, const Clip& clip, Place place) {
    place = AfterField(place);
    // A text line is no paragraph, so it has to leave before the code below, which splits
    // paragraphs.
    if (place.holder->Type() == ObjectType::TextLine)
        return PasteWords(contents, place, *clip.text);
    // Differs from the place when that is at the rim of an element. Elements that are paragraphs
    // then go between the others, and other text goes inside.
    const Place inside = InsideElements(contents, place);
    const Paragraph* source = clip.text->first;
    const bool areBetween =
        inside.offset != place.offset && AreParagraphElements(clip.contents, source);
    // Those that were copied from between others begin at the end of the paragraph before.
    if (areBetween && source->next && source->runs.All().empty()) source = source->next;
    place = areBetween ? PlaceForParagraph(contents, place) : inside;
    Copier copier(clip.contents, contents);
    // Pasting the paragraphs "ab" and "cd" between "x" and "y" first gives "xaby", which is split
    // behind "ab". "xab" takes the look of the first, and "cd" goes before "y", whose paragraph
    // keeps its own look. A single paragraph causes no split.
    for (; source; source = source->next) {
        place = InsertRuns(contents, place, copier.CopyRuns(source->runs.Copy()));
        // Between elements the last paragraph takes the copied look too, which the line after the
        // split wouldn't give it.
        if (areBetween) copier.CopyLook(*source, *place.holder);
        if (!source->next) break;
        Paragraph& tail =
            SplitParagraph(contents, static_cast<Paragraph&>(*place.holder), place.offset);
        copier.CopyLook(*source, *place.holder);
        place = {&tail, 0};
    }
    return place;
}

int32_t PasteCells(Contents& contents, const Clip& clip, CellPlace place) {
    Table* table = SelectedTable(contents);
    CellRange range{};
    if (table) {
        range = SelectedRange(contents);
    } else {
        Cell* cell = CellAround(contents, contents.selection.text.begin.object);
        if (!cell) return PasteTable(contents, clip);
        table = &TableOf(contents, *cell);
        // A cursor in a cell counts as a selection of that one cell.
        range = {cell->Id(CellRow), 1, cell->Int(CellColNum), 1};
    }
    int32_t rows = clip.cells->Int(TblNumRows), columns = clip.cells->Int(TblNumCols);
    // Read before rows or columns are added, which would change the counts.
    int32_t tableRows = table->Int(TblNumRows), tableColumns = table->Int(TblNumCols);
    bool after = place == CellPlace::After, replace = place == CellPlace::Replace;
    // New rows need whole rows of just as many columns as the table has, and new columns the like.
    // A clip of a whole table can be both, and rows come first. If neither fits, a paste before
    // overwrites cells from the start of the range.
    bool areRows = !replace && clip.areWholeRows && columns == tableColumns;
    bool areColumns = !replace && !areRows && clip.areWholeColumns && rows == tableRows;
    // Who asks for new rows or columns loses none of the old ones. In a larger table the rest of
    // the new ones stays empty.
    if (after && !areRows && !areColumns) {
        // Whole rows of 2 columns pasted after a row in a table of 5 make new rows whose first 2
        // cells are filled. A clip that is larger than the table, or has neither whole rows nor
        // whole columns, is refused.
        areRows = clip.areWholeRows && columns < tableColumns;
        areColumns = !areRows && clip.areWholeColumns && rows < tableRows;
        if (!areRows && !areColumns) return Fail(HostErrors::BadSelectionForOperation);
    }
    int32_t error = areRows      ? AddRowsAt(contents, range, rows, after)
                    : areColumns ? AddColumnsAt(contents, *table, range, clip, after)
                                 : 0;
    if (error) return error;
    Replace(contents, range, clip, areRows);
    return 0;
}

}  // namespace framemaker
