// The library's export and the functions of its table. Each catches what its machine throws.
#include <algorithm>
#include <new>

#include "hostkit/shortage.h"
#include "standin/kyx/library.h"
#include "standin/kyx/machine.h"

namespace kyx {

namespace {

std::map<uint16_t, std::unique_ptr<Machine>> machines;
Options libraryOptions;
uint16_t lastNumber = 0;

Machine& MachineOf(KyxInstance instance) {
    const auto found = machines.find(static_cast<uint16_t>(instance >> 48));
    if (found == machines.end() || found->second->Instance() != instance)
        throw Refused{KyxStatus::InvalidHdl};
    return *found->second;
}

// A status, whatever happens inside.
template <class Body>
int32_t Guard(KyxInstance instance, Body body) noexcept {
    Machine* machine = nullptr;
    try {
        machine = instance ? &MachineOf(instance) : nullptr;
        body(machine);
        return KyxStatus::Success;
    } catch (const Refused& refused) {
        return refused.status;
    } catch (const Thrown& thrown) {
        try {
            if (machine) return machine->Leave(thrown);
        } catch (const std::bad_alloc&) {
        }
    } catch (const std::exception&) {
    }
    return KyxStatus::MemoryFailure;
}

template <class Body>
int32_t Do(KyxInstance instance, Body body) {
    if (!instance) return KyxStatus::InvalidHdl;
    return Guard(instance, [&](Machine* machine) { body(*machine); });
}

template <class Result, class Body>
Result Answer(KyxInstance instance, int32_t* status, Body body) {
    Result result = {};
    const int32_t outcome = Do(instance, [&](Machine& machine) { result = body(machine); });
    if (status) *status = outcome;
    return result;
}

std::u16string_view Given(const char16_t* text) {
    if (!text) throw Refused{KyxStatus::MissingParm};
    return text;
}

template <class Kind>
Kind& Need(Value value, Type type, Kind* Value::*kind) {
    if (value.type != type) throw Refused{KyxStatus::InvalidDataType};
    return *(value.*kind);
}
Class& ClassAt(const Machine& machine, KyxHandle handle) {
    return Need(machine.ValueOf(handle), Type::Class, &Value::cls);
}
Array& ArrayAt(const Machine& machine, KyxHandle handle) {
    return Need(machine.ValueOf(handle), Type::Array, &Value::array);
}
Object& ObjectAt(const Machine& machine, KyxHandle handle) {
    return Need(machine.ValueOf(handle), Type::Object, &Value::object);
}
// Where a value is passed, none is null.
Value ValueOrNull(const Machine& machine, KyxHandle handle) {
    return handle ? machine.ValueOf(handle) : Value(Type::Null);
}
Arguments ArgumentsAt(const Machine& machine, int32_t count, const KyxHandle* values) {
    Arguments arguments;
    for (int32_t i = 0; i < count && values; ++i)
        arguments.push_back(ValueOrNull(machine, values[i]));
    return arguments;
}

// What a member is asked of. The scope of a running call, and the root, stand for the top level.
struct Target {
    Value value;
    bool isTopLevel;
};
Target TargetOf(Machine& machine, KyxHandle scope, KyxHandle object) {
    if (object) return {machine.ValueOf(object), false};
    const Value value = scope ? machine.ValueOf(scope) : Value(&machine.Root());
    const bool isTopLevel = value.type == Type::Arguments ||
                            (value.type == Type::Object && value.object == &machine.Root());
    return {isTopLevel ? Value(&machine.Root()) : value, isTopLevel};
}

bool IsClassNamed(const Machine& machine, const Class* cls, const char16_t* name,
                  KyxSymbol symbol) {
    for (; cls; cls = cls->base)
        if (name ? machine.TextOf(cls->name) == name : cls->symbol == symbol) return true;
    return false;
}

// ---- Options ----

Options& OptionsOf(Machine* machine) {
    return machine ? machine->options : libraryOptions;
}

std::u16string ReadOption(Machine* machine, const std::u16string& name) {
    if (name == u"Held") {
        int64_t held = 0;
        for (const auto& [number, live] : machines) held += live->CountHeld();
        return Widen(std::to_string(held));
    }
    if (name == u"Errors") return Widen(std::to_string(reportedErrors));
    const auto found = OptionsOf(machine).find(name);
    if (found == OptionsOf(machine).end()) throw Refused{KyxStatus::NotFound};
    return found->second;
}

// ---- Instances ----

KyxInstance CreateInstance(int32_t* status, const KyxHostBlock* host, const char16_t*, int32_t,
                           int32_t, int64_t, int32_t) {
    KyxInstance instance = 0;
    const int32_t outcome = Guard(0, [&](Machine*) {
        if (machines.size() >= UINT16_MAX) throw Refused{KyxStatus::MemoryFailure};
        do ++lastNumber;
        while (!lastNumber || machines.contains(lastNumber));
        auto machine = std::make_unique<Machine>(lastNumber, host);
        instance = machine->Instance();
        machines[lastNumber] = std::move(machine);
    });
    if (status) *status = outcome;
    return instance;
}

int32_t DestroyInstance(KyxInstance instance) {
    return Do(instance, [&](Machine& machine) {
        if (machine.IsBusy()) throw Refused{KyxStatus::InternalErrorInvalidOp};
        machine.RunOnDelete();
        machines.erase(static_cast<uint16_t>(instance >> 48));
    });
}

int32_t Terminate() {
    std::vector<KyxInstance> instances;
    for (const auto& [number, machine] : machines) instances.push_back(machine->Instance());
    for (const KyxInstance instance : instances) DestroyInstance(instance);
    libraryOptions.clear();
    return KyxStatus::Success;
}

// ---- Reading and setting options ----

int32_t GetOptionString(KyxInstance instance, const char16_t* name, char16_t* buffer,
                        int32_t capacity) {
    return Guard(instance, [&](Machine* machine) {
        const std::u16string text = ReadOption(machine, std::u16string(Given(name)));
        if (!buffer || capacity <= 0 || text.size() >= static_cast<size_t>(capacity))
            throw Refused{KyxStatus::BufferTooSmall};
        *std::copy(text.begin(), text.end(), buffer) = 0;
    });
}
int32_t SetOptionString(KyxInstance instance, const char16_t* name, const char16_t* text) {
    return Guard(instance, [&](Machine* machine) {
        OptionsOf(machine)[std::u16string(Given(name))] = Given(text);
    });
}
int32_t SetOptionInt(KyxInstance instance, const char16_t* name, int32_t value) {
    return Guard(instance, [&](Machine* machine) {
        OptionsOf(machine)[std::u16string(Given(name))] = Widen(std::to_string(value));
    });
}

int32_t HoldValue(KyxInstance instance, KyxHandle value) {
    return Do(instance, [&](Machine& machine) { machine.Hold(value); });
}
int32_t ReleaseValue(KyxInstance instance, KyxHandle value) {
    return Do(instance, [&](Machine& machine) { machine.Release(value); });
}
KyxSymbol NameToSymbol(KyxInstance instance, const char16_t* name, int32_t* status) {
    return Answer<KyxSymbol>(instance, status, [&](Machine& machine) {
        return machine.SymbolOf(machine.NameOf(Given(name)));
    });
}

// ---- New values ----

KyxHandle NewValue(KyxInstance instance, int32_t* status, Value value) {
    return Answer<KyxHandle>(instance, status,
                             [&](Machine& machine) { return machine.HandleOf(value); });
}
KyxHandle NewSpecialValue(KyxInstance instance, int32_t kind, int32_t* status) {
    return Answer<KyxHandle>(instance, status, [&](Machine& machine) {
        if (kind != 2) throw Refused{KyxStatus::OutOfRange};
        return machine.HandleOf(Value(Type::Undefined));
    });
}
KyxHandle NewNull(KyxInstance instance, int32_t* status) {
    return NewValue(instance, status, Value(Type::Null));
}
KyxHandle NewBoolean(KyxInstance instance, int32_t truth, int32_t* status) {
    return NewValue(instance, status, Value(truth != 0));
}
KyxHandle NewInteger(KyxInstance instance, int64_t value, int32_t* status) {
    return NewValue(instance, status, Value(value));
}
KyxHandle NewReal(KyxInstance instance, double value, int32_t* status) {
    return NewValue(instance, status, Value(value));
}
KyxHandle NewString(KyxInstance instance, const char16_t* text, int32_t* status) {
    return Answer<KyxHandle>(instance, status, [&](Machine& machine) {
        return machine.HandleOf(machine.NewText(Given(text)));
    });
}
KyxHandle NewArray(KyxInstance instance, int32_t count, int32_t, int32_t* status) {
    return Answer<KyxHandle>(instance, status, [&](Machine& machine) {
        Array& array = machine.NewArray();
        array.items.reserve(std::clamp(count, 0, 1 << 16));
        return machine.HandleOf(Value(&array));
    });
}
KyxHandle NewNativeAccessor(KyxInstance instance, KyxNative native, int32_t argument,
                            int32_t* status) {
    return Answer<KyxHandle>(instance, status, [&](Machine& machine) {
        if (!native) throw Refused{KyxStatus::MissingParm};
        Method& method = machine.NewMethod(0);
        method.native = native;
        method.tag = argument;
        method.isMember = true;
        return machine.HandleOf(Value(&method));
    });
}

// ---- Classes ----

KyxHandle AttachHandlers(KyxInstance instance, KyxHandle cls, const KYxHandlerRecT* handlers) {
    return Answer<KyxHandle>(instance, nullptr, [&](Machine& machine) {
        Class& target = ClassAt(machine, cls);
        if (!handlers) throw Refused{KyxStatus::MissingParm};
        target.instanceResolver = handlers->instanceMembers;
        target.classResolver = handlers->classMembers;
        return cls;
    });
}
KyxHandle DefineClass(KyxInstance instance, KyxHandle enclosing, const char16_t* name,
                      KyxHandle base, int32_t* status) {
    return Answer<KyxHandle>(instance, status, [&](Machine& machine) {
        Class* outer = enclosing ? &ClassAt(machine, enclosing) : nullptr;
        Class* parent = base ? &ClassAt(machine, base) : nullptr;
        return machine.HandleOf(
            Value(&machine.DefineClass(machine.NameOf(Given(name)), parent, outer)));
    });
}
KyxHandle NewObject(KyxInstance instance, KyxHandle cls, int32_t* status) {
    return Answer<KyxHandle>(instance, status, [&](Machine& machine) {
        return machine.HandleOf(Value(&machine.NewObject(ClassAt(machine, cls))));
    });
}
int32_t UseClass(KyxInstance instance, KyxHandle, KyxHandle cls) {
    return Do(instance, [&](Machine& machine) { machine.UseClass(ClassAt(machine, cls)); });
}
template <Fields Class::*members>
KyxHandle DefineNative(KyxInstance instance, KyxHandle cls, const char16_t* name, KyxNative native,
                       int32_t tag, int32_t, int32_t* status) {
    return Answer<KyxHandle>(instance, status, [&](Machine& machine) {
        Class& target = ClassAt(machine, cls);
        if (!native) throw Refused{KyxStatus::MissingParm};
        Method& method = machine.NewMethod(machine.NameOf(Given(name)));
        method.native = native;
        method.tag = tag;
        (target.*members).Set(method.name, Value(&method));
        return machine.HandleOf(Value(&method));
    });
}
constexpr auto DefineStaticMethod = DefineNative<&Class::members>;
constexpr auto DefineMethod = DefineNative<&Class::methods>;

KyxHandle GetArgument(KyxInstance instance, KyxHandle arguments, int32_t index, int32_t* status) {
    return Answer<KyxHandle>(instance, status, [&](Machine& machine) {
        const Arguments& values =
            Need(machine.ValueOf(arguments), Type::Arguments, &Value::arguments);
        if (index < 0 || static_cast<size_t>(index) >= values.size())
            throw Refused{KyxStatus::IndexOutOfRange};
        return machine.HandleOf(values[index]);
    });
}

// ---- Reading values ----

uint8_t ToBoolean(KyxInstance instance, KyxHandle value, int32_t* status) {
    return Answer<uint8_t>(instance, status,
                           [&](Machine& machine) { return IsTrue(machine.ValueOf(value)); });
}
int64_t ToInteger(KyxInstance instance, KyxHandle value, int32_t* status) {
    return Answer<int64_t>(instance, status, [&](Machine& machine) {
        const Value given = machine.ValueOf(value);
        if (given.type != Type::Integer) throw Refused{KyxStatus::InvalidDataType};
        return given.integer;
    });
}
double ToReal(KyxInstance instance, KyxHandle value, int32_t* status) {
    return Answer<double>(instance, status, [&](Machine& machine) {
        const Value given = machine.ValueOf(value);
        if (!given.IsNumeric()) throw Refused{KyxStatus::InvalidDataType};
        return given.AsNumber();
    });
}
int32_t ToString(KyxInstance instance, KyxHandle value, char16_t* buffer, int32_t capacity,
                 int32_t* length) {
    if (length) *length = 0;
    return Do(instance, [&](Machine& machine) {
        const Value given = machine.ValueOf(value);
        if (given.type != Type::String && given.type != Type::Boolean && !given.IsNumeric())
            throw Refused{KyxStatus::InvalidDataType};
        const std::u16string text = *PlainText(given);
        const size_t size = text.empty() ? 0 : text.size() + 1;
        if (size > INT32_MAX) throw Refused{KyxStatus::OutOfRange};
        if (length) *length = static_cast<int32_t>(size);
        if (!buffer) return;
        if (capacity < 1 || static_cast<size_t>(capacity) < size)
            throw Refused{KyxStatus::BufferTooSmall};
        *std::copy(text.begin(), text.end(), buffer) = 0;
    });
}
uint64_t GetNativeData(KyxInstance instance, KyxHandle object, int32_t* status) {
    return Answer<uint64_t>(instance, status,
                            [&](Machine& machine) { return ObjectAt(machine, object).nativeData; });
}
int32_t SetNativeData(KyxInstance instance, KyxHandle object, uint64_t data) {
    return Do(instance, [&](Machine& machine) { ObjectAt(machine, object).nativeData = data; });
}

// ---- Arrays ----

int32_t ArrayAppend(KyxInstance instance, KyxHandle array, KyxHandle value) {
    return Do(instance, [&](Machine& machine) {
        ArrayAt(machine, array).items.push_back(ValueOrNull(machine, value));
    });
}
int32_t ArrayLength(KyxInstance instance, KyxHandle array, int32_t* status) {
    return Answer<int32_t>(instance, status, [&](Machine& machine) {
        return static_cast<int32_t>(ArrayAt(machine, array).items.size());
    });
}
KyxHandle ArrayGet(KyxInstance instance, KyxHandle array, int32_t index, int32_t* status) {
    return Answer<KyxHandle>(instance, status, [&](Machine& machine) {
        const std::vector<Value>& items = ArrayAt(machine, array).items;
        if (index < 0 || static_cast<size_t>(index) >= items.size())
            throw Refused{KyxStatus::IndexOutOfRange};
        return machine.HandleOf(items[index]);
    });
}
KyxHandle GetArrayClass(KyxInstance instance, KyxHandle array, int32_t* status) {
    return Answer<KyxHandle>(instance, status, [&](Machine& machine) -> KyxHandle {
        const Array& given = ArrayAt(machine, array);
        if (given.elementClass) return machine.HandleOf(Value(given.elementClass));
        Class* common = given.items.empty() ? nullptr : machine.ClassOf(given.items[0]);
        for (const Value& item : given.items)
            while (common && !machine.ClassOf(item)->IsA(common)) common = common->base;
        if (!common || common == machine.classes.object) return 0;
        return machine.HandleOf(Value(common));
    });
}
int32_t SetArrayClass(KyxInstance instance, KyxHandle array, KyxHandle cls) {
    return Do(instance, [&](Machine& machine) {
        ArrayAt(machine, array).elementClass = cls ? &ClassAt(machine, cls) : nullptr;
    });
}

uint8_t IsInstanceOf(KyxInstance instance, KyxHandle value, const char16_t* name,
                     KyxSymbol symbol) {
    return Answer<uint8_t>(instance, nullptr, [&](Machine& machine) {
        return IsClassNamed(machine, machine.ClassOf(machine.ValueOf(value)), name, symbol);
    });
}
uint8_t ClassIsA(KyxInstance instance, KyxHandle cls, const char16_t* name, KyxSymbol symbol) {
    return Answer<uint8_t>(instance, nullptr, [&](Machine& machine) {
        return IsClassNamed(machine, &ClassAt(machine, cls), name, symbol);
    });
}

// ---- Members and calls ----

// The root counts like a value that is held.
KyxHandle GetRootObject(KyxInstance instance, int32_t* status) {
    return Answer<KyxHandle>(instance, status, [&](Machine& machine) {
        const KyxHandle root = machine.HandleOf(Value(&machine.Root()));
        machine.Hold(root);
        return root;
    });
}
int32_t ReleaseRootObject(KyxInstance instance, KyxHandle root) {
    return ReleaseValue(instance, root);
}

KyxHandle Invoke(KyxInstance instance, KyxHandle, KyxHandle self, KyxHandle callable,
                 const char16_t* name, int32_t count, const KyxHandle* values, int32_t* status,
                 int32_t* answer) {
    if (answer) *answer = 0;
    return Answer<KyxHandle>(instance, status, [&](Machine& machine) {
        const Value target = machine.ValueOf(callable);
        const Arguments arguments = ArgumentsAt(machine, count, values);
        const Value result = name && *name
                                 ? machine.CallMember(target, machine.NameOf(name), arguments)
                                 : machine.Call(target, ValueOrNull(machine, self), arguments);
        if (answer) *answer = machine.WasBrokenOff();
        return machine.HandleOf(result);
    });
}
KyxHandle CallMethod(KyxInstance instance, KyxHandle scope, KyxHandle object, const char16_t* name,
                     int32_t count, const KyxHandle* values, int32_t* status) {
    return Answer<KyxHandle>(instance, status, [&](Machine& machine) {
        const Target target = TargetOf(machine, scope, object);
        const Name method = machine.NameOf(Given(name));
        const Arguments arguments = ArgumentsAt(machine, count, values);
        const Value function = target.isTopLevel ? machine.FindGlobal(method)
                                                 : machine.FindMember(target.value, method).value;
        if (!function) throw Refused{KyxStatus::NotFound};
        return machine.HandleOf(machine.Call(function, target.value, arguments));
    });
}
KyxHandle GetMember(KyxInstance instance, KyxHandle scope, KyxHandle object, const char16_t* name,
                    int32_t* status) {
    return Answer<KyxHandle>(instance, status, [&](Machine& machine) {
        const Target target = TargetOf(machine, scope, object);
        const Name member = machine.NameOf(Given(name));
        Value value;
        if (target.isTopLevel)
            value = machine.FindGlobal(member);
        else if (const Member found = machine.FindMember(target.value, member); found.value)
            value = found.kind == MemberKind::Computed ? machine.Call(found.value, target.value, {})
                                                       : found.value;
        if (!value) throw Refused{KyxStatus::NotFound};
        return machine.HandleOf(value);
    });
}
KyxHandle SetMember(KyxInstance instance, KyxHandle scope, KyxHandle object, const char16_t* name,
                    KyxHandle value, int32_t* status) {
    return Answer<KyxHandle>(instance, status, [&](Machine& machine) {
        const Target target = TargetOf(machine, scope, object);
        machine.SetMember(target.value, machine.NameOf(Given(name)), ValueOrNull(machine, value));
        return value;
    });
}
KyxHandle GetField(KyxInstance instance, KyxHandle object, const char16_t* name, int32_t* status) {
    return Answer<KyxHandle>(instance, status, [&](Machine& machine) {
        const Value* field = ObjectAt(machine, object).fields.Find(machine.NameOf(Given(name)));
        if (!field) throw Refused{KyxStatus::MissingProperty};
        return machine.HandleOf(*field);
    });
}
KyxHandle SetField(KyxInstance instance, KyxHandle object, const char16_t* name, KyxHandle value,
                   int32_t, int32_t, int32_t* status) {
    return Answer<KyxHandle>(instance, status, [&](Machine& machine) {
        ObjectAt(machine, object)
            .fields.Set(machine.NameOf(Given(name)), ValueOrNull(machine, value));
        return value;
    });
}
KyxHandle RaiseError(KyxInstance instance, KyxHandle, KyxHandle cls, const char16_t* message,
                     int32_t, int32_t* status) {
    return Answer<KyxHandle>(instance, status, [&](Machine& machine) {
        Class& kind = ClassAt(machine, cls);
        if (!kind.IsA(machine.classes.error)) throw Refused{KyxStatus::InvalidDataType};
        return machine.HandleOf(machine.Raise(kind, std::u16string(Given(message))));
    });
}
int32_t GetMemberKind(KyxInstance instance, KyxHandle scope, KyxHandle object, const char16_t* name,
                      int32_t* status) {
    constexpr int32_t none = 1, value = 2, method = 3;
    return Answer<int32_t>(instance, status, [&](Machine& machine) {
        const Target target = TargetOf(machine, scope, object);
        const Name member = machine.NameOf(Given(name));
        if (target.isTopLevel) {
            const Value found = machine.FindGlobal(member);
            return found.type == Type::Method ? method : found ? value : none;
        }
        const MemberKind kind = machine.FindMember(target.value, member).kind;
        return kind == MemberKind::Method ? method : kind == MemberKind::None ? none : value;
    });
}

}  // namespace

KYxFuncTableT FunctionTable() {
    static const void* table[KyxTableLength] = {};
    const auto enter = [](size_t index, auto function) {
        table[index] = reinterpret_cast<const void*>(function);
    };
#define KYX_ENTRY(index, name, form, result, ...) \
    enter(index, KyxFunctionType<KyxForm::form, result(__VA_ARGS__)>::Type{name});
#include "vm/library/entries.inc"
#undef KYX_ENTRY
    return table;
}

}  // namespace kyx

extern "C" KYxFuncTableT KYXF_Initialize(int32_t* status) {
    PrepareForShortage();
    if (status) *status = KyxStatus::Success;
    return kyx::FunctionTable();
}
