// The engine's log: one text file that grows, with a heading when it is made.
#pragma once

// The text goes to the log file and, when asked, to a note for the user and to the host's console.
// A log that can't be written is no error.
void WriteLogLine(const char* text, bool display, bool console);
