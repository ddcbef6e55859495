// The walk that gives every character its style. A run is a stretch of one style; the walk knows
// the style of the run that it is in, and what may end it.
#include <algorithm>

#include "base/ascii_case.h"
#include "base/numbers.h"
#include "editor/lexers/characters.h"
#include "editor/lexers/host_names.h"
#include "editor/lexers/lexer.h"

namespace {

bool IsOneOf(char character, std::string_view set) {
    return character && set.find(character) != std::string_view::npos;
}

class Colouring {
  public:
    Colouring(const LexerRules& rules, const LexerSettings& settings, std::string_view text,
              uint8_t styleBefore, const LexedDocument* document)
        : rules_(rules), settings_(settings), text_(text), document_(document) {
        // A string that wasn't closed ends with its line.
        run_ = styleBefore == ScriptStyle::OpenString ? ScriptStyle::Default : styleBefore;
    }

    std::string Colour() {
        while (at_ < text_.size()) {
            if (PassContinuedLineEnd()) continue;
            ContinueRun();
            if (run_ == ScriptStyle::Default) BeginRun();
            PassCharacter();
        }
        EndRunAs(run_ == ScriptStyle::Identifier ? StyleOfWord() : run_, run_);
        return std::move(styles_);
    }

  private:
    // Beyond both ends stands a character that belongs to nothing.
    char Char(ptrdiff_t offset = 0) const {
        size_t index = at_ + offset;
        return index < text_.size() ? text_[index] : '\0';
    }
    bool Follows(std::string_view text) const { return text_.substr(at_).starts_with(text); }
    bool IsQuote(char character) const { return IsOneOf(character, rules_.quotes); }

    void PassCharacter() {
        bool pair = document_ && document_->IsLeadByte(static_cast<uint8_t>(Char()));
        at_ = std::min(at_ + (pair ? 2 : 1), text_.size());
    }

    // Gives a style to the run up to here; another one begins.
    void EndRunAs(uint8_t style, uint8_t next = ScriptStyle::Default) {
        styles_.resize(at_, static_cast<char>(style));
        run_ = next;
    }
    void EndRun() { EndRunAs(run_); }
    void EndRunBehind(size_t length, uint8_t style) {
        at_ += length;
        EndRunAs(style);
    }

    // What follows a backslash at the end of a line still belongs to it. Words end with their line,
    // since a pane may have the next one styled alone.
    bool PassContinuedLineEnd() {
        bool inWord = run_ == ScriptStyle::Identifier || run_ == ScriptStyle::DocKeyword;
        if (!rules_.hasEscapes || Char() != '\\' || !IsLineEnd(Char(1)) || inWord) return false;
        at_ += Char(1) == '\r' && Char(2) == '\n' ? 3 : 2;
        // If the string isn't closed, only its last line is marked.
        if (run_ == ScriptStyle::String) EndRunAs(run_, run_);
        return true;
    }

    void ContinueRun();
    void ContinueDocComment();
    void ContinueDocKeyword();
    void ContinueString();
    void BeginRun();
    void BeginComment();
    bool EndsDirective() const;
    bool IsFirstOnLine() const;

    std::string Word() const {
        std::string_view word =
            text_.substr(styles_.size(), std::min(at_ - styles_.size(), LongestWord));
        return rules_.wordsMindCase ? std::string(word) : AsciiLower(word);
    }
    uint8_t StyleOfWord() const;

    const LexerRules& rules_;
    const LexerSettings& settings_;
    std::string_view text_;
    const LexedDocument* document_;
    size_t at_ = 0;
    uint8_t run_;
    std::string styles_;  // as long as the runs that have ended
};

uint8_t Colouring::StyleOfWord() const {
    std::string word = Word();
    for (size_t list = 0; list < rules_.keywordStyles.size(); ++list) {
        if (rules_.keywordStyles[list] && settings_.keywords[list].Contains(word)) {
            return rules_.keywordStyles[list];
        }
    }
    uint32_t categories = 0;
    FindHostConstant(word.c_str(), categories);
    for (const CategoryStyle& row : rules_.categoryStyles) {
        if (categories & row.categories) return row.style;
    }
    return ScriptStyle::Identifier;
}

void Colouring::ContinueRun() {
    char character = Char();
    bool inWord = IsLetter(character) || IsDigit(character) || character == '_';
    switch (run_) {
        case ScriptStyle::Operator:
            return EndRun();
        case ScriptStyle::Number:
            if (!inWord && character != '.') EndRun();
            return;
        case ScriptStyle::Identifier:
            if (!inWord) EndRunAs(StyleOfWord());
            return;
        case ScriptStyle::Directive:
            if (EndsDirective()) EndRun();
            return;
        case ScriptStyle::BlockComment:
            if (Follows("*/")) EndRunBehind(2, run_);
            return;
        case ScriptStyle::LineComment:
        case ScriptStyle::DocLineComment:
            if (IsLineEnd(character)) EndRun();
            return;
        case ScriptStyle::DocComment:
            return ContinueDocComment();
        case ScriptStyle::DocKeyword:
            return ContinueDocKeyword();
        case ScriptStyle::String:
            return ContinueString();
        default:
            return EndRun();
    }
}

bool Colouring::EndsDirective() const {
    if (settings_.directiveEndsAtBlank) return IsBlank(Char());
    return IsLineEnd(Char()) || Follows("/*") || Follows("//");
}

void Colouring::ContinueDocComment() {
    if (Follows("*/")) return EndRunBehind(2, run_);
    if (Char() != '@' && Char() != '\\') return;
    bool begins = at_ == 0 || IsBlank(Char(-1)) || Char(-1) == '*';
    if (begins && !IsBlank(Char(1))) EndRunAs(run_, ScriptStyle::DocKeyword);
}

void Colouring::ContinueDocKeyword() {
    if (Follows("*/")) return EndRunBehind(2, ScriptStyle::UnknownDocKeyword);
    char character = Char();
    if (character >= 'a' && character <= 'z') return;
    if (IsOneOf(character, "$@\\&<>#{}[]")) return;
    std::string keyword = Word();
    keyword.erase(0, 1);
    bool known = IsBlank(character) && settings_.keywords[2].Contains(keyword);
    EndRunAs(known ? ScriptStyle::DocKeyword : ScriptStyle::UnknownDocKeyword,
             ScriptStyle::DocComment);
}

void Colouring::ContinueString() {
    char character = Char();
    if (rules_.hasEscapes && character == '\\' && (IsQuote(Char(1)) || Char(1) == '\\')) {
        ++at_;
    } else if (IsQuote(character)) {
        EndRunBehind(1, run_);
    } else if (IsLineEnd(character)) {
        EndRunBehind(Follows("\r\n") ? 2 : 1, ScriptStyle::OpenString);
    }
}

void Colouring::BeginRun() {
    char character = Char();
    uint8_t run = ScriptStyle::Default;
    if (IsDigit(character) || (character == '.' && IsDigit(Char(1)))) {
        run = ScriptStyle::Number;
    } else if (IsLetter(character) || character == '_' || character == '@') {
        run = ScriptStyle::Identifier;
    } else if (Follows("/*") || Follows("//")) {
        return BeginComment();
    } else if (IsQuote(character)) {
        run = ScriptStyle::String;
    } else if (Follows("<#") && IsFirstOnLine()) {
        run = ScriptStyle::Directive;
    } else if (IsOneOf(character, "!%&()*+,-./:;<=>?[]^{|}~")) {
        run = ScriptStyle::Operator;
    }
    if (run != ScriptStyle::Default) EndRunAs(ScriptStyle::Default, run);
}

void Colouring::BeginComment() {
    if (Follows("//")) {
        bool documents = (Follows("///") && Char(3) != '/') || Follows("//!");
        return EndRunAs(ScriptStyle::Default,
                        documents ? ScriptStyle::DocLineComment : ScriptStyle::LineComment);
    }
    bool documents = Follows("/**") || Follows("/*!");
    EndRunAs(ScriptStyle::Default, documents ? ScriptStyle::DocComment : ScriptStyle::BlockComment);
    ++at_;  // so that "/*/" doesn't close it
}

bool Colouring::IsFirstOnLine() const {
    size_t before = at_;
    while (before > 0 && IsBlank(text_[before - 1]) && !IsLineEnd(text_[before - 1])) --before;
    return before == 0 || IsLineEnd(text_[before - 1]);
}

}  // namespace

std::string ColourText(const LexerRules& rules, const LexerSettings& settings,
                       std::string_view text, uint8_t styleBefore, const LexedDocument* document) {
    return Colouring(rules, settings, text, styleBefore, document).Colour();
}
