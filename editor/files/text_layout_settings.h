// Tabs, indentation and line ends of the document that is shown: from the property files, and, when
// they ask for it, from the text itself once it has been read.
#pragma once

class ZedOVOved;

void ApplyIndentSettings(const ZedOVOved& editor);
// "eol.mode"; without it the document keeps the mode that it has.
void ApplyEolModeProperty(const ZedOVOved& editor);

// For a file that has just been read.
void DetectEolMode(const ZedOVOved& editor);
void DetectIndentation(const ZedOVOved& editor);
