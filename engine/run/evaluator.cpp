#include "engine/run/evaluator.h"

#include <algorithm>

#include "core/list_items.h"
#include "core/var_data.h"
#include "engine/members/value_members.h"
#include "engine/run/calls.h"
#include "engine/run/identifiers.h"
#include "engine/run/operators.h"
#include "engine/run/run_state.h"
#include "engine/run/whole_numbers.h"
#include "objects/containers/list_objects.h"

// ---- Operands ----

static const Value null;

inline EVar* Evaluation::VariableOf(PreparedOperand operand) const {
    const PreparedName& name = NameOf(operand);
    return name.isPlain ? FindVarInScopes(run_->dataSpace, name.id) : nullptr;
}

inline const Value* Evaluation::Find(PreparedOperand operand) {
    switch (operand.kind) {
        case PreparedOperand::Literal:
            return operand.place < 0 ? &null : &expression_.LiteralOf(operand);
        case PreparedOperand::Result:
            return &ResultOf(operand);
        case PreparedOperand::Name:
            if (EVar* variable = VariableOf(operand)) return &variable->GetData();
            return nullptr;
        default:
            return nullptr;
    }
}

// A member of one of the engine's own containers.
const Value* Evaluation::FindInContainer(const PreparedPart& part) {
    if (part.keys.size() != 1 || part.isAboutName) return nullptr;
    const Value* whole = Find(part.base);
    ZymObjectInterface* object =
        whole && whole->Is(DataType::ZymObject) ? whole->AsObject() : nullptr;
    if (!object) return nullptr;
    const PreparedKey& key = part.keys.front();
    const bool isName = !key.isIndex && key.operand.kind == PreparedOperand::Name;
    const Value* found = isName ? &NameOf(key.operand).value : FindPlain(key.operand);
    return found ? object->FindPlace(found, key.isIndex) : nullptr;
}

inline const Value* Evaluation::FindPlain(PreparedOperand operand) {
    const Value* value =
        operand.kind == PreparedOperand::Part ? FindInContainer(PartOf(operand)) : Find(operand);
    if (!value || value->StandsForItself()) return value;
    if (!value->Is(DataType::VarDataReference)) return nullptr;
    EVarData* slot = ReferenceOf(*value).slot.Get();  // of a parameter by reference
    return slot && slot->GetData().StandsForItself() ? &slot->GetData() : nullptr;
}

Result Evaluation::Read(PreparedOperand operand, bool followObjects) {
    if (operand.kind == PreparedOperand::Result)
        return FollowReference(run_, std::move(ResultOf(operand)), followObjects);
    if (const Value* value = FindPlain(operand)) return value->IsNull() ? Value() : *value;
    Result value = Value();
    if (operand.kind == PreparedOperand::Part)
        value = ReadKeys(PartOf(operand), PartOf(operand).keys.size());
    else if (const Value* found = Find(operand))
        value = *found;
    else
        value = ResolveValue(run_, NameOf(operand).value);
    return value ? FollowReference(run_, value.Take(), followObjects) : value;
}

// ---- The short way ----

namespace {

class QuickEvaluation {
  public:
    QuickEvaluation(THRSTR* run, const PreparedExpression& expression)
        : space_(run->dataSpace), expression_(expression) {}

    bool CarryOut(int32_t* number) {
        return CarryOutSteps() && ReadNumber(expression_.quickResult, number);
    }
    // Where the expression names an element that is a whole number, this becomes another one.
    bool Replace(int32_t number) {
        if (expression_.quickResult.kind != QuickOperand::Element || !CarryOutSteps()) return false;
        Value* place = FindElement(expression_.quickResult, true);
        if (!place || !place->Is(DataType::Integer)) return false;
        place->SetInteger(number);
        return true;
    }

    // `vText = vText + piece`, when both are texts.
    bool AppendTo(EVar& text) {
        if (expression_.quickSteps.size() != 1) return false;
        const QuickStep& step = expression_.quickSteps.front();
        Value* whole = text.ForChange(DataType::String);
        std::string_view piece;
        if (step.code != Operator::Add || step.left.kind != QuickOperand::Variable ||
            step.left.what != static_cast<int32_t>(text.id) || !whole ||
            !whole->Is(DataType::String) || !ReadText(step.right, &piece))
            return false;
        whole->AppendText(piece);
        return true;
    }

    // Of a literal or a variable.
    const Value* FindText(const QuickOperand& operand) {
        if (operand.kind == QuickOperand::Text) return &expression_.literals.data()[operand.what];
        EVar* variable =
            operand.kind == QuickOperand::Variable ? VariableOf(operand.what) : nullptr;
        return variable && variable->GetData().Is(DataType::String) ? &variable->GetData()
                                                                    : nullptr;
    }

  private:
    // The first character decides most often.
    static int Compare(std::string_view a, std::string_view b) {
        if (a.empty() || b.empty() || a[0] == b[0]) return a.compare(b);
        return static_cast<unsigned char>(a[0]) < static_cast<unsigned char>(b[0]) ? -1 : 1;
    }
    bool CarryOutSteps() {
        for (const QuickStep& step : expression_.quickSteps)
            if (!Apply(step, &results_[step.result])) return false;
        return true;
    }
    [[gnu::always_inline]] bool Apply(const QuickStep& step, int32_t* result) {
        int32_t a = 0, b = 0;
        if (ReadNumber(step.right, &b) && ReadNumber(step.left, &a))
            return CombineIntegers(step.code, a, b, result);
        std::string_view x, y;
        if (!IsComparison(step.code) || !ReadText(step.right, &y) || !ReadText(step.left, &x))
            return false;
        const int order = Compare(x, y);
        *result = Holds(step.code, (order > 0) - (order < 0));
        return true;
    }

    bool ReadNumber(const QuickOperand& operand, int32_t* number) {
        *number = operand.what;
        if (operand.kind == QuickOperand::Number) return true;
        if (operand.kind == QuickOperand::Variable) {
            const EVar* variable = VariableOf(operand.what);
            return variable && variable->ReadInteger(number);
        }
        if (operand.kind == QuickOperand::Result) {
            *number = results_[operand.what];
            return true;
        }
        const Value* element =
            operand.kind == QuickOperand::Element ? FindElement(operand) : nullptr;
        if (element) *number = element->AsInteger();
        return element && element->Is(DataType::Integer);
    }

    bool ReadText(const QuickOperand& operand, std::string_view* text) {
        const Value* value = FindText(operand);
        if (!value && operand.kind == QuickOperand::Element) {
            const QuickElement& element = ElementOf(operand);
            EVar* variable = VariableOf(static_cast<int32_t>(element.variable));
            Value number;
            const Value* key = element.name ? nullptr : KeyOf(element.key, number);
            if (variable && key && FindTextElement(variable->GetData(), *key, text)) return true;
            value = FindElement(operand);
        }
        if (!value || !value->Is(DataType::String)) return false;
        *text = value->AsText();
        return true;
    }

    // What one of the engine's own containers holds there. A member object gives its value to
    // whoever asks for that by name, and takes what is assigned to it.
    Value* FindElement(const QuickOperand& operand, bool isAssigned = false) {
        const QuickElement& element = ElementOf(operand);
        EVar* variable = VariableOf(static_cast<int32_t>(element.variable));
        ZymObjectInterface* container = variable ? variable->GetData().AsObject() : nullptr;
        if (!container) return nullptr;
        if (!element.isIndexed) return container->FindPlace(element.name, false);
        Value number;
        const Value* key = KeyOf(element.key, number);
        if (!key) return nullptr;
        if (element.name || isAssigned)
            if (ZymObjectInterface* member = container->FindMemberObject(*key))
                return member->FindPlace(element.name, false);
        Value* place = container->FindPlace(key, true);
        if (!place || !element.name) return place;
        ZymObjectInterface* inner = place->AsObject();
        return inner ? inner->FindPlace(element.name, false) : nullptr;
    }

    const Value* KeyOf(const QuickOperand& key, Value& number) {
        if (key.kind == QuickOperand::Text)
            return &expression_.literals[static_cast<size_t>(key.what)];
        if (key.kind == QuickOperand::Variable) {
            EVar* variable = VariableOf(key.what);
            return variable && variable->GetData().StandsForItself() ? &variable->GetData()
                                                                     : nullptr;
        }
        number = Value(key.kind == QuickOperand::Result ? results_[key.what] : key.what);
        return &number;
    }

    const QuickElement& ElementOf(const QuickOperand& operand) const {
        return expression_.quickElements[static_cast<size_t>(operand.what)];
    }
    EVar* VariableOf(int32_t name) { return FindVarInScopes(space_, static_cast<NameId>(name)); }

    EDataSpace& space_;
    const PreparedExpression& expression_;
    int32_t results_[MostQuickResults];
};

}  // namespace

// After so many failures it is tried again when the count has come round.
static bool IsWorthTrying(const PreparedExpression& expression) {
    constexpr uint8_t enoughFailures = 20;
    return expression.isQuick &&
           (expression.quickFailures < enoughFailures || ++expression.quickFailures == 0);
}
static bool Note(const PreparedExpression& expression, bool succeeded) {
    expression.quickFailures = succeeded ? 0 : expression.quickFailures + 1;
    return succeeded;
}

bool EvaluateQuickly(THRSTR* run, const PreparedExpression& expression, int32_t* number) {
    return IsWorthTrying(expression) &&
           Note(expression, QuickEvaluation(run, expression).CarryOut(number));
}
bool AppendQuickly(THRSTR* run, EVar& text, const PreparedExpression& sum) {
    return sum.isQuick && QuickEvaluation(run, sum).AppendTo(text);
}
const Value* FindTextAtHand(THRSTR* run, const PreparedExpression& expression) {
    if (!expression.isQuick || !expression.quickSteps.empty()) return nullptr;
    return QuickEvaluation(run, expression).FindText(expression.quickResult);
}
bool ReplaceQuickly(THRSTR* run, const PreparedExpression& target, int32_t number) {
    return IsWorthTrying(target) && Note(target, QuickEvaluation(run, target).Replace(number));
}

// ---- Parts ----

Result Evaluation::KeyOf(const PreparedKey& key) {
    const bool isName = !key.isIndex && key.operand.kind == PreparedOperand::Name;
    return isName ? Result(NameOf(key.operand).value) : Read(key.operand, true);
}

// The value that so many of the part's keys lead to.
Result Evaluation::ReadKeys(const PreparedPart& part, size_t count) {
    Result held = Value();
    const Value* whole = part.isAboutName ? &NameOf(part.base).value : Find(part.base);
    if (!whole) {
        held = ResolveValue(run_, NameOf(part.base).value);
        if (!held) return held;
        whole = &*held;
    }
    for (size_t i = 0; i < count; ++i) {
        const PreparedKey& key = part.keys[i];
        const bool isName = !key.isIndex && key.operand.kind == PreparedOperand::Name;
        const Value* found = isName ? &NameOf(key.operand).value : FindPlain(key.operand);
        Result read = Value();
        if (!found) {
            read = Read(key.operand, true);
            if (!read) return read;
            found = &*read;
        }
        Result next = key.isIndex ? GetValueElement(run_, *whole, *found)
                                  : GetValueProperty(run_, *whole, *found);
        if (!next) return next;
        held = std::move(next);
        whole = &*held;
    }
    return whole == &*held ? held : *whole;
}

int32_t Evaluation::CollectKeys(const PreparedPart& part, std::vector<PartKey>& keys) {
    for (const PreparedKey& key : part.keys) {
        Result value = KeyOf(key);
        if (!value) return value.Status();
        keys.push_back({value.Take(), key.isIndex});
    }
    return 0;
}

Result Evaluation::PlaceOf(PreparedOperand operand) {
    if (operand.kind == PreparedOperand::Name) return ResolvePlace(run_, NameOf(operand).value);
    if (operand.kind != PreparedOperand::Part) return *Find(operand);
    const PreparedPart& part = PartOf(operand);
    Result place = PlaceOf(part.base);
    if (!place) return place;
    Value reference = place.Take();
    if (ZymObjectInterface* object = reference.AsObject())
        reference = ReferenceTo(object);
    else if (!reference.IsReference())
        reference = ReferenceToValue(std::move(reference));
    std::vector<PartKey> keys;
    if (const int32_t status = CollectKeys(part, keys)) return Failure{status};
    return LeadTo(std::move(reference), keys);
}

// Where the way leads through an object, the reference begins there: it stays with that object,
// whatever the variable before it holds later.
Value Evaluation::LeadTo(Value reference, std::span<PartKey> keys) {
    Result whole = FollowReference(run_, reference, false);
    for (PartKey& key : keys) {
        const bool isLast = &key == &keys.back();
        const bool isHostObject = whole && whole->Is(DataType::Id) && !key.isIndex;
        const MemberMeaning meaning = isHostObject ? MeaningOf(*whole, key.value) : MemberMeaning();
        if (!meaning.row && meaning.property) {
            const IdValue id = whole->AsId();
            reference = ReferenceTo(id, meaning.property);
            if (!isLast) whole = ReadHostProperty(id, meaning.property);
            continue;
        }
        if (ZymObjectInterface* object = whole ? whole->AsObject() : nullptr)
            reference = ReferenceTo(object);
        if (!isLast && whole) whole = GetPart(run_, Value(*whole), key);
        reference = AddKey(std::move(reference), std::move(key));
    }
    return reference;
}

Result Evaluation::ReadElement(PreparedOperand operand) {
    Result place = PlaceOf(operand);
    if (!place || !place->IsReference() || ReferenceOf(*place).keys.empty()) return place;
    Value list = *place;
    list.Change<DataType::DataPacketReference>().keys.pop_back();
    const Result whole = FollowReference(run_, std::move(list), false);
    const bool isRead = whole && (whole->Is(DataType::String) || IsHostList(whole->Type()));
    return isRead ? GetPart(run_, *whole, ReferenceOf(*place).keys.back()) : place;
}

// ---- Steps ----

// Most steps need no more than whole numbers that are there already.
inline bool Evaluation::ApplyAtHand(const PreparedStep& step) {
    if (step.kind == PreparedStep::Read) {
        const PreparedOperand operand = OperandOf(step, 0);
        return operand.kind == PreparedOperand::Result && operand.place == step.result &&
               ResultOf(step).StandsForItself();
    }
    if (step.kind != PreparedStep::Infix) return false;
    const Value* b = FindPlain(OperandOf(step, 1));
    const Value* a = b && b->Is(DataType::Integer) ? FindPlain(OperandOf(step, 0)) : nullptr;
    int32_t number = 0;
    if (!a || !a->Is(DataType::Integer) ||
        !CombineIntegers(step.code, a->AsInteger(), b->AsInteger(), &number))
        return false;
    ResultOf(step) = Value(number);
    return true;
}

int32_t Evaluation::CarryOut(size_t from, size_t end) {
    for (size_t i = from; i < end; ++i) {
        const PreparedStep& step = expression_.steps.data()[i];
        if (ApplyAtHand(step)) continue;
        if (const int32_t status = Apply(step)) return status;
    }
    return 0;
}

// A pointer to what the operand names. Everything that is no place gives Null.
static Value PointerTo(Value place) {
    if (ZymObjectInterface* object = place.AsObject()) place = ReferenceTo(object);
    if (!place.IsReference()) return Value();
    const uint32_t type = place.Type() - 1;  // the pointer's code stands before its reference's
    return std::move(place).WithType(type);
}

static Result NewList(const Value& first, const Value& second) {
    constexpr int32_t size = 10;  // how far it is laid out at first, and by how much it grows
    const ObjectReference<ZymVectorObject> list(new ZymVectorObject);
    list->SetUpCount(size, size);
    list->elements.Append(first, size);
    list->elements.Append(second, size);
    return list.AsValue();
}

int32_t Evaluation::Apply(const PreparedStep& step) {
    switch (step.kind) {
        case PreparedStep::Infix:
            return ApplyInfix(step);
        case PreparedStep::Call:
            return Call(step);
        case PreparedStep::Fail:
            if (!expression_.message.empty())
                run_->Fail(Status::InvalidOperation, expression_.message);
            return step.result;
        case PreparedStep::Read:
            return Keep(Read(OperandOf(step, 0), true), ResultOf(step));
        case PreparedStep::Element:
            return Keep(ReadElement(OperandOf(step, 0)), ResultOf(step));
        case PreparedStep::Prefix: {
            Result operand = Read(OperandOf(step, 0), true);
            if (!operand) return operand.Status();
            return Keep(ApplyPrefixOperator(run_, step.code, operand.Take()), ResultOf(step));
        }
        case PreparedStep::Pointer: {
            Result place = PlaceOf(OperandOf(step, 0));
            if (place) ResultOf(step) = PointerTo(place.Take());
            return place.Status();
        }
        case PreparedStep::List:
        case PreparedStep::Append: {
            const Result right = Read(OperandOf(step, 1), true);
            if (!right) return right.Status();
            if (step.kind == PreparedStep::Append) {
                auto* list = static_cast<ZymVectorObject*>(ResultOf(OperandOf(step, 0)).AsObject());
                return list->elements.Append(*right, list->increment);
            }
            const Result left = Read(OperandOf(step, 0), true);
            if (!left) return left.Status();
            return Keep(NewList(*left, *right), ResultOf(step));
        }
    }
    return 0;
}

int32_t Evaluation::ApplyInfix(const PreparedStep& step) {
    const PreparedOperand left = OperandOf(step, 0);
    const PreparedOperand right = OperandOf(step, 1);
    // Texts, too, are compared where they stand. Nothing runs meanwhile that could move them.
    const Value* b = IsComparison(step.code) ? FindPlain(right) : nullptr;
    const Value* a = b ? FindPlain(left) : nullptr;
    if (a && a->Is(DataType::String) && b->Is(DataType::String)) {
        ResultOf(step) = Value(int32_t{Holds(step.code, CompareValues(*a, *b, true))});
        return 0;
    }
    const Result second = Read(right, true);
    if (!second) return second.Status();
    Result first = Read(left, true);
    if (!first) return first.Status();
    return Keep(ApplyInfixOperator(run_, step.code, first.Take(), *second), ResultOf(step));
}

// ---- Calls ----

int32_t Evaluation::Call(const PreparedStep& step) {
    return Keep(CallFunction(step), ResultOf(step));
}

Result Evaluation::CallFunction(const PreparedStep& step) {
    const PreparedOperand function = OperandOf(step, 0);
    ShortArray<CallArgument, 6> arguments(step.count - 1u);
    for (size_t i = 0; i < arguments.size(); ++i) {
        const PreparedOperand operand = OperandOf(step, static_cast<int32_t>(i) + 1);
        if (operand.kind != PreparedOperand::Name) {
            arguments[i].value = operand.kind == PreparedOperand::Result
                                     ? std::move(ResultOf(operand))
                                     : *Find(operand);
            continue;
        }
        arguments[i].place = VariableOf(operand);
        if (arguments[i].place) continue;
        Result place = ResolvePlace(run_, NameOf(operand).value);
        if (!place) return place;
        arguments[i].value = place.Take();
    }

    if (function.kind == PreparedOperand::Name) {
        const PreparedName& name = NameOf(function);
        if (ZymProc* own = name.isPlain ? FindOwnFunction(run_, name.id) : nullptr)
            return run_->CallOwnFunction(own, arguments);
    } else if (function.kind == PreparedOperand::Part) {
        const PreparedPart& part = PartOf(function);
        const PreparedKey& last = part.keys.back();
        if (!last.isIndex && last.operand.kind == PreparedOperand::Name && !part.isAboutName) {
            const Result whole = ReadKeys(part, part.keys.size() - 1);
            if (!whole) return whole;
            const Result followed = FollowReference(run_, *whole, false);
            if (!followed) return followed;
            const Value& name = NameOf(last.operand).value;
            if (ZymObjectInterface* object = followed->AsObject()) {
                const ObjectMembers& members = object->Members();
                if (step.members != &members) {
                    step.members = &members;
                    step.method = members.FindMethod(name.AsText());
                }
                if (step.method) return CallMethod(run_, *object, *step.method, arguments);
            }
            const Result callable = GetValueProperty(run_, *followed, name);
            return callable ? run_->CallUserFunction(*callable, arguments) : callable;
        }
    }
    const Result callable = Read(function, true);
    return callable ? run_->CallUserFunction(*callable, arguments) : callable;
}

// ---- What the expression is for ----

Result Evaluation::TakeValue(bool followObjects) {
    return Read(expression_.result, followObjects);
}

int32_t Evaluation::AssignHere(Value value) {
    const PreparedOperand target = expression_.result;
    const PreparedPart* part = target.kind == PreparedOperand::Part ? &PartOf(target) : nullptr;
    const PreparedOperand base = part ? part->base : target;
    EVar* variable = base.kind == PreparedOperand::Name ? VariableOf(base) : nullptr;
    if (!variable) {
        const Result place = TakePlace();
        return place ? AssignThrough(run_, *place, {}, std::move(value)) : place.Status();
    }
    if (!part) return variable->SetData(run_, std::move(value));
    std::vector<PartKey> keys;
    if (const int32_t status = CollectKeys(*part, keys)) return status;
    variable = VariableOf(base);  // a key may have called a function
    return variable ? AssignToSlot(run_, *variable, keys, std::move(value)) : Status::InternalError;
}

bool Evaluation::AddTo(Evaluation& target, int32_t* status) {
    const PreparedOperand place = target.expression_.result;
    const PreparedPart* part =
        place.kind == PreparedOperand::Part ? &target.PartOf(place) : nullptr;
    const PreparedOperand base = part ? part->base : place;
    std::vector<PartKey> keys;
    if (part && CollectKeys(*part, keys)) return false;
    const auto find = [&]() -> Value* {
        EVar* variable = target.VariableOf(base);
        Value* whole = variable ? variable->ForChange(variable->GetData().Type()) : nullptr;
        Value* text = whole ? FindPart(*whole, keys) : nullptr;
        return text && text->Is(DataType::String) ? text : nullptr;
    };
    if (!find()) return false;

    // The text is the one that stands there when the first piece is added. While the others are
    // evaluated it is held: who changes it then makes another one.
    Value former;
    const size_t count = expression_.additions.size();
    ShortArray<Value, 4> pieces(count);
    size_t from = 0;
    for (size_t i = 0; i < count; ++i) {
        const auto addition = static_cast<size_t>(expression_.additions[i]);
        const PreparedStep& step = expression_.steps[addition];
        *status = CarryOut(from, addition);
        if (*status) return true;
        from = addition + 1;
        Result piece = Read(OperandOf(step, 1), true);
        if (!i && piece) {
            const Value* text = find();
            if (!text) {
                *status = AddAsUsual(step, piece.Take(), target);
                return true;
            }
            former = *text;
        }
        if (piece) piece = ConvertValue(run_, DataType::String, piece.Take());
        *status = piece.Status();
        if (*status) return true;
        pieces[i] = piece.Take();
    }
    ShortArray<std::string_view, 4> texts(count);
    std::ranges::transform(pieces, texts.begin(), &Value::AsText);
    Value* text = find();
    if (text && &text->TextOf() == &former.TextOf()) {
        former = Value();
        text->AppendText(texts);
        return true;
    }
    former.AppendText(texts);
    *status = target.AssignHere(std::move(former));
    return true;
}

// The target holds no text any more: the evaluation goes on from its first addition.
int32_t Evaluation::AddAsUsual(const PreparedStep& step, Value piece, Evaluation& target) {
    Result first = Read(OperandOf(step, 0), true);
    if (!first) return first.Status();
    int32_t status = Keep(ApplyInfixOperator(run_, step.code, first.Take(), piece), ResultOf(step));
    const auto next = static_cast<size_t>(&step - expression_.steps.data()) + 1;
    if (!status) status = CarryOut(next, expression_.steps.size());
    if (status) return status;
    Result sum = TakeValue(true);
    return sum ? target.AssignHere(sum.Take()) : sum.Status();
}
