#include "standin/framemaker/structured/conversion_properties.h"

namespace framemaker {

namespace {

struct Row {
    const char* attribute;
    int32_t property;
};
using namespace StructProperty;
constexpr Row rows[] = {
    {"cols", Columns},        {"frame", TableBorder}, {"pgwide", PageWide},
    {"orient", Rotate},       {"colname", ColName},   {"colnum", ColNum},
    {"colwidth", ColWidth},   {"colsep", ColRuling},  {"rowsep", RowRuling},
    {"spanname", SpanName},   {"namest", NameStart},  {"nameend", NameEnd},
    {"morerows", MoreRows},   {"align", AlignType},   {"char", AlignChar},
    {"charoff", AlignOffset}, {"fileref", File},      {"entityref", Entity},
    {"linkend", XRefID},
};

}  // namespace

void SetPropertiesFromAttributes(ConversionObject& object) {
    for (const Row& row : rows)
        if (const ConversionAttribute* attribute = object.FindAttribute(row.attribute))
            object.properties[row.property] = attribute->Value();
}

void SetPropertyAndAttribute(ConversionObject& object, int32_t property, const std::string& value) {
    object.properties[property] = value;
    for (const Row& row : rows)
        if (row.property == property)
            if (ConversionAttribute* attribute = object.FindAttribute(row.attribute))
                attribute->values = {value};
}

}  // namespace framemaker
