// Following references, and assigning through them.
//
// Each step may run script code: an object's property, an index that calls a function. So the
// reference at hand and the value that was reached are held meanwhile.
#include "core/documents.h"
#include "core/engine_services.h"
#include "core/pointers.h"
#include "core/result_packets.h"
#include "core/stack_guard.h"
#include "core/status.h"
#include "core/strings.h"
#include "hostkit/record_copies.h"

namespace {

// The count is for one call of DereferencePointer. Nineteen replacements still leave step 19 to
// see that the value is plain; after a twentieth, step 20 gives InternalError without looking at
// what was reached.
constexpr int MostSteps = 20;

// FollowPacket and ApplyKey call this from within a step of DereferencePointer. The count of steps
// begins anew there, so the depth of nesting is bounded by the stack check alone.
DPKTSTR* Follow(THRSTR* run, DPKTSTR* packet, bool followObjects, int32_t* error) {
    if (MayFollow(*packet)) return DereferencePointer(run, packet, followObjects, error);
    *error = Status::InternalError;
    return nullptr;
}

// A key for one use. A stored reference keeps its keys, a temporary one gives them up.
class Key {
  public:
    // The binding decides: with one, the key is read by GetData; without one, DetachData takes it
    // out of the slot. Callers make their keys before the calls that may run script code.
    Key(EVarData& slot, const DPKTSTR* reference)
        : packet_(reference->binding ? slot.GetData() : slot.DetachData()) {}
    DPKTSTR* Get() const { return packet_.Get(); }
    explicit operator bool() const { return packet_.Get() != nullptr; }

  private:
    SpentPacket packet_;
};

using Getter = DPKTSTR* (*)(THRSTR*, DPKTSTR*, DPKTSTR*, int32_t*);

// The member or element that a key names takes the place of the value.
void ApplyKey(THRSTR* run, PacketGuard& value, const Key& key, Getter get, bool followObjects,
              int32_t* error) {
    // With no key, no value or an earlier error this leaves everything as it is, so callers can
    // apply their keys in a row without testing between them.
    if (!key || !value || *error) return;
    DPKTSTR* part = get(run, value.Get(), key.Get(), error);
    // The part may itself be a reference and is followed before the next key sees it. After an
    // error it is kept unfollowed.
    value.Reset(part && !*error ? Follow(run, part, followObjects, error) : part);
}

DPKTSTR* FollowSlot(THRSTR* run, DPKTSTR* reference, int32_t* error) {
    EVarData* slot = reference->Slot();
    PacketGuard value(slot ? slot->GetData() : nullptr);
    ReleaseDataPacket(reference);
    // An empty slot and one that is gone read Null.
    return value ? value.HandOver() : MakeResultNull(run, nullptr, error);
}

DPKTSTR* FollowPacket(THRSTR* run, DPKTSTR* packet, bool followObjects, int32_t* error) {
    // Holds the packet to the end of the function, since the pointer and its keys are read through
    // it.
    const SpentPacket reference(packet);
    E_DataPacketPointer* pointer = packet->value.packetPointer;
    if (!pointer) return nullptr;
    const Key index(pointer->indexKey, packet);
    const Key name(pointer->propertyKey, packet);
    const Key second(pointer->secondIndexKey, packet);
    PacketGuard value(pointer->GetTarget());
    value.Reset(value ? Follow(run, value.Get(), followObjects, error)
                      : MakeResultNull(run, nullptr, error));
    // The order is index, property, second index: with the keys 2, Size and 3 the value becomes
    // its element 2, then the Size of that, then element 3 of the Size.
    ApplyKey(run, value, index, engineServices.getValueElement, followObjects, error);
    ApplyKey(run, value, name, engineServices.getValueProperty, followObjects, error);
    ApplyKey(run, value, second, engineServices.getValueElement, followObjects, error);
    return value.HandOver();
}

DPKTSTR* FollowFrameObject(THRSTR* run, DPKTSTR* packet, bool followObjects, int32_t* error) {
    const SpentPacket reference(packet);
    E_FrameObjectPointer* pointer = packet->value.framePointer;
    if (!pointer) return nullptr;
    const Key index(pointer->indexKey, packet);
    const Key name(pointer->propertyKey, packet);
    const Key second(pointer->secondIndexKey, packet);
    PacketGuard value(GetHostObjectPropertyPacket(run, pointer->hostId, pointer->property, error));
    ApplyKey(run, value, index, engineServices.getValueElement, followObjects, error);
    ApplyKey(run, value, name, engineServices.getValueProperty, followObjects, error);
    ApplyKey(run, value, second, engineServices.getValueElement, followObjects, error);
    return value.HandOver();
}

// An object that has no such index or member of its own may have a value that does.
DPKTSTR* ReadObject(THRSTR* run, ObjectCall& object, DPKTSTR* keyPacket, bool isIndex,
                    int32_t* error) {
    DataPacket key(keyPacket);
    DataPacket result;
    *error = isIndex ? object->GetValueByIndex(run, &key, &result)
                     : object->GetValueByProperty(run, &key, &result);
    if (!*error) return result.packet;
    // Only the answer that fits the kind of key leads on to the object's own value: NoIndex for an
    // index, InvalidProperty for a name. Any other error stays, and so does this one when
    // GetDataPointer fails.
    const int32_t hasNone = isIndex ? Status::NoIndex : Status::InvalidProperty;
    if (*error != hasNone || object->GetDataPointer(run, &result)) return nullptr;
    *error = 0;
    return (isIndex ? engineServices.getValueElement : engineServices.getValueProperty)(
        run, result.packet, key.packet, error);
}

DPKTSTR* FollowZymObject(THRSTR* run, DPKTSTR* packet, int32_t* error) {
    const SpentPacket reference(packet);
    E_ZymObjectPointer* pointer = packet->value.objectPointer;
    ObjectCall object{pointer ? pointer->object.Get() : nullptr};
    // A reference without a pointer is an InternalError, one whose object is gone reads Null.
    if (!object) {
        if (!pointer) *error = Status::InternalError;
        return pointer ? MakeResultNull(run, nullptr, error) : nullptr;
    }
    const Key index(pointer->indexKey, packet);
    const Key name(pointer->propertyKey, packet);
    if (!index && !name) return MakeResultZymObject(run, nullptr, pointer->object.Get(), error);
    // Here the name goes before the index, unlike in FollowPacket: with Items and 2 the object is
    // asked for Items, and element 2 is taken from the answer.
    PacketGuard value(ReadObject(run, object, name ? name.Get() : index.Get(), !name, error));
    if (name && index && value && !*error)
        value.Reset(engineServices.getValueElement(run, value.Get(), index.Get(), error));
    return value.HandOver();
}

// The value that an object stands for; the object itself when it stands for none.
DPKTSTR* FollowDefaultValue(THRSTR* run, DPKTSTR* packet) {
    ObjectCall object{packet->Object()};
    DataPacket result;
    // Giving back the same packet is what tells DereferencePointer to stop. An error from
    // GetDefaultValue is not passed on; the object then counts as the result.
    if (!object || object->GetDefaultValue(run, &result) || !result.packet) return packet;
    return result.packet;
}

}  // namespace

// Following a reference can nest, so it needs stack; a plain value passes even when little is
// left.
bool MayFollow(const DPKTSTR& value) {
    return !value.IsReference() || HasStackLeft();
}

// Replaces the packet until a step returns the same one, an error comes up or nothing is left.
// Each result goes through the switch again, so a name may lead to a slot and that to an object.
// An error can come with a packet that is not null.
DPKTSTR* DereferencePointer(THRSTR* run, DPKTSTR* packet, bool followObjects, int32_t* error) {
    int32_t status = 0;
    for (int step = 0; packet && !status; ++step) {
        if (step == MostSteps) {
            status = Status::InternalError;
            break;
        }
        DPKTSTR* next = packet;
        switch (packet->typeCode) {
            case DataType::ZymObject:
                if (followObjects) next = FollowDefaultValue(run, packet);
                break;
            case DataType::VarName:
                next = engineServices.resolveIdentifier(run, packet, &status, true);
                break;
            case DataType::VarDataReference:
                next = FollowSlot(run, packet, &status);
                break;
            case DataType::DataPacketReference:
                next = FollowPacket(run, packet, followObjects, &status);
                break;
            case DataType::FrameObjectReference:
                next = FollowFrameObject(run, packet, followObjects, &status);
                break;
            case DataType::ZymObjectReference:
                next = FollowZymObject(run, packet, &status);
                break;
        }
        if (next == packet) break;
        packet = next;
    }
    // The steps write to a local status, so that a caller may pass null for error.
    if (error) *error = status;
    return packet;
}

// ---- Assigning ----

namespace {

int32_t AssignToObject(THRSTR* run, DPKTSTR* designator, DPKTSTR* value, bool plainToOwner) {
    const SpentPacket target(designator);
    const SpentPacket spent(value);
    ObjectCall object{designator->Object()};
    if (!object) return Status::InternalError;
    DataPacket holder(value);
    const int32_t status = object->SetDefaultValue(run, &holder, plainToOwner);
    return status == ObjectHasNone ? Status::ReadOnly : status;
}

int32_t AssignToName(THRSTR* run, DPKTSTR* designator, DPKTSTR* value) {
    const PacketGuard held(value);
    int32_t error = 0;
    DPKTSTR* target = engineServices.resolveIdentifier(run, designator, &error, true);
    return target && !error ? AssignThroughPointer(run, target, value, true) : error;
}

int32_t AssignToPacket(THRSTR* run, DPKTSTR* designator, DPKTSTR* value) {
    const SpentPacket reference(designator);
    E_DataPacketPointer* pointer = designator->value.packetPointer;
    EVarData* slot = pointer ? pointer->GetSlot() : nullptr;
    const PacketGuard target(pointer ? pointer->GetTarget() : nullptr);
    // Either is enough to go on: an assignment without keys needs the slot, one with keys needs
    // the target.
    if (!slot && !target) return Status::InternalError;
    const Key index(pointer->indexKey, designator);
    const Key name(pointer->propertyKey, designator);
    const Key second(pointer->secondIndexKey, designator);
    // A loose value has nobody who would see the new one.
    if (!index && !name && !second) return slot ? slot->SetData(run, value) : 0;
    if (!target) return Status::InternalError;
    return engineServices.setValueProperty(run, target.Get(), value, index.Get(), name.Get(),
                                           second.Get());
}

// The text at a place and its properties are the document's: whoever assigns them leaves the place
// as it was.
bool IsSamePlace(uint32_t type, const DPKTSTR::Value& before, const DPKTSTR::Value& now) {
    switch (type) {
        case DataType::TextLoc:
            return before.textLoc == now.textLoc;
        case DataType::TextRange:
            return before.textRange == now.textRange;
        case DataType::ElementRange:
            return before.elementRange == now.elementRange;
    }
    return false;
}

// A part of a property is changed in a copy of its value, which is then written back whole.
int32_t AssignToFrameObject(THRSTR* run, DPKTSTR* designator, DPKTSTR* value) {
    const SpentPacket reference(designator);
    E_FrameObjectPointer* pointer = designator->value.framePointer;
    if (!pointer || !pointer->property) return Status::InternalError;
    const IdValue id = pointer->hostId;
    const HostPropertyRow* property = pointer->property;
    const Key index(pointer->indexKey, designator);
    const Key name(pointer->propertyKey, designator);
    const Key second(pointer->secondIndexKey, designator);
    if (!index && !name) return engineServices.setHostProperty(run, id, property, value);
    int32_t error = 0;
    const SpentPacket current(GetHostObjectPropertyPacket(run, id, property, &error));
    if (!current.Get()) return error;
    const uint32_t type = current.Get()->typeCode;
    const DPKTSTR::Value before = current.Get()->value;
    error = engineServices.setValueProperty(run, current.Get(), value, index.Get(), name.Get(),
                                            second.Get());
    // A TextRange that still equals its earlier value is not written back; one that was itself
    // changed is. An Id is not written back in either case.
    if (error || type == DataType::Id || IsSamePlace(type, before, current.Get()->value))
        return error;
    return engineServices.setHostProperty(run, id, property, current.Get());
}

int32_t AssignToZymObject(THRSTR* run, DPKTSTR* designator, DPKTSTR* value) {
    const SpentPacket reference(designator);
    const PacketGuard held(value);
    E_ZymObjectPointer* pointer = designator->value.objectPointer;
    if (!pointer) return Status::InternalError;
    ObjectCall object{pointer->object.Get()};
    // Assigning to an object that is gone does nothing and returns 0, while reading one gives
    // Null.
    if (!object) return 0;
    const Key index(pointer->indexKey, designator);
    const Key name(pointer->propertyKey, designator);
    // The index is the key only when it stands alone. With both, the name comes first and the
    // index is used on what it gives.
    DataPacket key(index && !name ? index.Get() : name.Get());
    if (name && index) {
        DataPacket result;
        int32_t error = object->GetValueByProperty(run, &key, &result);
        const PacketGuard member(result.packet);
        if (error || !member) return error;
        // With Items and 2, Items was read above and its element 2 becomes the new designator. If
        // that is a plain value, it needs a binding, or the result is ReadOnly.
        DPKTSTR* element = engineServices.getValueElement(run, member.Get(), index.Get(), &error);
        return error ? error : AssignThroughPointer(run, element, value, true);
    }
    // The value is given up here only on this path; the one above hands it to
    // AssignThroughPointer.
    const SpentPacket spent(value);
    DataPacket holder(value);
    return index ? object->SetValueByIndex(run, &key, &holder)
                 : object->SetValueByProperty(run, &key, &holder);
}

}  // namespace

// Sends the value to the place that the designator names, chosen by its kind. A null designator
// returns 0 and stores nothing. Names and elements of objects come back here with what they led
// to, so the stack is checked at each entry.
int32_t AssignThroughPointer(THRSTR* run, DPKTSTR* designator, DPKTSTR* value, bool plainToOwner) {
    if (!designator) return 0;
    if (!MayFollow(*designator)) {
        const SpentPacket reference(designator);
        const SpentPacket spent(value);
        return Status::InternalError;
    }
    switch (designator->typeCode) {
        case DataType::ZymObject:
            return AssignToObject(run, designator, value, plainToOwner);
        case DataType::VarName:
            return AssignToName(run, designator, value);
        case DataType::VarDataReference: {
            const SpentPacket reference(designator);
            EVarData* slot = designator->Slot();
            return slot ? slot->SetData(run, value) : Status::InternalError;
        }
        case DataType::DataPacketReference:
            return AssignToPacket(run, designator, value);
        case DataType::FrameObjectReference:
            return AssignToFrameObject(run, designator, value);
        case DataType::ZymObjectReference:
            return AssignToZymObject(run, designator, value);
    }
    // A plain value names no place itself. With plainToOwner the slot that it is bound to takes
    // the new value, and without a binding it is ReadOnly.
    if (!plainToOwner) return Status::InvalidDataType;
    EVarData* slot = designator->binding;
    return slot ? slot->SetData(run, value) : Status::ReadOnly;
}

// Assigns through a pointer when the key is the pointer keyword. An index is OutOfRange, another
// key InvalidProperty, and a missing key or a value that is no pointer returns 0 with nothing
// stored.
int32_t SetPointerValueProperty(THRSTR* run, DPKTSTR* pointer, DPKTSTR* propertyKey, DPKTSTR* index,
                                DPKTSTR* value) {
    if (index) return Status::OutOfRange;
    if (!propertyKey) return 0;
    if (!engineServices.isPointerKeyword(propertyKey)) return Status::InvalidProperty;
    switch (pointer->typeCode) {
        case DataType::VarDataPointer:
        case DataType::DataPacketPointer:
        case DataType::FrameObjectPointer:
        case DataType::ZymObjectPointer:
            break;
        default:
            return 0;
    }
    int32_t error = 0;
    // The type code is changed below, so a pointer that a variable holds must be copied first;
    // otherwise the variable would hold a reference from then on.
    DPKTSTR* reference = CopyPacketIfBound(run, pointer, &error);
    if (!reference) return error;
    ++reference->typeCode;  // the odd code next to a pointer's is its reference
    return AssignThroughPointer(run, reference, value, true);
}

// ---- Properties of FrameMaker's objects ----

namespace {

// The document part of an object that was read from a property. Menu items name the menu there that
// they were reached from, so that a walk from item to item knows it.
uint32_t DocumentOfRead(uint32_t object, IdValue from, const HostPropertyRow* property) {
    if (IsDocumentOrBook(object)) return object;
    const HostObjectType type = HostTypeOf(object);
    if (type != ObjectType::Menu && type != ObjectType::Command &&
        type != ObjectType::MenuItemSeparator)
        return DocumentOf(from);
    const char* name = engineServices.hostPropertyName(property);
    const bool isNeighbour =
        StrEqualNoCase(name, "NextMenuItemInMenu") || StrEqualNoCase(name, "PrevMenuItemInMenu");
    // From the menu M, a property that leads to item A gives {M, A}. NextMenuItemInMenu of {M, A}
    // keeps M and gives {M, B}; with from.object it would be {A, B}, and the menu would be lost.
    return isNeighbour && !IsDocumentOrBook(from.object) ? from.document : from.object;
}

}  // namespace

DPKTSTR* GetHostObjectPropertyPacket(THRSTR* run, IdValue id, const HostPropertyRow* property,
                                     int32_t* error) {
    if (error) *error = 0;
    const uint32_t document = DocumentOf(id);
    if (!property)
        return MakeResultId(run, nullptr, {document, id.object}, error, ResultMode::Fresh);
    HostTypedValue value{};
    // A failed read returns null and leaves error at 0, so callers test the packet too.
    if (engineServices.readHostProperty(run, id, property, &value)) return nullptr;
    if (value.type == DataType::Id) {
        const IdValue object{DocumentOfRead(value.object, id, property), value.object};
        return MakeResultId(run, nullptr, object, error, ResultMode::Fresh);
    }
    DPKTSTR* packet =
        MakeResultFromHostValue(run, nullptr, document, &value, error, ResultMode::Fresh);
    // The record is freed only after the packet has been made from it.
    FreeRecord(value);
    return packet;
}
