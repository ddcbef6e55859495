#include "editor/files/selected_text.h"

#include <string_view>

#include "editor/core/zed_ovoved.h"
#include "editor/files/buffer_encoding.h"
#include "editor/files/buffers.h"

namespace {

std::string WholeText(const Pane& pane) {
    return GetPaneRange(pane, 0, DocumentLength(pane));
}

}  // namespace

SelectedText::SelectedText(const ZedOVOved& editor)
    : document_(editor.buffers.ShownBuffer().document),
      path_(editor.currentPath),
      all_(WholeText(editor.panes.editor)),
      range_(GetSelectionRange(editor.panes.editor)),
      mode_(editor.panes.editor.Send(SCI_GETSELECTIONMODE)) {}

bool SelectedText::Replace(ZedOVOved& editor, const std::string& text) const {
    const int32_t shown = editor.buffers.CurrentIndex();
    const int32_t index = editor.buffers.FindBufferByDocument(document_);
    if (index < 0) return false;
    SwitchToBuffer(editor, index, false);
    // Another file may have got the document of a closed one.
    const bool isSame = editor.currentPath.Text() == path_.Text();
    const bool replaced = isSame && ReplaceInShown(editor, TextFromTool(editor, text));
    SwitchToBuffer(editor, shown, false);
    return replaced;
}

bool SelectedText::ReplaceInShown(const ZedOVOved& editor, const std::string& text) const {
    const Pane& pane = editor.panes.editor;
    if (pane.Send(SCI_GETREADONLY)) return false;
    const std::string now = WholeText(pane);
    const TextRange selection = GetSelectionRange(pane);
    if (now == all_ && selection.start == range_.start && selection.end == range_.end &&
        pane.Send(SCI_GETSELECTIONMODE) == mode_) {
        pane.Send(SCI_REPLACESEL, 0, text.c_str());
        return true;
    }
    if (mode_ == SC_SEL_RECTANGLE) return false;

    // What the user wrote since stands before the selected text or behind it.
    const std::string_view all = all_;
    const auto growth = static_cast<int32_t>(now.size() - all.size());
    int32_t moved = 0;
    if (!now.starts_with(all.substr(0, range_.end))) {
        if (!now.ends_with(all.substr(range_.start))) return false;
        moved = growth;
    }
    pane.Send(SCI_SETTARGETSTART, range_.start + moved);
    pane.Send(SCI_SETTARGETEND, range_.end + moved);
    pane.Send(SCI_REPLACETARGET, text.size(), text.c_str());
    return true;
}
