// The values of the engine's scripts as values of the virtual machine and back, and the machine's
// calls of procedures in those scripts.
#include <optional>

#include "engine/client/event_delivery.h"
#include "engine/run/callable.h"
#include "values/called_values.h"
#include "values/engine_services.h"
#include "vm/binding/script_objects.h"
#include "vm/values/fields.h"

using namespace KyxFm;

// ---- To the machine ----

namespace {

// The value as the host's record, which only borrows what the value owns.
template <uint32_t type, auto member>
HostTypedValue Borrow(const Value& value) {
    HostTypedValue host = {type, {}};
    host.*member = value.As<type>();
    return host;
}

HostTypedValue ListOf(const Value& value) {
    switch (value.Type()) {
        case DataType::Metrics:
            return Borrow<DataType::Metrics, &HostTypedValue::metrics>(value);
        case DataType::Strings:
            return Borrow<DataType::Strings, &HostTypedValue::strings>(value);
        case DataType::Points:
            return Borrow<DataType::Points, &HostTypedValue::points>(value);
        case DataType::Tabs:
            return Borrow<DataType::Tabs, &HostTypedValue::tabs>(value);
        case DataType::Ints:
            return Borrow<DataType::Ints, &HostTypedValue::ints>(value);
        case DataType::UInts:
            return Borrow<DataType::UInts, &HostTypedValue::uints>(value);
        case DataType::AttributeDefs:
            return Borrow<DataType::AttributeDefs, &HostTypedValue::attributeDefs>(value);
        case DataType::Attributes:
            return Borrow<DataType::Attributes, &HostTypedValue::attributes>(value);
        default:
            return {};
    }
}

KyxHandle MakeVmValue(const KYxSessionT& session, const Value& value) {
    switch (value.Type()) {
        case DataType::Null:
            return session.NewNull();
        case DataType::Integer:
            return session.NewInteger(value.AsInteger());
        case DataType::Real:
            return session.NewReal(value.AsReal());
        case DataType::Metric:
            return MakeVmMetric(session, value.As<DataType::Metric>());
        case DataType::String:
            return session.NewString(value.AsText());
        case DataType::Id:
            return MakeVmObject(session, value.AsId().document, value.AsId().object);
        case DataType::TextItemList: {
            const TextItemListValue& items = value.As<DataType::TextItemList>();
            return MakeVmTextItemArray(session, items.document, items.list);
        }
        case DataType::AttributesEx:
            return MakeVmAttributeExArray(session, value.As<DataType::AttributesEx>());
        case DataType::Tab:
            return MakeRecord(session, value.As<DataType::Tab>());
        case DataType::Point:
            return MakeRecord(session, value.As<DataType::Point>());
        case DataType::Attribute:
            return MakeRecord(session, value.As<DataType::Attribute>());
        case DataType::AttributeDef:
            return MakeRecord(session, value.As<DataType::AttributeDef>());
        case DataType::AttributeEx:
            return MakeRecord(session, value.As<DataType::AttributeEx>());
        default:
            return MakeVmFromTypedValue(session, 0, false, ListOf(value));
    }
}

}  // namespace

KyxHandle KyxVM_ZymObject::ToVm(const Value& value) {
    try {
        if (value.Is(DataType::SubVar)) return MakeSubReference(value);
        if (!value.Is(DataType::ZymObject)) return MakeVmValue(*session_, value);
    } catch (const VmError&) {
        return 0;  // such as a value whose class this session lacks
    }
    if (!IsZymObjectOfKind(value, ObjectKind::KyxObject)) return 0;
    const auto* object = static_cast<const KyxObject_ZymObject*>(value.AsObject());
    return object->BelongsTo(this) ? object->VmValue() : 0;
}

// ---- From the machine ----

Value KyxVM_ZymObject::FromVm(KyxHandle value) {
    const KYxSessionT& vm = *session_;
    if (wrappers_.contains(value)) return Wrap(value);
    try {
        if (vm.IsNull(value)) return Value();
        if (vm.IsInteger(value)) {
            const int64_t number = vm.ToInteger(value);
            return number == static_cast<int32_t>(number) ? Value(static_cast<int32_t>(number))
                                                          : Value(static_cast<double>(number));
        }
        if (vm.IsString(value)) return Value(vm.ToString(value));
        if (vm.IsInstanceOf(value, FmClass::FmObject)) {
            const VmObjectIds ids = GetObjectIds(vm, value);
            // In the engine's scripts a document stands in itself, in the machine in none.
            return Value(
                IdValue{ids.IsOfMenu() ? ids.document : ids.DocumentOfMembers(), ids.object});
        }
        if (vm.IsBoolean(value)) return Value(int32_t{vm.ToBoolean(value)});
        if (IsRecord<TextLocValue>(vm, value)) return Value(ReadVmTextLoc(vm, value));
        if (IsRecord<TextRangeValue>(vm, value)) return Value(ReadVmTextRange(vm, value));
        if (IsRecord<ElementLocValue>(vm, value)) return Value(ReadVmElementLoc(vm, value));
        if (IsRecord<ElementRangeValue>(vm, value)) return Value(ReadVmElementRange(vm, value));
        if (vm.IsInstanceOf(value, u"Number")) return Value(vm.ToReal(value));
        if (vm.IsInstanceOf(value, FmClass::FmMetric) || vm.IsInstanceOf(value, u"Metric"))
            return Value::Metric(ReadVmMetric(vm, value));
    } catch (const VmError&) {
        // A place without its object, for example: the script gets it as it is.
    }
    return Wrap(value);
}

// ---- Procedures of scripts in the hands of the machine ----

static constexpr char16_t SubReferenceClass[] = u"DvqSubVarMethodRef";

void KyxVM_ZymObject::DefineSubReferences() {
    const KyxInstance instance = session_->Instance();
    int32_t status = 0;
    const KyxHandle base = VmGetMember(instance, root_, 0, u"MethodRef", &status);
    if (!base || status) return;
    subReferenceClass_ = VmDefineClass(instance, 0, SubReferenceClass, base);
    if (subReferenceClass_)
        VmDefineMethod(instance, subReferenceClass_, u"run", RunSubReference, 0, 1);
}

// The reference is found again by its number, which a script can't change. The fields tell scripts
// what it stands for.
KyxHandle KyxVM_ZymObject::MakeSubReference(const Value& sub) {
    if (!subReferenceClass_) return 0;
    const KyxInstance instance = session_->Instance();
    THRSTR* run = RunOrCurrent(nullptr);
    const SubVarValue& called = sub.As<DataType::SubVar>();
    const KyxHandle reference = VmNewObject(instance, subReferenceClass_);
    if (!reference) return 0;
    subs_.push_back({sub, Link<THRSTR>(run)});
    session_->SetNativeData(reference, subs_.size());

    const auto identify = [&](const char16_t* name, const void* address) {
        VmSetField(instance, reference, name,
                   session_->NewInteger(reinterpret_cast<int64_t>(address)), 3, 1);
    };
    const auto describe = [&](const char16_t* name, const std::string& text) {
        VmSetField(instance, reference, name, session_->NewString(text), 1, 1);
    };
    identify(u"mKyxVMObject", this);
    identify(u"mSession", session_.get());
    describe(u"mSubName", called.subName);
    describe(u"mScriptName", called.scriptName);
    identify(u"mThr", run);
    identify(u"mZymScript", called.Script());
    return reference;
}

int32_t KyxVM_ZymObject::RunSubReference(KYxCallFrameT* frame) {
    KYxSessionT* session = KYxSessionT::Find(frame->instance);
    auto* owner = session ? static_cast<KyxVM_ZymObject*>(session->scriptObject) : nullptr;
    if (!owner || !session->IsInstanceOf(frame->self, SubReferenceClass)) return 0;
    const uint64_t number = VmGetNativeData(frame->instance, frame->self);
    if (!number || number > owner->subs_.size()) return 0;
    return ServeVm([&] {
        // A copy: the procedure may hand over further ones.
        return owner->CallBack(SubReference(owner->subs_[number - 1]), *frame);
    });
}

// A Function gets the arguments as its own, a Sub as FuncArg1, FuncArg2 and so on.
int32_t KyxVM_ZymObject::CallBack(const SubReference& reference, KYxCallFrameT& frame) {
    THRSTR* run = reference.run.Get();
    if (!run) return 0;
    std::vector<Value> values;
    for (int32_t i = 0; i < frame.argumentCount; ++i)
        if (const KyxHandle value = VmGetArgument(frame.instance, frame.arguments, i))
            values.push_back(FromVm(value));

    std::optional<ResidentCall> event;
    if (run->resident) event.emplace(*run);
    const ExecutionScope executing;
    execution.run = run;
    Callable callable;
    if (Resolve(run, reference.sub, callable)) return 0;
    if (callable.IsFunction() || callable.isMethod) {
        std::vector<CallArgument> arguments;
        for (Value& value : values) arguments.push_back({std::move(value)});
        const Result result = run->CallUserFunction(reference.sub, arguments);
        if (result && session_) frame.result = ToVm(*result);
    } else {
        std::vector<NamedArgument> arguments;
        for (Value& value : values)
            arguments.push_back({NameOfArgument(arguments.size() + 1), std::move(value)});
        run->CallSubReference(reference.sub, arguments);
    }
    return 0;
}
