// Reading a member: by the type of the value, with the members that every value has.
#include "core/code_names.h"
#include "core/conversions.h"
#include "core/data_space.h"
#include "core/engine_services.h"
#include "core/pointers.h"
#include "core/strings.h"
#include "core/type_table.h"
#include "engine/members/members.h"
#include "engine/members/value_members.h"
#include "engine/run/identifiers.h"
#include "hostkit/calls.h"
#include "hostkit/kit.h"

namespace {

int32_t IsValidObject(const DPKTSTR& value) {
    if (value.typeCode != DataType::Id) return 0;
    HostSetError(0);
    const bool valid = HostIsValidObject(value.value.id.document, value.value.id.object);
    const bool answered = !HostError();
    HostSetError(0);
    return valid && answered;
}

DPKTSTR* GetGenericValueProperty(THRSTR* run, DPKTSTR* value, uint32_t code,
                                 const ValueMembers* members, int32_t* error) {
    switch (code) {
        default:
            return MakeResultNull(run, value, error);
        case MemberCode::ObjectName:
            return MakeResultString(
                run, value,
                members && members->typeName ? members->typeName : GetValueTypeName(value), error);
        case MemberCode::Size:
            return MakeResultInteger(run, value,
                                     members && !members->hasSize ? 1 : GetValueSize(value), error);
        case MemberCode::IsObject:
            return MakeResultInteger(run, value, value->typeCode == DataType::Id, error);
        case MemberCode::Valid:
            return MakeResultInteger(run, value, IsValidObject(*value), error);
    }
}

// ---- Names that are given as such ----

constexpr CodeNameRow kindNames[] = {
    {NameKind::HostConstant, "FrameConstant"},
    {NameKind::SystemVariable, "ZymProperty"},
    {NameKind::HostProperty, "FrameProperty"},
    {NameKind::LocalVariable, "LocalVar"},
    {NameKind::Parameter, "ParmVar"},
    {NameKind::GlobalDataSpaceVariable, "SystemGlobalVar"},
    {NameKind::RunVariable, "GlobalVar"},
    {VariableScope::CreatedRun, "NewGlobalVar"},
    {VariableScope::CreatedRun, "NewThreadVar"},
    {NameKind::ObjectType, "ZymObjectVar"},
    {NameKind::Unknown, "Unknown"},
    {0, nullptr},
};

int32_t KindOf(THRSTR* run, const DPKTSTR* name) {
    return ClassifyName(RunOrCurrent(run), name->value.text);
}

// These describe the name itself; all other members are those of what it stands for.
constexpr Member nameRows[] = {
    {"Exist",
     [](THRSTR* run, DPKTSTR* name, int32_t* error) {
         return MakeResultInteger(run, name, KindOf(run, name) != NameKind::Unknown, error);
     }},
    {"IsParm",
     [](THRSTR* run, DPKTSTR* name, int32_t* error) {
         return MakeResultInteger(run, name, KindOf(run, name) == NameKind::Parameter, error);
     }},
    {"IdentScope",
     [](THRSTR* run, DPKTSTR* name, int32_t* error) {
         const char* kind = LookupNameByCode(kindNames, KindOf(run, name));
         return MakeResultString(run, name, kind ? kind : "UnKnown", error);
     }},
};

DPKTSTR* GetNameProperty(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    if (const Member* row = MeaningOf(*value, name).row) return row->get(run, value, error);
    PacketGuard resolved(ResolveIdentifier(run, value, error, true));
    if (!resolved || *error) return resolved.HandOver();
    DPKTSTR* result = GetValueProperty(run, resolved.Get(), name, error);
    if (result == resolved.Get()) return resolved.HandOver();
    ReleaseDataPacket(resolved.Get());  // a variable keeps its own
    return result;
}

constexpr TypeTable<NamedMemberGetter*> getters = {
    {DataType::VarName, GetNameProperty},
    {DataType::ZymObject, GetObjectValueProperty},
    {DataType::VarDataReference, GetVarReferenceProperty},
    {DataType::DataPacketReference, GetPacketReferenceProperty},
    {DataType::FrameObjectReference, GetHostObjectReferenceProperty},
    {DataType::ZymObjectReference, GetObjectReferenceProperty},
};

DPKTSTR* GetProperty(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    if (NamedMemberGetter* get = getters[value->typeCode]) {
        DPKTSTR* result = get(run, value, name, error);
        if (result || *error) return result;
    }
    const MemberMeaning meaning = MeaningOf(*value, name);
    const ValueMembers* members = MembersOfType(value->typeCode);
    const uint32_t code = meaning.generalCode;
    DPKTSTR* result = nullptr;
    if (meaning.row && meaning.row->get)
        result = meaning.row->get(run, value, error);
    else if (members && members->other &&
             (code == MemberCode::None || (members->ownNamesFirst && code > MemberCode::Size)))
        result = members->other(run, value, name, error);
    if (result || (*error && code == MemberCode::None)) return result;
    *error = 0;
    return GetGenericValueProperty(run, value, code, members, error);
}

}  // namespace

constinit const ValueMembers nameMembers{nullptr, nameRows};

DPKTSTR* GetIdPseudoProperty(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    const MemberMeaning meaning = MeaningOf(*value, name);
    if (meaning.row && meaning.row->get) return meaning.row->get(run, value, error);
    const ValueMembers* members = MembersOfType(value->typeCode);
    const uint32_t code = meaning.generalCode;
    return code == MemberCode::None ? nullptr
                                    : GetGenericValueProperty(run, value, code, members, error);
}

DPKTSTR* GetValueProperty(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    int32_t status = value && MayFollow(*value) ? 0 : Status::InternalError;
    if (value) value->DropDeadObject();
    DPKTSTR* result = status ? nullptr : GetProperty(run, value, name, &status);
    if (error) *error = status;
    return result;
}
