#include "core/pointers.h"

#include <new>

#include "core/conversions.h"
#include "core/format.h"
#include "core/result_packets.h"
#include "core/status.h"
#include "core/strings.h"

namespace {

int32_t CopyKey(EVarData& to, EVarData& from) {
    if (!from.data) return 0;
    DPKTSTR* copy = DuplicateDataPacket(from.data);
    return copy ? to.SetData(nullptr, copy) : Status::MemoryFailure;
}

// The side that has a key is the greater one.
int32_t CompareKey(EVarData& a, EVarData& b) {
    if (!a.data || !b.data) return (a.data != nullptr) - (b.data != nullptr);
    return ComparePackets(a.data, b.data, nullptr, 1, 0);
}

std::string KeyText(EVarData& key, THRSTR* run) {
    const HeapText text(key.data ? key.data->GetTextCopy(run) : nullptr);
    return std::string(View(text.get()));
}

template <class Pointer>
Pointer* CloneOf(Pointer* source) {
    auto* copy = new (std::nothrow) Pointer;
    if (!copy || source->CopyTo(copy) == 0) return copy;
    delete copy;
    return nullptr;
}

// What a key held stays as a loose cell: whoever just read it may still use it.
void LeaveKey(EVarData& key) {
    key.DetachData();
}

}  // namespace

// ---- What all pointers share ----

E_PointerBase::~E_PointerBase() {
    LeaveKey(propertyKey);
    LeaveKey(indexKey);
}

void E_PointerBase::MarkChildren() {
    propertyKey.MarkData();
    indexKey.MarkData();
}

int32_t E_PointerBase::CopyKeysTo(E_PointerBase* other) {
    if (!other) return Status::InternalError;
    if (int32_t error = CopyKey(other->propertyKey, propertyKey)) return error;
    return CopyKey(other->indexKey, indexKey);
}

int32_t E_PointerBase::CompareKeys(E_PointerBase* other) {
    const int32_t order = CompareKey(indexKey, other->indexKey);
    return order ? order : CompareKey(propertyKey, other->propertyKey);
}

char* E_PointerBase::Describe(THRSTR* run) {
    std::string text;
    if (const std::string index = KeyText(indexKey, run); !index.empty()) text = "[" + index + "]";
    if (const std::string name = KeyText(propertyKey, run); !name.empty()) text += "." + name;
    return text.empty() ? nullptr : StrDup(text);
}

static char* DescribeTarget(std::string_view target, E_PointerBase* pointer, EVarData* secondIndex,
                            THRSTR* run) {
    const HeapText keys(pointer->E_PointerBase::Describe(run));
    const std::string second = secondIndex ? KeyText(*secondIndex, run) : std::string();
    return StrDup(FormatText("Pointer->{%s%s%s}", target, View(keys.get()), second));
}

// ---- Pointers to values ----

E_DataPacketPointer::~E_DataPacketPointer() {
    LeaveKey(secondIndexKey);
}

int32_t E_DataPacketPointer::SetTarget(DPKTSTR* target) {
    EVarData* slot = target ? target->binding : nullptr;
    ZymObjectInterface* container = slot ? slot->container : nullptr;
    slot_ = Link<EVarData>(slot);
    container_ = ObjectReference(container);
    loose_.Reset(slot ? nullptr : target);
    return slot_.Holds(slot) && container_.Holds(container) ? 0 : Status::MemoryFailure;
}

DPKTSTR* E_DataPacketPointer::GetTarget() {
    EVarData* slot = GetSlot();
    return slot ? slot->GetData() : loose_.Get();
}

// A loose target may have found a slot meanwhile.
EVarData* E_DataPacketPointer::GetSlot() {
    return loose_ ? loose_->binding : slot_.Get();
}

uint32_t E_DataPacketPointer::GetTargetType() {
    const DPKTSTR* target = GetTarget();
    return target ? target->typeCode : 0;
}

void E_DataPacketPointer::MarkChildren() {
    E_PointerBase::MarkChildren();
    secondIndexKey.MarkData();
    container_.Mark();
    if (loose_ && !loose_->binding) loose_->Mark();
}

char* E_DataPacketPointer::Describe(THRSTR* run) {
    EVarData* slot = GetSlot();
    const HeapText text(slot ? slot->Describe() : StrDup(loose_ ? "DATA" : "Unknown"));
    return DescribeTarget(View(text.get()), this, &secondIndexKey, run);
}

int32_t E_DataPacketPointer::CompareTo(E_DataPacketPointer* other) {
    if (GetSlot() != other->GetSlot()) return -1;
    const int32_t order = CompareKeys(other);
    return order ? order : CompareKey(secondIndexKey, other->secondIndexKey);
}

int32_t E_DataPacketPointer::CopyTo(E_DataPacketPointer* other) {
    if (int32_t error = CopyKeysTo(other)) return error;
    other->slot_ = slot_;
    other->container_ = container_;
    other->loose_.Reset(loose_.Get());
    return CopyKey(other->secondIndexKey, secondIndexKey);
}

E_DataPacketPointer* E_DataPacketPointer::Clone() {
    return CloneOf(this);
}

// ---- Pointers to objects of FrameMaker ----

E_FrameObjectPointer::~E_FrameObjectPointer() {
    LeaveKey(secondIndexKey);
}

void E_FrameObjectPointer::MarkChildren() {
    E_PointerBase::MarkChildren();
    secondIndexKey.MarkData();
}

char* E_FrameObjectPointer::Describe(THRSTR* run) {
    DPKTSTR* id = MakeResultId(run, nullptr, hostId);
    const HeapText object(id ? id->GetTextCopy(run) : nullptr);
    ReleaseDataPacket(id);
    std::string target(View(object.get()));
    if (property) target.append(".").append(View(engineServices.hostPropertyName(property)));
    return DescribeTarget(target, this, &secondIndexKey, run);
}

int32_t E_FrameObjectPointer::CompareTo(E_FrameObjectPointer* other) {
    if (hostId != other->hostId) return -1;
    const int32_t order = CompareKeys(other);
    return order ? order : CompareKey(secondIndexKey, other->secondIndexKey);
}

int32_t E_FrameObjectPointer::CopyTo(E_FrameObjectPointer* other) {
    if (int32_t error = CopyKeysTo(other)) return error;
    other->hostId = hostId;
    other->property = property;
    return CopyKey(other->secondIndexKey, secondIndexKey);
}

E_FrameObjectPointer* E_FrameObjectPointer::Clone() {
    return CloneOf(this);
}

// ---- Pointers to script objects ----

void E_ZymObjectPointer::MarkChildren() {
    E_PointerBase::MarkChildren();
    object.Mark();
}

char* E_ZymObjectPointer::Describe(THRSTR* run) {
    ObjectCall target{object.Get()};
    const HeapText text(target ? target->GetNameCopy() : nullptr);
    return DescribeTarget(View(text.get()), this, nullptr, run);
}

int32_t E_ZymObjectPointer::CompareTo(E_ZymObjectPointer* other) {
    return object.Get() == other->object.Get() ? CompareKeys(other) : -1;
}

int32_t E_ZymObjectPointer::CopyTo(E_ZymObjectPointer* other) {
    if (int32_t error = CopyKeysTo(other)) return error;
    other->object = object;
    return 0;
}

E_ZymObjectPointer* E_ZymObjectPointer::Clone() {
    return CloneOf(this);
}
