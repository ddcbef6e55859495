#include "base/data_types.h"

#include "base/strings.h"

namespace {

struct TypeName {
    uint32_t code;
    const char* name;
};

// Searched in this order: several names lead to one code, and a code is called by its first. So the
// name of a pointer means the reference, and lists have their engine names.
constexpr TypeName typeNames[] = {
    {DataType::Null, "Null"},
    {DataType::File, "File"},
    {DataType::Handle, "Handle"},
    {DataType::Real, "Real"},
    {DataType::Point, "Point"},
    {DataType::DataRecord, "DataRecord"},
    {DataType::DataList, "DataList"},
    {DataType::Property, "Property"},
    {DataType::PropertyList, "PropertyList"},
    {105, "PropertyListName"},
    {DataType::Tab, "Tab"},
    {DataType::TextItem, "TextItem"},
    {DataType::Tabs, "TabList"},
    {DataType::Points, "PointList"},
    {DataType::TextItemList, "TextItemList"},
    {DataType::Font, "Font"},
    {DataType::ZymObject, "ZymObject"},
    {DataType::ElementLoc, "ElementLoc"},
    {DataType::FontList, "FontList"},
    {DataType::Attribute, "Attribute"},
    {DataType::AttributeEx, "AttributeEx"},
    {121, "Val"},
    {DataType::AttributeDef, "AttributeDef"},
    {DataType::CombinedFont, "CombinedFont"},
    {DataType::CombinedFontList, "CombinedFontList"},
    {DataType::ElementCatalogEntry, "ElementCatalogEntry"},
    {DataType::ElementCatalog, "ElementCatalogEntryList"},
    {DataType::ScriptVar, "ScriptVar"},
    {DataType::LibVar, "LibVar"},
    {DataType::SubVar, "SubVar"},
    {DataType::VarDataReference, "VarDataPointer"},
    {DataType::DataPacketReference, "DataPacketPointer"},
    {DataType::FrameObjectReference, "FrameObjectPointer"},
    {DataType::ZymObjectReference, "ZymObjectPointer"},
    {DataType::VarDataPointer, "VarDataPointer"},
    {DataType::DataPacketPointer, "DataPacketPointer"},
    {DataType::FrameObjectPointer, "FrameObjectPointer"},
    {DataType::ZymObjectPointer, "ZymObjectPointer"},
    {DataType::StructReadObject, "StructReadObject"},
    {DataType::StructWriteObject, "StructWriteObject"},
    // The host's names
    {DataType::AttributeDefs, "AttributeDefs"},
    {DataType::Attributes, "Attributes"},
    {DataType::AttributesEx, "AttributesEx"},
    {DataType::Bad, "Bad"},
    {DataType::ElementCatalog, "ElementCatalog"},
    {DataType::ElementRange, "ElementRange"},
    {16, "FormatBranches"},
    {DataType::Id, "Id"},
    {DataType::Integer, "Integer"},
    {DataType::Ints, "Ints"},
    {DataType::Metric, "Metric"},
    {DataType::Metrics, "Metrics"},
    {23, "Num"},
    {DataType::Points, "Points"},
    {DataType::String, "String"},
    {DataType::Strings, "Strings"},
    {DataType::Tabs, "Tabs"},
    {DataType::TextLoc, "TextLoc"},
    {DataType::TextRange, "TextRange"},
    {DataType::UBytes, "UBytes"},
    {DataType::UInts, "UInts"},
    {20, "Vals"},
};

}  // namespace

uint32_t DataTypeCodeByName(const char* name, uint32_t* found) {
    for (const TypeName& row : typeNames) {
        if (!name || !StrEqualNoCase(row.name, name)) continue;
        if (found) *found = 1;
        return row.code;
    }
    if (found) *found = 0;
    return 0;
}

const char* DataTypeNameByCode(uint32_t code, uint32_t* found) {
    for (const TypeName& row : typeNames) {
        if (row.code != code) continue;
        if (found) *found = 1;
        return row.name;
    }
    if (found) *found = 0;
    return nullptr;
}
