// The editor's command line, and the commands by which other programs drive it.
//
//     -tabsize=4  -open:C:/a.dvq  -p  C:\scripts\b.dvq
//
// An option is a line of a property file, or a director command: "verb:argument", in which a
// backslash begins an escape such as "\t". What stands before the first file is needed before there
// is a window; the rest waits for it.
#pragma once

#include <string>
#include <vector>

class ZarOZWin;
class ZedOVOved;

// At blanks and tabs; quotes keep an argument together.
std::vector<std::string> SplitCommandLine(const std::string& text);

enum class CommandLinePhase { BeforeWindow, WithWindow };
void EvaluateCommandLine(ZarOZWin& editor, const std::vector<std::string>& arguments,
                         CommandLinePhase phase);

// "goto:12". A text that begins with no verb does nothing.
void PerformDirectorCommand(ZedOVOved& editor, std::string text);
