#include "engine/language/expression_reader.h"

#include "base/format.h"
#include "engine/language/keywords.h"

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
    if (token.kind == TokenKind::Word && IsStatementKeyword(token.text)) return false;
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
        bool isStop = open.empty() && token.kind == TokenKind::Delimiter &&
                      stopAt.find(token.text[0]) != stopAt.npos;
        if (isStop || token.kind == TokenKind::End || token.IsDelimiter(';') ||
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
    bool isWhole =
        next.kind != TokenKind::Delimiter || next.IsDelimiter(',') || next.IsDelimiter(';');
    if (!isWhole) {
        source.PushBackToken(std::move(word));
        return ReadValue(source, PositionalOptionName, options);
    }
    if (next.IsDelimiter(',')) source.GetToken();
    options.Append(PositionalOptionName, word.text);
    return OptionResult::Read;
}

OptionResult ReadOption(ScriptSource& source, ZymOptionList& options) {
    ScriptToken token = source.GetToken();
    if (token.kind == TokenKind::End || token.IsDelimiter(';')) return OptionResult::NoMore;
    if (token.IsDelimiter(',')) return OptionResult::Read;
    if (token.kind == TokenKind::Word) return ReadWordOption(source, std::move(token), options);
    source.PushBackToken(std::move(token));
    return ReadValue(source, PositionalOptionName, options);
}

OptionResult ReadParameter(ScriptSource& source, ZymOptionList& parameters) {
    ScriptToken name = source.GetToken();
    bool hasDefault = name.kind == TokenKind::Word && !IsStatementKeyword(name.text) &&
                      source.PeekToken().IsDelimiter('=');
    if (!hasDefault) {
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

}  // namespace

bool ReadOptions(ScriptSource& source, ZymOptionList& options) {
    return ReadAll(ReadOption, source, options);
}

bool ReadParameters(ScriptSource& source, ZymOptionList& parameters) {
    return ReadAll(ReadParameter, source, parameters);
}
