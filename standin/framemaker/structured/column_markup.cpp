#include "standin/framemaker/structured/column_markup.h"

#include <algorithm>
#include <charconv>
#include <set>

#include "standin/framemaker/structured/element_attributes.h"
#include "standin/framemaker/structured/xml_characters.h"

namespace framemaker {

namespace {

constexpr std::string_view source = "colspec", numberName = "colnum";

std::string ValueOf(std::string_view name, const std::string& column) {
    for (const ConversionAttribute& attribute : AttributesFromXml(column))
        if (attribute.name == name) return attribute.Value();
    return "";
}

std::string WithoutNumber(const std::string& column) {
    std::vector<ConversionAttribute> attributes = AttributesFromXml(column);
    if (!std::erase_if(attributes, [](auto& one) { return one.name == numberName; })) return column;
    const std::string xml = AttributesToXml(attributes);
    return NameFromXml(xml).substr(xml.empty() ? 0 : 1);
}

// A file may say nothing of some columns, and number the others.
std::vector<std::string> InColumns(const std::vector<std::string>& kept, int32_t columns) {
    std::vector<std::string> placed(columns);
    int32_t column = 0;
    for (const std::string& one : kept) {
        const std::string number = ValueOf(numberName, one);
        if (std::from_chars(number.data(), number.data() + number.size(), column).ec == std::errc())
            --column;
        if (column >= 0 && column < columns) placed[column] = one;
        ++column;
    }
    return placed;
}

template <class Change>
void ChangeMarkup(const Contents& contents, const Object& table, Change change) {
    Object* element = contents.Find(table.Id(PropertyCode::Element));
    if (!element) return;
    std::vector<ConversionAttribute> attributes = AttributesOf(*element);
    const auto kept = std::ranges::find(attributes, source, &ConversionAttribute::name);
    if (kept == attributes.end()) return;
    std::vector<std::string> columns = InColumns(kept->values, table.Int(PropertyCode::TblNumCols));
    std::ranges::transform(columns, columns.begin(), WithoutNumber);
    change(columns);
    kept->values = std::move(columns);
    StoreAttributes(*element, attributes);
}

}  // namespace

ColumnMarkup ColumnMarkupOf(const Contents& contents, const Object& table) {
    const Object* element = contents.Find(table.Id(PropertyCode::Element));
    std::vector<std::string> kept;
    for (const ConversionAttribute& attribute :
         element ? AttributesOf(*element) : std::vector<ConversionAttribute>())
        if (attribute.name == source) kept = attribute.values;
    ColumnMarkup markup{.attributes = InColumns(kept, table.Int(PropertyCode::TblNumCols)),
                        .names = {}};
    std::set<std::string> used;
    for (const std::string& column : markup.attributes)
        used.insert(markup.names.emplace_back(ValueOf("colname", column)));
    for (size_t i = 0, number = 1; i < markup.names.size(); ++i, ++number) {
        if (!markup.names[i].empty()) continue;
        while (!used.insert("c" + std::to_string(number)).second) ++number;
        markup.names[i] = "c" + std::to_string(number);
        if (markup.attributes[i].empty())
            markup.attributes[i] = "colname=\"" + markup.names[i] + '"';
    }
    return markup;
}

void AddColumnMarkup(const Contents& contents, const Object& table, int32_t first, int32_t count) {
    ChangeMarkup(contents, table, [&](std::vector<std::string>& columns) {
        columns.insert(columns.begin() + first, count, "");
    });
}

void DeleteColumnMarkup(const Contents& contents, const Object& table, int32_t first,
                        int32_t count) {
    ChangeMarkup(contents, table, [&](std::vector<std::string>& columns) {
        columns.erase(columns.begin() + first, columns.begin() + first + count);
    });
}

}  // namespace framemaker
