#include "editor/pane/folding.h"

#include "editor/core/zed_ovoved.h"
#include "editor/pane/pane_text.h"
#include "editor/settings/command_names.h"

namespace {

constexpr int32_t AllLevels = 100;

int32_t LevelOf(const Pane& pane, int32_t line) {
    return static_cast<int32_t>(pane.Send(SCI_GETFOLDLEVEL, line));
}
bool IsHeader(int32_t level) {
    return level & SC_FOLDLEVELHEADERFLAG;
}
bool IsExpanded(const Pane& pane, int32_t line) {
    return pane.Send(SCI_GETFOLDEXPANDED, line);
}
int32_t LastChild(const Pane& pane, int32_t line, int32_t level) {
    return static_cast<int32_t>(pane.Send(SCI_GETLASTCHILD, line, level));
}

// Each answers the line behind the block.

// Shows the lines of a block, but for those in closed blocks, which are opened.
int32_t ShowBlock(const Pane& pane, int32_t line, int32_t level) {
    const int32_t last = LastChild(pane, line, level & SC_FOLDLEVELNUMBERMASK);
    for (++line; line <= last;) {
        pane.Send(SCI_SHOWLINES, line, line);
        const int32_t inner = LevelOf(pane, line);
        if (IsHeader(inner)) {
            pane.Send(SCI_SETFOLDEXPANDED, line, true);
            line = ShowBlock(pane, line, inner);
        } else {
            ++line;
        }
    }
    return line;
}

// Shows so many levels of blocks inside, and closes all deeper ones.
int32_t ForceBlock(const Pane& pane, int32_t line, int32_t visibleLevels, int32_t level) {
    const int32_t last = LastChild(pane, line, level & SC_FOLDLEVELNUMBERMASK);
    for (++line; line <= last;) {
        pane.Send(visibleLevels > 0 ? SCI_SHOWLINES : SCI_HIDELINES, line, line);
        const int32_t inner = LevelOf(pane, line);
        if (IsHeader(inner)) {
            pane.Send(SCI_SETFOLDEXPANDED, line, visibleLevels > 1);
            line = ForceBlock(pane, line, visibleLevels - 1, inner);
        } else {
            ++line;
        }
    }
    return line;
}

}  // namespace

void ToggleFoldTree(ZedOVOved& editor, int32_t line) {
    const Pane& pane = editor.panes.editor;
    const bool expands = !IsExpanded(pane, line);
    pane.Send(SCI_SETFOLDEXPANDED, line, expands);
    ForceBlock(pane, line, expands ? AllLevels : 0, LevelOf(pane, line));
}

void ExpandFoldRecursive(ZedOVOved& editor, int32_t line) {
    const Pane& pane = editor.panes.editor;
    pane.Send(SCI_SETFOLDEXPANDED, line, true);
    ForceBlock(pane, line, AllLevels, LevelOf(pane, line));
}

void ToggleFoldAll(ZedOVOved& editor) {
    const Pane& pane = editor.panes.editor;
    pane.Send(SCI_COLOURISE, 0, -1);
    const int32_t lines = static_cast<int32_t>(pane.Send(SCI_GETLINECOUNT));
    int32_t first = 0;
    while (first < lines && !IsHeader(LevelOf(pane, first))) ++first;
    const bool expanding = first < lines && !IsExpanded(pane, first);
    // The blocks inside are passed over, so each that is met is an outermost one. Its level doesn't
    // tell: behind an end without a beginning all levels are lower.
    for (int32_t line = first; line < lines;) {
        const int32_t level = LevelOf(pane, line);
        if (!IsHeader(level)) {
            ++line;
            continue;
        }
        pane.Send(SCI_SETFOLDEXPANDED, line, expanding);
        if (expanding) {
            line = ShowBlock(pane, line, level);
        } else {
            const int32_t last = LastChild(pane, line, -1);
            if (last > line) pane.Send(SCI_HIDELINES, line + 1, last);
            line = last + 1;
        }
    }
}

void HandleMarginClick(ZedOVOved& editor, int32_t position, int32_t modifiers) {
    const Pane& pane = editor.panes.editor;
    const int32_t line = LineOfPosition(pane, position);
    const bool shift = modifiers & KeyModifier::Shift, control = modifiers & KeyModifier::Control;
    if (shift && control) return ToggleFoldAll(editor);
    if (!IsHeader(LevelOf(pane, line))) return;
    if (shift) return ExpandFoldRecursive(editor, line);
    if (control) return ToggleFoldTree(editor, line);
    pane.Send(SCI_TOGGLEFOLD, line);
}

void HandleFoldChanged(ZedOVOved& editor, int32_t line, int32_t now, int32_t before) {
    const Pane& pane = editor.panes.editor;
    const bool appeared = IsHeader(now) && !IsHeader(before);
    const bool vanishedClosed = IsHeader(before) && !IsHeader(now) && !IsExpanded(pane, line);
    if (appeared || vanishedClosed) {
        pane.Send(SCI_SETFOLDEXPANDED, line, true);
        ShowBlock(pane, line, before);
        return;
    }
    const bool movedUp = !(now & SC_FOLDLEVELWHITEFLAG) &&
                         (now & SC_FOLDLEVELNUMBERMASK) < (before & SC_FOLDLEVELNUMBERMASK);
    // Looking for the parent may lead through the whole text, for each line of it.
    if (!movedUp || pane.Send(SCI_GETLINEVISIBLE, line)) return;
    const intptr_t parent = pane.Send(SCI_GETFOLDPARENT, line);
    if (parent < 0 ||
        (IsExpanded(pane, static_cast<int32_t>(parent)) && pane.Send(SCI_GETLINEVISIBLE, parent)))
        pane.Send(SCI_SHOWLINES, line, line);
}
