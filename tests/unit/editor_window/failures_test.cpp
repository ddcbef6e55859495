// Exceptions that nobody expected: the command ends, and all texts stay.
#include <gtest/gtest.h>

#include <stdexcept>

#include "base/guarded.h"
#include "base/program_info.h"
#include "dialogs/ids.h"
#include "editor/core/panes.h"
#include "editor/extensions/extension.h"
#include "editor/settings/command_names.h"
#include "editor/shell/engine_access.h"
#include "tests/unit/editor_window/test_editor.h"
#include "tests/unit/support/bare_pane.h"

namespace {

std::string told;

class EditorFailures : public EditorTest {
  protected:
    EditorFailures() {
        told.clear();
        programServices.tellThrown = [](const Thrown& thrown) noexcept {
            told += std::string(thrown.text) + ";";
        };
    }
    ~EditorFailures() override {
        programServices = {};
        engineAccess = {};
    }

    static void Choose(const TestEditor& editor, int32_t command) {
        SendMessageW(editor.window, WM_COMMAND, command, 0);
    }
};

TEST_F(EditorFailures, EndTheCommandAlone) {
    engineAccess.runText = [](const char*, const std::vector<const char*>&, bool) {
        throw std::logic_error("run");
    };
    const auto editor = Start("save.session=0");
    editor->SetText("unsaved");
    Choose(*editor, IDM_GO);
    EXPECT_EQ(told, "run;");
    EXPECT_FALSE(editor->running);
    EXPECT_EQ(editor->Text(), "unsaved");

    // A dialog stays open, and still closes.
    editor->whileTold = [] { throw std::logic_error("dialog"); };
    Choose(*editor, IDM_REPLACE);
    const HWND dialog = editor->dialogs.findReplace;
    SetDlgItemTextW(dialog, IDC_FIND_TEXT, L"missing");
    SendMessageW(dialog, WM_COMMAND, IDC_REPLACE_ALL, 0);
    EXPECT_EQ(told, "run;dialog;");
    EXPECT_EQ(editor->dialogs.findReplace, dialog);
    SendMessageW(dialog, WM_COMMAND, IDCANCEL, 0);
    EXPECT_FALSE(editor->dialogs.findReplace);
}

// Fails at one event.
class Failing : public Extension {
  public:
    bool Start(ExtensionAPI&) override { return true; }
    bool Finish() override { return true; }
    bool ClearScripts() override { return false; }
    bool LoadScript(const FilePath&) override { return false; }
    bool BufferActivated(int32_t) override { return Fail("shown"); }
    bool CommandRun(const std::string&) override { return Fail("command"); }

    std::string at;

  private:
    bool Fail(const std::string& event) const {
        if (event == at) throw std::out_of_range(event);
        return false;
    }
};

// Nobody may save one text over the file of the other.
TEST_F(EditorFailures, LeaveEachTextItsFile) {
    Write(File("a.dvq"), "one");
    Write(File("b.dvq"), "two");
    const auto editor = Start(
        "save.session=0\nbuffers=5\ncommand.1.*=x\n"
        "command.mode.1.*=subsystem:director,savebefore:no,groupundo:yes");
    const auto failing = std::make_shared<Failing>();
    editor->extension = failing;
    editor->OpenDocument(File("a.dvq"));
    editor->OpenDocument(File("b.dvq"));
    failing->at = "shown";
    Choose(*editor, IDM_BUFFER);
    EXPECT_EQ(told, "shown;");
    Choose(*editor, IDM_SAVE);
    Choose(*editor, IDM_BUFFER + 1);
    Choose(*editor, IDM_SAVE);
    EXPECT_EQ(Read(File("a.dvq")) + Read(File("b.dvq")), "onetwo");
    Choose(*editor, IDM_NEW);
    Choose(*editor, IDM_SAVE);
    EXPECT_EQ(Read(File("a.dvq")) + Read(File("b.dvq")), "onetwo");

    // On the way from a tool's thread.
    failing->at = "command";
    told.clear();
    Choose(*editor, IDM_TOOLS + 1);
    EXPECT_TRUE(Until([&] { return !editor->toolRunning; }));
    EXPECT_EQ(told, "command;");
    std::filesystem::current_path(folder_.parent_path());
}

}  // namespace
