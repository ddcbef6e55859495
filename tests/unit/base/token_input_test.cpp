/*
 * Reads short texts from memory through a TokenInputStream and compares what comes out, joined
 * into one string, with the string expected. Source opens a text as the stream's input, the test
 * sets comment marks, delimiters or quotes, and Tokens reads up to the end. The last test also
 * switches the global textSettings.
 */
#include "base/token_input.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "base/text_settings.h"

namespace {

using Kind = TokenInputStream::Kind;

// Each token as kind, text, and "line:column" where the case asks for it.
std::string Tokens(TokenInputStream& stream, bool withPlaces = false, size_t size = 300) {
    std::string all;
    std::string text;
    for (Kind kind; (kind = stream.NextToken(text, size)) != Kind::End;) {
        // The kind is the index into the letters, so their order has to follow the enum.
        all += "?WSDL"[static_cast<int>(kind)] + text + "|";
        if (withPlaces)
            all += std::to_string(stream.Line()) + ":" + std::to_string(stream.Column()) + "|";
    }
    EXPECT_EQ(stream.NextToken(text, size), Kind::End);
    return all;
}

struct Source : MemBufInputTextStream {
    explicit Source(std::string_view text) { Open(text.data(), text.size(), 5); }
};

}  // namespace

TEST(TokenInput, SplitsByItsRules) {
    struct Row {
        const char *text, *tokens;
    };
    // A quote left open ends with its line and gives no token if it is empty, while "" gives an
    // empty one. A line comment takes its line end with it; an open block comment runs to the end.
    const Row rows[] = {
        {"a=b, \"x y\"12", "Wa|D=|Wb|D,|Sx y|W12|"},
        {"it's\tit''\r\rz\"\"", "Wit|Ss\tit|L\n|L\n|Wz|S|"},
        {"'abc\nd\"\n\"", "Sabc|L\n|Wd|L\n|"},
        {"x // note\r\ny//z\nw", "Wx|Wy|Ww|"},
        {"a /* ' \n */ b/**/c/d", "Wa|Wb|Wc|D/|Wd|"},
        {"a '//' /* open", "Wa|S//|"},
        {"\x01  ", ""},
    };
    for (const Row& row : rows) {
        Source source(row.text);
        TokenInputStream stream(&source);
        stream.SetLineComment("//");
        stream.SetBlockCommentStart("/*");
        stream.SetBlockCommentEnd("*/");
        std::string expected = row.tokens;
        std::ranges::replace(expected, '\t', ' ');
        EXPECT_EQ(Tokens(stream), expected) << row.text;
    }
}

TEST(TokenInput, TellsPlacesQuotesAndSpaces) {
    Source source("ab,  'c'\nd -- e\nf");
    TokenInputStream stream(&source);
    stream.SetLineComment("--");
    // Places count from 0, and a quoted token stands where its quote opens: two letters, a comma
    // and two spaces put 'c' at 5.
    EXPECT_EQ(Tokens(stream, true), "Wab|0:0|D,|0:2|Sc|0:5|L\n|0:8|Wd|1:0|Wf|2:0|");
    stream.Reset();
    std::string text;
    stream.NextToken(text, 300);
    stream.NextToken(text, 300);
    EXPECT_EQ(stream.NextToken(text, 300), Kind::Quoted);
    EXPECT_EQ(stream.SpacesSkipped(), 2);
    EXPECT_EQ(stream.LastQuote(), "'");

    // Reset drops "former", and "x" does not come out later either. Size 3 leaves room for two
    // characters.
    stream.PushBack("former", Kind::Word);
    stream.Reset();
    stream.PushBack("x", Kind::Error);
    stream.PushBack("long", Kind::Quoted);
    EXPECT_EQ(stream.NextToken(text, 3), Kind::Quoted);
    EXPECT_EQ(text, "lo");
    stream.SetDelimiters("");
    stream.SetQuoteChars("");
    EXPECT_EQ(Tokens(stream, false, 4), "Wab,|W'c'|L\n|Wd|Wf|");

    TokenInputStream empty;
    EXPECT_EQ(empty.NextToken(text, 300), Kind::End);
}

// The second byte of a pair looks like "|", and a longer character is never cut.
TEST(TokenInput, KeepsCharactersWhole) {
    const TextSettings before = textSettings;
    textSettings = {EncodingModes::DoubleByte, 1};
    Source japanese("\x83|a|b");
    TokenInputStream stream(&japanese);
    EXPECT_EQ(Tokens(stream), "W\x83|a|D||Wb|");
    textSettings = {EncodingModes::Utf8, 5};
    Source greek("\xCE\xB1\xCE\xB2\xCE\xB3 \xC2\xAB");
    stream.SetInput(&greek);
    stream.SetDelimiters("\xC2\xAB\xC2\xBB");
    // Size 4 has room for three bytes, so the second two-byte letter no longer fits and the rest
    // of the word is dropped.
    EXPECT_EQ(Tokens(stream, false, 4), "W\xCE\xB1|D\xC2\xAB|");
    textSettings = before;
}
