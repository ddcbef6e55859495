/*
 * Turns plain text into a table in two steps. RowsOf cuts the text into rows of cells as the
 * import's parameters ask; MakeTableOf then has the host make a table of the fitting size and
 * walks its rows and cells beside the cut text, adding one string to one cell at a time. Both
 * steps lean on Split giving back at least one part, so that there is a row to measure even for
 * empty text.
 */
#include "standin/framemaker/files/text_table.h"

#include <algorithm>

#include "standin/framemaker/call_families.h"
#include "standin/framemaker/layout/tables.h"

namespace framemaker {

namespace {

using Line = std::vector<std::string>;

// Empty parts are kept: "a,,b" cut at "," gives "a", "" and "b", and an empty text gives one empty
// part. The separator must not be empty, as `begin` would then stay where it is and the loop would
// not end; RowsOf puts "\b" in place of an empty one.
std::vector<std::string> Split(const std::string& text, const std::string& separator) {
    std::vector<std::string> parts;
    size_t begin = 0;
    for (size_t at = text.find(separator); at != text.npos; at = text.find(separator, begin)) {
        parts.push_back(text.substr(begin, at - begin));
        begin = at + separator.size();
    }
    parts.push_back(text.substr(begin));
    return parts;
}

// A line is a row, whose cells the separator divides; or each line is a cell, and a row has so many
// columns.
std::vector<Line> RowsOf(const Operation& import, const std::string& text) {
    std::vector<Line> rows;
    const int32_t columns = import.Number(ImportParameter::NumColumns);
    const bool areCells = columns > 0 && !import.Number(ImportParameter::TreatParaAsRow);
    const std::string wanted = import.Text(ImportParameter::CellSeparator);
    const std::string separator =
        wanted.empty() || wanted == "\t" ? "\b" : wanted;  // the host's tab
    for (const std::string& line : Split(text, "\n")) {
        if (!areCells) {
            rows.push_back(Split(line, separator));
            continue;
        }
        // With 2 columns the lines a, b, c become {a, b} and {c}: the last row may be short.
        if (rows.empty() || std::ssize(rows.back()) == columns) rows.emplace_back();
        rows.back().push_back(line);
    }
    return rows;
}

}  // namespace

HostId MakeTableOf(const Operation& import, HostId document, HostTextLocation location,
                   const std::string& text) {
    const std::vector<Line> rows = RowsOf(import, text);
    // The longest row sets the width; shorter rows leave their last cells without text.
    const auto columns = std::ranges::max_element(rows, {}, &Line::size)->size();
    const int32_t headings = std::max(import.Number(ImportParameter::TblNumHeadingRows), 0);
    const bool areHeadingsEmpty = import.Number(ImportParameter::LeaveHeadingRowsEmpty) != 0;
    const auto count = static_cast<int32_t>(rows.size());
    // Headings that take text use up rows of it: 5 rows with 2 headings leave 3 body rows. When
    // headings stay empty, the same 5 rows are all body rows, and filling starts below the
    // headings.
    const int32_t filled = areHeadingsEmpty ? 0 : std::min(headings, count);
    const HostId table =
        Services().NewTable(document, import.Text(ImportParameter::ImportTblTag).c_str(),
                            static_cast<int32_t>(columns), count - filled, headings, 0, location);
    if (!table) return 0;
    const Contents& contents = *FindContents(document);
    const Object* row = RowAt(contents, *contents.Find(table), areHeadingsEmpty ? headings : 0);
    for (const Line& source : rows) {
        const Object* cell = contents.Find(row->Id(PropertyCode::FirstCellInRow));
        for (const std::string& cellText : source) {
            Services().AddText(document, {cell->id, 0}, cellText.c_str());
            cell = contents.Find(cell->Id(PropertyCode::NextCellInRow));
        }
        row = contents.Find(row->Id(PropertyCode::NextRowInTbl));
    }
    return table;
}

}  // namespace framemaker
