#include "core/zym_object.h"

#include "core/collector.h"
#include "core/format.h"
#include "core/status.h"
#include "core/strings.h"

ZymObjectInterface::ZymObjectInterface(const char* name, bool collectable) : name(StrDup(name)) {
    if (collectable) AddToLiveObjectList(this);
}
ZymObjectInterface::ZymObjectInterface(bool collectable)
    : ZymObjectInterface(nullptr, collectable) {}

ZymObjectInterface::~ZymObjectInterface() {
    RemoveFromLiveObjectList(this);
    FreeMemory(name);
    marker = ObjectDeletedMarker;
}

int32_t ZymObjectInterface::RunMethod(THRSTR*, const char*, NamedArgList*, DataPacket*) {
    return Status::MissingSubroutine;
}
int32_t ZymObjectInterface::Delete(THRSTR*, uint32_t) {
    return FreeContents();
}
int32_t ZymObjectInterface::GetValueByIndex(THRSTR*, DataPacket*, DataPacket*) {
    return Status::NoIndex;
}
int32_t ZymObjectInterface::GetValueByProperty(THRSTR*, DataPacket*, DataPacket*) {
    return Status::InvalidProperty;
}
int32_t ZymObjectInterface::SetValueByIndex(THRSTR*, DataPacket*, DataPacket*) {
    return Status::NoIndex;
}
int32_t ZymObjectInterface::SetValueByProperty(THRSTR*, DataPacket*, DataPacket*) {
    return Status::InvalidProperty;
}
int32_t ZymObjectInterface::GetDefaultValue(THRSTR*, DataPacket*) {
    return ObjectHasNone;
}
int32_t ZymObjectInterface::GetDataPointer(THRSTR*, DataPacket*) {
    return ObjectHasNone;
}
int32_t ZymObjectInterface::SetDefaultValue(THRSTR*, DataPacket*, uint32_t) {
    return ObjectHasNone;
}
ZymObjectInterface* ZymObjectInterface::CopyObject(int32_t* error) {
    *error = 0;
    return this;
}
int32_t ZymObjectInterface::ClearObject() {
    return 0;
}
int32_t ZymObjectInterface::ConvertToDataType(THRSTR* run, uint32_t target, DataPacket* result) {
    if (target != DataType::String) return Status::InvalidDataType;
    return result->AdoptString(run, GetNameCopy());
}
int32_t ZymObjectInterface::CompareObjects(ZymObjectInterface* other) {
    return other == this ? 0 : -1;
}
int32_t ZymObjectInterface::GetBoolean() {
    return IsLive();
}
char* ZymObjectInterface::Describe(THRSTR*) {
    const auto address = static_cast<uint32_t>(reinterpret_cast<uintptr_t>(this));
    return StrDup(FormatText("ZymObject {%X,%s}", address, name ? name : "Unknown"));
}
uint32_t ZymObjectInterface::GetFlags() {
    return 0;
}
char* ZymObjectInterface::GetNameCopy() {
    return StrDup(name);
}
int32_t ZymObjectInterface::GetName(char* buffer, uint32_t size) {
    StrNCopy(buffer, name ? name : "Unknown", size);
    return 0;
}
const char* const* ZymObjectInterface::GetPropertyNameList(int32_t, uint32_t* callerFrees) {
    *callerFrees = 0;
    return nullptr;
}
void ZymObjectInterface::MarkChildren() {}
int32_t ZymObjectInterface::FreeContents() {
    return 0;
}

void ZymObjectInterface::MarkDeleted() {
    deleted = 1;
    marker = ObjectDeletedMarker;
    NoteDeletedObject(this);
}

ObjectCall::ObjectCall(ZymObjectInterface* object)
    : object_(object), link_(object ? object->HoldLink() : nullptr) {
    if (object_) ++object_->runningCalls;
}

ObjectCall::~ObjectCall() {
    const bool isThere = object_ && (!link_ || link_->target);
    LinkRecord::Release(link_);
    if (!isThere || --object_->runningCalls || !object_->deletePending_) return;
    object_->deletePending_ = false;
    DeleteZymObject(nullptr, object_);
}

int32_t DeleteZymObject(THRSTR* run, ZymObjectInterface* object) {
    if (!object || !object->IsLive()) return 0;
    if (object->runningCalls) {
        object->deletePending_ = true;
        return 0;
    }
    ++object->runningCalls;  // its own handlers may ask for the same
    const int32_t status = object->Delete(run, 0);
    --object->runningCalls;
    object->deletePending_ = false;
    if (status == Status::ReadOnly) return 0;
    if (!object->pinned) object->MarkDeleted();
    return status;
}

LinkRecord* HoldObject(ZymObjectInterface* object) {
    LinkRecord* link = object ? object->HoldLink() : nullptr;
    if (link) ++object->references;
    return link;
}
LinkRecord* HoldObjectLink(LinkRecord* link) {
    if (auto* object = LinkRecord::Follow<ZymObjectInterface>(link)) ++object->references;
    return LinkRecord::Hold(link);
}
void DropObjectLink(LinkRecord* link) {
    if (auto* object = LinkRecord::Follow<ZymObjectInterface>(link)) {
        --object->references;
        NoteLostReference(object);
    }
    LinkRecord::Release(link);
}

bool IsZymObjectOfKind(const DPKTSTR* cell, int32_t kind) {
    const ZymObjectInterface* object =
        cell && cell->typeCode == DataType::ZymObject ? cell->Object() : nullptr;
    return object && object->kind == kind;
}
int32_t GetZymObjectKind(const DPKTSTR* cell) {
    const ZymObjectInterface* object =
        cell && cell->typeCode == DataType::ZymObject ? cell->Object() : nullptr;
    return object ? object->kind : 2;
}
