#include "standin/kyx/evaluator.h"

namespace kyx {

namespace {

constexpr uint32_t StepsBetweenCancelTests = 1000;

}  // namespace

Value Evaluator::Run(const std::vector<Node*>& body) {
    const Flow flow = Execute(body);
    machine_.wasBrokenOff_ = flow == Flow::Break;
    return result_;
}

// ---- Statements ----

void Evaluator::CountStep() {
    if (++machine_.steps_ % StepsBetweenCancelTests) return;
    if (machine_.host_.isCancelled && machine_.host_.isCancelled())
        machine_.Throw(machine_.classes.runtimeError, "cancelled by the user",
                       KyxStatus::UserCancel);
}

Evaluator::Flow Evaluator::Execute(const std::vector<Node*>& statements) {
    for (const Node* statement : statements) {
        frame_.line = statement->line;
        CountStep();
        if (const Flow flow = Execute(*statement); flow != Flow::Next) return flow;
    }
    return Flow::Next;
}

Evaluator::Flow Evaluator::Execute(const Node& statement) {
    switch (statement.kind) {
        case NodeKind::Assign:
            Assign(*statement.left, *statement.right);
            return Flow::Next;
        case NodeKind::Return:
            if (statement.left) result_ = Evaluate(*statement.left);
            return Flow::Return;
        case NodeKind::Break:
            return Flow::Break;
        case NodeKind::If:
            return ExecuteIf(statement);
        case NodeKind::While:
            return ExecuteWhile(statement);
        case NodeKind::Try:
            return ExecuteTry(statement);
        case NodeKind::Define:
            AssignName(statement.name, NewMethod(*statement.function));
            return Flow::Next;
        case NodeKind::DefineClass:
            DefineClass(statement);
            return Flow::Next;
        default:
            Evaluate(*statement.left);
            return Flow::Next;
    }
}

Evaluator::Flow Evaluator::ExecuteIf(const Node& statement) {
    for (const Node* arm : statement.items)
        if (!arm->left || IsTrue(Evaluate(*arm->left))) return Execute(arm->items);
    return Flow::Next;
}

Evaluator::Flow Evaluator::ExecuteWhile(const Node& statement) {
    while (IsTrue(Evaluate(*statement.left))) {
        CountStep();
        const Flow flow = Execute(statement.items);
        if (flow == Flow::Return) return flow;
        if (flow == Flow::Break) break;
        frame_.line = statement.line;
    }
    return Flow::Next;
}

Evaluator::Flow Evaluator::ExecuteTry(const Node& statement) {
    Object* error = nullptr;
    try {
        return Execute(statement.items);
    } catch (const Thrown& thrown) {
        if (thrown.status == KyxStatus::UserCancel) throw;
        error = thrown.error;
    }
    AssignName(statement.right->name, Value(error));
    return Execute(statement.right->items);
}

Value Evaluator::NewMethod(const Function& function) {
    Method& method = machine_.NewMethod(function.name);
    method.function = &function;
    return Value(&method);
}

void Evaluator::DefineClass(const Node& statement) {
    Class* base = nullptr;
    if (statement.baseName) {
        const Value found = ReadName(statement.baseName);
        if (found.type != Type::Class || found.cls->hasPlainValues)
            machine_.Throw(machine_.classes.typeError,
                           Narrow(machine_.TextOf(statement.baseName)) + " can't be a base class");
        base = found.cls;
    }
    Class& cls = machine_.DefineClass(statement.name, base, nullptr);
    cls.isOfScript = true;
    for (const Node* def : statement.items)
        (def->function->isOfClass ? cls.members : cls.methods)
            .Set(def->name, NewMethod(*def->function));
}

void Evaluator::Assign(const Node& target, const Node& source) {
    if (target.kind == NodeKind::Name) return AssignName(target.name, Evaluate(source));
    const Value object = Evaluate(*target.left);
    if (target.kind == NodeKind::Member)
        return machine_.SetMember(object, target.name, Evaluate(source));
    const Value index = Evaluate(*target.right);
    machine_.CallMember(object, machine_.NameOf(u"[]="), {index, Evaluate(source)});
}

// A name belongs to the function unless the top level has it.
void Evaluator::AssignName(Name name, Value value) {
    if (Value* local = frame_.FindLocal(name))
        *local = value;
    else if (frame_.isTopLevel || machine_.root_->fields.Find(name))
        machine_.root_->fields.Set(name, value);
    else
        frame_.locals.emplace_back(name, value);
}

// ---- Expressions ----

Value Evaluator::ReadName(Name name) {
    if (const Value* local = frame_.FindLocal(name)) return *local;
    const Value value = machine_.FindGlobal(name);
    if (!value)
        machine_.Throw(machine_.classes.runtimeError,
                       "nothing is named " + Narrow(machine_.TextOf(name)), KyxStatus::NotFound);
    return value;
}

Arguments Evaluator::EvaluateAll(const std::vector<Node*>& nodes) {
    Arguments values;
    values.reserve(nodes.size());
    for (const Node* node : nodes) values.push_back(Evaluate(*node));
    return values;
}

Value Evaluator::Evaluate(const Node& node) {
    switch (node.kind) {
        case NodeKind::Constant:
            return node.value;
        case NodeKind::Name:
            return ReadName(node.name);
        case NodeKind::Self:
            return frame_.self;
        default:
            break;
    }
    if (IsStackLow())
        machine_.Throw(machine_.classes.runtimeError, "the expression is nested too deeply",
                       KyxStatus::StackOverflow);
    switch (node.kind) {
        case NodeKind::List:
            return Value(&machine_.NewArray(EvaluateAll(node.items)));
        case NodeKind::Member: {
            const Value target = Evaluate(*node.left);
            frame_.line = node.line;
            return machine_.GetMember(target, node.name);
        }
        case NodeKind::Index: {
            const Value target = Evaluate(*node.left);
            return machine_.CallMember(target, machine_.NameOf(u"[]"), {Evaluate(*node.right)});
        }
        case NodeKind::Call:
            return EvaluateCall(node);
        case NodeKind::Not:
            return Value(!IsTrue(Evaluate(*node.left)));
        case NodeKind::Negate:
            return Calculate(machine_, Operation::Subtract, Value(int64_t{0}),
                             Evaluate(*node.left));
        default:
            return EvaluateBinary(node);
    }
}

Value Evaluator::EvaluateCall(const Node& node) {
    const Node& callee = *node.left;
    const bool isMember = callee.kind == NodeKind::Member;
    const Value target = Evaluate(isMember ? *callee.left : callee);
    const Arguments arguments = EvaluateAll(node.items);
    frame_.line = node.line;
    return isMember ? machine_.CallMember(target, callee.name, arguments)
                    : machine_.Call(target, Value(machine_.root_), arguments);
}

Value Evaluator::EvaluateBinary(const Node& node) {
    const Value left = Evaluate(*node.left);
    if (node.operation == Operation::Or)
        return Value(IsTrue(left) || IsTrue(Evaluate(*node.right)));
    if (node.operation == Operation::And)
        return Value(IsTrue(left) && IsTrue(Evaluate(*node.right)));
    const Value right = Evaluate(*node.right);
    return node.operation < Operation::Add ? Compare(machine_, node.operation, left, right)
                                           : Calculate(machine_, node.operation, left, right);
}

}  // namespace kyx
