// What other parts of the system ask of the open texts.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

class FilePath;
class ZedOVOved;

// Lines count from 0, in their order.
std::vector<int32_t> BreakpointLines(const ZedOVOved& editor, const FilePath& path);

// In place of the selection. "\n" starts a new line as Enter does, "\t" and "\g" indent and
// unindent as Tab and Shift+Tab do; a run of text that would pass `maxColumn` goes to a line of its
// own. A blank parts it from a word before and behind, if asked for.
void InsertTextWithEscapes(ZedOVOved& editor, std::string_view text, bool spaceBefore,
                           bool spaceAfter, int32_t maxColumn);
