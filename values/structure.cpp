#include "values/structure.h"

#include <optional>

#include "base/numbers.h"
#include "base/status.h"
#include "base/strings.h"
#include "values/conversions.h"

namespace {

// A variable by an Integer position from 1, or by a name.
struct VariableIndex {
    VariableIndex(THRSTR* run, const EVarList& list, const Value& index) {
        if (index.Is(DataType::Integer)) {
            variable = list.At(index.AsInteger() - 1);
            if (!variable) error = Status::OutOfRange;
            return;
        }
        const Result text = ConvertValue(run, DataType::String, index);
        error = text.Status();
        if (error) return;
        name = text->AsText();
        variable = list.Find(NameKey(name));
    }

    int32_t error = 0;
    std::string name;  // empty for a position
    EVar* variable = nullptr;
};

Value ValueOf(EVar* member, Absence otherwise = Absence::NeverSet) {
    return member ? member->GetData() : Value::Missing(otherwise);
}

}  // namespace

StructZymObject::StructZymObject() : ZymObjectInterface("EStructure") {
    kind = ObjectKind::EStructure;
    freedWithoutReferences = true;
}

const ObjectMembers& StructZymObject::Members() const {
    using Structure = StructZymObject;
    static constexpr ObjectProperty properties[] = {
        {"MemberNameList", Get<&Structure::GetNames>},
        {"ObjectName", Get<&Structure::GetObjectName>},
        {"ObjectSize", Get<&Structure::GetCount>},
        {"Size", Get<&Structure::GetCount>},
        {"Count", Get<&Structure::GetCount>},
    };
    static constexpr ObjectMethod methods[] = {
        {"Add", Call<&Structure::AddMember>},
        {"AddMember", Call<&Structure::AddMember>},
        {"AddMemberWithName", Call<&Structure::AddMemberWithName>},
        {"GetMemberWithName", Call<&Structure::GetMemberWithName>},
        {"Remove", Call<&Structure::RemoveMember>},
        {"RemoveMember", Call<&Structure::RemoveMember>},
    };
    static constexpr ObjectMembers rows{properties, methods};
    return rows;
}

int32_t StructZymObject::SetUp(THRSTR* run, Arguments arguments) {
    return AddMember(run, arguments).Status();
}

int32_t StructZymObject::FreeContents() {
    members.DeleteAll();
    return 0;
}

std::vector<std::string> StructZymObject::GetPropertyNameList(int32_t listKind) {
    std::vector<std::string> names;
    if (listKind == 0)
        for (const EVar* member : members) names.emplace_back(member->Name());
    return names;
}

// ---- Members ----

Result StructZymObject::GetValueByProperty(THRSTR* run, const Value& property) {
    Result own = ZymObjectInterface::GetValueByProperty(run, property);
    if (own || !property.Is(DataType::VarName)) return own;
    return ValueOf(members.Find(NameKey(property.AsText())), Absence::NotThere);
}
int32_t StructZymObject::SetValueByProperty(THRSTR* run, const Value& property, Value value) {
    if (!property.Is(DataType::VarName)) return Status::InvalidProperty;
    if (Members().FindProperty(property.AsText())) return Status::ReadOnly;
    SetOrCreateVar(members, run, property.AsText(), std::move(value));
    return 0;
}

Result StructZymObject::GetValueByIndex(THRSTR* run, const Value& index) {
    const VariableIndex member(run, members, index);
    return member.error ? Result(Failure{member.error}) : ValueOf(member.variable);
}
int32_t StructZymObject::SetValueByIndex(THRSTR* run, const Value& index, Value value) {
    const VariableIndex member(run, members, index);
    if (member.error) return member.error;
    if (member.variable) return member.variable->SetData(run, std::move(value));
    SetOrCreateVar(members, run, member.name, std::move(value));
    return 0;
}

Value* StructZymObject::FindPlace(const Value* key, bool isIndex) {
    const bool isName = key && key->Is(isIndex ? DataType::String : DataType::VarName);
    if (!isName && !(key && isIndex && key->Is(DataType::Integer))) return nullptr;
    // The object's own names come before those of its members.
    if (!isIndex && (Members().FindProperty(key->AsText()) || Members().FindMethod(key->AsText())))
        return nullptr;
    EVar* member = isName ? members.Find(NameKey(key->AsText())) : members.At(key->AsInteger() - 1);
    return member ? member->ForChange(member->GetData().Type()) : nullptr;
}

Result StructZymObject::GetNames(THRSTR*) {
    return Value::Adopt<DataType::Strings>(members.GetNames());
}
Result StructZymObject::GetCount(THRSTR*) {
    return Value(members.Count());
}

// ---- Methods ----

Result StructZymObject::AddMember(THRSTR* run, Arguments arguments) {
    for (NamedArgument& argument : arguments)
        SetOrCreateVar(members, run, argument.name, std::move(argument.value));
    return Value();
}

namespace {

// Arguments come in pairs: by the names Name and Value, or by position, odd ones being names.
enum class PairPart { None, Name, Value };

PairPart PartOf(const NamedArgument& argument) {
    constexpr std::string_view positional = "FuncArg";
    if (EqualNoCase(argument.name.substr(0, positional.size()), positional)) {
        const std::string number(argument.name.substr(positional.size()));
        return ParseDecimalDigits(number.c_str()) % 2 ? PairPart::Name : PairPart::Value;
    }
    if (IsNamed(argument, {"Name"})) return PairPart::Name;
    return IsNamed(argument, {"Value"}) ? PairPart::Value : PairPart::None;
}

}  // namespace

Result StructZymObject::AddMemberWithName(THRSTR* run, Arguments arguments) {
    int32_t status = 0;
    std::optional<std::string> pendingName;
    Value pendingValue(0);
    const auto store = [&] {
        if (!pendingName) return;  // a value may come before its name
        SetOrCreateVar(members, run, *pendingName, std::move(pendingValue));
        pendingName.reset();
        pendingValue = Value(0);
    };
    for (NamedArgument& argument : arguments) {
        switch (PartOf(argument)) {
            case PairPart::None:
                status = Status::InvalidParameter;
                break;
            case PairPart::Value:
                pendingValue = std::move(argument.value);
                break;
            case PairPart::Name:
                store();
                pendingName = TakeArgAsString(run, argument, &status);
                break;
        }
    }
    if (!status) store();
    return status ? Result(Failure{status}) : Value();
}

Result StructZymObject::GetMemberWithName(THRSTR* run, Arguments arguments) {
    if (arguments.empty()) return Value();
    int32_t error = 0;
    const std::string memberName = TakeArgAsString(run, arguments[0], &error);
    return error ? Result(Failure{error}) : ValueOf(members.Find(NameKey(memberName)));
}

// The names of the arguments count, not their values.
Result StructZymObject::RemoveMember(THRSTR*, Arguments arguments) {
    for (const NamedArgument& argument : arguments) DeleteVarByName(members, argument.name);
    return Value();
}

// ---- Args ----

const ObjectMembers& ArgListZymObject::Members() const {
    using Args = ArgListZymObject;
    static constexpr ObjectProperty properties[] = {
        {"ObjectName", Get<&Args::GetTypeName>},
        {"ObjectSize", Get<&Args::GetCount>},
        {"Size", Get<&Args::GetCount>},
        {"Count", Get<&Args::GetCount>},
    };
    static constexpr ObjectMembers members{properties, {}};
    return members;
}

Result ArgListZymObject::GetTypeName(THRSTR*) {
    return Value("Args");
}
Result ArgListZymObject::GetCount(THRSTR*) {
    return Value(parameters->Count());
}

Result ArgListZymObject::GetValueByIndex(THRSTR* run, const Value& index) {
    const VariableIndex parameter(run, *parameters, index);
    return parameter.error ? Result(Failure{parameter.error}) : ValueOf(parameter.variable);
}
int32_t ArgListZymObject::SetValueByIndex(THRSTR* run, const Value& index, Value value) {
    const VariableIndex parameter(run, *parameters, index);
    if (parameter.variable) parameter.variable->SetData(run, std::move(value));
    return parameter.error;
}
