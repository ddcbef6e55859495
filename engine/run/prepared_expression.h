// An expression, scanned and ordered once.
//
// Preparing an expression runs the language's operator-precedence rules over its tokens and writes
// down, in order, what is to be done with which operands. Evaluating it then needs no scanner, no
// text and no table, and reads most operands where they stand. A syntax error becomes a step too,
// since what stands before it is carried out first.
#pragma once

#include <cstdint>
#include <forward_list>
#include <memory>
#include <string>
#include <vector>

#include "engine/language/script.h"
#include "values/zym_object.h"

namespace Operator {
inline constexpr int32_t Add = 1;
inline constexpr int32_t Subtract = 2;
inline constexpr int32_t Multiply = 3;
inline constexpr int32_t Divide = 4;
inline constexpr int32_t Greater = 5;
inline constexpr int32_t GreaterOrEqual = 6;
inline constexpr int32_t Less = 7;
inline constexpr int32_t LessOrEqual = 8;
inline constexpr int32_t NotEqual = 9;
inline constexpr int32_t Equal = 10;
inline constexpr int32_t OpenParenthesis = 12;
inline constexpr int32_t CloseParenthesis = 13;
inline constexpr int32_t BitAnd = 14;
inline constexpr int32_t BitOr = 15;
inline constexpr int32_t And = 16;
inline constexpr int32_t Or = 17;
inline constexpr int32_t ShiftLeft = 18;
inline constexpr int32_t ShiftRight = 19;
inline constexpr int32_t Remainder = 20;
inline constexpr int32_t Power = 21;
inline constexpr int32_t BitNot = 22;
inline constexpr int32_t Negate = 23;
inline constexpr int32_t Not = 24;
inline constexpr int32_t Member = 25;
inline constexpr int32_t Index = 26;
inline constexpr int32_t OpenBracket = 27;
inline constexpr int32_t CloseBracket = 28;
inline constexpr int32_t OpenBrace = 29;
inline constexpr int32_t CloseBrace = 30;
inline constexpr int32_t Comma = 31;
inline constexpr int32_t PointerTo = 32;
inline constexpr int32_t Call = 33;
inline constexpr int32_t CallWithoutArguments = 34;
}  // namespace Operator

inline bool IsPrefixOperator(int32_t code) {
    return code == Operator::Negate || code == Operator::Not || code == Operator::BitNot ||
           code == Operator::PointerTo;
}

// What an evaluation works with: a literal, a name that is looked up when its value is needed, a
// result of an earlier step, or a part of one of these that is read when its operator works. So
// `x + F{}` sees what F did to x, and `vRecord.A + F{}` what it did to the record. Only characters
// and elements of lists of one type are read where they stand.
struct PreparedOperand {
    enum Kind : uint8_t { Literal, Name, Result, Part };
    static inline const Value Elsewhere;  // stands for no whole number

    Kind kind = Literal;
    NameId variable = NoName;      // of a name that is never more than a variable or a procedure
    const Value* value = nullptr;  // of a literal, or the name
    int32_t place = 0;             // in the expression's parts, or among the results
    // Where a whole number stands: in a literal, in a variable, or among the expression's numbers.
    mutable const Value* number = &Elsewhere;
};

struct PreparedStep {
    enum Kind : uint8_t {
        Infix,
        Prefix,
        Pointer,  // to what the operand names
        List,     // a comma: a new list of two
        Append,   // a further comma: the list that was just made gets one more
        Call,     // of what the left operand names
        Read,     // an operand's value as it is now
        Element,  // the same for an element of a text or of a list of one type, else its place
        Fail,     // with the status `result`
    };
    Kind kind;
    uint8_t code = 0;    // of the operator
    int32_t result = 0;  // where the answer goes; it may take the place of an operand
    PreparedOperand left{};
    PreparedOperand right{};
    int32_t call = 0;  // its place among the expression's calls
};

struct PreparedCall {
    std::vector<PreparedOperand> arguments;
    // The method that was called last, if it was one.
    mutable const ObjectMembers* members = nullptr;
    mutable const ObjectMethod* method = nullptr;
    // Likewise the Function of the script that had this edition.
    mutable ZymProc* function = nullptr;
    mutable uint32_t edition = 0;
};

struct PreparedKey {
    // `.Name`, where no index stands.
    bool IsName() const { return !isIndex && operand.kind == PreparedOperand::Name; }

    PreparedOperand operand;
    bool isIndex;
};
struct PreparedPart {
    PreparedOperand base;
    std::vector<PreparedKey> keys;
    bool isAboutName;  // a member that names have themselves
};

class PreparedExpression : public PreparedForm {
  public:
    explicit PreparedExpression(const char* text);

    // Is the expression `x + a` or `x + a + b`, where the target is x?
    bool AddsTo(const PreparedExpression& target) const;

    const PreparedStep* Begin() const { return std::to_address(steps.begin()); }
    const PreparedStep* End() const { return std::to_address(steps.end()); }
    // The places are the preparation's own, so nobody checks them again.
    const PreparedPart& PartOf(const PreparedOperand& operand) const {
        return parts.data()[operand.place];
    }

    std::vector<PreparedStep> steps;
    std::vector<PreparedCall> calls;
    std::forward_list<Value> literals;  // operands point to them
    std::forward_list<Value> names;
    std::vector<PreparedPart> parts;
    PreparedOperand result;
    NameId variable = NoName;  // of an expression that is a plain name and nothing else
    int32_t resultCount = 0;
    // The results of steps that combine whole numbers before anything else. Nothing runs meanwhile
    // that could come here, too. The operands know their variables as long as the call has this
    // edition of its names.
    mutable std::vector<Value> numbers;
    mutable uint64_t edition = 0;
    // For `x + a + b` the step that adds a; null for any other expression.
    const PreparedStep* firstAddition = nullptr;
    std::string message;  // goes to the run's errors when the expression fails at its end

  private:
    const PreparedStep* FindFirstAddition() const;
    void PlaceNumbers();
};

// What an option holds, prepared at its first use.
inline const PreparedExpression& PreparedOf(const ZymCommandOption& option) {
    std::unique_ptr<PreparedForm>& form = option.prepared.form;
    if (!form) [[unlikely]]
        form = std::make_unique<PreparedExpression>(option.value.c_str());
    return static_cast<const PreparedExpression&>(*form);
}
