// "FileTime", "FileDate" and "FileAttr" of a file, and "CurrentDate" and "CurrentTime", as the
// user's Windows writes them.
#pragma once

class EditorPropertyFile;
class FilePath;

void FillFileProperties(const FilePath& path, EditorPropertyFile& properties);
