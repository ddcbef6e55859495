#include "editor/pane/find.h"

#include <random>

#include "editor/files/buffers.h"
#include "editor/pane/find_state.h"
#include "editor/pane/markers.h"
#include "editor/shell/settings_pass.h"
#include "tests/unit/pane/editor_fixture.h"

TEST_F(PaneTest, SearchesStartAsThePropertiesSay) {
    ReadStartupFlags(editor);
    EXPECT_TRUE(editor.find->wrap && !editor.find->matchCase && !editor.find->regExp);
    Set("find.replace.wrap", "0");
    Set("find.replace.escapes", "1");
    ReadStartupFlags(editor);
    EXPECT_TRUE(!editor.find->wrap && editor.find->escapes);
}

TEST_F(PaneTest, FindsAndWraps) {
    pane.SetText("one |two One two");
    FindNext(editor, false, true);
    EXPECT_EQ(editor.TakeMessages(), "find dialog\n");
    editor.find->what = "one";
    EXPECT_EQ(FindNext(editor, false, true), 8);
    EXPECT_EQ(pane.MarkedText(), "one two [One] two");
    editor.find->matchCase = true;
    EXPECT_EQ(FindNext(editor, false, true), 0);
    EXPECT_EQ(editor.CountWarnings(Warning::FindWrapped), 1);
    editor.find->what = "two";
    EXPECT_EQ(FindNext(editor, true, true), 12);
    editor.find->wrap = false;
    EXPECT_EQ(FindNext(editor, false, true), -1);
    EXPECT_EQ(editor.TakeMessages(), "Can not find the string '^0'.|two\n");
    EXPECT_EQ(editor.CountWarnings(Warning::NotFound), 1);
    EXPECT_FALSE(editor.find->found);
    editor.find->what = "\\t";
    editor.find->escapes = true;
    pane.SetText("|a\\t\tb");
    EXPECT_EQ(FindNext(editor, false, true), 3);
}

TEST_F(PaneTest, FindsInOneStyle) {
    pane.SetText("word // word\nword|");
    pane(SCI_COLOURISE, 0, -1);
    *editor.find = {.what = "word", .wrap = false, .inStyle = true};
    editor.find->style = int32_t(pane(SCI_GETSTYLEAT, 9));
    EXPECT_EQ(FindNext(editor, true, false), 8);
    EXPECT_EQ(FindNext(editor, true, false), -1);
    // An expression that matches nothing at some place.
    editor.find->what = "x*";
    editor.find->regExp = true;
    editor.find->style = 77;
    EXPECT_EQ(FindNext(editor, true, false), -1);
}

// Where an expression matches nothing, it must not be found, marked or replaced for ever.
TEST_F(PaneTest, EmptyMatches) {
    *editor.find = {.what = "^", .replacement = "// ", .regExp = true};
    pane.SetText("|a\n\nb");
    EXPECT_EQ(FindNext(editor, false, true), 0);
    EXPECT_EQ(FindNext(editor, false, true), 2);
    EXPECT_EQ(FindNext(editor, false, true), 3);
    pane.SetText("|a\n\nb");
    FindNext(editor, false, true);
    for (int i = 0; i < 3; ++i) ReplaceOnce(editor);
    EXPECT_EQ(pane.Text(), "// a\n// \n// b");
    for (const auto& [what, replaced] : {std::pair{"\\<", "-ab -c"}, {" *", "-a-b c"}}) {
        *editor.find = {.what = what, .replacement = "-", .regExp = true};
        pane.SetText("|ab c");
        for (int i = 0; i < 3; ++i) ReplaceOnce(editor);
        EXPECT_EQ(pane.Text(), replaced);
    }

    struct Case {
        const char *what, *replacement, *text, *replaced;
        int32_t count;
    };
    for (const Case& each :
         std::initializer_list<Case>{{"^", "> ", "a\n\nb", "> a\n> \n> b", 3},
                                     {"^", "> ", "a\r\n\r\nb", "> a\r\n> \r\n> b", 3},
                                     {"^", "> ", "\n", "> \n> ", 2},
                                     {"^  ", "", "    a\n  b\n c", "  a\nb\n c", 2},
                                     {"^a", "-\n", "aa\na", "-\na\n-\n", 2},
                                     {"\\<a", "", "aab ab", "ab b", 2},
                                     {"\\<", "v", "foo bar", "vfoo vbar", 2},
                                     {"$", ";", "a\n\nb", "a;\n;\nb;", 3},
                                     {"x*", "-", "xxab", "-a-b", 2},
                                     {"\\(a\\)b", "\\1\\1", "abab", "aaaa", 2}}) {
        pane.SetText(each.text);
        editor.find->what = each.what;
        editor.find->replacement = each.replacement;
        EXPECT_EQ(MarkAll(editor) > 0, true) << each.what;
        EXPECT_EQ(ReplaceAll(editor, false), each.count) << each.what;
        EXPECT_EQ(pane.Text(), each.replaced) << each.what;
    }
}

TEST_F(PaneTest, ReplacesOneByOne) {
    pane.SetText("|a b a");
    editor.find->what = "a";
    editor.find->replacement = "aa";
    ReplaceOnce(editor);  // finds it first
    EXPECT_EQ(pane.MarkedText(), "[a] b a");
    ReplaceOnce(editor);
    EXPECT_EQ(pane.MarkedText(), "aa b [a]");
    pane(SCI_SETSEL, 3, 4);  // something else
    ReplaceOnce(editor);
    EXPECT_EQ(pane.MarkedText(), "aa b [a]");
}

TEST_F(PaneTest, ReplacesAll) {
    struct Case {
        const char *text, *what, *replaced;
        bool inSelection;
        int32_t count;
    };
    editor.find->replacement = "two";
    for (const Case& each : std::initializer_list<Case>{
             {"one one|", "one", "two two|", false, 2},
             {"one| one one", "one", "one two two|", false, 2},  // from the selection, unwrapped
             {"one [one] one", "one", "one [two] one", true, 1},
             {"one [one o]ne", "one", "one [two o]ne", true, 1},
             {"one| one", "one", "one| one", true, -2},
             {"one|", "", "one|", false, -1},
             {"one|", "no", "one|", false, 0}}) {
        editor.find->what = each.what;
        editor.find->wrap = std::string(each.text).find("| one one") == std::string::npos;
        pane.SetText(each.text);
        EXPECT_EQ(ReplaceAll(editor, each.inSelection), each.count) << each.text;
        EXPECT_EQ(pane.MarkedText(), each.replaced) << each.text;
        EXPECT_EQ(editor.EditorProperties.LookupNumber("Replacements"), std::max(each.count, 0));
        if (each.count <= 0) continue;
        pane(SCI_UNDO);  // all in one step
        EXPECT_EQ(pane.Text().find("two"), std::string::npos);
    }
    EXPECT_EQ(editor.TakeMessages(),
              "Selection must not be empty for 'Replace in Selection' command.|\n"
              "Find string must not be empty for 'Replace All' command.|\n"
              "No replacements because string '^0' was not present.|no\n");
    EXPECT_EQ(ReplaceInAllBuffers(editor), 0);
    editor.TakeMessages();

    editor.find->what = "one";
    pane.SetText("[one]");
    editor.find->found = true;
    pane(SCI_SETREADONLY, true);
    ReplaceOnce(editor);
    ReplaceAll(editor, false);
    ReplaceInAllBuffers(editor);
    pane(SCI_SETREADONLY, false);
    const std::string told = "The text is read-only, so nothing was replaced.|\n";
    EXPECT_EQ(editor.TakeMessages(), told + told + told);
}

TEST_F(PaneTest, ReplacesInColumnsAndLines) {
    *editor.find = {.what = "x", .replacement = "yy"};
    pane(SCI_SETTEXT, 0, "xxx\nxxx\nxxx");
    pane(SCI_SETSELECTIONMODE, SC_SEL_RECTANGLE);
    pane(SCI_SETANCHOR, 1);
    pane(SCI_SETCURRENTPOS, 6);
    EXPECT_EQ(ReplaceAllInRange(editor, true), 2);
    EXPECT_EQ(pane.Text(), "xyyx\nxyyx\nxxx");
    pane(SCI_SETTEXT, 0, "xxx\nxxx\nxxx");
    pane(SCI_SETSEL, 1, 5);
    pane(SCI_SETSELECTIONMODE, SC_SEL_LINES);
    EXPECT_EQ(ReplaceAllInRange(editor, true), 6);
    // Whole lines end where the next one begins.
    *editor.find = {.what = "^", .replacement = "// ", .regExp = true};
    pane.SetText("[a\nb\n]c");
    EXPECT_EQ(ReplaceAllInRange(editor, true), 2);
    EXPECT_EQ(pane.MarkedText(), "[// a\n// b\n]c");
    editor.find->what = "$";
    pane.SetText("[a\nb]\n");
    EXPECT_EQ(ReplaceAllInRange(editor, true), 2);
    EXPECT_EQ(pane.MarkedText(), "[a// \nb// ]\n");
}

// Beside a plain loop over the text.
TEST_F(PaneTest, ReplacesAsALoopWould) {
    std::mt19937 random(3);
    const auto pick = [&](int most) {
        std::string text;
        for (int i = random() % (most + 1); i > 0; --i) text += "ab\n"[random() % 3];
        return text;
    };
    for (int round = 0; round < 300; ++round) {
        const std::string text = pick(12), what = pick(2) + "a", replacement = pick(3);
        std::string expected = text;
        int32_t count = 0;
        for (size_t at = 0; (at = expected.find(what, at)) != expected.npos; ++count) {
            expected.replace(at, what.size(), replacement);
            at += replacement.size();
        }
        *editor.find = {.what = what, .replacement = replacement};
        pane(SCI_SETTEXT, 0, text);
        ASSERT_EQ(ReplaceAllInRange(editor, false), count) << text << '|' << what;
        ASSERT_EQ(pane.Text(), expected) << text << '|' << what << '|' << replacement;
    }
}

TEST_F(PaneTest, MarksMatches) {
    pane.SetText("one\ntwo| one one\nno");
    editor.find->what = "one";
    EXPECT_EQ(MarkAll(editor), 3);
    EXPECT_EQ(pane.MarkedText(), "one\ntwo| one one\nno");
    EXPECT_EQ(MarkedLines(editor.panes.editor, BookmarkMarker), (std::vector<int32_t>{0, 1}));
    EXPECT_TRUE(pane(SCI_INDICATORVALUEAT, 8, 9));
    EXPECT_FALSE(pane(SCI_INDICATORVALUEAT, 8, 4));
    ClearFindMarks(editor);
    EXPECT_FALSE(pane(SCI_INDICATORVALUEAT, 8, 9));
    editor.find->wrap = false;
    EXPECT_EQ(MarkAll(editor), 2);
}

TEST_F(PaneTest, TakesTheWordAtTheCaret) {
    pane.SetText("a wo|rd");
    TakeSelectionAsFindText(editor, true);
    EXPECT_EQ(editor.find->what, "word");
    pane.SetText("[a\nb]");
    TakeSelectionAsFindText(editor, true);
    EXPECT_EQ(editor.find->what, "word");
}
