#include "values/zym_object.h"

#include <unordered_set>

#include "base/code_names.h"
#include "base/format.h"
#include "base/status.h"
#include "base/strings.h"
#include "values/collector.h"

// ---- Members ----

template <class Row>
static const Row* FindRow(std::span<const Row> rows, std::string_view name) {
    // Most names differ in their first letter, which is quicker to tell.
    const char first = name.empty() ? '\0' : name[0] | ' ';
    for (const Row& row : rows)
        if ((row.name[0] | ' ') == first && EqualNoCase(row.name, name)) return &row;
    TellKnownNames(name, rows);
    return nullptr;
}
const ObjectProperty* ObjectMembers::FindProperty(std::string_view name) const {
    return FindRow(properties, name);
}
const ObjectMethod* ObjectMembers::FindMethod(std::string_view name) const {
    return FindRow(methods, name);
}

const ObjectMembers& ZymObjectInterface::Members() const {
    static constexpr ObjectMembers none;
    return none;
}
Result ZymObjectInterface::RunMethod(THRSTR* run, std::string_view method, Arguments arguments) {
    const ObjectMethod* row = Members().FindMethod(method);
    if (!row) return Failure{Status::MissingSubroutine};
    return row->call(*this, run, arguments);
}
Result ZymObjectInterface::GetValueByProperty(THRSTR* run, const Value& property) {
    if (!property.Is(DataType::VarName)) return Failure{Status::InvalidProperty};
    const ObjectMembers& members = Members();
    if (const ObjectProperty* row = members.FindProperty(property.AsText()))
        return row->get(*this, run);
    if (members.FindMethod(property.AsText())) return MakeMethodValue(this, property.AsText());
    return Failure{Status::InvalidProperty};
}
int32_t ZymObjectInterface::SetValueByProperty(THRSTR* run, const Value& property, Value value) {
    if (!property.Is(DataType::VarName)) return Status::InvalidProperty;
    const ObjectProperty* row = Members().FindProperty(property.AsText());
    if (!row) return Status::InvalidProperty;
    return row->set ? row->set(*this, run, std::move(value)) : Status::ReadOnly;
}
int32_t ZymObjectInterface::SetUp(THRSTR* run, Arguments arguments) {
    for (NamedArgument& argument : arguments) {
        const int32_t status = SetValueByProperty(run, Value::Name(argument.name), argument.value);
        argument.ignored = status != 0;
    }
    return 0;
}
std::vector<std::string> ZymObjectInterface::GetPropertyNameList(int32_t listKind) {
    if (listKind != 0) return {};
    const std::span shown = Members().shown;
    return {shown.begin(), shown.end()};
}

// ---- What an object without more of its own answers ----

static std::unordered_set<const ZymObjectInterface*> objectsShownOutside;

ZymObjectInterface::ZymObjectInterface(std::string_view name, bool collectable) : name(name) {
    if (collectable) AddToLiveObjectList(this);
}
ZymObjectInterface::~ZymObjectInterface() {
    if (shownOutside) objectsShownOutside.erase(this);
    RemoveFromLiveObjectList(this);
    marker = ObjectDeletedMarker;
}

int32_t ZymObjectInterface::Delete(THRSTR*, uint32_t) {
    return FreeContents();
}
Result ZymObjectInterface::GetValueByIndex(THRSTR*, const Value&) {
    return Failure{Status::NoIndex};
}
int32_t ZymObjectInterface::SetValueByIndex(THRSTR*, const Value&, Value) {
    return Status::NoIndex;
}
Result ZymObjectInterface::GetDefaultValue(THRSTR*) {
    return Failure{ObjectHasNone};
}
int32_t ZymObjectInterface::SetDefaultValue(THRSTR*, Value, uint32_t) {
    return ObjectHasNone;
}
Result ZymObjectInterface::GetDataPointer(THRSTR*) {
    if (const Value* value = FindPlace(nullptr, false)) return *value;
    return Failure{ObjectHasNone};
}
int32_t ZymObjectInterface::SetDataPointer(THRSTR*, Value) {
    return Status::NoIndex;
}
Value* ZymObjectInterface::FindPlace(const Value*, bool) {
    return nullptr;
}
ZymObjectInterface* ZymObjectInterface::FindMemberObject(const Value&) {
    return nullptr;
}
ZymObjectInterface* ZymObjectInterface::CopyObject(int32_t* error) {
    *error = 0;
    return this;
}
int32_t ZymObjectInterface::ClearObject() {
    return 0;
}
Result ZymObjectInterface::ConvertToDataType(THRSTR*, uint32_t target) {
    if (target != DataType::String) return Failure{Status::InvalidDataType};
    return Value(GetName());
}
int32_t ZymObjectInterface::CompareObjects(ZymObjectInterface* other) {
    return other == this ? 0 : -1;
}
int32_t ZymObjectInterface::GetBoolean() {
    return IsLive();
}
std::string ZymObjectInterface::Describe(THRSTR*) {
    const auto address = static_cast<uint32_t>(reinterpret_cast<uintptr_t>(this));
    return FormatText("ZymObject {%X,%s}", address, name);
}
uint32_t ZymObjectInterface::GetFlags() {
    return 0;
}
std::string ZymObjectInterface::GetName() {
    return name;
}
void ZymObjectInterface::MarkChildren() {}
int32_t ZymObjectInterface::FreeContents() {
    return 0;
}

// ---- Life ----

void ShowOutside(ZymObjectInterface* object) {
    if (object->shownOutside) return;
    objectsShownOutside.insert(object);
    object->shownOutside = true;
}
ZymObjectInterface* FindShownOutside(ZymObjectInterface* address) {
    return objectsShownOutside.contains(address) ? address : nullptr;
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
    const bool isThere = object_ && link_->target;
    LinkRecord::Release(link_);
    if (!isThere || --object_->runningCalls || !object_->deletePending_) return;
    object_->deletePending_ = false;
    DeleteZymObject(nullptr, object_);
}

int32_t DeleteZymObject(THRSTR* run, ZymObjectInterface* object) {
    if (!object || !object->IsLive()) return 0;
    if (object->runningCalls && (!object->deletedDuringCalls || object->deletePending_)) {
        object->deletePending_ = true;
        return 0;
    }
    object->deletePending_ = true;  // its own handlers may ask for the same
    ++object->runningCalls;
    const int32_t status = object->Delete(run, 0);
    --object->runningCalls;
    object->deletePending_ = false;
    if (status == Status::ReadOnly) return 0;
    if (!object->pinned) object->MarkDeleted();
    return status;
}
