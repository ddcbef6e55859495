// Prints the text that is shown, with a line above and below it on each page.
#pragma once

class DialogOwner;

// Without the dialog it goes to the printer that the user has as default.
void PrintDocument(DialogOwner& editor, bool showDialog);
void ShowPageSetup(DialogOwner& editor);
