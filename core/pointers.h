// Pointer values: values that designate another value, possibly refined by an index, a property and
// a second index. Even type codes are pointers, which a script follows with the member P; the odd
// code next to each is a reference, which the engine follows by itself wherever a value is read
// (`DereferencePointer`) and assigns through wherever one is stored (`AssignThroughPointer`).
#pragma once

#include "core/engine_services.h"
#include "core/var_data.h"
#include "core/zym_object.h"

class E_PointerBase {
  public:
    E_PointerBase() = default;
    E_PointerBase(const E_PointerBase&) = delete;
    E_PointerBase& operator=(const E_PointerBase&) = delete;
    virtual ~E_PointerBase();
    virtual void MarkChildren();
    virtual char* Describe(THRSTR* run);

    bool HasIndexKey() const { return indexKey.data != nullptr; }
    bool HasPropertyKey() const { return propertyKey.data != nullptr; }
    DPKTSTR* GetIndexKey() { return indexKey.GetData(); }
    DPKTSTR* GetPropertyKey() { return propertyKey.GetData(); }
    DPKTSTR* TakeIndexKey() { return indexKey.DetachData(); }
    DPKTSTR* TakePropertyKey() { return propertyKey.DetachData(); }
    int32_t CopyKeysTo(E_PointerBase* other);
    int32_t CompareKeys(E_PointerBase* other);

    EVarData propertyKey;
    EVarData indexKey;
};

// Designates a value. The target is the cell of a slot, reached through the slot's link, or a loose
// cell, which the pointer holds.
class E_DataPacketPointer : public E_PointerBase {
  public:
    ~E_DataPacketPointer() override;
    void MarkChildren() override;
    char* Describe(THRSTR* run) override;
    int32_t CompareTo(E_DataPacketPointer* other);
    E_DataPacketPointer* Clone();
    int32_t CopyTo(E_DataPacketPointer* other);

    int32_t SetTarget(DPKTSTR* target);
    DPKTSTR* GetTarget();
    EVarData* GetSlot();  // null for a loose target
    uint32_t GetTargetType();
    bool HasSecondIndexKey() const { return secondIndexKey.data != nullptr; }
    DPKTSTR* GetSecondIndexKey() { return secondIndexKey.GetData(); }
    DPKTSTR* TakeSecondIndexKey() { return secondIndexKey.DetachData(); }

    EVarData secondIndexKey;

  private:
    Link<EVarData> slot_;
    ObjectReference container_;  // the object that the slot is a part of
    PacketGuard loose_;
};

// Designates an object of FrameMaker or, with a property row, one of its properties.
class E_FrameObjectPointer : public E_PointerBase {
  public:
    ~E_FrameObjectPointer() override;
    void MarkChildren() override;
    char* Describe(THRSTR* run) override;
    int32_t CompareTo(E_FrameObjectPointer* other);
    E_FrameObjectPointer* Clone();
    int32_t CopyTo(E_FrameObjectPointer* other);

    bool HasSecondIndexKey() const { return secondIndexKey.data != nullptr; }
    DPKTSTR* GetSecondIndexKey() { return secondIndexKey.GetData(); }
    DPKTSTR* TakeSecondIndexKey() { return secondIndexKey.DetachData(); }

    IdValue hostId{};
    const HostPropertyRow* property = nullptr;  // null: the object itself
    EVarData secondIndexKey;
};

class E_ZymObjectPointer : public E_PointerBase {
  public:
    void MarkChildren() override;
    char* Describe(THRSTR* run) override;
    int32_t CompareTo(E_ZymObjectPointer* other);
    E_ZymObjectPointer* Clone();
    int32_t CopyTo(E_ZymObjectPointer* other);

    ObjectReference object;
};

// A pointer can lead back to itself through its own member or element. False when a reference was
// followed too deep.
bool MayFollow(const DPKTSTR& value);

// The value that a packet finally stands for; with `followObjects` an object's default value too.
DPKTSTR* DereferencePointer(THRSTR* run, DPKTSTR* packet, bool followObjects, int32_t* error);
int32_t AssignThroughPointer(THRSTR* run, DPKTSTR* designator, DPKTSTR* value, bool plainToOwner);
DPKTSTR* GetHostObjectPropertyPacket(THRSTR* run, IdValue id, const HostPropertyRow* property,
                                     int32_t* error);
int32_t SetPointerValueProperty(THRSTR* run, DPKTSTR* pointer, DPKTSTR* propertyKey, DPKTSTR* index,
                                DPKTSTR* value);
