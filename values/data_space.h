// Named variables, their lists, and the scopes in which a run looks a name up.
//
// Names compare ignoring case (base/names.h).
#pragma once

#include <memory>

#include "base/object.h"
#include "values/var_data.h"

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
    // The name is a VarName, which variables and expressions share.
    EVar(Value name, Value value);

    std::string_view Name() const { return name.AsText(); }
    // The name, and the value in parentheses, with a line feed.
    std::string FormatNameValue(THRSTR* run);

    Value name;
    VariableNameId id;  // NoName for a name that no script spelled yet
    uint32_t hash;
};

// Owns its variables, and keeps them in their order.
class EVarList : public SmallObject {
  public:
    EVarList() = default;
    EVarList(const EVarList& source);
    EVarList(EVarList&& other) noexcept;
    EVarList& operator=(const EVarList&) = delete;
    ~EVarList() { DeleteAll(); }

    int32_t Count() const { return static_cast<int32_t>(count_); }
    EVar* const* begin() const { return items_; }
    EVar* const* end() const { return items_ + count_; }
    EVar* At(int32_t index) const {  // from 0
        return index >= 0 && index < Count() ? items_[index] : nullptr;
    }
    EVar* Find(const NameKey& name) const {
        if (count_ > longWalk) return FindInIndex(name);
        for (EVar* variable : *this)
            if (name.IsName(variable->hash, variable->id, variable->Name())) return variable;
        return nullptr;
    }
    EVar* Find(NameId id) const {
        if (!count_ || !nameUses[id].variables) return nullptr;
        if (count_ <= longWalk)
            for (EVar* variable : *this)
                if (variable->id == id) return variable;
        const bool isOlderThanId = nameUses[NoName].variables;
        return count_ > longWalk || isOlderThanId ? Find(NameKey(id)) : nullptr;
    }

    EVar* Add(std::unique_ptr<EVar> variable);
    void Delete(EVar* variable);
    void DeleteAll();
    void MarkValues() const;
    HostStringList GetNames() const;

  private:
    static constexpr uint32_t longWalk = 12;
    EVar* FindInIndex(const NameKey& name) const;
    void AddToIndex(EVar* variable) const;
    void RemoveFromIndex(const EVar* variable) const;
    void MakeIndex(uint32_t places) const;

    // Most lists are the parameters or the local variables of a call: they need no other memory.
    EVar* few_[6];
    EVar** items_ = few_;
    uint32_t count_ = 0;
    uint32_t room_ = std::size(few_);
    // For lists in which a walk takes long: variables at the places that their hashes name, or the
    // next ones that were free. Made when it is first asked.
    mutable std::unique_ptr<EVar*[]> index_;
    mutable uint32_t indexPlaces_ = 0;
};

// The variable of that name: assigned, or added. Its own status is not reported: a constant one
// keeps its value.
EVar* SetOrCreateVar(EVarList& list, THRSTR* run, std::string_view name, Value value);
EVar* SetOrCreateVar(EVarList& list, THRSTR* run, const Value& name, Value value);
// Removes the value from the list, and the name with it; false when there is none.
bool DeleteVarByName(EVarList& list, std::string_view name);
int32_t LockVars(EVarList& list);
void LoadPropValsIntoVars(EVarList& list, THRSTR* run, const HostPropValList* values);
void StoreVarsToPropVals(EVarList& list, THRSTR* run, HostPropValList* values);

// The content of a value of type DataRecord.
class ZymDataRecord : public EVarList {
  public:
    static constexpr uint32_t Plain = 2;
    static constexpr uint32_t Attribute = 3;
    static constexpr uint32_t TextItem = 4;

    explicit ZymDataRecord(uint32_t kind = Plain) : kind(kind) {}

    uint32_t kind;
};

std::string DataRecordToText(const ZymDataRecord& record, THRSTR* run);
int32_t CompareDataRecordKey(const ZymDataRecord& record, const Value& value);

// The parameters of a call, and the object that shows them to scripts.
class ZymParmDataSpace : public EVarList {
  public:
    ZymParmDataSpace() = default;
    ~ZymParmDataSpace();

    ZymObjectInterface* argListObject = nullptr;  // owned
};

// What a name stood for when it was last looked up in a call. Most names of a procedure are asked
// for again and again.
class KnownNames {
  public:
    EVar* Find(NameId name) const {
        const Entry& entry = entries_[name % std::size(entries_)];
        return entry.name == name && state_ == changes_ ? entry.variable : nullptr;
    }
    void Keep(NameId name, EVar* variable) {
        if (state_ != changes_) Forget();
        entries_[name % std::size(entries_)] = {name, variable};
    }
    // A variable has gone, or hides another one from now on.
    static void ForgetAll() { ++changes_; }
    // Whoever keeps what a name stands for asks for this number: as long as it is the same, so are
    // the variables.
    uint64_t Edition() {
        if (state_ != changes_) [[unlikely]]
            Forget();
        return edition_;
    }
    void Forget();

  private:
    struct Entry {
        NameId name = NoName;
        EVar* variable;
    };
    static inline uint32_t changes_ = 0;
    static inline uint64_t lastEdition_ = 0;
    Entry entries_[8];
    uint32_t state_ = changes_;
    uint64_t edition_ = ++lastEdition_;
};

// The variables of a call.
struct CallSpace {
    CallSpace() = default;
    // For a procedure that has its caller's parameters.
    explicit CallSpace(ZymParmDataSpace* shared) : parms(shared) {}
    CallSpace(const CallSpace&) = delete;
    CallSpace& operator=(const CallSpace&) = delete;

    ZymParmDataSpace ownParms;
    ZymParmDataSpace* parms = &ownParms;
    EVarList localVars;
    KnownNames knownNames;
    // What a Function gives with Return. It is a local variable, which is made when somebody asks
    // for its name.
    bool hasResult = false;
    Value result = Value::Missing(Absence::NoResult);
};

class EDataSpace : public EObject {
  public:
    static constexpr uint32_t OrdinaryRun = 1;
    static constexpr uint32_t GlobalMaker = 2;  // may create and delete persistent variables

    EDataSpace() = default;
    EDataSpace(const EDataSpace&) = delete;
    EDataSpace& operator=(const EDataSpace&) = delete;

    EVarList runVars;
    CallSpace own;           // what the run's main procedure has
    CallSpace* call = &own;  // of the procedure that runs
    uint32_t kind = OrdinaryRun;
};

// The persistent variables that every run sees.
extern EVarList GlobalDataSpace;

// Locals, parameters, persistent variables, the run's own: the first that has the name.
EVar* LookUpInScopes(EDataSpace& space, NameId name, int32_t* scope);
inline EVar* FindVarInScopes(EDataSpace& space, NameId name) {
    if (EVar* variable = space.call->knownNames.Find(name)) return variable;
    return LookUpInScopes(space, name, nullptr);
}
EVar* CreateVarInScopes(EDataSpace& space, THRSTR* run, const Value& name);
int32_t DeleteVarFromScopes(EDataSpace& space, std::string_view name);
bool IsVariableName(std::string_view text);
// -2525 for a name that no variable may have.
int32_t SetLocalVar(EDataSpace& space, THRSTR* run, std::string_view name, Value value);
int32_t SetGlobalVar(EDataSpace& space, THRSTR* run, std::string_view name, Value value);
// The variable for the result of a Function, as long as the call runs, and its name.
extern const Value resultName;
EVar* MakeResultVar(CallSpace& call);
void SetResultVar(EDataSpace& space, THRSTR* run, Value value);
Value TakeResultValue(EDataSpace& space);
ZymObjectInterface* GetArgListObject(EDataSpace& space);

// Once the initial scripts have run, nobody changes the persistent variables any more.
int32_t LockGlobalVars();
