#include "tests/unit/pane/editor_fixture.h"

#include <algorithm>
#include <utility>

#include "base/whole_files.h"
#include "editor/pane/braces.h"
#include "editor/pane/folding.h"
#include "editor/pane/pane_lexer.h"
#include "editor/pane/pane_text.h"
#include "editor/pane/typing.h"
#include "editor/shell/settings_pass.h"

void EditorOnPanes::ApplyAllSettings() {
    ::ApplyAllSettings(*this);
}

std::string EditorOnPanes::TakeMessages() {
    std::string all;
    for (const std::string& message : std::exchange(messages, {})) all += message + "\n";
    return all;
}

int EditorOnPanes::CountWarnings(Warning warning) const {
    return static_cast<int>(std::ranges::count(warnings, warning));
}

PaneTest::PaneTest() {
    std::string defaults;
    EXPECT_TRUE(ReadWholeFile(FilePath(SOURCE "/dialogs/defaults.properties"), defaults));
    editor.LoadEmbeddedDefaults(defaults);
    editor.panes.editor.Attach(pane.window);
    editor.panes.output.Attach(output.window);
    editor.currentPath = FilePath("C:\\scripts\\test.dvq");
    editor.ApplyAllSettings();
    pane(SCI_SETEOLMODE, SC_EOL_LF);
    pane(SCI_SETINDENT, 2);
    frame.onNotification = [this](const SCNotification& heard) { HandleNotification(heard); };
}

void PaneTest::Apply(std::initializer_list<std::pair<const char*, const char*>> settings) {
    for (const auto& [key, value] : settings) Set(key, value);
    editor.ApplyAllSettings();
    pane(SCI_SETEOLMODE, SC_EOL_LF);
}

void PaneTest::HandleNotification(const SCNotification& heard) {
    if (heard.nmhdr.idFrom != 350) return;
    const int32_t position = static_cast<int32_t>(heard.position);
    if (heard.nmhdr.code == SCN_STYLENEEDED)
        editor.lexer->StyleNeeded(editor.panes.editor, position);
    if (heard.nmhdr.code == SCN_CHARADDED) HandleCharAdded(editor, heard.ch);
    if (heard.nmhdr.code == SCN_NEEDSHOWN)
        RevealRange(editor, position, position + static_cast<int32_t>(heard.length), false);
    if (heard.nmhdr.code == SCN_UPDATEUI) HighlightBraces(editor, editor.panes.editor);
    if (heard.nmhdr.code == SCN_MODIFIED && heard.modificationType & SC_MOD_CHANGEFOLD)
        HandleFoldChanged(editor, static_cast<int32_t>(heard.line), heard.foldLevelNow,
                          heard.foldLevelPrev);
}

std::vector<int32_t> PaneTest::VisibleLines() const {
    std::vector<int32_t> lines;
    for (int32_t line = 0; line < pane(SCI_GETLINECOUNT); ++line)
        if (pane(SCI_GETLINEVISIBLE, line)) lines.push_back(line);
    return lines;
}
