// An expression, scanned and ordered once.
//
// The evaluator is a stack machine. Preparing an expression runs the language's operator-precedence
// rules over its tokens and writes down, in order, what is to be done with the operands: push this
// literal, push this name, apply that operator. Evaluating it then needs no scanner, no text and no
// table. A syntax error becomes a step too, since what stands before it is carried out first.
//
// Names stay unresolved until an operator needs their values: `x + F{}` sees what F did to x.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/names.h"
#include "core/var_data.h"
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

struct PreparedStep {
    enum Kind : uint8_t {
        PushInteger,  // value: the number
        PushLiteral,  // value: index into `literals`
        PushName,     // value: index into `names`
        PushPlace,    // the same, resolved at once to a reference
        PushNull,     // an empty element of a comma list
        AddArgument,  // the top operand becomes an argument
        Call,         // value: how many arguments stand above the function
        Apply,        // value: the operator
        CloseList,    // a bracket closed: a comma list inside stays one element
        Fail,         // value: the status
        Count,        // value: how many of the next steps work with whole numbers, if they do
    };
    Kind kind;
    int32_t value = 0;
};

// A name as an expression writes it. The slot holds it as a value too, for look-ups by value.
struct PreparedName {
    NameId id;
    EVarData packet;
};

// Items that stand still in memory. Every expression of a script keeps some, most of them one.
template <class Item>
class StandingItems {
  public:
    Item& Add() { return *items_.emplace_back(std::make_unique<Item>()); }
    void DropLast() { items_.pop_back(); }
    int32_t Count() const { return static_cast<int32_t>(items_.size()); }
    const Item& operator[](int32_t place) const { return *items_[static_cast<size_t>(place)]; }

  private:
    std::vector<std::unique_ptr<Item>> items_;
};

class PreparedExpression : public PreparedForm {
  public:
    explicit PreparedExpression(const char* text);

    std::vector<PreparedStep> steps;
    StandingItems<PreparedName> names;
    // Evaluating copies a literal before anything can write into it.
    StandingItems<EVarData> literals;
    // What the expression is a simple case of; see engine/run/shortcuts.h.
    bool isWholeNumbers = false;
    // For `vText + a + b`: the steps that add a and b. Empty for anything else.
    std::vector<size_t> additions;

    // A name and nothing else.
    const PreparedName* BareName() const {
        const bool isName = steps.size() == 1 && steps[0].kind == PreparedStep::PushName;
        return isName ? &names[steps[0].value] : nullptr;
    }

    // Of an expression that begins with one.
    NameId FirstName() const { return names[steps[0].value].id; }

    std::string message;  // goes to the run's errors when the expression fails at its end
};
