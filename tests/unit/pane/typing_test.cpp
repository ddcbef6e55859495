// What helps while a script is written: call tips, lists of words, abbreviations, comments.
#include "editor/pane/typing.h"
#include "editor/extensions/extension.h"
#include "editor/pane/abbreviations.h"
#include "editor/pane/api_word_list.h"
#include "editor/pane/call_tips.h"
#include "editor/pane/comments.h"
#include "editor/pane/completion.h"
#include "editor/pane/macros.h"
#include "editor/pane/typing_state.h"
#include "tests/unit/pane/editor_fixture.h"

TEST_F(PaneTest, CallTipsFollowTheArguments) {
    editor.api->SetText("MsgBox{text, title} Shows it\nMsgBoxEx{text}\nLen{text}\n");
    pane(SCI_SETTEXT, 0, "");
    // Gives "" when no tip is shown, so one comparison checks both that a tip is open and which
    // definition it holds.
    const auto highlighted = [&] {
        const CallTip& tip = editor.typing->tip;
        return pane(SCI_CALLTIPACTIVE) ? tip.definition : "";
    };
    // The lower-case name finds MsgBox, so case does not count here, and MsgBoxEx with the same
    // beginning is not taken instead.
    Type(u"msgbox{");
    EXPECT_EQ(highlighted(), "MsgBox{text, title} Shows it");
    // A whole call typed inside the arguments: once its brace is closed, the tip of the outer call
    // has to be back.
    Type(u"Len{vA}");
    EXPECT_EQ(highlighted(), "MsgBox{text, title} Shows it");
    Type(u", 'x'");
    EXPECT_TRUE(pane(SCI_CALLTIPACTIVE));
    // This brace closes the outer call and with it the tip, while the comma before it left the tip
    // open.
    Type(u"}");
    EXPECT_FALSE(pane(SCI_CALLTIPACTIVE));
    // U+0128 cut to one byte is 0x28, which is "(", and U+017B is 0x7B, which is "{". With Len
    // before them, a handler that narrowed the character would open a tip here.
    Type(u" Len\u0128\u017b");  // their codes end like those of "(" and "{"
    EXPECT_FALSE(pane(SCI_CALLTIPACTIVE));
    // The name is found from the caret backwards, over the first argument, the brace and the space
    // in front of it. That Len has one parameter and the caret is at a second does not matter.
    pane.SetText("a = Len {vB, |");
    OpenCallTip(editor);
    EXPECT_EQ(highlighted(), "Len{text}");
    // The tip has to go first, or the last check would see this one instead of what OpenCallTip
    // does without a call around the caret.
    pane(SCI_CALLTIPCANCEL);
    pane.SetText("a = |");
    OpenCallTip(editor);
    EXPECT_FALSE(pane(SCI_CALLTIPACTIVE));
}

TEST_F(PaneTest, CallTipsOfOneName) {
    editor.api->SetText("Get(a)\nGet(b)\nGetAll(c)\n");
    pane.SetText("Get(|");
    OpenCallTip(editor);
    // Scintilla draws \001 and \002 as an up and a down arrow. They stand here because Get has two
    // definitions; GetAll is not counted among them.
    EXPECT_EQ(editor.typing->tip.definition, "\001\002Get(a)");
    // Scintilla reports 1 for a click on the up arrow and 2 for the down arrow. So 2 goes on to
    // the next definition and 1 goes back.
    HandleCallTipClick(editor, 2);
    HandleCallTipClick(editor, 2);  // there is no third one
    EXPECT_EQ(editor.typing->tip.definition, "\001\002Get(b)");
    HandleCallTipClick(editor, 1);
    EXPECT_EQ(editor.typing->tip.definition, "\001\002Get(a)");
    // The definition now ends behind the first ")". What follows moves to a line of its own, and
    // the down arrow goes to the start of that line.
    editor.options.callTipEndDefinition = ")";
    editor.api->SetText("Get(a) first\nGet(b) second\nSet(a) third\n");
    OpenCallTip(editor);
    EXPECT_EQ(editor.typing->tip.definition, "\001Get(a)\n\002 first");
    // Set has a single definition, so the text is split in the same way but gets no arrows.
    pane.SetText("Set(|");
    OpenCallTip(editor);
    EXPECT_EQ(editor.typing->tip.definition, "Set(a)\n third");
}

TEST_F(PaneTest, CompletesWords) {
    // Cancels a list left from the call before, asks for completion and accepts the selected
    // entry. The result is the text with its caret, or "" if no list came up, so a case tells what
    // was chosen and not just that something was offered.
    const auto list = [&](const char* text, bool onlyOneWord) -> std::string {
        pane(SCI_AUTOCCANCEL);
        pane.SetText(text);
        StartWordCompletion(editor, onlyOneWord);
        if (!pane(SCI_AUTOCACTIVE)) return "";
        char shown[100] = {};
        pane(SCI_AUTOCGETCURRENTTEXT, 0, reinterpret_cast<intptr_t>(shown));
        pane(SCI_AUTOCCOMPLETE);
        return pane.MarkedText();
    };
    // With onlyOneWord two candidates, Print and Prompt, are one too many and no list opens.
    EXPECT_EQ(list("Print Prompt Pr|", true), "");
    // Print stands there twice but counts as one word, and xPro is no candidate because the typed
    // letters must begin the word.
    EXPECT_EQ(list("Print Print xPro Pr|", true), "Print Print xPro Print|");
    // Case is ignored, so PRa fits Pr, and the typed letters are replaced to match it. Pz does not
    // fit.
    EXPECT_EQ(list("Pz PRa Pr|", false), "Pz PRa PRa|");
    // A number being typed gets no list, although 123 begins with 12.
    EXPECT_EQ(list("123 12|", false), "");
    // A word equal to what is typed already would complete nothing, so it is not offered.
    EXPECT_EQ(list("Pr Pr|", false), "");
    editor.options.autoCompleteIgnoreCase = false;
    EXPECT_EQ(list("PRa Pr|", false), "");

    editor.options.autoCompleteIgnoreCase = true;
    editor.api->SetText("Doc.Name\nDoc.Next\nDoc.Name(x) {y}\nOther\n");
    pane(SCI_SETTEXT, 0, "");
    // The dot itself opens the list from the API words. Typing "ne" then narrows it to Doc.Next,
    // and accepting that also corrects the case of "doc." in front.
    Type(u"doc.");
    ASSERT_TRUE(pane(SCI_AUTOCACTIVE));
    Type(u"ne");
    PressKeys({VK_TAB});
    EXPECT_EQ(pane.Text(), "Doc.Next");
    // The string is changed in place, and a run of equal words shrinks to one.
    std::string words = "a a b b b c";
    RemoveAdjacentDuplicateWords(words);
    EXPECT_EQ(words, "a b c");
}

TEST_F(PaneTest, OffersPropertiesInTheOutputPane) {
    editor.EditorProperties.Clear();
    Set("FileName", "x");
    output.SetText("$(|");
    // SetText puts the text in without typing it, so the handler is called by hand with the
    // character that would have been typed last.
    HandleOutputCharAdded(editor, '(');
    ASSERT_TRUE(output(SCI_AUTOCACTIVE));
    output(SCI_AUTOCCOMPLETE);
    // Accepting the entry also supplies the closing parenthesis.
    EXPECT_EQ(output.Text(), "$(FileName)");
}

TEST_F(PaneTest, ExpandsAbbreviations) {
    // In an expansion a single bar is the place of the caret and a doubled one is a plain bar. The
    // doubled backslashes of C++ leave \n and \t as two characters each, which the expansion turns
    // into line ends and indentation.
    EditorPropertyFile& abbreviations = editor.AbbreviationProperties;
    abbreviations.Define("if", "If |\\n\\t\\nEndIf");
    abbreviations.Define("or", "a || b\u00e4");
    abbreviations.Define("tag", "<b>|</b>");
    abbreviations.Define("loop", "Loop |\\n\\t|\\nEndLoop\\n");
    abbreviations.Define("note", "Note: ");
    struct Case {
        const char *text, *expanded;
    };
    // The lines added by "if" take over the two blanks in front of it, and \t adds two more, which
    // makes four. "or" is found at the end of "xor", so no word has to begin there. It has no
    // single bar, and the caret ends up behind the expansion. "none" is not defined and leaves the
    // text alone.
    for (const Case& each : std::initializer_list<Case>{
             {"  if|", "  If |\n    \n  EndIf"}, {"xor|y", "xa | b\u00e4|y"}, {"none|", "none|"}}) {
        pane.SetText("");
        pane(SCI_SETTEXT, 0, std::string(each.text).erase(std::string(each.text).find('|'), 1));
        // The bar is taken out of the text before, so its index is the caret's position; these
        // texts are ASCII, with one byte for a character.
        pane(SCI_GOTOPOS, std::string(each.text).find('|'));
        ExpandAbbreviation(editor);
        const std::string caretInside = each.expanded;
        EXPECT_EQ(pane.MarkedText(), caretInside);
    }
    // Of the three cases "none" alone gives a warning.
    EXPECT_EQ(editor.CountWarnings(Warning::NotFound), 1);
    // In the Windows code page.
    abbreviations.Define("gr\xFC",
                         "Gr\xFC\xDF"
                         "e");
    pane.SetText("gr\u00fc|");
    ExpandAbbreviation(editor);
    // The pane holds UTF-8, so both the name looked up and the text inserted have to be converted
    // on the way.
    EXPECT_EQ(pane.MarkedText(), "Gr\u00fc\u00dfe|");

    struct Insertion {
        const char *name, *text, *inserted;
    };
    // A selection takes the place of the bar and stays selected. Without a bar the text goes in
    // front of the selection. "loop" has two bars: the caret goes to the first and the selected
    // lines to the second, indented one step further. The \n at its end starts a line with the old
    // indentation, which leaves two blanks before the line end that was there.
    for (const Insertion& each : std::initializer_list<Insertion>{
             {"tag", "a [word]", "a <b>[word]</b>"},
             {"tag", "a |", "a <b>|</b>"},
             {"note", "|a", "Note: |a"},
             {"note", "[a]", "Note: [a]"},
             {"loop", "  [a\n  b]\n", "  Loop |\n    a\n    b\n  EndLoop\n  \n"},
             {"", "a|", "a|"}}) {
        // Here the name comes from this field, not from the text before the caret as in
        // ExpandAbbreviation.
        editor.abbreviation = each.name;
        pane.SetText(each.text);
        InsertAbbreviation(editor);
        EXPECT_EQ(pane.MarkedText(), each.inserted) << each.name;
    }
}

TEST_F(PaneTest, TogglesBlockComments) {
    struct Case {
        const char *text, *commented;
    };
    // In the first case "// " goes behind the indentation and the empty line is left out. The
    // selection began at 0 and moves by the three characters added, to 3, which is between the two
    // slashes. The second case keeps the caret at the front of the selection. In the third the
    // selection ends at the start of a line, and that line is not commented.
    for (const Case& each : std::initializer_list<Case>{{"[  a\n\nb]", "  /[/ a\n\n// b]"},
                                                        {"]a\nb[", "// ]a\n// b["},
                                                        {"[a\n]b", "// [a\n]b"},
                                                        {"  a|", "  // a|"}}) {
        pane.SetText(each.text);
        // Taken without caret and selection: toggling twice has to bring back the text, but the
        // selection may differ.
        const std::string before = pane.Text();
        ToggleBlockComment(editor);
        EXPECT_EQ(pane.MarkedText(), each.commented) << each.text;
        ToggleBlockComment(editor);
        EXPECT_EQ(pane.Text(), before) << each.text;
    }
    // A comment mark without the blank behind it is removed as well.
    pane.SetText("//|a");
    ToggleBlockComment(editor);
    EXPECT_EQ(pane.MarkedText(), "|a");
    // The mark now goes to column 0 and the two blanks of indentation follow it, hence three
    // blanks before the "a".
    Set("comment.block.at.line.start.dvq", "1");
    pane.SetText("  a|");
    ToggleBlockComment(editor);
    EXPECT_EQ(pane.MarkedText(), "//   a|");
    editor.language = "none";
    ToggleBlockComment(editor);
    EXPECT_EQ(editor.TakeMessages(),
              "Block comment variable 'comment.block.none' is not defined in property files\n");
}

TEST_F(PaneTest, InsertsBoxAndStreamComments) {
    struct Case {
        void (*comment)(ZedOVOved& editor);
        const char *text, *commented;
    };
    // A box around one line closes on that line, and a line that is a box already stays as it is.
    // A selection that ends at the start of a line leaves that line, here "c", outside the box. A
    // stream comment takes the selection or else the word around the caret; with the caret at the
    // beginning of a word or among blanks nothing happens.
    for (const Case& each :
         std::initializer_list<Case>{{InsertBoxComment, "a|\nb", "/* a|  */\nb"},
                                     {InsertBoxComment, "/* a|  */", "/* a|  */"},
                                     {InsertBoxComment, "[a\nb\n]c", "/* [a\n * b]\n */\nc"},
                                     {InsertBoxComment, "[a\nb]", "/* [a\n * b]\n */"},
                                     {InsertStreamComment, "a va|lue b", "a /* [value] */ b"},
                                     {InsertStreamComment, "a [val]ue", "a /* [val] */ue"},
                                     {InsertStreamComment, "a |value", "a |value"},
                                     {InsertStreamComment, "  |", "  |"}}) {
        pane.SetText(each.text);
        each.comment(editor);
        EXPECT_EQ(pane.MarkedText(), each.commented) << each.text;
    }
}

// Steps come from other programs.
TEST_F(PaneTest, PerformsOnlyRecordedSteps) {
    pane.SetText("one\ntwo|");
    for (const char* step : {"2170;00S;0;, three",  // replaces the selection
                             "92024;000;1;",        // goes to a line
                             "2003;00S;-5;> ",      // inserts outside the text
                             "2001;00S;99999;+",    // adds more than there is
                             "2170;00I;0;4096",     // an address
                             "2182;00I;100;4096",   // reads the text to an address
                             "2358;000;0;0",        // another document
                             "2313;000;0;0;", "2170", "", ";;;", "2003;00S"})
        PerformMacroStep(editor, step);
    // Position -5 was taken as 0, and of the 99999 characters asked for just the one "+" was
    // added. It stands before "two", where the caret had been put. The later steps changed
    // nothing.
    EXPECT_EQ(pane.Text(), "> one\n+two, three");

    StartMacroRecording(editor);
    // Drops the notifications heard so far, so that the count below starts at 0 and gives one
    // record for each of the two characters.
    frame.Forget();
    Type(u"(a");
    EXPECT_EQ(frame.Count(SCN_MACRORECORD), 2);
    EXPECT_FALSE(pane(SCI_CALLTIPACTIVE));
    StopMacroRecording(editor);
    // The count must stay at 2 after this, as recording has stopped.
    Type(u"b");
    EXPECT_EQ(frame.Count(SCN_MACRORECORD), 2);
}

class MacroKeeper : public Extension {
  public:
    bool Start(ExtensionAPI&) override { return false; }
    bool Finish() override { return false; }
    bool ClearScripts() override { return false; }
    bool LoadScript(const FilePath&) override { return false; }
    // Keeps the last event alone, with verb and text joined by a colon so that one comparison
    // checks both. True marks the event as handled.
    bool MacroEvent(const std::string& verb, const std::string& text) override {
        told = verb + ":" + text;
        return true;
    }
    std::string told;
};

TEST_F(PaneTest, AnswersStepsThatAsk) {
    const auto keeper = std::make_shared<MacroKeeper>();
    editor.extension = keeper;
    // The first answer is 7 because the caret is behind "two": four characters for "one" with its
    // line end and three more. A kind of answer that is not known, a line that does not exist and
    // a message without text still get an answer, with nothing behind the last colon. The last
    // step asks for none, so the extension is not told.
    for (const auto& [step, answer] : std::initializer_list<std::pair<const char*, const char*>>{
             {"2008;I00;0;", "macro:intinfo:7"},
             {"2166;I00;4;", "macro:intinfo:1"},
             {"2267;I0I;0;1", "macro:intinfo:3"},
             {"2008;X00;0;", "macro:intinfo:"},
             {"2161;S00;0;", "macro:stringinfo:two"},
             {"2027;S00;0;", "macro:stringinfo:two\n"},
             {"2153;S00;0;", "macro:stringinfo:one\n"},
             {"2153;S00;9;", "macro:stringinfo:"},
             {"2182;S00;0;", "macro:stringinfo:one\ntwo\n"},
             {"2006;S00;0;", "macro:stringinfo:"},
             {"2170;000;0;", ""},
         }) {
        pane.SetText("one\n[two]\n");
        // Without this the last case, which expects "", would see the answer of the case before
        // it.
        keeper->told.clear();
        PerformMacroStep(editor, step);
        EXPECT_EQ(keeper->told, answer) << step;
    }
    pane.SetText("one\n[two]\n");
    // Both ends at 4 make the selection empty. The answer then has to come with an empty text,
    // which differs from no answer at all.
    editor.panes.editor.Send(SCI_SETSEL, 4, intptr_t{4});
    PerformMacroStep(editor, "2161;S00;0;");
    EXPECT_EQ(keeper->told, "macro:stringinfo:");

    // No number is taken for more than a number.
    for (uint32_t message = 2000; message < 4100; ++message) {
        for (const char* number : {"-1", "3", "4096", "2147483647"}) {
            pane.SetText("one\n[two]\n");
            const std::string start = std::to_string(message) + ";I0I;" + number + ";";
            PerformMacroStep(editor, start + number);
        }
    }
}
