// What the engine knows of each data type apart from its conversions: when a value counts as true,
// how many parts it has and what they are called.
#include "host/symbols/symbols.h"
#include "hostkit/calls.h"
#include "values/called_values.h"
#include "values/conversions.h"
#include "values/data_list.h"
#include "values/data_space.h"
#include "values/list_items.h"
#include "values/reference.h"
#include "values/type_table.h"
#include "values/zym_object.h"

namespace {

// ---- Truth ----

template <uint32_t Type>
bool NotZero(const Value& value) {
    return value.As<Type>() != 0;
}
template <uint32_t Type>
bool HasItems(const Value& value) {
    return value.As<Type>().Count() > 0;
}
bool TextIsTrue(const Value& value) {
    return !value.AsText().empty();
}
bool RangeIsTrue(const Value& value) {
    return value.As<DataType::TextRange>().range != HostTextRange{};
}
bool ElementRangeIsTrue(const Value& value) {
    return value.As<DataType::ElementRange>().range != HostElementRange{};
}
bool ElementLocIsTrue(const Value& value) {
    const HostElementLocation& location = value.As<DataType::ElementLoc>().location;
    return location.parent || location.child;
}
bool PointIsTrue(const Value& value) {
    return value.As<DataType::Point>().x || value.As<DataType::Point>().y;
}
bool PropertyIsTrue(const Value& value) {
    const HostPropertyIdentifier& identifier = value.As<DataType::Property>().property.identifier;
    return identifier.number && identifier.name;
}
bool ObjectIsTrue(const Value& value) {
    ObjectCall object{value.AsObject()};
    return object && object->GetBoolean();
}
bool PointerIsTrue(const Value& value) {
    return ReferenceOf(value).IsTrue(value.Type());
}

constexpr TypeTable<bool (*)(const Value& value)> truths = {
    {DataType::Integer, NotZero<DataType::Integer>},
    {DataType::Metric, NotZero<DataType::Metric>},
    {DataType::Real, NotZero<DataType::Real>},
    {DataType::Handle, NotZero<DataType::Handle>},
    {DataType::StructReadObject, NotZero<DataType::Handle>},
    {DataType::StructWriteObject, NotZero<DataType::Handle>},
    {DataType::File, [](const Value& value) { return value.AsInteger() >= 0; }},
    {DataType::String, TextIsTrue},
    {DataType::Id, [](const Value& value) { return value.AsId().object != 0; }},
    {DataType::TextLoc,
     [](const Value& value) { return value.As<DataType::TextLoc>().location.object != 0; }},
    {DataType::TextRange, RangeIsTrue},
    {DataType::ElementLoc, ElementLocIsTrue},
    {DataType::ElementRange, ElementRangeIsTrue},
    {DataType::Point, PointIsTrue},
    {DataType::Tab, [](const Value& value) { return value.As<DataType::Tab>().position != 0; }},
    {DataType::Font, [](const Value& value) { return value.As<DataType::Font>().family != 0; }},
    {DataType::Property, PropertyIsTrue},
    {DataType::TextItem,
     [](const Value& value) { return value.As<DataType::TextItem>().document != 0; }},
    {DataType::Attribute,
     [](const Value& value) { return value.As<DataType::Attribute>().name != nullptr; }},
    {DataType::AttributeEx,
     [](const Value& value) { return value.As<DataType::AttributeEx>().name != nullptr; }},
    {DataType::AttributeDef,
     [](const Value& value) { return value.As<DataType::AttributeDef>().name != nullptr; }},
    {DataType::CombinedFont,
     [](const Value& value) { return value.As<DataType::CombinedFont>().font.object != 0; }},
    {DataType::ElementCatalogEntry,
     [](const Value& value) {
         return value.As<DataType::ElementCatalogEntry>().entry.object != 0;
     }},
    {DataType::ScriptVar,
     [](const Value& value) { return !value.As<DataType::ScriptVar>().path.empty(); }},
    {DataType::LibVar,
     [](const Value& value) { return !value.As<DataType::LibVar>().path.empty(); }},
    {DataType::SubVar,
     [](const Value& value) { return !value.As<DataType::SubVar>().subName.empty(); }},
    {DataType::DataRecord, HasItems<DataType::DataRecord>},
    {DataType::DataList,
     [](const Value& value) { return value.As<DataType::DataList>().count > 0; }},
    {DataType::ZymObject, ObjectIsTrue},
    {DataType::VarDataPointer, PointerIsTrue},
    {DataType::VarDataReference, PointerIsTrue},
    {DataType::DataPacketPointer, PointerIsTrue},
    {DataType::DataPacketReference, PointerIsTrue},
    {DataType::FrameObjectPointer, PointerIsTrue},
    {DataType::FrameObjectReference, PointerIsTrue},
    {DataType::ZymObjectPointer, PointerIsTrue},
    {DataType::ZymObjectReference, PointerIsTrue},
};

// ---- Names of parts, as the debugger lists them ----

constexpr const char* const textLocParts[] = {"Object", "Offset", "Doc"};
constexpr const char* const rangeParts[] = {"Doc", "Begin", "End"};
constexpr const char* const propertyParts[] = {"PROPNAME", "PROPVAL"};
constexpr const char* const textItemParts[] = {"TEXTOFFSET", "TEXTTYPE", "TEXTDATA"};
constexpr const char* const tabParts[] = {"Tab", "TabType", "TabLeader", "TabDecimal"};
constexpr const char* const pointParts[] = {"X", "Y"};
constexpr const char* const fileParts[] = {"FileName"};
constexpr const char* const fontParts[] = {"FONTFAMILY", "FONTVARIATION", "FONTWEIGHT",
                                           "FONTANGLE"};
constexpr const char* const elementLocParts[] = {"Parent", "Child", "Offset", "Doc"};
constexpr const char* const attributeParts[] = {"ATTRNAME", "ATTRALLOWASSPECIAL", "ATTRVALUES",
                                                "ATTRFLAGS"};
constexpr const char* const attributeDefParts[] = {
    "ATTRDEFNAME",  "ATTRDEFCHOICES", "ATTRDEFDEFAULTS", "ATTRDEFREQUIRED",
    "ATTRDEFFLAGS", "ATTRDEFTYPE",    "ATTRDEFRANGEMIN", "ATTRDEFRANGEMAX"};
constexpr const char* const catalogEntryParts[] = {"DOC", "OBJECT", "ELTFLAGS"};
constexpr const char* const scriptParts[] = {"FilePath"};
constexpr const char* const libraryParts[] = {"LibPath"};

constexpr TypeTable<std::span<const char* const>> partNames = {
    {DataType::TextLoc, textLocParts},
    {DataType::TextRange, rangeParts},
    {DataType::ElementRange, rangeParts},
    {DataType::Property, propertyParts},
    {DataType::TextItem, textItemParts},
    {DataType::Tab, tabParts},
    {DataType::Point, pointParts},
    {DataType::File, fileParts},
    {DataType::Font, fontParts},
    {DataType::ElementLoc, elementLocParts},
    {DataType::Attribute, attributeParts},
    {DataType::AttributeDef, attributeDefParts},
    {DataType::ElementCatalogEntry, catalogEntryParts},
    {DataType::ScriptVar, scriptParts},
    {DataType::LibVar, libraryParts},
};

template <class Range>
int32_t RangeSize(const Range& range) {
    return range.begin == range.end ? 1 : 2;
}

}  // namespace

bool IsTrue(const Value& value) {
    if (IsHostList(value.Type())) return CountListItems(value) != 0;
    const auto truth = truths[value.Type()];
    return truth && truth(value);
}

int32_t GetValueSize(const Value& value) {
    switch (value.Type()) {
        case DataType::String:
            return value.TextOf().CountCharacters();
        case DataType::TextRange:
            return RangeSize(value.As<DataType::TextRange>().range);
        case DataType::ElementRange:
            return RangeSize(value.As<DataType::ElementRange>().range);
        case DataType::DataRecord:
            return value.As<DataType::DataRecord>().Count();
        case DataType::DataList:
            return value.As<DataType::DataList>().count;
    }
    return IsHostList(value.Type()) ? static_cast<int32_t>(CountListItems(value)) : 1;
}

std::string GetValueTypeName(const Value& value) {
    const char* name = value.Is(DataType::Id)
                           ? ObjectTypeNameByCode(HostTypeOf(value.AsId().object))
                           : DataTypeNameByCode(value.Type());
    return name ? name : "UnknownType";
}

// An array or a vector has its elements, every other object none.
static bool GetZymArrayCount(const Value& value, int32_t* count) {
    if (!IsZymObjectOfKind(value, ObjectKind::EArray) &&
        !IsZymObjectOfKind(value, ObjectKind::EVector))
        return false;
    ObjectCall array{value.AsObject()};
    const Result answer = array->GetValueByProperty(nullptr, Value::Name("Count"));
    if (answer) *count = answer->AsInteger();
    return static_cast<bool>(answer);
}

bool GetValueChildCount(const Value& value, int32_t* count) {
    *count = 0;
    if (value.Is(DataType::ZymObject)) return GetZymArrayCount(value, count);
    if (value.Is(DataType::String))
        *count = static_cast<int32_t>(value.AsText().size());
    else if (IsHostList(value.Type()) || value.Is(DataType::DataRecord) ||
             value.Is(DataType::DataList))
        *count = GetValueSize(value);
    else
        return false;
    return true;
}

std::vector<std::string> GetValuePropertyNames(const Value& value, int32_t kind) {
    if (value.Is(DataType::ZymObject)) {
        ObjectCall object{value.AsObject()};
        return object ? object->GetPropertyNameList(kind) : std::vector<std::string>();
    }
    if (kind != 0) return {};
    if (value.Is(DataType::SubVar)) {
        const bool isMethod = value.As<DataType::SubVar>().object.AsObject();
        return {isMethod ? "ZymObject" : "ScriptName", "SubName"};
    }
    const std::span names = partNames[value.Type()];
    return {names.begin(), names.end()};
}
