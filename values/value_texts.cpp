// The text of every value: what scripts print, join to other texts and write to files. Scripts
// compare these texts, so each stands exactly as it is.
#include "values/value_texts.h"

#include <charconv>

#include "base/stack_guard.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "hostkit/calls.h"
#include "values/conversions.h"
#include "values/converters.h"
#include "values/data_list.h"
#include "values/data_space.h"
#include "values/list_items.h"
#include "values/reference.h"
#include "values/type_table.h"
#include "values/zym_object.h"

// ---- Shared pieces ----

// Character 0, which tabs made from numbers have, is none.
static std::string_view CharacterText(const uint8_t& character) {
    return {reinterpret_cast<const char*>(&character), character ? size_t{1} : 0};
}

std::string TabText(const HostTab& tab) {
    const char* type = tab.alignment == 2   ? "Center"
                       : tab.alignment == 3 ? "Right"
                       : tab.alignment == 4 ? "Decimal"
                                            : "Left";
    return FormatText("Offset=%f,Type%s,Leader=%s,Decimalchar=%s", MetricToPoints(tab.position),
                      type, View(tab.leader), CharacterText(tab.decimal));
}

std::string PointText(const HostPoint& point) {
    return FormatText("x=%f,y=%f", MetricToPoints(point.x), MetricToPoints(point.y));
}

std::string ScriptVarText(const ScriptVarValue& script) {
    if (script.OwnsScript()) return "{Memory}";
    return script.path.empty() ? "{EMPTY}" : FormatText("File{%s}", script.path);
}

std::string SubVarText(const SubVarValue& sub, const char* object) {
    if (ZymObjectInterface* owner = sub.object.AsObject())
        return FormatText("%s {%s.%s} ", object, owner->GetName(),
                          sub.subName.empty() ? "?????" : sub.subName);
    std::string script = sub.scriptName;
    if (script.empty() && sub.script) script = TextOr(sub.script.Get()->Name());
    if (!script.empty())
        return FormatText("Sub {(%s).%s} ", script, sub.subName.empty() ? "$Main" : sub.subName);
    return sub.subName.empty() ? "Sub {EMPTY}" : FormatText("Sub {%s} ", sub.subName);
}

namespace {

// ---- The text as it grows ----

struct ValueText {
    template <class... Values>
    bool Add(std::string_view format, const Values&... values) {
        AppendFormatted(text, format, {FormatArgument(values)...});
        return true;
    }
    bool Append(std::string_view part) {
        text += part;
        return true;
    }
    int32_t AddValue(const Value& value);

    THRSTR* const run;
    const uint32_t list;  // the type of the list that the value is an element of, or 0
    std::string text;
};

// ---- Attributes ----

// One a line, with a bar between them.
void AddChoices(ValueText& out, const HostStringList& texts, std::string_view before,
                std::string_view after) {
    for (uint32_t i = 0; i < texts.count; ++i)
        out.Add("%s%s%s%s", before, View(texts.items[i]), after,
                i + 1 < texts.count ? " |\n" : "\n");
}

bool Add(ValueText& out, const HostAttribute& attribute) {
    const HostStringList& values = attribute.values;
    if (values.count < 2)
        return out.Add("ATTR %s=%s flags=%X Allow=%X\n", View(attribute.name),
                       values.count ? View(values.items[0]) : "???", attribute.flags,
                       attribute.allowed);
    out.Add("ATTR %s flags=%X Allow=%X\n  Values(%d):%s", View(attribute.name), attribute.flags,
            attribute.allowed, values.count, out.list ? "\n" : "");
    AddChoices(out, values, out.list ? "    " : "", out.list ? "" : "    ");
    return true;
}

bool Add(ValueText& out, const HostAttributeEx& attribute) {
    const auto addJoined = [&out](const HostStringList& texts) {
        out.Append(HeapText(JoinHostStrings(&texts, "|")).get());
        out.Add("\n");
    };
    const char* kind = attribute.overrideKind == 1   ? "NoValue"
                       : attribute.overrideKind == 2 ? "ConrefDuct"
                       : attribute.overrideKind == 3 ? "KeydefToKeydef"
                                                     : "Default";
    const HostStringList& values = attribute.values;
    out.Add("ATTREX %s", View(attribute.name));
    if (values.count < 2) out.Add("=%s", values.count ? View(values.items[0]) : "???");
    out.Add(" flags=%X Allow=%X Overridden=%s\n", attribute.flags, attribute.allowed, kind);
    if (values.count >= 2) {
        out.Add("  Values(%d):%s", values.count, out.list ? "\n" : "");
        addJoined(values);
    }
    if (attribute.originalValues.count) {
        out.Add("  Orig Values=");
        addJoined(attribute.originalValues);
    }
    return true;
}

bool Add(ValueText& out, const HostAttributeDef& definition) {
    const auto addTexts = [&out](const HostStringList& texts, std::string_view one,
                                 std::string_view several) {
        if (texts.count == 1) {
            out.Add("  %s-%s\n", one, View(texts.items[0]));
            return;
        }
        out.Add("  %s(%d)\n", several, texts.count);
        AddChoices(out, texts, "    ", "");
    };
    out.Add("ATTRDef %s Type=%X flags=%X %s\n", View(definition.name), definition.type,
            definition.flags, definition.required ? "Required" : "Optional");
    if (!View(definition.rangeMinimum).empty())
        out.Add("  Minimum-\"%s\"\n", definition.rangeMinimum);
    if (!View(definition.rangeMaximum).empty())
        out.Add("  Maximum-\"%s\"\n", definition.rangeMaximum);
    addTexts(definition.choices, "Choices", "Choices");
    addTexts(definition.defaults, "Default Value", "Default Values");
    return true;
}

// ---- Records of documents ----

bool Add(ValueText& out, uint32_t document, const HostElementCatalogEntry& entry) {
    if (!entry.object) return true;
    const HeapText name(engineServices.readHostText(document, entry.object, PropertyCode::Name));
    return out.Add("EltCatEntry-ElementDef (%s) {%X,%X} flags=%X\n", TextOr(name, "NULL"), document,
                   entry.object, entry.flags);
}

std::string FontName(FontPart part, uint32_t index, const char* otherwise) {
    return TextOr(engineServices.fontName(part, index), otherwise);
}

bool Add(ValueText& out, const HostFont& font) {
    return out.Add("Font-%s %s %s %s\n", FontName(FontPart::Family, font.family, "NONAME"),
                   FontName(FontPart::Weight, font.weight, "Unknown"),
                   FontName(FontPart::Angle, font.angle, "Unknown"),
                   FontName(FontPart::Variation, font.variation, ""));
}

bool Add(ValueText& out, uint32_t document, const HostCombinedFont& font) {
    const auto text = [&](HostProperty property, const char* otherwise) {
        const HeapText read(engineServices.readHostText(document, font.object, property));
        return TextOr(read, otherwise);
    };
    const auto family = [&](HostProperty property, const char* otherwise) {
        return FontName(FontPart::Family, HostGetInt(document, font.object, property), otherwise);
    };
    const auto points = [&](HostProperty property) {
        return MetricToPoints(HostGetMetric(document, font.object, property));
    };
    return out.Add(
        "  Combined Font-%s Base-%s Encoding-%s\n   Western-%s (%f, %f)\n  %s %s %s\n",
        text(PropertyCode::Name, "NoFontName"), family(PropertyCode::BaseFamily, "NoBaseFontName"),
        text(PropertyCode::FontEncodingName, "NoEncoding"),
        family(PropertyCode::WesternFamily, "NoWesternFontName"), points(PropertyCode::WesternSize),
        points(PropertyCode::WesternShift), FontName(FontPart::Weight, font.weight, "Unknown"),
        FontName(FontPart::Angle, font.angle, "Unknown"),
        FontName(FontPart::Variation, font.variation, ""));
}

bool Add(ValueText& out, const TextItemValue& value) {
    const HostTextItem& item = value.item;
    if (!out.list) out.Add("TextItem ");
    out.Add("{");
    if (!out.list) out.Add("DocId=%X,", value.document);
    out.Add("Offset=%d,Type=%s,", item.offset, TextItemName(item));
    return item.type == TextItemType::String ? out.Add("String=%s}", View(item.text))
                                             : out.Add("Id=%X}", item.object);
}

int32_t AddProperty(ValueText& out, const HostPropVal& property) {
    const HostPropertyIdentifier& identifier = property.identifier;
    const char* name = PropertyNameByCode(identifier.number);
    if (!name) name = identifier.name;
    ValueText value{out.run, 0};
    if (int32_t error = value.AddValue(Value::FromHost(0, property.value))) return error;
    out.Add("PROPERTY %s(%s)", name ? name : FormatText("Unknown_%d", identifier.number),
            value.text);
    return 0;
}

// ---- The types: each group answers whether the value is one of its own ----

bool AddPlain(ValueText& out, const Value& value) {
    switch (value.Type()) {
        case DataType::Null:
            return true;
        case DataType::Integer:
            return out.Add(out.list == DataType::UInts ? "%u" : "%d", value.AsInteger());
        case DataType::Metric:
            return out.Add("%fpts", MetricToPoints(value.As<DataType::Metric>()));
        case DataType::Real:
            return out.Add("%f", value.AsReal());
        case DataType::String:
        case DataType::VarName:
            return out.Append(value.AsText());
        case DataType::Handle:
            return out.Add("%X", static_cast<uint32_t>(value.As<DataType::Handle>()));
        case DataType::Tab:
            return out.Add("{%s}", TabText(value.As<DataType::Tab>()));
        case DataType::Point:
            return out.Add("{%s}\n", PointText(value.As<DataType::Point>()));
        case DataType::Font:
            return Add(out, value.As<DataType::Font>());
    }
    return false;
}

bool AddPlace(ValueText& out, const Value& value) {
    switch (value.Type()) {
        case DataType::Id: {
            const auto& [document, object] = value.AsId();
            return object ? out.Add("OBJ (%s) {%X,%X}", ObjectTypeName(object), document, object)
                          : out.Add("OBJ (NULL)");
        }
        case DataType::TextLoc: {
            const auto& [document, location] = value.As<DataType::TextLoc>();
            return out.Add("TEXTLOC {%X,{%X,%d}}", document, location.object, location.offset);
        }
        case DataType::TextRange: {
            const auto& [begin, end] = value.As<DataType::TextRange>().range;
            return out.Add("TEXTRANGE {%X {%X,%d} {%X,%d}}", DocumentOfValue(value), begin.object,
                           begin.offset, end.object, end.offset);
        }
        case DataType::ElementLoc: {
            const auto& [document, location] = value.As<DataType::ElementLoc>();
            return out.Add("ELEMENTLOC {%X,{%X,%X,%d}}", document, location.parent, location.child,
                           location.offset);
        }
        case DataType::ElementRange: {
            const auto& [document, range] = value.As<DataType::ElementRange>();
            const auto& [begin, end] = range;
            return out.Add("ELEMENTRANGE {%X {%X,%X,%d} {%X,%X,%d}}", document, begin.parent,
                           begin.child, begin.offset, end.parent, end.child, end.offset);
        }
    }
    return false;
}

bool AddPartOfDocument(ValueText& out, const Value& value) {
    switch (value.Type()) {
        case DataType::Attribute:
            return Add(out, value.As<DataType::Attribute>());
        case DataType::AttributeEx:
            return Add(out, value.As<DataType::AttributeEx>());
        case DataType::AttributeDef:
            return Add(out, value.As<DataType::AttributeDef>());
        case DataType::ElementCatalogEntry:
            return Add(out, value.As<DataType::ElementCatalogEntry>().document,
                       value.As<DataType::ElementCatalogEntry>().entry);
        case DataType::CombinedFont:
            return Add(out, value.As<DataType::CombinedFont>().document,
                       value.As<DataType::CombinedFont>().font);
        case DataType::TextItem:
            return Add(out, value.As<DataType::TextItem>());
    }
    return false;
}

bool AddStructObject(ValueText& out, const char* direction, const StructObjectNames& names) {
    return out.Add("Struct %s Object {Type=%s} (Event=%s)", direction,
                   TextOr(names.type, "Unknown"), TextOr(names.event, "Unknown"));
}

bool AddPartOfEngine(ValueText& out, const Value& value) {
    switch (value.Type()) {
        case DataType::File: {
            const HeapText name(engineServices.channelFileName(value.AsInteger()));
            return out.Add("File {%s}", TextOr(name, "EMPTY"));
        }
        case DataType::ScriptVar:
            return out.Add("Script %s", ScriptVarText(value.As<DataType::ScriptVar>()));
        case DataType::LibVar:
            return out.Add("Library {%s}", PathOr(value.As<DataType::LibVar>().path, "EMPTY"));
        case DataType::SubVar:
            return out.Add("%s", SubVarText(value.As<DataType::SubVar>(), "ZymObject Sub"));
        case DataType::DataRecord:
            return out.Append(DataRecordToText(value.As<DataType::DataRecord>(), out.run));
        case DataType::DataList:
            return out.Append(value.As<DataType::DataList>().Describe(out.run));
        case DataType::StructReadObject:
            return value.As<DataType::Handle>()
                       ? AddStructObject(
                             out, "Read",
                             engineServices.structReadNames(value.As<DataType::Handle>()))
                       : out.Add("Struct Read Converion Object{NULL}");
        case DataType::StructWriteObject:
            return value.As<DataType::Handle>()
                       ? AddStructObject(
                             out, "Write",
                             engineServices.structWriteNames(value.As<DataType::Handle>()))
                       : out.Add("Struct Write Object{NULL}");
        case DataType::VarDataPointer:
        case DataType::VarDataReference:
        case DataType::DataPacketPointer:
        case DataType::DataPacketReference:
        case DataType::FrameObjectPointer:
        case DataType::FrameObjectReference:
        case DataType::ZymObjectPointer:
        case DataType::ZymObjectReference:
            return out.Append(ReferenceOf(value).Describe(value.Type(), out.run));
    }
    return false;
}

struct ListForm {
    const char* head;
    const char* beforeElement;
    const char* afterElement;
};
constexpr TypeTable<ListForm> lists = {
    {DataType::Metrics, {"METRICLIST", "", "\n"}},
    {DataType::Strings, {"STRINGLIST", "", "\n"}},
    {DataType::Points, {"POINTLIST", "", ""}},
    {DataType::Tabs, {"TABLIST", "", "\n"}},
    {DataType::Ints, {"INTLIST", "", "\n"}},
    {DataType::UBytes, {"UBYTELIST", "", "\n"}},
    {DataType::UInts, {"UINTLIST", "", "\n"}},
    {DataType::ElementCatalog, {"ELEMENTDEFLIST", "", ""}},
    {DataType::AttributeDefs, {"ATTRDEFLIST", "", ""}},
    {DataType::Attributes, {"ATTRLIST", "", ""}},
    {DataType::AttributesEx, {"ATTREXLIST", "", ""}},
    {DataType::PropertyList, {"PROPERTYLIST", "", "\n"}},
    {DataType::TextItemList, {"TEXTITEMLIST", "", ""}},
    {DataType::FontList, {"FONTLIST", "  ", ""}},
    {DataType::CombinedFontList, {"CombinedFontList", "", ""}},
};

int32_t AddList(ValueText& out, const Value& value, const ListForm& form) {
    const uint32_t count = CountListItems(value);
    out.Add("%s Count(%d)\n", form.head, count);
    if (value.Is(DataType::TextItemList))
        out.Add("DocId=%X\n", value.As<DataType::TextItemList>().document);
    for (uint32_t i = 0; i < count; ++i) {
        ValueText text{out.run, value.Type()};
        // An element without a text is left out.
        if (!text.AddValue(ListItem(value, i)))
            out.Add("%s%s%s", form.beforeElement, text.text, form.afterElement);
    }
    return 0;
}

int32_t ValueText::AddValue(const Value& value) {
    const bool isNested =
        value.Type() == DataType::DataRecord || value.Type() == DataType::DataList;
    if (isNested && !HasStackLeft()) return Add("..."), 0;
    if (value.Type() == DataType::Property)
        return AddProperty(*this, value.As<DataType::Property>().property);
    if (const ListForm& form = lists[value.Type()]; form.head) return AddList(*this, value, form);
    return AddPlain(*this, value) || AddPlace(*this, value) || AddPartOfDocument(*this, value) ||
                   AddPartOfEngine(*this, value)
               ? 0
               : Status::InvalidDataType;
}

}  // namespace

Result ConvertToString(THRSTR* run, const Value& value) {
    if (value.Is(DataType::Integer)) {
        char digits[12];
        const char* end = std::to_chars(digits, std::end(digits), value.AsInteger()).ptr;
        return Value(std::string_view(digits, end));
    }
    ValueText text{run, 0, {}};
    if (const int32_t error = text.AddValue(value)) return Failure{error};
    return Value(text.text);
}
