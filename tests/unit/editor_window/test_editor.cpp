#include "tests/unit/editor_window/test_editor.h"

#include <utility>

#include "base/encodings.h"
#include "base/text_settings.h"
#include "base/whole_files.h"
#include "editor/files/saving.h"
#include "editor/pane/pane_text.h"

namespace {

HMODULE Resources() {
    static const HMODULE resources = LoadLibraryW(L"ZymDlgs_64.dll");
    return resources;
}
HMODULE Component() {
    static const HMODULE component = LoadLibraryW(L"Scintilla.dll");
    return component;
}

}  // namespace

// ---- The folder ----

FilePath EditorTest::File(const std::string& name) const {
    return {WideToText(folder_.wstring()), name};
}
void EditorTest::Write(const FilePath& path, std::string_view text) const {
    WriteWholeFile(path, text);
}
std::string EditorTest::Read(const FilePath& path) const {
    std::string text;
    return ReadWholeFile(path, text) ? text : "(missing)";
}

std::shared_ptr<TestEditor> EditorTest::Start(const std::string& settings,
                                              const std::string& commandLine,
                                              TextSettings encoding) const {
    textSettings = encoding;
    Component();
    TestEditor::RegisterWindowClasses(Resources());
    const FilePath folder = File("").DirectoryPart();
    Write(File("NorvStudioUser.properties"), settings);
    const auto editor = std::make_shared<TestEditor>(Resources(), folder, folder);
    editor->Start(commandLine);
    return editor;
}

// ---- The editor ----

int32_t TestEditor::ShowMessageBox(const std::string& text, uint32_t style) {
    questions.push_back(text);
    if (const auto happens = std::exchange(whileAsked, nullptr)) happens();
    if (answers.empty()) return (style & 0xF) == MB_YESNOCANCEL ? IDCANCEL : IDNO;
    const int32_t answer = answers.front();
    answers.pop_front();
    return answer;
}

bool TestEditor::ShowSaveAsDialog() {
    return savesAs.HasPath() && SaveCurrentAs(*this, savesAs);
}

std::string TestEditor::Text() const {
    return GetPaneRange(panes.editor, 0, DocumentLength(panes.editor));
}
void TestEditor::SetText(std::string_view text) {
    panes.editor.Send(SCI_SELECTALL);
    panes.editor.Send(SCI_REPLACESEL, 0, std::string(text).c_str());
}
std::string TestEditor::Title() const {
    wchar_t title[300];
    GetWindowTextW(window, title, 300);
    return WideToText(title);
}
std::vector<std::string> TestEditor::OpenNames() const {
    std::vector<std::string> names;
    for (int32_t i = 0; i < buffers.Length(); ++i)
        names.push_back(buffers[i].path.NamePart().Text());
    return names;
}
