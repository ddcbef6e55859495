#include "engine/run/operators.h"

#include <algorithm>
#include <charconv>
#include <climits>
#include <cmath>

#include "base/status.h"
#include "engine/run/whole_numbers.h"
#include "engine/state/run_state.h"
#include "hostkit/metrics.h"
#include "values/conversions.h"

static Result Refuse(THRSTR* run, const char* message) {
    if (message) run->Fail(Status::InvalidOperation, message);
    return Failure{Status::InvalidOperation};
}

// ---- Before an operand ----

Result ApplyPrefixOperator(THRSTR* run, int32_t code, Value operand) {
    if (code == Operator::Not) return Value(int32_t{!IsTrue(operand)});
    if (code == Operator::BitNot) {
        if (operand.Is(DataType::Integer)) return Value(~operand.AsInteger());
        return Refuse(run, "Invalid datatype for a NOT operator");
    }
    if (operand.Is(DataType::Real)) return Value(-operand.AsReal());
    if (operand.Is(DataType::Metric))
        return Value::Metric(Wrap(-int64_t{operand.As<DataType::Metric>()}));
    const Result number = ConvertValue(run, DataType::Integer, std::move(operand));
    if (!number) return Refuse(run, "Invalid datatype for a Unary Minus operator");
    return Value(Wrap(-int64_t{number->AsInteger()}));
}

// ---- Between two ----

bool IsComparison(int32_t code) {
    return code >= Operator::Greater && code <= Operator::Equal;
}

bool Holds(int32_t code, int32_t order) {
    switch (code) {
        case Operator::Equal:
            return order == 0;
        case Operator::NotEqual:
            return order != 0;
        case Operator::Greater:
            return order == 1;
        case Operator::GreaterOrEqual:
            return order == 0 || order == 1;
        case Operator::Less:
            return order == -1;
        default:
            return order == 0 || order == -1;
    }
}

namespace {

int32_t ConvertOperand(THRSTR* run, Value& value, uint32_t type) {
    if (value.Is(type)) return 0;
    return Keep(ConvertValue(run, type, std::move(value)), value);
}
int32_t ConvertBoth(THRSTR* run, Value& a, Value& b, uint32_t type) {
    const int32_t error = ConvertOperand(run, a, type);
    return error ? error : ConvertOperand(run, b, type);
}

// What a length gives that was set to this number: a font size of 9.2 equals 9.2.
double CutAsLength(double points) {
    return static_cast<float>(std::trunc(points * HostOnePoint) / HostOnePoint);
}

// Brings the operands of an infix operator to a common type, as far as there is one.
int32_t MatchOperandTypes(THRSTR* run, Value& a, Value& b, int32_t code) {
    const auto either = [&](uint32_t type) { return a.Is(type) || b.Is(type); };
    if (IsComparison(code) && a.Type() == b.Type()) return 0;
    if (either(DataType::String)) {
        if (code == Operator::Add || IsComparison(code))
            return ConvertBoth(run, a, b, DataType::String);
        const bool isRepetition = code == Operator::Multiply && either(DataType::Integer);
        return isRepetition ? 0 : Status::InvalidOperation;
    }
    if (a.Is(DataType::Integer) && b.Is(DataType::Integer)) return 0;
    // Such as the node of a tree: 0 is none.
    if (either(DataType::Handle) && IsComparison(code)) {
        Value& other = a.Is(DataType::Handle) ? b : a;
        if (other.Is(DataType::Integer) || other.IsNull())
            other = Value::Handle(other.IsNull() ? 0 : other.AsInteger());
        return 0;
    }
    for (const uint32_t type : {DataType::Point, DataType::Tab})
        if (either(type)) return ConvertBoth(run, a, b, type);
    for (const uint32_t type : {DataType::TextRange, DataType::TextLoc}) {
        if (!either(type)) continue;
        if (a.Type() == b.Type()) return Status::InvalidOperation;
        return ConvertOperand(run, a.Is(type) ? b : a, DataType::Integer);
    }
    if (IsComparison(code) && either(DataType::Metric) && either(DataType::Real)) {
        Value& number = a.Is(DataType::Real) ? a : b;
        number = Value(CutAsLength(number.AsReal()));
    }
    if (either(DataType::Real) || either(DataType::Metric))
        return ConvertBoth(run, a, b, DataType::Real);
    if (either(DataType::Integer)) return ConvertBoth(run, a, b, DataType::Integer);
    if (either(DataType::Null)) {
        const uint32_t other = a.IsNull() ? b.Type() : a.Type();
        return ConvertBoth(run, a, b, other == DataType::Null ? DataType::Integer : other);
    }
    return 0;
}

int32_t IntegerPower(int32_t base, uint32_t exponent) {
    uint32_t result = 1;
    for (uint32_t factor = static_cast<uint32_t>(base); exponent; exponent >>= 1) {
        if (exponent & 1) result *= factor;
        factor *= factor;
    }
    return static_cast<int32_t>(result);
}

// Null when the code alone says enough.
const char* WrongTypeMessage(int32_t code) {
    switch (code) {
        case Operator::Add:
            return "Invalid datatype for PLUS(+) operator";
        case Operator::Subtract:
            return "Invalid datatype for SUBTRACT(-) operator";
        case Operator::Multiply:
            return "Invalid datatype for MULTIPLY(*) operator";
        case Operator::Divide:
            return "Invalid datatype for DIVIDE(/) operator";
        case Operator::Remainder:
            return "Invalid datatype for MOD(%) operator";
        case Operator::Power:
            return "Invalid datatype for an Exponent operator";
        default:
            return nullptr;
    }
}

Result CombineWholeNumbers(int32_t code, int32_t a, int32_t b) {
    int32_t result = 0;
    if (CombineIntegers(code, a, b, &result)) return Value(result);
    // What remains is a power; one with a negative exponent is no whole number.
    if (b >= 0) return Value(IntegerPower(a, static_cast<uint32_t>(b)));
    double power = 1;
    double factor = a;
    for (uint32_t rest = 0u - static_cast<uint32_t>(b); rest; rest >>= 1) {
        if (rest & 1) power *= factor;
        factor *= factor;
    }
    return Value(power == 0 ? 0.0 : 1 / power);
}

Result CombineReals(int32_t code, double a, double b) {
    switch (code) {
        case Operator::Add:
            return Value(a + b);
        case Operator::Subtract:
            return Value(a - b);
        case Operator::Multiply:
            return Value(a * b);
        default:
            return Value(b == 0 ? 0.0 : a / b);
    }
}

// -2528 for a negative count, -2801 when the result is too long.
Result RepeatText(std::string_view text, int32_t count) {
    if (count < 0) return Failure{Status::OutOfRange};
    const uint64_t length = uint64_t{text.size()} * static_cast<uint32_t>(count);
    if (length >= INT32_MAX) return Failure{Status::MemoryFailure};
    Value repeated{std::string_view()};
    const std::vector<std::string_view> pieces(std::min<size_t>(length, 4096), text);
    for (size_t rest = text.empty() ? 0 : static_cast<size_t>(count); rest;) {
        const size_t now = std::min(rest, pieces.size());
        repeated.AppendText({pieces.data(), now});
        rest -= now;
    }
    return repeated;
}

// A text or a whole number goes behind the text as it stands; false for anything else.
bool AppendPlain(Value& text, const Value& piece) {
    if (piece.Is(DataType::String)) {
        text.AppendText(piece.AsText());
        return true;
    }
    if (!piece.Is(DataType::Integer)) return false;
    char digits[12];
    const char* end = std::to_chars(digits, std::end(digits), piece.AsInteger()).ptr;
    text.AppendText({digits, end});
    return true;
}

}  // namespace

Result ApplyInfixOperator(THRSTR* run, int32_t code, Value left, const Value& given) {
    if (left.Is(DataType::Integer) && given.Is(DataType::Integer))
        return CombineWholeNumbers(code, left.AsInteger(), given.AsInteger());
    if (code == Operator::Add && left.Is(DataType::String) && AppendPlain(left, given)) return left;
    if (code == Operator::And) return Value(int32_t{IsTrue(left) && IsTrue(given)});
    if (code == Operator::Or) return Value(int32_t{IsTrue(left) || IsTrue(given)});
    Value right = given;
    const int32_t error = MatchOperandTypes(run, left, right, code);
    // What has no common type is different. Elsewhere that is an error.
    if (error == Status::InvalidDataType && (code == Operator::Equal || code == Operator::NotEqual))
        return Value(int32_t{code == Operator::NotEqual});
    if (error == Status::InvalidOperation) return Refuse(run, WrongTypeMessage(code));
    if (error) return Failure{error};
    // What can't be compared is different.
    if (IsComparison(code)) return Value(int32_t{Holds(code, CompareValues(left, right, true))});
    const auto both = [&](uint32_t type) { return left.Is(type) && right.Is(type); };
    if (both(DataType::Integer))
        return CombineWholeNumbers(code, left.AsInteger(), right.AsInteger());
    if (both(DataType::String) && code == Operator::Add) {
        left.AppendText(right.AsText());
        return left;
    }
    if (code == Operator::Multiply && left.Is(DataType::String) != right.Is(DataType::String)) {
        const bool textFirst = left.Is(DataType::String);
        return RepeatText((textFirst ? left : right).AsText(),
                          (textFirst ? right : left).AsInteger());
    }
    const bool isArithmetic = code >= Operator::Add && code <= Operator::Divide;
    if (both(DataType::Real) && isArithmetic)
        return CombineReals(code, left.AsReal(), right.AsReal());
    if (code == Operator::Power) {
        if (!right.Is(DataType::Integer))
            run->Fail(Status::InvalidOperation, WrongTypeMessage(code));
        return Failure{Status::InvalidDataType};
    }
    if (code == Operator::BitAnd || code == Operator::BitOr || code == Operator::ShiftLeft ||
        code == Operator::ShiftRight) {
        const int32_t status = ConvertBoth(run, left, right, DataType::Integer);
        return status ? Result(Failure{status})
                      : CombineWholeNumbers(code, left.AsInteger(), right.AsInteger());
    }
    return Refuse(run, WrongTypeMessage(code));
}
