#include "engine/run/identifiers.h"

#include <memory>
#include <string>
#include <vector>

#include "core/data_packet.h"
#include "core/documents.h"
#include "core/format.h"
#include "core/pointers.h"
#include "core/result_packets.h"
#include "core/status.h"
#include "core/strings.h"
#include "engine/client/engine_state.h"
#include "engine/members/members.h"
#include "engine/run/evaluator.h"
#include "engine/run/execution.h"
#include "engine/run/run_state.h"
#include "engine/run/system_variables.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "hostkit/calls.h"
#include "objects/model/object_manager.h"

namespace {

constexpr int32_t kNoComputedProperty = 1;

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
    uint32_t computedOfDocument = kNoComputedProperty;

    bool isPlain = false;  // never more than a variable or a procedure

    bool IsHostProperty() const {
        return ofSession || ofDocument || ofBook || computedOfDocument != kNoComputedProperty;
    }
};

std::vector<std::unique_ptr<const NameFacts>> factsOfNames;  // by the name's id

NameFacts LookUpFacts(const char* name) {
    NameFacts facts;
    ClassifyIdentifierPrefix(name, &facts.variableLike, &facts.mayBeObjectType);
    facts.isPlain = facts.variableLike;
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
                    !facts.IsHostProperty();
    return facts;
}

const NameFacts& FactsOf(NameId id) {
    if (id >= factsOfNames.size()) factsOfNames.resize(id + 1);
    std::unique_ptr<const NameFacts>& facts = factsOfNames[id];
    if (!facts) facts = std::make_unique<const NameFacts>(LookUpFacts(FoldedName(id).c_str()));
    return *facts;
}

DPKTSTR* PropertyOf(THRSTR* run, IdValue id, const HostPropertyRow* property, int32_t* error) {
    return WantsValue(run) ? GetHostObjectPropertyPacket(run, id, property, error)
                           : MakeResultFrameObjectReferenceTo(run, nullptr, id, property, error);
}

// A property of the session, or of the document or book in front. Null without an error when the
// name is none, or there is no document.
DPKTSTR* ResolveHostName(THRSTR* run, const NameFacts& facts, int32_t* error) {
    if (facts.ofSession) return PropertyOf(run, {0, 0}, facts.ofSession, error);
    if (facts.ofDocument || facts.computedOfDocument != kNoComputedProperty) {
        const HostId document = HostGetId(0, 0, PropertyCode::ActiveDoc);
        if (document && facts.ofDocument)
            return PropertyOf(run, {document, document}, facts.ofDocument, error);
        if (document)
            return GetDocComputedProperty(run, nullptr, facts.computedOfDocument, document, error);
        if (facts.ofDocument) return nullptr;
    }
    if (!facts.ofBook) return nullptr;
    const HostId book = HostGetId(0, 0, PropertyCode::ActiveBook);
    if (book) return PropertyOf(run, {book, book}, facts.ofBook, error);
    *error = Status::MissingObject;
    return nullptr;
}

DPKTSTR* DefaultObjectOf(THRSTR* run, const char* typeName, int32_t* error) {
    DataPacket holder;
    *error = engineState->objectManager->GetDefaultObject(run, typeName, nullptr, &holder);
    if (*error || !holder.packet || !holder.packet->Object()) {
        ReleaseDataPacket(holder.packet);
        *error = Status::MissingObject;
        return nullptr;
    }
    if (WantsValue(run)) return holder.packet;
    DPKTSTR* reference =
        MakeResultZymObjectReferenceTo(run, nullptr, holder.packet->Object(), error);
    ReleaseDataPacket(holder.packet);
    return reference;
}

DPKTSTR* VariableOf(THRSTR* run, EVarData* variable, int32_t* error) {
    if (!WantsValue(run)) return MakeResultVarDataReference(run, nullptr, variable, error);
    DPKTSTR* value = variable->GetData();
    return value ? value : MakeResultNull(run, nullptr, error);
}

DPKTSTR* Resolve(THRSTR* run, NameId id, const char* name, int32_t* error, bool create) {
    *error = 0;
    const NameFacts& facts = FactsOf(id);
    if (facts.isHostConstant) return MakeResultInteger(run, nullptr, facts.hostConstant, error);
    if (facts.systemVariable != 1) {
        DPKTSTR* packet = AcquirePacket(run, error);
        if (packet) *error = GetSystemVariable(run, facts.systemVariable, packet);
        if (!*error) return packet;
        ReleaseDataPacket(packet);
        return nullptr;
    }
    if (run->runMode == RunMode::SystemScript && StrEqualNoCase(name, "ThrHiPriCode"))
        return MakeResultVarDataReference(run, nullptr, &run->privilege, error);
    if (facts.mayBeObjectType && IsObjectTypeName(name)) return DefaultObjectOf(run, name, error);
    if (facts.IsHostProperty()) {
        DPKTSTR* packet = ResolveHostName(run, facts, error);
        if (packet || *error) return packet;
    }
    if (EVar* variable = FindVarInScopes(&run->dataSpace, id, nullptr))
        return VariableOf(run, variable, error);
    if (run->currentScript) {
        if (ZymProc* procedure = run->currentScript->FindProc(id))
            return MakeResultSubVarByName(run, nullptr, run->currentScript->Name(),
                                          procedure->Name(), run->currentScript, procedure, error);
    }
    if (create) {
        if (EVar* variable = CreateVarInScopes(&run->dataSpace, run, name, nullptr, nullptr))
            return VariableOf(run, variable, error);
    }
    *error =
        run->Fail(Status::VariableNotFound, FormatText("Cannot Find or Create Data Name-%s", name));
    return nullptr;
}

}  // namespace

bool WantsValue(const THRSTR* run) {
    return run->evaluationMode == EvaluationMode::Value;
}

DPKTSTR* ResolveName(THRSTR* run, const PreparedName& name, int32_t* error) {
    return Resolve(run, name.id, name.packet.data->value.text, error, true);
}

EVar* FindPlainVariable(THRSTR* run, NameId name) {
    // Scripts of the system see names that others don't.
    if (!FactsOf(name).isPlain || run->runMode == RunMode::SystemScript) return nullptr;
    return FindVarInScopes(&run->dataSpace, name, nullptr);
}

ZymProc* FindPlainFunction(THRSTR* run, NameId name) {
    if (!FactsOf(name).isPlain || run->runMode == RunMode::SystemScript || !run->currentScript ||
        FindVarInScopes(&run->dataSpace, name, nullptr))
        return nullptr;
    ZymProc* procedure = run->currentScript->FindProc(name);
    return procedure && procedure->IsFunction() ? procedure : nullptr;
}

DPKTSTR* ResolveIdentifier(THRSTR* run, DPKTSTR* name, int32_t* error, bool create) {
    int32_t status = Status::InternalError;
    DPKTSTR* packet = nullptr;
    run = RunOrCurrent(run);
    if (run && name && name->typeCode == DataType::VarName && name->value.text)
        packet = Resolve(run, name->GetNameId(), name->value.text, &status, create);
    if (error) *error = status;
    return packet;
}

// ---- What kind of thing a name stands for ----

bool IsObjectTypeName(const char* name) {
    return engineState && engineState->HasObjectType(name);
}

bool IsHostPropertyName(const char* name) {
    const NameFacts& facts = FactsOf(InternName(View(name)));
    return facts.IsHostProperty();
}

bool IsReservedName(const char* name) {
    const NameFacts& facts = FactsOf(InternName(View(name)));
    return facts.isHostConstant || facts.systemVariable != 1 || facts.IsHostProperty() ||
           (facts.mayBeObjectType && IsObjectTypeName(name));
}

int32_t ClassifyName(THRSTR* run, const char* name) {
    const NameId id = InternName(View(name));
    const NameFacts& facts = FactsOf(id);
    if (facts.isHostConstant) return NameKind::HostConstant;
    if (facts.systemVariable != 1) return NameKind::SystemVariable;
    if (facts.mayBeObjectType && IsObjectTypeName(name)) return NameKind::ObjectType;
    if (facts.IsHostProperty()) return NameKind::HostProperty;
    int32_t scope = NameKind::Unknown;
    FindVarInScopes(&run->dataSpace, id, &scope);
    return scope;
}
