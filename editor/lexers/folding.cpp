// The levels of lines, from the styles that the colouring gave them: keywords begin and end blocks,
// and so do comments, when they shall.
#include <algorithm>

#include "base/ascii_case.h"
#include "base/numbers.h"
#include "editor/lexers/characters.h"
#include "editor/lexers/lexer.h"

namespace {

bool IsStreamComment(uint8_t style) {
    return style == ScriptStyle::BlockComment || style == ScriptStyle::DocComment ||
           style == ScriptStyle::DocKeyword || style == ScriptStyle::UnknownDocKeyword;
}

// A line's level depends on what happens before its end, so the walk keeps two depths: lineLevel_
// as the line began and level_ as it changes. EndLine joins them into one word and carries level_
// over to the next line.
class Folding {
  public:
    Folding(const LexerRules& rules, const LexerSettings& settings, std::string_view text,
            std::string_view styles, uint8_t styleBefore, int level)
        : rules_(rules),
          settings_(settings),
          text_(text),
          styles_(styles),
          styleBefore_(styleBefore),
          lineLevel_(level),
          level_(level) {}

    std::vector<int> Fold() {
        for (size_t at = 0; at < text_.size(); ++at) {
            if (settings_.foldComments) FoldComment(at);
            // A keyword counts once, at its first character, where the style changes to Keyword.
            if (Style(at) == ScriptStyle::Keyword && Style(at - 1) != ScriptStyle::Keyword) {
                FoldKeyword(at);
            }
            if (!IsBlank(text_[at])) blank_ = false;
            if (IsEndOfLine(at)) EndLine();
        }
        // The last line of a text has no end.
        if (text_.empty() || !IsLineEnd(text_.back())) EndLine();
        return std::move(levels_);
    }

  private:
    enum class Event { None, Opened, Closed, Else };

    uint8_t Style(size_t at) const {
        // At the first character `at - 1` wraps round to npos, so the style from above the range
        // answers. A comment that began higher up is thus not opened a second time.
        if (at == std::string_view::npos) return styleBefore_;
        return at < styles_.size() ? static_cast<uint8_t>(styles_[at]) : ScriptStyle::Default;
    }
    bool IsEndOfLine(size_t at) const {
        // In "\r\n" the "\n" ends the line, so the pair counts once; a "\r" alone ends it as well.
        return text_[at] == '\n' || (text_[at] == '\r' && !text_.substr(at + 1).starts_with('\n'));
    }
    void Raise() { level_ = std::min(level_ + 1, FoldLevel::Mask); }
    void Open() {
        Raise();
        event_ = Event::Opened;
    }
    void Close() {
        level_ = std::max(level_ - 1, 0);
        event_ = Event::Closed;
    }

    void FoldComment(size_t at);
    void FoldKeyword(size_t at);
    void EndLine();

    const LexerRules& rules_;
    const LexerSettings& settings_;
    std::string_view text_, styles_;
    uint8_t styleBefore_;
    int lineLevel_, level_;  // at the line's start, and here
    // The last event of a line wins over earlier ones.
    Event event_ = Event::None;
    bool blank_ = true;
    std::vector<int> levels_;
};

void Folding::FoldComment(size_t at) {
    if (IsStreamComment(Style(at))) {
        if (!IsStreamComment(Style(at - 1))) {
            Raise();
        } else if (!IsStreamComment(Style(at + 1)) && !IsEndOfLine(at)) {
            // Behind the text Style answers Default, so a comment that goes on below the range
            // would seem to end at its final line end. The test for a line end above keeps the
            // level raised for the next range.
            Close();
        }
    } else if (Style(at) == ScriptStyle::LineComment) {
        if (text_.substr(at).starts_with("//{")) Raise();
        if (text_.substr(at).starts_with("//}")) Close();
    }
}

void Folding::FoldKeyword(size_t at) {
    size_t end = at + 1;
    while (end < text_.size() && (IsLetter(text_[end]) || IsDigit(text_[end]))) ++end;
    std::string word(text_.substr(at, std::min(end - at, LongestWord)));
    if (!rules_.wordsMindCase) word = AsciiLower(word);

    auto isIn = [&](std::span<const std::string_view> words) {
        return std::find(words.begin(), words.end(), word) != words.end();
    };
    if (settings_.foldAtElse && (word == "else" || word == "elseif")) {
        // The level stays as it is, since the block goes on; EndLine merely sets this line one
        // level further out.
        event_ = Event::Else;
    } else if (isIn(rules_.blockBegins)) {
        Open();
    } else if (isIn(rules_.blockEnds)) {
        Close();
    }
}

void Folding::EndLine() {
    int own = lineLevel_;
    // A closing line takes the level after the closing, which puts it level with the line that
    // opened the block. An "else" inside a block at 0x401 gets 0x400 and becomes a header itself,
    // as 0x400 < 0x401.
    if (event_ == Event::Closed) own = level_;
    if (event_ == Event::Else) own = std::max(level_ - 1, 0);
    // The shift binds before the "|". A line that opens a block at 0x400 gives 0x400 | 0x401 << 16
    // = 0x04010400, and with Header 0x04012400.
    int word = own | level_ << 16;
    if (settings_.foldCompact && blank_) word |= FoldLevel::Blank;
    if (own < level_) word |= FoldLevel::Header;
    levels_.push_back(word);
    lineLevel_ = level_;
    event_ = Event::None;
    blank_ = true;
}

}  // namespace

std::vector<int> FoldText(const LexerRules& rules, const LexerSettings& settings,
                          std::string_view text, std::string_view styles, uint8_t styleBefore,
                          int level) {
    return Folding(rules, settings, text, styles, styleBefore, level).Fold();
}
