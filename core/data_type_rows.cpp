#include "core/data_type_rows.h"

#include <array>

#include "core/data_list.h"
#include "core/data_space.h"
#include "core/pointers.h"
#include "core/shared_script.h"
#include "core/status.h"
#include "core/strings.h"
#include "core/zym_object.h"
#include "hostkit/record_copies.h"

using Value = DPKTSTR::Value;

template <class Visit>
void OwnedParts(PropertyValue& value, Visit visit) {
    visit(value.property);
}
template <class Visit>
void OwnedParts(PropertyListValue& value, Visit visit) {
    visit(value.list);
}
template <class Visit>
void OwnedParts(TextItemValue& value, Visit visit) {
    visit(value.item);
}
template <class Visit>
void OwnedParts(TextItemListValue& value, Visit visit) {
    visit(value.list);
}
template <class Visit>
void OwnedParts(CombinedFontListValue& value, Visit visit) {
    visit(value.list);
}
template <class Visit>
void OwnedParts(ElementCatalogValue& value, Visit visit) {
    visit(value.list);
}
template <class Visit>
void OwnedParts(LibVarValue& value, Visit visit) {
    visit(value.path);
}

namespace {

// ---- Values made of host records ----

template <auto Field>
int32_t Own(Value& value) {
    return MakeOwnCopy(value.*Field) ? 0 : Status::MemoryFailure;
}
template <auto Field>
void Free(Value& value) {
    FreeRecord(value.*Field);
}

// ---- Values with a life of their own ----

int32_t OwnDefinition(Value& value) {
    if (!value.attributeDef) return 0;
    auto* copy = static_cast<HostAttributeDef*>(AllocMemory(sizeof(HostAttributeDef)));
    if (copy) *copy = *value.attributeDef;
    value.attributeDef = copy;
    return copy && MakeOwnCopy(*copy) ? 0 : Status::MemoryFailure;
}
void FreeDefinition(Value& value) {
    if (value.attributeDef) FreeRecord(*value.attributeDef);
    FreeMemory(value.attributeDef);
}

int32_t OwnScript(Value& value) {
    ScriptVarValue& script = value.script;
    LinkRecord::Hold(script.script);
    auto* target = LinkRecord::Follow<SharedScript>(script.script);
    if (target && script.OwnsScript()) target->Hold();
    return MakeOwnCopy(script.path) ? 0 : Status::MemoryFailure;
}
void FreeScript(Value& value) {
    ScriptVarValue& script = value.script;
    auto* target = LinkRecord::Follow<SharedScript>(script.script);
    if (target && script.OwnsScript()) target->LetGo();
    LinkRecord::Release(script.script);
    FreeRecord(script.path);
}

int32_t OwnSub(Value& value) {
    SubVarValue& sub = value.sub;
    HoldObjectLink(sub.object);
    LinkRecord::Hold(sub.script);
    bool complete = MakeOwnCopy(sub.scriptName);
    complete = MakeOwnCopy(sub.subName) && complete;
    if (sub.methodData) {
        sub.methodData = PacketGuard::Hold(DuplicateDataPacket(sub.methodData));
        complete = sub.methodData && complete;
    }
    return complete ? 0 : Status::MemoryFailure;
}
void FreeSub(Value& value) {
    SubVarValue& sub = value.sub;
    DropObjectLink(sub.object);
    LinkRecord::Release(sub.script);
    FreeRecord(sub.scriptName);
    FreeRecord(sub.subName);
    ReleaseDataPacket(sub.methodData);
    PacketGuard::LetGo(sub.methodData);
}
void MarkSub(const Value& value) {
    if (value.sub.methodData) value.sub.methodData->Mark();
    MarkObjectLink(value.sub.object);
}

template <auto Field>
int32_t OwnClone(Value& value) {
    if (!(value.*Field)) return 0;
    value.*Field = (value.*Field)->Clone();
    return value.*Field ? 0 : Status::MemoryFailure;
}
template <auto Field>
void Delete(Value& value) {
    delete (value.*Field);
}
void MarkRecord(const Value& value) {
    if (value.record) MarkVarValues(value.record);
}
void MarkList(const Value& value) {
    if (value.list) value.list->MarkValues();
}

int32_t OwnSlot(Value& value) {
    LinkRecord::Hold(value.slot.target);
    HoldObjectLink(value.slot.container);
    return 0;
}
void FreeSlot(Value& value) {
    LinkRecord::Release(value.slot.target);
    DropObjectLink(value.slot.container);
}
void MarkSlot(const Value& value) {
    MarkObjectLink(value.slot.container);
}

template <auto Field>
void MarkPointer(const Value& value) {
    if (value.*Field) (value.*Field)->MarkChildren();
}

int32_t OwnObject(Value& value) {
    ZymObjectInterface* object = LiveObject(value.object);
    value.object = nullptr;
    if (!object) return 0;
    int32_t error = 0;
    value.object = HoldObject(object->CopyObject(&error));
    return error;
}
void FreeObject(Value& value) {
    DropObjectLink(value.object);
}
void MarkObject(const Value& value) {
    MarkObjectLink(value.object);
}

// ---- Truth ----

template <auto Field>
bool NotZero(const Value& value) {
    return value.*Field != 0;
}
template <auto Field>
bool NotEmpty(const Value& value) {
    return (value.*Field).count != 0;
}
template <auto Field>
bool ListNotEmpty(const Value& value) {
    return (value.*Field).list.count != 0;
}
bool HasText(const char* text) {
    return text && *text;
}
bool HasObjectId(const Value& value) {
    return value.id.object != 0;
}
bool ObjectIsTrue(const Value& value) {
    ObjectCall object{LiveObject(value.object)};
    return object && object->GetBoolean();
}
bool RangeIsTrue(const Value& value) {
    const TextRangeValue& range = value.textRange;
    return range.beginObject || range.beginOffset || range.endObject || range.endOffset;
}
bool ElementRangeIsTrue(const Value& value) {
    const ElementRangeValue& range = value.elementRange;
    return range.beginParent || range.beginChild || range.beginOffset || range.endParent ||
           range.endChild || range.endOffset;
}

// ---- The rows ----

constexpr DataTypeRow nothing{DataType::Null, nullptr, nullptr, nullptr, nullptr};

template <auto Field>
constexpr DataTypeRow ListRow(uint32_t code) {
    return {code, Own<Field>, Free<Field>, NotEmpty<Field>, nullptr};
}
template <auto Field>
constexpr DataTypeRow DocumentListRow(uint32_t code) {
    return {code, Own<Field>, Free<Field>, ListNotEmpty<Field>, nullptr};
}
template <auto Field>
constexpr DataTypeRow PointerRow(uint32_t code) {
    return {code, OwnClone<Field>, Delete<Field>, NotZero<&Value::handle>, MarkPointer<Field>};
}
constexpr DataTypeRow SlotRow(uint32_t code) {
    return {code, OwnSlot, FreeSlot,
            [](const Value& value) { return value.slot.target && value.slot.target->target; },
            MarkSlot};
}

constexpr DataTypeRow rows[] = {
    {DataType::Integer, nullptr, nullptr, NotZero<&Value::integer>, nullptr},
    {DataType::Metric, nullptr, nullptr, NotZero<&Value::metric>, nullptr},
    {DataType::String, Own<&Value::text>, Free<&Value::text>,
     [](const Value& value) { return HasText(value.text); }, nullptr},
    {DataType::Id, nullptr, nullptr, HasObjectId, nullptr},
    ListRow<&Value::metrics>(DataType::Metrics),
    ListRow<&Value::strings>(DataType::Strings),
    ListRow<&Value::points>(DataType::Points),
    ListRow<&Value::tabs>(DataType::Tabs),
    {DataType::TextLoc, nullptr, nullptr, HasObjectId, nullptr},
    {DataType::TextRange, nullptr, nullptr, RangeIsTrue, nullptr},
    DocumentListRow<&Value::elementCatalog>(DataType::ElementCatalog),
    ListRow<&Value::ints>(DataType::Ints),
    ListRow<&Value::bytes>(DataType::UBytes),
    ListRow<&Value::uints>(DataType::UInts),
    ListRow<&Value::attributeDefs>(DataType::AttributeDefs),
    ListRow<&Value::attributes>(DataType::Attributes),
    {DataType::ElementRange, nullptr, nullptr, ElementRangeIsTrue, nullptr},
    ListRow<&Value::attributesEx>(DataType::AttributesEx),
    {DataType::Real, nullptr, nullptr, NotZero<&Value::real>, nullptr},
    {DataType::Property, Own<&Value::property>, Free<&Value::property>,
     [](const Value& value) {
         const HostPropertyIdentifier& identifier = value.property.property.identifier;
         return identifier.number && identifier.name;
     },
     nullptr},
    DocumentListRow<&Value::propertyList>(DataType::PropertyList),
    {DataType::TextItem, Own<&Value::textItem>, Free<&Value::textItem>, NotZero<&Value::integer>,
     nullptr},
    DocumentListRow<&Value::textItems>(DataType::TextItemList),
    {DataType::Tab, Own<&Value::tab>, Free<&Value::tab>, NotZero<&Value::metric>, nullptr},
    {DataType::Point, nullptr, nullptr,
     [](const Value& value) { return value.point.x || value.point.y; }, nullptr},
    {DataType::File, nullptr, nullptr, [](const Value& value) { return value.integer >= 0; },
     nullptr},
    {DataType::Font, nullptr, nullptr, NotZero<&Value::integer>, nullptr},
    {DataType::ZymObject, OwnObject, FreeObject, ObjectIsTrue, MarkObject},
    {DataType::ElementLoc, nullptr, nullptr,
     [](const Value& value) { return value.elementLoc.parent || value.elementLoc.child; }, nullptr},
    ListRow<&Value::fonts>(DataType::FontList),
    {DataType::Attribute, Own<&Value::attribute>, Free<&Value::attribute>, NotZero<&Value::handle>,
     nullptr},
    {DataType::AttributeDef, OwnDefinition, FreeDefinition,
     [](const Value& value) { return value.attributeDef && value.attributeDef->name; }, nullptr},
    {DataType::CombinedFont, nullptr, nullptr, HasObjectId, nullptr},
    DocumentListRow<&Value::combinedFonts>(DataType::CombinedFontList),
    {DataType::ElementCatalogEntry, nullptr, nullptr, HasObjectId, nullptr},
    {DataType::AttributeEx, Own<&Value::attributeEx>, Free<&Value::attributeEx>,
     NotZero<&Value::handle>, nullptr},
    {DataType::ScriptVar, OwnScript, FreeScript,
     [](const Value& value) { return HasText(value.script.path); }, nullptr},
    {DataType::LibVar, Own<&Value::library>, Free<&Value::library>,
     [](const Value& value) { return HasText(value.library.path); }, nullptr},
    {DataType::SubVar, OwnSub, FreeSub,
     [](const Value& value) { return HasText(value.sub.subName); }, MarkSub},
    {DataType::Handle, nullptr, nullptr, NotZero<&Value::handle>, nullptr},
    {DataType::DataRecord, OwnClone<&Value::record>, Delete<&Value::record>,
     [](const Value& value) { return value.record && value.record->count > 0; }, MarkRecord},
    {DataType::DataList, OwnClone<&Value::list>, Delete<&Value::list>,
     [](const Value& value) { return value.list && value.list->count > 0; }, MarkList},
    {DataType::StructReadObject, nullptr, nullptr, NotZero<&Value::handle>, nullptr},
    {DataType::StructWriteObject, nullptr, nullptr, NotZero<&Value::handle>, nullptr},
    {DataType::VarName, Own<&Value::text>, Free<&Value::text>, nullptr, nullptr},
    SlotRow(DataType::VarDataPointer),
    SlotRow(DataType::VarDataReference),
    PointerRow<&Value::packetPointer>(DataType::DataPacketPointer),
    PointerRow<&Value::packetPointer>(DataType::DataPacketReference),
    PointerRow<&Value::framePointer>(DataType::FrameObjectPointer),
    PointerRow<&Value::framePointer>(DataType::FrameObjectReference),
    PointerRow<&Value::objectPointer>(DataType::ZymObjectPointer),
    PointerRow<&Value::objectPointer>(DataType::ZymObjectReference),
};

constexpr uint32_t lastCode = DataType::ZymObjectReference;

// Positions in `rows` by type code; 0 means none, so they count from 1.
constexpr auto positions = [] {
    std::array<uint8_t, lastCode + 1> places{};
    for (uint8_t i = 0; i < std::size(rows); ++i) places[rows[i].code] = i + 1;
    return places;
}();

}  // namespace

const DataTypeRow& RowOfDataType(uint32_t code) {
    const uint8_t place = code <= lastCode ? positions[code] : 0;
    return place ? rows[place - 1] : nothing;
}
