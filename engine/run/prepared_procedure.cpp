#include "engine/run/prepared_procedure.h"

#include <algorithm>

#include "base/strings.h"
#include "engine/language/statement_code.h"

PreparedProcedure::PreparedProcedure(const ZymProc& procedure) {
    Declare(procedure.parameters);
    Add(ProcedureStep::Begin, nullptr);
    // A chain of ElseIf lies in itself as deep as it is long, so blocks are opened and closed as
    // they come.
    ZymCommand* statement = procedure.commands.First();
    while (statement || block_) statement = statement ? AddStatement(statement) : Close();
    Add(ProcedureStep::EndBlock, nullptr);
    steps.front().end = static_cast<int32_t>(steps.size());
    Add(ProcedureStep::End, nullptr);
    for (ProcedureStep& step : steps) step.wayOut = EndOf(BlockOf(step));
}

void PreparedProcedure::Declare(const ZymOptionList& options) {
    bool byReference = false;
    for (const ZymCommandOption& option : options) {
        const std::string& text = option.IsPositional() ? option.value : option.name;
        if (option.IsPositional() && EqualNoCase(text, "BYREF")) {
            byReference = true;
        } else if (option.IsPositional() &&
                   (EqualNoCase(text, "BYVAL") || EqualNoCase(text, "USING"))) {
            byReference = false;
        } else {
            const NameId id = InternName(text);
            const bool isRepeated = std::ranges::any_of(
                parameters,
                [&](const DeclaredParameter& other) { return other.name.AsName() == id; });
            parameters.push_back({Value::Name(text, id), byReference, isRepeated,
                                  option.IsPositional() ? nullptr : &option});
            byReference = false;
        }
    }
}

// ---- Calls ----

std::unique_ptr<FunctionSpace> PreparedProcedure::TakeSpace(const THRSTR* run,
                                                            size_t argumentCount) const {
    constexpr size_t Most = 64;  // a deep recursion doesn't leave them all
    std::unique_ptr<FunctionSpace> space;
    if (spaces_.empty()) {
        spaces_.reserve(Most);
        space = std::make_unique<FunctionSpace>();
    } else {
        space = std::move(spaces_.back());
        spaces_.pop_back();
        const bool isComplete = argumentCount == parameters.size();
        if (!isComplete) space->ownParms.DeleteAll();
        if (!isComplete || space->run != run) space->knownNames.Forget();
    }
    space->run = run;
    return space;
}

void PreparedProcedure::LeaveSpace(std::unique_ptr<FunctionSpace> space) const {
    // With other parameters than the declared ones, or an object that shows them, it goes.
    ZymParmDataSpace& own = space->ownParms;
    const bool isAsDeclared = std::ranges::equal(
        own, parameters, {}, [](const EVar* variable) { return NameId{variable->id}; },
        [](const DeclaredParameter& parameter) { return parameter.name.KnownName(); });
    if (!isAsDeclared || own.argListObject || spaces_.size() == spaces_.capacity()) return;
    space->result = Value::Missing(Absence::NoResult);
    if (space->localVars.Count()) {
        space->localVars.DeleteAll();
        space->knownNames.Forget();
    }
    for (EVar* parameter : own) parameter->Renew();
    spaces_.push_back(std::move(space));
}

// ---- Steps ----

// Each of these answers the statement that comes next; null at the end of a block.

ZymCommand* PreparedProcedure::AddStatement(ZymCommand* statement) {
    if (statement->code == StatementCode::If)
        return Open(ProcedureStep::If, statement,
                    static_cast<ZymIfCommand*>(statement)->thenCommands);
    if (statement->code == StatementCode::Loop)
        return Open(ProcedureStep::Loop, statement, static_cast<ZymLoopCommand*>(statement)->body);
    const bool isMarker = statement->code == StatementCode::Debug;
    Add(isMarker ? ProcedureStep::Marker : ProcedureStep::Statement, statement);
    return static_cast<ZymCommand*>(statement->next);
}

ZymCommand* PreparedProcedure::Open(ProcedureStep::Kind kind, ZymCommand* statement,
                                    const ZymCommandList& list) {
    const auto place = static_cast<int32_t>(steps.size());
    Add(kind, statement);
    block_ = place;
    return list.First();
}

ZymCommand* PreparedProcedure::Close() {
    Add(ProcedureStep::EndBlock, nullptr);
    const auto place = static_cast<int32_t>(steps.size());
    ProcedureStep& block = steps[static_cast<size_t>(block_)];
    ZymCommand* const statement = block.statement;
    const bool isIf = block.kind == ProcedureStep::If;
    if (isIf && !block.otherwise) {
        block.otherwise = place;
        if (ZymCommand* first = static_cast<ZymIfCommand*>(statement)->elseCommands.First())
            return first;
    }
    block.end = place;
    const int32_t outer = block.block;
    if (!isIf) Add(ProcedureStep::EndRound, statement);
    block_ = outer;
    Add(isIf ? ProcedureStep::EndIf : ProcedureStep::EndLoop, statement);
    return static_cast<ZymCommand*>(statement->next);
}
