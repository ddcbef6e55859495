#include "core/data_space.h"

#include <new>

#include "core/engine_services.h"
#include "core/status.h"
#include "core/strings.h"
#include "core/zym_object.h"

EVarList* GlobalDataSpace = nullptr;

ZymParmDataSpace::~ZymParmDataSpace() {
    delete argListObject;
}

EVar* FindVarInScopes(const EDataSpace* space, NameId name, int32_t* scope) {
    int32_t ignored = 0;
    int32_t& found = scope ? *scope : ignored;
    const auto find = [&](const EVarList* list, int32_t scopeOfList) {
        found = scopeOfList;
        return FindVar(list, name);
    };
    if (EVar* variable = find(space->localVars.get(), VariableScope::Local)) return variable;
    if (EVar* variable = find(space->parms.get(), VariableScope::Parameter)) return variable;
    if (EVar* variable = find(GlobalDataSpace, VariableScope::Global)) return variable;
    if (EVar* variable = find(space->runVars.get(), VariableScope::Run)) return variable;
    found = VariableScope::None;
    return nullptr;
}

EVar* FindVarInScopes(const EDataSpace* space, const char* name, int32_t* scope) {
    if (scope) *scope = VariableScope::None;
    const NameId id = FindName(View(name));
    return id ? FindVarInScopes(space, id, scope) : nullptr;
}

template <class List>
static List* Demand(std::unique_ptr<List>& list) {
    if (!list) list.reset(new (std::nothrow) List);
    return list.get();
}

EVar* CreateVarInScopes(EDataSpace* space, THRSTR* run, const char* name, DPKTSTR* value,
                        int32_t* scope) {
    if (scope) *scope = VariableScope::None;
    if (engineServices.mustDeclareVariables(run)) return nullptr;
    const bool isGlobal = space->kind == EDataSpace::GlobalMaker;
    if (isGlobal && !GlobalDataSpace) GlobalDataSpace = new (std::nothrow) EVarList;
    EVarList* list = isGlobal ? GlobalDataSpace : Demand(space->runVars);
    if (!list) return nullptr;
    if (scope) *scope = isGlobal ? VariableScope::CreatedGlobal : VariableScope::CreatedRun;
    return SetOrCreateVar(list, run, name, value, EVar::OwnName);
}

int32_t DeleteVarFromScopes(EDataSpace* space, THRSTR*, const char* name) {
    if (FindVarByName(GlobalDataSpace, name)) {
        if (space->kind != EDataSpace::GlobalMaker) return Status::ReadOnly;
        DeleteVarByName(GlobalDataSpace, name);
    } else if (space->runVars) {
        DeleteVarByName(space->runVars.get(), name);
    }
    return 0;
}

template <class List>
static EVar* SetVarIn(std::unique_ptr<List>& list, THRSTR* run, const char* name, DPKTSTR* value,
                      int32_t* error) {
    const bool isValid =
        View(name).find('.') == std::string_view::npos && !engineServices.isReservedName(name);
    if (error) *error = isValid ? 0 : Status::InvalidVariableName;
    return isValid && Demand(list) ? SetOrCreateVar(list.get(), run, name, value, EVar::OwnName)
                                   : nullptr;
}
EVar* SetLocalVar(EDataSpace* space, THRSTR* run, const char* name, DPKTSTR* value,
                  int32_t* error) {
    return SetVarIn(space->localVars, run, name, value, error);
}
EVar* SetGlobalVar(EDataSpace* space, THRSTR* run, const char* name, DPKTSTR* value,
                   int32_t* error) {
    return SetVarIn(space->runVars, run, name, value, error);
}

static constexpr char ResultName[] = "Result";
static NameId ResultId() {
    static const NameId id = InternName(ResultName);
    return id;
}

int32_t SetResultVar(EDataSpace* space, THRSTR* run, DPKTSTR* value) {
    if (!Demand(space->localVars)) return Status::MemoryFailure;
    EVar* result = FindVar(space->localVars.get(), ResultId());
    if (!result) {
        result = new (std::nothrow) EVar(EVar::BorrowedName);
        if (!result) return Status::MemoryFailure;
        result->BorrowName(ResultName, ResultId());
        space->localVars->AddTail(result);
    }
    result->SetData(run, value);
    return 0;
}
DPKTSTR* GetResultValue(EDataSpace* space) {
    EVar* result = FindVar(space->localVars.get(), ResultId());
    return result ? result->DetachData() : nullptr;
}

template <class List>
static List* Swap(std::unique_ptr<List>& current, List* list) {
    List* former = current.release();
    current.reset(list);
    return former;
}
ZymParmDataSpace* SwapParmSpace(EDataSpace* space, ZymParmDataSpace* list) {
    return Swap(space->parms, list);
}
EVarList* SwapLocalVarList(EDataSpace* space, EVarList* list) {
    return Swap(space->localVars, list);
}
void ReplaceParmSpace(EDataSpace* space, ZymParmDataSpace* list) {
    space->parms.reset(list);
}
void ReplaceLocalVarList(EDataSpace* space, EVarList* list) {
    space->localVars.reset(list);
}

int32_t LoadParmsFromPropVals(EDataSpace* space, THRSTR* run, const HostPropValList* values) {
    return Demand(space->parms) ? LoadPropValsIntoVars(space->parms.get(), run, values)
                                : Status::MemoryFailure;
}
int32_t StoreParmsToPropVals(EDataSpace* space, THRSTR* run, HostPropValList* values) {
    return space->parms ? StoreVarsToPropVals(space->parms.get(), run, values) : 0;
}

ZymObjectInterface* GetArgListObject(EDataSpace* space) {
    ZymParmDataSpace* list = Demand(space->parms);
    if (list && !list->argListObject) list->argListObject = engineServices.newArgListObject(list);
    return list ? list->argListObject : nullptr;
}

int32_t LockGlobalVars() {
    return GlobalDataSpace ? LockVars(GlobalDataSpace) : 0;
}
