// Members of FrameMaker's objects, and their properties, read and assigned.
#include <algorithm>

#include "base/format.h"
#include "base/strings.h"
#include "engine/members/members.h"
#include "engine/members/value_members.h"
#include "engine/state/engine_state.h"
#include "host/operations/given_properties.h"
#include "host/operations/host_calls.h"
#include "host/operations/objects.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"
#include "values/conversions.h"
#include "values/documents.h"
#include "values/engine_services.h"
#include "values/type_table.h"

// Without a document, the id of an object that isn't there is the session's.
static Value ValueOfFound(IdValue found) {
    const Value value(found);
    return found.object || DocumentOfValue(value) ? value : Value::Missing(value);
}

Result GetDocument(THRSTR*, const Value& value) {
    const uint32_t document = DocumentOfValue(value);
    return ValueOfFound({document, document});
}

Value ValueOfDocument(uint32_t document, const HostTypedValue& value) {
    const bool isOwnDocument = value.type == DataType::Id && IsDocumentOrBook(value.object);
    return Value::FromHost(isOwnDocument ? value.object : document, value);
}

Result AnswerProperties(uint32_t document, HostPropValList properties) {
    if (!HostError()) return Value::Adopt<DataType::PropertyList>({document, properties});
    FreeRecord(properties);
    return Failure{HostError()};
}

Result AnswerText(const HostTextItemList& items) {
    if (HostError()) return Value::Missing(Value(""));
    int32_t error = 0;
    const HeapText text(TextItemsToString(items, &error));
    return error ? Result(Failure{error}) : Value(text.get());
}

Result GetHostPropertyByName(THRSTR* run, const Value& value, const Value& name) {
    if (!name.Is(DataType::VarName)) return NoMember;
    const IdValue id = value.AsId();
    if (const HostPropertyRow* property = MeaningOf(value, name).property)
        return ReadHostProperty(id, property);
    return GetComputedHostProperty(run, id, name.Characters());
}

// ---- Reading properties ----

// The document part of an object that was read from a property. What belongs to the session has
// none; menu items name the menu there that they were reached from, so that a walk from item to
// item knows it.
static uint32_t DocumentOfRead(uint32_t object, IdValue from, const HostPropertyRow* property) {
    if (IsDocumentOrBook(object)) return object;
    const HostObjectType type = HostTypeOf(object);
    if (type != ObjectType::Menu && type != ObjectType::Command &&
        type != ObjectType::MenuItemSeparator)
        return DocumentOf(from);
    const std::string_view name = property->name;
    if (name.ends_with("InSession")) return 0;
    const bool isNeighbour =
        EqualNoCase(name, "NextMenuItemInMenu") || EqualNoCase(name, "PrevMenuItemInMenu");
    return isNeighbour && !IsDocumentOrBook(from.object) ? from.document : from.object;
}

Value ReadHostProperty(IdValue id, const HostPropertyRow* property) {
    const uint32_t document = DocumentOf(id);
    if (!property) return Value(IdValue{document, id.object});
    OwnedRecord<HostTypedValue> value;
    GetTypedPropValue(&value.record, id.document, id.object, property->type, property->code);
    if (HostError()) return Value::Missing();
    if (value.record.type != DataType::Id) return Value::FromHost(document, value.record);
    const uint32_t object = value.record.object;
    return ValueOfFound({DocumentOfRead(object, id, property), object});
}

namespace {

// ---- Members ----

Result GetElementCatalog(THRSTR*, const Value& value) {
    const uint32_t object = value.AsId().object;
    if (!IsDocumentOrBook(object)) return Failure{Status::InvalidDataType};
    return Value::Adopt<DataType::ElementCatalog>({object, HostGetElementCatalog(object)});
}

// The page or the paragraph that holds the object.
template <HostId (*Find)(HostId document, HostId object)>
Result GetHolder(THRSTR*, const Value& value) {
    const IdValue id = value.AsId();
    return ValueOfFound({id.document, Find(DocumentOf(id), id.object)});
}

Result GetAllProperties(THRSTR*, const Value& value) {
    const IdValue id = value.AsId();
    HostSetError(0);
    return AnswerProperties(DocumentOf(id), ConvGetProps(DocumentOf(id), id.object));
}
int32_t SetProperties(THRSTR*, Value& target, const Value& value) {
    const IdValue id = target.AsId();
    return GiveProperties(value.As<DataType::PropertyList>(), ConvSetProps, DocumentOf(id),
                          id.object);
}

Result GetObjectText(THRSTR*, const Value& value) {
    const IdValue id = value.AsId();
    HostSetError(0);
    const OwnedRecord items(ConvGetText(DocumentOf(id), id.object, TextItemType::String));
    return AnswerText(items.record);
}

// A menu belongs to the session and lies in itself as little as in a document.
Result GetMenu(THRSTR*, const Value& value) {
    const uint32_t menu = value.AsId().document;
    return ValueOfFound({HostTypeOf(menu) == ObjectType::Menu ? 0 : menu, menu});
}
int32_t SetMenu(THRSTR*, Value& target, const Value& value) {
    target.Change<DataType::Id>().document = value.AsId().object;
    return 0;
}

constexpr Member idRows[] = {
    {"Text", GetObjectText, 0, RefuseChange},
    {"Doc", GetDocument, DataType::Id, SetDocument<DataType::Id>},
    {"Page", GetHolder<GetObjectPage>, 0, RefuseChange},
    {"Pgf", GetHolder<GetObjectPgf>, 0, RefuseChange},
    {"Props", GetAllProperties, DataType::PropertyList, SetProperties, "Properties"},
    {"Menu", GetMenu, DataType::Id, SetMenu},
    {"EltCat", GetElementCatalog, 0, RefuseChange},
};

}  // namespace

constinit const ValueMembers idMembers{nullptr, idRows, GetHostPropertyByName};

// ---- Setting properties ----

namespace {

struct PropertyPlace {
    HostId document;
    HostId object;
    HostProperty property;
};
using HostSetter = void(const PropertyPlace& place, const Value& value);

// One row a type that properties have; the call sets the error word.
template <const auto& Set, uint32_t Type>
void SetAsItIs(const PropertyPlace& place, const Value& value) {
    Set(place.document, place.object, place.property, value.As<Type>());
}
// Lists of an object that has one of them only.
template <const auto& Set, uint32_t Type>
void SetOfObject(const PropertyPlace& place, const Value& value) {
    Set(place.document, place.object, value.As<Type>());
}

constexpr TypeTable<HostSetter*> hostSetters = {
    {DataType::Integer, SetAsItIs<HostSetInt, DataType::Integer>},
    {DataType::Metric, SetAsItIs<HostSetMetric, DataType::Metric>},
    {DataType::String,
     [](const PropertyPlace& place, const Value& value) {
         ConvSetString(place.document, place.object, place.property, value.Characters());
     }},
    {DataType::Id,
     [](const PropertyPlace& place, const Value& value) {
         HostSetId(place.document, place.object, place.property, value.AsId().object);
     }},
    {DataType::Metrics, SetAsItIs<HostSetMetrics, DataType::Metrics>},
    {DataType::Strings, SetAsItIs<ConvSetStrings, DataType::Strings>},
    {DataType::Points, SetAsItIs<HostSetPoints, DataType::Points>},
    {DataType::Tabs, SetAsItIs<ConvSetTabs, DataType::Tabs>},
    {DataType::TextLoc,
     [](const PropertyPlace& place, const Value& value) {
         HostSetTextLocation(place.document, place.object, place.property,
                             value.As<DataType::TextLoc>().location);
     }},
    {DataType::TextRange,
     [](const PropertyPlace& place, const Value& value) {
         HostSetTextRange(place.document, place.object, place.property,
                          value.As<DataType::TextRange>().range);
     }},
    {DataType::Ints, SetAsItIs<HostSetInts, DataType::Ints>},
    {DataType::ElementRange,
     [](const PropertyPlace& place, const Value& value) {
         HostSetElementRange(place.document, place.object, place.property,
                             value.As<DataType::ElementRange>().range);
     }},
    {DataType::AttributeDefs, SetOfObject<ConvSetAttributeDefs, DataType::AttributeDefs>},
    {DataType::Attributes, SetOfObject<ConvSetAttributes, DataType::Attributes>},
    {DataType::AttributesEx, SetOfObject<ConvSetAttributesEx, DataType::AttributesEx>},
    {DataType::PropertyList,
     [](const PropertyPlace& place, const Value& value) {
         HostSetError(GiveProperties(value.As<DataType::PropertyList>(), ConvSetProps,
                                     place.document, place.object));
     }},
};

// Menus and what stands in them belong to the session; only their order belongs to a menu.
HostId DocumentForSetting(IdValue id, HostProperty property) {
    switch (HostTypeOf(id.object)) {
        case ObjectType::Menu:
        case ObjectType::Command:
        case ObjectType::MenuItemSeparator:
            return property == PropertyCode::NextMenuItemInMenu ||
                           property == PropertyCode::PrevMenuItemInMenu
                       ? id.document
                       : 0;
    }
    return DocumentOf(id);
}

bool IsListOfObject(uint32_t type) {
    return type == DataType::AttributeDefs || type == DataType::Attributes ||
           type == DataType::AttributesEx || type == DataType::PropertyList;
}

// What lies in another document would become whatever has the same number in this one: a format or
// a colour becomes that of the same name, anything else is refused.
int32_t TakeIntoDocument(HostId document, Value& value) {
    if (!IsOfDocument(value.Type())) return 0;
    const uint32_t home = DocumentOfValue(value);
    if (!home || home == document) return 0;
    if (!value.Is(DataType::Id)) return Status::WrongDataType;
    return TakeIntoDocument(document, value.AsId(), &value.Change<DataType::Id>().object);
}

}  // namespace

Result GivenTo(THRSTR* run, const HostPropertyRow& property, const Value& value) {
    // An object that isn't there is refused. A text would become empty, and a number 0.
    if (value.NamesNothing() && !value.WasNeverSet() && !IsOfDocument(property.type))
        engineServices.warn(RunOrCurrent(run),
                            FormatText("What %s gets isn't there", property.name));
    static constexpr struct {
        HostProperty property;
        int32_t (EngineState::*find)(const char* name) const;
    } parts[] = {
        {PropertyCode::FontFamily, &EngineState::FindFontFamily},
        {PropertyCode::FontVariation, &EngineState::FindFontVariation},
        {PropertyCode::FontWeight, &EngineState::FindFontWeight},
        {PropertyCode::FontAngle, &EngineState::FindFontAngle},
    };
    const auto* part = std::ranges::find(parts, static_cast<HostProperty>(property.code),
                                         [](const auto& each) { return each.property; });
    if (part == std::end(parts) || !value.Is(DataType::String) || !engineState) return value;
    const int32_t number = (engineState.get()->*part->find)(value.Characters());
    if (number >= 0) return Value(number);
    const std::string_view text = value.AsText();
    const bool isNumber = !text.empty() && text.find_first_not_of("0123456789") == text.npos;
    if (isNumber) return value;
    engineServices.warn(RunOrCurrent(run), FormatText("There is no %s %s", property.name, text));
    return Failure{Status::ItemNotFound};
}

int32_t SetHostObjectProperty(THRSTR* run, IdValue id, const HostPropertyRow* property,
                              const Value& value) {
    HostSetError(0);
    // The host has no call that sets bytes or unsigned numbers.
    if (property->type == DataType::UBytes || property->type == DataType::UInts) return 0;
    HostSetter* set = hostSetters[property->type];
    if (!set) return Status::UnknownProperty;
    Result converted = GivenTo(run, *property, value);
    if (LacksFont(converted)) return 0;
    if (converted) converted = ConvertGiven(run, property->type, converted.Take());
    if (!converted)
        return IsListOfObject(property->type) ? Status::WrongDataType : converted.Status();
    const auto code = static_cast<HostProperty>(property->code);
    const HostId document = DocumentForSetting(id, code);
    if (const int32_t status = TakeIntoDocument(document, *converted)) return status;
    HostSetError(0);
    set({document, id.object, code}, *converted);
    return HostError();
}
