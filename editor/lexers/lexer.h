// Colours scripts and finds the blocks that can be folded.
//
// Two languages share one walk over the text: a `LexerRules` says what differs. The editing
// component asks its container for styles ("notification 2000"), so nothing here knows it: a pane,
// a test or anything else with text and styles serves as `LexedDocument`.
//
// A word is coloured by the keyword lists of the property files first, then by what it names
// (host_names.h).
#pragma once

#include <array>
#include <cstdint>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace ScriptStyle {
inline constexpr uint8_t Default = 0;
inline constexpr uint8_t BlockComment = 1;
inline constexpr uint8_t LineComment = 2;
inline constexpr uint8_t DocComment = 3;  // /** or /*!
inline constexpr uint8_t Number = 4;
inline constexpr uint8_t String = 5;
inline constexpr uint8_t Keyword = 6;  // the blocks that fold begin and end with these
inline constexpr uint8_t Operator = 10;
inline constexpr uint8_t Identifier = 11;
inline constexpr uint8_t OpenString = 12;  // not closed on its line
inline constexpr uint8_t Directive = 13;
inline constexpr uint8_t DocLineComment = 25;  // /// or //!
inline constexpr uint8_t DocKeyword = 26;
inline constexpr uint8_t UnknownDocKeyword = 27;
}  // namespace ScriptStyle

// The levels of lines, as the editing component keeps them: a line's own level in the low half, the
// level of the next line in the high half.
namespace FoldLevel {
inline constexpr int Base = 0x400;
inline constexpr int Mask = 0xFFF;
inline constexpr int Blank = 0x1000;
inline constexpr int Header = 0x2000;
}  // namespace FoldLevel

// Words parted by white space.
class WordList {
  public:
    WordList() = default;
    explicit WordList(std::string_view text);
    bool Contains(std::string_view word) const { return words_.contains(word); }

  private:
    std::set<std::string, std::less<>> words_;
};

struct LexerSettings {
    std::array<WordList, 4> keywords;   // the third also holds the keywords of comments
    bool directiveEndsAtBlank = false;  // "styling.within.preprocessor"
    bool fold = false;
    bool foldComments = false;
    bool foldCompact = true;  // blank lines fold with the block above
    bool foldAtElse = false;
};

struct CategoryStyle {
    uint32_t categories;  // any of these
    uint8_t style;
};

struct LexerRules {
    std::string_view language;
    bool wordsMindCase;
    std::string_view quotes;  // any of them ends a string
    // A backslash takes a quote into the string, and joins the next line to this one.
    bool hasEscapes;
    // Of the keyword lists, in their order; 0 for a list that colours nothing.
    std::array<uint8_t, 4> keywordStyles;
    std::span<const CategoryStyle> categoryStyles;  // the first match counts
    std::span<const std::string_view> blockBegins, blockEnds;
};

extern const LexerRules ScriptLexer;          // "dvq"
extern const LexerRules VirtualMachineLexer;  // "ulx"
// Null for every other language.
const LexerRules* FindLexer(std::string_view language);

// Positions are bytes, and lines count from 0.
class LexedDocument {
  public:
    virtual ~LexedDocument() = default;
    virtual int Length() const = 0;
    virtual int LineOf(int position) const = 0;
    virtual int LineStart(int line) const = 0;  // the length behind the last line
    virtual std::string Text(int start, int end) const = 0;
    virtual uint8_t StyleAt(int position) const = 0;
    virtual int LevelOf(int line) const = 0;
    virtual void SetStyles(int start, const std::string& styles) = 0;
    virtual void SetLevel(int line, int level) = 0;
    // Begins this byte a character of two, in the document's code page?
    virtual bool IsLeadByte(uint8_t /*byte*/) const { return false; }
};

// Colours and folds whole lines: from the one with `start` to the one with the last character
// before `end`. What stands above must have been styled.
void StyleLines(LexedDocument& document, const LexerRules& rules, const LexerSettings& settings,
                int start, int end);

// ---- The two halves of it ----

// The styles of some lines; `styleBefore` is that of the character above them.
std::string ColourText(const LexerRules& rules, const LexerSettings& settings,
                       std::string_view text, uint8_t styleBefore,
                       const LexedDocument* document = nullptr);
// The level words of the same lines; `level` is that of the first one.
std::vector<int> FoldText(const LexerRules& rules, const LexerSettings& settings,
                          std::string_view text, std::string_view styles, uint8_t styleBefore,
                          int level);
