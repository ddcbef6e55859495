// The setters of cells. Each names the type and the field; the rest is "free, then store".
#include "core/conversions.h"
#include "core/data_list.h"
#include "core/data_space.h"
#include "core/packet.h"
#include "core/pointers.h"
#include "core/result_packets.h"
#include "core/shared_script.h"
#include "core/status.h"
#include "core/strings.h"
#include "core/value_copies.h"
#include "core/zym_object.h"

using Value = DPKTSTR::Value;

// The copy is made before the old value goes, since the source may be a part of it.
template <class Content>
int32_t DPKTSTR::StoreCopy(uint32_t type, Content Value::*field, const Content* source) {
    // The old value goes even when there is nothing to copy, so after an error the cell reads Null
    // and not its former content.
    if (!source) {
        SetNull();
        return Status::WrongDataType;
    }
    Content copy = *source;
    // Up to here the copy shares its pointers with the source; this call replaces them with memory
    // of its own and tells whether all of it could be had.
    const bool complete = MakeOwnCopy(copy);
    // An incomplete copy is stored too. The cell then owns the parts that were made, and SetNull
    // below frees them through the type's own free function.
    Store(type, field, copy, Owning);
    if (complete) return 0;
    SetNull();
    return Status::MemoryFailure;
}

template <class Content>
int32_t DPKTSTR::StoreAdopted(uint32_t type, Content Value::*field, const Content* source) {
    // Only the outer record is copied, so what it points to now belongs to the cell and the caller
    // must not free it. It must not be part of this cell's present value either, because Store
    // frees that first.
    if (source) return Store(type, field, *source, Owning);
    SetNull();
    return Status::WrongDataType;
}

// ---- Texts ----

int32_t DPKTSTR::SetString(const char* text) {
    // The address of the parameter is never null, so a null text does not end in WrongDataType as
    // a null list does. The cast only fits the field's type; the caller's text is not written to.
    return StoreCopy(DataType::String, &Value::text, const_cast<char* const*>(&text));
}
int32_t DPKTSTR::AdoptString(char* text) {
    // The pointer is stored as it is, null included. Store also drops the Growing bit, so
    // MeasuredText measures the new text afresh and does not use the old length.
    return Store(DataType::String, &Value::text, text, Owning);
}
int32_t DPKTSTR::SetVarName(const char* text) {
    // The number stays open until GetNameId first asks for it and keeps it in the cell. Names that
    // are never looked up are not interned.
    const NameValue name{const_cast<char*>(text), NoName};
    return StoreCopy(DataType::VarName, &Value::name, &name);
}
int32_t DPKTSTR::AdoptVarName(char* text) {
    return Store(DataType::VarName, &Value::name, NameValue{text, NoName}, Owning);
}
int32_t DPKTSTR::SetLibVar(const char* path) {
    // The record borrows the caller's path for the length of this call; StoreCopy gives the cell
    // its own text.
    const LibVarValue library{const_cast<char*>(path), 0};
    return StoreCopy(DataType::LibVar, &Value::library, &library);
}
int32_t DPKTSTR::AdoptLibVar(char* path) {
    return Store(DataType::LibVar, &Value::library, LibVarValue{path, 0}, Owning);
}

// ---- Places and fonts ----

int32_t DPKTSTR::SetId(IdValue id) {
    // Ids, points, locations, ranges and fonts are stored without Owning, so the next setter
    // overwrites them and does not call FreeValue.
    return Store(DataType::Id, &Value::id, id);
}
int32_t DPKTSTR::SetPoint(HostPoint point) {
    return Store(DataType::Point, &Value::point, point);
}
int32_t DPKTSTR::SetTextLoc(const TextLocValue& location) {
    // Store takes its content by value, so the copy exists before the old value is freed. The
    // reference may therefore lead into this very cell.
    return Store(DataType::TextLoc, &Value::textLoc, location);
}
int32_t DPKTSTR::SetTextRange(const TextRangeValue& range) {
    return Store(DataType::TextRange, &Value::textRange, range);
}
int32_t DPKTSTR::SetElementLoc(const ElementLocValue& location) {
    return Store(DataType::ElementLoc, &Value::elementLoc, location);
}
int32_t DPKTSTR::SetElementRange(const ElementRangeValue& range) {
    return Store(DataType::ElementRange, &Value::elementRange, range);
}
int32_t DPKTSTR::SetFont(const HostFont& font) {
    return Store(DataType::Font, &Value::font, font);
}
int32_t DPKTSTR::SetCombinedFont(uint32_t document, const HostCombinedFont& font) {
    // Puts the document and the font into one record, so that both arrive in the cell with a
    // single store.
    return SetCombinedFontRecord({document, font});
}
int32_t DPKTSTR::SetCombinedFontRecord(const CombinedFontValue& font) {
    return Store(DataType::CombinedFont, &Value::combinedFont, font);
}
int32_t DPKTSTR::SetElementCatalogEntry(uint32_t document, const HostElementCatalogEntry& entry) {
    return SetElementCatalogEntryRecord({document, entry});
}
int32_t DPKTSTR::SetElementCatalogEntryRecord(const ElementCatalogEntryValue& entry) {
    return Store(DataType::ElementCatalogEntry, &Value::catalogEntry, entry);
}

// ---- Lists and records of the host ----

int32_t DPKTSTR::SetTab(const HostTab& tab) {
    // A tab is marked as owning, unlike the points and fonts above, and so needs a deep copy.
    // Coming from a reference, the address is never null.
    return StoreCopy(DataType::Tab, &Value::tab, &tab);
}
int32_t DPKTSTR::SetInts(const HostIntList* list) {
    // The pattern of all the lists below: Set leaves the caller's list alone and stores a deep
    // copy, and a null list makes the cell Null with WrongDataType.
    return StoreCopy(DataType::Ints, &Value::ints, list);
}
int32_t DPKTSTR::AdoptInts(HostIntList* list) {
    // The cell takes the elements, not the list record itself, which may stand on the caller's
    // stack. That record is not emptied, so the caller has to forget its pointers without freeing
    // them.
    return StoreAdopted(DataType::Ints, &Value::ints, list);
}
int32_t DPKTSTR::SetMetrics(const HostMetricList* list) {
    return StoreCopy(DataType::Metrics, &Value::metrics, list);
}
int32_t DPKTSTR::AdoptMetrics(HostMetricList* list) {
    return StoreAdopted(DataType::Metrics, &Value::metrics, list);
}
int32_t DPKTSTR::SetStrings(const HostStringList* list) {
    return StoreCopy(DataType::Strings, &Value::strings, list);
}
int32_t DPKTSTR::AdoptStrings(HostStringList* list) {
    return StoreAdopted(DataType::Strings, &Value::strings, list);
}
int32_t DPKTSTR::SetPoints(const HostPointList* list) {
    return StoreCopy(DataType::Points, &Value::points, list);
}
int32_t DPKTSTR::AdoptPoints(HostPointList* list) {
    return StoreAdopted(DataType::Points, &Value::points, list);
}
int32_t DPKTSTR::SetTabs(const HostTabList* list) {
    return StoreCopy(DataType::Tabs, &Value::tabs, list);
}
int32_t DPKTSTR::AdoptTabs(HostTabList* list) {
    return StoreAdopted(DataType::Tabs, &Value::tabs, list);
}
int32_t DPKTSTR::SetUInts(const HostUIntList* list) {
    return StoreCopy(DataType::UInts, &Value::uints, list);
}
int32_t DPKTSTR::AdoptUInts(HostUIntList* list) {
    return StoreAdopted(DataType::UInts, &Value::uints, list);
}
int32_t DPKTSTR::SetUBytes(const HostByteList* list) {
    return StoreCopy(DataType::UBytes, &Value::bytes, list);
}
int32_t DPKTSTR::AdoptUBytes(HostByteList* list) {
    return StoreAdopted(DataType::UBytes, &Value::bytes, list);
}
int32_t DPKTSTR::SetFontList(const HostFontList* list) {
    return StoreCopy(DataType::FontList, &Value::fonts, list);
}
int32_t DPKTSTR::AdoptFontList(HostFontList* list) {
    return StoreAdopted(DataType::FontList, &Value::fonts, list);
}
int32_t DPKTSTR::SetAttribute(const HostAttribute* attribute) {
    return StoreCopy(DataType::Attribute, &Value::attribute, attribute);
}
int32_t DPKTSTR::SetAttributes(const HostAttributeList* list) {
    return StoreCopy(DataType::Attributes, &Value::attributes, list);
}
int32_t DPKTSTR::AdoptAttributes(HostAttributeList* list) {
    return StoreAdopted(DataType::Attributes, &Value::attributes, list);
}
int32_t DPKTSTR::SetAttributeEx(const HostAttributeEx* attribute) {
    return StoreCopy(DataType::AttributeEx, &Value::attributeEx, attribute);
}
int32_t DPKTSTR::SetAttributesEx(const HostAttributeExList* list) {
    return StoreCopy(DataType::AttributesEx, &Value::attributesEx, list);
}
int32_t DPKTSTR::AdoptAttributesEx(HostAttributeExList* list) {
    return StoreAdopted(DataType::AttributesEx, &Value::attributesEx, list);
}
int32_t DPKTSTR::SetAttributeDef(const HostAttributeDef* definition) {
    // The cell holds a definition by pointer, so the copy is a new object and not a record inside
    // the union. It is made before the old value goes, as in StoreCopy.
    HostAttributeDef* copy = CopyHostAttributeDef(definition);
    if (!copy) {
        SetNull();
        // Two causes lead to a null copy, and the argument tells them apart: a definition that was
        // given means that memory ran out, none means a wrong call.
        return definition ? Status::MemoryFailure : Status::WrongDataType;
    }
    return Store(DataType::AttributeDef, &Value::attributeDef, copy, Owning);
}
int32_t DPKTSTR::SetAttributeDefs(const HostAttributeDefList* list) {
    return StoreCopy(DataType::AttributeDefs, &Value::attributeDefs, list);
}
int32_t DPKTSTR::AdoptAttributeDefs(HostAttributeDefList* list) {
    return StoreAdopted(DataType::AttributeDefs, &Value::attributeDefs, list);
}

// ---- Records that know their document ----

int32_t DPKTSTR::SetProperty(uint32_t document, const HostPropVal* property) {
    // The property is read here, before the null check in StoreCopy, so it must not be null. The
    // record is a shallow wrapper; the deep copy happens when it is stored.
    const PropertyValue record{document, *property};
    return SetPropertyRecord(&record);
}
int32_t DPKTSTR::AdoptProperty(uint32_t document, HostPropVal* property) {
    // The wrapper on the stack ends with this call and frees nothing, while the contents of the
    // property live on in the cell. Here too the property must not be null.
    PropertyValue record{document, *property};
    return AdoptPropertyRecord(&record);
}
int32_t DPKTSTR::SetPropertyRecord(const PropertyValue* property) {
    return StoreCopy(DataType::Property, &Value::property, property);
}
int32_t DPKTSTR::AdoptPropertyRecord(PropertyValue* property) {
    return StoreAdopted(DataType::Property, &Value::property, property);
}
int32_t DPKTSTR::SetPropertyList(uint32_t document, const HostPropValList* list) {
    // As with a single property, the list is read at once and must not be null, whereas
    // SetPropertyListRecord answers a null record with WrongDataType.
    const PropertyListValue record{document, *list};
    return SetPropertyListRecord(&record);
}
int32_t DPKTSTR::AdoptPropertyList(uint32_t document, HostPropValList* list) {
    PropertyListValue record{document, *list};
    return AdoptPropertyListRecord(&record);
}
int32_t DPKTSTR::SetPropertyListRecord(const PropertyListValue* list) {
    return StoreCopy(DataType::PropertyList, &Value::propertyList, list);
}
int32_t DPKTSTR::AdoptPropertyListRecord(PropertyListValue* list) {
    return StoreAdopted(DataType::PropertyList, &Value::propertyList, list);
}
int32_t DPKTSTR::SetTextItem(uint32_t document, const HostTextItem* item) {
    // The document is stored beside the item because the host's item is passed without it.
    const TextItemValue record{document, *item};
    return SetTextItemRecord(&record);
}
int32_t DPKTSTR::SetTextItemRecord(const TextItemValue* item) {
    return StoreCopy(DataType::TextItem, &Value::textItem, item);
}
int32_t DPKTSTR::SetTextItemListRecord(const TextItemListValue* list) {
    return StoreCopy(DataType::TextItemList, &Value::textItems, list);
}
int32_t DPKTSTR::AdoptTextItemListRecord(TextItemListValue* list) {
    return StoreAdopted(DataType::TextItemList, &Value::textItems, list);
}
int32_t DPKTSTR::SetCombinedFontListRecord(const CombinedFontListValue* list) {
    return StoreCopy(DataType::CombinedFontList, &Value::combinedFonts, list);
}
int32_t DPKTSTR::AdoptCombinedFontListRecord(CombinedFontListValue* list) {
    return StoreAdopted(DataType::CombinedFontList, &Value::combinedFonts, list);
}
int32_t DPKTSTR::SetElementCatalog(const ElementCatalogValue* catalog) {
    return StoreCopy(DataType::ElementCatalog, &Value::elementCatalog, catalog);
}

// ---- Records, lists and handles of the engine ----

int32_t DPKTSTR::SetDataRecord(const ZymDataRecord* record) {
    // The clone is complete before AdoptDataRecord frees the old value, so the record may be one
    // that this cell owns or contains.
    ZymDataRecord* copy = record ? record->Clone() : nullptr;
    if (copy) return AdoptDataRecord(copy);
    SetNull();
    return record ? Status::MemoryFailure : Status::WrongDataType;
}
int32_t DPKTSTR::AdoptDataRecord(ZymDataRecord* record) {
    // The field is itself a pointer, so StoreAdopted needs the address of a pointer. That address
    // is never null, hence the test: a null record becomes a null source and ends as Null with
    // WrongDataType, not as a DataRecord without a record.
    return StoreAdopted(DataType::DataRecord, &Value::record, record ? &record : nullptr);
}
int32_t DPKTSTR::SetDataList(const ZymDataList* list) {
    // If the cell holds list A and the argument is a list B inside A, B is cloned first, then A
    // goes together with B, and the clone takes their place.
    ZymDataList* copy = list ? list->Clone() : nullptr;
    if (copy) return AdoptDataList(copy);
    SetNull();
    return list ? Status::MemoryFailure : Status::WrongDataType;
}
int32_t DPKTSTR::AdoptDataList(ZymDataList* list) {
    return StoreAdopted(DataType::DataList, &Value::list, list ? &list : nullptr);
}
int32_t DPKTSTR::SetStructReadObject(uint64_t handle) {
    // Just the number is kept, without Owning, so replacing the value does nothing to what the
    // handle stands for.
    return Store(DataType::StructReadObject, &Value::handle, handle);
}
int32_t DPKTSTR::SetStructWriteObject(uint64_t handle) {
    return Store(DataType::StructWriteObject, &Value::handle, handle);
}

// ---- Scripts and procedures ----

static LinkRecord* HoldScriptLink(ZymScript* script) {
    // Null can mean that no script was given or that its link could not be made. AdoptScriptVar
    // compares the result with the script to tell which.
    return script ? SharedScript::Of(script)->HoldLink() : nullptr;
}

int32_t DPKTSTR::SetScriptVar(const char* path, ZymScript* script, uint32_t kind) {
    auto* copy = const_cast<char*>(path);
    // The path may belong to the cell's old value, so it is copied before AdoptScriptVar frees
    // that.
    const bool complete = MakeOwnCopy(copy);
    // The path is handed over even if its copy failed, so the cell ends as a ScriptVar and not as
    // Null; the failure shows only in the answer.
    AdoptScriptVar(copy, script, kind);
    return complete ? 0 : Status::MemoryFailure;
}
int32_t DPKTSTR::AdoptScriptVar(char* path, ZymScript* script, uint32_t kind) {
    // The link is taken before Store frees the old value. If that value had the last hold on the
    // same script, the other order could lose the script in between.
    const ScriptVarValue record{kind, HoldScriptLink(script), path};
    // Some kinds keep the script itself alive and not just a link to it. Their extra hold is also
    // taken before the old value goes, and only when there is a link.
    if (record.script && record.OwnsScript()) SharedScript::Of(script)->Hold();
    Store(DataType::ScriptVar, &Value::script, record, Owning);
    // No script is a valid argument and answers 0. A script without a link is a failure, though
    // the cell already has its new type and path.
    return script && !record.script ? Status::MemoryFailure : 0;
}
int32_t DPKTSTR::SetSubVar(ZymObjectInterface* object, const char* subName, DPKTSTR* methodData) {
    SubVarValue sub{};
    sub.subName = const_cast<char*>(subName);
    bool complete = MakeOwnCopy(sub.subName);
    // Object and method data are secured before the store, since either may depend on the value
    // that is about to be freed.
    sub.object = HoldObject(object);
    // The duplicate is a loose cell of its own, even when the original belongs to a slot. Without
    // the hold the next collection would recycle it while this value still points to it.
    sub.methodData = PacketGuard::Hold(DuplicateDataPacket(methodData));
    Store(DataType::SubVar, &Value::sub, sub, Owning);
    // A part counts as missing only if it was asked for: with an object and no method data, a null
    // methodData is fine but a null object link is a failure. The cell remains a SubVar either
    // way.
    complete = complete && (sub.object || !object) && (sub.methodData || !methodData);
    return complete ? 0 : Status::MemoryFailure;
}
int32_t DPKTSTR::SetSubVarByName(const char* scriptName, const char* subName, ZymScript* script,
                                 ZymProc* procedure) {
    auto* ownScriptName = const_cast<char*>(scriptName);
    auto* ownSubName = const_cast<char*>(subName);
    bool complete = MakeOwnCopy(ownScriptName);
    // The copy has to stand first in the condition, so that it runs even after the first one
    // failed. Otherwise ownSubName would still be the caller's text, and the cell would later free
    // memory that is not its own.
    complete = MakeOwnCopy(ownSubName) && complete;
    AdoptSubVarByName(ownScriptName, ownSubName, script, procedure);
    return complete ? 0 : Status::MemoryFailure;
}
int32_t DPKTSTR::AdoptSubVarByName(char* scriptName, char* subName, ZymScript* script,
                                   ZymProc* procedure) {
    SubVarValue sub{};
    sub.scriptName = scriptName;
    sub.subName = subName;
    sub.script = HoldScriptLink(script);
    // The procedure is kept as a bare pointer, while the script goes through a link that Script()
    // can follow.
    sub.procedure = procedure;
    return Store(DataType::SubVar, &Value::sub, sub, Owning);
}

// ---- Pointers and references ----

int32_t DPKTSTR::StoreSlot(uint32_t type, EVarData* slot) {
    // A pointer to nothing keeps its pointer type and carries an empty record; this is no error.
    if (!slot) return Store(type, &Value::slot, SlotValue{}, Owning);
    // The value links the slot and, if there is one, also the object that contains it. Both links
    // are made before the old value goes, because that value may be what keeps them.
    const SlotValue link{slot->HoldLink(), HoldObject(slot->container)};
    Store(type, &Value::slot, link, Owning);
    // A slot outside any object has no container, and its null link is as expected. With a
    // container the same null means that the link could not be made.
    return link.target && (link.container || !slot->container) ? 0 : Status::MemoryFailure;
}
int32_t DPKTSTR::SetVarDataPointer(EVarData* slot) {
    return StoreSlot(DataType::VarDataPointer, slot);
}
int32_t DPKTSTR::SetVarDataReference(EVarData* slot) {
    return StoreSlot(DataType::VarDataReference, slot);
}

// Copy mode clones the pointer object, every other mode takes it.
template <class Pointer>
int32_t DPKTSTR::StorePointer(uint32_t type, Pointer* Value::*field, Pointer* pointer,
                              uint32_t mode) {
    // Null is stored as it is in every mode. A pointer object that is taken over must not be the
    // one this cell already owns, because Store frees the old one before the new one stands.
    if (!pointer || mode != ResultMode::Fresh) return Store(type, field, pointer, Owning);
    Pointer* copy = pointer->Clone();
    // After a failed clone the cell keeps the requested type with a null pointer inside, which
    // Object() checks for before it follows a script object pointer.
    Store(type, field, copy, Owning);
    return copy ? 0 : Status::MemoryFailure;
}
int32_t DPKTSTR::SetDataPacketPointer(E_DataPacketPointer* pointer, uint32_t mode) {
    return StorePointer(DataType::DataPacketPointer, &Value::packetPointer, pointer, mode);
}
int32_t DPKTSTR::SetDataPacketReference(E_DataPacketPointer* pointer, uint32_t mode) {
    // Pointer and reference share the field and differ in the type code alone. Of a pair such as
    // 204 and 205 the odd one is the reference, which is how IsReference knows it.
    return StorePointer(DataType::DataPacketReference, &Value::packetPointer, pointer, mode);
}
int32_t DPKTSTR::SetFrameObjectPointer(E_FrameObjectPointer* pointer, uint32_t mode) {
    return StorePointer(DataType::FrameObjectPointer, &Value::framePointer, pointer, mode);
}
int32_t DPKTSTR::SetFrameObjectReference(E_FrameObjectPointer* pointer, uint32_t mode) {
    return StorePointer(DataType::FrameObjectReference, &Value::framePointer, pointer, mode);
}
int32_t DPKTSTR::SetZymObjectPointer(E_ZymObjectPointer* pointer, uint32_t mode) {
    return StorePointer(DataType::ZymObjectPointer, &Value::objectPointer, pointer, mode);
}
int32_t DPKTSTR::SetZymObjectReference(E_ZymObjectPointer* pointer, uint32_t mode) {
    return StorePointer(DataType::ZymObjectReference, &Value::objectPointer, pointer, mode);
}

int32_t DPKTSTR::StoreTarget(uint32_t type, DPKTSTR* target) {
    auto* pointer = new (std::nothrow) E_DataPacketPointer;
    // The target is set while the old value still stands, as the target may depend on it. The
    // pointer object is stored whatever the status, so that the cell owns it and frees it later.
    const int32_t status = pointer ? pointer->SetTarget(target) : Status::MemoryFailure;
    Store(type, &Value::packetPointer, pointer, Owning);
    return status;
}
int32_t DPKTSTR::StoreTarget(uint32_t type, IdValue id, const HostPropertyRow* property) {
    auto* pointer = new (std::nothrow) E_FrameObjectPointer;
    if (pointer) {
        pointer->hostId = id;
        // The row is kept by address and not copied, so it has to outlive the pointer object.
        pointer->property = property;
    }
    Store(type, &Value::framePointer, pointer, Owning);
    return pointer ? 0 : Status::MemoryFailure;
}
int32_t DPKTSTR::StoreTarget(uint32_t type, ZymObjectInterface* object) {
    auto* pointer = new (std::nothrow) E_ZymObjectPointer;
    if (pointer) pointer->object = ObjectReference(object);
    Store(type, &Value::objectPointer, pointer, Owning);
    // The pointer object can exist although its reference to the script object could not be made,
    // so both are tested. Reading it after the store is fine, since the cell now owns it.
    return pointer && pointer->object.Holds(object) ? 0 : Status::MemoryFailure;
}
int32_t DPKTSTR::MakeDataPacketPointerTo(DPKTSTR* target) {
    return StoreTarget(DataType::DataPacketPointer, target);
}
int32_t DPKTSTR::MakeDataPacketReferenceTo(DPKTSTR* target) {
    return StoreTarget(DataType::DataPacketReference, target);
}
int32_t DPKTSTR::MakeFrameObjectPointerTo(IdValue id, const HostPropertyRow* property) {
    return StoreTarget(DataType::FrameObjectPointer, id, property);
}
int32_t DPKTSTR::MakeFrameObjectReferenceTo(IdValue id, const HostPropertyRow* property) {
    return StoreTarget(DataType::FrameObjectReference, id, property);
}
int32_t DPKTSTR::MakeZymObjectPointerTo(ZymObjectInterface* object) {
    return StoreTarget(DataType::ZymObjectPointer, object);
}
int32_t DPKTSTR::MakeZymObjectReferenceTo(ZymObjectInterface* object) {
    return StoreTarget(DataType::ZymObjectReference, object);
}

// ---- Script objects ----

int32_t DPKTSTR::AttachZymObject(ZymObjectInterface* object) {
    // The new hold comes before the old one is dropped. When a cell is given the object it already
    // has, the count thus never touches zero in between.
    LinkRecord* link = HoldObject(object);
    Store(DataType::ZymObject, &Value::object, link, Owning);
    // A null object gives a ZymObject cell that refers to nothing, and the answer is 0.
    return object && !link ? Status::MemoryFailure : 0;
}
int32_t DPKTSTR::SetZymObject(ZymObjectInterface* object, uint32_t mode) {
    int32_t error = 0;
    // Only Fresh gives the cell an object of its own; in other modes it shares the given one, and
    // changes show on both sides.
    if (object && mode == ResultMode::Fresh) object = object->CopyObject(&error);
    const int32_t status = AttachZymObject(object);
    // The error of the copy goes first: if the copy came back null, attaching it would succeed
    // with 0 and hide the failure.
    return error ? error : status;
}

// ---- Values of the host ----

int32_t DPKTSTR::SetFromHostValue(uint32_t document, const HostTypedValue* host) {
    // The host's type codes are the cell's own, so they are compared directly. Lists and texts go
    // through the Set... setters, which leaves the host's value with the caller.
    switch (host->type) {
        case DataType::Integer:
            return SetInteger(host->integer);
        case DataType::Metric:
            return SetMetric(host->metric);
        case DataType::String:
            return SetString(host->text);
        case DataType::Id:
            // The host names an object without its document, so the document is added here and in
            // the locations, ranges and catalogs below. GetPacketDocumentId reads it back from
            // several of these types.
            return SetId({document, host->object});
        case DataType::Metrics:
            return SetMetrics(&host->metrics);
        case DataType::Strings:
            return SetStrings(&host->strings);
        case DataType::Points:
            return SetPoints(&host->points);
        case DataType::Tabs:
            return SetTabs(&host->tabs);
        case DataType::TextLoc:
            return SetTextLoc({document, host->location.object, host->location.offset});
        case DataType::TextRange:
            // The document is stored once for both ends, so a range cannot span two documents.
            return SetTextRange({document, host->range.begin.object, host->range.begin.offset,
                                 host->range.end.object, host->range.end.offset});
        case DataType::ElementCatalog: {
            const ElementCatalogValue catalog{document, host->elementCatalog};
            return SetElementCatalog(&catalog);
        }
        case DataType::Ints:
            return SetInts(&host->ints);
        case DataType::UBytes:
            return SetUBytes(&host->bytes);
        case DataType::UInts:
            return SetUInts(&host->uints);
        case DataType::AttributeDefs:
            return SetAttributeDefs(&host->attributeDefs);
        case DataType::Attributes:
            return SetAttributes(&host->attributes);
        case DataType::AttributesEx:
            return SetAttributesEx(&host->attributesEx);
        case DataType::ElementRange: {
            // The range comes by pointer, and a missing one makes the cell Null with the answer 0.
            if (!host->elementRange) return SetNull();
            const auto& [begin, end] = *host->elementRange;
            // Both ends are laid out flat, each as parent, child and offset, with the beginning
            // first.
            return SetElementRange({document, begin.parent, begin.child, begin.offset, end.parent,
                                    end.child, end.offset});
        }
    }
    // A type without a case also ends as Null with 0, so the caller has to look at the cell and
    // not at the status to notice it.
    return SetNull();
}
