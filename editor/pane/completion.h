// Lists of words that go on like what was typed.
#pragma once

#include <string>

class ZedOVOved;

// From the names that can be called.
void StartApiCompletion(ZedOVOved& editor);
// From the words of the document. While the user types, a list of one word is offered only: with
// `onlyOneWord` nothing shows when there are several.
void StartWordCompletion(ZedOVOved& editor, bool onlyOneWord);
// Of a sorted list between blanks.
void RemoveAdjacentDuplicateWords(std::string& words);
