// Elements: `value[index]`.
//
// On variables, references and script objects an index answers a reference that carries it as a
// key, like a member does.
#include "core/conversions.h"
#include "core/data_list.h"
#include "core/data_space.h"
#include "core/list_items.h"
#include "core/pointers.h"
#include "core/strings.h"
#include "core/text.h"
#include "core/type_table.h"
#include "core/utilities.h"
#include "engine/members/members.h"
#include "engine/members/value_members.h"
#include "engine/run/identifiers.h"

namespace {

DPKTSTR* Refuse(int32_t* error, int32_t status) {
    *error = status;
    return nullptr;
}

// ---- Texts and lists ----

DPKTSTR* GetCharacter(THRSTR* run, DPKTSTR* value, DPKTSTR* index, int32_t* error) {
    GrowingText& text = value->MeasuredText();
    int32_t position = 0;
    bool notAnElement = false;
    if (NormalizeListIndex(index, text.CountCharacters(), &position, &notAnElement) || notAnElement)
        return Refuse(error, Status::OutOfRange);
    const char* place = text.FindCharacter(position - 1);
    if (!place) return Refuse(error, Status::OutOfRange);
    return AdoptText(run, value, DupCharAt(place, 0, 1), error);
}

DPKTSTR* GetListItem(THRSTR* run, DPKTSTR* value, DPKTSTR* index, int32_t* error) {
    int32_t position = 0;
    bool notAnElement = false;
    if (NormalizeListIndex(index, static_cast<int32_t>(CountListItems(*value)), &position,
                           &notAnElement) ||
        notAnElement)
        return Refuse(error, Status::OutOfRange);
    DPKTSTR* item = value->IsReusable() ? value : AcquirePacket(run, error);
    if (item &&
        SetToListItem(item, *value, static_cast<uint32_t>(position - 1)) == Status::MemoryFailure)
        *error = Status::MemoryFailure;
    return item;
}

DPKTSTR* GetDataListItem(THRSTR* run, DPKTSTR* value, DPKTSTR* index, int32_t* error) {
    ZymDataList* list = value->value.list;
    int32_t position = 0;
    bool notAnElement = false;
    *error = NormalizeListIndex(index, list ? list->count : 0, &position, &notAnElement);
    EVarData* slot = *error || notAnElement ? nullptr : list->SlotAt(position);
    if (slot) return MakeResultOfSlot(run, value, slot, error);
    return MakeResultNull(run, nullptr);
}

// A field by its name or by its number.
DPKTSTR* GetFieldAt(THRSTR* run, DPKTSTR* value, DPKTSTR* index, int32_t* error) {
    EVar* field = nullptr;
    if (index && index->typeCode == DataType::String) {
        field = FindVarByName(value->value.record, index->value.text);
    } else if (index) {
        const SpentPacket number(
            ConvertPacketToType(run, DataType::Integer, index, error, ResultMode::Fresh));
        if (number.Get())
            field = FindVarByIndex(value->value.record, number.Get()->value.integer - 1);
    }
    return field ? MakeResultOfSlot(run, value, field, error) : MakeResultNull(run, nullptr);
}

// Everything else is a single element.
DPKTSTR* GetSingle(THRSTR* run, DPKTSTR* value, DPKTSTR* index, int32_t* error) {
    const SpentPacket number(
        ConvertPacketToType(run, DataType::Integer, index, error, ResultMode::Fresh));
    if (number.Get() && number.Get()->value.integer == 1) return value;
    return MakeResultInteger(run, value, 0);
}

// ---- Names, variables and references ----

DPKTSTR* GetOfName(THRSTR* run, DPKTSTR* value, DPKTSTR* index, int32_t* error) {
    PacketGuard resolved(ResolveIdentifier(run, value, error, true));
    if (!resolved || *error) return resolved.HandOver();
    DPKTSTR* element = GetValueElement(run, resolved.Get(), index, error);
    if (element == resolved.Get()) return resolved.HandOver();
    ReleaseDataPacket(resolved.Get());  // a variable keeps its own
    return element;
}

// Stores the index as a key of the reference, or of a copy where it is a variable's.
template <class Pointer, class Key>
DPKTSTR* SetKey(THRSTR* run, DPKTSTR* reference, Key Pointer::*key, DPKTSTR* index,
                int32_t* error) {
    DPKTSTR* result = CopyPacketIfBound(run, reference, error);
    if (!result) return nullptr;
    auto* pointer = static_cast<Pointer*>(result->value.pointer);
    *error = (pointer->*key).SetData(run, index);
    return result;
}

// In a list or text that stands in a slot, an element can be assigned.
DPKTSTR* GetOfReached(THRSTR* run, DPKTSTR* value, DPKTSTR* index, int32_t* error) {
    if (!value || *error) return value;
    if (value->IsBound() && (value->typeCode == DataType::String || IsHostList(value->typeCode)))
        value = MakeResultDataPacketReferenceTo(run, nullptr, value, error);
    return value ? GetValueElement(run, value, index, error) : nullptr;
}

DPKTSTR* GetOfFollowed(THRSTR* run, DPKTSTR* reference, DPKTSTR* index, int32_t* error) {
    return GetOfReached(run, DereferencePointer(run, reference, false, error), index, error);
}

DPKTSTR* GetOfObject(THRSTR* run, DPKTSTR* value, DPKTSTR* index, int32_t* error) {
    DPKTSTR* reference = MakeResultZymObjectReferenceTo(run, nullptr, value->Object(), error);
    return reference ? GetValueElement(run, reference, index, error) : nullptr;
}

DPKTSTR* GetOfVarReference(THRSTR* run, DPKTSTR* value, DPKTSTR* index, int32_t* error) {
    EVarData* slot = value->Slot();
    if (!slot) return Refuse(error, Status::InternalError);
    DPKTSTR* held = slot->GetData();
    if (!held) return nullptr;
    if (held->typeCode == DataType::ZymObject) return GetOfObject(run, held, index, error);
    if (!held->IsReference()) held = MakeResultDataPacketReferenceTo(run, value, held, error);
    return held ? GetValueElement(run, held, index, error) : nullptr;
}

DPKTSTR* GetOfPacketReference(THRSTR* run, DPKTSTR* value, DPKTSTR* index, int32_t* error) {
    E_DataPacketPointer* pointer = value->value.packetPointer;
    if (!pointer || !index) return Refuse(error, Status::InternalError);
    if (pointer->HasSecondIndexKey())
        return GetOfReached(run, FollowToElement(run, value, error), index, error);
    const bool isFirst = !pointer->HasPropertyKey() && !pointer->HasIndexKey();
    return isFirst ? SetKey(run, value, &E_DataPacketPointer::indexKey, index, error)
                   : SetKey(run, value, &E_DataPacketPointer::secondIndexKey, index, error);
}

DPKTSTR* GetOfFrameReference(THRSTR* run, DPKTSTR* value, DPKTSTR* index, int32_t* error) {
    E_FrameObjectPointer* pointer = value->value.framePointer;
    if (!pointer || !index) return Refuse(error, Status::InternalError);
    // An element's own member can be a list: Attributes[1].AttrValues[1].
    if (pointer->HasSecondIndexKey() || (pointer->HasIndexKey() && !pointer->HasPropertyKey()))
        return GetOfFollowed(run, value, index, error);
    return pointer->HasPropertyKey()
               ? SetKey(run, value, &E_FrameObjectPointer::secondIndexKey, index, error)
               : SetKey(run, value, &E_FrameObjectPointer::indexKey, index, error);
}

// Some objects stand for a value that takes the index in their place.
DPKTSTR* GetOfDataPointer(THRSTR* run, ObjectCall& object, DPKTSTR* index, int32_t* error) {
    DataPacket data;
    if (object->GetDataPointer(run, &data) || !data.packet) return Refuse(error, Status::NoIndex);
    return GetValueElement(run, data.packet, index, error);
}

DPKTSTR* GetOfObjectReference(THRSTR* run, DPKTSTR* value, DPKTSTR* index, int32_t* error) {
    E_ZymObjectPointer* pointer = value->value.objectPointer;
    if (!pointer || !index) return Refuse(error, Status::InternalError);
    if (pointer->HasIndexKey()) return GetOfFollowed(run, value, index, error);
    ObjectCall object{pointer->HasPropertyKey() ? nullptr : pointer->object.Get()};
    if (object && object->ExposesDataPointer()) return GetOfDataPointer(run, object, index, error);
    return SetKey(run, value, &E_ZymObjectPointer::indexKey, index, error);
}

using ElementGetter = DPKTSTR*(THRSTR* run, DPKTSTR* value, DPKTSTR* index, int32_t* error);
constexpr TypeTable<ElementGetter*> getters = {
    {DataType::String, GetCharacter},
    {DataType::DataList, GetDataListItem},
    {DataType::DataRecord, GetFieldAt},
    {DataType::VarName, GetOfName},
    {DataType::ZymObject, GetOfObject},
    {DataType::VarDataReference, GetOfVarReference},
    {DataType::DataPacketReference, GetOfPacketReference},
    {DataType::FrameObjectReference, GetOfFrameReference},
    {DataType::ZymObjectReference, GetOfObjectReference},
};

}  // namespace

DPKTSTR* GetValueElement(THRSTR* run, DPKTSTR* value, DPKTSTR* index, int32_t* error) {
    int32_t status = 0;
    DPKTSTR* element = nullptr;
    if (value && !MayFollow(*value)) {
        status = Status::InternalError;
    } else if (value) {
        value->DropDeadObject();
        ElementGetter* get = IsHostList(value->typeCode) ? GetListItem : getters[value->typeCode];
        element = (get ? get : GetSingle)(run, value, index, &status);
    }
    if (error) *error = status;
    return element;
}
