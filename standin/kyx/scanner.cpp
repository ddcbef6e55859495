#include "standin/kyx/scanner.h"

#include <charconv>

#include "standin/kyx/program.h"

namespace kyx {

namespace {

bool IsDigit(char16_t c) {
    return c >= '0' && c <= '9';
}
bool IsWordCharacter(char16_t c) {
    return IsDigit(c) || c == '_' || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}
bool IsLineEnd(char16_t c) {
    return c == '\n' || c == '\r';
}

std::string Shown(char16_t c) {
    if (c > ' ' && c < 127) return {static_cast<char>(c)};
    char code[16];
    std::snprintf(code, sizeof code, "U+%04X", c);
    return code;
}

}  // namespace

bool Scanner::SkipContinuedLine() {
    if (At() != '\\') return false;
    size_t end = 1;
    while (At(end) == ' ' || At(end) == '\t') ++end;
    if (!IsLineEnd(At(end)) || at_ + end >= text_.size()) return false;
    at_ += end + (At(end) == '\r' && At(end + 1) == '\n' ? 2 : 1);
    ++line_;
    return true;
}

void Scanner::SkipLongComment() {
    const int32_t begin = line_;
    for (at_ += 2; At() != '*' || At(1) != '/'; ++at_) {
        if (at_ >= text_.size()) throw SyntaxError(begin, "the comment has no end");
        if (At() == '\n') ++line_;
    }
    at_ += 2;
}

void Scanner::SkipBlanks() {
    while (at_ < text_.size()) {
        if (At() == ' ' || At() == '\t' || At() == '\f' || At() == u'\uFEFF')
            ++at_;
        else if (At() == '/' && At(1) == '/')
            while (at_ < text_.size() && !IsLineEnd(At())) ++at_;
        else if (At() == '/' && At(1) == '*')
            SkipLongComment();
        else if (!SkipContinuedLine())
            return;
    }
}

void Scanner::ScanNumber(Token& token) {
    std::string digits;
    while (IsDigit(At())) digits += static_cast<char>(text_[at_++]);
    token.kind = TokenKind::Integer;
    if (At() == '.' && IsDigit(At(1))) {
        token.kind = TokenKind::Number;
        do digits += static_cast<char>(text_[at_++]);
        while (IsDigit(At()));
    }
    if (IsWordCharacter(At())) throw SyntaxError(line_, "a letter follows the number " + digits);
    const char* end = digits.data() + digits.size();
    const auto result = token.kind == TokenKind::Integer
                            ? std::from_chars(digits.data(), end, token.integer)
                            : std::from_chars(digits.data(), end, token.number);
    if (result.ec != std::errc())
        throw SyntaxError(line_, "the number " + digits + " is too large");
}

// Either quote ends a string, whichever began it.
void Scanner::ScanString(Token& token) {
    token.kind = TokenKind::String;
    for (++at_; At() != '"' && At() != '\''; ++at_) {
        if (at_ >= text_.size() || IsLineEnd(At()))
            throw SyntaxError(token.line, "the string has no closing quote");
        if (At() == '\\') {
            const char16_t next = At(1);
            if (next == '"' || next == '\'' || next == '\\' || next == 'n') {
                token.text += next == 'n' ? u'\n' : next;
                ++at_;
                continue;
            }
        }
        token.text += At();
    }
    ++at_;
}

Token Scanner::Next() {
    SkipBlanks();
    Token token;
    token.line = line_;
    if (at_ >= text_.size()) return token;
    const char16_t c = At();
    if (IsLineEnd(c) || c == ';') {
        token.kind = TokenKind::Line;
        if (c == '\n' || (c == '\r' && At(1) != '\n')) ++line_;
        ++at_;
    } else if (IsDigit(c) || (c == '.' && IsDigit(At(1)))) {
        ScanNumber(token);
    } else if (IsWordCharacter(c)) {
        token.kind = TokenKind::Word;
        while (IsWordCharacter(At())) token.text += text_[at_++];
    } else if (c == '"' || c == '\'') {
        ScanString(token);
    } else if (std::u16string_view(u"!%&*+-/<=>|()[]{},.:").find(c) != std::u16string_view::npos) {
        token.kind = TokenKind::Sign;
        token.text = c;
        ++at_;
        if (At() == '=' && (c == '=' || c == '!' || c == '<' || c == '>'))
            token.text += text_[at_++];
    } else {
        throw SyntaxError(line_, "unexpected character " + Shown(c));
    }
    return token;
}

}  // namespace kyx
