// Looking members up, and calling what was found.
#include <processthreadsapi.h>

#include "standin/kyx/evaluator.h"
#include "standin/kyx/machine.h"

namespace kyx {

namespace {

constexpr int DeepestCall = 200;
// What natives and their host may need of the stack below a script.
constexpr uintptr_t StackReserve = 256 * 1024;

// The members of classes in front of the class that a script made of them.
bool IsClosed(const Class* cls, KyxResolver Class::*resolver) {
    bool hasResolver = false;
    for (; cls; cls = cls->base) {
        if (cls->isOfScript) return false;
        hasResolver = hasResolver || cls->*resolver;
    }
    return hasResolver;
}

}  // namespace

bool IsStackLow() {
    ULONG_PTR low = 0, high = 0;
    GetCurrentThreadStackLimits(&low, &high);
    return reinterpret_cast<uintptr_t>(__builtin_frame_address(0)) < low + StackReserve;
}

void Machine::CheckDepth() {
    if (callDepth_ > DeepestCall || IsStackLow())
        Throw(classes.runtimeError, "the calls are nested too deeply", KyxStatus::StackOverflow);
}

// For messages: a class by its name, and an object by that of its class.
std::string Machine::Describe(Value value) const {
    return Narrow(TextOf(value.type == Type::Class ? value.cls->name : ClassOf(value)->name));
}

// ---- Looking up ----

// Scripts read the same members again and again, so a function that computes one is asked for once.
Member Machine::Resolve(KyxResolver resolver, Name name) {
    const auto known = computedMembers_.find({resolver, name});
    if (known != computedMembers_.end()) return {MemberKind::Computed, known->second};
    KYxResolveFrameT frame = {Instance(), 0, TextOf(name).c_str(), 0, 0, 0};
    const auto raised = std::exchange(raised_, {}), passing = std::exchange(passing_, {});
    int32_t status;
    {
        const Deeper deeper(nativeDepth_);
        status = resolver(&frame);
    }
    raised_ = raised;
    passing_ = passing;
    if (status || !frame.found || !frame.handler) return {};
    const Value handler = ValueOf(frame.handler);
    if (frame.handlerFlags != KyxHandlerFlags::Accessor) return {MemberKind::Value, handler};
    computedMembers_[{resolver, name}] = handler;
    return {MemberKind::Computed, handler};
}

Member Machine::FindInChain(Class& cls, Name name, bool ofClass) {
    const auto fields = ofClass ? &Class::members : &Class::methods;
    for (Class* at = &cls; at; at = at->base)
        if (const Value* found = (at->*fields).Find(name)) {
            if (found->type != Type::Method) return {MemberKind::Value, *found};
            return {found->method->isMember ? MemberKind::Computed : MemberKind::Method, *found};
        }
    const auto resolver = ofClass ? &Class::classResolver : &Class::instanceResolver;
    for (Class* at = &cls; at; at = at->base)
        if (at->*resolver)
            if (const Member member = Resolve(at->*resolver, name); member.value) return member;
    return {};
}

Member Machine::FindMember(Value target, Name name) {
    if (target.type == Type::Object)
        if (const Value* field = target.object->fields.Find(name))
            return {field->type == Type::Method ? MemberKind::Method : MemberKind::Value, *field};
    if (target.type == Type::Class)
        if (const Member member = FindInChain(*target.cls, name, true); member.value) return member;
    return FindInChain(*ClassOf(target), name, false);
}

Value Machine::FindGlobal(Name name) {
    if (const Value* field = root_->fields.Find(name)) return *field;
    for (Class* cls : usedClasses_) {
        const Member member = FindInChain(*cls, name, true);
        if (member.kind == MemberKind::Computed) return Call(member.value, Value(cls), {});
        if (member.value) return member.value;
    }
    return {};
}

Value Machine::GetMember(Value target, Name name) {
    const Member member = FindMember(target, name);
    if (!member.value)
        Throw(classes.runtimeError, Describe(target) + " has no member " + Narrow(TextOf(name)),
              KyxStatus::NotFound);
    return member.kind == MemberKind::Computed ? Call(member.value, target, {}) : member.value;
}

void Machine::SetMember(Value target, Name name, Value value) {
    const bool ofClass = target.type == Type::Class;
    if (target.type != Type::Object && !ofClass)
        Throw(classes.typeError,
              "no member of " + Describe(target) + " can be set: " + Narrow(TextOf(name)));
    Class* cls = ofClass ? target.cls : target.object->cls;
    const auto resolver = ofClass ? &Class::classResolver : &Class::instanceResolver;
    for (Class* at = cls; at; at = at->base) {
        const Member member = at->*resolver ? Resolve(at->*resolver, name) : Member();
        if (member.kind == MemberKind::Computed) return void(Call(member.value, target, {value}));
        if (member.value)
            Throw(classes.runtimeError, Narrow(TextOf(name)) + " can't be set",
                  KyxStatus::ReadOnly);
    }
    if (IsClosed(cls, resolver))
        Throw(classes.runtimeError,
              Narrow(TextOf(cls->name)) + " has no member " + Narrow(TextOf(name)),
              KyxStatus::MissingProperty);
    (ofClass ? target.cls->members : target.object->fields).Set(name, value);
}

// ---- Calling ----

Value Machine::CallMember(Value target, Name name, const Arguments& arguments) {
    const Member member = FindMember(target, name);
    if (!member.value)
        Throw(classes.runtimeError, Describe(target) + " has no method " + Narrow(TextOf(name)),
              KyxStatus::NotFound);
    return Call(member.value, target, arguments);
}

Value Machine::Call(Value callable, Value self, const Arguments& arguments) {
    const Deeper deeper(callDepth_);
    CheckDepth();
    wasBrokenOff_ = false;
    if (callable.type == Type::Method) return CallMethod(*callable.method, self, arguments);
    if (callable.type == Type::Class) return Construct(*callable.cls, arguments);
    if (callable.type == Type::Object && callable.object->cls->IsA(classes.methodRef))
        return CallMember(callable, NameOf(u"run"), arguments);
    Throw(classes.typeError, Describe(callable) + " can't be called");
}

Value Machine::Construct(Class& cls, const Arguments& arguments) {
    if (&cls == classes.array) return Value(&NewArray(arguments));
    if (cls.hasPlainValues)
        Throw(classes.typeError, "there are no objects of class " + Narrow(TextOf(cls.name)));
    const Value object(&NewObject(cls));
    const Member onInit = FindInChain(cls, NameOf(u"onInit"), false);
    if (onInit.kind == MemberKind::Method)
        Call(onInit.value, object, arguments);
    else if (!arguments.empty())
        Throw(classes.typeError, Narrow(TextOf(cls.name)) + " takes no arguments");
    return object;
}

Value Machine::CallMethod(const Method& method, Value self, const Arguments& arguments) {
    if (method.function) return CallFunction(*method.function, self, arguments);
    if (method.native) return CallNative(method, self, arguments);
    return method.builtIn(*this, self, arguments);
}

Value Machine::CallFunction(const Function& function, Value self, const Arguments& arguments) {
    if (arguments.size() > function.parameters.size())
        Throw(classes.typeError,
              Narrow(TextOf(function.name)) + " has " + std::to_string(function.parameters.size()) +
                  " parameters and was given " + std::to_string(arguments.size()) + " arguments");
    Frame frame = {frame_, function.program, 0, self, false, {}};
    for (size_t i = 0; i < function.parameters.size(); ++i)
        frame.locals.emplace_back(function.parameters[i],
                                  i < arguments.size() ? arguments[i] : Value(Type::Undefined));
    return Evaluator(*this, frame).Run(function.body);
}

Value Machine::CallNative(const Method& method, Value self, const Arguments& arguments) {
    slots_.push_back({Value(&arguments)});
    const size_t place = slots_.size() - 1;
    KYxCallFrameT frame = {Instance(),     Instance() | place,
                           HandleOf(self), static_cast<int32_t>(arguments.size()),
                           method.tag,     0};
    auto raised = std::exchange(raised_, {}), passing = std::exchange(passing_, {});
    int32_t status;
    {
        const Deeper deeper(nativeDepth_);
        status = method.native(&frame);
    }
    slots_[place].value = {};
    std::swap(raised, raised_);
    std::swap(passing, passing_);
    if (raised) throw *raised;
    if (passing && status) throw *passing;
    if (passing) Report(*passing);  // the native went on without the answer
    if (status)
        Throw(classes.runtimeError,
              (method.name ? Narrow(TextOf(method.name)) + ": " : "") + StatusName(status) + " (" +
                  std::to_string(status) + ")",
              status);
    return frame.result ? ValueOf(frame.result) : Value(Type::Null);
}

}  // namespace kyx
