#include "engine/run/evaluator.h"

#include "base/format.h"
#include "base/short_array.h"
#include "base/status.h"
#include "engine/members/identifiers.h"
#include "engine/members/value_members.h"
#include "engine/run/addition_in_place.h"
#include "engine/run/evaluation.h"
#include "engine/run/operators.h"
#include "engine/run/whole_numbers.h"
#include "values/conversions.h"
#include "values/list_items.h"
#include "values/list_objects.h"

namespace {

using PartKeys = ShortArray<PartKey, 3>;

// The variable that the expression is and nothing else; null when there is none so far.
inline EVar* FindNamedVariable(THRSTR* run, const PreparedExpression& expression) {
    const NameId name = expression.variable;
    return name ? FindVarInScopes(run->dataSpace, name) : nullptr;
}

// ---- Whole numbers ----

void FindNumbers(THRSTR* run, const PreparedExpression& expression) {
    const auto find = [run](const PreparedOperand& operand) {
        if (!operand.variable) return;
        EVar* const variable = FindVarInScopes(run->dataSpace, operand.variable);
        operand.number = variable ? &variable->GetData() : &PreparedOperand::Elsewhere;
    };
    for (const PreparedStep& step : expression.steps) {
        if (step.kind != PreparedStep::Infix) break;
        find(step.left);
        find(step.right);
    }
    find(expression.result);
    expression.edition = run->dataSpace.call->knownNames.Edition();
}

// Most expressions need no more than whole numbers that are there already. Carries out the steps
// that do, and answers the result when it is one, else null. The evaluation goes on at `next` then.
[[gnu::always_inline]] inline const Value* CombineNumbers(THRSTR* run,
                                                          const PreparedExpression& expression,
                                                          const PreparedStep** next) {
    if (expression.edition != run->dataSpace.call->knownNames.Edition())
        FindNumbers(run, expression);
    const PreparedStep* step = expression.Begin();
    for (const PreparedStep* const end = expression.End(); step != end; ++step) {
        const Value& left = *step->left.number;
        const Value& right = *step->right.number;
        int32_t number = 0;
        if (step->kind != PreparedStep::Infix || !left.Is(DataType::Integer) ||
            !right.Is(DataType::Integer) ||
            !CombineIntegers(step->code, left.AsInteger(), right.AsInteger(), &number)) {
            *next = step;
            return nullptr;
        }
        expression.numbers.data()[step->result].SetInteger(number);
    }
    *next = step;
    const Value* const result = expression.result.number;
    return result->Is(DataType::Integer) ? result : nullptr;
}

}  // namespace

// ---- Operands where they stand ----

const Value* ZymExpressionEval::FollowToPlain(const Value& value) {
    if (value.StandsForItself()) return &value;
    if (!value.Is(DataType::VarDataReference)) return nullptr;
    EVarData* slot = ReferenceOf(value).slot.Get();  // of a parameter by reference
    return slot && slot->GetData().StandsForItself() ? &slot->GetData() : nullptr;
}

// What one of the engine's own containers holds there: `vList[key]`, `vList.Name` or
// `vList[key].Name`.
Value* ZymExpressionEval::FindMember(const PreparedPart& part, const Value* whole) {
    ZymObjectInterface* object = whole && part.keys.size() <= 2 ? whole->AsObject() : nullptr;
    const PreparedKey& first = part.keys.front();
    const Value* key = object ? FindKey(first) : nullptr;
    if (!key) return nullptr;
    if (part.keys.size() == 1) return object->FindPlace(key, first.isIndex);

    const PreparedKey& last = part.keys.back();
    const Value* name = first.isIndex && !last.isIndex ? FindKey(last) : nullptr;
    if (!name) return nullptr;
    ZymObjectInterface* member = object->FindMemberObject(*key);
    if (!member) {
        const Value* place = object->FindPlace(key, true);
        member = place ? place->AsObject() : nullptr;
    }
    return member ? member->FindPlace(name, false) : nullptr;
}

// `vRecord[key]`
EVar* ZymExpressionEval::FindField(const PreparedPart& part, const ZymDataRecord& record) {
    const PreparedKey& key = part.keys.front();
    const Value* index = part.keys.size() == 1 && key.isIndex ? FindKey(key) : nullptr;
    if (!index) return nullptr;
    if (index->Is(DataType::String)) return record.Find(NameKey(index->AsText()));
    return index->Is(DataType::Integer) ? record.At(index->AsInteger() - 1) : nullptr;
}
Value* ZymExpressionEval::FindFieldForChange(const PreparedPart& part) {
    Value* whole = FindWholeForChange(part.base);
    EVar* field = whole ? FindField(part, whole->Change<DataType::DataRecord>()) : nullptr;
    return field ? field->ForChange(field->GetData().Type()) : nullptr;
}

// The part where it stands, as long as nobody changes it.
const Value* ZymExpressionEval::FindRead(const PreparedPart& part) {
    const Value* whole = FindWhole(part);
    if (!whole || !whole->Is(DataType::DataRecord))
        return whole && whole->Is(DataType::ZymObject) ? FindMember(part, whole) : nullptr;
    EVar* field = FindField(part, whole->As<DataType::DataRecord>());
    return field ? &field->GetData() : nullptr;
}

// Where a value goes that is assigned. A container that keeps its values in objects of their own
// gives it to the one that stands there.
Value* ZymExpressionEval::FindAssignedMember(const PreparedPart& part) {
    const PreparedKey& first = part.keys.front();
    const Value* whole = FindWhole(part);
    if (whole && whole->Is(DataType::DataRecord)) return FindFieldForChange(part);
    if (part.keys.size() == 1 && first.isIndex) {
        ZymObjectInterface* object = whole ? whole->AsObject() : nullptr;
        const Value* key = object ? FindKey(first) : nullptr;
        ZymObjectInterface* member = key ? object->FindMemberObject(*key) : nullptr;
        if (member) return member->FindPlace(nullptr, false);
    }
    return FindMember(part, whole);
}

Value* ZymExpressionEval::FindWholeForChange(const PreparedOperand& base) {
    EVar* variable = VariableOf(base);
    if (!variable) return nullptr;
    return variable->flags & EVarData::ByReference ? FindDesignated(variable->GetData(), true)
                                                   : variable->ForChangeInside();
}

Value* ZymExpressionEval::FindPlainForChange(const PreparedOperand& operand) {
    if (operand.kind == PreparedOperand::Part) {
        const PreparedPart& part = PartOf(operand);
        const Value* whole = FindWhole(part);
        const bool isRecord = whole && whole->Is(DataType::DataRecord);
        return isRecord ? FindFieldForChange(part) : FindMember(part, whole);
    }
    EVar* variable = VariableOf(operand);
    if (!variable) return nullptr;
    return variable->flags & EVarData::ByReference
               ? FindDesignated(variable->GetData())
               : variable->ForChange(variable->GetData().Type());
}

Value* ZymExpressionEval::FindForChange(const PreparedOperand& operand) {
    Value* place = FindPlainForChange(operand);
    if (place || operand.kind != PreparedOperand::Part) return place;
    const PreparedPart& part = PartOf(operand);
    PartKeys keys(part.keys.size());
    if (CollectKeys(part, keys)) return nullptr;
    Value* whole = FindWholeForChange(part.base);
    return whole ? FindPart(*whole, keys) : nullptr;
}

// A text where it stands, be it a part of another one. `found` is what FindPlain gave.
bool ZymExpressionEval::FindText(const PreparedOperand& operand, const Value* found,
                                 std::string_view* text) {
    if (found) {
        if (found->Is(DataType::String)) *text = found->AsText();
        return found->Is(DataType::String);
    }
    if (operand.kind != PreparedOperand::Part) return false;
    const PreparedPart& part = PartOf(operand);
    if (part.keys.size() > 1 || !part.keys.front().isIndex) return false;
    const Value* whole = FindWhole(part);
    const Value* key = whole ? FindKey(part.keys.front()) : nullptr;
    return key && FindTextElement(*whole, *key, text);
}

// ---- Operands as values of their own ----

Result ZymExpressionEval::Read(const PreparedOperand& operand, bool followObjects) {
    const Value* found = FindPlain(operand);
    return found ? Take(operand, *found) : ReadElsewhere(operand, followObjects);
}

// Of a result nobody else needs the value.
Result ZymExpressionEval::Take(const PreparedOperand& operand, const Value& found) {
    if (operand.kind == PreparedOperand::Result) return std::move(results_[operand.place]);
    return found;
}

Result ZymExpressionEval::ReadElsewhere(const PreparedOperand& operand, bool followObjects) {
    if (operand.kind == PreparedOperand::Result)
        return FollowReference(run_, std::move(results_[operand.place]), followObjects);
    Result value = Value();
    if (operand.kind == PreparedOperand::Part)
        value = ReadKeys(PartOf(operand), PartOf(operand).keys.size());
    else if (const Value* found = Find(operand))
        value = *found;
    else
        value = ReadIdentifier(run_, *operand.value);
    return value ? FollowReference(run_, value.Take(), followObjects) : value;
}

// The value that so many of the part's keys lead to.
Result ZymExpressionEval::ReadKeys(const PreparedPart& part, size_t count) {
    Result held = Value();
    const Value* whole = part.isAboutName ? part.base.value : Find(part.base);
    if (!whole) {
        held = ReadIdentifier(run_, *part.base.value);
        if (!held) return held;
        whole = &*held;
    }
    for (size_t i = 0; i < count; ++i) {
        const PreparedKey& key = part.keys[i];
        const Value* found = FindKey(key);
        Result read = Value();
        if (!found) {
            read = ReadElsewhere(key.operand, true);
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

// ---- Places ----

int32_t ZymExpressionEval::CollectKeys(const PreparedPart& part, std::span<PartKey> keys) {
    for (size_t i = 0; i < keys.size(); ++i) {
        const PreparedKey& key = part.keys[i];
        Result value = key.IsName() ? Result(*key.operand.value) : Read(key.operand, true);
        if (!value) return value.Status();
        keys[i] = {value.Take(), key.isIndex};
    }
    return 0;
}

Result ZymExpressionEval::PlaceOf(const PreparedOperand& operand) {
    if (operand.kind == PreparedOperand::Name) return ResolveIdentifier(run_, *operand.value);
    if (operand.kind != PreparedOperand::Part) return *Find(operand);
    const PreparedPart& part = PartOf(operand);
    Result place = PlaceOf(part.base);
    if (!place) return place;
    Value reference = place.Take();
    if (ZymObjectInterface* object = reference.AsObject())
        reference = ReferenceTo(object);
    else if (!reference.IsReference())
        reference = ReferenceToValue(std::move(reference));
    PartKeys keys(part.keys.size());
    if (const int32_t status = CollectKeys(part, keys)) return Failure{status};
    return LeadTo(std::move(reference), keys);
}

// Where the way leads through an object, the reference begins there: it stays with that object,
// whatever the variable before it holds later.
Value ZymExpressionEval::LeadTo(Value reference, std::span<PartKey> keys) {
    Result whole = FollowReference(run_, reference, false);
    for (PartKey& key : keys) {
        const bool isLast = &key == &keys.back();
        const bool isHostObject =
            whole && whole->Is(DataType::Id) && !whole->NamesNothing() && !key.isIndex;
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

Result ZymExpressionEval::ReadElement(const PreparedOperand& operand) {
    Result place = PlaceOf(operand);
    if (!place || !place->IsReference() || ReferenceOf(*place).keys.empty()) return place;
    Value list = *place;
    list.Change<DataType::DataPacketReference>().keys.pop_back();
    const Result whole = FollowReference(run_, std::move(list), false);
    const bool isRead = whole && (whole->Is(DataType::String) || IsHostList(whole->Type()));
    return isRead ? GetPart(run_, *whole, ReferenceOf(*place).keys.back()) : place;
}

// ---- Steps ----

namespace {

// The first character decides most often.
int CompareTexts(std::string_view a, std::string_view b) {
    const bool isDecided = !a.empty() && !b.empty() && a[0] != b[0];
    const int order = isDecided
                          ? static_cast<unsigned char>(a[0]) - static_cast<unsigned char>(b[0])
                          : a.compare(b);
    return (order > 0) - (order < 0);
}

}  // namespace

// Most steps need no more than whole numbers that are there already.
[[gnu::always_inline]] inline int32_t ZymExpressionEval::ApplyInfix(const PreparedStep& step) {
    const Value* right = FindPlain(step.right);
    const Value* left = right ? FindPlain(step.left) : nullptr;
    int32_t number = 0;
    if (!left || !left->Is(DataType::Integer) || !right->Is(DataType::Integer) ||
        !CombineIntegers(step.code, left->AsInteger(), right->AsInteger(), &number))
        return ApplyInfixTo(step, left, right);
    results_.Write(step.result, number);
    return 0;
}

[[gnu::always_inline]] inline int32_t ZymExpressionEval::CarryOut() {
    for (const PreparedStep* step = next_; step != expression_.End(); ++step)
        if (const int32_t status =
                step->kind == PreparedStep::Infix ? ApplyInfix(*step) : Apply(*step))
            return status;
    return 0;
}

int32_t ZymExpressionEval::CarryOut(const PreparedStep& step) {
    return step.kind == PreparedStep::Infix ? ApplyInfix(step) : Apply(step);
}

// The operands, as far as they were found: the left one was looked for when the right one was
// there, which is read first.
int32_t ZymExpressionEval::ApplyInfixTo(const PreparedStep& step, const Value* left,
                                        const Value* right) {
    if (IsComparison(step.code)) {
        // Texts are compared where they stand. Nothing runs meanwhile that could move them.
        std::string_view a, b;
        if (FindText(step.right, right, &b) &&
            FindText(step.left, right ? left : FindPlain(step.left), &a)) {
            results_.Write(step.result, Holds(step.code, CompareTexts(a, b)));
            return 0;
        }
    }
    const Result second = right ? Take(step.right, *right) : ReadElsewhere(step.right, true);
    if (!second) return second.Status();
    Result first = left ? Take(step.left, *left) : Read(step.left, true);
    if (!first) return first.Status();
    return Write(step, ApplyInfixOperator(run_, step.code, first.Take(), *second));
}

int32_t ZymExpressionEval::Write(const PreparedStep& step, Result result) {
    if (result) results_.Write(step.result, result.Take());
    return result.Status();
}

namespace {

// A pointer to what the operand names. Everything that is no place gives Null.
Value PointerTo(Value place) {
    if (ZymObjectInterface* object = place.AsObject()) place = ReferenceTo(object);
    if (!place.IsReference()) return Value();
    const uint32_t type = place.Type() - 1;  // the pointer's code stands before its reference's
    return std::move(place).WithType(type);
}

Result NewList(const Value& first, const Value& second) {
    constexpr int32_t size = 10;  // how far it is laid out at first, and by how much it grows
    const ObjectReference<ZymVectorObject> list(new ZymVectorObject);
    list->SetUpCount(size, size);
    list->elements.Append(first, size);
    list->elements.Append(second, size);
    return list.AsValue();
}

}  // namespace

int32_t ZymExpressionEval::Apply(const PreparedStep& step) {
    switch (step.kind) {
        case PreparedStep::Infix:
            break;  // has its own way
        case PreparedStep::Prefix: {
            Result operand = Read(step.left, true);
            if (!operand) return operand.Status();
            return Write(step, ApplyPrefixOperator(run_, step.code, operand.Take()));
        }
        case PreparedStep::Pointer: {
            Result place = PlaceOf(step.left);
            return Write(step, place ? Result(PointerTo(place.Take())) : place);
        }
        case PreparedStep::List: {
            const Result second = Read(step.right, true);
            if (!second) return second.Status();
            const Result first = Read(step.left, true);
            return Write(step, first ? Result(NewList(*first, *second)) : first);
        }
        case PreparedStep::Append: {
            const Result further = Read(step.right, true);
            if (!further) return further.Status();
            auto* list = static_cast<ZymVectorObject*>(results_[step.left.place].AsObject());
            return list->elements.Append(*further, list->increment);
        }
        case PreparedStep::Call:
            return Write(step, Call(step));
        case PreparedStep::Read:
            return Write(step, Read(step.left, true));
        case PreparedStep::Element:
            return Write(step, ReadElement(step.left));
        case PreparedStep::Fail:
            if (!expression_.message.empty())
                run_->Fail(Status::InvalidOperation, expression_.message);
            return step.result;
    }
    return 0;
}

// ---- Calls ----

// Part of `Apply`, as most steps there are calls.
[[gnu::always_inline]] inline Result ZymExpressionEval::Call(const PreparedStep& step) {
    const PreparedCall& call = expression_.calls.data()[step.call];
    ShortArray<CallArgument, 6> arguments(call.arguments.size());
    if (const int32_t status = TakeArguments(call, arguments)) return Failure{status};
    if (ZymProc* function = FindFunction(step.left, call))
        return run_->CallOwnFunction(function, arguments);
    if (step.left.kind == PreparedOperand::Part) {
        const PreparedPart& part = PartOf(step.left);
        if (part.keys.back().IsName() && !part.isAboutName)
            return CallMember(part, call, arguments);
    }
    const Result callable = Read(step.left, true);
    return callable ? run_->CallUserFunction(*callable, arguments) : callable;
}

inline int32_t ZymExpressionEval::TakeArguments(const PreparedCall& call,
                                                std::span<CallArgument> arguments) {
    for (size_t i = 0; i < arguments.size(); ++i) {
        const PreparedOperand& operand = call.arguments[i];
        if (operand.kind == PreparedOperand::Result) {
            arguments[i].value = std::move(results_[operand.place]);
        } else if (operand.kind != PreparedOperand::Name) {
            arguments[i].value = *Find(operand);
        } else if (!(arguments[i].place = VariableOf(operand))) {
            Result place = ResolveIdentifier(run_, *operand.value);
            if (!place) return place.Status();
            arguments[i].value = place.Take();
        }
    }
    return 0;
}

// The Function of the current script that has the name, even when a constant of FrameMaker has it,
// too; null for anything else that is called. It stays the same until the script gets other
// procedures, or somebody makes a variable of that name.
inline ZymProc* ZymExpressionEval::FindFunction(const PreparedOperand& called,
                                                const PreparedCall& call) const {
    const ZymScript* script = run_->currentScript;
    if (called.kind != PreparedOperand::Name || !script) return nullptr;
    const NameId name = called.value->AsName();
    if (call.edition == script->edition && !nameUses[name].variables) return call.function;
    call.function = FindOwnFunction(run_, name);
    // The result of a Function is a variable as soon as somebody asks for it.
    const bool isKept = call.function && name != resultName.KnownName();
    call.edition = isKept ? script->edition : 0;
    return call.function;
}

inline Result ZymExpressionEval::CallMember(const PreparedPart& part, const PreparedCall& call,
                                            std::span<CallArgument> arguments) {
    const Result whole = ReadKeys(part, part.keys.size() - 1);
    if (!whole) return whole;
    const Result followed = FollowReference(run_, *whole, false);
    if (!followed) return followed;
    const Value& name = *part.keys.back().operand.value;
    if (ZymObjectInterface* object = followed->AsObject()) {
        const ObjectMembers& members = object->Members();
        if (call.members != &members) {
            call.members = &members;
            call.method = members.FindMethod(name.AsText());
        }
        if (call.method) return CallMethod(run_, *object, *call.method, arguments);
    }
    const Result callable = GetValueProperty(run_, *followed, name);
    const bool isUnknown = callable.Status() == Status::InvalidProperty ||
                           callable.Status() == Status::UnknownProperty;
    if (isUnknown && followed->AsObject())
        return Failure{run_->Fail(Status::MissingSubroutine,
                                  FormatText("Missing ZymObject Function(%s)", name.AsText()))};
    return callable ? run_->CallUserFunction(*callable, arguments) : callable;
}

// ---- Assignments ----

int32_t ZymExpressionEval::AssignHere(Value value) {
    const PreparedOperand& target = expression_.result;
    const PreparedPart* part = target.kind == PreparedOperand::Part ? &PartOf(target) : nullptr;
    const PreparedOperand& base = part ? part->base : target;
    EVar* variable = VariableOf(base);
    if (!variable) {
        const Result place = TakePlace();
        return place ? AssignThroughPointer(run_, *place, {}, std::move(value)) : place.Status();
    }
    if (!part) return variable->SetData(run_, std::move(value));
    Value* member = value.Type() < DataType::ZymObject ? FindAssignedMember(*part) : nullptr;
    if (member && member->Is(value.Type())) {
        *member = std::move(value);
        return 0;
    }
    PartKeys keys(part->keys.size());
    if (const int32_t status = CollectKeys(*part, keys)) return status;
    variable = VariableOf(base);  // a key may have called a function
    return variable ? AssignToSlot(run_, *variable, keys, std::move(value)) : Status::InternalError;
}

namespace {

// The rest of an evaluation that needs more than whole numbers. These stay functions of their own,
// so that the others cost no more than what they need.

[[gnu::noinline]] int32_t AssignFrom(THRSTR* run, const PreparedExpression& target,
                                     const PreparedExpression& source, const PreparedStep* next) {
    ZymExpressionEval evaluation(run, source, next);
    if (const int32_t status = evaluation.CarryOut()) return status;
    Result value = evaluation.TakeValue(true);
    return value ? Assign(run, target, value.Take()) : value.Status();
}

[[gnu::noinline]] Result EvaluateFrom(THRSTR* run, const PreparedExpression& expression,
                                      const PreparedStep* next, bool followObjects) {
    ZymExpressionEval evaluation(run, expression, next);
    const int32_t status = evaluation.CarryOut();
    return status ? Result(Failure{status}) : evaluation.TakeValue(followObjects);
}

[[gnu::noinline]] bool EvaluateTruthFrom(THRSTR* run, const PreparedExpression& expression,
                                         const PreparedStep* next, int32_t* status) {
    ZymExpressionEval evaluation(run, expression, next);
    *status = evaluation.CarryOut();
    if (*status) return false;
    if (const Value* found = evaluation.FindValue()) return IsTrue(*found);
    const Result value = evaluation.TakeValue(true);
    *status = value.Status();
    return value && IsTrue(*value);
}

}  // namespace

int32_t Assign(THRSTR* run, const PreparedExpression& target, Value value) {
    if (EVar* variable = FindNamedVariable(run, target))
        return variable->SetData(run, std::move(value));
    ZymExpressionEval evaluation(run, target);
    const int32_t status = evaluation.CarryOut();
    return status ? status : evaluation.AssignHere(std::move(value));
}
int32_t Assign(THRSTR* run, const PreparedExpression& target, const PreparedExpression& source) {
    const PreparedStep* next;
    if (const Value* number = CombineNumbers(run, source, &next)) {
        EVar* const variable = FindNamedVariable(run, target);
        if (variable && variable->ReplaceInteger(*number)) return 0;
    }
    return source.AddsTo(target) ? AddInPlace(run, target, source, next)
                                 : AssignFrom(run, target, source, next);
}

// ---- Values ----

Result Evaluate(THRSTR* run, const PreparedExpression& expression, bool followObjects) {
    const PreparedStep* next;
    const Value* const number = CombineNumbers(run, expression, &next);
    return number ? Result(*number) : EvaluateFrom(run, expression, next, followObjects);
}

Result EvaluatePlace(THRSTR* run, const PreparedExpression& expression) {
    ZymExpressionEval evaluation(run, expression);
    const int32_t status = evaluation.CarryOut();
    return status ? Result(Failure{status}) : evaluation.TakePlace();
}

bool EvaluateTruth(THRSTR* run, const PreparedExpression& expression, int32_t* status) {
    const PreparedStep* next;
    const Value* const number = CombineNumbers(run, expression, &next);
    *status = 0;
    return number ? number->AsInteger() != 0 : EvaluateTruthFrom(run, expression, next, status);
}

int32_t EvaluateInteger(THRSTR* run, const PreparedExpression& expression, int32_t* status) {
    const PreparedStep* next;
    *status = 0;
    if (const Value* number = CombineNumbers(run, expression, &next)) return number->AsInteger();
    Result value = EvaluateFrom(run, expression, next, true);
    if (value) value = ConvertValue(run, DataType::Integer, value.Take());
    *status = value.Status();
    return value ? value->AsInteger() : 0;
}
