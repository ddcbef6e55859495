#include "engine/run/prepared_expression.h"

#include <cstring>
#include <optional>

#include "core/status.h"
#include "engine/run/literals.h"
#include "engine/run/shortcuts.h"

namespace {

// What an item of the expression is to its neighbours.
enum ItemClass { kStart, kName, kLiteral, kOperator, kOpening, kCloser };

// What becomes of an item that follows another: taken as it is; an operator where an operand should
// stand, which only some may; an error.
enum Action { kTake, kLeading, kRepeated, kWrong };

constexpr Action kActions[6][6] = {
    // after         start   name    literal operator   opening closer
    /* start */ {kWrong, kTake, kTake, kLeading, kTake, kWrong},
    /* name */ {kWrong, kWrong, kWrong, kTake, kTake, kTake},
    /* literal */ {kWrong, kWrong, kWrong, kTake, kWrong, kTake},
    /* operator */ {kWrong, kTake, kTake, kRepeated, kTake, kWrong},
    /* opening */ {kWrong, kTake, kTake, kLeading, kTake, kWrong},
    /* closer */ {kWrong, kWrong, kWrong, kTake, kWrong, kTake},
};

// Higher binds tighter. A comma binds looser than the logical operators, so that `F{a & b}` passes
// one argument, and tighter than the brackets around it.
enum Precedence {
    kBracket = 1,
    kCommaList,
    kLogical,
    kComparison,
    kSum,
    kProduct,
    kPrefix,
    kMember
};

Precedence PrecedenceOf(int32_t code) {
    switch (code) {
        case Operator::OpenParenthesis:
        case Operator::OpenBracket:
        case Operator::OpenBrace:
            return kBracket;
        case Operator::Comma:
            return kCommaList;
        case Operator::And:
        case Operator::Or:
            return kLogical;
        case Operator::Greater:
        case Operator::GreaterOrEqual:
        case Operator::Less:
        case Operator::LessOrEqual:
        case Operator::NotEqual:
        case Operator::Equal:
        case Operator::ShiftLeft:
        case Operator::ShiftRight:
            return kComparison;
        case Operator::Add:
        case Operator::Subtract:
            return kSum;
        case Operator::Multiply:
        case Operator::Divide:
        case Operator::Remainder:
            return kProduct;
        case Operator::Member:
        case Operator::Index:
        case Operator::Call:
        case Operator::CallWithoutArguments:
            return kMember;
        default:  // power, the bit operators, and what stands before its operand
            return kPrefix;
    }
}

struct OperatorSpelling {
    const char* text;
    int32_t code;
};
// The longer spellings first.
constexpr OperatorSpelling kOperators[] = {
    {"!=", Operator::NotEqual},    {"#|", Operator::BitOr},
    {"#&", Operator::BitAnd},      {"#~", Operator::BitNot},
    {"<=", Operator::LessOrEqual}, {"<<", Operator::ShiftLeft},
    {"<>", Operator::NotEqual},    {">=", Operator::GreaterOrEqual},
    {">>", Operator::ShiftRight},  {"==", Operator::Equal},
    {"!", Operator::Not},          {"#", Operator::BitOr},
    {"<", Operator::Less},         {">", Operator::Greater},
    {"=", Operator::Equal},        {"%", Operator::Remainder},
    {"&", Operator::And},          {"*", Operator::Multiply},
    {"+", Operator::Add},          {",", Operator::Comma},
    {"-", Operator::Subtract},     {".", Operator::Member},
    {"/", Operator::Divide},       {"@", Operator::PointerTo},
    {"^", Operator::Power},        {"|", Operator::Or},
    {"~", Operator::BitNot},
};

// Turns the tokens of one expression into steps.
class Preparation {
  public:
    Preparation(PreparedExpression& result, std::vector<ScriptToken> tokens)
        : result_(result), tokens_(std::move(tokens)) {}

    void Run() {
        while (position_ < tokens_.size() && !failed_) {
            const ScriptToken& token = tokens_[position_++];
            if (token.kind == TokenKind::Delimiter)
                TakeDelimiter(token.text[0]);
            else if (token.IsWordOrString())
                TakeOperand(token);
        }
        while (!operators_.empty() && !failed_) ApplyTop();
    }

  private:
    void Emit(PreparedStep::Kind kind, int32_t value = 0) {
        result_.steps.push_back({kind, value});
    }

    void Fail(int32_t status) {
        Emit(PreparedStep::Fail, status);
        failed_ = true;
    }

    // May an item of that class stand here? What it says of operators is for the caller.
    Action Follow(ItemClass next) {
        const Action action = kActions[previous_][next];
        if (action == kWrong) Fail(Status::ExpressionError);
        return action;
    }

    void TakeOperand(const ScriptToken& token) {
        EVarData& literal = result_.literals.Add();
        const bool isLiteral = ReadLiteral(literal, token);
        if (Follow(isLiteral ? kLiteral : kName) == kWrong) return;
        previous_ = isLiteral ? kLiteral : kName;
        ++operands_;
        if (isLiteral && literal.GetDataType() == DataType::Integer) {
            Emit(PreparedStep::PushInteger, literal.data->value.integer);
        } else if (isLiteral) {
            Emit(PreparedStep::PushLiteral, result_.literals.Count() - 1);
            return;
        } else {
            PreparedName& name = result_.names.Add();
            name.id = InternName(token.text);
            SetOrThrow(name.packet, MakeResultVarName, token.text.c_str());
            // A pointer to a part of a variable needs the variable itself.
            const bool isPlace = !operators_.empty() && operators_.back() == Operator::PointerTo;
            Emit(isPlace ? PreparedStep::PushPlace : PreparedStep::PushName,
                 result_.names.Count() - 1);
        }
        result_.literals.DropLast();
    }

    void TakeDelimiter(char character) {
        switch (character) {
            case '(':
                if (Follow(kOpening) == kWrong) return;
                Open(Operator::OpenParenthesis, kOpening);
                return;
            case ')':
                return TakeCloser(Operator::OpenParenthesis);
            case ']':
                return TakeCloser(Operator::OpenBracket);
            case '}':
                return TakeCloser(Operator::OpenBrace);
            case '[':
                if (Follow(kOperator) != kTake) return FailUnlessFailed();
                ApplyWhileAtLeast(kMember);
                operators_.push_back(Operator::Index);
                Open(Operator::OpenBracket, kOpening);
                return;
            case '{':
                if (Follow(kOperator) != kTake) return FailUnlessFailed();
                return TakeCall();
            default:
                return TakeOperator();
        }
    }

    void FailUnlessFailed() {
        if (!failed_) Fail(Status::ExpressionError);
    }

    void Open(int32_t opener, ItemClass itemClass) {
        operators_.push_back(opener);
        previous_ = itemClass;
    }

    void TakeCall() {
        ApplyWhileAtLeast(kMember);
        if (position_ < tokens_.size() && tokens_[position_].IsDelimiter('}')) {
            ++position_;
            operators_.push_back(Operator::CallWithoutArguments);
            previous_ = kCloser;
            return;
        }
        // A comma stands before each argument, before the first one too.
        operators_.insert(operators_.end(), {Operator::Call, Operator::OpenBrace, Operator::Comma});
        argumentCounts_.push_back(0);
        previous_ = kOperator;
    }

    void TakeCloser(int32_t opener) {
        if (Follow(kCloser) == kWrong) return;
        while (!operators_.empty() && operators_.back() != opener && !failed_) ApplyTop();
        if (failed_) return;
        if (operators_.empty()) return Fail(Status::ExpressionError);
        operators_.pop_back();
        Emit(PreparedStep::CloseList);
        previous_ = kCloser;
    }

    // The operator at the current token, which may take the next one with it.
    std::optional<int32_t> ReadOperator() {
        std::string text = tokens_[position_ - 1].text;
        if (position_ < tokens_.size() && tokens_[position_].kind == TokenKind::Delimiter)
            text += tokens_[position_].text;
        for (const OperatorSpelling& row : kOperators) {
            const size_t length = std::strlen(row.text);
            if (text.compare(0, length, row.text) != 0) continue;
            position_ += length - 1;
            return row.code;
        }
        return std::nullopt;
    }

    void TakeOperator() {
        const std::optional<int32_t> read = ReadOperator();
        if (!read) {
            result_.message = "Invalid operator-" + tokens_[position_ - 1].text;
            return Fail(Status::ExpressionError);
        }
        int32_t code = *read;
        const Action action = Follow(kOperator);
        if (action == kWrong) return;
        if (action != kTake) {
            if (!MayLackLeftOperand(code, action)) return Fail(Status::ExpressionError);
            if (code == Operator::Subtract) code = Operator::Negate;
            if (code == Operator::Comma) {
                Emit(PreparedStep::PushNull);
                ++operands_;
            }
        }
        // A prefix operator applies nothing: its left neighbour still waits for an operand.
        if (!IsPrefixOperator(code)) ApplyWhileAtLeast(PrecedenceOf(code));
        if (failed_) return;
        operators_.push_back(code);
        previous_ = kOperator;
    }

    bool MayLackLeftOperand(int32_t code, Action action) const {
        const int32_t stacked = operators_.empty() ? 0 : operators_.back();
        switch (code) {
            case Operator::Subtract:
            case Operator::PointerTo:
                return true;
            case Operator::BitNot:
            case Operator::Not:
                return action == kLeading || stacked == Operator::And || stacked == Operator::Or ||
                       stacked == Operator::Not;
            case Operator::Comma:
                return action == kLeading || stacked == Operator::Comma;
            default:
                return false;
        }
    }

    void ApplyWhileAtLeast(int32_t precedence) {
        while (!operators_.empty() && PrecedenceOf(operators_.back()) >= precedence && !failed_)
            ApplyTop();
    }

    void ApplyTop() {
        const int32_t code = operators_.back();
        operators_.pop_back();
        if (PrecedenceOf(code) == kBracket) return Fail(Status::ExpressionError);  // still open
        if (code == Operator::CallWithoutArguments) return Emit(PreparedStep::Call, 0);
        if (code == Operator::Call) {
            const int32_t count = argumentCounts_.back();
            argumentCounts_.pop_back();
            operands_ -= count;
            return Emit(PreparedStep::Call, count);
        }
        if (code == Operator::Comma && !operators_.empty() &&
            operators_.back() == Operator::OpenBrace) {
            ++argumentCounts_.back();
            return Emit(PreparedStep::AddArgument);
        }
        const int32_t needed = IsPrefixOperator(code) ? 1 : 2;
        if (operands_ < needed) return Fail(Status::ExpressionError);
        operands_ -= needed - 1;
        Emit(PreparedStep::Apply, code);
    }

    PreparedExpression& result_;
    std::vector<ScriptToken> tokens_;
    size_t position_ = 0;
    std::vector<int32_t> operators_;
    std::vector<int32_t> argumentCounts_;  // of the calls that are being read
    int32_t operands_ = 0;
    ItemClass previous_ = kStart;
    bool failed_ = false;
};

}  // namespace

PreparedExpression::PreparedExpression(const char* text) {
    Preparation(*this, TokenizeExpression(text && *text ? text : "NULL")).Run();
    FindShortcuts(*this);
}
