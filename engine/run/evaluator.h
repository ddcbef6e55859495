// Evaluates expressions.
//
// One evaluation carries out the steps of a prepared expression. What they leave is then wanted as
// a value, or as the place that the expression names, for an assignment.
#pragma once

#include <span>

#include "core/data_space.h"
#include "core/short_array.h"
#include "engine/members/members.h"
#include "engine/run/prepared_expression.h"

// The result when the expression can go the short way and gives a whole number. Else false, and
// nothing has happened.
bool EvaluateQuickly(THRSTR* run, const PreparedExpression& expression, int32_t* number);
// The same for a sum that lengthens the text of this variable, which it begins with.
bool AppendQuickly(THRSTR* run, EVar& text, const PreparedExpression& sum);
// The text that an expression without operators stands for; null for anything else.
const Value* FindTextAtHand(THRSTR* run, const PreparedExpression& expression);
// Likewise gives another whole number to an element that is one.
bool ReplaceQuickly(THRSTR* run, const PreparedExpression& target, int32_t number);

class Evaluation {
  public:
    Evaluation(THRSTR* run, const PreparedExpression& expression)
        : run_(run),
          expression_(expression),
          results_(static_cast<size_t>(expression.resultCount)) {}

    int32_t CarryOut() { return CarryOut(0, expression_.steps.size()); }
    // What the expression stands for; with `followObjects` the value that an object stands for,
    // too.
    Result TakeValue(bool followObjects);
    // A reference to what the expression names; a value that has no place is itself.
    Result TakePlace() { return PlaceOf(expression_.result); }
    int32_t AssignHere(Value value);
    // For `vText = vText + a + b`: the texts go behind the one that the target holds, which isn't
    // copied. False when the text can't grow there; nothing was evaluated then.
    bool AddTo(Evaluation& target, int32_t* status);

  private:
    int32_t CarryOut(size_t from, size_t end);
    bool ApplyAtHand(const PreparedStep& step);
    int32_t Apply(const PreparedStep& step);
    int32_t ApplyInfix(const PreparedStep& step);
    int32_t AddAsUsual(const PreparedStep& step, Value piece, Evaluation& target);
    int32_t Call(const PreparedStep& step);
    Result CallFunction(const PreparedStep& step);

    const PreparedOperand& OperandOf(const PreparedStep& step, int32_t i) const {
        return expression_.Operand(step, i);
    }
    const PreparedName& NameOf(PreparedOperand operand) const {
        return expression_.NameOf(operand);
    }
    const PreparedPart& PartOf(PreparedOperand operand) const {
        return expression_.PartOf(operand);
    }
    Value& ResultOf(PreparedOperand operand) {
        return results_[static_cast<size_t>(operand.place)];
    }
    Value& ResultOf(const PreparedStep& step) { return results_[static_cast<size_t>(step.result)]; }
    // The variable that a plain name stands for; null for anything else.
    EVar* VariableOf(PreparedOperand operand) const;
    // The operand as it stands, references included; null when it must be looked up or read.
    const Value* Find(PreparedOperand operand);
    const Value* FindInContainer(const PreparedPart& part);
    // The same when there is nothing to follow, and members of containers, too.
    const Value* FindPlain(PreparedOperand operand);
    Result Read(PreparedOperand operand, bool followObjects);
    Result ReadKeys(const PreparedPart& part, size_t count);
    Result KeyOf(const PreparedKey& key);
    Result ReadElement(PreparedOperand operand);
    Result PlaceOf(PreparedOperand operand);
    Value LeadTo(Value reference, std::span<PartKey> keys);
    int32_t CollectKeys(const PreparedPart& part, std::vector<PartKey>& keys);

    THRSTR* const run_;
    const PreparedExpression& expression_;
    ShortArray<Value, 8> results_;
};
