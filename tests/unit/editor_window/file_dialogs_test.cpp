// What the user types into the system's dialogs, and the file that it names.
#include <gtest/gtest.h>

#include <thread>

#include "base/windows_api.h"

#include <dlgs.h>

#include "editor/files/saving.h"
#include "tests/unit/editor_window/test_editor.h"

namespace {

HWND OpenDialog() {
    HWND dialog = nullptr;
    while ((dialog = FindWindowExW(nullptr, dialog, L"#32770", nullptr))) {
        DWORD process;
        GetWindowThreadProcessId(dialog, &process);
        if (process == GetCurrentProcessId() && IsWindowVisible(dialog)) return dialog;
    }
    return nullptr;
}

// Types a name and presses Enter while another thread shows the dialog.
class DialogUser {
  public:
    explicit DialogUser(std::wstring name)
        : thread_([this, name = std::move(name)] { Answer(name.c_str()); }) {}
    ~DialogUser() { thread_.join(); }

    int32_t fileTypes = 0;

  private:
    void Answer(const wchar_t* name) {
        HWND dialog, field;
        while (!(dialog = OpenDialog()) || !(field = GetDlgItem(dialog, cmb13))) Sleep(1);
        fileTypes = static_cast<int32_t>(SendDlgItemMessageW(dialog, cmb1, CB_GETCOUNT, 0, 0));
        SendMessageW(field, WM_SETTEXT, 0, reinterpret_cast<LPARAM>(name));
        SendMessageW(dialog, WM_COMMAND, IDOK, 0);
    }

    std::thread thread_;
};

class EditorFileDialogs : public EditorTest {
  protected:
    bool SavesAs(TestEditor& editor, const wchar_t* name) const {
        DialogUser user(folder_.wstring() + L"\\" + name);
        const bool saved = editor.ZarOZWin::ShowSaveAsDialog();
        EXPECT_GT(user.fileTypes, 1);
        return saved;
    }
};

TEST_F(EditorFileDialogs, SaveUnderTheNameThatWasTyped) {
    const auto editor = Start("save.session=0", "", {EncodingModes::FrameRoman});
    editor->SetText("text");
    EXPECT_TRUE(SavesAs(*editor, L"untitled before"));
    EXPECT_EQ(Read(File("untitled before.dvq")), "text");
    // Shorter than the one that was proposed.
    EXPECT_TRUE(SavesAs(*editor, L"ab"));
    EXPECT_EQ(editor->Title(), "ab - NorvStudio");

    // In the code page these become "??" and "ab".
    editor->SetText("other");
    for (const wchar_t* name : {L"\u65E5\u672C", L"\u0101b"}) {
        editor->questions.clear();
        EXPECT_FALSE(SavesAs(*editor, name));
        EXPECT_EQ(editor->questions.size(), 1u);
    }
    EXPECT_FALSE(SaveCurrentAs(*editor, File("??")));
    EXPECT_EQ(Read(File("ab")), "text");
    editor->answers = {IDNO};
}

TEST_F(EditorFileDialogs, ProposeANameForAnExport) {
    const auto editor = Start("save.session=0");
    const auto proposed = [&](const char* file) {
        editor->currentPath = file;
        return ExportFileName(*editor, ".html").Text();
    };
    EXPECT_EQ(proposed("C:\\v1.2\\a.dvq"), "C:\\v1.2\\a.html");
    EXPECT_EQ(proposed("C:\\v1.2\\readme"), "C:\\v1.2\\readme.html");
    editor->EditorProperties.Define("export.keep.ext", "2");
    EXPECT_EQ(proposed("C:\\v1.2\\a.dvq"), "C:\\v1.2\\a_dvq.html");
}

}  // namespace
