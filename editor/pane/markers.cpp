/*
 * Sets, removes and finds line markers in a pane. Adding and removing also count up
 * breakpointRevision, so code that remembers breakpoints can tell when to ask again. A marker's
 * number serves as its bit in the component's masks and as its index in LineMarkers.
 */
#include "editor/pane/markers.h"

#include "editor/core/zed_ovoved.h"
#include "editor/pane/pane_text.h"

namespace {

int32_t Resolve(const Pane& pane, int32_t line) {
    return line < 0 ? CaretLine(pane) : line;
}

}  // namespace

bool HasMarker(const Pane& pane, LineMarker marker, int32_t line) {
    return pane.Send(SCI_MARKERGET, Resolve(pane, line)) & (1 << marker);
}
void AddMarker(const Pane& pane, LineMarker marker, int32_t line) {
    // Counted for each kind of marker and even without a change: asking once too often does no
    // harm, but a missed change would.
    ++breakpointRevision;
    // The component would put the same marker on a line twice, and one removal would then take
    // away just one of them.
    if (!HasMarker(pane, marker, line)) pane.Send(SCI_MARKERADD, Resolve(pane, line), marker);
}
void RemoveMarker(const Pane& pane, LineMarker marker, int32_t line) {
    ++breakpointRevision;
    if (HasMarker(pane, marker, line)) pane.Send(SCI_MARKERDELETE, Resolve(pane, line), marker);
}
void ToggleMarker(const Pane& pane, LineMarker marker, int32_t line) {
    if (HasMarker(pane, marker, line))
        RemoveMarker(pane, marker, line);
    else
        AddMarker(pane, marker, line);
}
void RemoveAllMarkers(const Pane& pane, LineMarker marker) {
    ++breakpointRevision;
    pane.Send(SCI_MARKERDELETEALL, marker);
}

std::vector<int32_t> MarkedLines(const Pane& pane, LineMarker marker) {
    std::vector<int32_t> lines;
    for (intptr_t line = -1; (line = pane.Send(SCI_MARKERNEXT, line + 1, 1 << marker)) >= 0;)
        lines.push_back(static_cast<int32_t>(line));
    return lines;
}
LineMarkers ReadLineMarkers(const Pane& pane) {
    LineMarkers markers;
    for (size_t i = 0; i < markers.size(); ++i)
        markers[i] = MarkedLines(pane, static_cast<LineMarker>(i));
    return markers;
}
void SetLineMarkers(const Pane& pane, const LineMarkers& markers) {
    for (size_t i = 0; i < markers.size(); ++i)
        for (const int32_t line : markers[i]) AddMarker(pane, static_cast<LineMarker>(i), line);
}

void GoToNextBookmark(ZedOVOved& editor, bool forward, bool select) {
    const Pane& pane = editor.panes.editor;
    const int32_t line = CaretLine(pane);
    // Kept now, as the jump moves it. Set again afterwards, it stretches the selection to the
    // bookmark.
    const intptr_t anchor = pane.Send(SCI_GETANCHOR);
    const uint32_t search = forward ? SCI_MARKERNEXT : SCI_MARKERPREVIOUS;
    constexpr int Mask = 1 << BookmarkMarker;
    intptr_t found = forward || line > 0 ? pane.Send(search, line + (forward ? 1 : -1), Mask) : -1;
    // Nothing on this side, so the search wraps. With bookmarks at 3 and 10 and the caret at 10,
    // forward starts again at 0 and finds 3. A lone bookmark on the caret's line leads back to it,
    // which counts as none.
    if (found < 0) found = pane.Send(search, forward ? 0 : pane.Send(SCI_GETLINECOUNT), Mask);
    if (found < 0 || found == line) return editor.SignalWarning(Warning::NoOtherBookmark);
    GoToLineRevealed(editor, static_cast<int32_t>(found));
    if (select) pane.Send(SCI_SETANCHOR, anchor);
}
