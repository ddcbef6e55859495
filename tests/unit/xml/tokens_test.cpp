// What the readers make of texts, regular and damaged ones.
#include <gtest/gtest.h>

#include <string>

#include "objects/xml/tagged_input.h"

namespace {

// Each token as its number and text: "23 a|27 |".
template <class Stream>
std::string TokensOf(std::string_view source) {
    MemBufInputTextStream input;
    input.Open(source.data(), source.size(), 7);
    Stream stream(input);
    std::string all;
    // One string goes through all the calls, so a token without text has to empty it: after "25
    // 2|" the end of an element shows as "27 |".
    std::string text;
    TaggedToken token;
    while ((token = stream.NextToken(text)) != TaggedToken::EndOfInput)
        all += std::to_string(static_cast<int>(token)) + " " + text + "|";
    // The end has to stay the end when it is asked for again.
    EXPECT_EQ(stream.NextToken(text), TaggedToken::EndOfInput);
    return all;
}

struct Case {
    // A view with its own length, because one row holds a zero byte, where a plain pointer would
    // end.
    std::string_view source;
    const char* tokens;
};

}  // namespace

// In the first row 23 starts an element, 24 and 25 are an attribute's name and value, 26 is text
// and 27 an end, with no name when the tag closes itself.
TEST(XmlTokens, FollowTheText) {
    // Line ends and tabs become blanks in attribute values but stay inside texts. Line ends beside
    // tags go, those beside comments stay. Damaged sources still give tokens: a value without its
    // closing quote ends with the input, and a zero byte ends the text.
    const Case cases[] = {
        {"<a x=\"1\" y=2/>text", "23 a|24 x|25 1|24 y|25 2|27 |26 text|"},
        {"<a\nx = '1\n2' y z=\"\"></a\n>", "23 a|24 x|25 1 2|24 y|24 z|25 |27 a|"},
        {"<a\tx='1\t2'>x\ty</a\t>", "23 a|24 x|25 1 2|26 x\ty|27 a|"},
        {"<a x='&quot;&amp;quot;&lt;'>", "23 a|24 x|25 \"&amp;quot;&lt;|"},
        {"a &LT; b &foo; &amp &; c", "26 a < b &foo; &amp &; c|"},
        {"&amp", "26 &|"},
        {"a < b<c>", "26 a < b|23 c|"},
        {"<a>\r\n\r\n x\ry\n\n<b>\n</b>\n", "23 a|26  x\ny|23 b|27 b|"},
        {"<a>x\n<!-- c\nd -->\ny</a>", "23 a|26 x\n|4 |5  c\nd |6 |26 \ny|27 a|"},
        {"<!-- c --><b/>", "4 |5  c |6 |23 b|27 |"},
        {"<!---->x<!>y<!->z<!--->-->", "4 |5 |6 |26 x|4 |5 |6 |26 y|4 |5 |6 |26 z|4 |5 ->|6 |"},
        {"<![CDATA[a]]b]]]>]]>", "28 |29 a]]b]|30 |26 ]]>|"},
        {"<![CDATA[--]]><![CDATA[>]]>", "28 |29 --|30 |28 |29 >|30 |"},
        {"<![if x]>-->", "4 |5 ifx]>|6 |"},
        {"<?xml\nversion='1.0'\n x?><?b?><?c>d",
         "20 xml|21 version='1.0'\n x|22 |20 b|22 |20 c|22 |26 d|"},
        {"<?a if b > c > d ?><?e f><g/>", "20 a|21 if b > c > d |22 |20 e|21 f|22 |23 g|27 |"},
        {"<!DOCTYPE r [<!ENTITY % e \"v\">]>", "1 r|11 e|12 \"v\"|13 |3 |3 |"},
        {"<!doctype r\n SYSTEM 'a>b' [ <!-- > --> <!ENTITY f '<>'>\n%e; <?p q?><!ELEMENT a\n(b)>"
         "<!ATTLIST a b CDATA '>'><!NOTATION n PUBLIC \"x\">] ><r>",
         "1 r|2 SYSTEM 'a>b'|4 |5  > |6 |10 f|12 '<>'|13 |26 %e;|20 p|21 q|22 |14 a|15 (b)|16 |"
         "17 a|18 b CDATA '>'|19 |7 n|8 PUBLIC \"x\"|9 |3 |3 |23 r|"},
        {std::string_view("a\0b", 3), "26 a|"},
        {"<a b='c", "23 a|24 b|25 c|"},
    };
    for (const Case& row : cases)
        EXPECT_EQ(TokensOf<XMLTaggedInputStream>(row.source), row.tokens) << row.source;
}

TEST(XmlTokens, FollowIniLines) {
    // A section gives the start of an element, and a key gives an element around its value. Lines
    // before the first section go into $$Section, and values without a key are called KEY1, KEY2
    // and so on. Only the first equals sign divides, so "=b=c" holds "b=c". A new section ends the
    // former one, but the end of the input ends none.
    const Case cases[] = {
        {"[Main]\r\nSize=10\nATTR-id=7", "23 Main|23 Size|26 10|27 Size|24 id|25 7|"},
        {"  name\n=b=c\n[x\n;c\n\n;?p\n;!n",
         "23 $$Section|23 KEY1|26 name|27 KEY1|23 KEY2|26 b=c|27 KEY2|"
         "27 $$Section|23 x|5 c|5 |21 p|8 n|"},
    };
    for (const Case& row : cases)
        EXPECT_EQ(TokensOf<INITaggedInputStream>(row.source), row.tokens) << row.source;
}
