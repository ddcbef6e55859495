// Short questions: where to go, how to indent, what a script gets to work with.
#pragma once

#include <string>

class DialogOwner;

void ShowGoToLineDialog(DialogOwner& editor);
void ShowTabSizeDialog(DialogOwner& editor);
void ShowAboutDialog(DialogOwner& editor, const std::string& version);
// Stays open; the next call takes its fields over and closes it.
void ToggleParametersDialog(DialogOwner& editor);
