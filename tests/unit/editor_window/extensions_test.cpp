// Whoever follows and steers the editor from outside.
#include <gtest/gtest.h>

#include <atomic>
#include <set>
#include <thread>

#include "base/utilities.h"
#include "editor/extensions/director_extension.h"
#include "editor/extensions/multiplex_extension.h"
#include "editor/files/buffers.h"
#include "editor/files/documents.h"
#include "editor/lexers/lexer.h"
#include "editor/settings/command_names.h"
#include "tests/unit/editor_window/test_editor.h"
#include "tests/unit/support/bare_pane.h"

namespace {

class Extensions : public EditorTest {};

std::string Name(const FilePath& path) {
    return path.NamePart().Text();
}

// Writes down what it hears, and handles what it is told to.
class Notes : public Extension {
  public:
    explicit Notes(std::string name = "") : name_(std::move(name)) {}
    std::string Take() { return std::exchange(heard_, ""); }

    std::set<std::string> handled;

    bool Start(ExtensionAPI&) override { return Note("start"); }
    bool Finish() override { return Note("finish"); }
    bool ClearScripts() override { return Note("clear"); }
    bool LoadScript(const FilePath& path) override { return Note("load", Name(path)); }
    bool BufferAdded(int32_t index) override { return Note("added", std::to_string(index)); }
    bool BufferActivated(int32_t index) override { return Note("active", std::to_string(index)); }
    bool BufferRemoved(int32_t index) override { return Note("removed", std::to_string(index)); }
    bool FileOpened(const FilePath& path) override { return Note("opened", Name(path)); }
    bool FileSwitched(const FilePath& path) override { return Note("switched", Name(path)); }
    bool FileSaving(const FilePath& path) override { return Note("saving", Name(path)); }
    bool FileSaved(const FilePath& path) override { return Note("saved", Name(path)); }
    bool CharAdded(int32_t character) override {
        return Note("char", std::string(1, static_cast<char>(character)));
    }
    bool SavePointReached() override { return Note("clean"); }
    bool SavePointLeft() override { return Note("dirty"); }
    bool StyleNeeded(int32_t start, int32_t length, int32_t, LexedDocument& text) override {
        text.SetStyles(start, std::string(length, 7));
        return true;
    }
    bool DoubleClicked() override { return Note("click"); }
    bool MarginClicked() override { return Note("margin"); }
    bool UserListSelected(int32_t type, const std::string& text) override {
        return Note("chosen", std::to_string(type) + text);
    }
    bool CommandRun(const std::string& command) override { return Note("run", command); }
    bool MacroEvent(const std::string& verb, const std::string& text) override {
        return Note(verb, text);
    }
    bool PropertyChanged(const std::string& text) override { return Note("property", text); }

  private:
    bool Note(const std::string& event, const std::string& text = "") {
        heard_ += name_ + event + (text.empty() ? "" : ":") + text + " ";
        return handled.contains(event);
    }

    std::string name_, heard_;
};

void TypeKey(const TestEditor& editor, char character) {
    SendMessageW(editor.panes.editor.Window(), WM_KEYDOWN, toupper(character), 1);
    SendMessageW(editor.panes.editor.Window(), WM_CHAR, character, 1);
}

TEST_F(Extensions, HearWhatHappens) {
    Write(File("a.dvq"), "one");
    Write(File("b.txt"), "two");
    Write(File("check.ext"), "");
    const auto editor = Start("save.session=0\nbuffers=5\nextension.*.dvq=check.ext");
    const auto notes = std::make_shared<Notes>();
    editor->extension = notes;
    editor->OpenDocument(File("a.dvq"));
    EXPECT_EQ(notes->Take(), "active:0 clean added:0 clear load:check.ext clean opened:a.dvq ");
    TypeKey(*editor, 'x');
    EXPECT_EQ(notes->Take(), "dirty char:x ");
    editor->DispatchMenuCommand(IDM_SAVE);
    EXPECT_EQ(notes->Take(), "saving:a.dvq clean saved:a.dvq ");
    editor->savesAs = File("c.dvq");
    editor->DispatchMenuCommand(IDM_SAVEAS);
    EXPECT_EQ(notes->Take(), "saving:c.dvq clean clear load:check.ext saved:c.dvq ");
    editor->OpenDocument(File("b.txt"));
    EXPECT_EQ(notes->Take(), "active:1 clean added:1 clear clean opened:b.txt ");
    SwitchToBuffer(*editor, 0);
    EXPECT_EQ(notes->Take(), "active:0 clear load:check.ext switched:c.dvq ");
    editor->DispatchMenuCommand(IDM_CLOSE);
    EXPECT_EQ(notes->Take(), "removed:0 dirty clean active:0 clear switched:b.txt ");
    editor->panes.editor.Send(SCI_USERLISTSHOW, 3, "word");
    for (const int key : {VK_DOWN, VK_RETURN})
        SendMessageW(editor->panes.editor.Window(), WM_KEYDOWN, key, 1);
    EXPECT_EQ(notes->Take(), "chosen:3word ");
    editor->CloseEditorWindow();
    EXPECT_EQ(notes->Take(), "finish ");
}

TEST_F(Extensions, HandleWhatTheEditorWouldDo) {
    Write(File("a.dvq"), "one");
    const auto editor = Start("save.session=0", "\"" + File("a.dvq").Text() + "\"");
    const auto notes = std::make_shared<Notes>();
    editor->extension = notes;
    notes->handled = {"dirty", "saving"};
    editor->SetText("two");
    EXPECT_FALSE(editor->buffers.ShownBuffer().dirty);
    editor->DispatchMenuCommand(IDM_SAVE);
    EXPECT_EQ(Read(File("a.dvq")), "one");
    notes->handled.clear();

    // A text without a language.
    Write(File("b.unknown"), "plain");
    editor->OpenDocument(File("b.unknown"));
    editor->panes.editor.Send(SCI_COLOURISE, 0, -1);
    EXPECT_EQ(editor->panes.editor.Send(SCI_GETSTYLEAT, 4), 7);
}

TEST_F(Extensions, AreOneWhenThereAreSeveral) {
    const auto editor = Start();
    const auto one = std::make_shared<Notes>("1"), other = std::make_shared<Notes>("2");
    std::string heard;
    {
        MultiplexExtension all;
        all.Register(one);
        all.Start(*editor);
        all.Register(other);
        all.Register(one);
        one->handled = {"char", "added"};
        EXPECT_TRUE(all.CharAdded('x'));
        EXPECT_FALSE(all.BufferAdded(3));
    }
    EXPECT_EQ(one->Take(), "1start 1char:x 1added:3 1finish ");
    EXPECT_EQ(other->Take(), "2start 2added:3 2finish ");
}

// What it changes is one step for Undo, until it opens another file.
TEST_F(Extensions, RunCommandsOfTheToolsMenu) {
    class Writer : public Notes {
      public:
        explicit Writer(TestEditor& editor) : editor_(editor) {}
        bool CommandRun(const std::string& command) override {
            editor_.PaneInsert(1, 0, command);
            editor_.PaneInsert(1, 0, command);
            editor_.OpenDocument(editor_.homeDirectory.Text() + "\\b.dvq");
            editor_.PaneInsert(1, 0, "x");
            editor_.ChangeProperty("tabsize", "7");
            return true;
        }

      private:
        TestEditor& editor_;
    };
    Write(File("a.dvq"), "one");
    Write(File("b.dvq"), "two");
    const auto editor = Start(
        "save.session=0\nbuffers=5\ncommand.name.1.*=Write\ncommand.1.*=$(FileName)!\n"
        "command.mode.1.*=subsystem:director,savebefore:no,groupundo:yes",
        "\"" + File("a.dvq").Text() + "\"");
    editor->extension = std::make_shared<Writer>(*editor);
    editor->DispatchMenuCommand(IDM_TOOLS + 1);
    ASSERT_TRUE(Until([&] { return !editor->toolRunning; }));
    EXPECT_FALSE(editor->extensionChangedSettings);
    EXPECT_EQ(editor->Text(), "xtwo");
    SwitchToBuffer(*editor, 0);
    EXPECT_EQ(editor->Text(), "a!a!one");
    TypeKey(*editor, 'z');
    editor->DispatchMenuCommand(IDM_UNDO);
    EXPECT_EQ(editor->Text(), "a!a!one");
    editor->DispatchMenuCommand(IDM_UNDO);
    EXPECT_EQ(editor->Text(), "one");
    // It ran in the script's folder, which is about to go.
    std::filesystem::current_path(folder_.parent_path());
}

// The command closes the editor, and with it the last one who knew it.
TEST_F(Extensions, MayCloseTheEditor) {
    class Closer : public Notes {
      public:
        explicit Closer(std::shared_ptr<TestEditor> editor) : editor_(std::move(editor)) {}
        bool CommandRun(const std::string&) override {
            CloseBuffer(*editor_);
            editor_->QuitEditor();
            editor_.reset();
            return true;
        }

      private:
        std::shared_ptr<TestEditor> editor_;
    };
    auto editor =
        Start("save.session=0\ncommand.1.*=x\ncommand.mode.1.*=subsystem:director,groupundo:yes");
    const std::weak_ptr<TestEditor> watched = editor;
    editor->extension = std::make_shared<Closer>(editor);
    editor->DispatchMenuCommand(IDM_TOOLS + 1);
    editor.reset();
    EXPECT_TRUE(Until([&] { return watched.expired(); }));
}

// ---- Directors ----

// A window that a director could have.
class DirectorWindow {
  public:
    DirectorWindow() {
        window = CreateWindowW(L"STATIC", L"", 0, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr);
        SetWindowLongPtrW(window, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(this));
        SetWindowLongPtrW(window, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(Handle));
    }
    ~DirectorWindow() { DestroyWindow(window); }

    std::string Number() const { return std::to_string(reinterpret_cast<INT_PTR>(window)); }
    // The sender may be a window of another program.
    void Say(const std::string& text, HWND sender) const {
        COPYDATASTRUCT data{0, static_cast<DWORD>(text.size()), const_cast<char*>(text.data())};
        SendMessageW(FindWindowW(L"DirectorExtension", nullptr), WM_COPYDATA,
                     reinterpret_cast<WPARAM>(sender), reinterpret_cast<LPARAM>(&data));
    }
    void Say(const std::string& text) const { Say(text, window); }
    std::string Take() { return std::exchange(heard_, ""); }

    HWND window;
    std::function<void(const std::string& line)> onLine;

  private:
    static LRESULT CALLBACK Handle(HWND window, UINT message, WPARAM first, LPARAM second) {
        const auto own =
            reinterpret_cast<DirectorWindow*>(GetWindowLongPtrW(window, GWLP_USERDATA));
        if (message != WM_COPYDATA) return DefWindowProcW(window, message, first, second);
        const auto& data = *reinterpret_cast<const COPYDATASTRUCT*>(second);
        const std::string line(static_cast<const char*>(data.lpData), data.cbData);
        own->heard_ += line + "|";
        if (own->onLine) own->onLine(line);
        return 0;
    }

    std::string heard_;
};

TEST_F(Extensions, ObeyTheDirectorAlone) {
    const auto editor = Start("save.session=0\ndirector.hwnd=0");
    DirectorWindow director, guest;
    const HWND stranger = GetDesktopWindow();
    const auto text = [&] { return editor->Text(); };

    // Nobody is known yet, so nothing is sent, and nobody obeyed. Who asks gets an answer.
    editor->OpenDocument(File("a.dvq"));
    const std::string asked = ":" + guest.Number() + ":";
    director.Say("insert:x\n" + asked + "insert:x\n" + asked + "askproperty:FileName");
    EXPECT_EQ(text(), "");
    EXPECT_EQ(guest.Take(), asked + "macro:stringinfo:a|");
    director.Say("identity:" + director.Number() + "\r\n\r\ninsert:x\\ty");
    EXPECT_EQ(text(), "x\ty");
    EXPECT_EQ(director.Take(), "");

    director.Say("insert:z\nidentity:" + guest.Number(), stranger);
    EXPECT_EQ(text(), "x\ty");
    director.Say(asked + "askfilename:", stranger);
    EXPECT_EQ(guest.Take(), "");
    EXPECT_EQ(text(), "x\ty");

    director.Say("enumproperties:local\nenumproperties:nothing\nproperty:k=v\nextender:do it");
    EXPECT_EQ(director.Take(), "macro:run:do it|");
    director.Say("enumproperties:dyn");
    const std::string properties = director.Take();
    EXPECT_NE(properties.find("|property:dyn:k=v|"), std::string::npos);
    EXPECT_NE(properties.find("|property:dyn:CurrentWord="), std::string::npos);

    // It didn't start the editor, which stays.
    director.Say("closing:");
    director.Say("insert:z");
    EXPECT_TRUE(editor->window);
    EXPECT_EQ(text(), "x\ty");
}

TEST_F(Extensions, TakeEachDirectorOnce) {
    Write(File("a.dvq"), "");
    Write(File("b.dvq"), "");
    const auto editor = Start("save.session=0\nbuffers=5");
    EXPECT_FALSE(editor->extension);
    const auto handOver = [&](const std::string& line) {
        COPYDATASTRUCT data{0, static_cast<DWORD>(line.size() + 1), const_cast<char*>(line.data())};
        SendMessageW(editor->window, WM_COPYDATA, 0, reinterpret_cast<LPARAM>(&data));
    };
    DirectorWindow next;
    {
        DirectorWindow first;
        handOver("-director.hwnd=" + first.Number());
        EXPECT_TRUE(first.Take().starts_with("identity:"));
    }
    editor->OpenDocument(File("a.dvq"));
    handOver("-director.hwnd=" + next.Number());
    EXPECT_TRUE(next.Take().starts_with("identity:"));

    // What it answers in the middle of something waits.
    next.onLine = [&](const std::string& line) {
        if (line.starts_with("opened:")) next.Say("insert:late\naskfilename:");
        if (line.starts_with("filename:")) next.Say("closing:");
    };
    editor->OpenDocument(File("b.dvq"));
    EXPECT_EQ(editor->Text(), "");
    editor->answers = {IDNO};
    EXPECT_TRUE(Until([&] { return !editor->window; }));
    EXPECT_EQ(editor->questions.size(), 1u);
}

TEST_F(Extensions, DoNotWaitForADirectorThatHangs) {
    std::atomic<HWND> window = nullptr;
    std::atomic<bool> hangs = true;
    std::thread director([&] {
        window = CreateWindowW(L"STATIC", L"", 0, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr);
        while (hangs) Sleep(10);
        DestroyWindow(window);
    });
    while (!window) Sleep(10);
    const auto editor = Start("save.session=0\ndirector.hwnd=" +
                              std::to_string(reinterpret_cast<INT_PTR>(window.load())));
    EXPECT_TRUE(editor->CloseEditorWindow());
    EXPECT_TRUE(hangs);
    hangs = false;
    director.join();
}

TEST_F(Extensions, LetAnotherProgramRecordAndPlay) {
    Write(File("a.dvq"), "one");
    std::string line = DIRECTOR " \"" + folder_.string() + "\"";
    STARTUPINFOA start{sizeof start};
    PROCESS_INFORMATION process{};
    ASSERT_TRUE(CreateProcessA(nullptr, line.data(), nullptr, nullptr, FALSE, 0, nullptr, nullptr,
                               &start, &process));
    ASSERT_TRUE(Until([&] { return Read(File("NorvStudioGlobal.properties")).ends_with("\n"); }));
    const auto editor = Start("save.session=0");
    const auto hasEnded = [&] { return WaitForSingleObject(process.hProcess, 0) == WAIT_OBJECT_0; };
    while (!hasEnded()) Until(hasEnded);
    DWORD code = 0;
    GetExitCodeProcess(process.hProcess, &code);
    CloseHandle(process.hThread);
    CloseHandle(process.hProcess);
    EXPECT_EQ(code, 0u);
    EXPECT_FALSE(editor->window);
    EXPECT_EQ(Read(File("a.dvq")), "ab");

    std::string heard = Read(File("heard.txt")), folder = File("").Text();
    ReplaceAllOccurrences(folder, "\\", "\\\\");
    ReplaceAllOccurrences(heard, folder, "");
    ReplaceAllOccurrences(heard, "\r", "");
    const size_t number = heard.find(':') + 1;
    ReplaceAllOccurrences(heard, heard.substr(number, heard.find('\n') - number), "#");
    EXPECT_EQ(heard,
              "identity:#\n"
              "property:dyn:WindowID=#\n"
              "opened:a.dvq\n"
              "filename:a.dvq\n"
              "macro:record:2170;0;1;a\n"
              "macro:record:2170;0;1;b\n"
              "macro:stoprecord:\n"
              "macro:run:type\n"
              "macro:intinfo:4\n"
              "macro:stringinfo:ababone\n"
              "macro:getlist:\n"
              "macro:run:type\n"
              "macro:intinfo:2\n"
              "saved:a.dvq\n"
              "closing:\n");
}

}  // namespace
