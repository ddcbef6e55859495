#include "core/data_list.h"

#include <algorithm>
#include <cmath>
#include <new>
#include <numeric>
#include <vector>

#include "core/conversions.h"
#include "core/engine_services.h"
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

// ---- Sorting ----

namespace {

// Adjacent elements change places until a pass finds nothing more to change. The first pass meets
// every pair of unlike types, which ends the sort; what remains then is left as it stands. Types
// that have a complete order need that pass only to find out: a stable sort does the rest.
class Sorter {
  public:
    Sorter(const EVarData* slots, std::vector<int32_t>& order, uint32_t ascending,
           uint32_t caseFlag, uint32_t plain)
        : slots_(slots), order_(order), ascending_(ascending), caseFlag_(caseFlag), plain_(plain) {}

    int32_t Run() {
        for (size_t limit = order_.size(); limit > 1 && !status_; --limit) {
            if (!Pass(limit)) break;
            if (!status_ && HasCompleteOrder()) {
                std::stable_sort(order_.begin(), order_.end(),
                                 [this](int32_t a, int32_t b) { return MustChange(b, a); });
                break;
            }
        }
        return status_;
    }

  private:
    bool Pass(size_t limit) {
        bool changed = false;
        for (size_t i = 1; i < limit && !status_; ++i) {
            if (!MustChange(order_[i - 1], order_[i])) continue;
            std::swap(order_[i - 1], order_[i]);
            changed = true;
        }
        return changed;
    }
    bool MustChange(int32_t first, int32_t second) {
        DPKTSTR* a = slots_[first].data;
        DPKTSTR* b = slots_[second].data;
        if (!a || !b) return a != nullptr;  // empty elements travel to the front
        const int32_t order =
            a->typeCode == b->typeCode ? ComparePackets(a, b, nullptr, caseFlag_, plain_) : -2;
        if (order == -2) {
            status_ = Status::WrongDataType;
            return false;
        }
        return ascending_ ? order > 0 : order < 0;
    }
    bool HasCompleteOrder() const {
        const DPKTSTR* last = slots_[order_.back()].data;
        if (!last) return true;
        switch (last->typeCode) {
            case DataType::Integer:
            case DataType::Metric:
            case DataType::String:
                return true;
            case DataType::Real:
                return std::none_of(order_.begin(), order_.end(), [this](int32_t place) {
                    const DPKTSTR* value = slots_[place].data;
                    return value && std::isnan(value->value.real);
                });
        }
        return false;
    }

    const EVarData* slots_;
    std::vector<int32_t>& order_;
    uint32_t ascending_, caseFlag_, plain_;
    int32_t status_ = 0;
};

}  // namespace

// Values that cannot be ordered end the sort without failing it; the run's ErrorCode tells.
static int32_t ReportSort(THRSTR* run, int32_t status) {
    if (status != Status::WrongDataType) return status;
    engineServices.setErrorCode(RunOrCurrent(run), status);
    return 0;
}

// The order that the sort found when it ended, with what ended it.
int32_t ZymVarDataList::SortOrder(uint32_t ascending, uint32_t caseFlag, uint32_t plain,
                                  std::vector<int32_t>& order) {
    try {
        order.resize(count);
    } catch (const std::bad_alloc&) {
        return Status::MemoryFailure;
    }
    std::iota(order.begin(), order.end(), 0);
    return storage ? Sorter(storage.get(), order, ascending, caseFlag, plain).Run() : 0;
}

int32_t ZymVarDataList::Sort(THRSTR* run, uint32_t ascending, uint32_t caseFlag, uint32_t plain) {
    if (!storage || count < 2) return 0;
    std::vector<int32_t> order;
    const int32_t status = SortOrder(ascending, caseFlag, plain, order);
    if (status == Status::MemoryFailure) return status;
    std::vector<DPKTSTR*> values(count);
    for (int32_t i = 0; i < count; ++i) values[i] = storage[order[i]].data;
    for (int32_t i = 0; i < count; ++i) storage[i].PlaceData(values[i]);
    return ReportSort(run, status);
}

int32_t ZymVarDataList::SortIndirect(THRSTR* run, uint32_t ascending, uint32_t caseFlag,
                                     uint32_t plain, DataPacket* holder) {
    std::vector<int32_t> order;
    if (int32_t status = SortOrder(ascending, caseFlag, plain, order))
        return ReportSort(run, status);
    for (int32_t& position : order) ++position;
    const HostIntList positions{static_cast<uint32_t>(order.size()), order.data()};
    return holder->SetInts(run, &positions);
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
