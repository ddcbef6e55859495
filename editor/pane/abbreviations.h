// Short words that stand for longer texts, from the abbreviations file:
//
//     for=Loop While(|)\n\t\nEndLoop
//
// A "|" says where the caret goes, "||" is one. A tab at a line's start indents it by one level.
#pragma once

class ZedOVOved;

// In place of the abbreviation before the caret.
void ExpandAbbreviation(ZedOVOved& editor);
// Around the selection: the user chooses one, and its last "|" is where the selected text goes.
void InsertAbbreviation(ZedOVOved& editor);
