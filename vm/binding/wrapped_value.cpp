// KyxObject: a value of the virtual machine in the hands of a script.
#include "base/status.h"
#include "values/conversions.h"
#include "vm/binding/script_objects.h"

KyxObject_ZymObject::KyxObject_ZymObject(KyxVM_ZymObject& owner, KyxHandle value)
    : ZymObjectInterface("KyxObject"), owner_(&owner), value_(value) {
    kind = ObjectKind::KyxObject;
}

KyxObject_ZymObject::~KyxObject_ZymObject() {
    FreeContents();
}

// The handle is taken out of value_ before the owner is told, so a second call, such as the
// destructor's after an explicit one, finds 0 and doesn't make the owner forget the value twice.
int32_t KyxObject_ZymObject::FreeContents() {
    const KyxHandle value = std::exchange(value_, 0);
    if (KyxVM_ZymObject* owner = owner_.Get(); owner && value) owner->Forget(value);
    return 0;
}

// Null once the contents are freed or the owner is gone, so one check of the result covers both
// before value_ is used.
KyxVM_ZymObject* KyxObject_ZymObject::ReadyOwner(THRSTR*) const {
    return value_ ? owner_.Get() : nullptr;
}

const ObjectMembers& KyxObject_ZymObject::Members() const {
    using Object = KyxObject_ZymObject;
    static constexpr ObjectProperty properties[] = {
        {"ErrorCode", Get<&Object::GetErrorCode>},
        {"ObjectName", Get<&Object::GetObjectName>},
    };
    static constexpr ObjectMethod methods[] = {{"RunKyxScript", Call<&Object::RunNothing>}};
    static constexpr const char* const shown[] = {"ErrorCode", "ObjectName", "ObjectSize"};
    static constexpr ObjectMembers members{properties, methods, shown};
    return members;
}

// Names in the table of Members win over methods of the wrapped value; the rest are sent to the
// virtual machine under the name the script used.
Result KyxObject_ZymObject::RunMethod(THRSTR* run, std::string_view method, Arguments arguments) {
    if (Members().FindMethod(method)) return ZymObjectInterface::RunMethod(run, method, arguments);
    KyxVM_ZymObject* owner = ReadyOwner(run);
    return owner ? owner->CallVm(run, value_, std::string(method), arguments)
                 : Result(Failure{Status::MissingSubroutine});
}

// Reading by index is a call of the operator method [] with the index as its one argument. Without
// a machine the answer is a default Value, not a failure.
Result KyxObject_ZymObject::GetValueByIndex(THRSTR* run, const Value& index) {
    KyxVM_ZymObject* owner = ReadyOwner(run);
    NamedArgument key = {NameOfArgument(1), index};
    return owner ? owner->CallVm(run, value_, "[]", {&key, 1}) : Value();
}

int32_t KyxObject_ZymObject::SetValueByIndex(THRSTR* run, const Value& index, Value value) {
    KyxVM_ZymObject* owner = ReadyOwner(run);
    NamedArgument arguments[] = {{NameOfArgument(1), index}, {NameOfArgument(2), std::move(value)}};
    // The operator's own result is dropped; the script learns just the status.
    return owner ? owner->CallVm(run, value_, "[]=", arguments).Status() : 0;
}

Result KyxObject_ZymObject::GetValueByProperty(THRSTR* run, const Value& name) {
    Result own = ZymObjectInterface::GetValueByProperty(run, name);
    // The machine is asked only after the base class has failed, and only for a VarName. If the
    // owner is gone, the failure of the base class stands.
    if (own || !name.Is(DataType::VarName) || !owner_) return own;
    KyxVM_ZymObject* owner = ReadyOwner(run);
    return owner ? owner->GetVmMember(run, *this, value_, std::string(name.AsText())) : Value();
}

int32_t KyxObject_ZymObject::SetValueByProperty(THRSTR* run, const Value& name, Value value) {
    if (!name.Is(DataType::VarName) && !name.Is(DataType::String)) return Status::InvalidProperty;
    // ErrorCode and ObjectName hide members of the same name in the machine, so writing to them is
    // refused before the machine is reached.
    if (Members().FindProperty(name.AsText())) return Status::ReadOnly;
    if (!owner_) return Status::InvalidProperty;
    KyxVM_ZymObject* owner = ReadyOwner(run);
    return owner ? owner->SetVmMember(run, value_, std::string(name.AsText()), value) : 0;
}

Result KyxObject_ZymObject::ConvertToDataType(THRSTR* run, uint32_t target) {
    const char* method = target == DataType::Integer   ? "toInteger"
                         : target == DataType::String  ? "toString"
                         : target == DataType::Strings ? "toArray"
                                                       : nullptr;
    if (!method) return Failure{Status::InvalidDataType};
    KyxVM_ZymObject* owner = ReadyOwner(run);
    if (!owner) return Value();
    Result result = owner->CallVm(run, value_, method, {});
    if (!result) return Failure{Status::InvalidDataType};
    // An Array comes as an object like this one.
    if (target == DataType::Strings && IsZymObjectOfKind(*result, ObjectKind::KyxObject))
        return owner->ReadStrings(static_cast<KyxObject_ZymObject*>(result->AsObject())->value_);
    // The method may be a script's, which answers what it likes.
    return result->Is(target) ? result : Failure{Status::InvalidDataType};
}

int32_t KyxObject_ZymObject::GetBoolean() {
    KyxVM_ZymObject* owner = ReadyOwner(nullptr);
    bool truth = false;
    // Without a machine truth is still false; if IsTrueOrFalse knows the value, it has filled
    // truth in. Other values are asked through their isTrue method.
    if (!owner || owner->IsTrueOrFalse(value_, truth)) return truth;
    const Result result = owner->CallVm(nullptr, value_, "isTrue", {});
    return result && IsTrue(*result);
}

std::string KyxObject_ZymObject::Describe(THRSTR* run) {
    KyxVM_ZymObject* owner = ReadyOwner(run);
    // With no machine the default Value isn't a String, so it ends in the same fallback as a
    // failed call or an answer of another type.
    const Result text = owner ? owner->CallVm(run, value_, "toString", {}) : Value();
    return text && text->Is(DataType::String) ? std::string(text->AsText()) : "KyxObject-Unknown";
}
