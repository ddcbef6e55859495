#include "editor/files/buffer_text.h"

#include <cctype>
#include <cstring>
#include <string>

#include "editor/core/zed_ovoved.h"
#include "editor/pane/markers.h"
#include "editor/pane/pane_text.h"

namespace {

bool TouchesText(intptr_t character) {
    return isalnum(static_cast<uint8_t>(character)) ||
           (character && strchr(")]};'\"", static_cast<char>(character)));
}

void InsertRun(const Pane& pane, const std::string& run, bool spaceBefore, bool spaceAfter,
               int32_t maxColumn) {
    if (run.empty()) return;
    const intptr_t caret = pane.Send(SCI_GETCURRENTPOS);
    const int32_t column = CaretOffsetInLine(pane);
    const bool atEnd = caret >= DocumentLength(pane);
    const bool partsAfter = spaceAfter && (atEnd || TouchesText(pane.Send(SCI_GETCHARAT, caret)));
    std::string text = run;
    if (column + static_cast<int32_t>(run.size()) > maxColumn)
        pane.Send(SCI_NEWLINE);
    else if (spaceBefore && column > 0 && TouchesText(pane.Send(SCI_GETCHARAT, caret - 1)))
        text = " " + text;
    if (partsAfter) text += ' ';
    pane.Send(SCI_ADDTEXT, text.size(), text.c_str());
}

uint32_t KeyOfEscape(char character) {
    switch (character) {
        case 'n':
            return SCI_NEWLINE;
        case 't':
            return SCI_TAB;
        case 'g':
            return SCI_BACKTAB;
        default:
            return 0;
    }
}

}  // namespace

std::vector<int32_t> BreakpointLines(const ZedOVOved& editor, const FilePath& path) {
    const int32_t index = editor.buffers.FindBufferByPath(path);
    if (index < 0) return {};
    if (index == editor.buffers.CurrentIndex())
        return MarkedLines(editor.panes.editor, BreakpointMarker);
    return editor.buffers[index].breakpointLines;
}

void InsertTextWithEscapes(ZedOVOved& editor, std::string_view text, bool spaceBefore,
                           bool spaceAfter, int32_t maxColumn) {
    const Pane& pane = editor.panes.editor;
    const UndoGroup undo(pane);
    if (!GetSelectionRange(pane).IsEmpty()) pane.Send(SCI_CLEAR);
    std::string run;
    const auto insertRun = [&] {
        InsertRun(pane, run, spaceBefore, spaceAfter, maxColumn);
        run.clear();
    };
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '\\') {
            run += text[i];
        } else if (++i < text.size()) {
            if (const uint32_t key = KeyOfEscape(text[i])) {
                insertRun();
                pane.Send(key);
            } else {
                run += text[i];
            }
        }
    }
    insertRun();
}
