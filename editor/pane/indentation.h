// How far lines are indented: new ones by the blocks above them, and all of them with tabs or
// blanks.
//
// Which words and symbols open and close blocks is the language's affair (`EditorOptions`). They
// count only where the text has the style that they have as such, so not in comments.
#pragma once

#include <cstdint>
#include <string>

class ZedOVOved;

enum class IndentState { None, BlockStart, BlockEnd, KeywordStart };
IndentState ClassifyIndentLine(const ZedOVOved& editor, int32_t line);
// What a line below this one gets, in columns.
int32_t BlockIndentFor(const ZedOVOved& editor, int32_t line);

// For each character that is typed.
void KeepIndentation(ZedOVOved& editor, char typed);  // a new line gets that of the line before
void AutoIndent(ZedOVOved& editor, char typed);

std::string MakeIndentation(int32_t columns, int32_t tabSize, bool spacesOnly);
// Writes every line's indentation anew, as wide as it is. Tab size 0 means the pane's own.
void ConvertLineIndentation(ZedOVOved& editor, int32_t tabSize, bool useTabs);
