// Files on their way into buffers.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/file_path.h"

class ZedOVOved;

inline constexpr uint32_t OpenNoSaveIfDirty = 1;  // the buffer that goes may lose its changes
inline constexpr uint32_t OpenForceLoad = 2;      // read the file though it is open
inline constexpr uint32_t OpenPreserveUndo = 4;   // the load can be undone
inline constexpr uint32_t OpenQuiet = 8;          // no message when the file can't be opened

// A file that the user chose, as the system names it. Empty, after a message, when the encoding
// lacks a character of its name.
FilePath TakeChosenPath(ZedOVOved& editor, std::wstring_view path);
// Names the current buffer's file: its settings are read, and the properties that tell its parts
// ("FilePath", "FileDir" ...) are set.
void SetCurrentFilePath(ZedOVOved& editor, FilePath path, bool fixCase);

// True when a buffer shows the file now.
bool OpenDocument(ZedOVOved& editor, const FilePath& path, uint32_t flags);
void RevertFromDisk(ZedOVOved& editor);
// When the file was changed outside: asks where there is something to lose.
void ReloadIfChanged(ZedOVOved& editor);
void OnApplicationActivate(ZedOVOved& editor, bool active);
// The file that the selection or the word at the caret names, in the text's folder or in
// "openpath.".
bool OpenSelectedName(ZedOVOved& editor);
// A name that is no file: a pattern, a name without its extension or a folder. False when it is
// none of these.
bool OpenMissingName(ZedOVOved& editor, const FilePath& name);

// Standard input, into a new buffer or the output pane; or the files that it names.
void OpenFromStandardInput(ZedOVOved& editor, bool toOutput);
void OpenListFromStandardInput(ZedOVOved& editor);

bool IsPropertiesFileName(const FilePath& path);
void ReloadAllProperties(ZedOVOved& editor);

// ---- What a text says about itself ----

// "x.xml" for a text that begins so; "x.pl" when the program named behind "#!" has
// "shbang.perl=pl".
std::string DetectLanguageOverride(const ZedOVOved& editor, std::string_view text);
// `BufferEncoding::Utf8ByCookie` when one of the first two lines says "coding: utf-8".
int32_t CodingCookieOf(std::string_view text);
