// The text of every value: what scripts print, join to other texts and write to files. Scripts
// compare these texts, so each stands exactly as it is.
#include "core/value_texts.h"

#include "core/conversions.h"
#include "core/converters.h"
#include "core/data_list.h"
#include "core/data_space.h"
#include "core/list_items.h"
#include "core/pointers.h"
#include "core/shared_script.h"
#include "core/stack_guard.h"
#include "core/type_table.h"
#include "host/symbols/numbers.h"
#include "hostkit/calls.h"

using Value = DPKTSTR::Value;

// ---- Shared pieces ----

// Character 0, which tabs made from numbers have, is none.
static std::string_view CharacterText(const uint8_t& character) {
    // The view points at the caller's own byte, which is why the character comes by reference. A
    // parameter taken by value would be gone before the text is formatted.
    return {reinterpret_cast<const char*>(&character), character ? size_t{1} : 0};
}

// Any alignment other than 2, 3 or 4 is written as Left, so an unknown number still gives a
// complete text.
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
    // Ownership is asked before the path, so a script that is owned reads {Memory} even if it has
    // a path.
    if (script.OwnsScript()) return "{Memory}";
    return script.path ? FormatText("File{%s}", script.path) : "{EMPTY}";
}

// `object` is the label for a Sub that belongs to a script object; it is not used for others. The
// blank at the end of most of these texts is part of them.
std::string SubVarText(const DPKTSTR& cell, const char* object) {
    const SubVarValue& sub = cell.value.sub;
    if (ZymObjectInterface* owner = cell.Object())
        return FormatText("%s {%s.%s} ", object, ObjectNameText(owner),
                          TextOr(sub.subName, "?????"));
    const char* scriptName = sub.scriptName;
    // A name stored in the value wins. The script is asked for its own name only when there is
    // none, so an unresolved value can still be described.
    if (ZymScript* script = cell.Script(); script && !scriptName)
        scriptName = SharedScript::Of(script)->Name();
    // A script without a Sub name stands for its main part: script "Tools" alone gives "Sub
    // {(Tools).$Main} ".
    if (scriptName) return FormatText("Sub {(%s).%s} ", scriptName, TextOr(sub.subName, "$Main"));
    return sub.subName ? FormatText("Sub {%s} ", sub.subName) : "Sub {EMPTY}";
}

std::string ObjectNameText(ZymObjectInterface* object) {
    // The copy is ours and is freed on return, after the returned string has been built from it.
    const HeapText name(object->GetNameCopy());
    return TextOr(name, "Unknown");
}

namespace {

// ---- The text as it grows ----

struct ValueText {
    // The answer is always true, so that the groups below can write a text and claim the value in
    // one return statement.
    template <class... Values>
    bool Add(std::string_view format, const Values&... values) {
        AppendFormatted(text, format, {FormatArgument(values)...});
        return true;
    }
    // Takes over `part`: its characters are appended and it is freed at the end of the statement,
    // so the caller must not use it again.
    bool Adopt(char* part) {
        text += View(HeapText(part).get());
        return true;
    }
    // Answers a status, 0 when the value was handled, even if its text is empty. After an error
    // the text may be incomplete and is to be dropped.
    int32_t AddValue(const DPKTSTR& cell);

    THRSTR* const run;
    const uint32_t list;  // the type of the list that the value is an element of, or 0
    std::string text;
};

// ---- Attributes ----

// One a line, with a bar between them.
void AddChoices(ValueText& out, const HostStringList& texts, std::string_view before,
                std::string_view after) {
    // The last text gets no bar: A and B with four blanks before them become "    A |" and "    B"
    // on two lines.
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
    // The layout depends on where the attribute stands. In a list each value has its own indented
    // line; alone, the first value follows the colon directly and the four blanks come after each
    // value instead.
    out.Add("ATTR %s flags=%X Allow=%X\n  Values(%d):%s", View(attribute.name), attribute.flags,
            attribute.allowed, values.count, out.list ? "\n" : "");
    AddChoices(out, values, out.list ? "    " : "", out.list ? "" : "    ");
    return true;
}

bool Add(ValueText& out, const HostAttributeEx& attribute) {
    // JoinHostStrings makes a new text, which Adopt frees. Unlike the values of a plain attribute,
    // these share one line with bare bars between them, such as A|B.
    const auto addJoined = [&out](const HostStringList& texts) {
        out.Adopt(JoinHostStrings(&texts, "|"));
        out.Add("\n");
    };
    const char* kind = attribute.overrideKind == 1   ? "NoValue"
                       : attribute.overrideKind == 2 ? "ConrefDuct"
                       : attribute.overrideKind == 3 ? "KeydefToKeydef"
                                                     : "Default";
    const HostStringList& values = attribute.values;
    out.Add("ATTREX %s", View(attribute.name));
    // A single value stands before the flags. Two or more are held back until the flags are
    // written and then get a line of their own.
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
        // Exactly one text is written beside its label. None and several both take the counted
        // form, so a definition without choices shows "Choices(0)" and no lines below it.
        if (texts.count == 1) {
            out.Add("  %s-%s\n", one, View(texts.items[0]));
            return;
        }
        out.Add("  %s(%d)\n", several, texts.count);
        AddChoices(out, texts, "    ", "");
    };
    out.Add("ATTRDef %s Type=%X flags=%X %s\n", View(definition.name), definition.type,
            definition.flags, definition.required ? "Required" : "Optional");
    // Limits that are empty are left out altogether, while choices and defaults are always
    // mentioned.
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
    // An entry without an object adds nothing but still counts as handled, so the conversion does
    // not fail because of it.
    if (!entry.object) return true;
    const HeapText name(engineServices.readHostText(document, entry.object, PropertyCode::Name));
    return out.Add("EltCatEntry-ElementDef (%s) {%X,%X} flags=%X\n", TextOr(name, "NULL"), document,
                   entry.object, entry.flags);
}

std::string FontName(FontPart part, uint32_t index, const char* otherwise) {
    return TextOr(engineServices.fontName(part, index), otherwise);
}

// Family, weight and angle have words for a missing name. A missing variation leaves only the
// blank before the line break.
bool Add(ValueText& out, const HostFont& font) {
    return out.Add("Font-%s %s %s %s\n", FontName(FontPart::Family, font.family, "NONAME"),
                   FontName(FontPart::Weight, font.weight, "Unknown"),
                   FontName(FontPart::Angle, font.angle, "Unknown"),
                   FontName(FontPart::Variation, font.variation, ""));
}

// The names, the families, the size and the shift are read from the document at this moment,
// through the font's object. Only weight, angle and variation come from the record, so the text
// can change although the value has not.
bool Add(ValueText& out, uint32_t document, const HostCombinedFont& font) {
    const auto text = [&](HostProperty property, const char* otherwise) {
        // The text that was read is freed when the lambda ends; what it returns must therefore not
        // point into it.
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
    // Alone, an item names its type and document. In a list it leaves both out, because AddList
    // writes the document once below the head.
    if (!out.list) out.Add("TextItem ");
    out.Add("{");
    if (!out.list) out.Add("DocId=%X,", value.document);
    out.Add("Offset=%d,Type=%s,", item.offset, TextItemName(item));
    // Only string items carry a text; the others are shown by the id of their object.
    return item.type == TextItemType::String ? out.Add("String=%s}", View(item.text))
                                             : out.Add("Id=%X}", item.object);
}

// Turns the property's value into a cell and describes that, so a property can hold whatever
// AddValue can write. Nothing reaches `out` until this has succeeded, so a failing property leaves
// no half-written line.
int32_t AddProperty(ValueText& out, const HostPropVal& property) {
    const HostPropertyIdentifier& identifier = property.identifier;
    // The name known for the number comes first, then the one in the identifier. With neither,
    // number 17 gives "Unknown_17".
    const char* name = engineServices.propertyNameByCode(identifier.number);
    if (!name) name = identifier.name;
    // The list type is 0 on purpose: the inner value is laid out as one that stands alone, even
    // when the property itself is in a list.
    ValueText value{out.run, 0};
    int32_t error = 0;
    const SpentPacket cell(MakeResultFromHostValue(out.run, nullptr, 0, &property.value, &error));
    // The cell may be read only when making it succeeded, so the error is tested before it is
    // touched.
    if (!error) error = value.AddValue(*cell.Get());
    if (error) return error;
    out.Add("PROPERTY %s(%s)", name ? name : FormatText("Unknown_%d", identifier.number),
            value.text);
    return 0;
}

// ---- The types: each group answers whether the value is one of its own ----

bool AddPlain(ValueText& out, const DPKTSTR& cell) {
    const Value& value = cell.value;
    switch (cell.typeCode) {
        case DataType::Null:
            // Null is handled and has no text, so it converts to an empty string and not to an
            // error.
            return true;
        case DataType::Integer:
            // The elements of a UInts list arrive as Integer cells. Their list type is what
            // selects the unsigned form, which gives 4294967295 where the signed one would give
            // -1.
            return out.Add(out.list == DataType::UInts ? "%u" : "%d", value.integer);
        case DataType::Metric:
            return out.Add("%fpts", MetricToPoints(value.metric));
        case DataType::Real:
            return out.Add("%f", value.real);
        case DataType::String:
        case DataType::VarName:
            return out.Add("%s", View(value.text));
        case DataType::Handle:
            // Only the low 32 bits are written: a handle of 0x1000000AB reads AB.
            return out.Add("%X", static_cast<uint32_t>(value.handle));
        case DataType::Tab:
            return out.Add("{%s}", TabText(value.tab));
        case DataType::Point:
            // A point ends its own line, which is why its row in the table of lists adds no line
            // break.
            return out.Add("{%s}\n", PointText(value.point));
        case DataType::Font:
            return Add(out, value.font);
    }
    return false;
}

bool AddPlace(ValueText& out, const DPKTSTR& cell) {
    switch (cell.typeCode) {
        case DataType::Id: {
            const auto& [document, object] = cell.value.id;
            // An object of 0 means no object, whatever the document is. Otherwise both numbers are
            // hexadecimal: object 42 shows as 2A.
            return object ? out.Add("OBJ (%s) {%X,%X}", ObjectTypeName(object), document, object)
                          : out.Add("OBJ (NULL)");
        }
        case DataType::TextLoc: {
            const auto& [document, object, offset] = cell.value.textLoc;
            return out.Add("TEXTLOC {%X,{%X,%d}}", document, object, offset);
        }
        case DataType::TextRange: {
            // The names are bound by position, so they must follow the order of the fields in
            // TextRangeValue. Reordering fields of the same type there would still compile and
            // print the wrong numbers.
            const auto& [document, beginObject, begin, endObject, end] = cell.value.textRange;
            return out.Add("TEXTRANGE {%X {%X,%d} {%X,%d}}", document, beginObject, begin,
                           endObject, end);
        }
        case DataType::ElementLoc: {
            const auto& [document, parent, child, offset] = cell.value.elementLoc;
            return out.Add("ELEMENTLOC {%X,{%X,%X,%d}}", document, parent, child, offset);
        }
        case DataType::ElementRange: {
            const ElementRangeValue& range = cell.value.elementRange;
            return out.Add("ELEMENTRANGE {%X {%X,%X,%d} {%X,%X,%d}}", range.document,
                           range.beginParent, range.beginChild, range.beginOffset, range.endParent,
                           range.endChild, range.endOffset);
        }
    }
    return false;
}

bool AddPartOfDocument(ValueText& out, const DPKTSTR& cell) {
    const Value& value = cell.value;
    switch (cell.typeCode) {
        case DataType::Attribute:
            return Add(out, value.attribute);
        case DataType::AttributeEx:
            return Add(out, value.attributeEx);
        case DataType::AttributeDef:
            // A missing definition counts as handled and leaves the text empty.
            return !value.attributeDef || Add(out, *value.attributeDef);
        case DataType::ElementCatalogEntry:
            return Add(out, value.catalogEntry.document, value.catalogEntry.entry);
        case DataType::CombinedFont:
            return Add(out, value.combinedFont.document, value.combinedFont.font);
        case DataType::TextItem:
            return Add(out, value.textItem);
    }
    return false;
}

bool AddStructObject(ValueText& out, const char* direction, const StructObjectNames& names) {
    return out.Add("Struct %s Object {Type=%s} (Event=%s)", direction,
                   TextOr(names.type, "Unknown"), TextOr(names.event, "Unknown"));
}

bool AddPartOfEngine(ValueText& out, const DPKTSTR& cell) {
    const Value& value = cell.value;
    switch (cell.typeCode) {
        case DataType::File: {
            // The name is a copy that belongs to this block and is freed with it, after it has
            // been added.
            const HeapText name(engineServices.channelFileName(value.integer));
            return out.Add("File {%s}", TextOr(name, "EMPTY"));
        }
        case DataType::ScriptVar:
            return out.Add("Script %s", ScriptVarText(value.script));
        case DataType::LibVar:
            return out.Add("Library {%s}", TextOr(value.library.path, "EMPTY"));
        case DataType::SubVar:
            return out.Add("%s", SubVarText(cell, "ZymObject Sub"));
        case DataType::DataRecord:
            // The record builds its whole text itself and hands it over; Adopt frees it. The run
            // goes along for the values inside.
            return value.record ? out.Adopt(DataRecordToText(value.record, out.run))
                                : out.Add("Data Record{NULL}");
        case DataType::DataList:
            return value.list ? out.Adopt(value.list->Describe(out.run))
                              : out.Add("Data List{NULL}");
        case DataType::StructReadObject:
            return value.handle
                       ? AddStructObject(out, "Read", engineServices.structReadNames(value.handle))
                       : out.Add("Struct Read Converion Object{NULL}");
        case DataType::StructWriteObject:
            return value.handle ? AddStructObject(out, "Write",
                                                  engineServices.structWriteNames(value.handle))
                                : out.Add("Struct Write Object{NULL}");
        case DataType::VarDataPointer:
        case DataType::VarDataReference: {
            EVarData* slot = cell.Slot();
            // A slot that is gone gives an empty text and no error. Otherwise its description is
            // put between the braces and freed once the statement ends.
            return !slot || out.Add("Pointer->{%s}", View(HeapText(slot->Describe()).get()));
        }
        case DataType::DataPacketPointer:
        case DataType::DataPacketReference:
        case DataType::FrameObjectPointer:
        case DataType::FrameObjectReference:
        case DataType::ZymObjectPointer:
        case DataType::ZymObjectReference:
            // All six kinds describe themselves through the same member, and a missing pointer
            // leaves the text empty.
            return !value.pointer || out.Adopt(value.pointer->Describe(out.run));
    }
    return false;
}

// A null `head` marks a type that is not a list; AddValue depends on this for types without a row.
struct ListForm {
    const char* head;
    const char* beforeElement;
    const char* afterElement;
};
// The third text is a line break where an element's own text has none. Points, attributes,
// definitions, catalog entries and fonts end their lines themselves, while text items follow each
// other on one line.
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

int32_t AddList(ValueText& out, const DPKTSTR& cell, const ListForm& form) {
    const uint32_t count = CountListItems(cell);
    // The count is that of the list and not of the lines below: with three elements, one of them
    // without a text, it still says 3.
    out.Add("%s Count(%d)\n", form.head, count);
    if (cell.typeCode == DataType::TextItemList)
        out.Add("DocId=%X\n", cell.value.textItems.document);
    int32_t error = 0;
    // One cell serves all the elements in turn. If it cannot be had, the error keeps the loop from
    // starting and the missing cell from being used.
    const SpentPacket element(AcquirePacket(out.run, &error));
    for (uint32_t i = 0; i < count && !error; ++i) {
        error = SetToListItem(element.Get(), cell, i);
        // Each element gets a text of its own, so one that fails halfway leaves nothing in `out`.
        // Its failure does not end the loop, whereas an element that cannot be fetched does.
        ValueText text{out.run, cell.typeCode};
        // An element without a text is left out.
        if (!error && !text.AddValue(*element.Get()))
            out.Add("%s%s%s", form.beforeElement, text.text, form.afterElement);
    }
    return error;
}

int32_t ValueText::AddValue(const DPKTSTR& cell) {
    const bool isNested =
        cell.typeCode == DataType::DataRecord || cell.typeCode == DataType::DataList;
    // Records and lists of data can hold further ones, so the depth has no fixed limit. When the
    // stack runs low, dots stand for the rest and the status is 0, so the outer texts are still
    // completed.
    if (isNested && !HasStackLeft()) return Add("..."), 0;
    // Properties and lists come before the groups because they report a status of their own, which
    // a group's yes or no could not carry.
    if (cell.typeCode == DataType::Property)
        return AddProperty(*this, cell.value.property.property);
    if (const ListForm& form = lists[cell.typeCode]; form.head) return AddList(*this, cell, form);
    // The first group that claims the value ends the chain. No type is in two groups, so their
    // order does not affect the text; a type that none of them claims is an error.
    return AddPlain(*this, cell) || AddPlace(*this, cell) || AddPartOfDocument(*this, cell) ||
                   AddPartOfEngine(*this, cell)
               ? 0
               : Status::InvalidDataType;
}

}  // namespace

// `error` must be given: it is written without a check as soon as a text has to be built.
DPKTSTR* ConvertPacketToString(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    if (cell->typeCode == DataType::String && cell->value.text)  // it may be long: one copy only
        return MakeResultString(run, cell, cell->value.text, error, mode);
    // The text is built apart from the cell and completed first, because the builder is offered
    // that same cell for the result.
    ValueText text{run, 0};
    *error = text.AddValue(*cell);
    // After an error the partial text is dropped and no result is made, so callers never see a
    // list that breaks off in the middle.
    return *error ? nullptr : MakeResultString(run, cell, text.text.c_str(), error, mode);
}
