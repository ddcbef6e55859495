// Cuts script text into words, strings, delimiters and line breaks, without the comments.
//
// Two readers use it. The compiler reads files and keeps a dotted name in one piece; the evaluator
// reads expressions and needs the dots apart (`SetSplitDots`). It knows no keywords but AND, OR and
// NOT, which come out as the delimiters "&", "|" and "!".
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/streams.h"

struct SourcePosition {
    int32_t line = 1;
    int32_t column = 1;
};

struct ScriptToken {
    enum Kind {
        End,
        Word,    // names, numbers, dotted names
        String,  // between single quotes
        Delimiter,
        NewLine
    };

    Kind kind = End;
    std::string text;
    SourcePosition position;
    bool beginsLine = false;
    bool hasTab = false;  // a text in which somebody typed one

    bool IsDelimiter(char character) const { return kind == Delimiter && text[0] == character; }
    bool IsWordOrString() const { return kind == Word || kind == String; }
};

class ScriptTokenScanner {
  public:
    explicit ScriptTokenScanner(InputTextStream* stream) : stream_(stream) {}

    // Strings keep their quotes; one that a line break ended gets its closing quote.
    void SetKeepQuotes(bool keep) { keepQuotes_ = keep; }
    void SetSplitDots(bool split) { splitDots_ = split; }

    ScriptToken NextToken();
    // What was pushed last comes out first, before anything new.
    void PushBackToken(ScriptToken token) { pushedTokens_.push_back(std::move(token)); }

    // Directly behind the last token, without blanks or comments between them.
    bool IsNextCharacter(char character) const {
        return pushedTokens_.empty() && stream_->PeekByte() == character;
    }

    const char* SourceName() const { return stream_ ? stream_->Name() : ""; }
    InputTextStream* Stream() const { return stream_; }
    // Where the next character stands.
    SourcePosition Position() const { return position_; }
    // Goes on with another source. What was pushed back stays.
    void SwitchTo(InputTextStream* stream, SourcePosition position);

  private:
    ScriptToken ReadToken();
    char ReadChar();
    bool SkipComment();
    ScriptToken ReadString(SourcePosition start);
    std::string ReadWord();
    ScriptToken SplitAtDots(const std::string& word, SourcePosition position);

    InputTextStream* stream_;
    bool keepQuotes_ = false;
    bool splitDots_ = false;
    SourcePosition position_;
    int32_t lastLine_ = 0;  // where a token was read
    std::vector<ScriptToken> pushedTokens_;
};

// The tokens of an expression, with its dots apart and its strings without quotes.
std::vector<ScriptToken> TokenizeExpression(std::string_view text);
