#include "editor/pane/find.h"

#include "base/escapes.h"
#include "editor/core/zed_ovoved.h"
#include "editor/pane/find_state.h"
#include "editor/pane/markers.h"
#include "editor/pane/search.h"

namespace {

constexpr int FindMarkIndicator = 8;  // the lower ones belong to lexers

// From the selection on. An expression may match nothing at some place, such as "^" at the start of
// a line: where that was found last, it isn't found again.
bool FindFromSelection(Search& search, const Pane& pane, bool reverse, bool hasFound,
                       TextRange& match) {
    const TextRange selection = GetSelectionRange(pane);
    const int32_t end = reverse ? 0 : DocumentLength(pane);
    int32_t start = reverse ? selection.start : selection.end;
    if (!search.SearchInTarget(start, end, match)) return false;
    if (!hasFound || !match.IsEmpty() || match.start != start) return true;
    if (start == end) return false;
    start =
        static_cast<int32_t>(pane.Send(reverse ? SCI_POSITIONBEFORE : SCI_POSITIONAFTER, start));
    return search.SearchInTarget(start, end, match);
}

}  // namespace

int32_t FindNext(ZedOVOved& editor, bool reverse, bool showWarnings) {
    FindState& find = *editor.find;
    if (find.what.empty()) {
        editor.ShowFindDialog();
        return -1;
    }
    Search search(editor);
    if (search.IsEmpty()) return -1;
    const Pane& pane = editor.panes.editor;
    const int32_t length = DocumentLength(pane);
    TextRange match;
    find.found = FindFromSelection(search, pane, reverse, find.found, match);
    if (!find.found && find.wrap) {
        find.found = search.SearchInTarget(reverse ? length : 0, reverse ? 0 : length, match);
        editor.SignalWarning(Warning::FindWrapped);
    }
    if (!find.found) {
        if (showWarnings) {
            editor.SignalWarning(Warning::NotFound);
            editor.ShowFindMessage("Can not find the string '^0'.", find.what);
        }
        return -1;
    }
    RevealRange(editor, match.start, match.end, true);
    SetSelectionRange(pane, match.start, match.end);
    if (!find.replacing) editor.CloseFindReplace();
    return match.start;
}

int32_t MarkAll(ZedOVOved& editor) {
    const Pane& pane = editor.panes.editor;
    const intptr_t caret = pane.Send(SCI_GETCURRENTPOS);
    const int32_t first = FindNext(editor, false, false);
    const bool paints = !editor.EditorProperties.Lookup("find.mark").empty();
    if (paints) {
        ClearFindMarks(editor);
        editor.buffers.ShownBuffer().findMarks = FindMarks::Marked;
        pane.Send(SCI_SETINDICATORCURRENT, FindMarkIndicator);
    }
    if (first < 0) return 0;

    Search search(editor);
    const int32_t length = DocumentLength(pane);
    int32_t count = 0;
    const auto markUpTo = [&](int32_t start, int32_t end) {
        TextRange match;
        while (start <= end && search.SearchInTarget(start, length, match) && match.start < end) {
            AddMarker(pane, BookmarkMarker, LineOfPosition(pane, match.start));
            if (paints && !match.IsEmpty())
                pane.Send(SCI_INDICATORFILLRANGE, match.start, intptr_t{match.end - match.start});
            ++count;
            const int32_t next = search.Behind(match);
            if (next <= match.start) break;  // an empty one at the very end
            start = next;
        }
    };
    markUpTo(first, length + 1);
    if (editor.find->wrap) markUpTo(0, first);
    // The caret goes back. What is selected then is no match, so nothing may replace it.
    pane.Send(SCI_SETEMPTYSELECTION, caret);
    editor.find->found = false;
    return count;
}

void ClearFindMarks(ZedOVOved& editor) {
    FindMarks& marks = editor.buffers.ShownBuffer().findMarks;
    if (marks == FindMarks::None) return;
    const Pane& pane = editor.panes.editor;
    pane.Send(SCI_SETINDICATORCURRENT, FindMarkIndicator);
    pane.Send(SCI_INDICATORCLEARRANGE, 0, intptr_t{DocumentLength(pane)});
    marks = FindMarks::None;
}

void TakeSelectionAsFindText(ZedOVOved& editor, bool stripLineEnd) {
    const std::string text = GrabSelectionOrWord(editor, stripLineEnd);
    if (text.empty() || text.find_first_of("\r\n") != text.npos) return;
    editor.find->what = editor.find->escapes ? EscapeText(text) : text;
}
