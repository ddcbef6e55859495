#include <algorithm>

#include "editor/core/zed_ovoved.h"
#include "editor/pane/find.h"
#include "editor/pane/find_state.h"
#include "editor/pane/search.h"

namespace {

// The selection in the pane; whole lines when whole lines are being selected.
TextRange SelectedText(const Pane& pane) {
    TextRange range = GetSelectionRange(pane);
    if (range.IsEmpty() || pane.Send(SCI_GETSELECTIONMODE) != SC_SEL_LINES) return range;
    const int32_t behind = LineOfPosition(pane, range.end) + 1;
    range.start = LineStart(pane, LineOfPosition(pane, range.start));
    range.end =
        behind < pane.Send(SCI_GETLINECOUNT) ? LineStart(pane, behind) : DocumentLength(pane);
    return range;
}

// In a rectangle only the selected columns count.
bool IsInRectangle(const Pane& pane, const TextRange& match) {
    const int32_t line = LineOfPosition(pane, match.start);
    const intptr_t start = pane.Send(SCI_GETLINESELSTARTPOSITION, line);
    return start >= 0 && start <= match.start &&
           match.end <= pane.Send(SCI_GETLINESELENDPOSITION, line);
}

struct Replacements {
    int32_t count = 0;
    int32_t end = 0;         // of the range, which grows and shrinks
    int32_t behindLast = 0;  // where the last replacement ends
};

Replacements ReplaceFrom(const Pane& pane, const Search& search, TextRange match, int32_t end,
                         bool inSelection) {
    const bool inRectangle = inSelection && pane.Send(SCI_GETSELECTIONMODE) == SC_SEL_RECTANGLE;
    Replacements done{.end = end};
    // A selection that ends behind a line end has nothing of the line below.
    const auto isBelow = [&] {
        return inSelection && match.IsEmpty() && match.start == done.end &&
               match.start == LineStart(pane, LineOfPosition(pane, match.start));
    };
    for (bool found = !isBelow(); found;) {
        int32_t next;
        bool isLastLine = false;  // an empty one counts, too
        if (inRectangle && !IsInRectangle(pane, match)) {
            next = static_cast<int32_t>(pane.Send(SCI_POSITIONAFTER, match.start));
        } else {
            const int32_t rest = search.RestBehind(match);
            const int32_t length = search.Replace();
            done.end += length - (match.end - match.start);
            const TextRange replaced{match.start, match.start + length};
            next = done.behindLast =
                match.IsEmpty() ? search.Behind({replaced.end, replaced.end}) : replaced.end;
            if (rest) {
                next = replaced.end + rest;
                isLastLine =
                    next == done.end && next == LineStart(pane, LineOfPosition(pane, next));
            }
            ++done.count;
        }
        found = (next < done.end || isLastLine) && search.SearchInTarget(next, done.end, match) &&
                !isBelow();
    }
    return done;
}

}  // namespace

void ReplaceOnce(ZedOVOved& editor) {
    const Pane& pane = editor.panes.editor;
    const TextRange selection = GetSelectionRange(pane);
    const Search search(editor);
    // The user may have selected something else meanwhile.
    const bool replaces = editor.find->found && !search.IsEmpty() && search.Matches(selection);
    if (replaces && pane.Send(SCI_GETREADONLY))
        return TellNothingReplaced(editor, NothingReplaced::ReadOnly, "");
    if (replaces) SetSelectionRange(pane, selection.start + search.Replace(), selection.start);
    editor.find->found = replaces && selection.IsEmpty();
    FindNext(editor, false, true);
}

int32_t ReplaceAllInRange(ZedOVOved& editor, bool inSelection) {
    const Pane& pane = editor.panes.editor;
    const Search search(editor);
    if (search.IsEmpty()) return NothingReplaced::NoFindText;
    if (search.WouldMatchParts()) return NothingReplaced::WouldMatchParts;
    if (pane.Send(SCI_GETREADONLY)) return NothingReplaced::ReadOnly;
    const TextRange selection = SelectedText(pane);
    if (inSelection && selection.IsEmpty()) return NothingReplaced::NoSelection;
    TextRange range = selection;
    if (!inSelection) range = {editor.find->wrap ? 0 : selection.start, DocumentLength(pane)};

    TextRange match;
    bool found = search.SearchInTarget(range.start, range.end, match);
    if (editor.find->regExp && search.Text() == "^") {  // the range's first line counts, too
        match = {range.start, range.start};
        pane.Send(SCI_SETTARGETSTART, match.start);
        pane.Send(SCI_SETTARGETEND, match.end);
        found = true;
    }
    if (!found || match.start > range.end) return 0;

    pane.Send(SCI_BEGINUNDOACTION);
    const Replacements done = ReplaceFrom(pane, search, match, range.end, inSelection);
    if (inSelection)
        SetSelectionRange(pane, range.start, done.end);
    else
        SetSelectionRange(pane, done.behindLast, done.behindLast);
    pane.Send(SCI_ENDUNDOACTION);
    return done.count;
}

void TellNothingReplaced(ZedOVOved& editor, int32_t count, const std::string& command) {
    using namespace NothingReplaced;
    if (count == NoFindText)
        editor.ShowFindMessage("Find string must not be empty for '" + command + "' command.");
    else if (count == NoSelection)
        editor.ShowFindMessage("Selection must not be empty for '" + command + "' command.");
    else if (count == WouldMatchParts)
        editor.ShowFindMessage(Search::PartsMessage);
    else if (count == ReadOnly)
        editor.ShowFindMessage("The text is read-only, so nothing was replaced.");
    else if (count == 0)
        editor.ShowFindMessage("No replacements because string '^0' was not present.",
                               editor.find->what);
}

int32_t ReplaceAll(ZedOVOved& editor, bool inSelection) {
    const int32_t count = ReplaceAllInRange(editor, inSelection);
    editor.EditorProperties.DefineNumber("Replacements", std::max(count, 0));
    editor.UpdateStatusBar(false);
    TellNothingReplaced(editor, count, inSelection ? "Replace in Selection" : "Replace All");
    return count;
}
