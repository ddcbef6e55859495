// Lists of value slots, addressed by positions from 1: the elements of arrays, vectors and stacks,
// and of the values that are lists themselves.
//
// The slots are made when the first element is written; until then all elements are empty. A holder
// (`DataPacket`) is the caller's; its former cell is not released. Whoever refers to an element
// refers to its place: the reference stays when the storage is made anew, and reads Null once the
// list no longer has that place.
#pragma once

#include <memory>
#include <vector>

#include "core/data_packet.h"
#include "core/var_data.h"

class ZymVarDataList : public EObject {
  public:
    ZymVarDataList() = default;
    ZymVarDataList(const ZymVarDataList& source);
    ZymVarDataList& operator=(const ZymVarDataList&) = delete;

    int32_t AllocateStorage();
    int32_t FreeStorage();
    int32_t SetCapacity(THRSTR* run, int32_t slots);
    int32_t SetCount(THRSTR* run, int32_t elements);
    void MarkValues();

    // The element's own cell, or a new Null.
    DPKTSTR* GetValueAt(THRSTR* run, int32_t position, int32_t* error = nullptr);
    // A reference to the element, so that writing through it lands there.
    int32_t CopyValueAt(THRSTR* run, int32_t position, DataPacket* holder);
    int32_t SetValueAt(THRSTR* run, int32_t position, DataPacket* holder);
    int32_t DetachValueAt(THRSTR* run, int32_t position, DataPacket* holder);
    int32_t CompareValueAt(int32_t position, DPKTSTR* value, uint32_t caseFlag, int32_t* error);
    int32_t FindPos(THRSTR* run, DataPacket* holder);
    int32_t RemoveAt(THRSTR* run, int32_t position, DataPacket* holder);
    int32_t MakeRoomAt(THRSTR* run, int32_t position, int32_t growBy);
    int32_t AppendNoGrow(THRSTR* run, DataPacket* holder);
    int32_t AppendGrowing(THRSTR* run, DataPacket* holder, int32_t increment);
    int32_t PopLast(THRSTR* run, DataPacket* holder);
    int32_t ReferenceLast(THRSTR* run, DataPacket* holder);
    int32_t ReleaseAll(THRSTR* run, DataPacket* holder);
    HostStringList ToStringList(THRSTR* run);

    // Elements that cannot be ordered end the sort: it answers 0, the run's `ErrorCode` tells.
    int32_t Sort(THRSTR* run, uint32_t ascending, uint32_t caseFlag, uint32_t plain);
    int32_t SortIndirect(THRSTR* run, uint32_t ascending, uint32_t caseFlag, uint32_t plain,
                         DataPacket* holder);

    // The slot of an element; null while there is no storage.
    EVarData* SlotAt(int32_t position) const { return storage ? &storage[position - 1] : nullptr; }
    bool IsPosition(int32_t position) const { return position >= 1 && position <= count; }

    std::unique_ptr<EVarData[]> storage;
    int32_t capacity = 0;
    int32_t count = 0;
    ZymObjectInterface* container = nullptr;  // the script object that the elements are a part of

  private:
    int32_t MoveStorage(int32_t slots);
    void MoveValue(int32_t from, int32_t to);
    int32_t SortOrder(uint32_t ascending, uint32_t caseFlag, uint32_t plain,
                      std::vector<int32_t>& order);

    int32_t storedSlots_ = 0;  // at least `capacity` while there is storage
};

class ZymDataList : public ZymVarDataList {
  public:
    ZymDataList(int32_t initialCount, int32_t increment);
    ZymDataList(const ZymDataList& source) = default;
    // The values stay as loose cells until the next collection, since a caller may still use one.
    ~ZymDataList() override { DetachAll(); }
    ZymDataList* Clone() const;  // null when memory or stack is short

    int32_t Append(THRSTR* run, DataPacket* holder) {
        return AppendGrowing(run, holder, increment);
    }
    int32_t AppendString(THRSTR* run, const char* text);
    int32_t InsertAt(THRSTR* run, int32_t position, DataPacket* holder);
    char* Describe(THRSTR* run);
    void DetachAll();

    int32_t increment;
};
