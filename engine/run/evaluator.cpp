#include "engine/run/evaluator.h"

#include <climits>
#include <cstring>
#include <memory>

#include "core/conversions.h"
#include "core/data_packet.h"
#include "core/pointers.h"
#include "core/result_packets.h"
#include "core/status.h"
#include "core/strings.h"
#include "core/zym_object.h"
#include "engine/members/members.h"
#include "engine/run/execution.h"
#include "engine/run/identifiers.h"
#include "engine/run/operators.h"
#include "engine/run/run_state.h"
#include "engine/run/shortcuts.h"
#include "objects/containers/list_objects.h"
#include "objects/model/object_manager.h"

// How far a comma list is laid out at first, and by how much it grows.
static constexpr int32_t kVectorSize = 10;

// ---- The pool of evaluators ----

namespace {

std::unique_ptr<ZymExpressionEval> PrimaryEvaluator;
EDoubleListHeader FreeEvaluators;

}  // namespace

void CreatePrimaryEvaluator() {
    if (!PrimaryEvaluator) PrimaryEvaluator.reset(new (std::nothrow) ZymExpressionEval);
}

void DestroyPrimaryEvaluator() {
    PrimaryEvaluator.reset();
    while (EDoubleListObject* evaluator = FreeEvaluators.RemoveHead()) delete evaluator;
}

EvaluatorLease::EvaluatorLease() {
    CreatePrimaryEvaluator();
    if (PrimaryEvaluator && !PrimaryEvaluator->busy)
        evaluator_ = PrimaryEvaluator.get();
    else if (EDoubleListObject* idle = FreeEvaluators.RemoveHead())
        evaluator_ = static_cast<ZymExpressionEval*>(idle);
    else
        evaluator_ = new (std::nothrow) ZymExpressionEval;
    if (evaluator_) evaluator_->busy = true;
}

EvaluatorLease::~EvaluatorLease() {
    if (!evaluator_) return;
    evaluator_->busy = false;
    if (evaluator_ != PrimaryEvaluator.get()) FreeEvaluators.AddHead(evaluator_);
}

// ---- Evaluation ----

// None stays behind, whatever ends the evaluation: the next one begins with an empty stack.
struct ZymExpressionEval::OperandsOfOneEvaluation {
    explicit OperandsOfOneEvaluation(ZymExpressionEval& evaluator) : evaluator(evaluator) {}
    ~OperandsOfOneEvaluation() { evaluator.DropOperands(); }
    ZymExpressionEval& evaluator;
};

template <class Work>
DPKTSTR* ZymExpressionEval::Run(THRSTR* run, int32_t mode, int32_t* error, Work work) {
    run_ = run;
    mode_ = mode;
    const Scoped<int32_t> running(run->evaluationMode, mode);
    const OperandsOfOneEvaluation operands(*this);
    int32_t status = 0;
    DPKTSTR* result = work(&status);
    if (error) *error = status;
    return result;
}

DPKTSTR* ZymExpressionEval::Evaluate(THRSTR* run, const PreparedExpression& expression,
                                     int32_t mode, int32_t* error) {
    return Run(run, mode, error, [&](int32_t* status) {
        *status = Execute(expression);
        return *status ? nullptr : Result(status);
    });
}

DPKTSTR* ZymExpressionEval::AddToVariable(THRSTR* run, const PreparedExpression& expression,
                                          int32_t* error) {
    return Run(run, EvaluationMode::Value, error,
               [&](int32_t* status) { return AddTexts(expression, status); });
}

int32_t ZymExpressionEval::Execute(const PreparedExpression& expression, size_t from, size_t end) {
    for (size_t i = from; i < end; ++i) {
        const PreparedStep& step = expression.steps[i];
        int32_t status = 0;
        int32_t number = 0;
        switch (step.kind) {
            case PreparedStep::PushInteger:
                status = Push(MakeResultInteger(run_, nullptr, step.value));
                break;
            case PreparedStep::PushLiteral:
                status = Push(DuplicateDataPacket(expression.literals[step.value].data));
                break;
            case PreparedStep::PushName:
                operands_.push_back({nullptr, &expression.names[step.value]});
                break;
            case PreparedStep::PushPlace: {
                DPKTSTR* place = ResolvePlace(expression.names[step.value], &status);
                if (!status) status = Push(place);
                break;
            }
            case PreparedStep::PushNull:
                status = Push(MakeResultNull(run_, nullptr));
                break;
            case PreparedStep::AddArgument:
                status = AddArgument();
                break;
            case PreparedStep::Call:
                status = Call(static_cast<size_t>(step.value));
                break;
            case PreparedStep::Apply:
                status = Apply(step.value);
                break;
            case PreparedStep::CloseList:
                if (!operands_.empty() && operands_.back().packet)
                    operands_.back().packet->flags &= ~DPKTSTR::CommaBuilt;
                break;
            case PreparedStep::Count: {
                const auto count = static_cast<size_t>(step.value);
                if (!CountWholeNumbers(run_, expression, {&step + 1, count}, &number)) break;
                status = Push(MakeResultInteger(run_, nullptr, number));
                i += count;
                break;
            }
            case PreparedStep::Fail:
                if (!expression.message.empty())
                    run_->Fail(Status::InvalidOperation, expression.message);
                return step.value;
        }
        if (status) return status;
    }
    return 0;
}

int32_t ZymExpressionEval::Push(DPKTSTR* packet) {
    if (!packet) return Status::MemoryFailure;
    operands_.push_back({packet, nullptr});
    PacketGuard::Hold(packet);
    return 0;
}

// A place is wanted, in value mode too.
DPKTSTR* ZymExpressionEval::ResolvePlace(const PreparedName& name, int32_t* error) {
    const Scoped<int32_t> target(run_->evaluationMode, EvaluationMode::Target);
    return ResolveName(run_, name, error);
}

// The bottom operand; what an expression such as `vX(3)` leaves above it does not count.
DPKTSTR* ZymExpressionEval::Result(int32_t* error) {
    if (operands_.empty()) return MakeResultNull(run_, nullptr, error);
    const Operand bottom = operands_.front();
    if (bottom.name) return ResolveName(run_, *bottom.name, error);
    operands_.erase(operands_.begin());
    bottom.packet->flags &=
        ~(DPKTSTR::CommaBuilt | DPKTSTR::ArgumentList | DPKTSTR::ReleasePending);
    PacketGuard::LetGo(bottom.packet);
    return bottom.packet;
}

void ZymExpressionEval::DropOperands() {
    while (!operands_.empty()) {
        const Spent dropped(operands_.back().packet);
        operands_.pop_back();
    }
}

DPKTSTR* ZymExpressionEval::PopUnfollowed() {
    const Operand top = operands_.back();
    operands_.pop_back();
    return top.name ? PacketGuard::Hold(const_cast<PreparedName*>(top.name)->packet.data)
                    : top.packet;
}

DPKTSTR* ZymExpressionEval::PopValue(int32_t* error) {
    const Operand top = operands_.back();
    operands_.pop_back();
    DPKTSTR* packet = top.packet;
    if (top.name) {
        packet = ResolveName(run_, *top.name, error);
        if (!packet && *error) return nullptr;
        PacketGuard::Hold(packet);
    }
    // Plain values need no second look; lists under construction stand for themselves.
    if (packet && (packet->typeCode <= DataType::AttributesEx ||
                   packet->flags & (DPKTSTR::CommaBuilt | DPKTSTR::ArgumentList)))
        return packet;
    DPKTSTR* value = DereferencePointer(run_, packet, true, error);
    if (value != packet) {
        PacketGuard::Hold(value);
        PacketGuard::LetGo(packet);
    }
    if (*error) {
        const Spent failed(value);
        return nullptr;
    }
    return value ? value : PacketGuard::Hold(MakeResultNull(run_, nullptr, error));
}

int32_t ZymExpressionEval::Apply(int32_t code) {
    if (IsPrefixOperator(code)) return ApplyUnary(code);
    switch (code) {
        case Operator::Member:
            return ApplyMember();
        case Operator::Index:
            return ApplyIndex();
        case Operator::Comma:
            return ApplyComma();
        default:
            return ApplyInfix(code);
    }
}

// ---- Operators before their operand ----

// A pointer to what the operand names. Everything that is no place gives Null.
static DPKTSTR* MakePointer(THRSTR* run, DPKTSTR* packet, int32_t* error) {
    if (packet && packet->typeCode == DataType::ZymObject)
        return MakeResultZymObjectPointerTo(run, nullptr, packet->Object(), error);
    if (!packet || !packet->IsReference()) return MakeResultNull(run, packet, error);
    DPKTSTR* pointer = CopyPacketIfBound(run, packet, error);
    if (pointer) --pointer->typeCode;  // the pointer's code stands before its reference's
    return pointer;
}

int32_t ZymExpressionEval::ApplyUnary(int32_t code) {
    int32_t error = 0;
    if (code == Operator::PointerTo) {
        const Operand top = operands_.back();
        operands_.pop_back();
        Spent operand(top.name ? PacketGuard::Hold(ResolvePlace(*top.name, &error)) : top.packet);
        if (error) return error;
        DPKTSTR* pointer = MakePointer(run_, operand.Get(), &error);
        return error ? error : Push(pointer);
    }
    Spent operand(PopValue(&error));
    if (error) return error;
    DPKTSTR* result = ApplyPrefixOperator(run_, code, operand, &error);
    return error ? error : Push(result);
}

int32_t ZymExpressionEval::ApplyInfix(int32_t code) {
    int32_t error = 0;
    Spent right(PopValue(&error));
    if (error) return error;
    Spent left(PopValue(&error));
    if (error) return error;
    DPKTSTR* result = ApplyInfixOperator(run_, code, left, right, &error);
    return error ? error : Push(result);
}

// ---- Texts that grow ----

// The top operand becomes a text.
int32_t ZymExpressionEval::TakeText() {
    int32_t error = 0;
    Spent value(PopValue(&error));
    if (!error) error = ConvertOperand(run_, value, DataType::String);
    return error ? error : Push(value.Get());
}

// What is to be added is evaluated in its order and stays on the stack, above the variable's name.
DPKTSTR* ZymExpressionEval::AddTexts(const PreparedExpression& expression, int32_t* error) {
    const std::vector<size_t>& additions = expression.additions;
    *error = Execute(expression, 0, additions[0]);
    if (*error) return nullptr;
    const NameId name = operands_.front().name->id;
    EVar* variable = FindPlainVariable(run_, name);
    if (!variable || variable->GetDataType() != DataType::String) {
        *error = Execute(expression, additions[0]);
        return *error ? nullptr : Result(error);
    }

    const PacketGuard text(variable->data);
    for (size_t i = 0; i < additions.size(); ++i) {
        if (i) *error = Execute(expression, additions[i - 1] + 1, additions[i]);
        if (!*error) *error = TakeText();
        if (*error) return nullptr;
    }
    // A function may have given the variable another value, or the text itself is to be added.
    variable = FindPlainVariable(run_, name);
    bool inPlace =
        variable && variable->data == text.Get() && variable->CanChangeInPlace(DataType::String, 1);
    std::vector<std::string_view> pieces;
    for (size_t i = 1; i < operands_.size(); ++i) {
        pieces.push_back(View(operands_[i].packet->value.text));
        inPlace = inPlace && operands_[i].packet != text.Get();
    }
    DPKTSTR* sum =
        inPlace ? text.Get()
                : MakeResultString(run_, nullptr, text->value.text, error, ResultMode::Fresh);
    if (sum) *error = sum->MeasuredText().Append(pieces);
    if (inPlace || !*error) return inPlace ? nullptr : sum;
    ReleaseDataPacket(sum);
    return nullptr;
}

// ---- Members, elements, lists and calls ----

int32_t ZymExpressionEval::ApplyMember() {
    Spent name(PopUnfollowed());
    Spent value(PopUnfollowed());
    int32_t error = 0;
    DPKTSTR* member = GetValueProperty(run_, value.Get(), name.Get(), &error);
    if (error) return error;
    return Push(member ? member : MakeResultNull(run_, nullptr));
}

int32_t ZymExpressionEval::ApplyIndex() {
    int32_t error = 0;
    Spent index(PopValue(&error));
    if (error) return error;
    Spent value(PopUnfollowed());
    DPKTSTR* element = GetValueElement(run_, value.Get(), index.Get(), &error);
    if (error) return error;
    return Push(element ? element : MakeResultNull(run_, nullptr));
}

static DPKTSTR* NewCommaVector(THRSTR* run, int32_t* error) {
    auto* vector = new (std::nothrow) ZymVectorObject;
    *error = vector ? vector->SetUpCount(run, kVectorSize, kVectorSize) : Status::MemoryFailure;
    return *error ? nullptr : MakeResultZymObject(run, nullptr, vector, error);
}

static int32_t AppendTo(THRSTR* run, DPKTSTR* vector, DPKTSTR* value) {
    DataPacket holder(value);
    return static_cast<ZymVectorObject*>(vector->Object())->AppendValue(run, &holder);
}

int32_t ZymExpressionEval::ApplyComma() {
    int32_t error = 0;
    Spent right(PopValue(&error));
    if (error) return error;
    Spent left(PopValue(&error));
    if (error) return error;

    right->flags &= ~DPKTSTR::CommaBuilt;
    if (left->flags & DPKTSTR::CommaBuilt && left->Object()) {
        error = AppendTo(run_, left.Get(), right.Get());
        return error ? error : Push(left.Get());
    }
    Spent list(PacketGuard::Hold(NewCommaVector(run_, &error)));
    if (!error) error = AppendTo(run_, list.Get(), left.Get());
    if (!error) error = AppendTo(run_, list.Get(), right.Get());
    if (error) return error;
    list->flags |= DPKTSTR::CommaBuilt;
    return Push(list.Get());
}

// A bare name goes by reference, so that the function can change the variable.
int32_t ZymExpressionEval::AddArgument() {
    int32_t error = 0;
    if (!operands_.back().name) {
        DPKTSTR* value = PopValue(&error);
        if (!error) operands_.push_back({value, nullptr});
        return error;
    }
    DPKTSTR* reference = ResolvePlace(*operands_.back().name, &error);
    operands_.pop_back();
    return error ? error : Push(reference);
}

int32_t ZymExpressionEval::Call(size_t argumentCount) {
    DPKTSTR* few[8];
    std::vector<DPKTSTR*> many(argumentCount > std::size(few) ? argumentCount : 0);
    const std::span<DPKTSTR*> arguments(many.empty() ? few : many.data(), argumentCount);
    const size_t first = operands_.size() - argumentCount;
    for (size_t i = 0; i < argumentCount; ++i) arguments[i] = operands_[first + i].packet;
    const Operand function = operands_[first - 1];

    int32_t error = 0;
    DataPacket result;
    ZymProc* own = function.name ? FindPlainFunction(run_, function.name->id) : nullptr;
    if (own) {
        error = run_->CallOwnFunction(own, arguments, &result);
    } else {
        operands_.push_back(function);  // its own place, below the arguments, keeps the hold
        PacketGuard::Hold(function.packet);
        const Spent callee(PopValue(&error));
        if (!error) error = run_->CallUserFunction(callee.Get(), arguments, &result);
    }
    PacketGuard held(result.packet);
    while (operands_.size() >= first) {
        const Spent dropped(operands_.back().packet);
        operands_.pop_back();
    }
    if (error) return error;
    return Push(result.packet ? result.packet : MakeResultNull(run_, nullptr));
}
