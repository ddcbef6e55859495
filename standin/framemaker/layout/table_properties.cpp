// What the properties of tables, rows, cells and columns tell beyond the links that are stored.
#include <numeric>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/conditional_text.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/layout/layout.h"
#include "standin/framemaker/layout/tables.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

template <Object* (*find)(const Contents&, const Object&)>
Value GetFound(const Target& target) {
    return IdOrNone(find(*FindContents(target.document), *target.object));
}

// ---- Columns ----

// The object itself, or the next one along the chain, that is shown.
template <HostProperty start, HostProperty step>
Object* Visible(const Contents& contents, const Object& object) {
    Object* column = contents.Find(object.Id(start));
    while (column && !IsShown(contents, *column)) column = contents.Find(column->Id(step));
    return column;
}

// ---- Rows and columns that can be seen ----

Value GetIsShown(const Target& target) {
    return Value::Integer(IsShown(*FindContents(target.document), *target.object));
}
// One that looks like a hidden one is hidden by its condition, and can be seen again with it.
template <HostProperty property>
int32_t SetIsShown(const Target& target, const Value& value) {
    if (GetIsShown(target) != value) target.object->Set(property, value);
    return 0;
}
Value GetConditionIsShown(const Target& target) {
    return Value::Integer(!IsHidden(*FindContents(target.document), target.object->properties));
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
    constexpr HostObjectType column = ObjectType::Column;
    rules.Derive(column, NextVisibleColumnInTbl,
                 GetFound<Visible<NextColumnInTbl, NextColumnInTbl>>);
    rules.Derive(column, PrevVisibleColumnInTbl,
                 GetFound<Visible<PrevColumnInTbl, PrevColumnInTbl>>);
    rules.Protect(column, ColumnTbl);
    rules.Protect(column, ColumnNum);
    rules.Derive(column, ColumnIsShown, GetIsShown, SetIsShown<ColumnIsShown>);

    constexpr HostObjectType row = ObjectType::Row;
    rules.Derive(row, RowIsShown, GetIsShown, SetIsShown<RowIsShown>);
    rules.Derive(row, CondFmtIsShown, GetConditionIsShown);
    rules.Protect(row, RowTbl);
    rules.Protect(row, RowType);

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
}

}  // namespace framemaker
