#include "objects/containers/structure.h"

#include "core/numbers.h"
#include "objects/containers/argument_names.h"

namespace {

// A variable by an Integer position from 1, or by a name. `name` stays null for a position.
struct VariableIndex {
    VariableIndex(THRSTR* run, const EVarList& list, DataPacket* index) {
        if (index->IsType(DataType::Integer)) {
            variable = FindVarByIndex(&list, index->packet->value.integer - 1);
            if (!variable) error = Status::OutOfRange;
            return;
        }
        name.reset(index->GetStringCopy(run, &error));
        if (!error) variable = FindVarByName(&list, name.get());
    }

    int32_t error = 0;
    HeapText name;
    EVar* variable = nullptr;
};

int32_t GiveReference(THRSTR* run, EVar* member, DataPacket* result) {
    return member ? result->SetVarDataReference(run, member) : result->SetNull(run);
}

}  // namespace

StructZymObject::StructZymObject() : ObjectWithMembers("EStructure") {
    kind = ObjectKind::EStructure;
    freedWithoutReferences = true;
}

std::span<const StructZymObject::Property> StructZymObject::Properties() {
    using Structure = StructZymObject;
    static constexpr Property rows[] = {
        {"MemberNameList", &Structure::GetNames}, {"ObjectName", &Structure::GetObjectName},
        {"ObjectSize", &Structure::GetCount},     {"Size", &Structure::GetCount},
        {"Count", &Structure::GetCount},
    };
    return rows;
}

std::span<const StructZymObject::Method> StructZymObject::Methods() {
    using Structure = StructZymObject;
    static constexpr Method rows[] = {
        {"Add", &Structure::AddMember},
        {"AddMember", &Structure::AddMember},
        {"AddMemberWithName", &Structure::AddMemberWithName},
        {"GetMemberWithName", &Structure::GetMemberWithName},
        {"Remove", &Structure::RemoveMember},
        {"RemoveMember", &Structure::RemoveMember},
    };
    return rows;
}

int32_t StructZymObject::SetUp(THRSTR* run, NamedArgList* list) {
    return AddMember(run, list, nullptr);
}

int32_t StructZymObject::FreeContents() {
    members.DeleteAll();
    return 0;
}

const char* const* StructZymObject::GetPropertyNameList(int32_t listKind, uint32_t* callerFrees) {
    *callerFrees = 0;
    if (listKind != 0 || !members.count) return nullptr;
    auto** names = static_cast<char**>(AllocZeroedArray(members.count + 1, sizeof(char*)));
    if (!names) return nullptr;
    uint32_t filled = 0;
    for (EVar& member : Items<EVar>(members)) names[filled++] = StrDup(member.name);
    *callerFrees = 1;
    return names;
}

// ---- Members ----

int32_t StructZymObject::SetMember(THRSTR* run, const char* memberName, DataPacket* value) {
    EVar* member = SetOrCreateVar(&members, run, memberName, value->packet, EVar::OwnName);
    if (!member) return Status::InvalidProperty;
    member->container = this;
    return 0;
}

int32_t StructZymObject::RemoveMemberByName(THRSTR*, const char* memberName) {
    return DeleteVarByName(&members, memberName) ? 0 : Status::InvalidProperty;
}

int32_t StructZymObject::GetOtherMember(THRSTR* run, const char* memberName, DataPacket* result) {
    return GiveReference(run, FindVarByName(&members, memberName), result);
}
int32_t StructZymObject::SetOtherMember(THRSTR* run, const char* memberName, DataPacket* value) {
    return SetMember(run, memberName, value);
}

int32_t StructZymObject::GetValueByIndex(THRSTR* run, DataPacket* index, DataPacket* result) {
    const VariableIndex member(run, members, index);
    return member.error ? member.error : GiveReference(run, member.variable, result);
}

int32_t StructZymObject::SetValueByIndex(THRSTR* run, DataPacket* index, DataPacket* value) {
    const VariableIndex member(run, members, index);
    if (member.error) return member.error;
    if (member.name) return SetMember(run, member.name.get(), value);
    member.variable->SetData(run, value->packet);
    return 0;
}

int32_t StructZymObject::GetNames(THRSTR* run, DataPacket* result) {
    HostStringList names;
    if (int32_t error = GetVarNames(&members, &names)) return error;
    return result->AdoptStrings(run, &names);
}
int32_t StructZymObject::GetCount(THRSTR* run, DataPacket* result) {
    return result->SetInt(run, members.count);
}

// ---- Methods ----

int32_t StructZymObject::AddMember(THRSTR* run, NamedArgList* arguments, DataPacket*) {
    for (const NamedArg& argument : Arguments(arguments)) {
        DataPacket value(argument.value);
        SetMember(run, argument.name, &value);
    }
    return 0;
}

namespace {

// Arguments come in pairs: by the names Name and Value, or by position, odd ones being names.
enum class PairPart { None, Name, Value };

PairPart PartOf(const NamedArg& argument) {
    constexpr std::string_view positional = "FuncArg";
    const std::string_view name = View(argument.name);
    if (name.starts_with(positional))
        return ParseDecimalDigits(argument.name + positional.size()) % 2 ? PairPart::Name
                                                                         : PairPart::Value;
    if (IsNamed(argument, {"Name"})) return PairPart::Name;
    return IsNamed(argument, {"Value"}) ? PairPart::Value : PairPart::None;
}

}  // namespace

int32_t StructZymObject::AddMemberWithName(THRSTR* run, NamedArgList* arguments, DataPacket*) {
    int32_t status = 0;
    HeapText pendingName;
    PacketGuard pendingValue;
    const auto store = [&] {
        if (!pendingName) return;
        DataPacket value(pendingValue.Get());
        SetMember(run, pendingName.get(), &value);
        pendingName.reset();
        pendingValue.Reset();
    };
    for (int32_t i = 0; arguments && i < arguments->count; ++i) {
        switch (PartOf(arguments->items[i])) {
            case PairPart::None:
                status = Status::InvalidParameter;
                break;
            case PairPart::Value:
                pendingValue.Reset(arguments->Take(i));
                break;
            case PairPart::Name:
                store();
                pendingName.reset(TakeArgAsString(run, arguments, i, &status));
                break;
        }
    }
    if (!status) store();
    return status;
}

int32_t StructZymObject::GetMemberWithName(THRSTR* run, NamedArgList* arguments,
                                           DataPacket* result) {
    if (!arguments || arguments->count < 1) return 0;
    int32_t error = 0;
    const HeapText memberName(TakeArgStringNoCopy(run, arguments, 0, &error));
    const int32_t status =
        GiveReference(run, error ? nullptr : FindVarByName(&members, memberName.get()), result);
    return error ? error : status;
}

// The names of the arguments count, not their values.
int32_t StructZymObject::RemoveMember(THRSTR* run, NamedArgList* arguments, DataPacket*) {
    for (const NamedArg& argument : Arguments(arguments)) RemoveMemberByName(run, argument.name);
    return 0;
}

// ---- Args ----

ArgListZymObject::ArgListZymObject(ZymParmDataSpace* parameters)
    : ObjectWithMembers(false), parameters(parameters) {}

std::span<const ArgListZymObject::Property> ArgListZymObject::Properties() {
    using Args = ArgListZymObject;
    static constexpr Property rows[] = {
        {"ObjectName", &Args::GetTypeName},
        {"ObjectSize", &Args::GetCount},
        {"Size", &Args::GetCount},
        {"Count", &Args::GetCount},
    };
    return rows;
}

int32_t ArgListZymObject::GetTypeName(THRSTR* run, DataPacket* result) {
    return result->SetString(run, "Args");
}
int32_t ArgListZymObject::GetCount(THRSTR* run, DataPacket* result) {
    return result->SetInt(run, parameters->count);
}

int32_t ArgListZymObject::GetValueByIndex(THRSTR* run, DataPacket* index, DataPacket* result) {
    const VariableIndex parameter(run, *parameters, index);
    if (parameter.error) return parameter.error;
    DPKTSTR* value = parameter.variable ? parameter.variable->GetData() : nullptr;
    if (!value) return result->SetNull(run);
    result->packet = value;
    return 0;
}

int32_t ArgListZymObject::SetValueByIndex(THRSTR* run, DataPacket* index, DataPacket* value) {
    const VariableIndex parameter(run, *parameters, index);
    if (parameter.variable) parameter.variable->SetData(run, value->packet);
    return parameter.error;
}
