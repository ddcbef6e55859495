#include "values/data_space.h"

#include "base/status.h"
#include "values/engine_services.h"
#include "values/zym_object.h"

EVarList GlobalDataSpace;

ZymParmDataSpace::~ZymParmDataSpace() {
    delete argListObject;
}

// ---- What a Function gives ----

const Value resultName = Value::Name("Result", InternName("Result"));

static EVar* FindResultVar(const CallSpace& call) {
    return call.localVars.Find(resultName.KnownName());
}

EVar* MakeResultVar(CallSpace& call) {
    EVar* variable = FindResultVar(call);
    return variable ? variable
                    : SetOrCreateVar(call.localVars, nullptr, resultName, std::move(call.result));
}
void SetResultVar(EDataSpace& space, THRSTR* run, Value value) {
    if (EVar* variable = FindResultVar(*space.call))
        variable->SetData(run, std::move(value));
    else
        space.call->result = std::move(value);
}
Value TakeResultValue(EDataSpace& space) {
    EVar* variable = FindResultVar(*space.call);
    return variable ? variable->TakeData() : std::move(space.call->result);
}

// ---- Scopes ----

void KnownNames::Forget() {
    *this = KnownNames();
}

EVar* LookUpInScopes(EDataSpace& space, NameId name, int32_t* scope) {
    if (scope) *scope = VariableScope::None;
    if (space.call->hasResult && name == resultName.KnownName()) MakeResultVar(*space.call);
    if (!nameUses[name].variables) return nullptr;
    const struct {
        const EVarList& list;
        int32_t scope;
    } places[] = {{space.call->localVars, VariableScope::Local},
                  {*space.call->parms, VariableScope::Parameter},
                  {GlobalDataSpace, VariableScope::Global},
                  {space.runVars, VariableScope::Run}};
    for (const auto& place : places) {
        EVar* variable = place.list.Find(name);
        if (!variable) continue;
        if (scope) *scope = place.scope;
        space.call->knownNames.Keep(name, variable);
        return variable;
    }
    return nullptr;
}

EVar* CreateVarInScopes(EDataSpace& space, THRSTR* run, const Value& name) {
    if (engineServices.mustDeclareVariables(run)) return nullptr;
    // Another run may have a variable of that name, and this one knows that there was none.
    KnownNames::ForgetAll();
    const bool isGlobal = space.kind == EDataSpace::GlobalMaker;
    return SetOrCreateVar(isGlobal ? GlobalDataSpace : space.runVars, run, name,
                          Value::NeverSet(name.AsName()));
}

int32_t DeleteVarFromScopes(EDataSpace& space, std::string_view name) {
    if (!GlobalDataSpace.Find(NameKey(name))) {
        DeleteVarByName(space.runVars, name);
        return 0;
    }
    if (space.kind != EDataSpace::GlobalMaker) return Status::ReadOnly;
    DeleteVarByName(GlobalDataSpace, name);
    return 0;
}

// No expression could read a variable whose name has one of these.
bool IsVariableName(std::string_view text) {
    return text.find_first_of(".'@<>,;#%&*()+=-|?/:!~{}[]^") == std::string_view::npos;
}

static int32_t SetVarIn(EVarList& list, THRSTR* run, std::string_view name, Value value) {
    if (!IsVariableName(name) || engineServices.isReservedName(name))
        return Status::InvalidVariableName;
    SetOrCreateVar(list, run, name, std::move(value));
    return 0;
}
// A new variable may hide another one: a local variable does so in its call alone.
int32_t SetLocalVar(EDataSpace& space, THRSTR* run, std::string_view name, Value value) {
    CallSpace& call = *space.call;
    const int32_t former = call.localVars.Count();
    const int32_t status = SetVarIn(call.localVars, run, name, std::move(value));
    if (call.localVars.Count() != former) call.knownNames.Forget();
    return status;
}
int32_t SetGlobalVar(EDataSpace& space, THRSTR* run, std::string_view name, Value value) {
    const int32_t former = space.runVars.Count();
    const int32_t status = SetVarIn(space.runVars, run, name, std::move(value));
    if (space.runVars.Count() != former) KnownNames::ForgetAll();
    return status;
}

ZymObjectInterface* GetArgListObject(EDataSpace& space) {
    ZymParmDataSpace& parms = *space.call->parms;
    if (!parms.argListObject) parms.argListObject = engineServices.newArgListObject(&parms);
    return parms.argListObject;
}

int32_t LockGlobalVars() {
    return LockVars(GlobalDataSpace);
}
