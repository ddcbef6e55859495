#include "engine/run/operators.h"

#include <climits>
#include <cstring>

#include "core/conversions.h"
#include "core/result_packets.h"
#include "core/status.h"
#include "core/strings.h"
#include "engine/run/run_state.h"
#include "engine/run/whole_numbers.h"

int32_t ConvertOperand(THRSTR* run, Spent& value, uint32_t type) {
    if (value.Type() == type) return 0;
    int32_t error = 0;
    DPKTSTR* converted = ConvertPacketToType(run, type, value.Get(), &error, ResultMode::Reuse);
    if (!converted) return error ? error : Status::InvalidDataType;
    value.Reset(converted);
    return 0;
}

static DPKTSTR* Refuse(THRSTR* run, const char* message, int32_t* error) {
    *error = message ? run->Fail(Status::InvalidOperation, message) : Status::InvalidOperation;
    return nullptr;
}

// ---- Before an operand ----

DPKTSTR* ApplyPrefixOperator(THRSTR* run, int32_t code, Spent& operand, int32_t* error) {
    DPKTSTR* cell = operand.Get();
    if (code == Operator::Not) return MakeResultInteger(run, cell, !cell->GetBoolean(), error);
    if (code == Operator::BitNot) {
        if (operand.Type() != DataType::Integer)
            return Refuse(run, "Invalid datatype for a NOT operator", error);
        return MakeResultInteger(run, cell, ~cell->value.integer, error);
    }
    switch (operand.Type()) {
        case DataType::Real:
            return MakeResultReal(run, cell, -cell->value.real, error);
        case DataType::Metric:
            return MakeResultMetric(run, cell, Wrap(-int64_t{cell->value.metric}), error);
    }
    if (ConvertOperand(run, operand, DataType::Integer))
        return Refuse(run, "Invalid datatype for a Unary Minus operator", error);
    return MakeResultInteger(run, operand.Get(), Wrap(-int64_t{operand->value.integer}), error);
}

// ---- Between two ----

namespace {
int32_t ConvertBoth(THRSTR* run, Spent& a, Spent& b, uint32_t type) {
    const int32_t error = ConvertOperand(run, a, type);
    return error ? error : ConvertOperand(run, b, type);
}

bool IsComparison(int32_t code) {
    return code >= Operator::Greater && code <= Operator::Equal;
}

// Brings the operands of an infix operator to a common type, as far as there is one.
int32_t MatchOperandTypes(THRSTR* run, Spent& a, Spent& b, int32_t code) {
    const auto either = [&](uint32_t type) { return a.Type() == type || b.Type() == type; };
    if (either(DataType::String)) {
        if (code == Operator::Add || IsComparison(code))
            return ConvertBoth(run, a, b, DataType::String);
        return code == Operator::Multiply && either(DataType::Integer) ? 0
                                                                       : Status::InvalidOperation;
    }
    if (a.Type() == DataType::Integer && b.Type() == DataType::Integer) return 0;
    for (const uint32_t type : {DataType::Point, DataType::Tab})
        if (either(type)) return ConvertBoth(run, a, b, type);
    for (const uint32_t type : {DataType::TextRange, DataType::TextLoc}) {
        if (!either(type)) continue;
        if (a.Type() == b.Type()) return Status::InvalidOperation;
        return ConvertOperand(run, a.Type() == type ? b : a, DataType::Integer);
    }
    if (either(DataType::Real) || either(DataType::Metric))
        return ConvertBoth(run, a, b, DataType::Real);
    if (either(DataType::Integer)) return ConvertBoth(run, a, b, DataType::Integer);
    if (either(DataType::Null)) {
        const uint32_t other = a.Type() == DataType::Null ? b.Type() : a.Type();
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

// Does the comparison hold? `order` is -2 for values that cannot be ordered.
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

// Null with -2528 for a negative count, with -2801 when the result is too long.
char* RepeatText(const char* text, int32_t count, int32_t* error) {
    *error = count < 0 ? Status::OutOfRange : 0;
    if (*error) return nullptr;
    const size_t length = StrLength(text);
    const uint64_t total = uint64_t{length} * static_cast<uint32_t>(count);
    char* repeated = total < INT32_MAX ? AllocString(total) : nullptr;
    if (!repeated) {
        *error = Status::MemoryFailure;
        return nullptr;
    }
    for (char* end = repeated; end < repeated + total; end += length)
        std::memcpy(end, text, length);
    return repeated;
}

// Both operands, where their types fit the operator.
struct Operands {
    bool Are(uint32_t type) const { return left.Type() == type && right.Type() == type; }
    // The cell for a number: that of a variable can't take it.
    DPKTSTR* Offered() const { return left->IsReusable() ? left.Get() : right.Get(); }

    THRSTR* run;
    int32_t code;
    Spent& left;
    Spent& right;
    int32_t* error;
};

DPKTSTR* Number(const Operands& given, int32_t number) {
    return MakeResultInteger(given.run, given.Offered(), number, given.error);
}

DPKTSTR* CombineWholeNumbers(const Operands& given) {
    const int32_t a = given.left->value.integer;
    const int32_t b = given.right->value.integer;
    int32_t result = 0;
    if (CombineIntegers(given.code, a, b, &result)) return Number(given, result);
    // What remains is a power; one with a negative exponent is no whole number.
    if (b >= 0) return Number(given, IntegerPower(a, static_cast<uint32_t>(b)));
    double power = 1;
    double factor = a;
    for (uint32_t rest = 0u - static_cast<uint32_t>(b); rest; rest >>= 1) {
        if (rest & 1) power *= factor;
        factor *= factor;
    }
    return MakeResultReal(given.run, given.left.Get(), power == 0 ? 0.0 : 1 / power, given.error);
}

DPKTSTR* CombineReals(const Operands& given) {
    const double a = given.left->value.real;
    const double b = given.right->value.real;
    const auto result = [&](double number) {
        return MakeResultReal(given.run, given.left.Get(), number, given.error);
    };
    switch (given.code) {
        case Operator::Add:
            return result(a + b);
        case Operator::Subtract:
            return result(a - b);
        case Operator::Multiply:
            return result(a * b);
        default:
            return result(b == 0 ? 0.0 : a / b);
    }
}

DPKTSTR* JoinTexts(const Operands& given) {
    DPKTSTR* joined = given.left.Get();
    if (!joined->IsReusable())
        joined = MakeResultString(given.run, nullptr, joined->value.text, given.error,
                                  ResultMode::Fresh);
    if (!joined) return nullptr;
    const std::string_view added = View(given.right->value.text);
    *given.error = joined->MeasuredText().Append({&added, 1});
    if (!*given.error) return joined;
    if (joined != given.left.Get()) ReleaseDataPacket(joined);
    return nullptr;
}

DPKTSTR* RepeatText(const Operands& given) {
    const bool textFirst = given.left.Type() == DataType::String;
    const Spent& text = textFirst ? given.left : given.right;
    const Spent& count = textFirst ? given.right : given.left;
    char* repeated = RepeatText(text->value.text, count->value.integer, given.error);
    return repeated ? MakeResultAdoptString(given.run, given.left.Get(), repeated, given.error)
                    : nullptr;
}

DPKTSTR* CombineBits(const Operands& given) {
    *given.error = ConvertBoth(given.run, given.left, given.right, DataType::Integer);
    return *given.error ? nullptr : CombineWholeNumbers(given);
}

}  // namespace

DPKTSTR* ApplyInfixOperator(THRSTR* run, int32_t code, Spent& left, Spent& right, int32_t* error) {
    const Operands given{run, code, left, right, error};
    if (given.Are(DataType::Integer)) return CombineWholeNumbers(given);
    if (code == Operator::And) return Number(given, left->GetBoolean() && right->GetBoolean());
    if (code == Operator::Or) return Number(given, left->GetBoolean() || right->GetBoolean());
    *error = MatchOperandTypes(run, left, right, code);
    if (*error == Status::InvalidOperation) return Refuse(run, WrongTypeMessage(code), error);
    if (*error) return nullptr;
    if (IsComparison(code)) {
        int32_t ignored = 0;  // what can't be compared is different
        return Number(given, Holds(code, ComparePackets(left.Get(), right.Get(), &ignored, 1, 0)));
    }
    if (given.Are(DataType::Integer)) return CombineWholeNumbers(given);
    if (given.Are(DataType::String) && code == Operator::Add) return JoinTexts(given);
    if (code == Operator::Multiply &&
        (left.Type() == DataType::String) != (right.Type() == DataType::String))
        return RepeatText(given);
    const bool isArithmetic = code >= Operator::Add && code <= Operator::Divide;
    if (given.Are(DataType::Real) && isArithmetic) return CombineReals(given);
    if (code == Operator::Power) {
        if (right.Type() != DataType::Integer)
            run->Fail(Status::InvalidOperation, WrongTypeMessage(code));
        *error = Status::InvalidDataType;
        return nullptr;
    }
    if (code == Operator::BitAnd || code == Operator::BitOr || code == Operator::ShiftLeft ||
        code == Operator::ShiftRight)
        return CombineBits(given);
    return Refuse(run, WrongTypeMessage(code), error);
}
