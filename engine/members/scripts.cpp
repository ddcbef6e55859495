// Members of texts, and of the values that name files, scripts and procedures.
#include <string>

#include "core/engine_services.h"
#include "core/shared_script.h"
#include "core/strings.h"
#include "core/utilities.h"
#include "core/zym_object.h"
#include "engine/client/engine_state.h"
#include "engine/language/script.h"
#include "engine/members/value_members.h"
#include "objects/model/object_manager.h"

namespace {

constexpr uint32_t NamesScript = 2;  // the kind of a ScriptVar that owns no script

// ---- Texts ----

// A method of the text service, applied to this text; null when it has none of that name.
DPKTSTR* GetTextMethod(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    ZymObjectManager* manager = engineState ? engineState->objectManager : nullptr;
    ObjectCall service{manager ? manager->FindService(ObjectKind::eStr) : nullptr};
    if (!service) return nullptr;
    DataPacket key(name);
    DataPacket member;
    const int32_t status = service->GetValueByProperty(run, &key, &member);
    const SpentPacket spent(member.packet);
    if (status || !member.IsType(DataType::SubVar)) return nullptr;
    return MakeResultSubVar(run, nullptr, member.packet->Object(), NameText(name), value, error);
}

// Otherwise the text names a script, and the member one of its procedures.
DPKTSTR* GetOtherOfText(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    if (!NameText(name)) return nullptr;
    DPKTSTR* method = GetTextMethod(run, value, name, error);
    if (method || *error) return method;
    return MakeResultSubVarByName(run, value, value->value.text, NameText(name), nullptr, nullptr,
                                  error);
}

// ---- Files ----

DPKTSTR* GetFileName(THRSTR* run, DPKTSTR* value, int32_t* error) {
    return AdoptText(run, value, engineServices.channelFileName(value->value.integer), error);
}

constexpr Member fileRows[] = {
    {"FileName", GetFileName},
};

// ---- Libraries and scripts ----

// A script in the library's folder. A member cannot hold a dot: "#" stands for it.
DPKTSTR* GetScriptOfLibrary(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    if (!NameText(name)) return nullptr;
    std::string file = NameText(name);
    ReplaceAllOccurrences(file, "#", ".");
    std::string path(View(value->value.library.path));
    if (!path.ends_with('\\')) path += '\\';
    return MakeResultScriptVar(run, value, (path + file).c_str(), nullptr, error);
}

constexpr Member libVarRows[] = {
    TextMember<&Value::library, &LibVarValue::path>("LibPath"),
};

DPKTSTR* GetSubOfScript(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    if (!NameText(name)) return nullptr;
    // One that was made of a text has no path by which it could be found again.
    ZymScript* script = value->Script();
    ZymProc* procedure = script ? script->FindProc(NameText(name)) : nullptr;
    return MakeResultSubVarByName(run, value, value->value.script.path, NameText(name), script,
                                  procedure, error);
}

// With another path the value names another script.
int32_t SetFilePath(const MemberAssignment& assignment) {
    ScriptVarValue& script = assignment.target.script;
    if (int32_t error = ReplaceText(script.path, assignment.value->value.text)) return error;
    auto* former = LinkRecord::Follow<SharedScript>(script.script);
    if (former && script.OwnsScript()) former->LetGo();
    LinkRecord::Release(std::exchange(script.script, nullptr));
    script.kind = NamesScript;
    return 0;
}

constexpr Member scriptVarRows[] = {
    {"FilePath", GetText<&Value::script, &ScriptVarValue::path>, DataType::String, SetFilePath},
};

// ---- Procedures ----

DPKTSTR* GetObjectOfSub(THRSTR* run, DPKTSTR* value, int32_t* error) {
    return value->Object() ? MakeResultZymObject(run, nullptr, value->Object(), error) : nullptr;
}

DPKTSTR* GetMethodData(THRSTR*, DPKTSTR* value, int32_t* error) {
    const DPKTSTR* data = value->value.sub.methodData;
    DPKTSTR* copy = DuplicateDataPacket(data);
    if (data && !copy) *error = Status::MemoryFailure;
    return copy;
}

// What the names were resolved to is looked up again at the next call.
void ForgetProcedure(SubVarValue& sub) {
    LinkRecord::Release(std::exchange(sub.script, nullptr));
    sub.procedure = nullptr;
}

void ReplaceObject(SubVarValue& sub, ZymObjectInterface* object) {
    LinkRecord* former = std::exchange(sub.object, HoldObject(object));
    ForgetProcedure(sub);
    DropObjectLink(former);
}

void ReplaceMethodData(SubVarValue& sub, DPKTSTR* data) {
    DPKTSTR* former = std::exchange(sub.methodData, PacketGuard::Hold(data));
    ReleaseDataPacket(former);
    PacketGuard::LetGo(former);
}

constexpr Member subVarRows[] = {
    {"ZymObject", GetObjectOfSub, DataType::ZymObject,
     [](const MemberAssignment& assignment) {
         ReplaceObject(assignment.target.sub, assignment.value->Object());
         return 0;
     }},
    {"ScriptName", GetText<&Value::sub, &SubVarValue::scriptName>, DataType::String,
     [](const MemberAssignment& assignment) {
         SubVarValue& sub = assignment.target.sub;
         ReplaceObject(sub, nullptr);
         ReplaceMethodData(sub, nullptr);
         return ReplaceText(sub.scriptName, assignment.value->value.text);
     }},
    {"SubName", GetText<&Value::sub, &SubVarValue::subName>, DataType::String,
     [](const MemberAssignment& assignment) {
         assignment.target.sub.procedure = nullptr;
         return ReplaceText(assignment.target.sub.subName, assignment.value->value.text);
     }},
    {"SubMethodData", GetMethodData, 0,
     [](const MemberAssignment& assignment) {
         DPKTSTR* data = DuplicateDataPacket(assignment.value);
         if (!data) return Status::MemoryFailure;
         ReplaceMethodData(assignment.target.sub, data);
         return 0;
     }},
};

}  // namespace

constinit const ValueMembers stringMembers{"String", {}, GetOtherOfText, true};
constinit const ValueMembers fileMembers{"File", fileRows};
constinit const ValueMembers libVarMembers{"LibVar", libVarRows, GetScriptOfLibrary};
constinit const ValueMembers scriptVarMembers{"ScriptVar", scriptVarRows, GetSubOfScript};
constinit const ValueMembers subVarMembers{"SubVar", subVarRows};
