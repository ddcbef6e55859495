/*
 * Finds a brace beside the caret and its partner, to highlight the pair or to move the caret
 * between them. Both uses go through FindMatchingBrace, where a negative position means that
 * nothing was found.
 */
#include "editor/pane/braces.h"

#include <algorithm>
#include <cstring>

#include "editor/core/zed_ovoved.h"
#include "editor/pane/pane_text.h"

namespace {

bool IsBracketChar(char character) {
    // strchr also finds the terminator of its string, so a null character must be ruled out first.
    return character && strchr("()[]{}", character);
}

// Only braces of the language's own style count, if it has one: not those in comments.
bool IsBrace(const ZedOVOved& editor, const Pane& pane, int32_t position) {
    if (!IsBracketChar(static_cast<char>(pane.Send(SCI_GETCHARAT, position)))) return false;
    const int32_t style = editor.options.braceStyle;
    if (style == 0) return true;
    // In a pane other than the editor, braces must have style 0 instead.
    return pane.Send(SCI_GETSTYLEAT, position) ==
           (pane.Window() == editor.panes.editor.Window() ? style : 0);
}

}  // namespace

BraceMatch FindMatchingBrace(const ZedOVOved& editor, const Pane& pane, bool sloppy) {
    BraceMatch match;
    const int32_t caret = static_cast<int32_t>(pane.Send(SCI_GETCURRENTPOS));
    bool isAfter = true;
    // The step of exactly one position ensures a character of one byte; the second byte of a wider
    // character can have the value of a bracket.
    if (caret > 0 && pane.Send(SCI_POSITIONBEFORE, caret) == caret - 1 &&
        IsBrace(editor, pane, caret - 1)) {
        match.atCaret = caret - 1;
    } else if (sloppy && caret < DocumentLength(pane) &&
               pane.Send(SCI_POSITIONAFTER, caret) == caret + 1 && IsBrace(editor, pane, caret)) {
        match.atCaret = caret;
        isAfter = false;
    }
    if (match.atCaret < 0) return match;
    match.opposite = static_cast<int32_t>(pane.Send(SCI_BRACEMATCH, match.atCaret));
    // Behind an opening brace or before a closing one is inside. This has a meaning only if an
    // opposite brace was found.
    match.isInside = match.opposite > match.atCaret ? isAfter : !isAfter;
    return match;
}

void HighlightBraces(ZedOVOved& editor, const Pane& pane) {
    if (!editor.options.bracesCheck) return;
    const BraceMatch match = FindMatchingBrace(editor, pane, editor.options.bracesSloppy);
    if (match.atCaret >= 0 && match.opposite < 0) {
        pane.Send(SCI_BRACEBADLIGHT, match.atCaret);
        editor.panes.editor.Send(SCI_SETHIGHLIGHTGUIDE, 0);
        return;
    }
    // Also reached without a brace at the caret, which takes away the highlight of an earlier
    // place.
    pane.Send(SCI_BRACEHIGHLIGHT, match.atCaret, intptr_t{match.opposite});
    if (!editor.EditorProperties.LookupNumber("highlight.indentation.guides")) return;
    // The guide of the brace that stands further left, or none without a brace.
    const intptr_t guide = match.atCaret < 0 ? 0
                                             : std::min(pane.Send(SCI_GETCOLUMN, match.atCaret),
                                                        pane.Send(SCI_GETCOLUMN, match.opposite));
    pane.Send(SCI_SETHIGHLIGHTGUIDE, guide);
}

void GoToMatchingBrace(ZedOVOved& editor, bool select) {
    const Pane& pane = editor.panes.editor;
    const BraceMatch match = FindMatchingBrace(editor, pane, true);
    if (match.opposite < 0) return;
    // From characters to places between them: inside the braces or outside, as the caret stands.
    const bool isForwards = match.opposite > match.atCaret;
    // In "(a)" with the caret at 1, the braces are at 0 and 2 and the caret is inside, so it goes
    // from 1 to 2. With the caret at 0 it is outside and goes from 0 to 3.
    const int32_t from = match.atCaret + (match.isInside == isForwards);
    const int32_t to = match.opposite + (match.isInside != isForwards);
    RevealRange(editor, to, to, true);
    // Without `select` both ends are the same, which just moves the caret.
    SetSelectionRange(pane, select ? from : to, to);
}
