#include "core/data_space.h"

#include <new>

#include "core/conversions.h"
#include "core/documents.h"
#include "core/engine_services.h"
#include "core/format.h"
#include "core/pointers.h"
#include "core/result_packets.h"
#include "core/stack_guard.h"
#include "core/status.h"
#include "core/strings.h"
#include "core/zym_object.h"
#include "hostkit/record_copies.h"

EVarList* GlobalDataSpace = nullptr;

// ---- Variables ----

EVar::EVar(const EVar& source) : EVarData(source), nameKind(source.nameKind) {
    SetName(source.name);
}

EVar::~EVar() {
    if (nameKind == OwnName) FreeMemory(const_cast<char*>(name));
}

void EVar::SetName(const char* text) {
    const char* former = std::exchange(name, nameKind == OwnName ? StrDup(text) : text);
    if (nameKind == OwnName) FreeMemory(const_cast<char*>(former));
    nameId = text ? InternName(text) : NoName;
}

char* EVar::Describe() {
    const HeapText value(EVarData::Describe());
    return StrDup(FormatText("Name(%s)-%s", View(name), View(value.get())));
}

char* EVar::FormatNameValue(THRSTR* run) {
    const HeapText text(GetData() ? data->GetTextCopy(run) : StrDup("{NULL}"));
    return StrDup(FormatText("%s(%s)\n", View(name), View(text.get())));
}

int32_t EByRefParmVar::SetData(THRSTR* run, DPKTSTR* packet) {
    return AssignThroughPointer(run, GetData(), packet, false);
}

int32_t EByRefParmVar::BindReference(THRSTR* run, DPKTSTR* packet) {
    auto* callers = dynamic_cast<EByRefParmVar*>(packet ? packet->Slot() : nullptr);
    return EVarData::SetData(run, callers && callers->data ? callers->data : packet);
}

// ---- Lists ----

int32_t EVarList::AppendVarCopies(EVarList* list, const EVarList* source) {
    int32_t visited = 0;
    for (EVar& variable : Items<EVar>(*source)) {
        list->AddTail(new (std::nothrow) EVar(variable));
        ++visited;
    }
    return visited;
}

int32_t EVarList::DeleteAll() {
    int32_t deleted = 0;
    for (; EDoubleListObject* variable = RemoveHead(); ++deleted) delete variable;
    return deleted;
}

// Without memory there is no index, and the list is walked.
EDoubleListObject* EVarList::AddTail(EVar* variable) try {
    if (variable && index_) index_->emplace(variable->nameId, variable);
    return EDoubleListHeader::InsertAfter(variable, tail);
} catch (const std::bad_alloc&) {
    return InsertAfter(variable, tail);
}

bool EVarList::HasIndex() const try {
    if (index_) return true;
    auto index = std::make_unique<Index>();
    for (EVar* each = First(); each; each = each->NextVar()) index->emplace(each->nameId, each);
    index_ = std::move(index);
    return true;
} catch (const std::bad_alloc&) {
    return false;
}

EVar* FindVarByName(const EVarList* list, const char* name) {
    const NameId id = FindName(View(name));
    return id || View(name).empty() ? FindVar(list, id) : nullptr;
}

EVar* FindVarByIndex(const EVarList* list, int32_t index) {
    if (index < 0) return nullptr;
    EVar* variable = list->First();
    while (variable && index--) variable = variable->NextVar();
    return variable;
}

DPKTSTR* FindVarValueByName(const EVarList* list, const char* name) {
    EVar* variable = FindVarByName(list, name);
    return variable ? variable->GetData() : nullptr;
}

EVar* SetOrCreateVar(EVarList* list, THRSTR* run, const char* name, DPKTSTR* packet,
                     uint32_t nameKind) {
    EVar* variable = FindVarByName(list, name);
    if (!variable) {
        variable = new (std::nothrow) EVar(nameKind);
        if (!variable) return nullptr;
        variable->SetName(name);
        if (name && !variable->name) {
            delete variable;
            return nullptr;
        }
        list->AddTail(variable);
    }
    variable->SetData(run, packet);
    return variable;
}

int32_t SetOrCreateStringVar(EVarList* list, THRSTR* run, const char* name, const char* text,
                             uint32_t nameKind) {
    int32_t error = 0;
    DPKTSTR* packet = MakeResultString(run, nullptr, text, &error, ResultMode::Fresh);
    SetOrCreateVar(list, run, name, packet, nameKind);
    return error;
}

int32_t SetOrCreateIntVar(EVarList* list, THRSTR* run, const char* name, int32_t value,
                          uint32_t nameKind) {
    int32_t error = 0;
    DPKTSTR* packet = MakeResultInteger(run, nullptr, value, &error, ResultMode::Fresh);
    SetOrCreateVar(list, run, name, packet, nameKind);
    return error;
}

// A name that is given twice is bound anew; assigning would write into the first caller's variable.
EVar* SetOrCreateByRefVar(EVarList* list, THRSTR* run, const char* name, DPKTSTR* packet) {
    auto* parameter = new (std::nothrow) EByRefParmVar;
    if (!parameter) return nullptr;
    parameter->SetName(name);
    parameter->BindReference(run, packet);
    if (EVar* former = FindVarByName(list, name)) {
        list->InsertAfter(parameter, former);
        list->Remove(former);
        delete former;
    } else {
        list->AddTail(parameter);
    }
    return parameter;
}

static int32_t DeleteVar(EVarList* list, EVar* variable) {
    if (!variable) return 0;
    delete list->Remove(variable);
    return 1;
}
int32_t DeleteVarByName(EVarList* list, const char* name) {
    return DeleteVar(list, FindVarByName(list, name));
}
int32_t DeleteVarByIndex(EVarList* list, int32_t index) {
    return DeleteVar(list, FindVarByIndex(list, index));
}

void MarkVarValues(const EVarList* list) {
    for (EVar& variable : Items<EVar>(*list)) variable.MarkData();
}
int32_t LockVars(EVarList* list) {
    for (EVar& variable : Items<EVar>(*list)) variable.flags |= EVarData::Constant;
    return list->count;
}
int32_t DetachVarValues(EVarList* list) {
    for (EVar& variable : Items<EVar>(*list)) variable.DetachData();
    return list->count;
}

int32_t GetVarNames(const EVarList* list, HostStringList* out) {
    OwnedRecord<HostStringList> names;
    *out = {};
    InitStringsList(&names.record, list->count);
    if (names.record.count != static_cast<uint32_t>(list->count)) return Status::MemoryFailure;
    char** name = names.record.items;
    for (EVar& variable : Items<EVar>(*list))
        if (!(*name++ = StrDup(View(variable.name)))) return Status::MemoryFailure;
    std::swap(*out, names.record);
    return 0;
}

int32_t LoadPropValsIntoVars(EVarList* list, THRSTR* run, const HostPropValList* values) {
    int32_t error = 0;
    const uint32_t document = values && values->count ? ActiveDocumentOrBook() : 0;
    for (uint32_t i = 0; values && i < values->count; ++i) {
        const HostPropVal& entry = values->items[i];
        if (!entry.identifier.name) continue;
        DPKTSTR* packet = MakeResultFromHostValue(run, nullptr, document, &entry.value, &error,
                                                  ResultMode::Fresh);
        SetOrCreateVar(list, run, entry.identifier.name, packet, EVar::OwnName);
    }
    return error;
}

int32_t StoreVarsToPropVals(EVarList* list, THRSTR*, HostPropValList* values) {
    for (uint32_t i = 0; values && i < values->count; ++i) {
        HostPropVal& entry = values->items[i];
        DPKTSTR* value =
            entry.identifier.name ? FindVarValueByName(list, entry.identifier.name) : nullptr;
        if (value) PacketToHostValue(value, &entry);
    }
    return 0;
}

// ---- Records ----

ZymDataRecord* ZymDataRecord::Clone() const {
    if (!HasStackLeft()) return nullptr;
    std::unique_ptr<ZymDataRecord> copy(new (std::nothrow) ZymDataRecord(*this));
    if (!copy || copy->count != count) return nullptr;
    const EVar* source = First();
    for (EVar& variable : Items<EVar>(*copy)) {
        if (!variable.data || (source->name && !variable.name)) return nullptr;
        source = source->NextVar();
    }
    return copy.release();
}

char* DataRecordToText(ZymDataRecord* record, THRSTR* run) {
    std::string text = FormatText("DataRecord Count(%ld)\n", record->count);
    for (EVar& variable : Items<EVar>(*record))
        text += View(HeapText(variable.FormatNameValue(run)).get());
    return StrDup(text);
}

void DataRecordToStrings(ZymDataRecord* record, HostStringList* out, THRSTR* run) {
    InitStringsList(out, record->count);
    if (!out->count) return;
    uint32_t filled = 0;
    for (EVar& variable : Items<EVar>(*record))
        if (char* text = variable.FormatNameValue(run)) out->items[filled++] = text;
}

int32_t CompareDataRecordKey(ZymDataRecord* record, THRSTR*, DPKTSTR* value) {
    const char* key = record->kind == ZymDataRecord::Attribute  ? "AttrName"
                      : record->kind == ZymDataRecord::TextItem ? "TextItemType"
                                                                : nullptr;
    if (!key) return -1;
    DPKTSTR* held = FindVarValueByName(record, key);
    return held ? ComparePackets(held, value, nullptr, 1, 0) : 0;
}

// ---- Scopes ----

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
