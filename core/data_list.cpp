#include "core/data_list.h"

#include <algorithm>
#include <new>

#include "core/conversions.h"
#include "core/format.h"
#include "core/result_packets.h"
#include "core/stack_guard.h"
#include "core/status.h"
#include "core/strings.h"

static void Drop(EVarData& slot) {
    slot.ReleaseData();
    slot.EmptyLinks();
}

ZymVarDataList::ZymVarDataList(const ZymVarDataList& source)
    : EObject(), capacity(source.capacity), count(source.count) {
    if (!source.storage || AllocateStorage()) return;
    for (int32_t i = 0; i < count; ++i)
        if (DPKTSTR* value = source.storage[i].GetData()) storage[i].SetData(nullptr, value);
}

int32_t ZymVarDataList::AllocateStorage() {
    if (storage) return 0;
    return capacity < 1 ? Status::OutOfRange : MoveStorage(capacity);
}

int32_t ZymVarDataList::MoveStorage(int32_t slots) {
    std::unique_ptr<EVarData[]> larger(new (std::nothrow) EVarData[slots]);
    if (!larger) return Status::MemoryFailure;
    if (container)
        for (int32_t i = 0; i < slots; ++i) larger[i].container = container;
    for (int32_t i = 0; storage && i < std::min(count, slots); ++i) larger[i].TakeOver(storage[i]);
    storage = std::move(larger);
    storedSlots_ = slots;
    return 0;
}

int32_t ZymVarDataList::FreeStorage() {
    storage.reset();
    return 0;
}

// Lists grow by small steps. So that the elements needn't move at each one, the storage grows
// ahead.
int32_t ZymVarDataList::SetCapacity(THRSTR* run, int32_t slots) {
    if (slots < 1) return Status::OutOfRange;
    SetCount(run, std::min(count, slots));
    if (storage && slots > storedSlots_) {
        const int64_t ahead = std::min<int64_t>(storedSlots_ * int64_t{3} / 2, INT32_MAX);
        const bool isStep = slots < ahead;
        if (int32_t error = MoveStorage(isStep ? static_cast<int32_t>(ahead) : slots)) return error;
    } else if (storage && slots < storedSlots_ / 2) {
        MoveStorage(slots);  // without memory for it, the larger one serves as well
    }
    capacity = slots;
    return 0;
}

// Elements that are dropped are gone: who refers to one reads Null, also when the count grows
// again.
int32_t ZymVarDataList::SetCount(THRSTR*, int32_t elements) {
    elements = std::clamp(elements, 0, capacity);
    for (int32_t i = elements; storage && i < count; ++i) Drop(storage[i]);
    count = elements;
    return 0;
}

void ZymVarDataList::MarkValues() {
    if (!storage) return;
    for (int32_t i = 0; i < count; ++i) storage[i].MarkData();
}

// ---- Elements ----

DPKTSTR* ZymVarDataList::GetValueAt(THRSTR* run, int32_t position, int32_t* error) {
    const bool exists = IsPosition(position);
    DPKTSTR* value = exists && storage ? SlotAt(position)->GetData() : nullptr;
    if (error) *error = 0;
    if (!value) value = MakeResultNull(run, nullptr, error);
    if (!exists && error) *error = Status::OutOfRange;
    return value;
}

int32_t ZymVarDataList::CopyValueAt(THRSTR* run, int32_t position, DataPacket* holder) {
    if (!IsPosition(position)) return Status::OutOfRange;
    return storage ? holder->SetVarDataReference(run, SlotAt(position)) : holder->SetNull(run);
}

int32_t ZymVarDataList::SetValueAt(THRSTR* run, int32_t position, DataPacket* holder) {
    if (!IsPosition(position)) return Status::OutOfRange;
    if (int32_t error = AllocateStorage()) return error;
    return SlotAt(position)->SetData(run, holder->packet);
}

int32_t ZymVarDataList::DetachValueAt(THRSTR*, int32_t position, DataPacket* holder) {
    if (!IsPosition(position)) return Status::OutOfRange;
    holder->packet = storage ? SlotAt(position)->DetachData() : nullptr;
    return 0;
}

int32_t ZymVarDataList::CompareValueAt(int32_t position, DPKTSTR* value, uint32_t caseFlag,
                                       int32_t* error) {
    int32_t status = 0;
    DPKTSTR* element = GetValueAt(nullptr, position, &status);
    const int32_t order =
        element && !status ? ComparePackets(element, value, &status, caseFlag, 0) : -2;
    ReleaseDataPacket(element);  // only a Null that was made for this
    if (error) *error = status;
    return order;
}

int32_t ZymVarDataList::FindPos(THRSTR*, DataPacket* holder) {
    if (!holder->packet || !storage) return 0;
    for (int32_t i = 0; i < count; ++i) {
        DPKTSTR* value = storage[i].GetData();
        if (value && ComparePackets(value, holder->packet, nullptr, 1, 0) == 0) return i + 1;
    }
    return 0;
}

// References stay with the place: what refers to it sees the value that stands there now.
void ZymVarDataList::MoveValue(int32_t from, int32_t to) {
    storage[to].MoveDataFrom(storage[from]);
}

int32_t ZymVarDataList::RemoveAt(THRSTR* run, int32_t position, DataPacket* holder) {
    if (!IsPosition(position)) return Status::OutOfRange;
    if (!storage) return holder->SetNull(run);
    holder->packet = SlotAt(position)->DetachData();
    for (int32_t i = position; i < count; ++i) MoveValue(i, i - 1);
    storage[--count].EmptyLinks();
    return 0;
}

int32_t ZymVarDataList::MakeRoomAt(THRSTR* run, int32_t position, int32_t growBy) {
    const int32_t index = std::clamp(position - 1, 0, count);
    if (count >= capacity) {
        if (growBy < 1) return Status::OutOfRange;
        if (int32_t error = SetCapacity(run, capacity + growBy)) return error;
    }
    if (int32_t error = AllocateStorage()) return error;
    for (int32_t i = count; i > index; --i) MoveValue(i - 1, i);
    ++count;
    return 0;
}

int32_t ZymVarDataList::AppendNoGrow(THRSTR* run, DataPacket* holder) {
    if (count >= capacity) return Status::OutOfRange;
    if (int32_t error = AllocateStorage()) return error;
    return storage[count++].AssignPacket(run, holder);
}

int32_t ZymVarDataList::AppendGrowing(THRSTR* run, DataPacket* holder, int32_t increment) {
    if (count >= capacity && increment >= 1)
        if (int32_t error = SetCapacity(run, capacity + increment)) return error;
    return AppendNoGrow(run, holder);
}

int32_t ZymVarDataList::PopLast(THRSTR* run, DataPacket* holder) {
    if (count < 1) return Status::OutOfRange;
    DPKTSTR* value = storage ? storage[count - 1].DetachData() : nullptr;
    if (storage) storage[count - 1].EmptyLinks();
    --count;
    if (!value) return holder->SetNull(run);
    holder->packet = value;
    return 0;
}

int32_t ZymVarDataList::ReferenceLast(THRSTR* run, DataPacket* holder) {
    return CopyValueAt(run, count, holder);
}

int32_t ZymVarDataList::ReleaseAll(THRSTR* run, DataPacket* holder) {
    const int32_t released = storage ? count : 0;
    for (int32_t i = 0; i < released; ++i) Drop(storage[i]);
    count = 0;
    holder->SetInt(run, released);
    return 0;
}

HostStringList ZymVarDataList::ToStringList(THRSTR* run) {
    HostStringList texts{};
    if (!storage || count < 1) return texts;
    InitStringsList(&texts, count);
    for (uint32_t i = 0; i < texts.count; ++i) {
        DPKTSTR* value = storage[i].GetData();
        FreeMemory(texts.items[i]);
        texts.items[i] = value ? value->GetTextCopy(run) : nullptr;
        if (!texts.items[i]) texts.items[i] = StrDup("");
    }
    return texts;
}

// ---- The value of type DataList ----

ZymDataList::ZymDataList(int32_t initialCount, int32_t increment) : increment(increment) {
    capacity = std::max(initialCount, 0);
}

ZymDataList* ZymDataList::Clone() const {
    if (!HasStackLeft()) return nullptr;
    std::unique_ptr<ZymDataList> copy(new (std::nothrow) ZymDataList(*this));
    if (!copy || (storage && !copy->storage)) return nullptr;
    for (int32_t i = 0; storage && i < count; ++i)
        if (storage[i].data && !copy->storage[i].data) return nullptr;
    return copy.release();
}

void ZymDataList::DetachAll() {
    for (int32_t i = 0; storage && i < count; ++i) storage[i].DetachData();
}

int32_t ZymDataList::AppendString(THRSTR* run, const char* text) {
    if (!text) return 0;
    DataPacket value;
    if (int32_t error = value.SetString(run, text)) return error;
    return Append(run, &value);
}

// A position beyond the end appends, one before the start inserts in front.
int32_t ZymDataList::InsertAt(THRSTR* run, int32_t position, DataPacket* holder) {
    position = std::max(position, 1);
    if (position > count) return Append(run, holder);
    if (int32_t error = MakeRoomAt(run, position, increment)) return error;
    return SetValueAt(run, position, holder);
}

char* ZymDataList::Describe(THRSTR* run) {
    std::string text = FormatText("DataList Count(%ld)\n", count);
    for (int32_t position = 1; position <= count; ++position) {
        DPKTSTR* value = storage ? SlotAt(position)->GetData() : nullptr;
        text += View(HeapText(value ? value->GetTextCopy(run) : nullptr).get());
        text += '\n';
    }
    return StrDup(text);
}
