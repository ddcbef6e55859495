/*
 * Finds what is selected and copies it into a clip without changing the document. Text is gathered
 * as lines of runs, stripped of hidden text and of halves of objects, and then built up again
 * paragraph by paragraph. Cells become a table of the selected size. FindSelectedText also serves
 * clearing, so that a cut removes the same range that was copied.
 */
#include "standin/framemaker/clipboard/clip.h"

#include <unordered_set>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/anchors.h"
#include "standin/framemaker/documents/conditional_text.h"
#include "standin/framemaker/documents/copies.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/documents/fields.h"
#include "standin/framemaker/layout/cell_selection.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// The text of a paragraph, or of a part of it.
struct Line {
    // Still in the source document, where its look is read later. The runs are copies and can be
    // thinned out freely.
    const TextHolder* holder;
    std::vector<Run> runs;
};

// From offset 4 in one paragraph to offset 2 in the next but one, this gives the first from 4 to
// its end, the middle one whole and the last from 0 to 2. The end must be reachable from the
// beginning through next.
std::vector<Line> LinesBetween(Place begin, Place end) {
    std::vector<Line> lines;
    const TextHolder* holder = begin.holder;
    while (true) {
        bool isLast = holder == end.holder;
        int32_t from = lines.empty() ? begin.offset : 0;
        int32_t to = isLast ? end.offset : holder->runs.Length();
        lines.push_back({holder, holder->runs.Copy(from, to)});
        if (isLast) return lines;
        holder = static_cast<const Paragraph*>(holder)->next;
    }
}

// Objects that reach out of the text stay behind.
void KeepWholeObjects(std::vector<Line>& lines) {
    // An object is whole when its id turns up twice, for its begin and its end, or when it
    // consists of a single item. If object 7 begins in the text but ends behind it, 7 is in begun
    // alone and its run goes. This takes two passes, since a begin comes before it is known
    // whether the end follows.
    std::unordered_set<HostId> begun, whole;
    for (const Line& line : lines)
        for (const Run& run : line.runs)
            if (run.item && (!begun.insert(run.object).second || IsSingleItem(run.item)))
                whole.insert(run.object);
    for (Line& line : lines)
        std::erase_if(line.runs,
                      [&](const Run& run) { return run.item && !whole.contains(run.object); });
}

// Hidden runs go before the objects are checked, so that an item whose other half was hidden is
// dropped as well.
std::shared_ptr<const Clip> CopySelectedText(const Contents& contents, bool visibleOnly) {
    Place begin, end;
    if (!FindSelectedText(contents, begin, end)) return nullptr;
    std::vector<Line> lines = LinesBetween(begin, end);
    for (Line& line : lines)
        if (visibleOnly)
            std::erase_if(line.runs,
                          [&](const Run& run) { return IsHidden(contents, run.properties); });
    KeepWholeObjects(lines);

    auto clip = std::make_shared<Clip>();
    Copier copier(contents, clip->contents);
    clip->text = &clip->contents.Make<TextObject>(ObjectType::Fn);
    for (const Line& line : lines) {
        Paragraph& copy = AddParagraph(clip->contents, *clip->text, clip->text->last);
        copier.CopyLook(*line.holder, copy);
        InsertRuns(clip->contents, {&copy, 0}, copier.CopyRuns(line.runs));
    }
    return clip;
}

void CopyRow(Copier& copier, const Contents& contents, const Object& row, const CellRange& range,
             Clip& clip) {
    // The new row gets its cells from the columns that the clip already has, so these must be
    // added before the first row. The cells of both rows are then walked in step.
    Row& copy = AddRow(clip.contents, *clip.cells, clip.cells->Id(LastRowInTbl), row.Int(RowType));
    copier.CopyRowLook(row, copy);
    Object* to = clip.contents.Find(copy.Id(FirstCellInRow));
    ForEachCell(contents, {row.id, 1, range.column, range.columns}, [&](Cell& cell) {
        copier.CopyLook(cell, *to);
        copier.CopyText(cell, static_cast<Cell&>(*to));
        to = clip.contents.Find(to->Id(NextCellInRow));
    });
}

std::shared_ptr<const Clip> CopySelectedCells(const Contents& contents, const Table& table) {
    CellRange range = SelectedRange(contents);
    auto clip = std::make_shared<Clip>();
    // Rows are whole when all columns are selected: 2 of 5 rows across all 3 columns give whole
    // rows, but not whole columns.
    clip->areWholeRows = range.columns == table.Int(TblNumCols);
    clip->areWholeColumns = range.rows == table.Int(TblNumRows);
    Copier copier(contents, clip->contents);
    if (clip->areWholeRows && clip->areWholeColumns) {
        clip->cells = static_cast<Table*>(&copier.CopyObject(table));
        return clip;
    }
    clip->cells = &clip->contents.Make<Table>(ObjectType::Tbl);
    copier.CopyLook(table, *clip->cells);
    // Emptied so that the widths of the source's columns don't remain beside those of the selected
    // ones, which are added next.
    clip->cells->Set(TblColWidths, Value::Metrics({}));
    AddColumns(clip->contents, *clip->cells, 0, range.columns);
    copier.CopyColumnLooks(table, range.column, range.columns, *clip->cells, 0);
    clip->cells->Set(TblTitlePosition, Value::Integer(HostConstant::TBLNOTITLE));
    const Object* row = contents.Find(range.row);
    for (int32_t i = 0; i < range.rows; ++i) {
        CopyRow(copier, contents, *row, range, *clip);
        row = contents.Find(row->Id(NextRowInTbl));
    }
    return clip;
}

}  // namespace

// Selected cells go before selected text, and visibleOnly makes no difference to them.
std::shared_ptr<const Clip> CopySelected(const Contents& contents, bool visibleOnly) {
    const Table* table = SelectedTable(contents);
    return table ? CopySelectedCells(contents, *table) : CopySelectedText(contents, visibleOnly);
}

bool FindSelectedText(const Contents& contents, Place& begin, Place& end) {
    const HostTextRange& range = contents.selection.text;
    if (!range.begin.object || FindRange(contents, range, begin, end)) return false;
    const HostElementLocation& element = contents.selection.elements.begin;
    // Within one paragraph, and with no element selected as such, the ends move past the marks of
    // elements, which then stay in the document.
    if (begin.holder == end.holder && !element.parent && !element.child) {
        begin = InsideElements(contents, begin);
        end = InsideElements(contents, end);
    }
    begin = BeforeField(begin);
    end = AfterField(end);
    // Compared last, as the steps before can move both ends.
    return begin.holder != end.holder || begin.offset != end.offset;
}

}  // namespace framemaker
