// The table of functions that clients call during structured import and export.
#include <algorithm>
#include <array>
#include <new>

#include "core/strings.h"
#include "hostkit/encodings.h"
#include "hostkit/files.h"
#include "hostkit/record_copies.h"
#include "standin/framemaker/documents/characters.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/ids.h"
#include "standin/framemaker/services.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/structured/client_events.h"
#include "standin/framemaker/structured/table_rows.h"
#include "standin/framemaker/structured/vocabulary.h"
#include "standin/framemaker/structured/xml_characters.h"

struct HostStructStrings {
    std::vector<std::string> texts;
};

namespace framemaker {

namespace {

using namespace StructApiError;

std::string Text(const char* text) {
    return text ? text : "";
}

// ---- Errors, memory and lists ----

int32_t GetErrorCode() {
    return StructError();
}
void SetErrorCode(int32_t code) {
    StructError() = code;
}

void FreeString(char* text) {
    HostFree(text);
}
void FreeReadCVAttr(HostAttributeEx* attribute) {
    FreeRecord(*attribute);
}
void FreeReadCVAttrList(HostAttributeExList* attributes) {
    FreeRecord(*attributes);
}
void FreeFilePath(HostFilePath* path) {
    HostFree(path);
}
char* DupString(const char* text) {
    return text ? StrDup(text) : nullptr;
}
constexpr auto DupRecordString = DupString;
void* Alloc(uint32_t size, uint32_t) {
    return HostAllocateZeroed(size, 1);
}

HostStructStrings* NewStringList(int32_t) {
    return new HostStructStrings;
}
void FreeStringList(HostStructStrings* list) {
    delete list;
}
void AppendString(HostStructStrings* list, const char* text) {
    if (list) list->texts.push_back(Text(text));
}
int32_t StringListCount(const HostStructStrings* list) {
    return list ? static_cast<int32_t>(list->texts.size()) : 0;
}
const char* StringListItem(const HostStructStrings* list, int32_t index) {
    const bool isThere = index >= 0 && index < StringListCount(list);
    return isThere ? list->texts[index].c_str() : nullptr;
}

// ---- What an object says of its result ----

template <ConversionField field>
char* GetText(uint64_t handle) {
    const ConversionObject* object = Conversion::Find(handle);
    if (!object) return nullptr;
    auto text = object->texts.find(field);
    return text != object->texts.end() ? StrDup(text->second) : nullptr;
}
template <ConversionField field>
int32_t SetText(uint64_t handle, const char* text) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    object->texts[field] = Text(text);
    return 0;
}

template <ConversionField field>
int32_t GetNumber(uint64_t handle) {
    const ConversionObject* object = Conversion::Find(handle);
    if (!object) return 0;
    auto number = object->numbers.find(field);
    return number != object->numbers.end() ? number->second : 0;
}
template <ConversionField field>
int32_t SetNumber(uint64_t handle, int32_t number) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    object->numbers[field] = number;
    return 0;
}

HostFilePath* PathOf(const std::string& name) {
    HostSetFileNameEncoding(TextEncoding());
    return HostPathFromText(name.c_str()).release();
}
template <ConversionField field>
HostFilePath* GetPath(uint64_t handle) {
    const HostOwned<char> name(GetText<field>(handle));
    return name ? PathOf(name.get()) : nullptr;
}
template <ConversionField field>
int32_t SetPath(uint64_t handle, const HostFilePath* path) {
    HostSetFileNameEncoding(TextEncoding());
    return SetText<field>(handle, path ? HostTextFromPath(path).get() : "");
}

constexpr auto GetPrevStructuredGi = GetText<PrevStructuredGi>;
constexpr auto GetCVBookFilePath = GetPath<BookFilePath>;
constexpr auto SetCVBookFilePath = SetPath<BookFilePath>;
constexpr auto GetCVBookCompFilePath = GetPath<BookCompFilePath>;
constexpr auto SetCVBookCompFilePath = SetPath<BookCompFilePath>;
constexpr auto GetCVElementTag = GetText<ElementTag>;
constexpr auto SetCVElementTag = SetText<ElementTag>;
constexpr auto GetCVLineBrkInfo = GetNumber<LineBrkInfo>;
constexpr auto SetCVLineBrkInfo = SetNumber<LineBrkInfo>;
constexpr auto GetCVFmText = GetText<FmText>;
constexpr auto SetCVFmText = SetText<FmText>;
constexpr auto GetCVTableCellStartsNewRow = GetNumber<TableCellStartsNewRow>;
constexpr auto SetCVTableCellStartsNewRow = SetNumber<TableCellStartsNewRow>;
constexpr auto GetCVVariableName = GetText<VariableName>;
constexpr auto SetCVVariableName = SetText<VariableName>;
constexpr auto GetCVFmChar = GetNumber<FmChar>;
constexpr auto SetCVFmChar = SetNumber<FmChar>;
constexpr auto GetCVCharFmt = GetText<CharFormat>;
constexpr auto SetCVCharFmt = SetText<CharFormat>;
constexpr auto GetCVRefElemTag = GetText<RefElemTag>;
constexpr auto SetCVRefElemTag = SetText<RefElemTag>;
constexpr auto GetCVTextInsetFilePath = GetPath<TextInsetFilePath>;
constexpr auto SetCVTextInsetFilePath = SetPath<TextInsetFilePath>;
constexpr auto GetCVTextInsetPageSpace = GetNumber<TextInsetPageSpace>;
constexpr auto SetCVTextInsetPageSpace = SetNumber<TextInsetPageSpace>;
constexpr auto GetCVTextInsetFormatting = GetNumber<TextInsetFormatting>;
constexpr auto SetCVTextInsetFormatting = SetNumber<TextInsetFormatting>;
constexpr auto GetCVTextInsetFlowTag = GetText<TextInsetFlowTag>;
constexpr auto SetCVTextInsetFlowTag = SetText<TextInsetFlowTag>;
constexpr auto GetCVImportFileHint = GetText<ImportFileHint>;
constexpr auto SetCVImportFileHint = SetText<ImportFileHint>;
constexpr auto GetCVBookPi = GetText<BookPi>;
constexpr auto SetCVBookPi = SetText<BookPi>;
constexpr auto GetCVBookCompEntityFilePath = GetPath<BookCompEntityFilePath>;
constexpr auto SetCVBookCompEntityFilePath = SetPath<BookCompEntityFilePath>;
constexpr auto GetCVBookCompPi = GetText<BookCompPi>;
constexpr auto SetCVBookCompPi = SetText<BookCompPi>;
constexpr auto GetCVStructuredGi = GetText<StructuredGi>;
constexpr auto SetCVStructuredGi = SetText<StructuredGi>;
constexpr auto GetCVEntityName = GetText<EntityName>;
constexpr auto SetCVEntityName = SetText<EntityName>;
constexpr auto GetCVPI = GetText<ProcessingInstruction>;
constexpr auto SetCVPI = SetText<ProcessingInstruction>;
constexpr auto GetCVGfxEntityName = GetText<GfxEntityName>;
constexpr auto SetCVGfxEntityName = SetText<GfxEntityName>;
constexpr auto GetCVGfxPubId = GetText<GfxPubId>;
constexpr auto SetCVGfxPubId = SetText<GfxPubId>;
constexpr auto GetCVGfxSysId = GetText<GfxSysId>;
constexpr auto SetCVGfxSysId = SetText<GfxSysId>;
constexpr auto GetCVGfxNotation = GetText<GfxNotation>;
constexpr auto SetCVGfxNotation = SetText<GfxNotation>;
constexpr auto GetCVExportFileFormat = GetText<ExportFileFormat>;
constexpr auto SetCVExportFileFormat = SetText<ExportFileFormat>;
constexpr auto GetCVExportFilePath = GetPath<ExportFilePath>;
constexpr auto SetCVExportFilePath = SetPath<ExportFilePath>;

// ---- Objects: import and export have the same functions ----

template <auto member>
auto Get(uint64_t handle)
    -> std::remove_cvref_t<decltype(std::declval<ConversionObject>().*member)> {
    const ConversionObject* object = Conversion::Find(handle);
    if (!object) return {};
    return object->*member;
}

constexpr auto GetReadCVObjType = Get<&ConversionObject::type>;
constexpr auto GetWriteCVObjType = Get<&ConversionObject::type>;
constexpr auto GetCVElement = Get<&ConversionObject::element>;
constexpr auto GetCVFmObj = Get<&ConversionObject::object>;
constexpr auto GetReadProcessingFlags = Get<&ConversionObject::flags>;
constexpr auto GetWriteProcessingFlags = Get<&ConversionObject::flags>;
constexpr auto GetReadPrivateData = Get<&ConversionObject::privateData>;
constexpr auto GetWritePrivateData = Get<&ConversionObject::privateData>;
constexpr auto GetCVInsertLoc = Get<&ConversionObject::insertLocation>;

int32_t SetReadProcessingFlags(uint64_t handle, int32_t flags) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    if (flags < 0 || flags > StructProcessing::UnwrapAndDropContent)
        return FailStruct(InvalidValue);
    object->flags = flags;
    return 0;
}
constexpr auto SetWriteProcessingFlags = SetReadProcessingFlags;

void SetReadPrivateData(uint64_t handle, char* text) {
    if (ConversionObject* object = Conversion::Find(handle)) object->privateData = text;
}
constexpr auto SetWritePrivateData = SetReadPrivateData;

int32_t SetCVInsertLoc(uint64_t handle, const HostInsertLocation* location) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    object->insertLocation = *location;
    object->isPlaced = true;
    return 0;
}

template <class Event>
const Event* GetEvent(uint64_t handle) {
    const ConversionObject* object = Conversion::Find(handle);
    return object ? static_cast<const Event*>(object->event) : nullptr;
}
constexpr auto GetReadEvent = GetEvent<HostReadEvent>;
constexpr auto GetWriteEvent = GetEvent<HostWriteEvent>;

template <ConversionObject* ConversionObject::*neighbour>
uint64_t GetNeighbour(uint64_t handle) {
    const ConversionObject* object = Conversion::Find(handle);
    return object && object->*neighbour ? (object->*neighbour)->Handle() : 0;
}
constexpr auto GetReadParent = GetNeighbour<&ConversionObject::parent>;
constexpr auto GetWriteParent = GetNeighbour<&ConversionObject::parent>;
constexpr auto GetReadChild = GetNeighbour<&ConversionObject::child>;
constexpr auto GetWriteChild = GetNeighbour<&ConversionObject::child>;

template <bool isReading>
uint64_t GetCurrent() {
    const Conversion* conversion = Conversion::Current(isReading);
    const ConversionObject* object = conversion ? conversion->Innermost() : nullptr;
    return object ? object->Handle() : 0;
}
template <bool isReading>
uint64_t GetCurrentOfType(int32_t type) {
    const Conversion* conversion = Conversion::Current(isReading);
    const ConversionObject* object = conversion ? conversion->FindOfType(type) : nullptr;
    return object ? object->Handle() : 0;
}
constexpr auto GetCurReadConvObj = GetCurrent<true>;
constexpr auto GetCurWriteConvObj = GetCurrent<false>;
constexpr auto GetCurReadConvObjOfType = GetCurrentOfType<true>;
constexpr auto GetCurWriteConvObjOfType = GetCurrentOfType<false>;

template <bool isReading>
int32_t DefaultEvent(uint64_t, uint64_t handle) {
    Conversion* conversion = Conversion::Current(isReading);
    ConversionObject* object = Conversion::Find(handle);
    if (!conversion || !object) return FailStruct(InvalidConversionObject);
    const int32_t error = conversion->Convert(*object);
    return error ? FailStruct(error) : 0;
}
constexpr auto DefaultReadEvent = DefaultEvent<true>;
constexpr auto DefaultWriteEvent = DefaultEvent<false>;

template <bool isReading>
void Cancel() {
    if (Conversion* conversion = Conversion::Current(isReading)) conversion->isCancelled = true;
}
constexpr auto CancelReadOperation = Cancel<true>;
constexpr auto CancelCurReadBatchFile = Cancel<true>;
constexpr auto CancelWriteOperation = Cancel<false>;
constexpr auto CancelCurWriteBatchFile = Cancel<false>;

// ---- Documents ----

template <bool isReading>
HostId GetDocument(uint64_t) {
    const Conversion* conversion = Conversion::Current(isReading);
    return conversion ? conversion->document : 0;
}
constexpr auto GetReadCVDoc = GetDocument<true>;
constexpr auto GetWriteCVDoc = GetDocument<false>;

// The import fills its own document from begin to end.
int32_t SetReadCVDoc(uint64_t handle, HostId document) {
    return document == GetReadCVDoc(handle) ? 0 : FailStruct(InvalidValue);
}
HostId GetCVFlow(uint64_t handle) {
    const Object* document = SessionObjects().Find(GetReadCVDoc(handle));
    return document ? document->Id(PropertyCode::MainFlowInDoc) : 0;
}
int32_t SetCVFlow(uint64_t handle, HostId flow) {
    return flow == GetCVFlow(handle) ? 0 : FailStruct(InvalidValue);
}
// XML files become documents here, never books.
HostId GetReadCVBook(uint64_t) {
    return 0;
}
int32_t SetReadCVBook(uint64_t, HostId book) {
    return book ? FailStruct(InvalidValue) : 0;
}
HostId GetTemplateDoc() {
    return 0;
}

const Conversion* AnyCurrent() {
    const Conversion* reading = Conversion::Current(true);
    return reading ? reading : Conversion::Current(false);
}
HostId GetMainDocBook() {
    const Conversion* conversion = AnyCurrent();
    return conversion ? conversion->document : 0;
}
HostFilePath* GetStructuredDocFilePath() {
    const Conversion* conversion = AnyCurrent();
    return conversion ? PathOf(conversion->file) : nullptr;
}
HostFilePath* GetExtEntityFilePath(const char* name) {
    const Conversion* conversion = Conversion::Current(true);
    const SourceEntity* entity =
        conversion && name ? conversion->declarations.FindEntity(name) : nullptr;
    if (!entity || !entity->isExternal) return nullptr;
    return PathOf(FullName(entity->systemId, conversion->file));
}
// An application consists of nothing but its name.
HostFilePath* GetRulesDocFilePath() {
    return nullptr;
}
constexpr auto GetImportTemplateFilePath = GetRulesDocFilePath;
constexpr auto GetExportDtdFilePath = GetRulesDocFilePath;
constexpr auto GetExportSchemaFilePath = GetRulesDocFilePath;
constexpr auto GetStructuredDeclarationFilePath = GetRulesDocFilePath;

void GetCurrInputLoc(int32_t* line, HostFilePath** path) {
    const Conversion* conversion = Conversion::Current(true);
    *line = conversion ? conversion->line : 0;
    *path = conversion ? PathOf(conversion->file) : nullptr;
}

void LogMessage(const StructMsgLocation* location, const char* text) {
    constexpr int32_t file = 1, line = 3, element = 2;
    std::string place;
    HostSetFileNameEncoding(TextEncoding());
    if (location->place == file && location->file)
        place = HostTextFromPath(reinterpret_cast<const HostFilePath*>(location->file)).get();
    else if (const Object* document = SessionObjects().Find(static_cast<HostId>(location->file)))
        place = document->Text(PropertyCode::Name);
    if (location->detail == line) place += ':' + std::to_string(location->position);
    if (location->detail == element && location->position)
        place += (place.empty() ? "" : " ") + IdText(static_cast<HostId>(location->position));
    LogConversion(place, Text(text));
}

// ---- Attributes of the import ----

std::vector<std::string> TextsOf(const HostStringList& list) {
    std::vector<std::string> texts;
    for (uint32_t i = 0; i < list.count; ++i) texts.push_back(Text(list.items[i]));
    return texts;
}

HostAttributeEx ToRecord(const ConversionAttribute& attribute) {
    return {StrDup(attribute.name),
            Value::Strings(attribute.values).Release().strings,
            {},
            static_cast<uint8_t>(attribute.flags),
            1,
            0};
}
ConversionAttribute FromRecord(const HostAttributeEx& record) {
    return {Text(record.name), TextsOf(record.values), record.flags};
}

// In the place of the one with its name, or after the others.
int32_t Put(ConversionObject& object, ConversionAttribute attribute) {
    if (attribute.name.empty()) return FailStruct(InvalidAttribute);
    ConversionAttribute* old = object.FindAttribute(attribute.name);
    if (old)
        *old = std::move(attribute);
    else
        object.attributes.push_back(std::move(attribute));
    return 0;
}

HostAttributeExList GetReadCVAttrList(uint64_t handle) {
    const ConversionObject* object = Conversion::Find(handle);
    if (!object || object->attributes.empty()) return {};
    const size_t count = object->attributes.size();
    auto* items = static_cast<HostAttributeEx*>(HostAllocateZeroed(count, sizeof(HostAttributeEx)));
    if (!items) throw std::bad_alloc();
    for (size_t i = 0; i < count; ++i) items[i] = ToRecord(object->attributes[i]);
    return {static_cast<uint32_t>(count), items};
}
int32_t SetReadCVAttrList(uint64_t handle, const HostAttributeExList* attributes) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    object->attributes.clear();
    int32_t error = 0;
    for (uint32_t i = 0; i < attributes->count; ++i)
        if (int32_t refused = Put(*object, FromRecord(attributes->items[i]))) error = refused;
    return error;
}
HostAttributeEx GetReadCVAttr(uint64_t handle, const char* name) {
    ConversionObject* object = Conversion::Find(handle);
    const ConversionAttribute* attribute = object ? object->FindAttribute(Text(name)) : nullptr;
    if (attribute) return ToRecord(*attribute);
    if (object) FailStruct(InvalidAttribute);
    return {};
}
int32_t SetReadCVAttr(uint64_t handle, const HostAttributeEx* attribute) {
    ConversionObject* object = Conversion::Find(handle);
    return object ? Put(*object, FromRecord(*attribute)) : StructError();
}

// ---- Attributes of the export ----

HostStructAttribute ToExportRecord(const ConversionAttribute& attribute) {
    return {StrDup(attribute.name), new HostStructStrings{attribute.values}, attribute.flags};
}
ConversionAttribute FromExportRecord(const HostStructAttribute& record) {
    return {Text(record.name), record.values ? record.values->texts : std::vector<std::string>(),
            record.flags};
}

void FreeWriteCVAttr(HostStructAttribute* attribute) {
    HostFree(attribute->name);
    delete attribute->values;
    *attribute = {};
}
void FreeWriteCVAttrList(HostStructAttributeList* attributes) {
    for (uint32_t i = 0; i < attributes->count; ++i) FreeWriteCVAttr(&attributes->items[i]);
    HostFree(attributes->items);
    *attributes = {};
}

HostStructAttributeList GetWriteCVAttrList(uint64_t handle) {
    const ConversionObject* object = Conversion::Find(handle);
    return object ? MakeAttributeRecords(object->attributes) : HostStructAttributeList{};
}
int32_t SetWriteCVAttrList(uint64_t handle, const HostStructAttributeList* attributes) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    object->attributes.clear();
    int32_t error = 0;
    for (uint32_t i = 0; i < attributes->count; ++i)
        if (int32_t refused = Put(*object, FromExportRecord(attributes->items[i]))) error = refused;
    return error;
}
HostStructAttribute GetWriteCVAttr(uint64_t handle, const char* name) {
    ConversionObject* object = Conversion::Find(handle);
    const ConversionAttribute* attribute = object ? object->FindAttribute(Text(name)) : nullptr;
    if (attribute) return ToExportRecord(*attribute);
    if (object) FailStruct(InvalidAttribute);
    return {};
}
int32_t SetWriteCVAttr(uint64_t handle, const HostStructAttribute* attribute) {
    ConversionObject* object = Conversion::Find(handle);
    return object ? Put(*object, FromExportRecord(*attribute)) : StructError();
}
int32_t AddCVAttr(uint64_t handle, const char* name, const HostStringList* values, uint32_t flags) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    return Put(*object,
               {Text(name), values ? TextsOf(*values) : std::vector<std::string>(), flags});
}
int32_t DeleteCVAttr(uint64_t handle, const char* name) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    const bool isGone = std::erase_if(object->attributes, [&](const ConversionAttribute& one) {
                            return one.name == Text(name);
                        }) != 0;
    return isGone ? 0 : FailStruct(InvalidAttribute);
}

// ---- Properties ----

HostConversionPropertyList GetReadPropNameList(uint64_t handle) {
    const ConversionObject* object = Conversion::Find(handle);
    if (!object || object->properties.empty()) return {};
    auto* items = static_cast<HostConversionProperty*>(
        HostAllocateZeroed(object->properties.size(), sizeof(HostConversionProperty)));
    if (!items) throw std::bad_alloc();
    uint32_t count = 0;
    for (auto& [code, value] : object->properties)
        items[count++] = {static_cast<uint32_t>(code), StrDup(value)};
    return {count, items};
}
constexpr auto GetWritePropNameList = GetReadPropNameList;
void FreePropNameList(HostConversionPropertyList* properties) {
    for (uint32_t i = 0; i < properties->count; ++i) HostFree(properties->items[i].value);
    HostFree(properties->items);
    *properties = {};
}

const char* GetWritePropValue(uint64_t handle, int32_t code) {
    const ConversionObject* object = Conversion::Find(handle);
    if (!object) return nullptr;
    auto property = object->properties.find(code);
    if (property != object->properties.end()) return property->second.c_str();
    FailStruct(InvalidProperty);
    return nullptr;
}
char* GetReadPropValue(uint64_t handle, int32_t code) {
    return DupString(GetWritePropValue(handle, code));
}
int32_t SetReadPropValue(uint64_t handle, int32_t code, const char* value) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    object->properties[code] = Text(value);
    return 0;
}

// ---- Tables ----

char* GetInsertedTablePartElementName(uint64_t handle, int32_t part) {
    const ConversionObject* object = Conversion::Find(handle);
    if (!object) return nullptr;
    auto name = object->insertedParts.find(part);
    return name != object->insertedParts.end() ? StrDup(name->second) : nullptr;
}
void SetInsertedTablePartElementName(uint64_t handle, int32_t part, const char* name) {
    if (ConversionObject* object = Conversion::Find(handle))
        object->insertedParts[part] = Text(name);
}
constexpr auto SetTableRowUsed = UseTablePart;
constexpr auto SetTableCellUsed = UseTablePart;
constexpr auto RowInUse = IsTablePartUsed;
constexpr auto CellInUse = IsTablePartUsed;
int32_t AddTableRows(HostId document, HostId row, int32_t place, int32_t count) {
    return Services().AddRows(document, row, place, count);
}

int32_t SetTableScanOrder(uint64_t handle, const TableScanOrder* order) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    if (object->type != StructWriteObject::SwObjTable) return FailStruct(WrongObjectType);
    for (int32_t part : order->parts)
        if (part < 0 || part > StructTablePart::Footing) return FailStruct(InvalidRowScanOrder);
    object->scanOrder = *order;
    return 0;
}

// ---- Texts of the export ----

HostStructTextList GetCVTextList(uint64_t handle) {
    const ConversionObject* object = Conversion::Find(handle);
    if (!object || object->content.empty()) return {};
    auto* items = static_cast<HostStructTextItem*>(
        HostAllocateZeroed(object->content.size(), sizeof(HostStructTextItem)));
    if (!items) throw std::bad_alloc();
    uint32_t count = 0;
    for (const ConversionText& item : object->content) {
        items[count] = {.kind = item.kind, .text = nullptr};
        if (item.kind == numericReference)
            items[count].character = static_cast<uint8_t>(item.text[0]);
        else
            items[count].text = StrDup(item.text);
        ++count;
    }
    return {count, items};
}
int32_t SetCVTextList(uint64_t handle, const HostStructTextList* texts) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    object->content.clear();
    for (uint32_t i = 0; i < texts->count; ++i) {
        const HostStructTextItem& item = texts->items[i];
        const bool isNumber = item.kind == numericReference;
        object->content.push_back(
            {item.kind,
             isNumber ? std::string(1, static_cast<char>(item.character)) : Text(item.text)});
    }
    return 0;
}
void FreeCVTextList(HostStructTextList* texts) {
    for (uint32_t i = 0; i < texts->count; ++i)
        if (texts->items[i].kind != numericReference) HostFree(texts->items[i].text);
    HostFree(texts->items);
    *texts = {};
}

// ---- Settings ----

HostReadSettings GetReadSettings() {
    const Conversion* conversion = Conversion::Current(true);
    if (!conversion) return {};
    HostReadSettings settings = conversion->readSettings;
    settings.tableRulingStyle = StrDup(conversion->tableRulingStyle);
    return settings;
}
void SetReadSettings(const HostReadSettings* settings) {
    Conversion* conversion = Conversion::Current(true);
    if (!conversion) return;
    conversion->readSettings = *settings;
    conversion->tableRulingStyle = Text(settings->tableRulingStyle);
}
void FreeReadSettings(HostReadSettings* settings) {
    HostFree(settings->tableRulingStyle);
    *settings = {};
}

HostWriteSettings GetWriteSettings() {
    const Conversion* conversion = Conversion::Current(false);
    if (!conversion) return {};
    HostWriteSettings settings = conversion->writeSettings;
    settings.docTypeSysId = StrDup(conversion->docTypeSysId);
    settings.docTypePubId = StrDup(conversion->docTypePubId);
    return settings;
}
void SetWriteSettings(const HostWriteSettings* settings) {
    Conversion* conversion = Conversion::Current(false);
    if (!conversion) return;
    conversion->writeSettings = *settings;
    conversion->docTypeSysId = Text(settings->docTypeSysId);
    conversion->docTypePubId = Text(settings->docTypePubId);
}
void FreeWriteSettings(HostWriteSettings* settings) {
    HostFree(settings->docTypeSysId);
    HostFree(settings->docTypePubId);
    *settings = {};
}

// ---- What the client writes itself ----

int32_t IsExportingToXml() {
    return Conversion::Current(false) != nullptr;
}
void Write(int32_t context, const std::string& xml) {
    Conversion* conversion = Conversion::Current(false);
    if (!conversion) return void(FailStruct(CommandFailure));
    conversion->Write(context, xml);
}
void WriteDelimiter(int32_t context, int32_t delimiter) {
    Write(context, Text(GetDelimiterString(delimiter)));
}
void WriteReservedName(int32_t context, int32_t name) {
    Write(context, Text(GetReservedName(name)));
}
void WriteAttrSpec(int32_t context, const char* name, const char* value) {
    Write(context, ' ' + NameToXml(Text(name)) + "=\"" + ValueToXml(Text(value)) + '"');
}
// It may hold markup.
void WriteString(int32_t context, const char* text) {
    Write(context, HostConvertText(Text(text), TextEncoding(), HostEncoding::Utf8));
}
// The export looks at what was written when it ends, so it needs no word of it.
void NotifyStartTag(const char*) {}
void NotifyEndTag(const char*) {}
void NotifyGeneralEntityDef(const char* name) {
    if (Conversion* conversion = Conversion::Current(false))
        conversion->declarations.entities.push_back({.name = Text(name)});
}

int32_t ScanElement(HostId document, HostId element) {
    Conversion* conversion = Conversion::Current(false);
    if (!conversion || document != conversion->document) return FailStruct(NotCurrentDocObject);
    return conversion->Scan(element);
}

char* ConvertTextToUTF8(const char* text) {
    return StrDup(HostConvertText(Text(text), TextEncoding(), HostEncoding::Utf8));
}

// ---- The table ----

template <auto function>
struct Guarded;
// No exception crosses the border between host and client.
template <class Result, class... Parameters, Result (*function)(Parameters...)>
struct Guarded<function> {
    static Result Call(Parameters... parameters) {
        try {
            return function(parameters...);
        } catch (const std::bad_alloc&) {
            FailStruct(NotEnoughMemory);
            return Result();
        }
    }
};

using StructFunction = void (*)();

}  // namespace

HostStructAttributeList MakeAttributeRecords(const std::vector<ConversionAttribute>& attributes) {
    if (attributes.empty()) return {};
    auto* items = static_cast<HostStructAttribute*>(
        HostAllocateZeroed(attributes.size(), sizeof(HostStructAttribute)));
    if (!items) throw std::bad_alloc();
    for (size_t i = 0; i < attributes.size(); ++i) items[i] = ToExportRecord(attributes[i]);
    return {static_cast<uint32_t>(attributes.size()), items};
}
void FreeAttributeRecords(HostStructAttributeList& attributes) {
    FreeWriteCVAttrList(&attributes);
}

const void* StructFunctionTable() {
    static const auto table = [] {
        // Slots without a row are functions that no client calls.
        std::array<StructFunction, 269> made;
        made.fill(reinterpret_cast<StructFunction>(+[]() -> int64_t { return 0; }));
#define STRUCT_CALL(slot, result, name, ...)       \
    made[slot] = reinterpret_cast<StructFunction>( \
        Guarded<static_cast<result (*)(__VA_ARGS__)>(name)>::Call);
#include "hostkit/struct_rows.inc"
#undef STRUCT_CALL
        return made;
    }();
    return table.data();
}

}  // namespace framemaker
