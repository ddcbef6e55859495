/*
 * Checks the text functions under one-byte, double-byte and UTF-8 encodings. The global
 * textSettings selects the encoding, so tests set it before they call, and the fixture resets it
 * afterwards. Positions and counts are in characters while the texts are bytes, so the cases mix
 * characters of different lengths, cut characters and stray bytes. The last test changes a text at
 * random and compares what it knows about its characters with stepping through it from the start.
 */
#include "base/text.h"

#include <gtest/gtest.h>

#include <cstring>
#include <random>

#include "base/strings.h"
#include "base/text_settings.h"
#include "base/utilities.h"
#include "hostkit/encodings.h"
#include "values/value.h"

namespace {

constexpr TextSettings FrameRoman{EncodingModes::FrameRoman, 0};
constexpr TextSettings Japanese{EncodingModes::DoubleByte, 1};
constexpr TextSettings Utf8{EncodingModes::Utf8, 5};

class Text : public testing::Test {
  protected:
    // The settings are global and would carry over to the next test. Two tests make their first
    // checks with the defaults and depend on this reset.
    ~Text() override { textSettings = {}; }
};

// "-" for null.
std::string Take(char* text) {
    // The HeapText lives until the end of the return statement, so the std::string has copied the
    // characters before they are freed.
    return text ? HeapText(text).get() : "-";
}

std::string CharsBackward(const std::string& text) {
    std::string chars;
    const char* start = text.c_str();
    // GetPrevChar returns null at the start, which ends the loop. An empty text therefore gives an
    // empty result.
    for (const char* p = start + text.size(); (p = GetPrevChar(p, start));)
        chars.append(p, GetCharByteLength(p)).append("|");
    return chars;
}

TEST_F(Text, CharactersAreSteppedBothWays) {
    struct Case {
        TextSettings settings;
        std::string text;
        int32_t count;
        std::string backward;
    };
    // The same two bytes \xC3\xA9 are two characters in FrameRoman and one in UTF-8. A UTF-8
    // character that is cut short counts as one, while following bytes without a lead count one by
    // one. In the Japanese text \x83 occurs as first and as second byte, so stepping back cannot
    // judge a byte by its value alone.
    for (const Case& each : {
             Case{FrameRoman, "a\xC3\xA9", 3, "\xA9|\xC3|a|"},
             Case{Utf8, "a\xC3\xA9\xE2\x82\xAC\xF0\x9F\x98\x80", 4,
                  "\xF0\x9F\x98\x80|\xE2\x82\xAC|\xC3\xA9|a|"},
             Case{Utf8, "a\xE2\x82", 2, "\xE2\x82|a|"},  // a cut character
             Case{Utf8, "a\x82\x83", 3, "\x83|\x82|a|"},
             Case{Japanese,
                  "xA\x83\x5C"
                  "B\x83\x83\x83\x5C",
                  6, "\x83\x5C|\x83\x83|B|\x83\x5C|A|x|"},
             Case{Japanese, "A\x83", 2, "\x83|A|"},  // a lead byte at the end
         }) {
        textSettings = each.settings;
        EXPECT_EQ(CountChars(each.text.c_str()), each.count) << each.text;
        EXPECT_EQ(CharsBackward(each.text), each.backward) << each.text;
        const char* end = each.text.c_str() + each.text.size();
        // Stepping on from the end stays there, so a loop cannot run past the terminator.
        EXPECT_EQ(GetNextChar(end), end);
        EXPECT_EQ(GetCharIndex(each.text.c_str(), end), each.count);
        HeapText reversed(StrDup(each.text));
        ReverseTextInPlace(reversed.get(), static_cast<int32_t>(each.text.size()));
        std::string wanted = each.backward;
        // Without the bars, the characters listed backward are the reversed text: the order of
        // characters turns round, but the bytes within each keep theirs.
        std::erase(wanted, '|');
        EXPECT_EQ(reversed.get(), wanted);
    }
}

TEST_F(Text, CodesGoThereAndBack) {
    // Room for the longest case, four UTF-8 bytes, and the terminator.
    char buffer[5];
    for (auto [settings, code, bytes] :
         std::initializer_list<std::tuple<TextSettings, uint32_t, const char*>>{
             {FrameRoman, 0xE9, "\xE9"},
             {Japanese, 'a', "a"},
             {Japanese, 0x835C, "\x83\x5C"},
             {Utf8, 'a', "a"},
             {Utf8, 0xE9, "\xC3\xA9"},
             {Utf8, 8364, "\xE2\x82\xAC"},
             {Utf8, 0x1F600, "\xF0\x9F\x98\x80"}}) {
        textSettings = settings;
        // The length returned leaves out the terminator. A double-byte code has its first byte in
        // the upper half: 0x835C becomes \x83\x5C.
        EXPECT_EQ(EncodeCharCode(code, buffer, sizeof buffer), std::strlen(bytes));
        EXPECT_STREQ(buffer, bytes);
        EXPECT_EQ(DecodeCharCode(bytes), code);
    }
    // The settings are still UTF-8 from the last row. Three bytes and a terminator would just fill
    // four, yet a buffer of four is refused, so callers have to offer five.
    EXPECT_EQ(EncodeCharCode(8364, buffer, 4), 0u);
}

TEST_F(Text, PartsAreCutAtCharacters) {
    const char* text = "a\xC3\xA9";
    // Position 5 is past the end in both encodings, but the answers differ: null with the default
    // settings, the end of the text with UTF-8.
    EXPECT_EQ(GetCharPointer(text, 5), nullptr);
    textSettings = Utf8;
    EXPECT_STREQ(GetCharPointer(text, 5), "");
    EXPECT_EQ(Take(DupCharAt(text, 1)), "\xC3\xA9");
    // First and last position are both included, so 1 to 1 is one character. A range outside is
    // cut to the text, as -3 to 99 shows, but one that starts past the end gives null.
    EXPECT_EQ(Take(SubstringByChars(text, 1, 1)), "\xC3\xA9");
    EXPECT_EQ(Take(SubstringByChars(text, 5, 0)), "-");
    EXPECT_EQ(Take(SubstringByChars(text, -3, 99)), text);
    EXPECT_EQ(Take(SubstringByChars("", 0, 0)), "");
    // The range includes both ends here too: 1 to 3 removes "bcd".
    EXPECT_EQ(Take(DeleteChars("abcdef", 1, 3)), "aef");
    EXPECT_EQ(Take(DeleteChars(text, 1, 1)), "a");
    EXPECT_EQ(Take(InsertTextAt("abc", "X", -1)), "Xabc");
    // The position counts characters, so 1 is behind both bytes of the first one. The literal is
    // split because "bc" would otherwise be read as further hex digits.
    EXPECT_EQ(Take(InsertTextAt("\xC3\xA9"
                                "bc",
                                "X", 1)),
              "\xC3\xA9Xbc");
    EXPECT_EQ(Take(InsertTextAt("abc", "X", 9)), "abcX");
    EXPECT_EQ(Take(InsertTextAt("abc", nullptr, 0)), "-");
    char buffer[3];
    // Three bytes and a terminator need four. The call fails and leaves an empty text, not part of
    // a character.
    EXPECT_EQ(CopyCharAt("\xE2\x82\xAC", buffer, sizeof buffer), -1);
    EXPECT_STREQ(buffer, "");
}

TEST_F(Text, CaseFollowsTheEncoding) {
    struct Case {
        TextSettings settings;
        const char* lower;
        const char* upper;
    };
    // Characters without case, such as \xA7 and the euro sign, stay as they are. Each row is
    // converted both ways, so its two texts must be exact counterparts.
    for (const Case& each : std::initializer_list<Case>{
             {FrameRoman, "caf\x8E \xA7", "CAF\x83 \xA7"},
             {Japanese, "a\x83\x61\xB1", "A\x83\x61\xB1"},  // the second byte looks like "a"
             {Utf8, "\xC3\xA9t\xC3\xA9 \xE2\x82\xAC", "\xC3\x89T\xC3\x89 \xE2\x82\xAC"}}) {
        textSettings = each.settings;
        EXPECT_EQ(Take(UpperCaseCopy(each.lower)), each.upper);
        EXPECT_EQ(Take(LowerCaseCopy(each.upper)), each.lower);
        EXPECT_EQ(CompareTextNoCase(each.lower, each.upper), 0);
        EXPECT_NE(CompareText(each.lower, each.upper), 0);
    }
    textSettings = Utf8;
    // In Mac Roman \x80 and \x8A are one letter in two cases. Folding the bytes that way would
    // make these two different UTF-8 letters equal.
    EXPECT_NE(CompareTextNoCase("\xC3\x80", "\xC3\x8A"), 0);
    EXPECT_FALSE(StrEqualNoCase("\xC3\x80", "\xC3\x8A"));
    textSettings = Japanese;  // two names whose second bytes are "a" and "A"
    EXPECT_FALSE(StrEqualNoCase("\x83\x61", "\x83\x41"));
    // The letter after the pair is folded although the second byte of the pair is not.
    EXPECT_TRUE(StrEqualNoCase("\x83\x61z", "\x83\x61Z"));
    EXPECT_EQ(FoldedText("\x83\x41 A"), "\x83\x41 a");
    HeapText upper(StrDup("\x83\x61 a"));
    UpperCaseInPlace(upper.get());
    EXPECT_STREQ(upper.get(), "\x83\x61 A");
    // By byte value "a" comes after "B", so this order comes out just when case is ignored.
    EXPECT_LT(CompareTextNoCase("ab", "B"), 0);
    EXPECT_GT(CompareTextNoCase("ab", "A"), 0);
    EXPECT_EQ(CompareTextN("\xC3\xA9x", "\xC3\xA9y", 1), 0);
    EXPECT_EQ(CompareTextNNoCase("ABx", "aby", 2), 0);
    // A null text compares equal to an empty one.
    EXPECT_EQ(CompareText(nullptr, ""), 0);
}

TEST_F(Text, FindsTexts) {
    struct Case {
        TextSettings settings;
        const char* text;
        const char* pattern;
        int32_t mode, direction, word, index;
    };
    using namespace TextMode;
    // Indices count characters, and -1 means not found. With word 1 a match may lie inside a word:
    // "cat" is found at 3 in "concatenate", while WholeWord goes on to 12. The letter \xC3\xA9
    // belongs to a word, so the first "a" in front of it is no whole word. In the Japanese row the
    // second byte of the first character equals a backslash, and the search must not stop there.
    for (const Case& each : std::initializer_list<Case>{
             {FrameRoman, "concatenate cat", "cat", Exact, Forward, WholeWord, 12},
             {FrameRoman, "concatenate cat", "cat", Exact, Forward, 1, 3},
             {FrameRoman, "concatenate cat", "cat", Exact, Backward, 1, 12},
             {FrameRoman, "concatenate CAT", "Cat", Exact, Forward, 1, -1},
             {FrameRoman, "concatenate CAT", "Cat", IgnoreCase, Backward, 1, 12},
             {FrameRoman, "abc", "", Exact, Forward, 1, -1},
             {Utf8, "\xC3\xA9 \xC3\x89", "\xC3\x89", IgnoreCase, Forward, 1, 0},
             {Utf8, "\xC3\xA9 \xC3\x89", "\xC3\x89", Exact, Forward, WholeWord, 2},
             {Utf8, "a\xC3\xA9 a", "a", Exact, Forward, WholeWord, 3},
             {Japanese, "\x83\x5C\\", "\\", Exact, Forward, 1, 1},
             {Japanese, "A\x83\x5CZ", "A", Exact, Backward, 1, 0}}) {
        textSettings = each.settings;
        // Starts as a valid index, so that a failed search has to write -1.
        int32_t index = 0;
        const char* match =
            FindText(each.text, each.pattern, &index, each.mode, each.direction, each.word);
        EXPECT_EQ(index, each.index) << each.text;
        EXPECT_EQ(match != nullptr, each.index >= 0);
    }
}

TEST_F(Text, HostCharsetIsOnlyMappedForFrameRoman) {
    EXPECT_EQ(Take(DupConvertedToHost("caf\xE9")), "caf\xE9");
    textSettings = FrameRoman;
    // The host's \xE9 and FrameRoman's \x8E are the same letter. With the default settings above,
    // the text came through unchanged.
    EXPECT_EQ(Take(DupConvertedToHost("caf\xE9")), "caf\x8E");
    EXPECT_EQ(Take(DupConvertedFromHost("caf\x8E")), "caf\xE9");
    EXPECT_EQ(Take(DupConvertedFromHost(nullptr)), "-");
    EXPECT_EQ(GetRunConversionEncoding(true), HostEncoding::Ansi);
    EXPECT_EQ(GetRunConversionEncoding(false), HostEncoding::FrameRoman);
    textSettings = Utf8;
    EXPECT_EQ(GetRunConversionEncoding(true), HostEncoding::Utf8);
}

// Whatever is put into a text and taken out of it: its characters are those found from its start.
TEST_F(Text, ChangedTextsKnowTheirCharacters) {
    // The fixed seed makes the same changes in each run, so a failure can be repeated. The limit
    // passed to below must not be 0.
    std::mt19937 random(1);
    auto below = [&](size_t limit) { return static_cast<int32_t>(random() % limit); };
    const std::vector<std::string_view> unicode = {"", "a", "bcd", "\xC3\xA9", "\xE2\x82\xAC"};
    // The lone \x83 joins with whatever byte comes to stand after it. One insertion can therefore
    // change how the bytes behind it pair up.
    const std::vector<std::string_view> pairs = {"", "a", "b\x83\x5C", "\x83\x83", "\x83"};
    const std::vector<std::string_view> broken = {"", "a", "\xC3", "\xE2\x82", "\x82"};
    struct Case {
        TextSettings settings;
        // A reference, not a copy, because the loop below recognises the broken pieces by the
        // address of their vector.
        const std::vector<std::string_view>& pieces;
    };
    for (const Case& each : {Case{FrameRoman, unicode}, Case{Utf8, unicode}, Case{Japanese, pairs},
                             Case{Utf8, broken}}) {
        textSettings = each.settings;
        Value text("");
        for (int32_t i = 0; i < 3000; ++i) {
            TextBlock& before = text.TextOf();
            // The limit is in bytes, so the number can lie past the last character. FindCharacter
            // then returns null, and the change is made at the end.
            const char* place = before.FindCharacter(below(before.length + 1));
            const auto at =
                place ? static_cast<uint32_t>(place - before.Characters()) : before.length;
            const std::string_view added = each.pieces[random() % each.pieces.size()];
            // Half of the time the piece takes the place of the character found, otherwise it is
            // put in front of it.
            text.ReplaceText(at, below(2) ? GetCharByteLength(place) : 0, {&added, 1});
            TextBlock& after = text.TextOf();
            ASSERT_EQ(after.length, std::strlen(after.Characters()));
            // Texts made of broken pieces are checked for their length in bytes alone.
            if (&each.pieces == &broken) continue;
            const int32_t n = below(after.length + 1);
            const char* wanted = after.Characters();
            for (int32_t k = 0; k < n; ++k) wanted = GetNextChar(wanted);
            // Stepping stays at the terminator once it gets there. If n is past the last
            // character, wanted points to the terminator and FindCharacter has to return null.
            ASSERT_EQ(after.FindCharacter(n), *wanted ? wanted : nullptr);
            // Counts in half of the rounds, so that the next lookups come both after a count and
            // without one.
            if (below(2)) {
                ASSERT_EQ(after.CountCharacters(), CountChars(after.Characters()));
            }
        }
    }
}

}  // namespace
