#include "engine/language/token_scanner.h"

#include <algorithm>
#include <array>

#include "base/numbers.h"
#include "base/strings.h"
#include "base/text.h"
#include "base/utilities.h"

namespace {

enum class CharClass : uint8_t { Ordinary, End, LineBreak, Blank, Quote, Delimiter };

constexpr auto CharClasses = [] {
    std::array<CharClass, 256> classes{};
    for (int character = 1; character <= ' '; ++character) classes[character] = CharClass::Blank;
    for (char character : std::string_view("@<>,;#%&*()+=-|?/:!~{}[]^")) {
        classes[static_cast<uint8_t>(character)] = CharClass::Delimiter;
    }
    classes[0] = CharClass::End;
    classes['\r'] = classes['\n'] = CharClass::LineBreak;
    classes['\''] = CharClass::Quote;
    return classes;
}();

CharClass ClassOf(uint8_t character) {
    return CharClasses[character];
}

// The delimiter that stands for a word operator; 0 for any other word.
char WordOperator(const std::string& word) {
    if (StrEqualNoCase(word.c_str(), "AND")) return '&';
    if (StrEqualNoCase(word.c_str(), "OR")) return '|';
    if (StrEqualNoCase(word.c_str(), "NOT")) return '!';
    return 0;
}

// Does a dot between these belong to a number? It does in 12.5, .5in and 12.in.
bool IsDecimalPoint(std::string_view before, std::string_view after) {
    if (!std::all_of(before.begin(), before.end(), IsDigit)) return false;
    if (!after.empty() && IsDigit(after[0])) return true;
    return !before.empty() && (after.empty() || HasUnitSuffix(after));
}

}  // namespace

// Takes the next character; a line break of any form comes as a line feed.
char ScriptTokenScanner::ReadChar() {
    uint8_t character = stream_->ReadByte();
    if (ClassOf(character) != CharClass::LineBreak) {
        ++position_.column;
        return static_cast<char>(character);
    }
    if (character == '\r' && stream_->PeekByte() == '\n') stream_->ReadByte();
    ++position_.line;
    position_.column = 1;
    return '\n';
}

// Called behind a "/". A line comment takes its line break with it.
bool ScriptTokenScanner::SkipComment() {
    uint8_t opener = stream_->PeekByte();
    if (opener != '/' && opener != '*') return false;
    ReadChar();
    while (stream_->PeekByte()) {
        char character = ReadChar();
        if (opener == '/' && character == '\n') break;
        if (opener == '*' && character == '*' && stream_->PeekByte() == '/') {
            ReadChar();
            break;
        }
    }
    return true;
}

// Any blank counts as a space.
ScriptToken ScriptTokenScanner::ReadString(SourcePosition start) {
    std::string text;
    bool hasTab = false;
    ReadChar();
    for (;;) {
        CharClass next = ClassOf(stream_->PeekByte());
        if (next == CharClass::End || next == CharClass::LineBreak) break;
        char character = ReadChar();
        if (next == CharClass::Quote) break;
        text += next == CharClass::Blank ? ' ' : character;
        hasTab |= character == '\t';
    }
    return {.kind = ScriptToken::String,
            .text = keepQuotes_ ? "'" + text + "'" : text,
            .position = start,
            .hasTab = hasTab};
}

std::string ScriptTokenScanner::ReadWord() {
    std::string text;
    while (ClassOf(stream_->PeekByte()) == CharClass::Ordinary) {
        text += ReadChar();
        // The second byte of a character can look like a bracket.
        const char pair[] = {text.back(), static_cast<char>(stream_->PeekByte())};
        if (IsPairAt({pair, 2}, 0)) text += ReadChar();
    }
    return text;
}

ScriptToken ScriptTokenScanner::NextToken() {
    if (!pushedTokens_.empty()) {
        ScriptToken token = std::move(pushedTokens_.back());
        pushedTokens_.pop_back();
        return token;
    }
    ScriptToken token = ReadToken();
    token.beginsLine = token.position.line != lastLine_;
    lastLine_ = token.position.line;
    return token;
}

ScriptToken ScriptTokenScanner::ReadToken() {
    for (;;) {
        SourcePosition start = position_;
        switch (ClassOf(stream_->PeekByte())) {
            case CharClass::End:
                return {ScriptToken::End, "", start};
            case CharClass::Blank:
                ReadChar();
                break;
            case CharClass::LineBreak:
                return {ScriptToken::NewLine, {ReadChar()}, start};
            case CharClass::Quote:
                return ReadString(start);
            case CharClass::Delimiter: {
                char character = ReadChar();
                if (character == '/' && SkipComment()) break;
                return {ScriptToken::Delimiter, {character}, start};
            }
            case CharClass::Ordinary: {
                std::string word = ReadWord();
                if (splitDots_ && word.find('.') != word.npos) return SplitAtDots(word, start);
                if (char symbol = WordOperator(word))
                    return {ScriptToken::Delimiter, {symbol}, start};
                return {ScriptToken::Word, std::move(word), start};
            }
        }
    }
}

// vDoc.Name becomes a word, a dot and a word. The first token is the answer, the others wait.
ScriptToken ScriptTokenScanner::SplitAtDots(const std::string& word, SourcePosition position) {
    std::vector<ScriptToken> tokens;
    auto add = [&](ScriptToken::Kind kind, std::string_view text) {
        if (text.empty()) return;
        auto offset = static_cast<int32_t>(text.data() - word.data());
        tokens.push_back({kind, std::string(text), {position.line, position.column + offset}});
    };
    std::string_view rest = word;
    while (!rest.empty()) {
        size_t dot = rest.find('.');
        if (dot == rest.npos) {
            add(ScriptToken::Word, rest);
            break;
        }
        size_t end = std::min(rest.find('.', dot + 1), rest.size());
        if (IsDecimalPoint(rest.substr(0, dot), rest.substr(dot + 1, end - dot - 1))) {
            add(ScriptToken::Word, rest.substr(0, end));
            dot = end;
        } else {
            add(ScriptToken::Word, rest.substr(0, dot));
        }
        if (dot == rest.size()) break;
        add(ScriptToken::Delimiter, rest.substr(dot, 1));
        rest.remove_prefix(dot + 1);
    }
    pushedTokens_.insert(pushedTokens_.end(), std::make_move_iterator(tokens.rbegin()),
                         std::make_move_iterator(tokens.rend()));
    return NextToken();
}

void ScriptTokenScanner::SwitchTo(InputTextStream* stream, SourcePosition position) {
    stream_ = stream;
    position_ = position;
    lastLine_ = 0;
}

std::vector<ScriptToken> TokenizeExpression(std::string_view text) {
    MemBufInputTextStream stream;
    if (stream.Open(text.data(), text.size(),
                    static_cast<uint32_t>(std::min<size_t>(text.size(), 4096)) + 1))
        throw std::bad_alloc();
    ScriptTokenScanner scanner(&stream);
    scanner.SetSplitDots(true);
    std::vector<ScriptToken> tokens;
    for (;;) {
        ScriptToken token = scanner.NextToken();
        if (token.kind == ScriptToken::End) return tokens;
        tokens.push_back(std::move(token));
    }
}
