#include <algorithm>
#include <ranges>
#include <string>
#include <vector>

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

struct Replacement {
    TextRange range;
    std::string text;

    void PutInto(const Pane& pane) const {
        pane.Send(SCI_SETTARGETRANGE, range.start, intptr_t{range.end});
        pane.Send(SCI_REPLACETARGET, text.size(), text.c_str());
    }
    int32_t Growth() const { return static_cast<int32_t>(text.size()) - (range.end - range.start); }
};

// For all matches as the text is now: what is put into their places makes no new ones.
std::vector<Replacement> FindReplacements(const Pane& pane, Search& search, const TextRange& range,
                                          bool inSelection) {
    const bool inRectangle = inSelection && pane.Send(SCI_GETSELECTIONMODE) == SC_SEL_RECTANGLE;
    const auto beginsLine = [&](int32_t position) {
        return position == LineStart(pane, LineOfPosition(pane, position));
    };
    // A selection that ends behind a line end has nothing of the line below, but of a whole text
    // the last line counts though it may be empty.
    const bool hasLastLine = !inSelection && search.IsOfLineStarts() && beginsLine(range.end);
    std::vector<Replacement> found;
    const auto add = [&](const TextRange& match) {
        found.push_back({match, search.Replacement()});
        return search.Behind(match);
    };
    // An expression that has just taken all there was finds nothing in what is left.
    const auto isRest = [&](const TextRange& match) {
        return match.IsEmpty() && !found.empty() && !found.back().range.IsEmpty() &&
               found.back().range.end == match.start;
    };
    int32_t next = range.start;
    // The range's first line counts, too.
    if (search.IsEveryLineStart() && !beginsLine(next)) next = add({next, next});
    for (TextRange match; search.SearchInTarget(next, range.end, match);) {
        if (inSelection && match.start == range.end && beginsLine(range.end)) break;
        next = !isRest(match) && (!inRectangle || IsInRectangle(pane, match))
                   ? add(match)
                   : static_cast<int32_t>(pane.Send(SCI_POSITIONAFTER, match.start));
        if (match.start == range.end || next > range.end) break;
        if (next == range.end && !hasLastLine) break;
    }
    return found;
}

}  // namespace

void ReplaceOnce(ZedOVOved& editor) {
    const Pane& pane = editor.panes.editor;
    const TextRange selection = GetSelectionRange(pane);
    Search search(editor);
    // The user may have selected something else meanwhile.
    const bool replaces = editor.find->found && !search.IsEmpty() && search.Matches(selection);
    if (replaces && pane.Send(SCI_GETREADONLY))
        return TellNothingReplaced(editor, NothingReplaced::ReadOnly, "");
    if (replaces) {
        const Replacement replacement{selection, search.Replacement()};
        replacement.PutInto(pane);
        SetSelectionRange(pane, selection.end + replacement.Growth(), selection.start);
    }
    editor.find->found = replaces;
    FindNext(editor, false, true);
}

int32_t ReplaceAllInRange(ZedOVOved& editor, bool inSelection) {
    const Pane& pane = editor.panes.editor;
    Search search(editor);
    if (search.IsEmpty()) return NothingReplaced::NoFindText;
    if (pane.Send(SCI_GETREADONLY)) return NothingReplaced::ReadOnly;
    const TextRange selection = SelectedText(pane);
    if (inSelection && selection.IsEmpty()) return NothingReplaced::NoSelection;
    TextRange range = selection;
    if (!inSelection) range = {editor.find->wrap ? 0 : selection.start, DocumentLength(pane)};

    const std::vector<Replacement> found = FindReplacements(pane, search, range, inSelection);
    if (found.empty()) return 0;
    const UndoGroup undo(pane);
    int32_t growth = 0;
    for (const Replacement& each : std::views::reverse(found)) {
        each.PutInto(pane);
        growth += each.Growth();
    }
    const TextRange last = found.back().range;
    const int32_t behindLast = search.Behind({last.start + growth, last.end + growth});
    if (inSelection)
        SetSelectionRange(pane, range.start, range.end + growth);
    else
        SetSelectionRange(pane, behindLast, behindLast);
    return static_cast<int32_t>(found.size());
}

void TellNothingReplaced(ZedOVOved& editor, int32_t count, const std::string& command) {
    using namespace NothingReplaced;
    if (count == NoFindText)
        editor.ShowFindMessage("Find string must not be empty for '" + command + "' command.");
    else if (count == NoSelection)
        editor.ShowFindMessage("Selection must not be empty for '" + command + "' command.");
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
