#include "editor/settings/property_file.h"

#include <gtest/gtest.h>

#include <utility>

#include "base/text_settings.h"
#include "editor/settings/property_sets.h"
#include "tests/unit/support/test_folder.h"

namespace {

TEST(PropertyFile, ReadsLines) {
    struct Case {
        const char *text, *key, *value;
    };
    const Case cases[] = {
        {"a=1", "a", "1"},
        {"\xEF\xBB\xBF"
         "a=1",
         "a", "1"},
        {"word\n", "word", "1"},
        {"  a =  1 \r\n", "a ", "  1 "},
        {"=1\nb=2", "b", "2"},
        {"# a=1\n  # a=2\n", "a", ""},
        {"a=1\\\r\n2\\\n3", "a", "123"},
        {"a=1\\\n\nb=2", "a", "1"},
        {"a=1\\\r\n\r\nb=2", "b", "2"},
        {"a=c:\\x", "a", "c:\\x"},
        {"yes=1\nif yes\n a=1\nb=2", "a", "1"},
        {"if no\n a=1\nb=2", "a", ""},
        {"if no\n a=1\nb=2", "b", "2"},
        {"if no\n a=1\n#\n a=2", "a", "2"},
        {"if no \n a=1", "a", ""},
    };
    for (const Case& row : cases) {
        EditorPropertyFile set;
        set.ReadPropertyText(row.text);
        EXPECT_EQ(set.Lookup(row.key), row.value) << row.text;
    }
    EditorPropertyFile lower(nullptr, true);
    lower.ReadPropertyText("Open &File=Datei Öffnen");
    EXPECT_EQ(lower.Lookup("open &file"), "Datei Öffnen");
}

class PropertyFiles : public TestFolder {};

TEST_F(PropertyFiles, MayBeOlderThanUtf8) {
    Store("old.properties", "a=K\xE4se");
    const TextSettings before = std::exchange(textSettings, {EncodingModes::Utf8, 5});
    EditorPropertyFile set;
    EXPECT_TRUE(set.ReadPropertyFile(FilePath(Path("old.properties"))));
    textSettings = before;
    EXPECT_EQ(set.Lookup("a"), "K\u00E4se");
}

// Its second byte is that of a backslash.
TEST(PropertyFile, EndsALineWithAJapaneseLetter) {
    const TextSettings before = std::exchange(textSettings, {EncodingModes::DoubleByte, 1});
    EditorPropertyFile set;
    set.ReadPropertyText("a=\x83\x5C\nb=\x83\x5C\\\n2\n");
    textSettings = before;
    EXPECT_EQ(set.Lookup("a"), "\x83\x5C");
    EXPECT_EQ(set.Lookup("b"),
              "\x83\x5C"
              "2");
}

TEST(PropertyFile, ExpandsThroughItsBases) {
    EditorPropertyFile base, top(&base);
    base.ReadPropertyText(
        "a=1\nb=$(a)2\nself=x$(self)\none=$(two)\ntwo=$(one)\nopen=$(a\ninner=$(k$(a))\nk5=five\n"
        "big=$(a)$(a)$(a)$(a)$(a)$(a)\nbigger=$(big)$(big)$(big)$(big)$(big)$(big)$(big)$(big)"
        "$(big)$(big)$(big)$(big)$(big)$(big)$(big)$(big)$(big)$(big)");
    top.Define("a", "5");
    EXPECT_EQ(top.LookupExpanded("b"), "52");
    EXPECT_EQ(base.LookupExpanded("b"), "12");
    EXPECT_EQ(top.LookupExpanded("self"), "x");
    EXPECT_EQ(top.LookupExpanded("one"), "");
    EXPECT_EQ(top.LookupExpanded("open"), "$(a");
    EXPECT_EQ(top.LookupExpanded("inner"), "five");
    EXPECT_NE(top.LookupExpanded("bigger").find("$(a)"), std::string::npos);
    EXPECT_EQ(top.Expand("$(a) and $(b)"), "5 and 52");
    EXPECT_EQ(top.LookupNumber("b", 7), 52);
    EXPECT_EQ(top.LookupNumber("nothing", 7), 7);
    EXPECT_EQ(top.LookupNumber("open", 7), 0);

    // Only settings refer to others.
    top.DefineText("selection", "$(a) $(");
    base.Define("input", "<$(selection)$(a)>");
    EXPECT_EQ(top.LookupExpanded("input"), "<$(a) $(5>");
    EXPECT_EQ(top.LookupByFileExpanded("input", "a.dvq"), "<$(a) $(5>");
    EXPECT_EQ(top.LookupExpanded("selection"), "$(a) $(");
    top.DefineText("price", "5 $");
    EXPECT_EQ(top.Expand("$(price)(a)"), "5 $(a)");
}

TEST(PropertyFile, FindsKeysByFileName) {
    EditorPropertyFile base, top(&base);
    base.ReadPropertyText(
        "scripts=*.dvq;*.Inc\nlexer.$(scripts)=dvq\nlexer.makefile=make\nwords.*.dvq=If $(more.)"
        "\nmore.*.dvq=Loop\nmore.*.txt=no\nplain.=all\nround.*.dvq=a$(round.)b");
    EXPECT_EQ(top.LookupByFile("lexer.", "a.dvq"), "dvq");
    EXPECT_EQ(top.LookupByFile("lexer.", "b.inc"), "dvq");
    EXPECT_EQ(top.LookupByFile("lexer.", "makefile"), "make");
    EXPECT_EQ(top.LookupByFile("lexer.", "Makefile"), "");
    EXPECT_EQ(top.LookupByFile("lexer.", "dvq"), "");
    EXPECT_EQ(top.LookupByFile("plain.", "anything"), "all");
    EXPECT_EQ(top.LookupByFileExpanded("words.", "a.dvq"), "If Loop");
    EXPECT_EQ(top.LookupByFileExpanded("round.", "a.dvq"), "ab");
    top.Define("lexer.*.dvq", "mine");
    EXPECT_EQ(top.LookupByFile("lexer.", "a.dvq"), "mine");
}

}  // namespace
