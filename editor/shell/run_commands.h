// The commands that reach the script engine. The debugger's work only while a debug run is paused.
#pragma once

class ZarOZWin;

// The file, or the text when it was changed or has no file; in a pause the paused run goes on.
void RunScript(ZarOZWin& editor);
// Always the file, which is saved before.
void RunScriptWithDebug(ZarOZWin& editor);
