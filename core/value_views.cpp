// What the debugger shows of a value: a line, how many children it has, what its parts are called.
#include <optional>

#include "core/conversions.h"
#include "core/data_type_rows.h"
#include "core/list_items.h"
#include "core/result_packets.h"
#include "core/text.h"
#include "core/value_texts.h"
#include "core/zym_object.h"
#include "host/symbols/numbers.h"

namespace {

using ValueView = std::optional<std::string>;  // none: the debugger shows nothing of such a value

// The limit holds for the value's own text. FormatValueForExamine puts the name and type in front
// after the cut, so the whole line can be longer.
constexpr int32_t MostViewBytes = 799;

// This view and the three after it answer for the type codes in their switch. For others they
// return an empty optional, which sends FormatValueForExamine on to the next view.
ValueView ViewPlain(const DPKTSTR& cell) {
    const DPKTSTR::Value& value = cell.value;
    switch (cell.typeCode) {
        case DataType::Null:
            return "Null";
        case DataType::Integer:
            return FormatText("%d", value.integer);
        case DataType::Metric:
            return FormatText("%fpts", MetricToPoints(value.metric));
        case DataType::Real:
            return FormatText("%f", value.real);
        case DataType::Handle:
            return FormatText("%X", static_cast<uint32_t>(value.handle));
        // Strings are quoted and variable names are not, so the two can be told apart: the text
        // abc is shown as 'abc' for a String and as abc for a VarName.
        case DataType::String:
            return FormatText("'%s'", TextOr(value.text));
        case DataType::VarName:
            return TextOr(value.text);
        case DataType::Tab:
            return "(" + TabText(value.tab) + ")";
        case DataType::Point:
            return "(" + PointText(value.point) + ")";
    }
    return {};
}

ValueView ViewPlace(const DPKTSTR& cell) {
    const DPKTSTR::Value& value = cell.value;
    switch (cell.typeCode) {
        case DataType::Id:
            // An Id without an object is answered before ObjectTypeName is asked, whatever its
            // document is.
            if (!value.id.object) return "NULL (0,0)";
            return FormatText("%s {%X,%X}", ObjectTypeName(value.id.object), value.id.document,
                              value.id.object);
        case DataType::TextLoc:
            return FormatText("%X,(%X,%d)", value.textLoc.document, value.textLoc.object,
                              value.textLoc.offset);
        // The document is written once because both ends lie in it. Objects are in hexadecimal,
        // offsets in decimal: in document 1A, a range from offset 3 in object 2B to offset 7 in
        // object 2C reads 1A (2B,3) (2C,7).
        case DataType::TextRange: {
            const TextRangeValue& range = value.textRange;
            return FormatText("%X (%X,%d) (%X,%d)", range.document, range.beginObject,
                              range.beginOffset, range.endObject, range.endOffset);
        }
        case DataType::ElementLoc:
            return FormatText("%X (%X,%X,%d)", value.elementLoc.document, value.elementLoc.parent,
                              value.elementLoc.child, value.elementLoc.offset);
        case DataType::ElementRange: {
            const ElementRangeValue& range = value.elementRange;
            return FormatText("%X (%X,%X,%d) (%X,%X,%d)", range.document, range.beginParent,
                              range.beginChild, range.beginOffset, range.endParent, range.endChild,
                              range.endOffset);
        }
    }
    return {};
}

// The HeapText temporary owns the host's text until the end of the statement, by which time the
// returned string has its own copy.
std::string HostName(uint32_t document, uint32_t object, const char* otherwise) {
    return TextOr(HeapText(engineServices.readHostText(document, object, PropertyCode::Name)),
                  otherwise);
}

// A nonzero number decides and the name stored beside it is ignored; the stored name counts only
// when the number is 0.
std::string PropertyName(const HostPropertyIdentifier& identifier) {
    return TextOr(
        identifier.number ? engineServices.propertyNameByCode(identifier.number) : identifier.name,
        "Unknown");
}

ValueView ViewPartOfDocument(const DPKTSTR& cell) {
    const DPKTSTR::Value& value = cell.value;
    switch (cell.typeCode) {
        case DataType::Property:
            return PropertyName(value.property.property.identifier);
        case DataType::TextItem: {
            const HostTextItem& item = value.textItem.item;
            // The last field depends on the item's type: a String item at offset 5 with the text
            // abc ends in Offset=5,String=abc, while another item ends in Offset=5,Id= and its
            // object in hexadecimal.
            return FormatText("Type=%s,Offset=%d,", TextItemName(item), item.offset) +
                   (item.type == TextItemType::String ? FormatText("String=%s", TextOr(item.text))
                                                      : FormatText("Id=%X", item.object));
        }
        case DataType::Font:
            return TextOr(engineServices.fontName(FontPart::Family, value.font.family), "NONAME");
        case DataType::Attribute:
            return TextOr(value.attribute.name);
        case DataType::AttributeDef:
            return value.attributeDef ? TextOr(value.attributeDef->name) : "NULL";
        case DataType::CombinedFont:
            return HostName(value.combinedFont.document, value.combinedFont.font.object,
                            "NoFontName");
        case DataType::ElementCatalogEntry:
            // An entry without an object gives an empty string, not an empty optional, so the name
            // and type are still shown, with nothing after them.
            return value.catalogEntry.entry.object
                       ? HostName(value.catalogEntry.document, value.catalogEntry.entry.object,
                                  "NULL")
                       : "";
    }
    return {};
}

ValueView ViewPartOfEngine(const DPKTSTR& cell) {
    const DPKTSTR::Value& value = cell.value;
    switch (cell.typeCode) {
        case DataType::File:
            return TextOr(HeapText(engineServices.channelFileName(value.integer)), "EMPTY");
        case DataType::ZymObject:
            return cell.Object() ? ObjectNameText(cell.Object()) : "NULL";
        case DataType::ScriptVar:
            return ScriptVarText(value.script);
        case DataType::LibVar:
            return TextOr(value.library.path, "EMPTY");
        case DataType::SubVar:
            return SubVarText(cell, "Sub");
        case DataType::StructReadObject:
            return value.handle
                       ? FormatText(
                             "Struct Read Conversion Object {Type=%s}",
                             TextOr(engineServices.structReadNames(value.handle).type, "Unknown"))
                       : "Struct Read Converion Object{NULL}";
        case DataType::StructWriteObject:
            return value.handle
                       ? FormatText(
                             "Struct Write Conversion Object {Type=%s}",
                             TextOr(engineServices.structWriteNames(value.handle).type, "Unknown"))
                       : "Struct Write Converion Object{NULL}";
        // A pointer type and its reference type share one fixed word; what they refer to is not
        // read.
        case DataType::VarDataPointer:
        case DataType::VarDataReference:
            return "Internal-VDP";
        case DataType::DataPacketPointer:
        case DataType::DataPacketReference:
            return "Internal-DPP";
        case DataType::FrameObjectPointer:
        case DataType::FrameObjectReference:
            return "Internal-FOP";
        case DataType::ZymObjectPointer:
        case DataType::ZymObjectReference:
            return "Internal-EOP";
    }
    return {};
}

ValueView ViewList(const DPKTSTR& cell) {
    const bool isOwnList =
        cell.typeCode == DataType::DataRecord || cell.typeCode == DataType::DataList;
    // A record or list without a handle is answered here, so the row's function is not called for
    // it.
    if (isOwnList && !cell.value.handle) return "Empty";
    if (!isOwnList && !IsHostList(cell.typeCode)) return {};
    // The function is called without a null test, so DataRecord, DataList and whatever IsHostList
    // accepts must have `children` in their row.
    return FormatText("Count(%d)", RowOfDataType(cell.typeCode).children(cell.value));
}

}  // namespace

// The first view that returns a text wins, and a type that no view knows gives an empty string. An
// Id called sel with object 0 becomes sel(Object) NULL (0,0).
std::string FormatValueForExamine(DPKTSTR* cell, const char* name) {
    // The views get a const cell and read its object as it is, so this has to come before them.
    cell->DropDeadObject();
    for (const auto view : {ViewList, ViewPlain, ViewPlace, ViewPartOfDocument, ViewPartOfEngine}) {
        ValueView text = view(*cell);
        if (!text) continue;
        CutText(*text, MostViewBytes);
        // For an Id, GetValueTypeName would give the type of the host object, which ViewPlace has
        // already put into the text when there is an object.
        const char* type = cell->typeCode == DataType::Id ? "Object" : GetValueTypeName(cell);
        return FormatText("%s(%s) %s", TextOr(name, "Unknown"), type, *text);
    }
    return {};
}

// Ids are named after the type of the object they refer to, so two cells with the same type code
// can get different names here.
const char* GetValueTypeName(DPKTSTR* cell) {
    const char* name = cell->typeCode == DataType::Id
                           ? engineServices.objectTypeName(HostTypeOf(cell->value.id.object))
                           : DataTypeNameByCode(cell->typeCode);
    return name ? name : "UnknownType";
}

int32_t GetValueSize(DPKTSTR* cell) {
    // Strings are measured in characters, not bytes.
    if (cell->typeCode == DataType::String) return cell->MeasuredText().CountCharacters();
    // A type whose row has no size function counts as a single value, hence 1 and not 0.
    const auto size = RowOfDataType(cell->typeCode).size;
    return size ? size(cell->value) : 1;
}

// The result tells whether the value can have children, and `count` how many it has: an empty list
// can return 1 with a count of 0, while a type without a `children` function returns 0.
int32_t GetValueChildCount(DPKTSTR* cell, int32_t* count) {
    if (cell->typeCode == DataType::ZymObject) return GetZymArrayCount(cell, count);
    const auto children = RowOfDataType(cell->typeCode).children;
    *count = children ? children(cell->value) : 0;
    return children != nullptr;
}

int32_t GetZymArrayCount(DPKTSTR* cell, int32_t* count) {
    *count = 0;
    // Objects of other kinds, and cells that hold no object, return 0 with the count already
    // cleared.
    if (!IsZymObjectOfKind(cell, ObjectKind::EArray) &&
        !IsZymObjectOfKind(cell, ObjectKind::EVector))
        return 0;
    // The count is got by asking the object for its "Count" property, and this cell is the key for
    // that request.
    const SpentPacket name(MakeResultVarName(nullptr, nullptr, "Count"));
    DataPacket key(name.Get());
    DataPacket result;
    ObjectCall array{cell->Object()};
    // A nonzero answer is a failure, and the array is then reported like a value that cannot have
    // children.
    if (array->GetValueByProperty(nullptr, &key, &result)) return 0;
    *count = result.GetInt(nullptr);
    result.Free();
    return 1;
}

// The lists end at a null pointer. The two here are static, so they outlive the call and
// `callerFrees` stays 0 for them; only an object's own list may change it.
const char* const* GetValuePropertyNames(DPKTSTR* cell, int32_t kind, uint32_t* callerFrees) {
    static constexpr const char* method[] = {"ZymObject", "SubName", nullptr};
    static constexpr const char* procedure[] = {"ScriptName", "SubName", nullptr};
    *callerFrees = 0;
    if (cell->typeCode == DataType::ZymObject) {
        ObjectCall object{cell->Object()};
        return object ? object->GetPropertyNameList(kind, callerFrees) : nullptr;
    }
    // Only objects tell kinds of names apart; other cells have names for kind 0 alone.
    if (kind != 0) return nullptr;
    // A SubVar with an object is a method and its first part is that object; without one, its
    // first part is the script's name.
    if (cell->typeCode == DataType::SubVar) return cell->Object() ? method : procedure;
    return RowOfDataType(cell->typeCode).parts;
}
