// What the debugger shows of a value: a line, how many children it has, what its parts are called.
#include <optional>

#include "base/text.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "values/conversions.h"
#include "values/data_list.h"
#include "values/data_space.h"
#include "values/reference.h"
#include "values/value_texts.h"
#include "values/zym_object.h"

namespace {

using ValueView = std::optional<std::string>;  // none: the debugger shows nothing of such a value

constexpr int32_t MostViewBytes = 799;

ValueView ViewPlain(const Value& value) {
    switch (value.Type()) {
        case DataType::Null:
            return "Null";
        case DataType::Integer:
            return FormatText("%d", value.AsInteger());
        case DataType::Metric:
            return FormatText("%fpts", MetricToPoints(value.As<DataType::Metric>()));
        case DataType::Real:
            return FormatText("%f", value.AsReal());
        case DataType::Handle:
            return FormatText("%X", static_cast<uint32_t>(value.As<DataType::Handle>()));
        case DataType::String:
            return FormatText("'%s'", value.AsText());
        case DataType::VarName:
            return std::string(value.AsText());
        case DataType::Tab:
            return "(" + TabText(value.As<DataType::Tab>()) + ")";
        case DataType::Point:
            return "(" + PointText(value.As<DataType::Point>()) + ")";
    }
    return {};
}

ValueView ViewPlace(const Value& value) {
    switch (value.Type()) {
        case DataType::Id:
            if (!value.AsId().object) return "NULL (0,0)";
            return FormatText("%s {%X,%X}", ObjectTypeName(value.AsId().object),
                              value.AsId().document, value.AsId().object);
        case DataType::TextLoc: {
            const auto& [document, location] = value.As<DataType::TextLoc>();
            return FormatText("%X,(%X,%d)", document, location.object, location.offset);
        }
        case DataType::TextRange: {
            const auto& [begin, end] = value.As<DataType::TextRange>().range;
            return FormatText("%X (%X,%d) (%X,%d)", DocumentOfValue(value), begin.object,
                              begin.offset, end.object, end.offset);
        }
        case DataType::ElementLoc: {
            const auto& [document, location] = value.As<DataType::ElementLoc>();
            return FormatText("%X (%X,%X,%d)", document, location.parent, location.child,
                              location.offset);
        }
        case DataType::ElementRange: {
            const auto& [document, range] = value.As<DataType::ElementRange>();
            const auto& [begin, end] = range;
            return FormatText("%X (%X,%X,%d) (%X,%X,%d)", document, begin.parent, begin.child,
                              begin.offset, end.parent, end.child, end.offset);
        }
    }
    return {};
}

std::string HostName(uint32_t document, uint32_t object, const char* otherwise) {
    return TextOr(HeapText(engineServices.readHostText(document, object, PropertyCode::Name)),
                  otherwise);
}

std::string PropertyName(const HostPropertyIdentifier& identifier) {
    return TextOr(identifier.number ? PropertyNameByCode(identifier.number) : identifier.name,
                  "Unknown");
}

ValueView ViewPartOfDocument(const Value& value) {
    switch (value.Type()) {
        case DataType::Property:
            return PropertyName(value.As<DataType::Property>().property.identifier);
        case DataType::TextItem: {
            const HostTextItem& item = value.As<DataType::TextItem>().item;
            return FormatText("Type=%s,Offset=%d,", TextItemName(item), item.offset) +
                   (item.type == TextItemType::String ? FormatText("String=%s", TextOr(item.text))
                                                      : FormatText("Id=%X", item.object));
        }
        case DataType::Font:
            return TextOr(
                engineServices.fontName(FontPart::Family, value.As<DataType::Font>().family),
                "NONAME");
        case DataType::Attribute:
            return TextOr(value.As<DataType::Attribute>().name);
        case DataType::AttributeDef:
            return TextOr(value.As<DataType::AttributeDef>().name);
        case DataType::CombinedFont:
            return HostName(value.As<DataType::CombinedFont>().document,
                            value.As<DataType::CombinedFont>().font.object, "NoFontName");
        case DataType::ElementCatalogEntry:
            return value.As<DataType::ElementCatalogEntry>().entry.object
                       ? HostName(value.As<DataType::ElementCatalogEntry>().document,
                                  value.As<DataType::ElementCatalogEntry>().entry.object, "NULL")
                       : "";
    }
    return {};
}

ValueView ViewPartOfEngine(const Value& value) {
    switch (value.Type()) {
        case DataType::File:
            return TextOr(HeapText(engineServices.channelFileName(value.AsInteger())), "EMPTY");
        case DataType::ZymObject:
            return value.AsObject() ? value.AsObject()->GetName() : "NULL";
        case DataType::ScriptVar:
            return ScriptVarText(value.As<DataType::ScriptVar>());
        case DataType::LibVar:
            return PathOr(value.As<DataType::LibVar>().path, "EMPTY");
        case DataType::SubVar:
            return SubVarText(value.As<DataType::SubVar>(), "Sub");
        case DataType::StructReadObject:
            return value.As<DataType::Handle>()
                       ? FormatText(
                             "Struct Read Conversion Object {Type=%s}",
                             TextOr(
                                 engineServices.structReadNames(value.As<DataType::Handle>()).type,
                                 "Unknown"))
                       : "Struct Read Converion Object{NULL}";
        case DataType::StructWriteObject:
            return value.As<DataType::Handle>()
                       ? FormatText(
                             "Struct Write Conversion Object {Type=%s}",
                             TextOr(
                                 engineServices.structWriteNames(value.As<DataType::Handle>()).type,
                                 "Unknown"))
                       : "Struct Write Converion Object{NULL}";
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

ValueView ViewList(const Value& value) {
    int32_t count = 0;
    const bool isList = !value.Is(DataType::String) && !value.Is(DataType::ZymObject) &&
                        GetValueChildCount(value, &count);
    return isList ? ValueView(FormatText("Count(%d)", count)) : std::nullopt;
}

}  // namespace

std::string FormatValueForExamine(const Value& value, const char* name) {
    for (const auto view : {ViewList, ViewPlain, ViewPlace, ViewPartOfDocument, ViewPartOfEngine}) {
        ValueView text = view(value);
        if (!text) continue;
        CutText(*text, MostViewBytes);
        const std::string type = value.Is(DataType::Id) ? "Object" : GetValueTypeName(value);
        return FormatText("%s(%s) %s", TextOr(name, "Unknown"), type, *text);
    }
    return {};
}
