// Members of FrameMaker's objects, and their properties, read and assigned.
#include "core/conversions.h"
#include "core/list_values.h"
#include "core/strings.h"
#include "core/type_table.h"
#include "engine/members/members.h"
#include "engine/members/value_members.h"
#include "host/kit/host_calls.h"
#include "host/kit/objects.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "hostkit/kit.h"

DPKTSTR* GetDocument(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const uint32_t document = value->value.id.document;
    return MakeResultId(run, value, {document, document}, error);
}

int32_t SetDocument(const MemberAssignment& assignment) {
    const IdValue id = assignment.value->value.id;
    const bool isDocument = HostTypeOf(id.object) == ObjectType::Doc;
    assignment.target.id.document = id.document ? id.document : isDocument ? id.object : 0;
    return 0;
}

DPKTSTR* MakeResultOfDocument(THRSTR* run, DPKTSTR* offered, uint32_t document,
                              const HostTypedValue& value, int32_t* error) {
    const bool isOwnDocument = value.type == DataType::Id && IsDocumentOrBook(value.object);
    return MakeResultFromHostValue(run, offered, isOwnDocument ? value.object : document, &value,
                                   error);
}

DPKTSTR* AnswerProperties(THRSTR* run, DPKTSTR* offered, uint32_t document,
                          HostPropValList properties, int32_t* error) {
    *error = HostError();
    if (!*error) return MakeResultAdoptPropertyList(run, offered, document, &properties, error);
    FreeRecord(properties);
    return nullptr;
}

DPKTSTR* GetHostPropertyByName(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    const IdValue id = value->value.id;
    const char* text = NameText(name);
    if (!text) return nullptr;
    if (const HostPropertyRow* property = MeaningOf(*value, name).property)
        return MakeResultFrameObjectReferenceTo(run, value, id, property, error);
    return ComputeHostProperty(run, value, id, text, error);
}

namespace {

DPKTSTR* GetElementCatalog(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const uint32_t object = value->value.id.object;
    if (!IsDocumentOrBook(object)) {
        *error = Status::InvalidDataType;
        return nullptr;
    }
    OwnedRecord<HostTypedValue> catalog;
    catalog.record = {.type = DataType::ElementCatalog};
    catalog.record.elementCatalog = HostGetElementCatalog(object);
    return MakeResultFromHostValue(run, value, object, &catalog.record, error);
}

// The page or the paragraph that holds the object.
template <HostId (*Find)(HostId document, HostId object)>
DPKTSTR* GetHolder(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const IdValue id = value->value.id;
    return MakeResultId(run, value, {id.document, Find(DocumentOf(id), id.object)}, error);
}

DPKTSTR* GetAllProperties(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const IdValue id = value->value.id;
    HostSetError(0);
    return AnswerProperties(run, value, DocumentOf(id), ConvGetProps(DocumentOf(id), id.object),
                            error);
}

DPKTSTR* GetObjectText(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const IdValue id = value->value.id;
    HostSetError(0);
    const OwnedRecord items(ConvGetText(DocumentOf(id), id.object, TextItemType::String));
    return AdoptText(run, value, TextItemsToString(items.record, error), error);
}

constexpr Member idRows[] = {
    {"Text", GetObjectText},
    {"Doc", GetDocument, DataType::Id, SetDocument},
    {"Page", GetHolder<GetObjectPage>},
    {"Pgf", GetHolder<GetObjectPgf>},
    {"Props", GetAllProperties, DataType::PropertyList,
     [](const MemberAssignment& assignment) {
         const IdValue id = assignment.target.id;
         HostSetError(0);
         ConvSetProps(DocumentOf(id), id.object, assignment.value->value.propertyList.list);
         return HostError();
     },
     "Properties"},
    {"Menu", GetDocument, DataType::Id,
     [](const MemberAssignment& assignment) {
         assignment.target.id.document = assignment.value->value.id.object;
         return 0;
     }},
    {"EltCat", GetElementCatalog, 0, [](const MemberAssignment&) { return Status::ReadOnly; }},
};

}  // namespace

constinit const ValueMembers idMembers{nullptr, idRows, GetHostPropertyByName};

// ---- Setting properties of objects ----

namespace {

struct PropertyPlace {
    HostId document;
    HostId object;
    HostProperty property;
};
using HostSetter = void(const PropertyPlace& place, const Value& value);

// One row a type that properties have; the call sets the error word.
template <const auto& Set, auto Field>
void SetAsItIs(const PropertyPlace& place, const Value& value) {
    Set(place.document, place.object, place.property, value.*Field);
}

constexpr TypeTable<HostSetter*> hostSetters = {
    {DataType::Integer, SetAsItIs<HostSetInt, &Value::integer>},
    {DataType::Metric, SetAsItIs<HostSetMetric, &Value::metric>},
    {DataType::String,
     [](const PropertyPlace& place, const Value& value) {
         ConvSetString(place.document, place.object, place.property, value.text ? value.text : "");
     }},
    {DataType::Id,
     [](const PropertyPlace& place, const Value& value) {
         HostSetId(place.document, place.object, place.property, value.id.object);
     }},
    {DataType::Metrics, SetAsItIs<HostSetMetrics, &Value::metrics>},
    {DataType::Strings, SetAsItIs<ConvSetStrings, &Value::strings>},
    {DataType::Points, SetAsItIs<HostSetPoints, &Value::points>},
    {DataType::Tabs, SetAsItIs<ConvSetTabs, &Value::tabs>},
    {DataType::TextLoc,
     [](const PropertyPlace& place, const Value& value) {
         HostSetTextLocation(place.document, place.object, place.property,
                             {value.textLoc.object, value.textLoc.offset});
     }},
    {DataType::TextRange,
     [](const PropertyPlace& place, const Value& value) {
         const auto& [document, begin, beginOffset, end, endOffset] = value.textRange;
         HostSetTextRange(place.document, place.object, place.property,
                          {{begin, beginOffset}, {end, endOffset}});
     }},
    {DataType::Ints, SetAsItIs<HostSetInts, &Value::ints>},
    {DataType::ElementRange,
     [](const PropertyPlace& place, const Value& value) {
         const ElementRangeValue& range = value.elementRange;
         HostSetElementRange(place.document, place.object, place.property,
                             {{range.beginParent, range.beginChild, range.beginOffset},
                              {range.endParent, range.endChild, range.endOffset}});
     }},
    {DataType::AttributeDefs,
     [](const PropertyPlace& place, const Value& value) {
         ConvSetAttributeDefs(place.document, place.object, value.attributeDefs);
     }},
    {DataType::Attributes,
     [](const PropertyPlace& place, const Value& value) {
         ConvSetAttributes(place.document, place.object, value.attributes);
     }},
    {DataType::AttributesEx,
     [](const PropertyPlace& place, const Value& value) {
         ConvSetAttributesEx(place.document, place.object, value.attributesEx);
     }},
    {DataType::PropertyList,
     [](const PropertyPlace& place, const Value& value) {
         ConvSetProps(place.document, place.object, value.propertyList.list);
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

// A place in another document would become whatever has the same number in this one.
bool IsPlaceElsewhere(const DPKTSTR* value, HostId document) {
    if (value->typeCode != DataType::TextLoc && value->typeCode != DataType::TextRange &&
        value->typeCode != DataType::ElementRange)
        return false;
    uint32_t home = 0;
    GetPacketDocumentId(value, &home);
    return home && home != document;
}

}  // namespace

int32_t SetHostObjectProperty(THRSTR* run, IdValue id, const HostPropertyRow* property,
                              DPKTSTR* value) {
    const SpentPacket spent(value);
    HostSetError(0);
    // The host has no call that sets bytes or unsigned numbers.
    if (property->type == DataType::UBytes || property->type == DataType::UInts) return 0;
    HostSetter* set = hostSetters[property->type];
    if (!set) return Status::UnknownProperty;
    int32_t error = 0;
    const SpentPacket converted(
        ConvertPacketToType(run, property->type, value, &error, ResultMode::Reuse));
    if (!converted.Get() || error) {
        if (IsListOfObject(property->type)) return Status::WrongDataType;
        return error ? error : Status::InvalidDataType;
    }
    const auto code = static_cast<HostProperty>(property->code);
    const HostId document = DocumentForSetting(id, code);
    if (IsPlaceElsewhere(converted.Get(), document)) return Status::WrongDataType;
    HostSetError(0);
    set({document, id.object, code}, converted.Get()->value);
    return HostError();
}

int32_t SetHostObjectPropertyByName(THRSTR* run, IdValue id, const char* name, DPKTSTR* value) {
    const HostPropertyRow* property =
        FindObjectProperty(static_cast<int32_t>(HostTypeOf(id.object)), name);
    if (property) return SetHostObjectProperty(run, id, property, value);
    ReleaseDataPacket(value);
    return Status::InvalidProperty;
}
