#include <gtest/gtest.h>

#include <random>

#include "base/ascii_case.h"
#include "editor/lexers/host_names.h"
#include "editor/lexers/lexer.h"

namespace {

// The styles of a text as one letter a character: '.' for 0, then 'a' for 1 and so on.
std::string Styles(const LexerRules& rules, std::string_view text,
                   const LexerSettings& settings = {}, uint8_t before = 0) {
    std::string styles = ColourText(rules, settings, text, before);
    for (char& style : styles) style = style ? static_cast<char>('a' + style - 1) : '.';
    return styles;
}

TEST(HostNames, AreFoundInAnyCase) {
    // How many names there are of each category, from the lowest bit on.
    constexpr int Counts[] = {1269, 1281, 69,   418, 65,  172, 33,  26, 132,
                              99,   1,    1078, 164, 138, 30,  141, 51, 11};
    int counts[std::size(Counts)] = {};
    for (const HostNameRow& row : HostConstantNames) {
        uint32_t category = 0;
        std::string name = row.name;
        for (size_t i = 0; i < name.size(); i += 2) name[i] = AsciiLower(name[i]);
        ASSERT_TRUE(FindHostConstant(name.c_str(), category)) << name;
        ASSERT_EQ(category, row.category) << name;
        for (size_t bit = 0; bit < std::size(Counts); ++bit) counts[bit] += category >> bit & 1;
    }
    EXPECT_TRUE(std::equal(std::begin(counts), std::end(counts), Counts));

    uint32_t category = 7;
    EXPECT_FALSE(FindHostConstant("NoSuchName", category));
    EXPECT_FALSE(FindHostConstant(nullptr, category));
    EXPECT_EQ(category, 7u);
}

TEST(ScriptLexer, ColoursEveryKindOfRun) {
    struct Case {
        const char *text, *styles;
    };
    for (const Case& each : std::initializer_list<Case>{
             {"If IfEnd x_1 @a", "ff.fffff.kkk.kk"},
             {"a.b 1.5 .5 x1.5", "kjk.ddd.dd.kkdd"},
             {"'\\x\\'b'", "eeeeeke"},  // a backslash is one
             {"'ab\nIf ", "llllff."},
             {"'ab\r\nIf ", "lllllff."},
             {"\"If\"", ".ff."},
             {"/* a */b/*/*/c", "aaaaaaakaaaaak"},
             {"a // b\nc", "k.bbbb.k"},
             {"/// a\n//! a\n//// a", "yyyyy.yyyyy.bbbbbb"},
             {"// C:\\\nb", "bbbbbb.k"},
             {"  <#dir x\na <#dir", "..mmmmmmm.k.j.kkk"},
             {"<#a /* b */", "mmmmaaaaaaa"},
             {"/** @foo @ @x*/", "cccc{{{{ccc{{{{"},
             {"Name NoteBackToUser", "hhhh.ssssssssssssss"},
             {"ClientDir CSRBOL Strings ALTKEY FAMILY", "uuuuuuuuu.qqqqqq.rrrrrrr.oooooo.tttttt"},
             {"Gr\xC3\xB6\xC3\x9F"
              "eIf",
              "kkkkkkkkk"},
             {"", ""}}) {
        EXPECT_EQ(Styles(ScriptLexer, each.text), each.styles) << each.text;
    }

    std::string longWord(99, 'x');
    LexerSettings settings;
    settings.keywords = {WordList("set " + longWord), WordList("mine"), WordList("param"), {}};
    settings.directiveEndsAtBlank = true;
    EXPECT_EQ(Styles(ScriptLexer, "Set MINE Param <#", settings), "ggg.hhhh.iiiii.j.");
    EXPECT_EQ(Styles(ScriptLexer, "<#a b", settings), "mmm.k");
    EXPECT_EQ(Styles(ScriptLexer, "/** @param @param. @paramx */", settings),
              "cccczzzzzzc{{{{{{cc{{{{{{{ccc");
    EXPECT_EQ(Styles(ScriptLexer, longWord + "yz", settings), std::string(101, 'g'));
}

TEST(VirtualMachineLexer, MindsTheCaseOfKeywords) {
    LexerSettings settings;
    settings.keywords = {WordList("if If\nend"), WordList("mine"), {}, WordList("fourth")};
    EXPECT_EQ(Styles(VirtualMachineLexer, "if If IF mine fourth", settings),
              "ff.ff.kk.hhhh.gggggg");
    EXPECT_EQ(Styles(VirtualMachineLexer, "ActiveDoc If Doc ErrorCode", settings),
              "nnnnnnnnn.ff.rrr.kkkkkkkkk");
    EXPECT_EQ(Styles(VirtualMachineLexer, "\"a' \"\\\"b\"", settings), "eee.eeeee");
    EXPECT_EQ(Styles(VirtualMachineLexer, "'a\\'b' '\\\\'"), "eeeeee.eeee");
    EXPECT_EQ(Styles(VirtualMachineLexer, "// a\\\nb\nc"), "bbbbbbb.k");
}

// Levels as letters: '.' for the base level and 'a' for the first one; then '+' for a header and
// '-' for a blank line.
std::string Levels(const LexerRules& rules, std::string_view text, LexerSettings settings) {
    std::string levels;
    std::string styles = ColourText(rules, settings, text, 0);
    for (int word : FoldText(rules, settings, text, styles, 0, FoldLevel::Base)) {
        int level = (word & FoldLevel::Mask) - FoldLevel::Base;
        levels += level ? static_cast<char>('a' + level - 1) : '.';
        if (word & FoldLevel::Header) levels += '+';
        if (word & FoldLevel::Blank) levels += '-';
    }
    return levels;
}

TEST(Lexers, FoldBlocks) {
    LexerSettings plain, comments, atElse, keywords;
    comments.foldComments = true;
    atElse.foldAtElse = true;
    atElse.foldCompact = false;
    keywords.keywords[0] = WordList("if If try catch end endevent event");
    struct Case {
        const char *text, *levels;
        const LexerRules& rules;
        const LexerSettings& settings;
    };
    for (const Case& each : std::initializer_list<Case>{
             {"If a\n x\r\n\rElse\n y\nEndIf\nz", ".+aa-aa..", ScriptLexer, plain},
             {"If a\n\nElse\n y\nEndIf\n", ".+a.+a.", ScriptLexer, atElse},
             {"Sub s\nLoop\nIfEnd LoopEnd\nEndLoop\nEndSub", ".+a+ba.", ScriptLexer, plain},
             {"If a EndIf\nb\nEndIf If\nc", "....", ScriptLexer, plain},
             {"/* a\n b */\nc", "...", ScriptLexer, plain},
             {"/* a\n b */\n//{\nc\n//}\nd", ".+..+a..", ScriptLexer, comments},
             {"If\nif\ntry\ncatch\nend\nevent\nendevent\n", "..+a+b+bba", VirtualMachineLexer,
              keywords},
         }) {
        EXPECT_EQ(Levels(each.rules, each.text, each.settings), each.levels) << each.text;
    }
}

// A document that keeps what the lexers say.
class Document : public LexedDocument {
  public:
    explicit Document(std::string text) : text_(std::move(text)), styles_(text_.size(), '\0') {
        for (size_t i = 0; i < text_.size(); ++i) {
            if (text_[i] == '\n') starts_.push_back(static_cast<int>(i) + 1);
        }
        levels_.resize(starts_.size(), FoldLevel::Base);
    }
    int Length() const override { return static_cast<int>(text_.size()); }
    int LineOf(int position) const override {
        auto next = std::upper_bound(starts_.begin(), starts_.end(), position);
        return static_cast<int>(next - starts_.begin()) - 1;
    }
    int LineStart(int line) const override {
        return line < std::ssize(starts_) ? starts_[line] : Length();
    }
    std::string Text(int start, int end) const override { return text_.substr(start, end - start); }
    uint8_t StyleAt(int position) const override { return styles_[position]; }
    int LevelOf(int line) const override { return levels_.at(line); }
    void SetStyles(int start, const std::string& styles) override {
        ASSERT_LE(start + styles.size(), styles_.size());
        styles_.replace(start, styles.size(), styles);
    }
    void SetLevel(int line, int level) override { levels_.at(line) = level; }

    std::string text_, styles_;
    std::vector<int> starts_{0}, levels_;
};

// Whatever pieces a pane asks for, the result is that of the whole text.
TEST(Lexers, StyleInPieces) {
    constexpr const char* Pieces[] = {"If",  "EndIf", "Else", "'",   "\"",  "/*", "*/",
                                      "/**", "//",    "@x",   " ",   "\n",  "\n", "\r\n",
                                      "\\",  "<#",    "Sub",  "1.5", "//{", ";",  "\\\n"};
    std::mt19937 random(4);
    LexerSettings settings;
    settings.fold = settings.foldComments = true;
    settings.keywords[0] = WordList("If EndIf Sub");
    for (int round = 0; round < 3000; ++round) {
        std::string text;
        for (int i = 0; i < 25; ++i) text += Pieces[random() % std::size(Pieces)];
        const LexerRules& rules = round % 2 ? ScriptLexer : VirtualMachineLexer;
        Document whole(text), parts(text);
        StyleLines(whole, rules, settings, 0, whole.Length());
        for (int start = 0; start < parts.Length();) {
            int end = std::min<int>(start + 1 + random() % 12, parts.Length());
            StyleLines(parts, rules, settings, start, end);
            start = parts.LineStart(parts.LineOf(end - 1) + 1);
        }
        ASSERT_EQ(whole.styles_, parts.styles_) << text;
        ASSERT_EQ(whole.levels_, parts.levels_) << text;
    }
}

}  // namespace
