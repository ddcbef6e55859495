// Braces, blocks and lines: where they are, how they fold, how far they are indented.
#include "base/strings.h"
#include "editor/files/text_layout_settings.h"
#include "editor/pane/braces.h"
#include "editor/pane/folding.h"
#include "editor/pane/indentation.h"
#include "editor/pane/markers.h"
#include "editor/pane/pane_text.h"
#include "editor/pane/preprocessor.h"
#include "editor/shell/settings_pass.h"
#include "tests/unit/pane/editor_fixture.h"

TEST_F(PaneTest, GoesToMatchingBraces) {
    struct Case {
        const char *text, *moved, *selected;
    };
    for (const Case& each :
         std::initializer_list<Case>{{"a(|b)c", "a(b|)c", "a([b])c"},  // inside
                                     {"a(b)|c", "a|(b)c", "a](b)[c"},  // outside
                                     {"a|(b)c", "a(b)|c", "a[(b)]c"},  // before it
                                     {"a(b|)c", "a(|b)c", "a(]b[)c"},
                                     {"a(|b", "a(|b", "a(|b"},  // no partner
                                     {"a = // (\n|(b)", "a = // (\n(b)|", "a = // (\n[(b)]"},
                                     {"a b|c", "a b|c", "a b|c"}}) {
        pane.SetText(each.text);
        pane(SCI_COLOURISE, 0, -1);
        GoToMatchingBrace(editor, false);
        EXPECT_EQ(pane.MarkedText(), each.moved);
        pane.SetText(each.text);
        pane(SCI_COLOURISE, 0, -1);
        GoToMatchingBrace(editor, true);
        EXPECT_EQ(pane.MarkedText(), each.selected);
    }
}

TEST_F(PaneTest, GoesToPreprocessorConditions) {
    editor.options.preprocessorSymbol = '#';
    editor.options.preprocessorStart = "if ifdef";
    editor.options.preprocessorMiddle = "else";
    editor.options.preprocessorEnd = "endif";
    const char* text = "a\n#if|\n# ifdef x\n#endif\n #else\n#endif\nb";
    pane.SetText(text);
    GoToMatchingPreprocessorCondition(editor, true, false);
    EXPECT_EQ(CaretLine(editor.panes.editor), 4);
    GoToMatchingPreprocessorCondition(editor, true, false);
    EXPECT_EQ(CaretLine(editor.panes.editor), 5);
    GoToMatchingPreprocessorCondition(editor, false, true);
    EXPECT_EQ(pane.MarkedText(), "a\n#if\n# ifdef x\n#endif\n] #else\n[#endif\nb");
    EXPECT_TRUE(editor.warnings.empty());
    pane(SCI_GOTOPOS, 0);
    GoToMatchingPreprocessorCondition(editor, true, false);
    EXPECT_EQ(editor.CountWarnings(Warning::NotFound), 1);
    EXPECT_EQ(ClassifyPreprocessorLine(editor, "#" + std::string(32, 'i')), PreprocessorLine::None);
}

TEST_F(PaneTest, IndentsBlocksWhileTyping) {
    pane(SCI_SETTEXT, 0, "");
    Type(u"if vA = 1");
    PressKeys({VK_RETURN});
    Type(u"vB = 2;");
    PressKeys({VK_RETURN});
    Type(u"Else");
    PressKeys({VK_RETURN});
    Type(u"vB = 3;");
    PressKeys({VK_RETURN});
    Type(u"endif");
    PressKeys({VK_RETURN});
    Type(u"vC = 1; // If");
    PressKeys({VK_RETURN});
    EXPECT_EQ(pane.MarkedText(), "if vA = 1\n  vB = 2;\nElse\n  vB = 3;\nendif\nvC = 1; // If\n|");
}

TEST_F(PaneTest, IndentsBracesWhileTyping) {
    editor.options.blockStart = {10, "{"};
    editor.options.blockEnd = {10, "}"};
    pane.SetText("  a {|");
    PressKeys({VK_RETURN});
    EXPECT_EQ(pane.MarkedText(), "  a {\n    |");
    Type(u"}");
    EXPECT_EQ(pane.MarkedText(), "  a {\n  }|");
    Type(u"}");  // not the first one of its line
    EXPECT_EQ(pane.MarkedText(), "  a {\n  }}|");
    Apply({{"indent.maintain.*.dvq", "1"}});
    pane.SetText("  a\n\n|b");
    KeepIndentation(editor, '\r');
    EXPECT_EQ(pane.MarkedText(), "  a\n\n|b");
    KeepIndentation(editor, '\n');
    EXPECT_EQ(pane.MarkedText(), "  a\n\n  |b");
}

TEST_F(PaneTest, ConvertsIndentation) {
    const std::string wide(1000, ' ');
    pane(SCI_SETTABWIDTH, 4);
    pane(SCI_SETTEXT, 0, "          a  b\n" + wide + "c\n\td\n   ");
    ConvertLineIndentation(editor, 4, true);
    EXPECT_EQ(pane.Text(), "\t\t  a  b\n" + wide + "c\n\td\n   ");
    ConvertLineIndentation(editor, 0, false);
    EXPECT_EQ(pane.Text(), "          a  b\n" + wide + "c\n    d\n   ");
    pane(SCI_UNDO);
    EXPECT_EQ(pane.Text(), "\t\t  a  b\n" + wide + "c\n\td\n   ");
}

TEST_F(PaneTest, SetsIndentationAndKeepsTheSelection) {
    pane.SetText("    |    a");
    SetLineIndent(editor.panes.editor, 0, 2);
    EXPECT_EQ(pane.MarkedText(), "  |a");
    pane.SetText("  [ab]");
    SetLineIndent(editor.panes.editor, 0, 6);
    EXPECT_EQ(pane.MarkedText(), "      [ab]");
    SetLineIndent(editor.panes.editor, 0, -1);
    EXPECT_EQ(pane.MarkedText(), "      [ab]");
}

TEST_F(PaneTest, Folds) {
    pane(SCI_SETTEXT, 0, "If a\nIf b\nvC = 1;\nEndIf\nEndIf\nLoop Forever\nvD = 1;\nEndLoop\n");
    pane(SCI_COLOURISE, 0, -1);
    const std::vector<int32_t> all{0, 1, 2, 3, 4, 5, 6, 7, 8};
    HandleMarginClick(editor, 0, 0);
    EXPECT_EQ(VisibleLines(), (std::vector<int32_t>{0, 4, 5, 6, 7, 8}));
    HandleMarginClick(editor, 0, 0);
    EXPECT_EQ(VisibleLines(), all);
    HandleMarginClick(editor, 0, 2);
    EXPECT_EQ(VisibleLines(), (std::vector<int32_t>{0, 4, 5, 6, 7, 8}));
    EXPECT_FALSE(pane(SCI_GETFOLDEXPANDED, 1));
    HandleMarginClick(editor, 0, 2);
    EXPECT_EQ(VisibleLines(), all);
    EXPECT_TRUE(pane(SCI_GETFOLDEXPANDED, 1));
    HandleMarginClick(editor, 0, 3);
    EXPECT_EQ(VisibleLines(), (std::vector<int32_t>{0, 4, 5, 7, 8}));
    // No line stays hidden when the first line of its block goes.
    pane(SCI_DELETERANGE, 0, 5);
    pane(SCI_COLOURISE, 0, -1);
    EXPECT_EQ(VisibleLines(), (std::vector<int32_t>{0, 1, 2, 3, 4, 6, 7}));

    pane(SCI_SETTEXT, 0, "If a\nvB = 1;\nEndIf\nEndIf\nIf a\nvB = 1;\nEndIf\n");
    ToggleFoldAll(editor);
    EXPECT_EQ(VisibleLines(), (std::vector<int32_t>{0, 2, 3, 4, 6, 7}));
    ToggleFoldAll(editor);
    EXPECT_EQ(VisibleLines().size(), 8u);
}

// Numbers that users give, and other programs: "goto:0".
TEST_F(PaneTest, StaysOnLinesThatThereAre) {
    pane(SCI_SETTEXT, 0, "If a\nvB = 1;\nEndIf\nvC = 1;\n");
    ToggleFoldAll(editor);
    for (const auto& [asked, reached] :
         {std::pair(-1, 0), {INT32_MIN, 0}, {3, 3}, {5, 4}, {INT32_MAX, 4}}) {
        GoToLineRevealed(editor, asked);
        EXPECT_EQ(CaretLine(editor.panes.editor), reached) << asked;
    }
}

TEST_F(PaneTest, LeavesLineEndsOfReadOnlyTextsAlone) {
    pane(SCI_SETTEXT, 0, "a\nb\r\nc\r");
    pane(SCI_SETREADONLY, true);
    for (const int mode : {SC_EOL_CRLF, SC_EOL_CR, SC_EOL_LF})
        editor.panes.editor.Send(SCI_CONVERTEOLS, mode);
    EXPECT_EQ(pane.Text(), "a\nb\r\nc\r");
    pane(SCI_SETREADONLY, false);
    editor.panes.editor.Send(SCI_CONVERTEOLS, SC_EOL_LF);
    EXPECT_EQ(pane.Text(), "a\nb\nc\n");
}

// A property file comes with the scripts that lie beside it, and is read when one is opened.
TEST_F(PaneTest, SurvivesAnyPropertyFile) {
    constexpr char Numbers[] =
        "autocomplete.choose.single backspace.unindents blank.margin.left blank.margin.right "
        "bookmark.alpha buffered.draw cache.layout caret.line.back.alpha caret.period "
        "caret.policy.lines caret.policy.width caret.sticky caret.width character.set "
        "code.page dwell.period edge.column edge.mode end.at.last.line fold.flags "
        "fold.margin.width fold.symbols horizontal.scroll.width horizontal.scrollbar "
        "indent.size line.margin.width magnification margin.width output.code.page "
        "print.colour.mode print.magnification selection.alpha tab.indents tabsize "
        "two.phase.draw use.tabs view.eol view.indentation.guides view.whitespace "
        "visible.policy.lines wrap wrap.style wrap.visual.flags wrap.visual.flags.location "
        "wrap.visual.startindent";
    for (const auto& [number, picture] : {std::pair("-2147483648", "none"),
                                          {"-1", "/* XPM"},
                                          {"0", "/* XPM */"},
                                          {"7", "x"},
                                          {"2147483647", ""}}) {
        for (const std::string& key : SplitText(Numbers, " ")) Set(key.c_str(), number);
        Set("style.*.32", (std::string("size:") + number).c_str());
        Set("bookmark.pixmap", picture);
        ReadStartupFlags(editor);
        editor.ApplyAllSettings();
        ApplyStartupSettings(editor);
        ApplyIndentSettings(editor);
        pane.SetText("If a\n\tvB = 1;|\nEndIf\n");
        AddMarker(editor.panes.editor, BookmarkMarker, 1);
        PressKeys({VK_RETURN});
        PressKeys({VK_TAB});
        UpdateWindow(pane.window);
        EXPECT_EQ(pane(SCI_GETLINECOUNT), 5) << number;
    }
}

// While a block is being written, everything below belongs to it, the empty last line, too.
TEST_F(PaneTest, FoldsUnfinishedBlocks) {
    pane(SCI_SETTEXT, 0, "vA = 1;\nIf a\nvB = 1;\n");
    pane(SCI_COLOURISE, 0, -1);
    HandleMarginClick(editor, 8, 0);
    EXPECT_EQ(VisibleLines(), (std::vector<int32_t>{0, 1}));
    pane(SCI_INSERTTEXT, 0, "Loop\n");
    pane(SCI_COLOURISE, 0, -1);
    HandleMarginClick(editor, 13, 0);
    EXPECT_EQ(VisibleLines().size(), 5u);
}

TEST_F(PaneTest, Bookmarks) {
    const Pane& editorPane = editor.panes.editor;
    pane.SetText("a\nb|\nc\nd");
    ToggleMarker(editorPane, BookmarkMarker);
    GoToNextBookmark(editor, true, false);
    EXPECT_EQ(editor.CountWarnings(Warning::NoOtherBookmark), 1);
    AddMarker(editorPane, BookmarkMarker, 3);
    AddMarker(editorPane, BreakpointMarker, 3);
    GoToNextBookmark(editor, false, true);
    EXPECT_EQ(pane.MarkedText(), "a\nb[\nc\n]d");
    GoToNextBookmark(editor, true, false);
    EXPECT_EQ(pane.MarkedText(), "a\n|b\nc\nd");
    ToggleMarker(editorPane, BookmarkMarker);
    EXPECT_FALSE(HasMarker(editorPane, BookmarkMarker));
    EXPECT_TRUE(HasMarker(editorPane, BreakpointMarker, 3));
}

TEST_F(PaneTest, ReadsWordsAndTags) {
    const Pane& editorPane = editor.panes.editor;
    pane.SetText("foo|_bar+baz");
    TextRange range = GetSelectionRange(editorPane);
    EXPECT_EQ(GrabExtendedRange(editor, editorPane, range, IsWordCharForSelection, false),
              "foo_bar");
    EXPECT_EQ(range.end, 7);
    EXPECT_EQ(GrabSelectionOrFileName(editor), "foo_bar+baz");
    editor.options.wordCharacters = "abc";
    EXPECT_EQ(GrabSelectionOrWord(editor, true), "");
    pane.SetText("[a\n\n]");
    EXPECT_EQ(GrabSelectionOrWord(editor, true), "a\n");
    PublishSelectionProperties(editor);
    EXPECT_EQ(editor.EditorProperties.Lookup("SelectionEndLine"), "3");
    EXPECT_EQ(CopyLineText(editorPane, 0, 10), "a");
    struct Case {
        const char *text, *address;
    };
    for (const Case& each : std::initializer_list<Case>{{"|x\t/^int main()$/\n", "int main()"},
                                                        {"|x\t/^int", "int"},
                                                        {"|x\t42;", "42"},
                                                        {"|x\n\t42;", ""},
                                                        {"x|\t42", ""},
                                                        {"x|", ""}}) {
        pane.SetText(each.text);
        EXPECT_EQ(ReadTagAddressAfterSelection(editor), each.address) << each.text;
    }
}

TEST_F(PaneTest, OthersMayCallIt) {
    pane(SCI_SETTEXT, 0, "abc");
    void* pointer = reinterpret_cast<void*>(pane(SCI_GETDIRECTPOINTER));
    EXPECT_EQ(Scintilla_DirectFunction(pointer, SCI_GETLENGTH, 0, 0), 3);
}

TEST_F(PaneTest, KeepsChangesInsideTheText) {
    const Pane& editorPane = editor.panes.editor;
    constexpr intptr_t Places[] = {-7, -1, 0, 2, 3, 4, 1000};
    for (const intptr_t first : Places) {
        for (const intptr_t second : Places) {
            pane(SCI_SETTEXT, 0, "abc");
            for (const uint32_t message :
                 {SCI_STARTSTYLING, SCI_SETSTYLING, SCI_INDICATORFILLRANGE, SCI_INDICATORCLEARRANGE,
                  SCI_SETTARGETSTART, SCI_SETTARGETEND, SCI_SETTARGETRANGE, SCI_DELETERANGE})
                editorPane.Send(message, first, second);
            editorPane.Send(SCI_REPLACETARGET, 1, "x");
            editorPane.Send(SCI_INSERTTEXT, first, "y");
            EXPECT_LE(pane(SCI_GETLENGTH), 5);
        }
    }
}
