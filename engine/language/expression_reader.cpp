#include "engine/language/expression_reader.h"

#include <algorithm>
#include <vector>

#include "base/format.h"
#include "base/strings.h"
#include "engine/language/keywords.h"
#include "engine/language/lost_statements.h"
#include "engine/language/statement_code.h"
#include "values/engine_services.h"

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

// What stands behind a comma goes on with the statement, also on a line of its own.
OptionResult GoOnBehindComma(ScriptSource& source) {
    ScriptToken next = source.GetToken();
    next.beginsLine = false;
    source.PushBackToken(std::move(next));
    return OptionResult::Read;
}

// The word before it is an option by itself.
bool EndsWord(const ScriptToken& next) {
    return next.kind != ScriptToken::Delimiter || next.IsDelimiter(',') || next.IsDelimiter(';');
}

// Behind the parenthesis. A word by itself is a value there, also one that begins a statement
// elsewhere: `Caption(Quit)`, without its quotes, doesn't end FrameMaker.
OptionResult ReadNamedValue(ScriptSource& source, std::string_view name, ZymOptionList& options) {
    ScriptToken word = source.GetToken();
    if (word.kind != ScriptToken::Word || !source.PeekToken().IsDelimiter(')')) {
        source.PushBackToken(std::move(word));
        return ReadValue(source, name, options);
    }
    source.GetToken();
    options.Append(name, word.text);
    return OptionResult::Read;
}

OptionResult ReadWordOption(ScriptSource& source, ScriptToken word, ZymOptionList& options,
                            std::string_view stopAt) {
    int32_t keyword = StatementKeywordCode(word.text);
    if (keyword && !IsOptionName(source, keyword)) {
        source.PushBackToken(std::move(word));
        return OptionResult::NoMore;
    }
    const ScriptToken next = source.PeekToken();
    if (next.IsDelimiter('(')) {
        source.GetToken();
        return ReadNamedValue(source, word.text, options);
    }
    if (EndsWord(next)) {
        options.Append(PositionalOptionName, word.text);
        return OptionResult::Read;
    }
    source.PushBackToken(std::move(word));
    return ReadValue(source, PositionalOptionName, options, stopAt);
}

OptionResult ReadOption(ScriptSource& source, ZymOptionList& options,
                        std::string_view stopAt = {}) {
    ScriptToken token = source.GetToken();
    if (token.kind == ScriptToken::End || token.IsDelimiter(';')) return OptionResult::NoMore;
    if (token.IsDelimiter(',')) return GoOnBehindComma(source);
    if (token.kind == ScriptToken::Word)
        return ReadWordOption(source, std::move(token), options, stopAt);
    source.PushBackToken(std::move(token));
    return ReadValue(source, PositionalOptionName, options, stopAt);
}

// In a line of its own `vTotal = 0` is a default. But what reckons with a parameter or with itself,
// or sets one of the others or the result, is the first statement.
bool IsDefault(const ZymOptionList& head) {
    const ZymCommandOption& last = *head.last;
    const std::vector<ScriptToken> value = TokenizeExpression(last.value);
    const auto reckonsWith = [&](std::string_view name) {
        return std::ranges::any_of(value, [&](const ScriptToken& token) {
            return token.kind == ScriptToken::Word && EqualNoCase(token.text, name);
        });
    };
    const auto isStatementOf = [&](std::string_view name) {
        return reckonsWith(name) || EqualNoCase(last.name, name);
    };
    if (reckonsWith(last.name) || isStatementOf("Result")) return false;
    for (const ZymCommandOption* parameter = head.first; parameter != &last;
         parameter = parameter->next)
        if (isStatementOf(parameter->IsPositional() ? parameter->value : parameter->name))
            return false;
    return true;
}

// A head may go on in another line. But what can be no parameter there is the first statement, and
// a text belongs to a call.
OptionResult ReadParameter(ScriptSource& source, ZymOptionList& parameters, bool isFunction) {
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
    const std::string file(View(source.SourceName()));  // which may end with the token
    const auto missSemicolon = [&] {
        MissSemicolon(source, name.text, file.c_str(), name.position);
        return OptionResult::Failed;
    };
    const ScriptToken next = source.PeekToken();
    const bool hasDefault = next.IsDelimiter('=');
    const bool isName = (EndsWord(next) || next.IsDelimiter('(') || hasDefault) &&
                        name.text.find('.') == std::string::npos;
    if (name.beginsLine && !isName) return missSemicolon();
    if (!hasDefault) {
        source.PushBackToken(std::move(name));
        return ReadOption(source, parameters);
    }
    source.GetToken();
    const OptionResult result = ReadValue(source, name.text, parameters, ",");
    const bool isParameter = !name.beginsLine || source.PeekToken().IsDelimiter(',') ||
                             (isFunction && IsDefault(parameters));
    if (result != OptionResult::Read) return result;
    if (!isParameter) return missSemicolon();
    // Nobody could read a parameter of that name, and the first statement would be lost.
    if (name.beginsLine && engineServices.isReservedName(name.text))
        source.Warn(FormatText("%s stays as it is: write ; before it", name.text), name.position);
    return result;
}

template <class ReadOne>
bool ReadAll(ScriptSource& source, ZymOptionList& options, ReadOne readOne) {
    for (;;) {
        const ScriptToken first = source.PeekToken();
        const char* const includeFile = source.IncludeFile();
        const ZymCommandOption* const former = options.last;
        const OptionResult result = readOne();
        if (result != OptionResult::Read) return result == OptionResult::NoMore;
        ZymCommandOption* const option = options.last;
        const bool isLine = first.beginsLine && first.kind == ScriptToken::Word;
        if (option == former || !isLine || !option->IsPositional()) continue;
        option->line = first.position.line;
        option->column = first.position.column;
        option->includeFile = includeFile;
    }
}

}  // namespace

bool ReadOptions(ScriptSource& source, ZymOptionList& options, std::string_view stopAt) {
    return ReadAll(source, options, [&] { return ReadOption(source, options, stopAt); });
}

bool ReadParameters(ScriptSource& source, ZymOptionList& parameters, bool isFunction) {
    return ReadAll(source, parameters,
                   [&] { return ReadParameter(source, parameters, isFunction); });
}
