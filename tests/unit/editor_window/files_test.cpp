// Text is never lost, whatever the user does and answers.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <random>

#include "base/whole_files.h"
#include "editor/files/buffer_encoding.h"
#include "editor/files/buffer_text.h"
#include "editor/files/buffers.h"
#include "editor/files/documents.h"
#include "editor/files/recent_files.h"
#include "editor/files/saving.h"
#include "editor/files/sessions.h"
#include "editor/pane/markers.h"
#include "editor/pane/pane_text.h"
#include "editor/settings/command_names.h"
#include "tests/unit/editor_window/test_editor.h"
#include "tests/unit/support/bare_pane.h"

namespace {

class EditorFiles : public EditorTest {};

std::vector<std::string> DirtyTexts(TestEditor& editor) {
    std::vector<std::string> texts;
    const int32_t shown = editor.buffers.CurrentIndex();
    for (int32_t i = 0; i < editor.buffers.Length(); ++i) {
        SwitchToBuffer(editor, i, false);
        if (editor.buffers[i].dirty) texts.push_back(editor.Text());
    }
    SwitchToBuffer(editor, shown, false);
    return texts;
}

TEST_F(EditorFiles, SurviveALoadAndASave) {
    const auto editor = Start();
    const std::string_view texts[] = {
        "",
        "a\r\nb\r\n",
        "a\nb",
        "a\rb\r",
        "mixed\r\nends\nhere\r",
        std::string_view("nul\0 inside\n", 12),
        "\xEF\xBB\xBFwith a mark \xC3\xBC\r\n",
        "// coding: utf-8\r\n\xC3\xBC",
        "\xE4 in a code page",
        std::string_view("\xFF\xFE"
                         "a\0\x3D\xD8\x00\xDE\r\0\n\0",
                         12),
        std::string_view("\xFE\xFF\0a\0\n", 6),
    };
    int number = 0;
    for (const std::string_view text : texts) {
        const FilePath path = File(std::to_string(++number) + ".dvq");
        Write(path, text);
        ASSERT_TRUE(editor->OpenDocument(path));
        EXPECT_FALSE(editor->buffers.ShownBuffer().dirty) << number;
        editor->panes.editor.Send(SCI_APPENDTEXT, 1, "x");
        EXPECT_TRUE(editor->buffers.ShownBuffer().dirty) << number;
        editor->panes.editor.Send(SCI_UNDO);
        EXPECT_FALSE(editor->buffers.ShownBuffer().dirty) << number;
        ASSERT_TRUE(SaveCurrent(*editor));
        EXPECT_EQ(Read(path), text) << number;
    }
}

TEST_F(EditorFiles, AreAskedForBeforeTheyGo) {
    const FilePath path = File("a.dvq");
    Write(path, "old");
    const auto editor = Start();
    editor->OpenDocument(path);
    editor->SetText("new");

    editor->DispatchMenuCommand(IDM_CLOSE);
    EXPECT_FALSE(editor->CloseEditorWindow());
    editor->DispatchMenuCommand(IDM_CLOSEALL);
    SendMessageW(editor->window, WM_QUERYENDSESSION, 0, 0);
    EXPECT_EQ(editor->questions.size(), 4u);
    EXPECT_EQ(editor->questions[0], "Save changes to '" + path.Text() + "'?");
    EXPECT_EQ(editor->Text(), "new");
    EXPECT_EQ(Read(path), "old");

    editor->answers = {IDYES};
    EXPECT_TRUE(editor->CloseEditorWindow());
    EXPECT_EQ(Read(path), "new");
    EXPECT_FALSE(editor->WindowExists());
}

TEST_F(EditorFiles, StayWholeWhenASaveFails) {
    const FilePath path = File("a.dvq");
    Write(path, "old");
    const auto editor = Start();
    editor->OpenDocument(path);
    editor->SetText("new");
    SetFileAttributesA(path.AsText(), FILE_ATTRIBUTE_READONLY);
    EXPECT_FALSE(SaveCurrent(*editor));
    EXPECT_EQ(editor->questions.back(),
              "Could not save file '" + path.Text() + "'. Save under a different name?");
    EXPECT_EQ(Read(path), "old");
    EXPECT_TRUE(editor->buffers.ShownBuffer().dirty);

    editor->answers = {IDYES};
    editor->savesAs = File("b.dvq");
    EXPECT_TRUE(SaveCurrent(*editor));
    EXPECT_EQ(Read(File("b.dvq")), "new");
    EXPECT_EQ(editor->Title(), "b.dvq - NorvStudio");
    SetFileAttributesA(path.AsText(), FILE_ATTRIBUTE_NORMAL);
}

// Another program keeps the file to itself.
TEST_F(EditorFiles, ThatCannotBeReadAreNotOverwritten) {
    const FilePath path = File("a.dvq");
    Write(path, "theirs");
    const auto editor = Start();
    const HANDLE held =
        CreateFileA(path.AsText(), GENERIC_READ, 0, nullptr, OPEN_EXISTING, 0, nullptr);
    EXPECT_FALSE(editor->OpenDocument(path));
    EXPECT_EQ(editor->questions.back(), "Could not open file '" + path.Text() + "'.");
    EXPECT_TRUE(editor->currentPath.IsUntitled());
    CloseHandle(held);
    editor->SetText("mine");
    EXPECT_FALSE(SaveCurrent(*editor));
    EXPECT_EQ(Read(path), "theirs");

    // Reading it again leaves what was typed alone, too.
    editor->OpenDocument(path);
    editor->SetText("mine");
    const HANDLE again =
        CreateFileA(path.AsText(), GENERIC_READ, 0, nullptr, OPEN_EXISTING, 0, nullptr);
    editor->DispatchMenuCommand(IDM_REVERT);
    CloseHandle(again);
    EXPECT_EQ(editor->Text(), "mine");
    EXPECT_TRUE(editor->buffers.ShownBuffer().dirty);
    editor->DispatchMenuCommand(IDM_READONLY);
    editor->DispatchMenuCommand(IDM_REVERT);
    EXPECT_EQ(editor->Text(), "theirs");
    EXPECT_FALSE(editor->buffers.ShownBuffer().dirty);
}

// The system may give two changes in quick succession one time.
void WriteAsAScript(const FilePath& path, std::string_view text) {
    const int64_t before = path.LastWriteTime();
    do {
        WriteWholeFile(path, text);
    } while (path.LastWriteTime() == before);
}

TEST_F(EditorFiles, AreReadAgainWhenTheyChanged) {
    const FilePath path = File("a.dvq");
    Write(path, "one\ntwo\nthree");
    const auto editor = Start();
    editor->OpenDocument(path);
    AddMarker(editor->panes.editor, BreakpointMarker, 1);
    WriteAsAScript(path, "one\ntwo\nfour");
    OnApplicationActivate(*editor, true);
    EXPECT_EQ(editor->Text(), "one\ntwo\nfour");
    EXPECT_TRUE(HasMarker(editor->panes.editor, BreakpointMarker, 1));
    EXPECT_TRUE(editor->questions.empty());

    editor->SetText("mine");
    WriteAsAScript(path, "theirs");
    OnApplicationActivate(*editor, true);
    OnApplicationActivate(*editor, true);
    EXPECT_EQ(editor->questions.size(), 1u);
    EXPECT_EQ(editor->Text(), "mine");
    editor->answers = {IDNO};
}

void HandlePostedMessages() {
    for (MSG message; PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);) DispatchMessageW(&message);
}

TEST_F(EditorFiles, ThatAScriptWroteAreNotOverwrittenUnasked) {
    const FilePath path = File("a.dvq");
    Write(path, "old");
    const auto editor = Start("save.on.deactivate=1");
    HandlePostedMessages();
    editor->OpenDocument(path);
    editor->SetText("typed");
    WriteAsAScript(path, "of a script");
    OnApplicationActivate(*editor, false);
    EXPECT_TRUE(editor->questions.empty());
    EXPECT_FALSE(SaveCurrent(*editor));
    EXPECT_EQ(editor->questions.size(), 1u);
    EXPECT_EQ(Read(path), "of a script");
    editor->answers = {IDYES};
    EXPECT_TRUE(SaveCurrent(*editor));
    EXPECT_EQ(Read(path), "typed");

    // From another window of the same program.
    WriteAsAScript(path, "of the next script");
    SendMessageW(editor->window, WM_ACTIVATE, WA_ACTIVE, 0);
    HandlePostedMessages();
    EXPECT_EQ(editor->Text(), "of the next script");
}

// Go runs the file then, and not what is shown. But Redo still has what was typed.
TEST_F(EditorFiles, AreOfferedOnceMoreWhenTheTypedTextIsUndone) {
    const FilePath path = File("a.dvq");
    Write(path, "old");
    const auto editor = Start();
    editor->OpenDocument(path);
    editor->SetText("typed");
    HandlePostedMessages();
    WriteAsAScript(path, "new");
    OnApplicationActivate(*editor, true);
    EXPECT_EQ(editor->questions.size(), 1u);
    const Pane& pane = editor->panes.editor;
    for (int round = 0; round < 2; ++round) {
        pane.Send(SCI_UNDO);
        HandlePostedMessages();
        EXPECT_EQ(editor->Text(), "old");
        EXPECT_EQ(editor->questions.size(), 2u);
        pane.Send(SCI_REDO);
    }
    pane.Send(SCI_UNDO);
    WriteAsAScript(path, "newer");
    editor->answers = {IDYES};
    OnApplicationActivate(*editor, true);
    EXPECT_EQ(editor->questions.size(), 3u);
    EXPECT_EQ(editor->Text(), "newer");
    WriteAsAScript(path, "newest");
    OnApplicationActivate(*editor, true);
    EXPECT_EQ(editor->questions.size(), 3u);
    EXPECT_EQ(editor->Text(), "newest");
}

TEST_F(EditorFiles, AreReadAgainWhenAToolRewroteThem) {
    const FilePath path = File("a.dvq");
    const auto editor = Start(
        "command.1.*=cmd /c exit\ncommand.is.filter.1.*=1\n"
        "command.2.*=cmd /c <nul set /p x=new>a.dvq\ncommand.is.filter.2.*=1\n"
        "command.3.*=$(command.1.*)\ncommand.is.filter.3.*=1");
    // The last one does so within the time that the disk gives both.
    for (const auto& [tool, text] : {std::pair{1, "old"}, {2, "new"}, {3, "new"}}) {
        Write(path, "old");
        editor->OpenDocument(path);
        const auto time = std::filesystem::last_write_time(path.AsText());
        editor->DispatchMenuCommand(IDM_TOOLS + tool);
        if (tool == 3) {
            Write(path, "new");
            std::filesystem::last_write_time(path.AsText(), time);
        }
        ASSERT_TRUE(Until([&] { return !editor->toolRunning; }));
        EXPECT_EQ(editor->Text(), text);
        editor->SetText("typed");
        EXPECT_TRUE(SaveCurrent(*editor));
        CloseBuffer(*editor);
    }
    EXPECT_TRUE(editor->questions.empty());
    std::filesystem::current_path(folder_.parent_path());
}

TEST_F(EditorFiles, KeepWhatTheUserSawOfThem) {
    const FilePath a = File("a.dvq"), b = File("b.dvq");
    Write(a, "If x\n  y\nEndIf\nz\n");
    Write(b, "b");
    const auto editor = Start();
    editor->OpenDocument(a);
    const Pane& pane = editor->panes.editor;
    pane.Send(SCI_COLOURISE, 0, -1);
    pane.Send(SCI_TOGGLEFOLD, 0);
    pane.Send(SCI_SETSEL, 16, 17);
    AddMarker(pane, BreakpointMarker, 3);
    editor->OpenDocument(b);
    EXPECT_EQ(BreakpointLines(*editor, a), std::vector{3});
    EXPECT_TRUE(BreakpointLines(*editor, b).empty());
    editor->DispatchMenuCommand(IDM_PREVFILE);
    EXPECT_EQ(editor->Title(), "a.dvq - NorvStudio");
    EXPECT_EQ(pane.Send(SCI_GETSELECTIONSTART), 16);
    EXPECT_FALSE(pane.Send(SCI_GETFOLDEXPANDED, 0));
    EXPECT_EQ(BreakpointLines(*editor, a), std::vector{3});
}

// Tools wait for the user's thread before they print, so all this happens while they run.
TEST_F(EditorFiles, GetTheOutputOfToolsWhereItWasSelected) {
    struct Case {
        std::function<void(TestEditor&)> meanwhile;
        const char *a, *b;
        bool replaced = true;
    };
    const auto showB = [](TestEditor& editor) { SwitchToBuffer(editor, 1); };
    const auto type = [](int32_t position, const char* text) {
        return [=](TestEditor& editor) {
            editor.panes.editor.Send(SCI_INSERTTEXT, position, text);
            editor.panes.editor.Send(SCI_SETSEL, 0, 1);
        };
    };
    const Case cases[] = {
        {[](TestEditor&) {}, "one new three", "all of b"},
        {showB, "one new three", "all of b"},
        {type(0, "x"), "xone new three", "all of b"},
        {type(11, "x"), "one new thrxee", "all of b"},
        {type(5, "x"), "one txwo three", "all of b", false},
        {[](TestEditor& editor) { CloseBuffer(editor); }, "all of b", "all of b", false},
        {[](TestEditor& editor) { editor.panes.editor.Send(SCI_SETREADONLY, 1); }, "one two three",
         "all of b", false},
    };
    for (const Case& each : cases) {
        Write(File("a.dvq"), "one two three");
        Write(File("b.dvq"), "all of b");
        const auto editor = Start(
            "save.session=0\nbuffers=5\ncommand.name.1.*=New\ncommand.1.*=cmd /c <nul set /p "
            "x=new\n"
            "command.mode.1.*=savebefore:no,replaceselection:yes,quiet");
        editor->OpenDocument(File("a.dvq"));
        editor->OpenDocument(File("b.dvq"));
        editor->panes.editor.Send(SCI_SELECTALL);
        SwitchToBuffer(*editor, 0);
        editor->panes.editor.Send(SCI_SETSEL, 4, 7);
        editor->DispatchMenuCommand(IDM_TOOLS + 1);
        each.meanwhile(*editor);
        const int32_t shown = editor->buffers.CurrentIndex();
        ASSERT_TRUE(Until([&] { return !editor->toolRunning; }));
        EXPECT_EQ(editor->buffers.CurrentIndex(), shown);
        const Pane& output = editor->panes.output;
        const std::string told = GetPaneRange(output, 0, DocumentLength(output));
        EXPECT_EQ(told.find("new\n>The selected text stays") == told.npos, each.replaced) << told;
        SwitchToBuffer(*editor, 0);
        EXPECT_EQ(editor->Text(), each.a);
        SwitchToBuffer(*editor, 1);
        EXPECT_EQ(editor->Text(), each.b);
        std::filesystem::current_path(folder_.parent_path());
    }
}

TEST_F(EditorFiles, ExchangeTextsWithToolsInTheirEncoding) {
    const TextSettings utf8{EncodingModes::Utf8, 5}, ansi{EncodingModes::FrameRoman};
    struct Case {
        TextSettings engine;
        std::string_view file, selected;
    };
    for (const Case& each : std::initializer_list<Case>{
             {utf8, "gr\xF6\xDF", "gr\u00F6\u00DF"},
             {utf8, "gr\u00F6\u00DF \u65E5", "gr\u00F6\u00DF \u65E5"},
             {ansi, "gr\xF6\xDF", "gr\xF6\xDF"},
             {ansi, "// coding: utf-8 \u65E5", "// coding: utf-8 \u65E5"}}) {
        Write(File("a.dvq"), each.file);
        const auto editor = Start(
            "save.session=0\ncommand.1.*=cmd /c more >got.txt & type got.txt\n"
            "command.input.1.*=<$(CurrentSelection)$(end.)\nend.*.dvq=>\n"
            "command.mode.1.*=savebefore:no,replaceselection:yes",
            "", each.engine);
        editor->OpenDocument(File("a.dvq"));
        editor->panes.editor.Send(SCI_SELECTALL);
        editor->DispatchMenuCommand(IDM_TOOLS + 1);
        ASSERT_TRUE(Until([&] { return !editor->toolRunning; }));
        const std::string answer = "<" + std::string(each.selected) + ">";
        EXPECT_EQ(Read(File("got.txt")).substr(0, each.file.size() + 2),
                  "<" + std::string(each.file) + ">");
        EXPECT_EQ(editor->Text().substr(0, answer.size()), answer);
        const Pane& output = editor->panes.output;
        const std::string shown = GetPaneRange(output, 0, DocumentLength(output));
        EXPECT_NE(shown.find("\n" + answer), std::string::npos) << shown;
        editor->answers = {IDNO};
    }
    std::filesystem::current_path(folder_.parent_path());
}

TEST_F(EditorFiles, ComeBackWithTheSession) {
    for (const char* name : {"a.dvq", "b.dvq", "c.dvq"}) Write(File(name), "0123456789");
    {
        const auto editor = Start();
        for (const char* name : {"a.dvq", "b.dvq", "c.dvq"}) editor->OpenDocument(File(name));
        SwitchToBuffer(*editor, 1);
        editor->panes.editor.Send(SCI_GOTOPOS, 5);
        EXPECT_TRUE(editor->CloseEditorWindow());
    }
    const auto editor = Start();
    EXPECT_EQ(editor->OpenNames(), (std::vector<std::string>{"a.dvq", "b.dvq", "c.dvq"}));
    EXPECT_EQ(editor->Title(), "b.dvq - NorvStudio");
    EXPECT_EQ(editor->panes.editor.Send(SCI_GETCURRENTPOS), 5);
    editor->DispatchMenuCommand(IDM_CLOSEALL);
    EXPECT_EQ(editor->recentFiles->Count(), 3);
    editor->DispatchMenuCommand(IDM_MRUFILE);
    EXPECT_EQ(editor->buffers.Length(), 1);
    EXPECT_EQ(editor->recentFiles->Count(), 2);
}

TEST_F(EditorFiles, StayOpenWhenASessionIsLoadedAndTheUserCancels) {
    const FilePath path = File("a.dvq"), session = File("my.ses");
    Write(path, "old");
    const auto editor = Start();
    editor->OpenDocument(path);
    ASSERT_TRUE(WriteSessionFile(*editor, session));
    editor->SetText("typed");
    EXPECT_TRUE(ReadSessionFile(*editor, session));
    EXPECT_EQ(editor->questions.size(), 1u);
    EXPECT_EQ(editor->Text(), "typed");
    EXPECT_TRUE(editor->buffers.ShownBuffer().dirty);
    editor->answers = {IDNO};
}

TEST_F(EditorFiles, HaveOneBufferEach) {
    for (const char* name : {"a.dvq", "b.dvq", "c.dvq"}) Write(File(name), name);
    const auto editor = Start("save.session=0");
    for (const char* name : {"a.dvq", "b.dvq", "c.dvq"}) editor->OpenDocument(File(name));
    EXPECT_TRUE(SaveCurrentAs(*editor, File("a.dvq")));
    EXPECT_EQ(editor->OpenNames(), (std::vector<std::string>{"b.dvq", "a.dvq"}));
    EXPECT_EQ(Read(File("a.dvq")), "c.dvq");

    // What nobody saved stays.
    editor->SetText("typed");
    SwitchToBuffer(*editor, 0);
    EXPECT_TRUE(SaveCurrentAs(*editor, File("a.dvq")));
    EXPECT_EQ(editor->OpenNames(), (std::vector<std::string>{"a.dvq", ""}));
    SwitchToBuffer(*editor, 1);
    EXPECT_EQ(editor->Text(), "typed");
    EXPECT_EQ(editor->Title(), "(Untitled) * NorvStudio");

    CloseBufferAtTab(*editor, 0);
    EXPECT_EQ(editor->Text(), "typed");
    EXPECT_FALSE(SaveCurrentAs(*editor, File("none\\a.dvq")));
    EXPECT_TRUE(editor->currentPath.IsUntitled());
    editor->answers = {IDNO};
}

TEST_F(EditorFiles, KeepTheirTextInAnotherEncoding) {
    const FilePath path = File("a.dvq");
    const std::string_view ansi = "n\xE9\x65 \x80", utf8 = "n\xC3\xA9\x65 \xE2\x82\xAC";
    Write(path, ansi);
    const auto editor = Start("", "", {EncodingModes::FrameRoman});
    const Pane& pane = editor->panes.editor;
    editor->OpenDocument(path);
    pane.Send(SCI_SETSEL, 4, 5);
    editor->DispatchMenuCommand(IDM_ENCODING_UTF8);
    EXPECT_EQ(editor->Text(), utf8);
    EXPECT_EQ(pane.Send(SCI_GETSELECTIONSTART), 5);
    EXPECT_EQ(pane.Send(SCI_GETSELECTIONEND), 8);
    // Undo ends at the change, and the file isn't what the buffer shows.
    pane.Send(SCI_APPENDTEXT, 1, "x");
    pane.Send(SCI_UNDO);
    pane.Send(SCI_UNDO);
    EXPECT_EQ(editor->Text(), utf8);
    EXPECT_TRUE(editor->buffers.ShownBuffer().dirty);
    EXPECT_TRUE(SaveCurrent(*editor));
    EXPECT_EQ(Read(path), "\xEF\xBB\xBF" + std::string(utf8));
    EXPECT_FALSE(editor->buffers.ShownBuffer().dirty);

    // What has no place in the code page is told before.
    pane.Send(SCI_APPENDTEXT, 2, "\xC4\x81");
    editor->DispatchMenuCommand(IDM_ENCODING_DEFAULT);
    EXPECT_EQ(editor->questions.size(), 1u);
    EXPECT_EQ(editor->Text(), std::string(utf8) + "\xC4\x81");
    pane.Send(SCI_UNDO);
    editor->DispatchMenuCommand(IDM_ENCODING_DEFAULT);
    EXPECT_TRUE(SaveCurrent(*editor));
    EXPECT_EQ(Read(path), ansi);

    // A file that was read wrongly.
    Write(path, utf8);
    editor->DispatchMenuCommand(IDM_REVERT);
    editor->DispatchMenuCommand(IDM_ENCODING_UCOOKIE);
    EXPECT_EQ(editor->Text(), utf8);
    EXPECT_TRUE(SaveCurrent(*editor));
    EXPECT_EQ(Read(path), utf8);
}

TEST_F(EditorFiles, FromBeforeUtf8AreReadAndSavedAsTheyWere) {
    const FilePath path = File("a.dvq");
    const auto editor = Start();
    struct Case {
        std::string_view bytes, typed, saved;
        int32_t encoding;  // that is ticked before and behind
        int32_t encodingThen;
    };
    using namespace BufferEncoding;
    for (const Case& each : std::initializer_list<Case>{
             {"gr\xF6\xDF", "\u00FC", "gr\xF6\xDF\xFC", WindowsCodePage, WindowsCodePage},
             {"gr\xF6\xDF", "\u65E5", "gr\u00F6\u00DF\u65E5", WindowsCodePage, Utf8ByCookie},
             {"gr\xF6\xDF \u00FC", "!", "gr\u00F6\u00DF \u00FC!", Utf8ByCookie, Utf8ByCookie},
             {"gr\u00F6\u00DF", "!", "gr\u00F6\u00DF!", Utf8ByCookie, Utf8ByCookie}}) {
        Write(path, each.bytes);
        editor->OpenDocument(path);
        EXPECT_EQ(NamedEncoding(*editor), each.encoding);
        editor->panes.editor.Send(SCI_APPENDTEXT, each.typed.size(), each.typed.data());
        EXPECT_TRUE(SaveCurrent(*editor));
        EXPECT_EQ(Read(path), each.saved);
        EXPECT_EQ(NamedEncoding(*editor), each.encodingThen);
        CloseBuffer(*editor);
    }
    // By the menu.
    editor->OpenDocument(path);
    editor->DispatchMenuCommand(IDM_ENCODING_DEFAULT);
    EXPECT_TRUE(SaveCurrent(*editor));
    EXPECT_EQ(Read(path), "gr\xF6\xDF!");
    editor->DispatchMenuCommand(IDM_ENCODING_UCOOKIE);
    editor->panes.editor.Send(SCI_APPENDTEXT, 3, "\u65E5");
    editor->DispatchMenuCommand(IDM_ENCODING_DEFAULT);
    EXPECT_EQ(editor->questions.size(), 1u);
    EXPECT_TRUE(SaveCurrent(*editor));
    EXPECT_EQ(Read(path), "gr\u00F6\u00DF!\u65E5");
}

// A user who does anything in any order. The files on disk, and what was typed and not given up,
// are kept in a model.
TEST_F(EditorFiles, AreNeverLostInAnyOrder) {
    constexpr int Names = 4;
    std::mt19937 random(3);
    for (int round = 0; round < 5; ++round) {
        const int size = 1 + random() % 4;
        const auto editor = Start("save.session=0\nbuffers=" + std::to_string(size));
        std::map<std::string, std::string> disk;
        const auto path = [&] { return File(std::to_string(random() % Names) + ".dvq"); };
        for (int i = 0; i < Names; ++i) {
            const FilePath file = File(std::to_string(i) + ".dvq");
            disk[file.Text()] = "file " + std::to_string(i);
            Write(file, disk[file.Text()]);
        }

        int texts = 0;
        std::string log = "size " + std::to_string(size);
        for (int step = 0; step < 60; ++step) {
            editor->questions.clear();
            const int32_t answer = std::array{IDYES, IDNO, IDCANCEL}[random() % 3];
            editor->answers.assign(20, answer);
            editor->savesAs = {};
            const std::vector<std::string> typed = DirtyTexts(*editor);
            const int32_t length = editor->buffers.Length();
            const int action = random() % 10;
            log += "\n" + std::to_string(action) + " answer " + std::to_string(answer);
            switch (action) {
                case 0:
                    editor->OpenDocument(path());
                    break;
                case 1:
                    editor->DispatchMenuCommand(IDM_NEW);
                    break;
                case 2:
                    editor->SetText("typed " + std::to_string(++texts));
                    break;
                case 3:
                    editor->DispatchMenuCommand(IDM_CLOSE);
                    break;
                case 4:
                    editor->DispatchMenuCommand(IDM_SAVE);
                    break;
                case 5:
                    editor->DispatchMenuCommand(IDM_NEXTFILE);
                    break;
                case 6:
                    editor->DispatchMenuCommand(IDM_PREVFILESTACK);
                    break;
                case 7:
                    editor->DispatchMenuCommand(IDM_SAVEALL);
                    break;
                case 8:
                    editor->DispatchMenuCommand(IDM_MRUFILE);
                    break;
                case 9:
                    editor->savesAs = path();
                    editor->DispatchMenuCommand(IDM_SAVE);
                    SaveCurrentAs(*editor, path());
                    break;
            }
            // Nothing that was typed goes without an answer that lets it go, or a save.
            if (action != 2 && editor->questions.empty()) {
                std::vector<std::string> kept = DirtyTexts(*editor);
                for (int i = 0; i < Names; ++i)
                    kept.push_back(Read(File(std::to_string(i) + ".dvq")));
                for (const std::string& text : typed)
                    ASSERT_TRUE(std::ranges::count(kept, text)) << log << "\nlost: " << text;
            }
            if (answer == IDCANCEL && !editor->questions.empty()) {
                ASSERT_EQ(editor->buffers.Length(), length) << log;
            }
            ASSERT_EQ(editor->currentPath.Text(), editor->buffers.ShownBuffer().path.Text()) << log;
            if (!editor->buffers.ShownBuffer().dirty && !editor->currentPath.IsUntitled()) {
                ASSERT_EQ(editor->Text(), Read(editor->currentPath)) << log;
            }
        }
        editor->answers.assign(20, IDNO);
        EXPECT_TRUE(editor->CloseEditorWindow());
    }
}

}  // namespace
