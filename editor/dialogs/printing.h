// Prints the text that is shown, with a line above and below it on each page.
#pragma once

class ZarOZWin;

// Without the dialog it goes to the printer that the user has as default.
void PrintDocument(ZarOZWin& editor, bool showDialog);
void ShowPageSetup(ZarOZWin& editor);
