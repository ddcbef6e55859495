// Splits a text into words, delimiters, strings, comments, directives, blanks and line ends, and
// tells where each one stands. Tokens can be put back.
//
// It sees a script as its writer does. The engine's own scanner, which drops what only a reader
// needs, is engine/language/token_scanner.h.
#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "editor/catalogue/text_stream.h"

// Lines and columns count from 0, and the end is the place behind the last character. -1: unknown.
struct TokenSpan {
    int32_t startLine = -1, startColumn = -1;
    int32_t endLine = -1, endColumn = -1;
};

struct EditorToken {
    enum Kind {
        Unknown = 1,
        Eos,  // end of the text
        Eol,
        Delimiter,
        Character,  // a word
        String,
        LineComment,
        BlockComment,
        WhiteSpace,
        Directive,  // <#...>
    };
    static const char* KindName(Kind kind);

    Kind kind = Unknown;
    // Only delimiters, words, strings and directives have one.
    std::string text;
    TokenSpan span;

    bool IsDelimiter(char character) const { return kind == Delimiter && text[0] == character; }
};

class GenTokenInputStream {
  public:
    // The text's first character stands at the given place.
    explicit GenTokenInputStream(GenInputTextStream& text, int32_t line = 0, int32_t column = 0)
        : text_(text), line_(line), column_(column) {}
    // From the text's beginning.
    void Restart(int32_t line = 0, int32_t column = 0);

    void SetQuotes(std::string characters) { quotes_ = std::move(characters); }
    void SetDelimiters(std::string characters) { delimiters_ = std::move(characters); }
    // Strings come with their quotes then; a missing one is added.
    void KeepQuotes() { keepQuotes_ = true; }
    EditorToken NextToken();
    void PushBackToken(EditorToken token) { tokens_.push_back(std::move(token)); }

  private:
    struct PlacedChar {
        char character;  // 0 behind the end, '\n' for every line end, ' ' for every blank
        int32_t line, column;
    };
    PlacedChar ReadChar();
    void PushBackChar(PlacedChar character) { characters_.push_back(character); }
    bool TakeChar(char character);

    void ReadString(EditorToken& token, PlacedChar quote);
    void ReadLineComment(EditorToken& token);
    void ReadBlockComment(EditorToken& token);
    void ReadDirective(EditorToken& token);
    void ReadWord(EditorToken& token, PlacedChar first);
    void ReadBlanks(EditorToken& token);

    bool IsQuote(char character) const { return quotes_.find(character) != quotes_.npos; }
    bool IsDelimiter(char character) const {
        return delimiters_.find(character) != delimiters_.npos;
    }

    GenInputTextStream& text_;
    int32_t line_, column_;
    std::string quotes_ = "'", delimiters_ = "<>,;#%&*()+=-|?/:!";
    bool keepQuotes_ = false;
    std::vector<EditorToken> tokens_;
    std::vector<PlacedChar> characters_;
};
