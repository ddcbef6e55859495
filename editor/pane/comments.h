// Puts the language's comment marks around text, or takes them away. The properties "comment.*."
// with the language's name say what they are.
#pragma once

class ZedOVOved;

void ToggleBlockComment(ZedOVOved& editor);  // a mark before each selected line
void InsertBoxComment(ZedOVOved& editor);    // marks around the selected lines and between them
void InsertStreamComment(
    ZedOVOved& editor);  // marks around the selection, or the word at the caret
