#include "standin/framemaker/structured/column_markup.h"

#include <algorithm>
#include <charconv>
#include <set>

#include "standin/framemaker/layout/tables.h"
#include "standin/framemaker/structured/element_attributes.h"
#include "standin/framemaker/structured/xml_characters.h"

namespace framemaker {

namespace {

constexpr std::string_view source = "colspec", numberName = "colnum", widthName = "colwidth";

std::string ValueOf(std::string_view name, const std::string& column) {
    for (const ConversionAttribute& attribute : AttributesFromXml(column))
        if (attribute.name == name) return attribute.Value();
    return "";
}

std::string MarkupOf(const std::vector<ConversionAttribute>& attributes) {
    const std::string xml = AttributesToXml(attributes);
    return NameFromXml(xml).substr(xml.empty() ? 0 : 1);
}

std::string WithoutNumber(const std::string& column) {
    std::vector<ConversionAttribute> attributes = AttributesFromXml(column);
    if (!std::erase_if(attributes, [](auto& one) { return one.name == numberName; })) return column;
    return MarkupOf(attributes);
}

// As it stands in the file, unless the column has got another width since.
std::string WithWidth(const std::string& column, HostMetric width) {
    const HostMetric said = ColumnWidthFrom(ValueOf(widthName, column));
    if (width == (said ? said : usualColumnWidth)) return column;
    char points[16];
    const auto written = std::to_chars(points, std::end(points), double(width) / HostOnePoint,
                                       std::chars_format::general, 6);
    std::vector<ConversionAttribute> attributes = AttributesFromXml(column);
    std::erase_if(attributes, [](auto& one) { return one.name == widthName; });
    attributes.push_back({std::string(widthName), {std::string(points, written.ptr) + "pt"}});
    return MarkupOf(attributes);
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
    std::ranges::transform(markup.attributes, WidthsOf(table), markup.attributes.begin(),
                           WithWidth);
    return markup;
}

HostMetric ColumnWidthFrom(std::string_view text) {
    constexpr struct {
        std::string_view name;
        double points;
    } units[] = {{"pt", 1},
                 {"in", 72},
                 {"cm", 72 / 2.54},
                 {"mm", 72 / 25.4},
                 {"pi", 12},
                 {"", 1},
                 {"*", double(usualColumnWidth) / HostOnePoint}};
    constexpr double widest = 3600;
    double number = 0;
    const auto [behind, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc()) return 0;
    const std::string_view wanted = text.substr(behind - text.data());
    for (const auto& unit : units)
        if (unit.name == wanted && number > 0 && number * unit.points <= widest)
            return static_cast<HostMetric>(number * unit.points * HostOnePoint);
    return 0;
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
