// Session files: which files were open, where the carets stood and which buffer was shown.
//
//     <pos=120> C:\scripts\a.dvq
//     <pos=-1> C:\scripts\b.dvq
//
// The number is the position + 1, and negative for the shown one.
#pragma once

class FilePath;
class ZedOVOved;

// An empty name means the session that is kept when the editor closes. False when the file can't be
// read or written.
bool ReadSessionFile(ZedOVOved& editor, const FilePath& name);
bool WriteSessionFile(ZedOVOved& editor, const FilePath& name);
