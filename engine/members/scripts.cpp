// Members of texts, and of the values that name files, scripts and procedures.
#include "base/utilities.h"
#include "engine/language/script.h"
#include "engine/members/value_members.h"
#include "engine/state/engine_state.h"
#include "values/called_values.h"
#include "values/engine_services.h"
#include "values/object_manager.h"
#include "values/zym_object.h"

namespace {

// ---- Texts ----

// A method of the text service, applied to this text.
Result GetTextMethod(const Value& value, const Value& name) {
    ZymObjectManager* manager = engineState ? engineState->objectManager : nullptr;
    ZymObjectInterface* service = manager ? manager->FindService(ObjectKind::eStr) : nullptr;
    if (!service || !service->Members().FindMethod(name.AsText())) return NoMember;
    return MakeMethodValue(service, name.AsText(), value);
}

// Otherwise the text names a script, and the member one of its procedures.
Result GetOtherOfText(THRSTR*, const Value& value, const Value& name) {
    if (!name.Is(DataType::VarName)) return NoMember;
    Result method = GetTextMethod(value, name);
    return method ? method : MakeSubValue(value.AsText(), name.AsText(), nullptr, nullptr);
}

// ---- Files ----

Result GetFileName(THRSTR*, const Value& value) {
    return Value::FromHeapText(engineServices.channelFileName(value.AsInteger()));
}
constexpr Member fileRows[] = {
    {"FileName", GetFileName},
};

// ---- Libraries and scripts ----

// A script in the library's folder. A member cannot hold a dot: "#" stands for it.
Result GetScriptOfLibrary(THRSTR*, const Value& value, const Value& name) {
    if (!name.Is(DataType::VarName)) return NoMember;
    std::string file(name.AsText());
    ReplaceAllOccurrences(file, "#", ".");
    std::string path = value.As<DataType::LibVar>().path;
    if (!path.ends_with('\\')) path += '\\';
    return Value::Adopt<DataType::ScriptVar>(ScriptVarValue(path + file, nullptr));
}

constexpr Member libVarRows[] = {
    TextMember<DataType::LibVar, &LibVarValue::path>("LibPath"),
};

Result GetSubOfScript(THRSTR*, const Value& value, const Value& name) {
    if (!name.Is(DataType::VarName)) return NoMember;
    const ScriptVarValue& named = value.As<DataType::ScriptVar>();
    // One that was made of a text has no path by which it could be found again.
    ZymScript* script = named.Script();
    ZymProc* procedure = script ? script->FindProc(name.AsText()) : nullptr;
    return MakeSubValue(named.path, name.AsText(), script, procedure);
}

// With another path the value names another script.
int32_t SetFilePath(THRSTR*, Value& target, const Value& value) {
    target =
        Value::Adopt<DataType::ScriptVar>(ScriptVarValue(std::string(value.AsText()), nullptr));
    return 0;
}

constexpr Member scriptVarRows[] = {
    {"FilePath", GetText<DataType::ScriptVar, &ScriptVarValue::path>, DataType::String,
     SetFilePath},
};

// ---- Procedures ----

Result GetObjectOfSub(THRSTR*, const Value& value) {
    const Value& object = value.As<DataType::SubVar>().object;
    return object.AsObject() ? Result(object) : NoMember;
}
Result GetMethodData(THRSTR*, const Value& value) {
    return value.As<DataType::SubVar>().methodData;
}

// What the names were resolved to is looked up again at the next call.
SubVarValue& ChangeSub(Value& target) {
    SubVarValue& sub = target.Change<DataType::SubVar>();
    sub.script = {};
    sub.procedure = nullptr;
    return sub;
}

int32_t SetObjectOfSub(THRSTR*, Value& target, const Value& value) {
    ChangeSub(target).object = value;
    return 0;
}
int32_t SetScriptName(THRSTR*, Value& target, const Value& value) {
    SubVarValue& sub = ChangeSub(target);
    sub.object = sub.methodData = Value();
    sub.scriptName = value.AsText();
    return 0;
}
int32_t SetSubName(THRSTR*, Value& target, const Value& value) {
    ChangeSub(target).subName = value.AsText();
    return 0;
}
int32_t SetMethodData(THRSTR*, Value& target, const Value& value) {
    target.Change<DataType::SubVar>().methodData = value;
    return 0;
}

constexpr Member subVarRows[] = {
    {"ZymObject", GetObjectOfSub, DataType::ZymObject, SetObjectOfSub},
    {"ScriptName", GetText<DataType::SubVar, &SubVarValue::scriptName>, DataType::String,
     SetScriptName},
    {"SubName", GetText<DataType::SubVar, &SubVarValue::subName>, DataType::String, SetSubName},
    {"SubMethodData", GetMethodData, 0, SetMethodData},
};

}  // namespace

constinit const ValueMembers stringMembers{"String", {}, GetOtherOfText, true};
constinit const ValueMembers fileMembers{"File", fileRows};
constinit const ValueMembers libVarMembers{"LibVar", libVarRows, GetScriptOfLibrary};
constinit const ValueMembers scriptVarMembers{"ScriptVar", scriptVarRows, GetSubOfScript};
constinit const ValueMembers subVarMembers{"SubVar", subVarRows};
