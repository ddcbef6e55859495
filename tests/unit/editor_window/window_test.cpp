// The window around the text: titles, menus, keys, the command line, and runs of scripts.
#include <gtest/gtest.h>

#include <thread>

#include "base/encodings.h"
#include "base/text_settings.h"
#include "dialogs/ids.h"
#include "editor/dialogs/file_dialogs.h"
#include "editor/files/documents.h"
#include "editor/pane/completion.h"
#include "editor/pane/find.h"
#include "editor/pane/find_state.h"
#include "editor/pane/pane_text.h"
#include "editor/settings/command_names.h"
#include "editor/shell/command_line.h"
#include "editor/shell/engine_access.h"
#include "tests/unit/editor_window/test_editor.h"

namespace {

class EditorWindow : public EditorTest {
  protected:
    ~EditorWindow() override { engineAccess = {}; }
};

bool IsEnabled(const TestEditor& editor, int32_t command) {
    return !(GetMenuState(GetMenu(editor.window), command, MF_BYCOMMAND) & MF_GRAYED);
}
bool IsChecked(const TestEditor& editor, int32_t command) {
    return GetMenuState(GetMenu(editor.window), command, MF_BYCOMMAND) & MF_CHECKED;
}

// ---- Runs ----

std::vector<std::string> runs;
std::function<void()> whileRunning;

void NoteRun(const std::string& what, const std::vector<const char*>& arguments) {
    std::string run = what;
    for (const char* argument : arguments) run += std::string(" ") + argument;
    runs.push_back(run);
    if (whileRunning) whileRunning();
}

void NoteRuns() {
    runs.clear();
    whileRunning = {};
    engineAccess.runText = [](const char* text, const std::vector<const char*>& arguments,
                              bool isKyx) {
        NoteRun((isKyx ? "kyx " : "text ") + std::string(text), arguments);
    };
    engineAccess.runFile = [](const char* path, const std::vector<const char*>& arguments,
                              bool debug) {
        NoteRun((debug ? "debug " : "file ") + FilePath(path).NamePart().Text(), arguments);
    };
}

TEST_F(EditorWindow, RunsWhatIsShown) {
    NoteRuns();
    const auto editor = Start();
    std::string title;
    whileRunning = [&] { title = editor->Title(); };
    editor->DispatchMenuCommand(IDM_GO);
    EXPECT_TRUE(runs.empty());
    editor->SetText("Write 1;");
    editor->EditorProperties.Define("2", "second");
    editor->DispatchMenuCommand(IDM_GO);
    EXPECT_EQ(title, "(Untitled) * **Running**");
    EXPECT_EQ(editor->Title(), "(Untitled) * NorvStudio");
    editor->savesAs = File("a.dvq");
    editor->DispatchMenuCommand(IDM_SAVE);
    editor->DispatchMenuCommand(IDM_GO);
    editor->SetText("Write 2;");
    editor->DispatchMenuCommand(IDM_GO);
    editor->DispatchMenuCommand(IDM_DEBUG_START);
    Write(File("b.ULX"), "FM.");
    editor->OpenDocument(File("b.ULX"));
    editor->SetText("FM.consoleln()");
    editor->DispatchMenuCommand(IDM_GO);
    EXPECT_EQ(Read(File("a.dvq")), "Write 2;");
    EXPECT_EQ(runs, (std::vector<std::string>{"text Write 1; second", "file a.dvq second",
                                              "text Write 2; second", "debug a.dvq second",
                                              "kyx FM.consoleln() second"}));
}

TEST_F(EditorWindow, GivesTextsToTheEngineInItsEncoding) {
    NoteRuns();
    Write(File("a.dvq"), "\xEF\xBB\xBF'\xC3\xBC'");
    for (const TextSettings encoding :
         {TextSettings{EncodingModes::Utf8, 5}, TextSettings{EncodingModes::FrameRoman}}) {
        const auto editor = Start("save.session=0", "", encoding);
        editor->OpenDocument(File("a.dvq"));
        editor->panes.editor.Send(SCI_APPENDTEXT, 1, ";");
        editor->DispatchMenuCommand(IDM_GO);
        editor->answers = {IDNO};
        editor->CloseEditorWindow();
    }
    EXPECT_EQ(runs, (std::vector<std::string>{"text '\xC3\xBC';", "text '\xFC';"}));
}

// A script may quit FrameMaker, which closes the editor in the middle of its own command.
TEST_F(EditorWindow, MayCloseWhileItsScriptRuns) {
    NoteRuns();
    auto editor = Start();
    editor->SetText("Quit;");
    editor->answers = {IDNO};
    const HWND window = editor->window;
    const std::weak_ptr<TestEditor> watched = editor;
    whileRunning = [&] {
        watched.lock()->CloseEditorWindow();
        editor.reset();
        EXPECT_FALSE(watched.expired());
    };
    SendMessageW(window, WM_COMMAND, IDM_GO, 0);
    EXPECT_EQ(runs.size(), 1u);
    EXPECT_TRUE(watched.expired());
    EXPECT_FALSE(IsWindow(window));
}

TEST_F(EditorWindow, MayCloseWhileADialogTellsSomething) {
    auto editor = Start();
    editor->DispatchMenuCommand(IDM_REPLACE);
    const HWND dialog = editor->dialogs.findReplace;
    ASSERT_TRUE(dialog);
    SetDlgItemTextW(dialog, IDC_FIND_TEXT, L"missing");
    const std::weak_ptr<TestEditor> watched = editor;
    editor->whileTold = [&] {
        watched.lock()->CloseEditorWindow();
        editor.reset();
    };
    SendMessageW(dialog, WM_COMMAND, IDC_REPLACE_ALL, 0);
    EXPECT_FALSE(IsWindow(dialog));
    EXPECT_TRUE(watched.expired());
}

TEST_F(EditorWindow, MayCloseWhileItAsks) {
    Write(File("a.dvq"), "a");
    const auto editor = Start("save.session=1");
    editor->OpenDocument(File("a.dvq"));
    editor->SetText("changed");
    editor->whileAsked = [&] { EXPECT_TRUE(editor->CloseEditorWindow()); };
    editor->answers = {IDNO, IDNO};
    EXPECT_TRUE(editor->CloseEditorWindow());
    EXPECT_EQ(editor->questions.size(), 2u);
    EXPECT_NE(Read(File("NorvStudio.ses")).find("a.dvq"), std::string::npos);
}

class PausedRunNotes : public PausedRun {
  public:
    std::string heard;
    DebugDisplayState state = DebugDisplayState::AtStatement;

  private:
    void Go() override { heard += "go "; }
    void Stop() override { heard += "stop "; }
    void Step() override { heard += "step "; }
    void StepOver() override { heard += "over "; }
    void RunToLine(const FilePath& path, int32_t line) override {
        heard += path.NamePart().Text() + std::to_string(line) + " ";
    }
    void ShowExamineWindow() override { heard += "examine "; }
    DebugDisplayState DisplayState() const override { return state; }
};

TEST_F(EditorWindow, LeadsAPausedRun) {
    NoteRuns();
    const auto editor = Start();
    PausedRunNotes run;
    editor->DispatchMenuCommand(IDM_DEBUG_STEP);
    editor->UpdateCommandStates();
    EXPECT_FALSE(IsEnabled(*editor, IDM_DEBUG_STEP));
    editor->pausedRuns = {{&run, "", 0, 1}};
    editor->pausedRun = &run;
    run.state = DebugDisplayState::AtEndOfProcedure;
    editor->UpdateWindowTitle();
    EXPECT_EQ(editor->Title(), "(Untitled) - **Break at End Of Sub/Func**");
    editor->SetText("x");
    for (const int32_t command : {int32_t{IDM_GO}, IDM_DEBUG_STEP, IDM_DEBUG_STEP_OVER,
                                  IDM_DEBUG_RUN_TO_CURSOR, IDM_DEBUG_START})
        editor->DispatchMenuCommand(command);
    EXPECT_EQ(run.heard, "go step over 0 ");
    EXPECT_TRUE(runs.empty());
    EXPECT_TRUE(IsEnabled(*editor, IDM_DEBUG_STEP));
    editor->answers = {IDNO};
    EXPECT_TRUE(editor->CloseEditorWindow());
    EXPECT_EQ(run.heard, "go step over 0 stop ");
}

// ---- Around the text ----

TEST_F(EditorWindow, TellsItsStateInTitleMenusAndTabs) {
    Write(File("R&D.dvq"), "one\ntwo\nthree");
    const auto editor = Start("title.full.path=2\ntitle.show.buffers=1");
    editor->OpenDocument(File("R&D.dvq"));
    const std::string folder = File("").DirectoryPart().Text();
    EXPECT_EQ(editor->Title(), "R&D.dvq in " + folder + " - NorvStudio");
    editor->DispatchMenuCommand(IDM_NEW);
    EXPECT_EQ(editor->Title(), "(Untitled) - NorvStudio [2 of 2]");
    EXPECT_TRUE(IsChecked(*editor, IDM_BUFFER + 1));
    const std::wstring label = GetMenuText(GetSubMenu(GetMenu(editor->window), 7), 6);
    EXPECT_EQ(WideToText(label), "&1 " + folder + "\\R&&D.dvq");

    EXPECT_FALSE(IsEnabled(*editor, IDM_SAVE));
    editor->SetText("x");
    EXPECT_TRUE(IsEnabled(*editor, IDM_SAVE));
    EXPECT_FALSE(IsEnabled(*editor, IDM_DEBUG_START));
    editor->DispatchMenuCommand(IDM_BUFFER);
    editor->SetText("x");
    EXPECT_TRUE(IsEnabled(*editor, IDM_DEBUG_START));  // saves it first
    for (const int32_t command : {IDM_LINENUMBERMARGIN, IDM_SELMARGIN, IDM_FOLDMARGIN, IDM_WRAP,
                                  IDM_VIEWEOL, IDM_READONLY, IDM_TOGGLEOUTPUT, IDM_VIEWTOOLBAR}) {
        const bool before = IsChecked(*editor, command);
        editor->DispatchMenuCommand(command);
        EXPECT_NE(IsChecked(*editor, command), before) << command;
    }
    editor->DispatchMenuCommand(IDM_EOL_LF);
    EXPECT_EQ(editor->StatusProperties.Lookup("EOLMode"), "LF");
}

TEST_F(EditorWindow, UndoesInThePaneThatIsUsed) {
    const auto editor = Start();
    editor->SetText("text");
    editor->DispatchMenuCommand(IDM_SWITCHPANE);
    EXPECT_FALSE(IsEnabled(*editor, IDM_UNDO));
    editor->panes.output.Send(SCI_REPLACESEL, 0, "typed");
    EXPECT_TRUE(IsEnabled(*editor, IDM_UNDO));
    editor->DispatchMenuCommand(IDM_UNDO);
    EXPECT_FALSE(IsEnabled(*editor, IDM_UNDO));
    EXPECT_TRUE(IsEnabled(*editor, IDM_REDO));
    EXPECT_EQ(editor->Text(), "text");
    editor->answers = {IDNO};
}

TEST_F(EditorWindow, KeepsItsMenusWhereTheCodeFindsThem) {
    struct Place {
        int32_t menu, position, command;
    };
    constexpr Place Places[] = {{0, 15, IDM_QUIT},
                                {4, 3, IDM_STOPEXECUTE},
                                {6, 19, IDM_OPENABBREVPROPERTIES},
                                {7, 4, IDM_CLOSEALL},
                                {7, 5, IDM_BUFFERSEP}};
    const auto editor = Start();
    for (const Place& place : Places) {
        const HMENU menu = GetSubMenu(GetMenu(editor->window), place.menu);
        EXPECT_EQ(GetMenuItemID(menu, place.position), static_cast<UINT>(place.command));
    }
    const auto single = Start("buffers=1");
    EXPECT_EQ(GetMenuItemCount(GetMenu(single->window)), 8);
}

TEST_F(EditorWindow, TranslatesItsTexts) {
    Write(File("locale.properties"), "file=&Datei\nuntitled=Ohne Namen\nnew=&Neu");
    const auto editor = Start();
    EXPECT_EQ(editor->Title(), "(Ohne Namen) - NorvStudio");
    const HMENU bar = GetMenu(editor->window);
    EXPECT_EQ(GetMenuText(bar, 0), L"&Datei");
    EXPECT_EQ(GetMenuText(GetSubMenu(bar, 0), 0), L"&Neu\tCtrl+N");
}

// Whatever encoding the engine and the text have.
TEST_F(EditorWindow, KeepsAccentsInItsDialogs) {
    const auto editor = Start("find.in.files.close.on.find=0", "", {EncodingModes::FrameRoman});
    editor->DispatchMenuCommand(IDM_FINDINFILES);
    const HWND dialog = editor->dialogs.findInFiles;
    SetDlgItemTextW(dialog, IDC_FIND_TEXT, L"\u00e9");
    SetDlgItemTextW(dialog, IDC_DIRECTORY, L"Q:\\B\u00fcro");
    SendMessageW(dialog, WM_COMMAND, IDOK, 0);
    for (const auto& [list, text] :
         {std::pair(IDC_FIND_TEXT, L"\u00e9"), {IDC_DIRECTORY, L"Q:\\B\u00fcro"}}) {
        wchar_t first[100] = L"";
        SendDlgItemMessageW(dialog, list, CB_GETLBTEXT, 0, reinterpret_cast<LPARAM>(first));
        EXPECT_STREQ(first, text);
    }
    EXPECT_EQ(editor->EditorProperties.Lookup("find.directory"), "Q:\\B\xFCro");
}

TEST_F(EditorWindow, TakesReferencesAsParameters) {
    Write(File("a.dvq"), "");
    const auto editor = Start("1=$(FileNameExt)");
    editor->OpenDocument(File("a.dvq"));
    editor->DispatchMenuCommand(IDM_TOGGLEPARAMETERS);
    editor->StoreParameters();
    EXPECT_EQ(editor->EditorProperties.Expand("check $(1)"), "check a.dvq");
}

TEST_F(EditorWindow, CompletesWordsWithAllLetters) {
    Write(File("a.dvq"), "v\u00DCberschrift = v\u00DCb");
    const auto editor = Start("save.session=0");
    editor->OpenDocument(File("a.dvq"));
    const Pane& pane = editor->panes.editor;
    pane.Send(SCI_GOTOPOS, DocumentLength(pane));
    StartWordCompletion(*editor, false);
    pane.Send(SCI_AUTOCCOMPLETE);
    EXPECT_EQ(editor->Text(), "v\u00DCberschrift = v\u00DCberschrift");
    editor->answers = {IDNO};
}

// The second byte of a Japanese letter can be an A, a backslash, a bar or a brace.
TEST_F(EditorWindow, ChangesWholeCharacters) {
    Write(File("abbrev.properties"), "A=wrong\nso=\x83\x5C|\n");
    const auto editor = Start("", "", {EncodingModes::DoubleByte, 1});
    const Pane& pane = editor->panes.editor;
    editor->SetText("A\x83\x41");
    editor->DispatchMenuCommand(IDM_REPLACE);
    const HWND dialog = editor->dialogs.findReplace;
    SetDlgItemTextW(dialog, IDC_FIND_TEXT, L"A");
    SetDlgItemTextW(dialog, IDC_REPLACE_TEXT, L"B");
    SendMessageW(dialog, WM_COMMAND, IDC_REPLACE_ALL, 0);
    EXPECT_EQ(editor->Text(), "B\x83\x41");
    editor->find->escapes = true;
    editor->find->what = WideToUtf8(L"B\u30A2");
    editor->find->replacement = WideToUtf8(L"\u30BD\\t");
    ReplaceAll(*editor, false);
    EXPECT_EQ(editor->Text(), "\x83\x5C\t");

    editor->SetText("\x83\x41");
    editor->DispatchMenuCommand(IDM_ABBREV);
    EXPECT_EQ(editor->Text(), "\x83\x41");
    editor->SetText("so");
    editor->DispatchMenuCommand(IDM_ABBREV);
    EXPECT_EQ(editor->Text(), "\x83\x5C");
    EXPECT_EQ(pane.Send(SCI_GETCURRENTPOS), 2);

    const std::string word = "v\x83\x66\x81\x5B\x83\x5E";
    editor->SetText(word + " v\x83\x66\x81\x5B");
    StartWordCompletion(*editor, false);
    pane.Send(SCI_AUTOCCOMPLETE);
    EXPECT_EQ(editor->Text(), word + " " + word);
    pane.Send(SCI_GOTOPOS, 3);
    EXPECT_EQ(GrabSelectionOrWord(*editor, true), WideToUtf8(L"v\u30C7\u30FC\u30BF"));
    editor->DispatchMenuCommand(IDM_STREAM_COMMENT);
    EXPECT_EQ(editor->Text(), "/* " + word + " */ " + word);
    editor->answers = {IDNO};
}

// An ä and an ü are two bytes each, and share the first.
TEST_F(EditorWindow, FindsWholeLettersByRegularExpressions) {
    const auto editor = Start();
    struct Case {
        const char *what, *text, *replaced;
        bool wholeWord = false;
    };
    for (const Case& each :
         std::initializer_list<Case>{{".", "a\u00FC\U0001F600", "xxx"},
                                     {"gr.\u00DFe", "gr\u00F6\u00DFe", "x"},
                                     {"\\(.\\)b", "\U0001F600b ab", "x x"},
                                     {"[\u00E4\u00F6]", "\u00E4\u00FC\u00F6", "x\u00FCx"},
                                     {"[^\u00E4]", "\u00E4\u00FC", "\u00E4x"},
                                     {"b\u00E4*", "b\u00E4\u00C4\u00FCb", "x\u00FCx"},
                                     {"\\w+", "\u00FCber, u\u0308ber \u2013", "x, x \u2013"},
                                     {"a", "aa a \u00E4a", "aa x \u00E4a", true}}) {
        editor->SetText(each.text);
        *editor->find = {
            .what = each.what, .replacement = "x", .wholeWord = each.wholeWord, .regExp = true};
        ReplaceAll(*editor, false);
        EXPECT_EQ(editor->Text(), each.replaced) << each.what;
    }
    editor->SetText("\u00FCber");
    *editor->find = {.what = "^\\(.\\)", .replacement = "// \\1", .regExp = true};
    ReplaceAll(*editor, false);
    EXPECT_EQ(editor->Text(), "// \u00FCber");
    editor->answers = {IDNO};
}

TEST_F(EditorWindow, ClosesTheListOfWordsForACommand) {
    const auto editor = Start();
    for (const int32_t command : {IDM_BOX_COMMENT, IDM_NEW}) {
        editor->SetText("word w");
        editor->DispatchMenuCommand(IDM_COMPLETEWORD);
        EXPECT_TRUE(editor->panes.editor.Send(SCI_AUTOCACTIVE));
        editor->DispatchMenuCommand(command);
        EXPECT_FALSE(editor->panes.editor.Send(SCI_AUTOCACTIVE));
    }
    editor->answers = {IDNO};
}

// It isn't there in a test, and Windows says what it was to open.
TEST_F(EditorWindow, HelpsWithTheReference) {
    const auto editor = Start();
    for (const int32_t command : {int32_t{IDM_HELP}, int32_t{VOR_EDEZ_AZODI}}) {
        editor->questions.clear();
        editor->DispatchMenuCommand(command);
        MSG message;
        while (editor->toolRunning && GetMessageW(&message, nullptr, 0, 0) > 0)
            DispatchMessageW(&message);
        ASSERT_EQ(editor->questions.size(), 1u);
        EXPECT_NE(editor->questions[0].find(File("Reference\\README.html").AsText()),
                  std::string::npos)
            << editor->questions[0];
    }
}

TEST_F(EditorWindow, HelpsWithTheSelectedText) {
    const auto editor = Start();
    editor->EditorProperties.Define("command.help.*", "cmd /c echo \"<$(CurrentSelection)>\"");
    editor->EditorProperties.Define("command.help.subsystem.*", "0");
    for (const char* selected : {"Loop", "x\" & echo BAD & \""}) {
        editor->SetText(selected);
        editor->DispatchMenuCommand(IDM_SELECTALL);
        editor->DispatchMenuCommand(IDM_HELP);
        MSG message;
        while (editor->toolRunning && GetMessageW(&message, nullptr, 0, 0) > 0)
            DispatchMessageW(&message);
    }
    const Pane& output = editor->panes.output;
    EXPECT_EQ(GetPaneRange(output, 0, DocumentLength(output)),
              ">cmd /c echo \"<Loop>\"\n\"<Loop>\"\r\n>Exit code: 0\n");
    EXPECT_EQ(editor->questions.size(), 1u);
    editor->answers = {IDNO};
}

TEST_F(EditorWindow, GivesUpADialog) {
    const auto editor = Start();
    static int cancelled;
    cancelled = 0;
    const UINT_PTR timer = SetTimer(nullptr, 0, 50, [](HWND, UINT, UINT_PTR, DWORD) {
        const HWND dialog = FindWindowW(L"#32770", nullptr);
        if (dialog && ++cancelled < 5) SendMessageW(dialog, WM_COMMAND, IDCANCEL, 0);
        if (dialog && cancelled >= 5) EndDialog(dialog, 0);
    });
    editor->DispatchMenuCommand(IDM_TABSIZE);
    KillTimer(nullptr, timer);
    EXPECT_EQ(cancelled, 1);
}

TEST_F(EditorWindow, SearchesWhileTheTextIsTyped) {
    const auto editor = Start();
    editor->SetText("alpha alphabet");
    std::thread user([&] {
        HWND strip;
        while (!(strip = editor->dialogs.searchStrip)) Sleep(1);
        // What isn't there is taken back.
        for (const auto& [typed, kept] : {std::pair(L"x", L""),
                                          {L"al", L"al"},
                                          {L"alphab", L"alphab"},
                                          {L"alphabx", L"alphab"}}) {
            SetDlgItemTextW(strip, IDC_SEARCH_TEXT, typed);
            wchar_t shown[20] = L"";
            GetDlgItemTextW(strip, IDC_SEARCH_TEXT, shown, 20);
            EXPECT_STREQ(shown, kept);
        }
        SendMessageW(strip, WM_COMMAND, IDCANCEL, 0);
    });
    editor->DispatchMenuCommand(IDM_INCSEARCH);
    user.join();
    EXPECT_EQ(GetSelectionRange(editor->panes.editor).start, 6);
}

TEST_F(EditorWindow, LeavesItsTitleBarTheMenuOfWindows) {
    const auto editor = Start();
    static DWORD flags;
    const UINT_PTR timer = SetTimer(nullptr, 0, 50, [](HWND, UINT, UINT_PTR, DWORD) {
        GUITHREADINFO thread{.cbSize = sizeof thread};
        GetGUIThreadInfo(GetCurrentThreadId(), &thread);
        flags = thread.flags;
        EndMenu();
    });
    RECT frame;
    GetWindowRect(editor->window, &frame);
    SendMessageW(editor->window, WM_CONTEXTMENU, 0, MAKELPARAM(frame.left + 100, frame.top + 10));
    KillTimer(nullptr, timer);
    EXPECT_TRUE(flags & GUI_INMENUMODE);
}

TEST_F(EditorWindow, GivesKeysTheirMeaning) {
    Write(File("a.txt"), "text");
    const auto editor = Start(
        "user.shortcuts=F7|-1|F9|2013|Ctrl+F6|2013|\n"
        "command.name.3.*.txt=Tool without a command\ncommand.shortcut.3.*.txt=F9");
    editor->SetText("text");
    const auto press = [&](int key) {
        MSG message{editor->panes.editor.Window(), WM_KEYDOWN, static_cast<WPARAM>(key), 0};
        return editor->RouteModelessMessage(&message);
    };
    EXPECT_TRUE(press(VK_F9));
    EXPECT_EQ(GetSelectionRange(editor->panes.editor).end, 4);
    EXPECT_FALSE(press('A'));
    BYTE keys[256] = {};
    keys[VK_CONTROL] = 0x80;
    SetKeyboardState(keys);
    EXPECT_TRUE(press('A'));
    EXPECT_TRUE(press(VK_F6));
    keys[VK_CONTROL] = 0;
    SetKeyboardState(keys);
    EXPECT_TRUE(press(VK_F7));
    EXPECT_TRUE(IsChecked(*editor, IDM_TOGGLEOUTPUT));
    editor->OpenDocument(File("a.txt"));
    EXPECT_TRUE(press(VK_F9));
    EXPECT_EQ(GetSelectionRange(editor->panes.editor).end, 0);
}

TEST_F(EditorWindow, GoesBackToTheFileThatWasUsedLast) {
    const auto editor = Start("save.session=0");
    for (const char* name : {"a.dvq", "b.dvq", "c.dvq"}) {
        Write(File(name), name);
        editor->OpenDocument(File(name));
    }
    for (const char* name : {"b.dvq", "c.dvq"}) {
        editor->DispatchMenuCommand(IDM_NEXTFILESTACK);
        EXPECT_EQ(editor->Text(), name);
        MSG message{editor->panes.editor.Window(), WM_KEYUP, VK_CONTROL, 0};
        editor->RouteModelessMessage(&message);
    }
}

TEST_F(EditorWindow, TypesIntoAllLinesOfAColumn) {
    const auto editor = Start();
    editor->SetText("a\nb\nc");
    const Pane& pane = editor->panes.editor;
    pane.Send(SCI_SETSELECTIONMODE, SC_SEL_RECTANGLE);
    pane.Send(SCI_SETANCHOR, 0);
    pane.Send(SCI_SETCURRENTPOS, 4);
    for (const char typed : {'/', '/', ' '}) SendMessageW(pane.Window(), WM_CHAR, typed, 0);
    EXPECT_EQ(editor->Text(), "// a\n// b\n// c");
    editor->answers = {IDNO};
}

TEST_F(EditorWindow, FollowsItsCommandLine) {
    EXPECT_EQ(SplitCommandLine("-a=1  \"-cwd:C:/x y\"\tb.dvq"),
              (std::vector<std::string>{"-a=1", "-cwd:C:/x y", "b.dvq"}));
    Write(File("a.dvq"), "one\ntwo words\nthree");
    Write(File("b.dvq"), "b");
    const std::string folder = File("").Text();
    const auto editor = Start("save.session=0", "-wrap=1 \"" + folder + "a.dvq\"");
    EXPECT_TRUE(editor->options.wrap);
    EXPECT_EQ(editor->OpenNames(), (std::vector<std::string>{"a.dvq"}));
    const auto perform = [&](const std::string& command) {
        PerformDirectorCommand(*editor, command);
    };
    perform("goto:2,5");
    EXPECT_EQ(GrabSelectionExtended(*editor, nullptr, false), "words");
    perform("insert:more\\tof it");
    EXPECT_EQ(editor->Text(), "one\ntwo more\tof it\nthree");
    perform("replaceall:o\\0000");
    EXPECT_EQ(editor->Text(), "0ne\ntw0 m0re\t0f it\nthree");
    perform("close:");
    EXPECT_EQ(editor->questions.size(), 1u);
    perform("open:" + FilePath(folder, "b.dvq").Text());
    EXPECT_EQ(editor->buffers.Length(), 1 + 1);
    perform("menucommand:" + std::to_string(IDM_PREVFILE));
    perform("nothing");
    perform("no verb:x");
    EXPECT_EQ(editor->currentPath.NamePart().Text(), "a.dvq");
}

// Otherwise what the user types next goes to the tools.
TEST_F(EditorWindow, LeavesTheOutputPaneForAFile) {
    Write(File("a.dvq"), "a");
    const auto editor = Start("save.session=0");
    editor->ShowOutputPane();
    const auto leaves = [&](const std::function<void()>& act) {
        editor->panes.output.Send(SCI_GRABFOCUS);
        act();
        return editor->panes.editor.HasFocus();
    };
    EXPECT_TRUE(leaves([&] { editor->OpenDocument(File("a.dvq")); }));
    EXPECT_TRUE(leaves([&] { editor->DispatchMenuCommand(IDM_NEW); }));
    EXPECT_TRUE(leaves([&] { editor->DispatchMenuCommand(IDM_CLOSE); }));
    EXPECT_FALSE(leaves([&] { editor->DispatchMenuCommand(IDM_SELECTALL); }));
    // A command that was typed there has written the file.
    EXPECT_FALSE(leaves([&] { editor->OpenDocument(File("a.dvq"), OpenForceLoad); }));
}

// Another program sends what it likes.
TEST_F(EditorWindow, TakesFilesForAnotherEditorIfAsked) {
    Write(File("a.dvq"), "a");
    const auto first = Start("check.if.already.open=1\nsave.session=0");
    EXPECT_TRUE(first->uniqueInstance.AcceptsFiles());
    const auto send = [&](const std::string& text, DWORD length) {
        COPYDATASTRUCT data{0, length, const_cast<char*>(text.data())};
        SendMessageW(first->window, WM_COPYDATA, 0, reinterpret_cast<LPARAM>(&data));
    };
    const std::string path = "\"" + File("a.dvq").Text() + "\"";
    send(path, static_cast<DWORD>(path.size()));
    EXPECT_EQ(first->OpenNames().back(), "");
    send("", 0);
    const auto second = Start("check.if.already.open=1\nsave.session=0", path);
    EXPECT_FALSE(second->WindowExists());
    EXPECT_EQ(first->OpenNames().back(), "a.dvq");
    first->DispatchMenuCommand(IDM_OPENFILESHERE);
    EXPECT_FALSE(first->uniqueInstance.AcceptsFiles());
}

TEST_F(EditorWindow, OffersTheFiltersThatAreNotCommentedOut) {
    const auto editor = Start();
    const std::wstring filter = FileFilter(*editor, "Scripts|*.dvq|#Old|*.old|All|*.*|");
    EXPECT_EQ(filter, std::wstring(L"Scripts\0*.dvq\0All\0*.*\0", 22));
}

// What a folder or a text has is for its files; what the user chose in the dialog is for all
// others.
TEST_F(EditorWindow, KeepsTheIndentationThatTheUserChose) {
    const FilePath folder = File("folder");
    std::filesystem::create_directory(folder.Text());
    Write(FilePath(folder, "NorvStudio.properties"), "tabsize=8\nindent.size=8\n");
    Write(FilePath(folder, "a.dvq"), "");
    Write(File("b.dvq"), "");
    const auto tabSize = [&](const char* chosen) {
        const auto editor = Start();
        editor->OpenDocument(File("b.dvq"));
        const auto size = editor->panes.editor.Send(SCI_GETTABWIDTH);
        editor->DispatchMenuCommand(IDM_CLOSEALL);
        editor->OpenDocument(FilePath(folder, "a.dvq"));
        EXPECT_EQ(editor->panes.editor.Send(SCI_GETTABWIDTH), 8);
        if (chosen) {
            static const char* text;
            text = chosen;
            SetTimer(editor->window, 999, 10, [](HWND window, UINT, UINT_PTR timer, DWORD) {
                HWND dialog = FindWindowW(L"#32770", nullptr);
                if (!dialog) return;
                KillTimer(window, timer);
                SetDlgItemTextA(dialog, IDC_TAB_SIZE, text);
                SendMessageW(dialog, WM_COMMAND, IDOK, 0);
            });
            editor->DispatchMenuCommand(IDM_TABSIZE);
            EXPECT_EQ(editor->panes.editor.Send(SCI_GETTABWIDTH), std::atoi(chosen));
            ReloadAllProperties(*editor);
        }
        EXPECT_TRUE(editor->CloseEditorWindow());
        return size;
    };
    EXPECT_EQ(tabSize(nullptr), 2);
    EXPECT_EQ(tabSize("5"), 2);
    EXPECT_EQ(tabSize(nullptr), 5);
}

TEST_F(EditorWindow, RemembersItsSettings) {
    {
        const auto editor = Start();
        editor->DispatchMenuCommand(IDM_VIEWTOOLBAR);
        editor->DispatchMenuCommand(IDM_WRAP);
        MoveWindow(editor->window, 50, 60, 700, 500, false);
        EXPECT_TRUE(editor->CloseEditorWindow());
    }
    const auto editor = Start();
    EXPECT_FALSE(editor->options.toolbarVisible);
    EXPECT_TRUE(editor->options.wrap);
    RECT place;
    GetWindowRect(editor->window, &place);
    EXPECT_EQ(place.left, 50);
    EXPECT_EQ(place.bottom, 560);

    // How one file is indented holds for that file only.
    Write(File("a.dvq"), "If a\n\tb;\nEndIf\n");
    editor->OpenDocument(File("a.dvq"));
    EXPECT_TRUE(editor->panes.editor.Send(SCI_GETUSETABS));

    // The second screen has gone.
    EXPECT_TRUE(editor->CloseEditorWindow());
    EXPECT_NE(Read(File("NorvStudio.properties")).find("use.tabs=0"), std::string::npos);
    Write(File("NorvStudio.properties"), "position.left=9000\nposition.top=9000");
    GetWindowRect(Start()->window, &place);
    EXPECT_LT(place.left, 5000);
}

// ---- The layout ----

TEST(WindowLayout, PlacesPanes) {
    WindowLayout layout;
    layout.SetContentSize(800, 600);
    layout.ToggleOutput();
    EXPECT_EQ(layout.OutputSize(), 100);
    EXPECT_EQ(layout.PlacePanes().editor, (Area{0, 0, 800, 493}));
    EXPECT_EQ(layout.PlacePanes().output, (Area{0, 500, 800, 100}));
    layout.StartDrag(0, 500);
    EXPECT_TRUE(layout.DragSplit(0, 300));
    EXPECT_EQ(layout.OutputSize(), 300);
    EXPECT_TRUE(layout.DragSplit(0, 10));
    EXPECT_EQ(layout.OutputSize(), 593);
    EXPECT_TRUE(layout.DragSplit(0, 590));
    EXPECT_EQ(layout.OutputSize(), 0);
    layout.SetOutputSize(200, false);
    EXPECT_EQ(layout.OutputSize(), 0);
    layout.ToggleOutput();
    EXPECT_EQ(layout.OutputSize(), 200);
    layout.SetOutputSize(0, true);
    layout.SetSideBySide(true);
    layout.ToggleOutput();
    EXPECT_EQ(layout.PlacePanes().output, (Area{500, 0, 300, 600}));

    const auto bars = layout.PlaceBars(800, 600, true, 1, true);
    EXPECT_EQ(bars.content, (Area{0, 48, 800, 532}));
    EXPECT_EQ(layout.PlaceBars(800, 40, true, 1, true).content, (Area{0, 2, 800, 37}));
}

}  // namespace
