#include "engine/language/expression_reader.h"

#include "base/format.h"
#include "engine/language/keywords.h"
#include "engine/language/statement_code.h"

namespace {

constexpr struct {
    char opening;
    char closing;
    const char* unmatched;  // null where an unmatched one ends the expression
    const char* mismatched;
} Brackets[] = {
    {'(', ')', nullptr, "Mismatched paren in expression-Matched to %c"},
    {'[', ']', "Right bracket without corresponding left bracket in expression",
     "Mismatched bracket in expression-Matched to %c"},
    {'{', '}', "Right brace without corresponding left brace in expression",
     "Mismatched brace in expression-Matched to %c"},
};

// What the text collected so far ends with.
enum class Ending { Operator, Operand, Bracket };

bool CanFollow(const ScriptToken& token, Ending ending) {
    if (!token.IsWordOrString()) return true;
    if (token.kind == ScriptToken::Word && IsStatementKeyword(token.text)) return false;
    if (ending == Ending::Bracket) return token.text[0] == '.';  // a member: f{x}.Name
    return ending == Ending::Operator;
}

void AppendToken(std::string& text, const ScriptToken& token) {
    // Side by side, "/" and "/" or "*" would begin a comment.
    bool looksLikeComment = text.ends_with('/') && (token.text[0] == '/' || token.text[0] == '*');
    if (looksLikeComment) text += ' ';
    text += token.text;
}

}  // namespace

std::optional<std::string> ScanExpression(ScriptSource& source, std::string_view stopAt) {
    std::string text;
    std::string open;
    Ending ending = Ending::Operator;
    for (;;) {
        ScriptToken token = source.GetToken();
        bool isStop = open.empty() && token.kind == ScriptToken::Delimiter &&
                      stopAt.find(token.text[0]) != stopAt.npos;
        if (isStop || token.kind == ScriptToken::End || token.IsDelimiter(';') ||
            !CanFollow(token, ending)) {
            source.PushBackToken(std::move(token));
            return text;
        }
        ending = token.IsWordOrString() ? Ending::Operand : Ending::Operator;
        for (const auto& bracket : Brackets) {
            if (token.IsDelimiter(bracket.opening)) open += bracket.opening;
            if (!token.IsDelimiter(bracket.closing)) continue;
            if (open.empty() && !bracket.unmatched) return text;
            if (open.empty() || open.back() != bracket.opening) {
                source.ReportCompileError(
                    CompileError::Syntax,
                    open.empty() ? bracket.unmatched : FormatText(bracket.mismatched, open.back()));
                return std::nullopt;
            }
            open.pop_back();
            ending = Ending::Bracket;
        }
        AppendToken(text, token);
    }
}

namespace {

enum class OptionResult { Read, NoMore, Failed };

OptionResult ReadValue(ScriptSource& source, std::string_view name, ZymOptionList& options,
                       std::string_view stopAt = {}) {
    std::optional<std::string> value = ScanExpression(source, stopAt);
    if (!value) return OptionResult::Failed;
    options.Append(name, *value);
    return OptionResult::Read;
}

// Three keywords name options as well: Begin(vFrom) End(vTo).
bool IsOptionName(const ScriptSource& source, int32_t keyword) {
    bool isBoth = keyword == StatementCode::End || keyword == StatementCode::Remove ||
                  keyword == StatementCode::Select;
    return isBoth && source.IsNextCharacter('(');
}

// The next statement begins with this token, though nothing ended the one at hand.
OptionResult MissSemicolon(ScriptSource& source, ScriptToken next) {
    source.PushBackToken(std::move(next));
    source.ReportCompileError(CompileError::Syntax,
                              FormatText("Expecting ; before %s", source.PeekToken().text));
    return OptionResult::Failed;
}

// What stands behind a comma goes on with the statement, also on a line of its own.
OptionResult GoOnBehindComma(ScriptSource& source) {
    ScriptToken next = source.GetToken();
    next.beginsLine = false;
    source.PushBackToken(std::move(next));
    return OptionResult::Read;
}

// A line such as `vCount = 2` is no option, but the next statement.
OptionResult ReadLine(ScriptSource& source, ZymOptionList& options) {
    ScriptToken first = source.PeekToken();
    std::optional<std::string> text = ScanExpression(source, "=");
    if (!text) return OptionResult::Failed;
    ScriptToken next = source.GetToken();
    const bool isEqualSign = next.IsDelimiter('=');
    const bool isComparison = std::string_view("<>!").find(text->back()) != std::string::npos ||
                              source.PeekToken().IsDelimiter('=');
    source.PushBackToken(std::move(next));
    if (isEqualSign && !isComparison) {
        first.text = std::move(*text);
        return MissSemicolon(source, std::move(first));
    }
    const std::optional<std::string> rest = isEqualSign ? ScanExpression(source) : "";
    if (!rest) return OptionResult::Failed;
    options.Append(PositionalOptionName, *text + *rest);
    return OptionResult::Read;
}

// The word before it is an option by itself.
bool EndsWord(const ScriptToken& next) {
    return next.kind != ScriptToken::Delimiter || next.IsDelimiter(',') || next.IsDelimiter(';');
}

OptionResult ReadWordOption(ScriptSource& source, ScriptToken word, ZymOptionList& options) {
    int32_t keyword = StatementKeywordCode(word.text);
    if (keyword && !IsOptionName(source, keyword)) {
        source.PushBackToken(std::move(word));
        return OptionResult::NoMore;
    }
    ScriptToken next = source.PeekToken();
    if (next.IsDelimiter('(')) {
        source.GetToken();
        return ReadValue(source, word.text, options);
    }
    if (!EndsWord(next)) {
        const bool beginsLine = word.beginsLine;
        source.PushBackToken(std::move(word));
        return beginsLine ? ReadLine(source, options)
                          : ReadValue(source, PositionalOptionName, options);
    }
    options.Append(PositionalOptionName, word.text);
    if (!next.IsDelimiter(',')) return OptionResult::Read;
    source.GetToken();
    return GoOnBehindComma(source);
}

OptionResult ReadOption(ScriptSource& source, ZymOptionList& options) {
    ScriptToken token = source.GetToken();
    if (token.kind == ScriptToken::End || token.IsDelimiter(';')) return OptionResult::NoMore;
    if (token.IsDelimiter(',')) return GoOnBehindComma(source);
    if (token.kind == ScriptToken::Word) return ReadWordOption(source, std::move(token), options);
    source.PushBackToken(std::move(token));
    return ReadValue(source, PositionalOptionName, options);
}

// A head may go on in another line. But what can be no parameter there is the first statement, and
// a text belongs to a call.
OptionResult ReadParameter(ScriptSource& source, ZymOptionList& parameters) {
    ScriptToken name = source.GetToken();
    if (name.kind == ScriptToken::String) {
        source.ReportCompileError(CompileError::Syntax,
                                  FormatText("Expecting a parameter, found %s", name.text));
        return OptionResult::Failed;
    }
    if (name.kind != ScriptToken::Word || IsStatementKeyword(name.text)) {
        source.PushBackToken(std::move(name));
        return ReadOption(source, parameters);
    }
    const ScriptToken next = source.PeekToken();
    const bool isName = EndsWord(next) || next.IsDelimiter('(');
    if (name.beginsLine && (!isName || name.text.find('.') != std::string::npos))
        return MissSemicolon(source, std::move(name));
    if (!next.IsDelimiter('=')) {
        source.PushBackToken(std::move(name));
        return ReadOption(source, parameters);
    }
    source.GetToken();
    return ReadValue(source, name.text, parameters, ",");
}

template <class ReadOne>
bool ReadAll(ReadOne readOne, ScriptSource& source, ZymOptionList& options) {
    OptionResult result;
    do {
        result = readOne(source, options);
    } while (result == OptionResult::Read);
    return result == OptionResult::NoMore;
}

// Notes each name that stands alone where a line begins.
template <class ReadOne>
auto Noting(ReadOne readOne, std::vector<ScriptToken>& lineNames) {
    return [=, &lineNames](ScriptSource& source, ZymOptionList& options) {
        ScriptToken first = source.PeekToken();
        const OptionResult result = readOne(source, options);
        if (result == OptionResult::Read && first.beginsLine && first.kind == ScriptToken::Word &&
            options.last->IsPositional() && options.last->value == first.text)
            lineNames.push_back(std::move(first));
        return result;
    };
}

}  // namespace

bool ReadOptions(ScriptSource& source, ZymOptionList& options) {
    return ReadAll(ReadOption, source, options);
}
bool ReadOptions(ScriptSource& source, ZymOptionList& options,
                 std::vector<ScriptToken>& lineNames) {
    // The first one may be what the statement is about.
    const OptionResult first = options.first ? OptionResult::Read : ReadOption(source, options);
    return first == OptionResult::Read ? ReadAll(Noting(ReadOption, lineNames), source, options)
                                       : first == OptionResult::NoMore;
}

bool ReadParameters(ScriptSource& source, ZymOptionList& parameters,
                    std::vector<ScriptToken>& lineNames) {
    return ReadAll(Noting(ReadParameter, lineNames), source, parameters);
}
