#include "editor/files/text_layout_settings.h"

#include "base/numbers.h"
#include "editor/core/zed_ovoved.h"
#include "editor/files/text_layout.h"

namespace {

// That of the language, or that for all.
int32_t Setting(const ZedOVOved& editor, const char* byFile, const char* forAll,
                int32_t otherwise) {
    const std::string value = editor.ByFile(byFile);
    return value.empty() ? editor.EditorProperties.LookupNumber(forAll, otherwise)
                         : ParseInteger(value.c_str());
}

// The whole document, where it lies. It stands until the document changes.
std::string_view DocumentText(const Pane& pane) {
    const intptr_t length = pane.Send(SCI_GETLENGTH);
    const auto text = reinterpret_cast<const char*>(pane.Send(SCI_GETRANGEPOINTER, 0, length));
    return text ? std::string_view(text, length) : std::string_view();
}

}  // namespace

void ApplyIndentSettings(const ZedOVOved& editor) {
    const Pane& pane = editor.panes.editor;
    pane.Send(SCI_SETUSETABS, Setting(editor, "use.tabs.", "use.tabs", 1));
    const int32_t width = Setting(editor, "tab.size.", "tabsize", 0);
    if (width > 0) pane.Send(SCI_SETTABWIDTH, width);
    pane.Send(SCI_SETINDENT, Setting(editor, "indent.size.", "indent.size", 0));
}

void ApplyEolModeProperty(const ZedOVOved& editor) {
    const auto mode = EolModeFromName(editor.EditorProperties.LookupExpanded("eol.mode"));
    if (mode) editor.panes.editor.Send(SCI_SETEOLMODE, *mode);
}

void DetectEolMode(const ZedOVOved& editor) {
    ApplyEolModeProperty(editor);
    const Pane& pane = editor.panes.editor;
    const auto mode = MostFrequentEolMode(CountLineEndKinds(DocumentText(pane)));
    if (mode) pane.Send(SCI_SETEOLMODE, *mode);
}

void DetectIndentation(const ZedOVOved& editor) {
    const Pane& pane = editor.panes.editor;
    const auto step = MostFrequentIndentation(DocumentText(pane));
    if (!step) return;
    pane.Send(SCI_SETUSETABS, *step == 0);
    if (*step) pane.Send(SCI_SETINDENT, *step);
}
