// An expression, scanned and ordered once.
//
// Preparing an expression runs the language's operator-precedence rules over its tokens and writes
// down, in order, what is to be done with which operands. Evaluating it then needs no scanner, no
// text and no table, and reads most operands where they stand. A syntax error becomes a step too,
// since what stands before it is carried out first.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/zym_object.h"
#include "engine/language/script.h"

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
    Kind kind;
    int32_t place;  // in the expression's literals, names, parts, or among the results
};

struct PreparedStep {
    enum Kind : uint8_t {
        Infix,
        Prefix,
        Pointer,  // to what the operand names
        List,     // a comma: a new list of two
        Append,   // a further comma: the list that was just made gets one more
        Call,     // the function and its arguments
        Read,     // an operand's value as it is now
        Element,  // the same for an element of a text or of a list of one type, else its place
        Fail,     // with the status `result`
    };
    Kind kind;
    uint8_t code;  // of the operator
    uint32_t count;
    int32_t operands;  // the first one's place
    int32_t result;    // where the answer goes; it may take the place of an operand
    // The method that the step called last, if it called one.
    mutable const ObjectMembers* members = nullptr;
    mutable const ObjectMethod* method = nullptr;
};

// A name as an expression writes it.
struct PreparedName {
    Value value;
    NameId id;
    bool isPlain;  // a variable or a procedure, and nothing else
};

struct PreparedKey {
    PreparedOperand operand;
    bool isIndex;
};
struct PreparedPart {
    PreparedOperand base;
    std::vector<PreparedKey> keys;
    bool isAboutName;  // a member that names have themselves
};

// The short way, for operators whose result is a whole number and whose operands are read where
// they stand: whole numbers, and texts that are compared.
struct QuickOperand {
    enum Kind : uint8_t { Number, Result, Variable, Text, Element };
    Kind kind;
    int32_t what;  // the number; a step's place; a name's id; the place of the literal or of the
                   // element
};
struct QuickStep {
    uint8_t code;  // of the operator
    uint8_t result;
    QuickOperand left;
    QuickOperand right;
};
// `vVariable[key]`, `vVariable.Name` or `vVariable[key].Name`.
struct QuickElement {
    NameId variable;
    bool isIndexed;
    QuickOperand key;
    const Value* name;  // or null
};
inline constexpr int32_t MostQuickResults = 8;  // that wait for their operator at a time

class PreparedExpression : public PreparedForm {
  public:
    explicit PreparedExpression(const char* text);

    // A name and nothing else.
    const PreparedName* BareName() const {
        const bool isName = steps.empty() && result.kind == PreparedOperand::Name;
        return isName ? &names[static_cast<size_t>(result.place)] : nullptr;
    }
    // Is the expression this operand and further ones that are added to it? Then the steps that add
    // them are `additions`.
    bool BeginsWithSame(const PreparedExpression& target) const;

    // The places are the preparation's own, so nobody checks them again.
    const PreparedOperand& Operand(const PreparedStep& step, int32_t i) const {
        return operands.data()[step.operands + i];
    }
    const Value& LiteralOf(PreparedOperand operand) const { return literals.data()[operand.place]; }
    const PreparedName& NameOf(PreparedOperand operand) const {
        return names.data()[operand.place];
    }
    const PreparedPart& PartOf(PreparedOperand operand) const {
        return parts.data()[operand.place];
    }

    std::vector<PreparedStep> steps;
    std::vector<PreparedOperand> operands;
    std::vector<Value> literals;
    std::vector<PreparedName> names;
    std::vector<PreparedPart> parts;
    PreparedOperand result{PreparedOperand::Literal, -1};  // Null without a place
    int32_t resultCount = 0;
    std::vector<int32_t> additions;

    // The steps again, when they can go the short way. After a few operands that were something
    // else it is seldom tried.
    std::vector<QuickStep> quickSteps;
    std::vector<QuickElement> quickElements;
    QuickOperand quickResult;
    bool isQuick = false;
    mutable uint8_t quickFailures = 0;

    std::string message;  // goes to the run's errors when the expression fails at its end

  private:
    void FindAdditions();
    bool MakeQuickSteps();
    bool MakeQuick(PreparedOperand operand, QuickOperand& quick);
    bool MakeQuickElement(const PreparedPart& part, QuickElement& element);
};
