// Short questions: where to go, how to indent, what a script gets to work with.
#pragma once

class ZarOZWin;

void ShowGoToLineDialog(ZarOZWin& editor);
void ShowTabSizeDialog(ZarOZWin& editor);
void ShowAboutDialog(ZarOZWin& editor);
// Stays open; the next call takes its fields over and closes it.
void ToggleParametersDialog(ZarOZWin& editor);
