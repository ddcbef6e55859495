// One evaluation of an expression, for the evaluator and those who carry out steps themselves.
//
// It has the results of the steps, and finds what they work with: where it stands, if nothing must
// be read or copied for that, else as a value of its own.
#pragma once

#include <span>
#include <string_view>

#include "engine/members/members.h"
#include "engine/run/calls.h"
#include "engine/run/prepared_expression.h"
#include "engine/run/step_results.h"
#include "engine/state/run_state.h"
#include "values/data_space.h"
#include "values/var_data.h"

class ZymExpressionEval {
  public:
    ZymExpressionEval(THRSTR* run, const PreparedExpression& expression)
        : ZymExpressionEval(run, expression, expression.Begin()) {}
    // The steps before `next` have combined whole numbers.
    ZymExpressionEval(THRSTR* run, const PreparedExpression& expression, const PreparedStep* next)
        : run_(run), expression_(expression), next_(next), results_(expression.resultCount) {
        for (const PreparedStep* step = expression.Begin(); step != next; ++step)
            results_.Write(step->result, expression.numbers.data()[step->result].AsInteger());
    }

    int32_t CarryOut();  // all steps that are left; for the evaluator alone, which has it inlined
    int32_t CarryOut(const PreparedStep& step);
    int32_t Write(const PreparedStep& step, Result result);

    Result TakeValue(bool followObjects) {
        const Value* found = FindValue();
        return found ? Take(expression_.result, *found)
                     : ReadElsewhere(expression_.result, followObjects);
    }
    // The value where it stands, when it needn't be read; else null.
    const Value* FindValue() { return FindPlain(expression_.result); }
    Result TakePlace() { return PlaceOf(expression_.result); }
    // Gives the value to what the expression names.
    int32_t AssignHere(Value value);

    Result Read(const PreparedOperand& operand, bool followObjects);
    // The operand where it stands, members of containers included; null when it must be read.
    const Value* FindPlain(const PreparedOperand& operand);
    const Value* FindKey(const PreparedKey& key);
    // What the part's keys begin at, be it the caller's variable.
    const Value* FindWhole(const PreparedPart& part);

    // The same for a change.
    Value* FindPlainForChange(const PreparedOperand& operand);
    Value* FindWholeForChange(const PreparedOperand& base);
    // Reads what leads there, too; null when the engine can't reach that place.
    Value* FindForChange(const PreparedOperand& operand);

  private:
    int32_t Apply(const PreparedStep& step);
    int32_t ApplyInfix(const PreparedStep& step);
    int32_t ApplyInfixTo(const PreparedStep& step, const Value* left, const Value* right);

    Result Call(const PreparedStep& step);
    int32_t TakeArguments(const PreparedCall& call, std::span<CallArgument> arguments);
    ZymProc* FindFunction(const PreparedOperand& called, const PreparedCall& call) const;
    Result CallMember(const PreparedPart& part, const PreparedCall& call,
                      std::span<CallArgument> arguments);

    const PreparedPart& PartOf(const PreparedOperand& operand) const {
        return expression_.PartOf(operand);
    }
    // The variable that a plain name stands for; null for anything else.
    EVar* VariableOf(const PreparedOperand& operand) const;
    // The operand as it stands, references included; null when it must be looked up or read.
    const Value* Find(const PreparedOperand& operand);
    static const Value* FollowToPlain(const Value& value);
    const Value* FindRead(const PreparedPart& part);
    Value* FindMember(const PreparedPart& part, const Value* whole);
    Value* FindAssignedMember(const PreparedPart& part);
    EVar* FindField(const PreparedPart& part, const ZymDataRecord& record);
    Value* FindFieldForChange(const PreparedPart& part);
    bool FindText(const PreparedOperand& operand, const Value* found, std::string_view* text);

    Result Take(const PreparedOperand& operand, const Value& found);
    Result ReadElsewhere(const PreparedOperand& operand, bool followObjects);
    Result ReadKeys(const PreparedPart& part, size_t count);
    Result ReadElement(const PreparedOperand& operand);
    Result PlaceOf(const PreparedOperand& operand);
    Value LeadTo(Value reference, std::span<PartKey> keys);
    int32_t CollectKeys(const PreparedPart& part, std::span<PartKey> keys);

    THRSTR* const run_;
    const PreparedExpression& expression_;
    const PreparedStep* const next_;
    StepResults results_;
};

inline EVar* ZymExpressionEval::VariableOf(const PreparedOperand& operand) const {
    return operand.variable ? FindVarInScopes(run_->dataSpace, operand.variable) : nullptr;
}

inline const Value* ZymExpressionEval::Find(const PreparedOperand& operand) {
    // What is there most often comes first.
    if (operand.kind == PreparedOperand::Literal) return operand.value;
    if (operand.kind == PreparedOperand::Name) {
        EVar* const variable = VariableOf(operand);
        return variable ? &variable->GetData() : nullptr;
    }
    return operand.kind == PreparedOperand::Result ? &results_[operand.place] : nullptr;
}

inline const Value* ZymExpressionEval::FindPlain(const PreparedOperand& operand) {
    const Value* value =
        operand.kind == PreparedOperand::Part ? FindRead(PartOf(operand)) : Find(operand);
    return !value || value->Type() < DataType::ZymObject ? value : FollowToPlain(*value);
}

inline const Value* ZymExpressionEval::FindKey(const PreparedKey& key) {
    return key.IsName() ? key.operand.value : FindPlain(key.operand);
}

inline const Value* ZymExpressionEval::FindWhole(const PreparedPart& part) {
    const Value* whole = part.isAboutName ? nullptr : Find(part.base);
    if (!whole || !whole->Is(DataType::VarDataReference)) return whole;
    EVarData* slot = ReferenceOf(*whole).slot.Get();
    return slot ? &slot->GetData() : nullptr;
}
