#include "core/data_type_rows.h"

#include <array>

#include "core/conversions.h"
#include "core/data_list.h"
#include "core/data_space.h"
#include "core/pointers.h"
#include "core/shared_script.h"
#include "core/status.h"
#include "core/strings.h"
#include "core/text.h"
#include "core/value_copies.h"
#include "core/zym_object.h"

using Value = DPKTSTR::Value;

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
    value.attributeDef = CopyHostAttributeDef(value.attributeDef);
    return value.attributeDef ? 0 : Status::MemoryFailure;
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

// ---- Sizes ----

template <auto Field>
int32_t Count(const Value& value) {
    return static_cast<int32_t>((value.*Field).count);
}
template <auto Field>
int32_t CountInList(const Value& value) {
    return static_cast<int32_t>((value.*Field).list.count);
}
template <auto Field>
int32_t CountOrNone(const Value& value) {
    return value.*Field ? (value.*Field)->count : 0;
}
int32_t TextLength(const Value& value) {
    return static_cast<int32_t>(StrLength(value.text));
}
int32_t RangeSize(const Value& value) {
    const TextRangeValue& range = value.textRange;
    return range.beginObject == range.endObject && range.beginOffset == range.endOffset ? 1 : 2;
}
int32_t ElementRangeSize(const Value& value) {
    const ElementRangeValue& range = value.elementRange;
    return range.beginParent == range.endParent && range.beginChild == range.endChild &&
                   range.beginOffset == range.endOffset
               ? 1
               : 2;
}

// ---- Names of parts, as the debugger lists them ----

constexpr const char* textLocParts[] = {"Object", "Offset", "Doc", nullptr};
constexpr const char* rangeParts[] = {"Doc", "Begin", "End", nullptr};
constexpr const char* propertyParts[] = {"PROPNAME", "PROPVAL", nullptr};
constexpr const char* textItemParts[] = {"TEXTOFFSET", "TEXTTYPE", "TEXTDATA", nullptr};
constexpr const char* tabParts[] = {"Tab", "TabType", "TabLeader", "TabDecimal", nullptr};
constexpr const char* pointParts[] = {"X", "Y", nullptr};
constexpr const char* fileParts[] = {"FileName", nullptr};
constexpr const char* fontParts[] = {"FONTFAMILY", "FONTVARIATION", "FONTWEIGHT", "FONTANGLE",
                                     nullptr};
constexpr const char* elementLocParts[] = {"Parent", "Child", "Offset", "Doc", nullptr};
constexpr const char* attributeParts[] = {"ATTRNAME", "ATTRALLOWASSPECIAL", "ATTRVALUES",
                                          "ATTRFLAGS", nullptr};
constexpr const char* attributeDefParts[] = {
    "ATTRDEFNAME",     "ATTRDEFCHOICES",  "ATTRDEFDEFAULTS",
    "ATTRDEFREQUIRED", "ATTRDEFFLAGS",    "ATTRDEFTYPE",
    "ATTRDEFRANGEMIN", "ATTRDEFRANGEMAX", nullptr};
constexpr const char* catalogEntryParts[] = {"DOC", "OBJECT", "ELTFLAGS", nullptr};
constexpr const char* scriptParts[] = {"FilePath", nullptr};
constexpr const char* libraryParts[] = {"LibPath", nullptr};

// ---- The rows ----

constexpr DataTypeRow nothing{.code = DataType::Null};

template <auto Field>
constexpr DataTypeRow ListRow(uint32_t code) {
    return {.code = code,
            .own = Own<Field>,
            .free = Free<Field>,
            .truth = NotEmpty<Field>,
            .size = Count<Field>,
            .children = Count<Field>};
}
template <auto Field>
constexpr DataTypeRow DocumentListRow(uint32_t code) {
    return {.code = code,
            .own = Own<Field>,
            .free = Free<Field>,
            .truth = ListNotEmpty<Field>,
            .size = code == DataType::ElementCatalog ? nullptr : CountInList<Field>,
            .children = CountInList<Field>};
}
template <auto Field>
constexpr DataTypeRow PointerRow(uint32_t code) {
    return {.code = code,
            .own = OwnClone<Field>,
            .free = Delete<Field>,
            .truth = NotZero<&Value::handle>,
            .mark = MarkPointer<Field>};
}
constexpr DataTypeRow SlotRow(uint32_t code) {
    return {
        .code = code,
        .own = OwnSlot,
        .free = FreeSlot,
        .truth = [](const Value& value) { return value.slot.target && value.slot.target->target; },
        .mark = MarkSlot};
}

constexpr DataTypeRow rows[] = {
    {.code = DataType::Integer, .truth = NotZero<&Value::integer>},
    {.code = DataType::Metric, .truth = NotZero<&Value::metric>},
    {.code = DataType::String,
     .own = Own<&Value::text>,
     .free = Free<&Value::text>,
     .truth = [](const Value& value) { return HasText(value.text); },
     .children = TextLength},
    {.code = DataType::Id, .truth = HasObjectId},
    ListRow<&Value::metrics>(DataType::Metrics),
    ListRow<&Value::strings>(DataType::Strings),
    ListRow<&Value::points>(DataType::Points),
    ListRow<&Value::tabs>(DataType::Tabs),
    {.code = DataType::TextLoc, .truth = HasObjectId, .parts = textLocParts},
    {.code = DataType::TextRange, .truth = RangeIsTrue, .size = RangeSize, .parts = rangeParts},
    DocumentListRow<&Value::elementCatalog>(DataType::ElementCatalog),
    ListRow<&Value::ints>(DataType::Ints),
    ListRow<&Value::bytes>(DataType::UBytes),
    ListRow<&Value::uints>(DataType::UInts),
    ListRow<&Value::attributeDefs>(DataType::AttributeDefs),
    ListRow<&Value::attributes>(DataType::Attributes),
    {.code = DataType::ElementRange,
     .truth = ElementRangeIsTrue,
     .size = ElementRangeSize,
     .parts = rangeParts},
    ListRow<&Value::attributesEx>(DataType::AttributesEx),
    {.code = DataType::Real, .truth = NotZero<&Value::real>},
    {.code = DataType::Property,
     .own = Own<&Value::property>,
     .free = Free<&Value::property>,
     .truth =
         [](const Value& value) {
             const HostPropertyIdentifier& identifier = value.property.property.identifier;
             return identifier.number && identifier.name;
         },
     .parts = propertyParts},
    DocumentListRow<&Value::propertyList>(DataType::PropertyList),
    {.code = DataType::TextItem,
     .own = Own<&Value::textItem>,
     .free = Free<&Value::textItem>,
     .truth = NotZero<&Value::integer>,
     .parts = textItemParts},
    DocumentListRow<&Value::textItems>(DataType::TextItemList),
    {.code = DataType::Tab,
     .own = Own<&Value::tab>,
     .free = Free<&Value::tab>,
     .truth = NotZero<&Value::metric>,
     .parts = tabParts},
    {.code = DataType::Point,
     .truth = [](const Value& value) { return value.point.x || value.point.y; },
     .parts = pointParts},
    {.code = DataType::File,
     .truth = [](const Value& value) { return value.integer >= 0; },
     .parts = fileParts},
    {.code = DataType::Font, .truth = NotZero<&Value::integer>, .parts = fontParts},
    {.code = DataType::ZymObject,
     .own = OwnObject,
     .free = FreeObject,
     .truth = ObjectIsTrue,
     .mark = MarkObject},
    {.code = DataType::ElementLoc,
     .truth = [](const Value& value) { return value.elementLoc.parent || value.elementLoc.child; },
     .parts = elementLocParts},
    ListRow<&Value::fonts>(DataType::FontList),
    {.code = DataType::Attribute,
     .own = Own<&Value::attribute>,
     .free = Free<&Value::attribute>,
     .truth = NotZero<&Value::handle>,
     .parts = attributeParts},
    {.code = DataType::AttributeDef,
     .own = OwnDefinition,
     .free = FreeDefinition,
     .truth = [](const Value& value) { return value.attributeDef && value.attributeDef->name; },
     .parts = attributeDefParts},
    {.code = DataType::CombinedFont, .truth = HasObjectId},
    DocumentListRow<&Value::combinedFonts>(DataType::CombinedFontList),
    {.code = DataType::ElementCatalogEntry, .truth = HasObjectId, .parts = catalogEntryParts},
    {.code = DataType::AttributeEx,
     .own = Own<&Value::attributeEx>,
     .free = Free<&Value::attributeEx>,
     .truth = NotZero<&Value::handle>},
    {.code = DataType::ScriptVar,
     .own = OwnScript,
     .free = FreeScript,
     .truth = [](const Value& value) { return HasText(value.script.path); },
     .parts = scriptParts},
    {.code = DataType::LibVar,
     .own = Own<&Value::library>,
     .free = Free<&Value::library>,
     .truth = [](const Value& value) { return HasText(value.library.path); },
     .parts = libraryParts},
    {.code = DataType::SubVar,
     .own = OwnSub,
     .free = FreeSub,
     .truth = [](const Value& value) { return HasText(value.sub.subName); },
     .mark = MarkSub},
    {.code = DataType::Handle, .truth = NotZero<&Value::handle>},
    {.code = DataType::DataRecord,
     .own = OwnClone<&Value::record>,
     .free = Delete<&Value::record>,
     .truth = [](const Value& value) { return value.record && value.record->count > 0; },
     .size = CountOrNone<&Value::record>,
     .children = CountOrNone<&Value::record>,
     .mark = MarkRecord},
    {.code = DataType::DataList,
     .own = OwnClone<&Value::list>,
     .free = Delete<&Value::list>,
     .truth = [](const Value& value) { return value.list && value.list->count > 0; },
     .size = CountOrNone<&Value::list>,
     .children = CountOrNone<&Value::list>,
     .mark = MarkList},
    {.code = DataType::StructReadObject, .truth = NotZero<&Value::handle>},
    {.code = DataType::StructWriteObject, .truth = NotZero<&Value::handle>},
    {.code = DataType::VarName, .own = Own<&Value::text>, .free = Free<&Value::text>},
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
