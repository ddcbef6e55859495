// The classes and functions that every machine has.
#include <charconv>

#include "standin/kyx/machine.h"

namespace kyx {

namespace {

Value ArgumentAt(const Arguments& arguments, size_t index) {
    return index < arguments.size() ? arguments[index] : Value(Type::Undefined);
}

void NeedArguments(Machine& machine, const Arguments& arguments, size_t count) {
    if (arguments.size() < count)
        machine.Throw(machine.classes.parmMissing, "an argument is missing",
                      KyxStatus::MissingParm);
}

// ---- Of every value ----

Value ClassTree(Machine& machine, Value self, const Arguments&) {
    std::u16string tree;
    const Class* cls = self.type == Type::Class ? self.cls : machine.ClassOf(self);
    for (; cls; cls = cls->base) tree += machine.TextOf(cls->name) + u'<';
    return machine.NewText(tree);
}

Value ToString(Machine& machine, Value self, const Arguments&) {
    if (const auto text = PlainText(self)) return machine.NewText(*text);
    if (self.type != Type::Array)
        return machine.NewText(machine.TextOf(
            self.type == Type::Class ? self.cls->name : machine.ClassOf(self)->name));
    std::u16string text = u"[";
    for (size_t i = 0; i < self.array->items.size(); ++i)
        text += (i ? u", " : u"") + ToText(machine, self.array->items[i]);
    return machine.NewText(text + u"]");
}

Value TestTruth(Machine&, Value self, const Arguments&) {
    return Value(IsTrue(self));
}

Value IsOther(Machine& machine, Value self, const Arguments& arguments) {
    const Value other = ArgumentAt(arguments, 0);
    return Value(int64_t{machine.HandleOf(self) != machine.HandleOf(other)});
}

// ---- Of numbers and texts ----

Value ToInteger(Machine& machine, Value self, const Arguments&) {
    if (self.type == Type::Integer) return self;
    if (self.type == Type::Boolean) return Value(int64_t{self.truth});
    if (self.type == Type::Number && self.number > -0x1p63 && self.number < 0x1p63)
        return Value(static_cast<int64_t>(self.number));
    if (self.type == Type::String) {
        const std::string digits = Narrow(self.text->View());
        int64_t value = 0;
        const char* end = digits.data() + digits.size();
        const auto result = std::from_chars(digits.data(), end, value);
        if (result.ec == std::errc() && result.ptr == end) return Value(value);
    }
    machine.Throw(machine.classes.typeError, "this is no integer", KyxStatus::InvalidDataType);
}

// ---- Arrays and structures ----

// Scripts that extend a call to another object's method end up here with anything.
Array& ArrayOf(Machine& machine, Value self) {
    if (self.type != Type::Array) machine.Throw(machine.classes.typeError, "this is no Array");
    return *self.array;
}

Value& ItemAt(Machine& machine, Value self, const Arguments& arguments) {
    Array& array = ArrayOf(machine, self);
    const Value index = ArgumentAt(arguments, 0);
    if (index.type != Type::Integer)
        machine.Throw(machine.classes.typeError, "an index is an Integer");
    if (index.integer < 0 || static_cast<uint64_t>(index.integer) >= array.items.size())
        machine.Throw(machine.classes.runtimeError,
                      "there is no element " + std::to_string(index.integer) + " in an Array of " +
                          std::to_string(array.items.size()),
                      KyxStatus::IndexOutOfRange);
    return array.items[index.integer];
}

Value GetItem(Machine& machine, Value self, const Arguments& arguments) {
    return ItemAt(machine, self, arguments);
}

Value SetItem(Machine& machine, Value self, const Arguments& arguments) {
    NeedArguments(machine, arguments, 2);
    return ItemAt(machine, self, arguments) = arguments[1];
}

Value Append(Machine& machine, Value self, const Arguments& arguments) {
    Array& array = ArrayOf(machine, self);
    array.items.insert(array.items.end(), arguments.begin(), arguments.end());
    return self;
}

Value ToArray(Machine&, Value self, const Arguments&) {
    return self;
}

Value ArraySize(Machine& machine, Value self, const Arguments& arguments) {
    if (!arguments.empty())
        machine.Throw(machine.classes.runtimeError, "size can't be set", KyxStatus::ReadOnly);
    return Value(static_cast<int64_t>(ArrayOf(machine, self).items.size()));
}

Value GetInstProps(Machine& machine, Value self, const Arguments&) {
    Array& names = machine.NewArray();
    if (self.type == Type::Object)
        for (const auto& [name, value] : self.object->fields.All())
            names.items.push_back(machine.NewText(machine.TextOf(name)));
    return Value(&names);
}

// ---- References to methods ----

Value MakeMethodRef(Machine& machine, Value self, const Arguments& arguments) {
    NeedArguments(machine, arguments, 2);
    Class* cls = machine.classes.methodRef;
    if (self.type == Type::Class && self.cls->IsA(cls)) cls = self.cls;
    Object& reference = machine.NewObject(*cls);
    reference.fields.Set(machine.NameOf(u"target"), arguments[0]);
    reference.fields.Set(machine.NameOf(u"method"), arguments[1]);
    return Value(&reference);
}

Value RunMethodRef(Machine& machine, Value self, const Arguments& arguments) {
    const Value target = machine.GetMember(self, machine.NameOf(u"target"));
    return machine.Call(machine.GetMember(self, machine.NameOf(u"method")), target, arguments);
}

// ---- Functions ----

Value StartRun(Machine& machine, Value, const Arguments& arguments) {
    NeedArguments(machine, arguments, 1);
    return machine.RunFile(ToText(machine, arguments[0]));
}

Value Import(Machine& machine, Value, const Arguments& arguments) {
    NeedArguments(machine, arguments, 1);
    return machine.Import(ToText(machine, arguments[0]));
}

Value Print(Machine& machine, Value, const Arguments& arguments) {
    for (const Value& argument : arguments) machine.Print(ToText(machine, argument));
    return Value(Type::Null);
}

template <bool isCharacter>
Value Ask(Machine& machine, Value, const Arguments& arguments) {
    return machine.NewText(
        machine.Ask(arguments.empty() ? u"" : ToText(machine, arguments[0]), isCharacter));
}

// ---- The tables ----

struct ClassRow {
    const char16_t* name;
    Class* BuiltInClasses::*cls;
    Class* BuiltInClasses::*base;
    bool hasPlainValues;
};
using Classes = BuiltInClasses;
constexpr ClassRow ClassRows[] = {
    {u"NullClass", &Classes::null, &Classes::object, true},
    {u"UndefinedClass", &Classes::undefined, &Classes::object, true},
    {u"Boolean", &Classes::boolean, &Classes::object, true},
    {u"Integer", &Classes::integer, &Classes::object, true},
    {u"Number", &Classes::number, &Classes::object, true},
    {u"String", &Classes::string, &Classes::object, true},
    {u"Array", &Classes::array, &Classes::object, true},
    {u"MethodClass", &Classes::method, &Classes::object, true},
    {u"Struct", &Classes::structure, &Classes::object, false},
    {u"MethodRef", &Classes::methodRef, &Classes::object, false},
    {u"Metric", &Classes::metric, &Classes::object, false},
    {u"Error", &Classes::error, &Classes::object, false},
    {u"TypeError", &Classes::typeError, &Classes::error, false},
    {u"ParmMissingError", &Classes::parmMissing, &Classes::error, false},
    {u"InternalError", &Classes::internalError, &Classes::error, false},
    {u"RuntimeError", &Classes::runtimeError, &Classes::error, false},
    {u"SyntaxError", &Classes::syntaxError, &Classes::error, false},
};

struct MethodRow {
    Class* BuiltInClasses::*cls;
    const char16_t* name;
    BuiltIn function;
    bool isMember = false;
};
constexpr MethodRow MethodRows[] = {
    {&Classes::object, u"classTree", ClassTree},
    {&Classes::object, u"toString", ToString},
    {&Classes::object, u"isTrue", TestTruth},
    {&Classes::object, u"z$", IsOther},
    {&Classes::integer, u"toInteger", ToInteger},
    {&Classes::number, u"toInteger", ToInteger},
    {&Classes::string, u"toInteger", ToInteger},
    {&Classes::boolean, u"toInteger", ToInteger},
    {&Classes::array, u"[]", GetItem},
    {&Classes::array, u"[]=", SetItem},
    {&Classes::array, u"append", Append},
    {&Classes::array, u"toArray", ToArray},
    {&Classes::array, u"size", ArraySize, true},
    {&Classes::structure, u"getInstProps", GetInstProps},
    {&Classes::methodRef, u"run", RunMethodRef},
};

struct FunctionRow {
    const char16_t* name;
    BuiltIn function;
};
constexpr FunctionRow FunctionRows[] = {
    {u"startRun", StartRun}, {u"import", Import},     {u"print", Print},
    {u"ask", Ask<false>},    {u"askChar", Ask<true>},
};

Value NewBuiltIn(Machine& machine, const char16_t* name, BuiltIn function, bool isMember = false) {
    Method& method = machine.NewMethod(machine.NameOf(name));
    method.builtIn = function;
    method.isMember = isMember;
    return Value(&method);
}

}  // namespace

void DefineBuiltIns(Machine& machine) {
    BuiltInClasses& classes = machine.classes;
    for (const ClassRow& row : ClassRows)
        classes.*row.cls =
            &machine.DefineClass(machine.NameOf(row.name), classes.*row.base, nullptr);
    for (const ClassRow& row : ClassRows) (classes.*row.cls)->hasPlainValues = row.hasPlainValues;
    for (const MethodRow& row : MethodRows)
        (classes.*row.cls)
            ->methods.Set(machine.NameOf(row.name),
                          NewBuiltIn(machine, row.name, row.function, row.isMember));
    classes.methodRef->members.Set(machine.NameOf(u"make"),
                                   NewBuiltIn(machine, u"make", MakeMethodRef));
    for (const FunctionRow& row : FunctionRows)
        machine.Root().fields.Set(machine.NameOf(row.name),
                                  NewBuiltIn(machine, row.name, row.function));
}

}  // namespace kyx
