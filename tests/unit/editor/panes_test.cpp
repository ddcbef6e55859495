#include "editor/export/export_commands.h"
#include "editor/files/selected_text.h"
#include "editor/files/text_layout_settings.h"
#include "editor/lexers/lexer.h"
#include "editor/pane/pane_styles.h"
#include "editor/shell/message_jump.h"
#include "tests/unit/editor/editor_with_panes.h"

namespace {

class EditorPanes : public EditorWithPanes {
  protected:
    // A script with its lexer, as the settings of a file would have it.
    void ShowScript(std::string_view script) {
        EditorProperties.ReadPropertyText("fold=1\nlexer.*.dvq=dvq\n");
        currentPath = Path("x.dvq");
        language = ByFile("lexer.");
        lexer->ReadSettings(*this);
        text(SCI_SETLEXER, SCLEX_CONTAINER);
        text(SCI_SETTEXT, 0, script);
    }
};

TEST_F(EditorPanes, AskForColoursAndFolds) {
    ShowScript("If x\n y;\nEndIf\n");
    text(SCI_COLOURISE, 0, -1);
    EXPECT_EQ(text(SCI_GETSTYLEAT, 0), ScriptStyle::Keyword);
    EXPECT_EQ(text(SCI_GETSTYLEAT, 9), ScriptStyle::Keyword);
    EXPECT_TRUE(text(SCI_GETFOLDLEVEL, 0) & FoldLevel::Header);
    EXPECT_EQ(text(SCI_GETLASTCHILD, 0, -1), 1);
}

TEST_F(EditorPanes, AreDressed) {
    constexpr uint32_t GetFore = 2481, GetBold = 2483, GetSize = 2485;
    EditorProperties.ReadPropertyText(
        "style.*.32=size:9,fore:#FF0000\nstyle.dvq.5=bold\nstyle.errorlist.32=size:7\n"
        "font.monospace=size:20\n");
    language = "dvq";
    ApplyFontSettings(*this);
    EXPECT_EQ(text(GetSize, 5), 9);
    EXPECT_EQ(text(GetFore, 7), 0xFF);
    EXPECT_EQ(text(GetBold, 5), 1);
    EXPECT_EQ(text(GetBold, 6), 0);
    EXPECT_EQ(output(GetSize, 5), 7);
    buffers.ShownBuffer().monospaced = true;
    ApplyFontSettings(*this);
    EXPECT_EQ(text(GetSize, 5), 20);
    EXPECT_EQ(text(GetSize, STYLE_LINENUMBER), 9);
}

TEST_F(EditorPanes, KeepTheLayoutOfTheirText) {
    EditorProperties.ReadPropertyText(
        "eol.mode=CRLF\ntabsize=3\nuse.tabs.*.dvq=0\nindent.size=5\n");
    currentPath = Path("x.dvq");
    text(SCI_SETTEXT, 0, "a\n\tb\n\tc\n");
    ApplyIndentSettings(*this);
    EXPECT_EQ(text(SCI_GETTABWIDTH), 3);
    EXPECT_EQ(text(SCI_GETUSETABS), 0);
    EXPECT_EQ(text(SCI_GETINDENT), 5);
    DetectEolMode(*this);
    EXPECT_EQ(text(SCI_GETEOLMODE), SC_EOL_LF);
    DetectIndentation(*this);
    EXPECT_EQ(text(SCI_GETUSETABS), 1);
}

TEST_F(EditorPanes, JumpToMessages) {
    Store("x.dvq", "one\ntwo\nthree\n");
    ShowScript("one\ntwo\nthree\n");
    output(SCI_SETTEXT, 0,
           "Hello\nZym: Wrong At Line(3) in File(" + Path("x.dvq") +
               ")\nHello\n"
               "Zym: Wrong At Line(2) in File(x.dvq)");
    JumpToMessage(*this, -1);
    EXPECT_EQ(text(SCI_LINEFROMPOSITION, text(SCI_GETCURRENTPOS)), 1);
    EXPECT_EQ(EditorProperties.Lookup("CurrentMessage"), "Zym: Wrong At Line(2) in File(x.dvq)");
    EXPECT_EQ(text(SCI_MARKERGET, 1) & 1, 1);
    EXPECT_EQ(output(SCI_MARKERGET, 3) & 1, 1);
    JumpToMessage(*this, -1);
    EXPECT_EQ(output(SCI_MARKERGET, 1) & 1, 1);  // what is no message is left out
    EditorProperties.Define("error.select.line", "1");
    JumpToMessage(*this, 0);
    EXPECT_EQ(text.MarkedText(), "one\ntwo\n]three\n[");
}

TEST_F(EditorPanes, ShowWhatToolsPrint) {
    options.timeCommands = true;
    commands->QueueCommand({.command = "cmd /c echo $(word)& exit 0"});
    commands->QueueCommand({.command = "cmd /c exit 3"});
    commands->QueueCommand({.command = "never"});
    EditorProperties.Define("word", "Hello");
    commands->PrepareExecution();
    EXPECT_TRUE(toolRunning);
    commands->QueueCommand({.command = "too late"});
    ASSERT_TRUE(Until([this] { return !toolRunning; }));
    const std::string printed = output.Text();
    EXPECT_TRUE(printed.starts_with(">cmd /c echo Hello& exit 0\nHello\r\n>Exit code: 0    Time: "))
        << printed;
    EXPECT_NE(printed.find("\n>cmd /c exit 3\n>Exit code: 3    Time: "), std::string::npos);

    // Closing the editor ends what runs.
    commands->QueueCommand({.command = "cmd /c ping -n 60 127.0.0.1"});
    commands->PrepareExecution();
    commands->AbortExecution();

    // A lone ">" repeats the last command line.
    output(SCI_SETTEXT, 0, ">cmd /c echo again\n>Exit code: 0\n>\n");
    output(SCI_GOTOPOS, output(SCI_GETLENGTH));
    commands->RunOutputLineCommand();
    ASSERT_TRUE(Until([this] { return !toolRunning; }));
    EXPECT_NE(output.Text().find("\nagain\r\n"), std::string::npos);
}

TEST_F(EditorPanes, TakeWhatAFilterPrints) {
    text(SCI_SETTEXT, 0, "one two three");
    text(SCI_SETSEL, 4, 7);
    commands->QueueCommand(
        {.command = "cmd /c more",
         .input = "2\n",
         .flags = JobFlag::HasInput | JobFlag::ReplaceSelectionIfOk | JobFlag::Quiet,
         .replaceSelection = [this, selected = SelectedText(*this)](const std::string& printed) {
             return selected.Replace(*this, printed);
         }});
    commands->PrepareExecution();
    ASSERT_TRUE(Until([this] { return !toolRunning; }));
    EXPECT_EQ(text.Text(), "one 2\n three");
    EXPECT_EQ(output.Text(), ">Exit code: 0\n");
}

TEST_F(EditorPanes, SearchInFiles) {
    Store("a.dvq", "one $(two)\n");
    using namespace std::string_literals;
    commands->QueueCommand({.command = "~c~~\0*.dvq\0$(two)"s,
                            .directory = folder_.string(),
                            .subsystem = Subsystem::FindInFiles,
                            .isExpanded = true});
    commands->PrepareExecution();
    ASSERT_TRUE(Until([this] { return !toolRunning; }));
    EXPECT_EQ(output.Text(), ">Internal search for \"$(two)\" in \"*.dvq\"\n" + Path("a.dvq") +
                                 ":1:one $(two)\n>\n");
}

TEST_F(EditorPanes, Export) {
    ShowScript("If x\n");
    EditorProperties.Define("style.dvq.6", "bold");
    ASSERT_TRUE(ExportDocument(*this, ExportFormat::Html, Path("x.html")));
    EXPECT_NE(Stored("x.html").find("<span class=\"S6\">If</span>"), std::string::npos);
    EXPECT_FALSE(ExportDocument(*this, ExportFormat::Pdf, Path("missing\\x.pdf")));
    text(SCI_SETSEL, 3, 4);
    EXPECT_TRUE(SelectionAsRtf(*this).ends_with(" x}"));
}

}  // namespace
