// What an XML file says of a table's columns. It stays with the table's element
// (element_attributes.h), and each column keeps its own when others come or go.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "standin/framemaker/objects/contents.h"

namespace framemaker {

struct ColumnMarkup {
    std::vector<std::string> attributes;  // as they stand in XML, for each column
    std::vector<std::string> names;       // by which cells refer to them
};
ColumnMarkup ColumnMarkupOf(const Contents& contents, const Object& table);

// "2in", "3.5cm", or "2*": twice as wide as a usual column, where shares of the page would need a
// layout. 0 when the text is no width.
HostMetric ColumnWidthFrom(std::string_view text);

// Before the columns themselves come or go.
void AddColumnMarkup(const Contents& contents, const Object& table, int32_t first, int32_t count);
void DeleteColumnMarkup(const Contents& contents, const Object& table, int32_t first,
                        int32_t count);

}  // namespace framemaker
