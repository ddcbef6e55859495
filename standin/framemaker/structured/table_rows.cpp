#include "standin/framemaker/structured/table_rows.h"

#include <algorithm>
#include <set>

#include "standin/framemaker/call_families.h"
#include "standin/framemaker/layout/tables.h"

namespace framemaker {

namespace {

using namespace PropertyCode;
using namespace HostConstant;

std::set<std::pair<HostId, HostId>>& UsedParts() {
    static std::set<std::pair<HostId, HostId>> used;
    return used;
}

// A table keeps the name of a format that the catalogue lacks: that may come with a template later.
HostId MakeTable(HostId document, const std::string& format, int32_t columns,
                 HostTextLocation location) {
    Contents* contents = FindContents(document);
    const bool isKnown = contents && contents->FindNamed(ObjectType::TblFmt, format);
    const HostId table =
        Services().NewTable(document, isKnown ? format.c_str() : "", columns, 1, 0, 0, location);
    if (table && !isKnown && !format.empty())
        contents->Find(table)->Set(TblTag, Value::String(format));
    return table;
}

}  // namespace

void UseTablePart(HostId document, HostId rowOrCell) {
    UsedParts().emplace(document, rowOrCell);
}
int32_t IsTablePartUsed(HostId document, HostId rowOrCell) {
    return UsedParts().contains({document, rowOrCell});
}

void ForgetTableParts(HostId document) {
    std::erase_if(UsedParts(), [=](const auto& part) { return part.first == document; });
}

TableImport::TableImport(HostId document, const std::string& format, HostTextLocation location,
                         int32_t columns)
    : document_(document),
      table_(MakeTable(document, format, columns, location)),
      part_(ROWBODY),
      covered_(columns) {}

void TableImport::NameColumn(const std::string& name, int32_t number) {
    if (number >= 0 && number < std::ssize(covered_)) columns_[name] = number;
}

void TableImport::SetColumnWidth(int32_t number, HostMetric width) {
    Contents* contents = FindContents(document_);
    Object* table = contents ? contents->Find(table_) : nullptr;
    std::vector<HostMetric> widths = table ? WidthsOf(*table) : std::vector<HostMetric>();
    if (number < 0 || number >= std::ssize(widths)) return;
    widths[number] = width;
    table->Set(TblColWidths, Value::Metrics(widths));
}

int32_t TableImport::ColumnOf(const std::string& name, int32_t usual) const {
    auto column = columns_.find(name);
    return column != columns_.end() ? column->second : usual;
}

// The file's rows keep their order, whatever a script has put above the last one.
HostId TableImport::FirstToLookAt(const Contents& contents, const Object& table) const {
    const Object* row = contents.Find(row_);
    return row && row->Int(RowType) == part_ ? row->id : table.Id(FirstRowInTbl);
}

// The first one in this part of the table that nobody has used, or a new one.
HostId TableImport::BeginRow() {
    Contents* contents = FindContents(document_);
    Object* found = contents ? contents->Find(table_) : nullptr;
    if (!found) return 0;
    auto& table = static_cast<framemaker::Table&>(*found);
    HostId previous = 0;
    const HostId begin = FirstToLookAt(*contents, table);
    row_ = 0;
    for (HostId id = begin; id && !row_;) {
        const Object& row = *contents->Find(id);
        if (row.Int(RowType) > part_) break;
        if (row.Int(RowType) == part_ && !IsTablePartUsed(document_, id)) row_ = id;
        previous = id;
        id = row.Id(NextRowInTbl);
    }
    if (!row_) row_ = AddRow(*contents, table, previous, part_).id;
    UseTablePart(document_, row_);
    for (int32_t column = 0; column < std::ssize(covered_); ++column) {
        if (!covered_[column]) continue;
        --covered_[column];
        if (Cell* cell = CellAt(*contents, *contents->Find(row_), column))
            UseTablePart(document_, cell->id);
    }
    return row_;
}

HostId TableImport::AddCell(const std::string& first, const std::string& last, int32_t rows) {
    Contents* contents = FindContents(document_);
    Object* row = contents ? contents->Find(row_) : nullptr;
    if (!row) return 0;
    int32_t free = 0;
    Cell* cell = CellAt(*contents, *row, 0);
    while (cell && IsTablePartUsed(document_, cell->id)) cell = CellAt(*contents, *row, ++free);
    if (!cell && Services().AddColumns(document_, table_, free - 1, Right, 1) == 0)
        covered_.push_back(0);  // more cells than columns were announced
    const int32_t column = ColumnOf(first, free);
    cell = CellAt(*contents, *row, column);
    if (!cell) return 0;
    const int32_t end = std::max(ColumnOf(last, column), column) + 1;
    for (int32_t i = column; i < end; ++i) {
        if (Cell* covered = CellAt(*contents, *row, i)) UseTablePart(document_, covered->id);
        if (i < std::ssize(covered_)) covered_[i] = std::max(covered_[i], rows - 1);
    }
    if (rows > 1 || end > column + 1) straddles_.push_back({cell->id, rows, end - column});
    return cell->id;
}

void TableImport::End() {
    const Contents* contents = FindContents(document_);
    const Object* table = contents ? contents->Find(table_) : nullptr;
    if (!table) return;
    for (const Straddle& one : straddles_)
        Services().StraddleCells(document_, one.cell, one.rows, one.columns);
    std::vector<HostId> unused;
    for (HostId row = table->Id(FirstRowInTbl); row; row = contents->Find(row)->Id(NextRowInTbl))
        if (!IsTablePartUsed(document_, row)) unused.push_back(row);
    if (std::ssize(unused) < table->Int(TblNumRows))
        for (HostId row : unused) Services().DeleteRows(document_, table_, row, 1);
}

}  // namespace framemaker
