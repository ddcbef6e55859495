// Named variables, their lists, and the scopes in which a run looks a name up.
//
// Names compare ignoring case, as numbers (core/names.h).
#pragma once

#include <memory>
#include <unordered_map>

#include "core/names.h"
#include "core/var_data.h"
#include "hostkit/memory.h"

namespace VariableScope {
inline constexpr int32_t None = 1;
inline constexpr int32_t Parameter = 5;
inline constexpr int32_t Local = 6;
inline constexpr int32_t Global = 7;
inline constexpr int32_t Run = 8;
inline constexpr int32_t CreatedGlobal = 9;
inline constexpr int32_t CreatedRun = 10;
}  // namespace VariableScope

class EVar : public EVarData, public SmallObject {
  public:
    static constexpr uint32_t OwnName = 2;
    static constexpr uint32_t BorrowedName = 3;

    explicit EVar(uint32_t nameKind = OwnName) : nameKind(nameKind) {}
    EVar(const EVar& source);
    ~EVar() override;
    int32_t GetKind() override { return 12; }
    char* Describe() override;

    // An owned name is copied, a borrowed one must outlive the variable.
    void SetName(const char* text);
    void BorrowName(const char* text, NameId id) {
        name = text;
        nameId = id;
    }
    // The name, and the value in parentheses, with a line feed.
    char* FormatNameValue(THRSTR* run);
    EVar* NextVar() const { return static_cast<EVar*>(next); }
    EVar* PrevVar() const { return static_cast<EVar*>(prev); }

    uint32_t nameKind;
    NameId nameId = NoName;
    const char* name = nullptr;
};

// A by-reference parameter: its value is a reference to the caller's variable, and what is assigned
// to it goes there.
class EByRefParmVar : public EVar {
  public:
    explicit EByRefParmVar(uint32_t nameKind = OwnName) : EVar(nameKind) { flags |= ByReference; }
    int32_t SetData(THRSTR* run, DPKTSTR* packet) override;
    // A parameter that is passed on refers to what the caller's own refers to, so that no chain
    // grows with the depth of the calls.
    int32_t BindReference(THRSTR* run, DPKTSTR* packet);
};

// Owns its variables.
class EVarList : public EDoubleListHeader, public SmallObject {
  public:
    EVarList() = default;
    EVarList(const EVarList& source) { AppendVarCopies(this, &source); }
    ~EVarList() override { DeleteAll(); }
    int32_t DeleteAll();
    // As in any list, but the index knows of it.
    EDoubleListObject* InsertAfter(EDoubleListObject* item, EDoubleListObject* after) {
        index_.reset();
        return EDoubleListHeader::InsertAfter(item, after);
    }
    EDoubleListObject* AddTail(EVar* variable);
    EDoubleListObject* Remove(EDoubleListObject* item) {
        index_.reset();
        return EDoubleListHeader::Remove(item);
    }
    EDoubleListObject* RemoveHead() { return Remove(head); }

    EVar* Find(NameId name) const {
        constexpr int32_t longWalk = 16;
        if (count > longWalk && HasIndex()) {
            const auto found = index_->find(name);
            return found == index_->end() ? nullptr : found->second;
        }
        EVar* variable = First();
        while (variable && variable->nameId != name) variable = variable->NextVar();
        return variable;
    }
    EVar* First() const { return static_cast<EVar*>(head); }
    EVar* Last() const { return static_cast<EVar*>(tail); }
    int32_t Count() const { return count; }

    static int32_t AppendVarCopies(EVarList* list, const EVarList* source);

  private:
    // The first variable of each name, for lists in which a walk takes long.
    using Index = std::unordered_map<NameId, EVar*>;
    bool HasIndex() const;

    mutable std::unique_ptr<Index> index_;
};

inline EVar* FindVar(const EVarList* list, NameId name) {
    return list ? list->Find(name) : nullptr;
}
EVar* FindVarByName(const EVarList* list, const char* name);
EVar* FindVarByIndex(const EVarList* list, int32_t index);  // from 0
DPKTSTR* FindVarValueByName(const EVarList* list, const char* name);
// The variable's own status is not reported: a constant one keeps its value.
EVar* SetOrCreateVar(EVarList* list, THRSTR* run, const char* name, DPKTSTR* packet,
                     uint32_t nameKind);
int32_t SetOrCreateStringVar(EVarList* list, THRSTR* run, const char* name, const char* text,
                             uint32_t nameKind);
int32_t SetOrCreateIntVar(EVarList* list, THRSTR* run, const char* name, int32_t value,
                          uint32_t nameKind);
EVar* SetOrCreateByRefVar(EVarList* list, THRSTR* run, const char* name, DPKTSTR* packet);
int32_t DeleteVarByName(EVarList* list, const char* name);
int32_t DeleteVarByIndex(EVarList* list, int32_t index);
void MarkVarValues(const EVarList* list);
int32_t LockVars(EVarList* list);
int32_t DetachVarValues(EVarList* list);
int32_t GetVarNames(const EVarList* list, HostStringList* out);  // 0 or -2801
int32_t LoadPropValsIntoVars(EVarList* list, THRSTR* run, const HostPropValList* values);
int32_t StoreVarsToPropVals(EVarList* list, THRSTR* run, HostPropValList* values);

// The value of type DataRecord.
class ZymDataRecord : public EVarList {
  public:
    static constexpr uint32_t Plain = 2;
    static constexpr uint32_t Attribute = 3;
    static constexpr uint32_t TextItem = 4;

    explicit ZymDataRecord(uint32_t kind) : kind(kind) {}
    // The values stay as loose cells until the next collection, since a caller may still use one.
    ~ZymDataRecord() override { DetachVarValues(this); }
    ZymDataRecord* Clone() const;  // null when memory or stack is short

    uint32_t kind;
};

char* DataRecordToText(ZymDataRecord* record, THRSTR* run);
void DataRecordToStrings(ZymDataRecord* record, HostStringList* out, THRSTR* run);
int32_t CompareDataRecordKey(ZymDataRecord* record, THRSTR* run, DPKTSTR* value);

// The parameters of a call, and the object that shows them to scripts.
class ZymParmDataSpace : public EVarList {
  public:
    ~ZymParmDataSpace() override;

    ZymObjectInterface* argListObject = nullptr;  // owned
};

class EDataSpace : public EObject {
  public:
    static constexpr uint32_t OrdinaryRun = 1;
    static constexpr uint32_t GlobalMaker = 2;  // may create and delete persistent variables

    EDataSpace() = default;
    EDataSpace(const EDataSpace&) = delete;
    EDataSpace& operator=(const EDataSpace&) = delete;

    // Made on first use. Destroyed from the last to the first.
    std::unique_ptr<EVarList> runVars;
    std::unique_ptr<ZymParmDataSpace> parms;
    std::unique_ptr<EVarList> localVars;
    uint32_t kind = OrdinaryRun;
};

// The persistent variables that every run sees; null until the first is made.
extern EVarList* GlobalDataSpace;

// Locals, parameters, persistent variables, the run's own: the first that has the name.
EVar* FindVarInScopes(const EDataSpace* space, NameId name, int32_t* scope);
EVar* FindVarInScopes(const EDataSpace* space, const char* name, int32_t* scope);
EVar* CreateVarInScopes(EDataSpace* space, THRSTR* run, const char* name, DPKTSTR* value,
                        int32_t* scope);
int32_t DeleteVarFromScopes(EDataSpace* space, THRSTR* run, const char* name);
EVar* SetLocalVar(EDataSpace* space, THRSTR* run, const char* name, DPKTSTR* value, int32_t* error);
EVar* SetGlobalVar(EDataSpace* space, THRSTR* run, const char* name, DPKTSTR* value,
                   int32_t* error);
int32_t SetResultVar(EDataSpace* space, THRSTR* run, DPKTSTR* value);
DPKTSTR* GetResultValue(EDataSpace* space);

// A call sets the caller's lists aside and puts them back in the end.
ZymParmDataSpace* SwapParmSpace(EDataSpace* space, ZymParmDataSpace* list);
EVarList* SwapLocalVarList(EDataSpace* space, EVarList* list);
void ReplaceParmSpace(EDataSpace* space, ZymParmDataSpace* list);
void ReplaceLocalVarList(EDataSpace* space, EVarList* list);
int32_t LoadParmsFromPropVals(EDataSpace* space, THRSTR* run, const HostPropValList* values);
int32_t StoreParmsToPropVals(EDataSpace* space, THRSTR* run, HostPropValList* values);
ZymObjectInterface* GetArgListObject(EDataSpace* space);

// Once the initial scripts have run, nobody changes the persistent variables any more.
int32_t LockGlobalVars();
