// Reading a member: by the type of the value, with the members that every value has.
#include "base/code_names.h"
#include "base/strings.h"
#include "engine/members/identifiers.h"
#include "engine/members/members.h"
#include "engine/members/value_members.h"
#include "engine/state/run_state.h"
#include "hostkit/calls.h"
#include "hostkit/error_word.h"
#include "values/conversions.h"
#include "values/data_space.h"
#include "values/engine_services.h"
#include "values/zym_object.h"

namespace {

int32_t IsValidObject(const Value& value) {
    if (!value.Is(DataType::Id)) return 0;
    const IdValue id = value.AsId();
    HostSetError(0);
    const bool valid = HostIsValidObject(id.document, id.object);
    const bool answered = !HostError();
    HostSetError(0);
    return valid && answered;
}

Result GetGenericValueProperty(const Value& value, uint32_t code, const ValueMembers* members) {
    switch (code) {
        case MemberCode::ObjectName:
            if (members && members->typeName) return Value(members->typeName);
            return Value(GetValueTypeName(value));
        case MemberCode::Size:
            return Value(members && !members->hasSize ? 1 : GetValueSize(value));
        case MemberCode::IsObject:
            return Value(int32_t{value.Is(DataType::Id)});
        case MemberCode::Valid:
            return Value(IsValidObject(value));
    }
    return Value::Missing();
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

int32_t KindOf(THRSTR* run, const Value& name) {
    return ClassifyName(RunOrCurrent(run), name.AsText());
}

// These describe the name itself; all other members are those of what it stands for.
constexpr Member nameRows[] = {
    {"Exist",
     [](THRSTR* run, const Value& name) {
         return Result(Value(int32_t{KindOf(run, name) != NameKind::Unknown}));
     }},
    {"IsParm",
     [](THRSTR* run, const Value& name) {
         return Result(Value(int32_t{KindOf(run, name) == NameKind::Parameter}));
     }},
    {"IdentScope",
     [](THRSTR* run, const Value& name) {
         const char* kind = LookupNameByCode(kindNames, KindOf(run, name));
         return Result(Value(kind ? kind : "UnKnown"));
     }},
};

// ---- Script objects ----

// An object that has no such member may have a value that does.
Result GetOfObject(THRSTR* run, ZymObjectInterface* target, const Value& name) {
    ObjectCall object{target};
    Result member = object->GetValueByProperty(run, name);
    if (member.Status() != Status::InvalidProperty) return member;
    const Result data = object->GetDataPointer(run);
    return data ? GetValueProperty(run, *data, name) : member;
}

// A loop that remembers its last object or place reads these before its first round has set them:
// `vCollection['key'].Value`, since collections keep their values in members, and `vWord.End`, also
// when the loop began with `vWord = 0`.
bool WasNeverSet(const Value& value, const Value& name) {
    if (!name.Is(DataType::VarName)) return false;
    const std::string_view member = name.AsText();
    if (EqualNoCase(member, "Value")) return value.IsNull() && value.WasNeverSet();
    const bool isNone = value.IsNull() ? !value.NamesNothing() || value.WasNeverSet()
                                       : value.Is(DataType::Integer) && value.AsInteger() == 0;
    return isNone && (EqualNoCase(member, "Begin") || EqualNoCase(member, "End"));
}

}  // namespace

constinit const ValueMembers nameMembers{nullptr, nameRows};

Result GetValueProperty(THRSTR* run, const Value& value, const Value& name) {
    if (ZymObjectInterface* object = value.AsObject()) return GetOfObject(run, object, name);
    const MemberMeaning meaning = MeaningOf(value, name);
    if (value.IsReference() || (value.Is(DataType::VarName) && !meaning.row)) {
        const Result reached = FollowReference(run, value, false);
        return reached ? GetValueProperty(run, *reached, name) : reached;
    }
    const ValueMembers* members = MembersOfType(value.Type());
    const uint32_t code = meaning.generalCode;
    Result result = NoMember;
    if (meaning.row && meaning.row->get)
        result = meaning.row->get(run, value);
    else if (members && members->other &&
             (code == MemberCode::None || (members->ownNamesFirst && code > MemberCode::Size)))
        result = members->other(run, value, name);
    if (result || (result.Status() < 0 && code == MemberCode::None)) return result;
    if (WasNeverSet(value, name)) return Value::Missing(Absence::NeverSet);
    return GetGenericValueProperty(value, code, members);
}
