/*
 * Cuts a text into tokens and notes where each one stands. NextToken first returns the tokens that
 * were put back, the last one first; otherwise one character decides which method reads the rest.
 * They all read through ReadChar, which evens out line ends and blanks and counts lines and
 * columns. A character that belongs to the next token goes back together with its place.
 */
#include "editor/catalogue/token_stream.h"

#include <utility>

const char* EditorToken::KindName(EditorToken::Kind kind) {
    switch (kind) {
        case EditorToken::Eos:
            return "Eos";
        case EditorToken::Eol:
            return "Eol";
        case EditorToken::Delimiter:
            return "Delimiter";
        case EditorToken::Character:
            return "Character";
        case EditorToken::String:
            return "String";
        case EditorToken::LineComment:
            return "Line Comment";
        case EditorToken::BlockComment:
            return "Block Comment";
        case EditorToken::WhiteSpace:
            return "White Space";
        case EditorToken::Directive:
            return "Directive";
        default:
            return "Unknown";
    }
}

// What was put back belongs to the old position and has to go. The quotes and delimiters that were
// set stay.
void GenTokenInputStream::Restart(int32_t line, int32_t column) {
    text_.Rewind();
    line_ = line;
    column_ = column;
    tokens_.clear();
    characters_.clear();
}

// ---- Characters ----

GenTokenInputStream::PlacedChar GenTokenInputStream::ReadChar() {
    // It carries its own place, so line_ and column_, which have already passed it, stay as they
    // are.
    if (!characters_.empty()) {
        PlacedChar last = characters_.back();
        characters_.pop_back();
        return last;
    }
    // The place is taken before counting: a line end stands in the line that it ends.
    PlacedChar read{text_.GetChar(), line_, column_++};
    if (read.character == '\r' || read.character == '\n') {
        if (read.character == '\r' && text_.PeekChar() == '\n') text_.GetChar();
        read.character = '\n';
        ++line_;
        column_ = 0;
    } else if (read.character > 0 && read.character < ' ') {
        // A tab, too, becomes one blank and counts as one column. The test for > 0 leaves the 0 of
        // the end alone, and the negative values that bytes above 127 have where char is signed.
        read.character = ' ';
    }
    return read;
}

bool GenTokenInputStream::TakeChar(char character) {
    PlacedChar next = ReadChar();
    if (next.character == character) return true;
    PushBackChar(next);
    return false;
}

// ---- Tokens ----

EditorToken GenTokenInputStream::NextToken() {
    EditorToken token;
    if (!tokens_.empty()) {
        token = std::move(tokens_.back());
        tokens_.pop_back();
        return token;
    }
    PlacedChar first = ReadChar();
    // One character long; the methods for longer tokens set the end anew.
    token.span = {first.line, first.column, first.line, first.column + 1};
    switch (first.character) {
        case '\0':
            token.kind = EditorToken::Eos;
            return token;
        case '\n':
            token.kind = EditorToken::Eol;
            return token;
        case ' ':
            ReadBlanks(token);
            return token;
    }
    // The order matters: '/' and '<' are delimiters by default, so comments and directives must be
    // tried before IsDelimiter.
    if (IsQuote(first.character)) {
        ReadString(token, first);
    } else if (first.character == '/' && TakeChar('/')) {
        ReadLineComment(token);
    } else if (first.character == '/' && TakeChar('*')) {
        ReadBlockComment(token);
    } else if (first.character == '<' && TakeChar('#')) {
        ReadDirective(token);
    } else if (IsDelimiter(first.character)) {
        token.kind = EditorToken::Delimiter;
        token.text = first.character;
    } else {
        ReadWord(token, first);
    }
    return token;
}

namespace {

// `behind` is 0 when the character no longer belongs to the token, and 1 when the token includes
// it. The string 'ab' from column 4 has its closing quote at column 7 and so ends at 8.
template <class Char>
void EndAt(EditorToken& token, const Char& character, int32_t behind = 0) {
    token.span.endLine = character.line;
    token.span.endColumn = character.column + behind;
}

}  // namespace

void GenTokenInputStream::ReadBlanks(EditorToken& token) {
    token.kind = EditorToken::WhiteSpace;
    PlacedChar next = ReadChar();
    while (next.character == ' ') next = ReadChar();
    EndAt(token, next);
    PushBackChar(next);
}

// A string ends with its line at the latest.
void GenTokenInputStream::ReadString(EditorToken& token, PlacedChar quote) {
    token.kind = EditorToken::String;
    PlacedChar next = ReadChar();
    while (next.character != quote.character && next.character && next.character != '\n') {
        token.text += next.character;
        next = ReadChar();
    }
    EndAt(token, next, 1);
    // A line end goes back and becomes an Eol token of its own.
    if (next.character != quote.character) PushBackChar(next);
    if (keepQuotes_) token.text = quote.character + token.text + quote.character;
}

// The line end goes with the comment: the next token begins on the following line, without an Eol
// between them.
void GenTokenInputStream::ReadLineComment(EditorToken& token) {
    token.kind = EditorToken::LineComment;
    PlacedChar next = ReadChar();
    while (next.character && next.character != '\n') next = ReadChar();
    EndAt(token, next, 1);
}

void GenTokenInputStream::ReadBlockComment(EditorToken& token) {
    token.kind = EditorToken::BlockComment;
    PlacedChar next = ReadChar();
    for (char before = 0; next.character && !(before == '*' && next.character == '/');) {
        before = next.character;
        next = ReadChar();
    }
    EndAt(token, next, 1);
}

// "<#abc>" gives the text "abc>". Without the '>' at its end, the directive was cut off by the end
// of its line or of the text.
void GenTokenInputStream::ReadDirective(EditorToken& token) {
    token.kind = EditorToken::Directive;
    PlacedChar next = ReadChar();
    while (next.character && next.character != '\n' && next.character != '>') {
        token.text += next.character;
        next = ReadChar();
    }
    if (next.character == '>') token.text += '>';
    EndAt(token, next, 1);
}

void GenTokenInputStream::ReadWord(EditorToken& token, PlacedChar first) {
    token.kind = EditorToken::Character;
    PlacedChar next = first;
    // The first character is taken untested, so a word is never empty and NextToken always moves
    // on.
    do {
        token.text += next.character;
        next = ReadChar();
    } while (next.character && next.character != ' ' && next.character != '\n' &&
             !IsQuote(next.character) && !IsDelimiter(next.character));
    EndAt(token, next);
    PushBackChar(next);
}
