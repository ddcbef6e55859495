// Searches, typing aids and macros, until they are there: each does nothing. Including the real
// header in place of this one is all that it takes.
#pragma once

#include <cstdint>
#include <string>

#include "editor/shell/zed_ovoved.h"

namespace Awaited {

inline int32_t FindNext(ZedOVOved&, bool, bool) {
    return -1;
}
inline void ReplaceOnce(ZedOVOved&) {}
inline int32_t ReplaceAll(ZedOVOved&, bool) {
    return 0;
}
inline int32_t ReplaceInAllBuffers(ZedOVOved&) {
    return 0;
}
inline int32_t MarkAll(ZedOVOved&) {
    return 0;
}
inline void ClearFindMarks(ZedOVOved&) {}
inline void TakeSelectionAsFindText(ZedOVOved&, bool) {}
inline void UnescapeText(std::string&) {}
inline void HighlightBraces(ZedOVOved&, const Pane&) {}
inline void HandleCharAdded(ZedOVOved&, char) {}
inline void HandleOutputCharAdded(ZedOVOved&, char) {}
inline void HandleCallTipClick(ZedOVOved&, int32_t) {}
inline void ConvertLineIndentation(ZedOVOved&, int32_t, bool) {}

}  // namespace Awaited
using namespace Awaited;
