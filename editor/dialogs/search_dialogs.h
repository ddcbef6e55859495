// What to search for, in the text that is shown and in files. Find and replace share one window:
// the one is closed by its search, the other stays.
#pragma once

class DialogOwner;

void ShowReplaceDialog(DialogOwner& editor);
void ShowFindInFilesDialog(DialogOwner& editor);
