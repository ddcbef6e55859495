// What stands in the margin beside a line: bookmarks, breakpoints, and the line where a debug run
// is paused. A line can carry all of them.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "editor/core/panes.h"

class ZedOVOved;

enum LineMarker {
    ErrorLineMarker = 0,
    BookmarkMarker = 1,
    BreakpointMarker = 2,
    ExecutionPointMarker = 3
};

// Changes whenever a breakpoint may stand elsewhere than before. A debug run asks about breakpoints
// at each statement, and the component would take longer than most statements.
inline uint32_t breakpointRevision = 0;

// Line -1 is that of the caret.
bool HasMarker(const Pane& pane, LineMarker marker, int32_t line = -1);
void AddMarker(const Pane& pane, LineMarker marker, int32_t line = -1);
void RemoveMarker(const Pane& pane, LineMarker marker, int32_t line = -1);
void ToggleMarker(const Pane& pane, LineMarker marker, int32_t line = -1);
void RemoveAllMarkers(const Pane& pane, LineMarker marker);

std::vector<int32_t> MarkedLines(const Pane& pane, LineMarker marker);
// All of a document's markers, to keep them while its text is read again.
using LineMarkers = std::array<std::vector<int32_t>, ExecutionPointMarker + 1>;
LineMarkers ReadLineMarkers(const Pane& pane);
void SetLineMarkers(const Pane& pane, const LineMarkers& markers);

// Signals when there is no other one.
void GoToNextBookmark(ZedOVOved& editor, bool forward, bool select);
