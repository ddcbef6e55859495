/*
 * Takes the selection out of a document, as text or as cells. Cuts gather the ids of objects that
 * have to go in a list, and DeleteFrom removes them after the last cut, so that no object is
 * deleted while places in the text are still in use.
 */
#include "standin/framemaker/clipboard/clearing.h"

#include "host/symbols/numbers.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/clipboard/clip.h"
#include "standin/framemaker/documents/conditional_text.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/layout/cell_selection.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// Backwards, so that places before the cut stay where they are.
void CutVisible(Contents& contents, Place begin, Place end, std::vector<HostId>& doomed) {
    auto isVisible = [&](const Run& run) { return !IsHidden(contents, run.properties); };
    while (end.holder != begin.holder) {
        CutRuns(contents, *end.holder, 0, end.offset, isVisible, doomed);
        // Fetched before the cut that joins the paragraphs. That cut runs from the end of this
        // paragraph to offset 0 of the next, so it takes the break alone, and the loop goes on
        // from the join.
        Paragraph& previous = *static_cast<Paragraph*>(end.holder)->previous;
        Place join{&previous, previous.runs.Length()};
        CutText(contents, join, {end.holder, 0}, doomed);
        end = join;
    }
    CutRuns(contents, *begin.holder, begin.offset, end.offset, isVisible, doomed);
}

}  // namespace

void ClearText(Contents& contents, bool keepHidden) {
    Place begin, end;
    if (!FindSelectedText(contents, begin, end)) return;
    std::vector<HostId> doomed;
    if (keepHidden)
        CutVisible(contents, begin, end, doomed);
    else
        CutText(contents, begin, end, doomed);
    DeleteFrom(contents.file.id, std::move(doomed));
}

void EmptyCell(Contents& contents, Cell& cell) {
    std::vector<HostId> doomed;
    CutText(contents, {cell.first, 0}, {cell.last, cell.last->runs.Length()}, doomed);
    DeleteFrom(contents.file.id, std::move(doomed));
}

// Only whole rows and columns can leave a table.
int32_t ClearCells(Contents& contents, Table& table, bool removeThem) {
    CellRange range = SelectedRange(contents);
    HostId document = contents.file.id;
    // In a table of 3 rows and 2 columns, a range of 1 row and 2 columns has all columns, so the
    // row can be deleted; a range of 1 by 1 is emptied.
    bool isAllRows = range.rows == table.Int(TblNumRows);
    bool isAllColumns = range.columns == table.Int(TblNumCols);
    if (removeThem && isAllRows && isAllColumns) return DeleteFrom(document, table.id), 0;
    if (removeThem && isAllColumns)
        return Services().DeleteRows(document, table.id, range.row, range.rows);
    if (removeThem && isAllRows)
        return Services().DeleteColumns(document, table.id, range.column, range.columns);
    ForEachCell(contents, range, [&](Cell& cell) { EmptyCell(contents, cell); });
    return 0;
}

}  // namespace framemaker
