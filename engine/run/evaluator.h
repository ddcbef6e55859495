// Evaluates expressions.
//
// In value mode an expression yields what it stands for. In target mode it yields a reference to
// what it names, for an assignment. Functions that an expression calls evaluate their own
// expressions, so there is one evaluator a level; idle ones wait in a list.
#pragma once

#include <cstdint>
#include <vector>

#include "core/lists.h"
#include "core/packet.h"
#include "engine/run/prepared_expression.h"

namespace EvaluationMode {
inline constexpr int32_t None = 1;
inline constexpr int32_t Target = 2;
inline constexpr int32_t Value = 3;
}  // namespace EvaluationMode

class ZymExpressionEval : public EDoubleListObject {
  public:
    // The result is the caller's, to be released with `ReleasePacket`; null with a negative code.
    DPKTSTR* Evaluate(THRSTR* run, const PreparedExpression& expression, int32_t mode,
                      int32_t* error);
    // For `vText = vText + a + b`: the texts go behind what the variable holds, which isn't copied.
    // Null when that was all, or with an error; else the value that is to be assigned.
    DPKTSTR* AddToVariable(THRSTR* run, const PreparedExpression& expression, int32_t* error);

    bool busy = false;

  private:
    // A value, or a name whose value nobody has needed so far. Values are held.
    struct Operand {
        DPKTSTR* packet;
        const PreparedName* name;
    };
    struct OperandsOfOneEvaluation;

    // Runs a part of the work with the run's mode set, and leaves no operand behind.
    template <class Work>
    DPKTSTR* Run(THRSTR* run, int32_t mode, int32_t* error, Work work);
    int32_t Execute(const PreparedExpression& expression, size_t from, size_t end);
    int32_t Execute(const PreparedExpression& expression, size_t from = 0) {
        return Execute(expression, from, expression.steps.size());
    }
    int32_t TakeText();
    DPKTSTR* AddTexts(const PreparedExpression& expression, int32_t* error);
    int32_t Push(DPKTSTR* packet);
    DPKTSTR* ResolvePlace(const PreparedName& name, int32_t* error);
    int32_t AddArgument();
    int32_t Apply(int32_t code);
    int32_t ApplyUnary(int32_t code);
    int32_t ApplyInfix(int32_t code);
    int32_t ApplyMember();
    int32_t ApplyIndex();
    int32_t ApplyComma();
    int32_t Call(size_t argumentCount);
    DPKTSTR* Result(int32_t* error);

    // The top operand leaves the stack: as its value with references followed, or as it stands.
    DPKTSTR* PopValue(int32_t* error);
    DPKTSTR* PopUnfollowed();
    void DropOperands();

    THRSTR* run_ = nullptr;
    int32_t mode_ = EvaluationMode::Value;
    std::vector<Operand> operands_;
};

// Takes an idle evaluator for the time of one evaluation.
class EvaluatorLease {
  public:
    EvaluatorLease();
    EvaluatorLease(const EvaluatorLease&) = delete;
    EvaluatorLease& operator=(const EvaluatorLease&) = delete;
    ~EvaluatorLease();
    ZymExpressionEval* operator->() const { return evaluator_; }
    explicit operator bool() const { return evaluator_ != nullptr; }

  private:
    ZymExpressionEval* evaluator_;
};

// The first evaluator, made at the engine's start; the teardown frees it and the idle ones.
void CreatePrimaryEvaluator();
void DestroyPrimaryEvaluator();

// The value of a name in the mode of the run, faster than by its packet.
DPKTSTR* ResolveName(THRSTR* run, const PreparedName& name, int32_t* error);
