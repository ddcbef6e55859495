#include "engine/members/identifiers.h"

#include <memory>
#include <string>
#include <vector>

#include "base/format.h"
#include "base/status.h"
#include "base/strings.h"
#include "engine/members/members.h"
#include "engine/members/system_variables.h"
#include "engine/state/engine_state.h"
#include "engine/state/execution.h"
#include "engine/state/run_state.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "hostkit/calls.h"
#include "values/called_values.h"
#include "values/engine_services.h"
#include "values/object_manager.h"
#include "values/reference.h"

namespace {

constexpr int32_t NoComputedProperty = 1;
// Scripts of the system see this name, for others it is a variable's.
constexpr std::string_view privilegeName = "ThrHiPriCode";

// What a name means apart from variables and procedures. It never changes, so it is looked up once.
struct NameFacts {
    bool variableLike = false;
    bool mayBeObjectType = false;
    bool isHostConstant = false;
    int32_t hostConstant = 0;
    int32_t systemVariable = 1;
    const HostPropertyRow* ofSession = nullptr;
    const HostPropertyRow* ofDocument = nullptr;
    const HostPropertyRow* ofBook = nullptr;
    uint32_t computedOfDocument = NoComputedProperty;

    bool isPlain = false;  // never more than a variable or a procedure

    bool IsHostProperty() const {
        return ofSession || ofDocument || ofBook || computedOfDocument != NoComputedProperty;
    }
};

std::vector<std::unique_ptr<const NameFacts>> factsOfNames;  // by the name's id

NameFacts LookUpFacts(const char* name) {
    NameFacts facts;
    ClassifyIdentifierPrefix(name, &facts.variableLike, &facts.mayBeObjectType);
    // The one type that is used by its bare name and doesn't begin with E.
    facts.mayBeObjectType |= EqualNoCase(name, "ZymSession");
    facts.isPlain = facts.variableLike && !EqualNoCase(name, privilegeName);
    if (facts.variableLike) return facts;
    uint32_t found = 0;
    facts.hostConstant = HostConstantByName(name, &found);
    facts.isHostConstant = found;
    facts.systemVariable = SystemVariableCode(name);
    facts.ofSession = FindObjectProperty(ObjectType::Session, name);
    facts.ofDocument = FindObjectProperty(ObjectType::Doc, name);
    facts.ofBook = FindObjectProperty(ObjectType::Book, name);
    facts.computedOfDocument = ComputedPropertyCode(ObjectType::Doc, name);
    facts.isPlain = !facts.isHostConstant && facts.systemVariable == 1 && !facts.mayBeObjectType &&
                    !facts.IsHostProperty() && !EqualNoCase(name, privilegeName);
    return facts;
}

const NameFacts& FactsOf(NameId id) {
    if (id >= factsOfNames.size()) factsOfNames.resize(id + 1);
    std::unique_ptr<const NameFacts>& facts = factsOfNames[id];
    if (!facts) facts = std::make_unique<const NameFacts>(LookUpFacts(FoldedName(id).c_str()));
    return *facts;
}

// What a name stands for, in one of two forms.
enum class Form { Value, Place };

Result PropertyOf(Form form, IdValue id, const HostPropertyRow* property) {
    return form == Form::Value ? ReadHostProperty(id, property) : ReferenceTo(id, property);
}

constexpr Failure NoSuchHostName{5};

// A property of the session, or of the document or book in front.
Result ResolveHostName(THRSTR* run, Form form, const NameFacts& facts) {
    if (facts.ofSession) return PropertyOf(form, {0, 0}, facts.ofSession);
    if (facts.ofDocument || facts.computedOfDocument != NoComputedProperty) {
        const HostId document = HostGetId(0, 0, PropertyCode::ActiveDoc);
        if (document && facts.ofDocument)
            return PropertyOf(form, {document, document}, facts.ofDocument);
        if (document) return GetDocComputedProperty(run, facts.computedOfDocument, document);
        if (facts.ofDocument) return NoSuchHostName;
    }
    if (!facts.ofBook) return NoSuchHostName;
    const HostId book = HostGetId(0, 0, PropertyCode::ActiveBook);
    if (book) return PropertyOf(form, {book, book}, facts.ofBook);
    return Failure{Status::MissingObject};
}

Result DefaultObjectOf(THRSTR* run, Form form, std::string_view typeName) {
    Result object = engineState->objectManager->GetDefaultObject(run, typeName, {});
    if (!object || !object->AsObject()) return Failure{Status::MissingObject};
    return form == Form::Value ? object : ReferenceTo(object->AsObject());
}

Result VariableOf(Form form, EVarData* variable) {
    if (form == Form::Place) return ReferenceTo(variable);
    return variable->GetData();
}

bool IsObjectTypeName(std::string_view name) {
    return engineState && engineState->HasObjectType(name);
}

Value SubOf(ZymScript* script, ZymProc* procedure) {
    return MakeSubValue(View(script->Name()), View(procedure->Name()), script, procedure);
}

Result Resolve(THRSTR* run, Form form, const Value& name) {
    const NameFacts& facts = FactsOf(name.AsName());
    if (!facts.isPlain) {
        if (facts.isHostConstant) return Value(facts.hostConstant);
        if (facts.systemVariable != 1) {
            if (form == Form::Place)
                if (EVarData* cell = FindSystemCell(run, facts.systemVariable))
                    return ReferenceTo(cell);
            return GetSystemVariable(run, facts.systemVariable);
        }
        if (run->runMode == RunMode::SystemScript && EqualNoCase(name.AsText(), privilegeName))
            return VariableOf(form, &run->privilege);
        if (facts.mayBeObjectType && IsObjectTypeName(name.AsText()))
            return DefaultObjectOf(run, form, name.AsText());
        if (facts.IsHostProperty()) {
            Result found = ResolveHostName(run, form, facts);
            if (found.Status() != NoSuchHostName.status) return found;
        }
    }
    if (EVar* variable = FindVarInScopes(run->dataSpace, name.AsName()))
        return VariableOf(form, variable);
    if (run->currentScript)
        if (ZymProc* procedure = run->currentScript->FindProc(name.AsName()))
            return SubOf(run->currentScript, procedure);
    if (run->defaults.script && run->defaults.caller == run->dataSpace.call)
        if (ZymProc* procedure = run->defaults.script->FindProc(name.AsName()))
            return SubOf(run->defaults.script, procedure);
    if (EVar* variable = CreateVarInScopes(run->dataSpace, run, name))
        return VariableOf(form, variable);
    return Failure{run->Fail(Status::VariableNotFound,
                             FormatText("Cannot Find or Create Data Name-%s", name.AsText()))};
}

}  // namespace

Result ReadIdentifier(THRSTR* run, const Value& name) {
    run = RunOrCurrent(run);
    return run ? Resolve(run, Form::Value, name) : Failure{Status::InternalError};
}
Result ResolveIdentifier(THRSTR* run, const Value& name) {
    run = RunOrCurrent(run);
    return run ? Resolve(run, Form::Place, name) : Failure{Status::InternalError};
}

bool IsPlainName(NameId name) {
    return FactsOf(name).isPlain;
}

ZymProc* FindOwnFunction(THRSTR* run, NameId name) {
    if (!run->currentScript || FindVarInScopes(run->dataSpace, name)) return nullptr;
    ZymProc* procedure = run->currentScript->FindProc(name);
    return procedure && procedure->IsFunction() ? procedure : nullptr;
}

// ---- What kind of thing a name stands for ----

bool IsReservedName(std::string_view name) {
    const NameFacts& facts = FactsOf(InternName(name));
    return facts.isHostConstant || facts.systemVariable != 1 || facts.IsHostProperty() ||
           (facts.mayBeObjectType && IsObjectTypeName(name));
}

int32_t ClassifyName(THRSTR* run, std::string_view name) {
    const NameId id = InternName(name);
    const NameFacts& facts = FactsOf(id);
    if (facts.isHostConstant) return NameKind::HostConstant;
    if (facts.systemVariable != 1) return NameKind::SystemVariable;
    if (facts.mayBeObjectType && IsObjectTypeName(name)) return NameKind::ObjectType;
    if (facts.IsHostProperty()) return NameKind::HostProperty;
    int32_t scope = NameKind::Unknown;
    LookUpInScopes(run->dataSpace, id, &scope);
    return scope;
}
