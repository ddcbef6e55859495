// Tables that are being imported. The host makes rows and cells as they are met, scripts can add
// more, and what was never used is taken out when the table ends.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "standin/framemaker/objects/contents.h"
#include "standin/framemaker/structured/conversion.h"

namespace framemaker {

// Rows and cells of all tables in progress.
void UseTablePart(HostId document, HostId rowOrCell);
int32_t IsTablePartUsed(HostId document, HostId rowOrCell);
void ForgetTableParts(HostId document);

class TableImport {
  public:
    // A table of so many columns at this place in the text; in the first format without a name.
    TableImport(HostId document, const std::string& format, HostTextLocation location,
                int32_t columns);
    TableImport(TableImport&&) = default;

    HostId Table() const { return table_; }
    // Of ROWHEADING, ROWBODY and ROWFOOTING.
    void BeginPart(int32_t rowType) { part_ = rowType; }
    // A column's name, for the cells that span from one to another.
    void NameColumn(const std::string& name, int32_t number);
    void SetColumnWidth(int32_t number, HostMetric width);
    HostId BeginRow();
    bool HasRows() const { return row_ != 0; }
    // Over so many rows; `first` and `last` are names of columns, or empty for the next free one.
    HostId AddCell(const std::string& first, const std::string& last, int32_t rows);
    void End();

  private:
    struct Straddle {
        HostId cell;
        int32_t rows;
        int32_t columns;
    };

    HostId FirstToLookAt(const Contents& contents, const Object& table) const;
    int32_t ColumnOf(const std::string& name, int32_t usual) const;

    HostId document_;
    HostId table_;
    int32_t part_;
    HostId row_ = 0;
    std::map<std::string, int32_t> columns_;
    std::vector<int32_t> covered_;  // by column: the rows below that a cell reaches into
    std::vector<Straddle> straddles_;
};

}  // namespace framemaker
