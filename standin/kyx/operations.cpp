// Truth, texts, arithmetic and comparisons.
#include <charconv>
#include <cmath>

#include "standin/kyx/machine.h"

namespace kyx {

bool IsTrue(Value value) {
    switch (value.type) {
        case Type::None:
        case Type::Null:
        case Type::Undefined:
            return false;
        case Type::Boolean:
            return value.truth;
        case Type::Integer:
            return value.integer != 0;
        case Type::Number:
            return value.number != 0;
        case Type::String:
            return value.text->length != 0;
        default:
            return true;
    }
}

std::optional<std::u16string> PlainText(Value value) {
    char digits[400];
    std::to_chars_result end = {digits, {}};
    switch (value.type) {
        case Type::Null:
            return u"null";
        case Type::Undefined:
            return u"undefined";
        case Type::Boolean:
            return value.truth ? u"true" : u"false";
        case Type::Integer:
            end = std::to_chars(digits, std::end(digits), value.integer);
            break;
        case Type::Number:
            end = std::to_chars(digits, std::end(digits), value.number);
            break;
        case Type::String:
            return std::u16string(value.text->View());
        default:
            return {};
    }
    return Widen({digits, end.ptr});
}

std::u16string ToText(Machine& machine, Value value) {
    if (const auto text = PlainText(value)) return *text;
    const Value text = machine.CallMember(value, machine.NameOf(u"toString"), {});
    return PlainText(text).value_or(machine.TextOf(machine.ClassOf(value)->name));
}

namespace {

[[noreturn]] void ComplainAbout(Machine& machine, const char* what, Value left, Value right) {
    machine.Throw(machine.classes.typeError,
                  std::string(what) + Narrow(machine.TextOf(machine.ClassOf(left)->name)) +
                      " and " + Narrow(machine.TextOf(machine.ClassOf(right)->name)));
}

Value CalculateIntegers(Machine& machine, Operation operation, int64_t left, int64_t right) {
    int64_t result = 0;
    bool overflows = false;
    switch (operation) {
        case Operation::Add:
            overflows = __builtin_add_overflow(left, right, &result);
            break;
        case Operation::Subtract:
            overflows = __builtin_sub_overflow(left, right, &result);
            break;
        case Operation::Multiply:
            overflows = __builtin_mul_overflow(left, right, &result);
            break;
        default:
            overflows = left == INT64_MIN && right == -1;
            if (!overflows) result = operation == Operation::Divide ? left / right : left % right;
    }
    if (overflows)
        machine.Throw(machine.classes.runtimeError, "the result is too large",
                      KyxStatus::OutOfRange);
    return Value(result);
}

double CalculateNumbers(Operation operation, double left, double right) {
    switch (operation) {
        case Operation::Add:
            return left + right;
        case Operation::Subtract:
            return left - right;
        case Operation::Multiply:
            return left * right;
        case Operation::Divide:
            return left / right;
        default:
            return std::fmod(left, right);
    }
}

// Below 0, 0 or above 0; nothing when the two have no order.
std::optional<int> OrderOf(Value left, Value right) {
    const auto sign = [](auto a, auto b) { return a < b ? -1 : b < a; };
    if (left.type == Type::Integer && right.type == Type::Integer)
        return sign(left.integer, right.integer);
    if (left.IsNumeric() && right.IsNumeric()) return sign(left.AsNumber(), right.AsNumber());
    if (left.type == Type::String && right.type == Type::String)
        return left.text->View().compare(right.text->View());
    return {};
}

bool AreSame(Value left, Value right) {
    if (left.type != right.type) return false;
    if (left.type == Type::Boolean) return left.truth == right.truth;
    return left.AsCell() == right.AsCell();  // null is null
}

// What the objects say themselves.
std::optional<int64_t> AskObjects(Machine& machine, Value left, Value right) {
    const Name compare = machine.NameOf(u"<=>"), compareReverse = machine.NameOf(u"<=>R");
    Value answer;
    if (left.type == Type::Object && machine.FindMember(left, compare).value)
        answer = machine.CallMember(left, compare, {right});
    else if (right.type == Type::Object && machine.FindMember(right, compareReverse).value)
        answer = machine.CallMember(right, compareReverse, {left});
    else
        return {};
    if (answer.type != Type::Integer)
        machine.Throw(machine.classes.typeError, "<=> didn't answer with an Integer");
    return answer.integer;
}

}  // namespace

Value Calculate(Machine& machine, Operation operation, Value left, Value right) {
    if (operation == Operation::Add && left.type == Type::String)
        return machine.AddToText(*left.text, ToText(machine, right));
    if (operation == Operation::Add && right.type == Type::String)
        return machine.NewText(ToText(machine, left) + ToText(machine, right));
    if (!left.IsNumeric() || !right.IsNumeric())
        ComplainAbout(machine, "there is no such operation on ", left, right);
    if ((operation == Operation::Divide || operation == Operation::Remainder) &&
        right.AsNumber() == 0)
        machine.Throw(machine.classes.runtimeError, "division by zero", KyxStatus::OutOfRange);
    if (left.type == Type::Integer && right.type == Type::Integer)
        return CalculateIntegers(machine, operation, left.integer, right.integer);
    return Value(CalculateNumbers(operation, left.AsNumber(), right.AsNumber()));
}

Value Compare(Machine& machine, Operation operation, Value left, Value right) {
    std::optional<int64_t> order = AskObjects(machine, left, right);
    if (!order) order = OrderOf(left, right);
    if (operation == Operation::Equal || operation == Operation::Unequal) {
        const bool isEqual = order ? *order == 0 : AreSame(left, right);
        return Value(isEqual == (operation == Operation::Equal));
    }
    if (!order) ComplainAbout(machine, "there is no order between ", left, right);
    switch (operation) {
        case Operation::Less:
            return Value(*order < 0);
        case Operation::LessOrEqual:
            return Value(*order <= 0);
        case Operation::Greater:
            return Value(*order > 0);
        default:
            return Value(*order >= 0);
    }
}

}  // namespace kyx
