#include "standin/framemaker/documents/boolean_expression.h"

#include "base/strings.h"

namespace framemaker {

namespace {

// or < and < not. Every term is asked for, also when the answer stands already, so that a wrong
// expression is told whatever the text is like.
class Evaluation {
  public:
    Evaluation(std::string_view text, const std::function<bool(const BooleanTerm&)>& isTrue)
        : rest_(text), isTrue_(isTrue) {}

    std::optional<bool> Run() {
        const bool result = Or();
        SkipBlanks();
        return hasFailed_ || !rest_.empty() ? std::nullopt : std::optional(result);
    }

  private:
    void SkipBlanks() {
        rest_.remove_prefix(std::min(rest_.find_first_not_of(" \t\n"), rest_.size()));
    }
    bool Take(std::string_view word) {
        SkipBlanks();
        if (!EqualNoCase(rest_.substr(0, word.size()), word)) return false;
        const bool isWord = word != "(" && word != ")" && word != "=";
        const std::string_view behind = rest_.substr(word.size());
        if (isWord && !behind.empty() &&
            std::string_view(" \t\n(\"").find(behind[0]) == behind.npos)
            return false;
        rest_ = behind;
        return true;
    }

    bool Or() {
        bool result = And();
        while (Take("or")) result = And() || result;
        return result;
    }
    bool And() {
        bool result = Not();
        while (Take("and")) result = Not() && result;
        return result;
    }
    bool Not() {
        constexpr int deepest = 1000;
        if (++depth_ > deepest) hasFailed_ = true;
        if (hasFailed_) return false;
        bool result = false;
        if (Take("not")) {
            result = !Not();
        } else if (Take("(")) {
            result = Or();
            hasFailed_ = hasFailed_ || !Take(")");
        } else {
            result = Term();
        }
        --depth_;
        return result;
    }
    bool Term() {
        BooleanTerm term{.name = Name(), .value = {}};
        if (Take("=")) {
            SkipBlanks();
            hasFailed_ = hasFailed_ || rest_.empty() || rest_.starts_with(')');
            term.value = Name();
        }
        hasFailed_ = hasFailed_ || term.name.empty();
        return !hasFailed_ && isTrue_(term);
    }
    std::string Name() {
        SkipBlanks();
        const bool isQuoted = rest_.starts_with('"');
        if (isQuoted) rest_.remove_prefix(1);
        const size_t end = rest_.find_first_of(isQuoted ? "\"" : " \t\n()=\"");
        const std::string name(rest_.substr(0, end));
        if (isQuoted && end == rest_.npos) hasFailed_ = true;
        rest_.remove_prefix(end == rest_.npos ? rest_.size() : end + isQuoted);
        return name;
    }

    std::string_view rest_;
    const std::function<bool(const BooleanTerm&)>& isTrue_;
    bool hasFailed_ = false;
    int depth_ = 0;
};

}  // namespace

std::optional<bool> Evaluate(std::string_view expression,
                             const std::function<bool(const BooleanTerm&)>& isTrue) {
    return Evaluation(expression, isTrue).Run();
}

}  // namespace framemaker
