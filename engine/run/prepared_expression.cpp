#include "engine/run/prepared_expression.h"

#include <algorithm>
#include <cstring>
#include <optional>

#include "engine/members/identifiers.h"
#include "engine/members/member_rows.h"
#include "engine/run/literals.h"
#include "values/conversions.h"

namespace {

// What an item of the expression is to its neighbours.
enum ItemClass { Start, Name, Literal, Sign, Opening, Closer };

// What becomes of an item that follows another: taken as it is; an operator where an operand should
// stand, which only some may; an error.
enum Action { Take, Leading, Repeated, Wrong };

constexpr Action Actions[6][6] = {
    // after         start   name    literal sign       opening closer
    /* start */ {Wrong, Take, Take, Leading, Take, Wrong},
    /* name */ {Wrong, Wrong, Wrong, Take, Take, Take},
    /* literal */ {Wrong, Wrong, Wrong, Take, Wrong, Take},
    /* sign */ {Wrong, Take, Take, Repeated, Take, Wrong},
    /* opening */ {Wrong, Take, Take, Leading, Take, Wrong},
    /* closer */ {Wrong, Wrong, Wrong, Take, Wrong, Take},
};

// Higher binds tighter. A comma binds looser than the logical operators, so that `F{a & b}` passes
// one argument, and tighter than the brackets around it.
enum Precedence { Bracket = 1, CommaList, Logical, Comparison, Sum, Product, Prefix, Member };

Precedence PrecedenceOf(int32_t code) {
    switch (code) {
        case Operator::OpenParenthesis:
        case Operator::OpenBracket:
        case Operator::OpenBrace:
            return Bracket;
        case Operator::Comma:
            return CommaList;
        case Operator::And:
        case Operator::Or:
            return Logical;
        case Operator::Greater:
        case Operator::GreaterOrEqual:
        case Operator::Less:
        case Operator::LessOrEqual:
        case Operator::NotEqual:
        case Operator::Equal:
        case Operator::ShiftLeft:
        case Operator::ShiftRight:
            return Comparison;
        case Operator::Add:
        case Operator::Subtract:
            return Sum;
        case Operator::Multiply:
        case Operator::Divide:
        case Operator::Remainder:
            return Product;
        case Operator::Member:
        case Operator::Index:
        case Operator::Call:
        case Operator::CallWithoutArguments:
            return Member;
        default:  // power, the bit operators, and what stands before its operand
            return Prefix;
    }
}

struct OperatorSpelling {
    const char* text;
    int32_t code;
};
// The longer spellings first.
constexpr OperatorSpelling Operators[] = {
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
        : result_(result), tokens_(std::move(tokens)) {
        for (size_t i = 0; i < tokens_.size(); ++i)
            if (tokens_[i].IsDelimiter('{')) lastCall_ = i;
    }

    void Run() {
        while (position_ < tokens_.size() && !failed_) {
            const ScriptToken& token = tokens_[position_++];
            if (token.kind == ScriptToken::Delimiter)
                TakeDelimiter(token.text[0]);
            else if (token.IsWordOrString())
                TakeOperand(token);
        }
        while (!operators_.empty() && !failed_) ApplyTop();
        // Nothing is Null.
        if (stack_.empty()) PushLiteral(Value());
        // The bottom operand; what an expression such as `vX(3)` leaves above it does not count.
        result_.result = stack_.front().operand;
    }

  private:
    // An operand that waits for its operator, and the results that it needs until then.
    struct Waiting {
        PreparedOperand operand;
        int32_t firstResult;
        int32_t resultsEnd;
        bool isCommaList = false;
    };

    void Fail(int32_t status) {
        result_.steps.push_back({PreparedStep::Fail, 0, status});
        failed_ = true;
    }

    // ---- Operands ----

    int32_t ResultsEnd() const { return stack_.empty() ? 0 : stack_.back().resultsEnd; }
    void Push(PreparedOperand operand) { stack_.push_back({operand, ResultsEnd(), ResultsEnd()}); }
    void PushLiteral(Value value) {
        result_.literals.push_front(std::move(value));
        Push({PreparedOperand::Literal, NoName, &result_.literals.front()});
    }
    Waiting Pop() {
        const Waiting top = stack_.back();
        stack_.pop_back();
        return top;
    }
    // Carries an operator out on the top operands; its answer takes their place.
    PreparedStep& Emit(PreparedStep::Kind kind, int32_t code, size_t count) {
        const std::span operands = std::span(stack_).last(count);
        const int32_t place = operands[0].firstResult;
        result_.steps.push_back({kind, static_cast<uint8_t>(code), place, operands[0].operand,
                                 count > 1 ? operands[1].operand : PreparedOperand()});
        stack_.resize(stack_.size() - count);
        stack_.push_back({{.kind = PreparedOperand::Result, .place = place}, place, place + 1});
        result_.resultCount = std::max(result_.resultCount, place + 1);
        return result_.steps.back();
    }

    // May an item of that class stand here? What it says of operators is for the caller.
    Action Follow(ItemClass next) {
        const Action action = Actions[previous_][next];
        if (action == Wrong) Fail(Status::ExpressionError);
        return action;
    }

    void TakeOperand(const ScriptToken& token) {
        std::optional<Value> literal = MakeLiteral(token);
        if (Follow(literal ? Literal : Name) == Wrong) return;
        previous_ = literal ? Literal : Name;
        if (literal) return PushLiteral(std::move(*literal));
        const NameId id = InternName(token.text);
        result_.names.push_front(Value::Name(token.text, id));
        Push({PreparedOperand::Name, IsPlainName(id) ? id : NoName, &result_.names.front()});
    }

    // ---- Operators ----

    void TakeDelimiter(char character) {
        switch (character) {
            case '(':
                if (Follow(Opening) == Wrong) return;
                Open(Operator::OpenParenthesis, Opening);
                return;
            case ')':
                return TakeCloser(Operator::OpenParenthesis);
            case ']':
                return TakeCloser(Operator::OpenBracket);
            case '}':
                return TakeCloser(Operator::OpenBrace);
            case '[':
                if (Follow(Sign) != Take) return FailUnlessFailed();
                ApplyWhileAtLeast(Member);
                operators_.push_back(Operator::Index);
                Open(Operator::OpenBracket, Opening);
                return;
            case '{':
                if (Follow(Sign) != Take) return FailUnlessFailed();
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
        ApplyWhileAtLeast(Member);
        if (position_ < tokens_.size() && tokens_[position_].IsDelimiter('}')) {
            ++position_;
            operators_.push_back(Operator::CallWithoutArguments);
            previous_ = Closer;
            return;
        }
        // A comma stands before each argument, before the first one too.
        operators_.insert(operators_.end(), {Operator::Call, Operator::OpenBrace, Operator::Comma});
        argumentCounts_.push_back(0);
        previous_ = Sign;
    }

    void TakeCloser(int32_t opener) {
        if (Follow(Closer) == Wrong) return;
        while (!operators_.empty() && operators_.back() != opener && !failed_) ApplyTop();
        if (failed_) return;
        if (operators_.empty()) return Fail(Status::ExpressionError);
        operators_.pop_back();
        // A comma list inside stays one element.
        if (!stack_.empty()) stack_.back().isCommaList = false;
        previous_ = Closer;
    }

    // The operator at the current token, which may take the next one with it.
    std::optional<int32_t> ReadOperator() {
        std::string text = tokens_[position_ - 1].text;
        if (position_ < tokens_.size() && tokens_[position_].kind == ScriptToken::Delimiter)
            text += tokens_[position_].text;
        for (const OperatorSpelling& row : Operators) {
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
        const Action action = Follow(Sign);
        if (action == Wrong) return;
        if (action != Take) {
            if (!MayLackLeftOperand(code, action)) return Fail(Status::ExpressionError);
            if (code == Operator::Subtract) code = Operator::Negate;
            if (code == Operator::Comma) PushLiteral(Value());
        }
        // A prefix operator applies nothing: its left neighbour still waits for an operand.
        if (!IsPrefixOperator(code)) ApplyWhileAtLeast(PrecedenceOf(code));
        if (failed_) return;
        if (!IsPrefixOperator(code) && code != Operator::Member) ReadElement();
        operators_.push_back(code);
        previous_ = Sign;
    }

    // A function that is called before the operator works may change what the element stands in.
    void ReadElement() {
        if (lastCall_ < position_ || stack_.empty()) return;
        const PreparedOperand operand = stack_.back().operand;
        if (operand.kind != PreparedOperand::Part) return;
        const std::vector<PreparedKey>& keys = result_.PartOf(operand).keys;
        if (keys.size() == 1 && keys[0].isIndex) Emit(PreparedStep::Element, 0, 1);
    }

    bool MayLackLeftOperand(int32_t code, Action action) const {
        const int32_t stacked = operators_.empty() ? 0 : operators_.back();
        switch (code) {
            case Operator::Subtract:
            case Operator::PointerTo:
                return true;
            case Operator::BitNot:
            case Operator::Not:
                return action == Leading || stacked == Operator::And || stacked == Operator::Or ||
                       stacked == Operator::Not;
            case Operator::Comma:
                return action == Leading || stacked == Operator::Comma;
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
        if (PrecedenceOf(code) == Bracket) return Fail(Status::ExpressionError);  // still open
        if (code == Operator::CallWithoutArguments) return EmitCall(0);
        if (code == Operator::Call) {
            const int32_t count = argumentCounts_.back();
            argumentCounts_.pop_back();
            return EmitCall(static_cast<size_t>(count));
        }
        const bool isArgument = code == Operator::Comma && !operators_.empty() &&
                                operators_.back() == Operator::OpenBrace;
        const size_t needed = isArgument || IsPrefixOperator(code) ? 1 : 2;
        if (stack_.size() < needed)
            return Fail(IsPrefixOperator(code) ? Status::InternalError : Status::ExpressionError);
        if (isArgument) {
            ++argumentCounts_.back();
            // A bare name goes by reference, so that the function can change the variable.
            if (stack_.back().operand.kind != PreparedOperand::Name) Emit(PreparedStep::Read, 0, 1);
        } else if (code == Operator::Member || code == Operator::Index) {
            ApplyPart(code == Operator::Index);
        } else if (code == Operator::PointerTo) {
            Emit(PreparedStep::Pointer, code, 1);
        } else if (code == Operator::Comma) {
            const bool isList = stack_[stack_.size() - 2].isCommaList;
            Emit(isList ? PreparedStep::Append : PreparedStep::List, code, 2);
            stack_.back().isCommaList = true;
        } else {
            Emit(needed == 1 ? PreparedStep::Prefix : PreparedStep::Infix, code, needed);
        }
    }
    void EmitCall(size_t count) {
        if (stack_.size() <= count) return Fail(Status::ExpressionError);
        PreparedCall call;
        for (const Waiting& argument : std::span(stack_).last(count))
            call.arguments.push_back(argument.operand);
        Emit(PreparedStep::Call, 0, count + 1).call = static_cast<int32_t>(result_.calls.size());
        result_.calls.push_back(std::move(call));
    }

    // ---- Parts ----

    // The operand gets a key. It is read when its own operator works, the key now: a function that
    // is called in between may change the variable that it stands in.
    void ApplyPart(bool isIndex) {
        const PreparedOperand::Kind kind = stack_.back().operand.kind;
        const bool mayChange = kind == PreparedOperand::Name && lastCall_ >= position_;
        if (isIndex && (mayChange || kind == PreparedOperand::Part)) Emit(PreparedStep::Read, 0, 1);
        const Waiting key = Pop();
        Waiting& whole = stack_.back();
        if (whole.operand.kind != PreparedOperand::Part) {
            // `vName.Exist` and the like ask about the name itself.
            const bool isAboutName = !isIndex && kind == PreparedOperand::Name &&
                                     whole.operand.kind == PreparedOperand::Name &&
                                     MeaningOf(*whole.operand.value, *key.operand.value).row;
            result_.parts.push_back({whole.operand, {}, isAboutName});
            whole.operand = {.kind = PreparedOperand::Part,
                             .place = static_cast<int32_t>(result_.parts.size()) - 1};
        }
        result_.parts[static_cast<size_t>(whole.operand.place)].keys.push_back(
            {key.operand, isIndex});
        whole.resultsEnd = std::max(whole.resultsEnd, key.resultsEnd);
    }

    PreparedExpression& result_;
    std::vector<ScriptToken> tokens_;
    size_t position_ = 0;
    size_t lastCall_ = 0;
    std::vector<int32_t> operators_;
    std::vector<Waiting> stack_;
    std::vector<int32_t> argumentCounts_;
    ItemClass previous_ = Start;
    bool failed_ = false;
};

}  // namespace

// ---- Additions to what an assignment changes ----

namespace {

bool IsSameOperand(const PreparedExpression& a, const PreparedOperand& x,
                   const PreparedExpression& b, const PreparedOperand& y) {
    if (x.kind != y.kind) return false;
    if (x.kind == PreparedOperand::Name) return x.value->KnownName() == y.value->KnownName();
    if (x.kind == PreparedOperand::Literal) return CompareValues(*x.value, *y.value, true) == 0;
    if (x.kind != PreparedOperand::Part) return false;
    const PreparedPart& part = a.PartOf(x);
    const PreparedPart& other = b.PartOf(y);
    return IsSameOperand(a, part.base, b, other.base) &&
           std::ranges::equal(
               part.keys, other.keys, [&](const PreparedKey& k, const PreparedKey& l) {
                   return k.isIndex == l.isIndex && IsSameOperand(a, k.operand, b, l.operand);
               });
}

}  // namespace

// What x is called must not stand anywhere else, since its text changes.
const PreparedStep* PreparedExpression::FindFirstAddition() const {
    PreparedOperand sum = result;
    const PreparedStep* addition = nullptr;
    for (auto step = steps.rbegin(); step != steps.rend(); ++step) {
        if (step->kind == PreparedStep::Fail) return nullptr;
        if (sum.kind != PreparedOperand::Result || step->result != sum.place) continue;
        if (step->kind != PreparedStep::Infix || step->code != Operator::Add) return nullptr;
        addition = &*step;
        sum = step->left;
    }
    const PreparedOperand& base = sum.kind == PreparedOperand::Part ? PartOf(sum).base : sum;
    if (!addition || base.kind != PreparedOperand::Name) return nullptr;
    const NameId name = base.value->AsName();
    const auto uses = std::ranges::count(names, name, &Value::AsName);
    return uses == 1 ? addition : nullptr;
}

bool PreparedExpression::AddsTo(const PreparedExpression& target) const {
    return firstAddition && target.steps.empty() &&
           IsSameOperand(*this, firstAddition->left, target, target.result);
}

void PreparedExpression::PlaceNumbers() {
    numbers.assign(static_cast<size_t>(resultCount), Value(0));
    const auto place = [&](PreparedOperand& operand) {
        if (operand.kind == PreparedOperand::Literal) operand.number = operand.value;
        if (operand.kind == PreparedOperand::Result) operand.number = &numbers[operand.place];
    };
    for (PreparedStep& step : steps) {
        place(step.left);
        place(step.right);
    }
    place(result);
}

PreparedExpression::PreparedExpression(const char* text) {
    Preparation(*this, TokenizeExpression(text && *text ? text : "NULL")).Run();
    PlaceNumbers();
    firstAddition = FindFirstAddition();
    if (steps.empty()) variable = result.variable;
}
