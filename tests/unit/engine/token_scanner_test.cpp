#include "engine/language/token_scanner.h"

#include <gtest/gtest.h>

#include "base/text_settings.h"

namespace {

// Each token as its kind's letter and its text: "w:a d:/ s:'b'".
std::string Describe(ScriptTokenScanner& scanner) {
    std::string result;
    for (;;) {
        ScriptToken token = scanner.NextToken();
        if (token.kind == ScriptToken::End) return result;
        if (!result.empty()) result += ' ';
        result += "?wsdn"[token.kind];
        result += ':' + (token.kind == ScriptToken::NewLine ? "" : token.text);
    }
}

std::string Scan(const std::string& text, bool keepQuotes, bool splitDots) {
    MemBufInputTextStream stream;
    stream.Open(text.data(), text.size(), 3);
    ScriptTokenScanner scanner(&stream);
    scanner.SetKeepQuotes(keepQuotes);
    scanner.SetSplitDots(splitDots);
    return Describe(scanner);
}

TEST(TokenScanner, CutsTextIntoTokens) {
    struct {
        const char* text;
        const char* tokens;
    } cases[] = {
        {"a//x\nb", "w:a w:b"},
        {"a/*x\n*y**/b", "w:a w:b"},
        {"a / b/", "w:a d:/ w:b d:/"},
        {"'abc'''x'y'", "s:'abc' s:'' w:x s:'y'"},
        {"'a\tb//c\nd 'e", "s:'a b//c' n: w:d s:'e'"},
        {"a and b Or Not Notes", "w:a d:& w:b d:| d:! w:Notes"},
        {"a\rb\r\nc\n\nd", "w:a n: w:b n: w:c n: n: w:d"},
        {"vDoc.Name[1]=$x\\\"y", "w:vDoc.Name d:[ w:1 d:] d:= w:$x\\\"y"},
        {"/*", ""},
        {"", ""},
    };
    for (const auto& c : cases) EXPECT_EQ(Scan(c.text, true, false), c.tokens) << c.text;
    EXPECT_EQ(Scan("'abc' ''", false, false), "s:abc s:");
}

TEST(TokenScanner, KeepsCharactersOfTwoBytesWhole) {
    constexpr char Name[] = "v\x83\x5B\x83\x5E";  // ends with the bytes of "[" and "^"
    EXPECT_EQ(Scan(Name, true, false), "w:v\x83 d:[ w:\x83 d:^");
    textSettings = {EncodingModes::DoubleByte, 1};
    EXPECT_EQ(Scan(Name, true, false), std::string("w:") + Name);
    textSettings = {};
}

TEST(TokenScanner, TellsMembersFromDecimalPoints) {
    struct {
        const char* text;
        const char* tokens;
    } cases[] = {
        {"vDoc.Name", "w:vDoc d:. w:Name"},
        {"12.5 .5 12. .5in 12.in 1.2.3", "w:12.5 w:.5 w:12. w:.5in w:12.in w:1.2 d:. w:3"},
        {"12.ab.x", "w:12 d:. w:ab d:. w:x"},
        {"v[1].Begin f{}.Point .TopMargin",
         "w:v d:[ w:1 d:] d:. w:Begin w:f d:{ d:} d:. w:Point d:. w:TopMargin"},
        {"a..b.", "w:a d:. d:. w:b d:."},
        {"vRecord.Not", "w:vRecord d:. w:Not"},
    };
    for (const auto& c : cases) EXPECT_EQ(Scan(c.text, false, true), c.tokens) << c.text;
}

TEST(TokenScanner, KnowsWhereEachTokenStands) {
    MemBufInputTextStream stream;
    std::string text = "/* one\r\n two */ Set x=5\n  'text'";
    stream.Open(text.data(), text.size(), 8);
    ScriptTokenScanner scanner(&stream);
    std::string places;
    for (ScriptToken token = scanner.NextToken(); token.kind; token = scanner.NextToken()) {
        places += token.text + "@" + std::to_string(token.position.line) + "," +
                  std::to_string(token.position.column) + " ";
    }
    EXPECT_EQ(places, "Set@2,9 x@2,13 =@2,14 5@2,15 \n@2,16 text@3,3 ");
}

}  // namespace
