// From characters to words.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace kyx {

enum class TokenKind : uint8_t {
    End,   // of the text
    Line,  // of the statement: a line end or a semicolon
    Word,
    Integer,
    Number,
    String,
    Sign,  // one or two operator characters
};

struct Token {
    TokenKind kind = TokenKind::End;
    int32_t line = 1;
    std::u16string text;  // of a string without its quotes
    int64_t integer = 0;
    double number = 0;

    bool IsSign(std::u16string_view sign) const { return kind == TokenKind::Sign && text == sign; }
    bool IsWord(std::u16string_view word) const { return kind == TokenKind::Word && text == word; }
};

class Scanner {
  public:
    explicit Scanner(std::u16string_view text) : text_(text) {}
    Token Next();  // throws a SyntaxError

  private:
    char16_t At(size_t offset = 0) const {
        return at_ + offset < text_.size() ? text_[at_ + offset] : u'\0';
    }
    void SkipBlanks();
    void SkipLongComment();
    bool SkipContinuedLine();
    void ScanNumber(Token& token);
    void ScanString(Token& token);

    std::u16string_view text_;
    size_t at_ = 0;
    int32_t line_ = 1;
};

}  // namespace kyx
