#include "engine/run/prepared_expression.h"

#include <algorithm>
#include <cstring>
#include <optional>

#include "core/conversions.h"
#include "engine/members/member_rows.h"
#include "engine/run/identifiers.h"
#include "engine/run/literals.h"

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
        : result_(result), tokens_(std::move(tokens)) {
        for (size_t i = 0; i < tokens_.size(); ++i)
            if (tokens_[i].IsDelimiter('{')) lastCall_ = i;
    }

    void Run() {
        while (position_ < tokens_.size() && !failed_) {
            const ScriptToken& token = tokens_[position_++];
            if (token.kind == TokenKind::Delimiter)
                TakeDelimiter(token.text[0]);
            else if (token.IsWordOrString())
                TakeOperand(token);
        }
        while (!operators_.empty() && !failed_) ApplyTop();
        // The bottom operand; what an expression such as `vX(3)` leaves above it does not count.
        if (!stack_.empty()) result_.result = stack_.front().operand;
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
        result_.steps.push_back({PreparedStep::Fail, 0, 0, 0, status});
        failed_ = true;
    }

    // ---- Operands ----

    int32_t ResultsEnd() const { return stack_.empty() ? 0 : stack_.back().resultsEnd; }
    void Push(PreparedOperand operand) { stack_.push_back({operand, ResultsEnd(), ResultsEnd()}); }
    void PushLiteral(Value value) {
        result_.literals.push_back(std::move(value));
        Push({PreparedOperand::Literal, static_cast<int32_t>(result_.literals.size()) - 1});
    }
    Waiting Pop() {
        const Waiting top = stack_.back();
        stack_.pop_back();
        return top;
    }
    // Carries an operator out on the top operands; its answer takes their place.
    void Emit(PreparedStep::Kind kind, int32_t code, size_t count) {
        const auto first = static_cast<int32_t>(result_.operands.size());
        const size_t bottom = stack_.size() - count;
        for (size_t i = bottom; i < stack_.size(); ++i)
            result_.operands.push_back(stack_[i].operand);
        const int32_t place = stack_[bottom].firstResult;
        stack_.resize(bottom);
        stack_.push_back({{PreparedOperand::Result, place}, place, place + 1});
        result_.resultCount = std::max(result_.resultCount, place + 1);
        result_.steps.push_back(
            {kind, static_cast<uint8_t>(code), static_cast<uint32_t>(count), first, place});
    }

    // May an item of that class stand here? What it says of operators is for the caller.
    Action Follow(ItemClass next) {
        const Action action = kActions[previous_][next];
        if (action == kWrong) Fail(Status::ExpressionError);
        return action;
    }

    void TakeOperand(const ScriptToken& token) {
        std::optional<Value> literal = ReadLiteral(token);
        if (Follow(literal ? kLiteral : kName) == kWrong) return;
        previous_ = literal ? kLiteral : kName;
        if (literal) return PushLiteral(std::move(*literal));
        const NameId id = InternName(token.text);
        result_.names.push_back({Value::Name(token.text, id), id, IsPlainName(id)});
        Push({PreparedOperand::Name, static_cast<int32_t>(result_.names.size()) - 1});
    }

    const Value& NameOf(PreparedOperand operand) const {
        return result_.names[static_cast<size_t>(operand.place)].value;
    }

    // ---- Operators ----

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
        // A comma list inside stays one element.
        if (!stack_.empty()) stack_.back().isCommaList = false;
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
            if (code == Operator::Comma) PushLiteral(Value());
        }
        // A prefix operator applies nothing: its left neighbour still waits for an operand.
        if (!IsPrefixOperator(code)) ApplyWhileAtLeast(PrecedenceOf(code));
        if (failed_) return;
        if (!IsPrefixOperator(code) && code != Operator::Member) ReadElement();
        operators_.push_back(code);
        previous_ = kOperator;
    }

    // A function that is called before the operator works may change what the element stands in.
    void ReadElement() {
        if (lastCall_ < position_ || stack_.empty()) return;
        const PreparedOperand operand = stack_.back().operand;
        if (operand.kind != PreparedOperand::Part) return;
        const std::vector<PreparedKey>& keys =
            result_.parts[static_cast<size_t>(operand.place)].keys;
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
        if (code == Operator::CallWithoutArguments) return EmitCall(0);
        if (code == Operator::Call) {
            const int32_t count = argumentCounts_.back();
            argumentCounts_.pop_back();
            return EmitCall(static_cast<size_t>(count));
        }
        const bool isArgument = code == Operator::Comma && !operators_.empty() &&
                                operators_.back() == Operator::OpenBrace;
        const size_t needed = isArgument || IsPrefixOperator(code) ? 1 : 2;
        if (stack_.size() < needed) return Fail(Status::ExpressionError);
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
    void EmitCall(size_t arguments) {
        if (stack_.size() <= arguments) return Fail(Status::ExpressionError);
        Emit(PreparedStep::Call, 0, arguments + 1);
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
                                     MeaningOf(NameOf(whole.operand), NameOf(key.operand)).row;
            result_.parts.push_back({whole.operand, {}, isAboutName});
            whole.operand = {PreparedOperand::Part, static_cast<int32_t>(result_.parts.size()) - 1};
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
    ItemClass previous_ = kStart;
    bool failed_ = false;
};

}  // namespace

// ---- Additions to what an assignment changes ----

namespace {

// How often the expression speaks of a name.
int32_t CountUses(const PreparedExpression& expression, NameId name) {
    return static_cast<int32_t>(std::ranges::count(expression.names, name, &PreparedName::id));
}

bool IsSameOperand(const PreparedExpression& a, PreparedOperand x, const PreparedExpression& b,
                   PreparedOperand y) {
    if (x.kind != y.kind) return false;
    const auto i = static_cast<size_t>(x.place), j = static_cast<size_t>(y.place);
    if (x.kind == PreparedOperand::Name) return a.names[i].id == b.names[j].id;
    if (x.kind == PreparedOperand::Literal)
        return CompareValues(a.literals[i], b.literals[j], true) == 0;
    if (x.kind != PreparedOperand::Part) return false;
    const PreparedPart& part = a.parts[i];
    const PreparedPart& other = b.parts[j];
    return IsSameOperand(a, part.base, b, other.base) &&
           std::ranges::equal(
               part.keys, other.keys, [&](const PreparedKey& k, const PreparedKey& l) {
                   return k.isIndex == l.isIndex && IsSameOperand(a, k.operand, b, l.operand);
               });
}

}  // namespace

// For `x + a + b` the steps that add a and b. What x is called must not stand anywhere else, since
// its text changes.
void PreparedExpression::FindAdditions() {
    if (steps.empty() || result.kind != PreparedOperand::Result) return;
    int32_t producer = result.place;
    for (size_t i = steps.size(); i-- > 0;) {
        const PreparedStep& step = steps[i];
        if (step.kind == PreparedStep::Fail) return additions.clear();
        if (step.result != producer) continue;
        if (step.kind != PreparedStep::Infix || step.code != Operator::Add)
            return additions.clear();
        additions.insert(additions.begin(), static_cast<int32_t>(i));
        const PreparedOperand& left = operands[static_cast<size_t>(step.operands)];
        if (left.kind == PreparedOperand::Result) {
            producer = left.place;
            continue;
        }
        PreparedOperand base = left;
        if (base.kind == PreparedOperand::Part) base = parts[static_cast<size_t>(base.place)].base;
        const bool isAlone = base.kind == PreparedOperand::Name &&
                             CountUses(*this, names[static_cast<size_t>(base.place)].id) == 1;
        if (!isAlone) additions.clear();
        return;
    }
    additions.clear();
}

bool PreparedExpression::BeginsWithSame(const PreparedExpression& target) const {
    if (additions.empty() || !target.steps.empty()) return false;
    const PreparedOperand first = Operand(steps.data()[additions.front()], 0);
    if (const PreparedName* name = target.BareName())
        return first.kind == PreparedOperand::Name && NameOf(first).id == name->id;
    return IsSameOperand(*this, first, target, target.result);
}

PreparedExpression::PreparedExpression(const char* text) {
    Preparation(*this, TokenizeExpression(text && *text ? text : "NULL")).Run();
    FindAdditions();
    isQuick = MakeQuickSteps();
}

// ---- The short way ----

bool PreparedExpression::MakeQuick(PreparedOperand operand, QuickOperand& quick) {
    quick.what = operand.place;
    switch (operand.kind) {
        case PreparedOperand::Result:
            quick.kind = QuickOperand::Result;
            return true;
        case PreparedOperand::Name:
            quick = {QuickOperand::Variable, static_cast<int32_t>(NameOf(operand).id)};
            return NameOf(operand).isPlain;
        case PreparedOperand::Literal: {
            const Value* literal = operand.place < 0 ? nullptr : &LiteralOf(operand);
            quick.kind = QuickOperand::Text;
            if (!literal || literal->Is(DataType::String)) return literal;
            quick = {QuickOperand::Number, literal->AsInteger()};
            return literal->Is(DataType::Integer);
        }
        case PreparedOperand::Part:
            break;
    }
    QuickElement element{};
    if (!MakeQuickElement(PartOf(operand), element)) return false;
    quick = {QuickOperand::Element, static_cast<int32_t>(quickElements.size())};
    quickElements.push_back(element);
    return true;
}

bool PreparedExpression::MakeQuickElement(const PreparedPart& part, QuickElement& element) {
    if (part.isAboutName || part.base.kind != PreparedOperand::Name || !NameOf(part.base).isPlain)
        return false;
    element.variable = NameOf(part.base).id;
    std::span<const PreparedKey> keys = part.keys;
    element.isIndexed = keys.front().isIndex;
    if (element.isIndexed) {
        if (keys.front().operand.kind == PreparedOperand::Part ||
            !MakeQuick(keys.front().operand, element.key))
            return false;
        keys = keys.subspan(1);
    }
    if (keys.empty()) return true;
    if (keys.size() > 1 || keys.front().isIndex ||
        keys.front().operand.kind != PreparedOperand::Name)
        return false;
    element.name = &NameOf(keys.front().operand).value;
    return true;
}

bool PreparedExpression::MakeQuickSteps() {
    if (resultCount > MostQuickResults) return false;
    for (const PreparedStep& step : steps) {
        QuickStep quick{step.code, static_cast<uint8_t>(step.result), {}, {}};
        if (step.kind != PreparedStep::Infix || !MakeQuick(Operand(step, 0), quick.left) ||
            !MakeQuick(Operand(step, 1), quick.right))
            return false;
        quickSteps.push_back(quick);
    }
    return MakeQuick(result, quickResult);
}
