// Carries out the statements of one function.
#pragma once

#include "standin/kyx/machine.h"

namespace kyx {

bool IsStackLow();

class Deeper {
  public:
    explicit Deeper(int& depth) : depth_(++depth) {}
    ~Deeper() { --depth_; }

  private:
    int& depth_;
};

class Evaluator {
  public:
    Evaluator(Machine& machine, Frame& frame) : machine_(machine), frame_(frame) {
        machine_.frame_ = &frame;
    }
    ~Evaluator() { machine_.frame_ = frame_.caller; }
    Evaluator(const Evaluator&) = delete;

    Value Run(const std::vector<Node*>& body);  // what it returns, or null

  private:
    enum class Flow { Next, Break, Return };

    Flow Execute(const std::vector<Node*>& statements);
    Flow Execute(const Node& statement);
    Flow ExecuteIf(const Node& statement);
    Flow ExecuteWhile(const Node& statement);
    Flow ExecuteTry(const Node& statement);
    void DefineClass(const Node& statement);
    void CountStep();

    Value Evaluate(const Node& node);
    Value EvaluateBinary(const Node& node);
    Value EvaluateCall(const Node& node);
    Arguments EvaluateAll(const std::vector<Node*>& nodes);
    Value ReadName(Name name);
    void AssignName(Name name, Value value);
    void Assign(const Node& target, const Node& source);
    Value NewMethod(const Function& function);

    Machine& machine_;
    Frame& frame_;
    Value result_{Type::Null};
};

}  // namespace kyx
