// Buffers on their way into files, and the questions before text is lost. The answers are those of
// message boxes: IDYES, IDNO and IDCANCEL.
#pragma once

#include <cstdint>

#include "base/file_path.h"

class ZedOVOved;

// A failed save counts as cancelled.
int32_t AskSaveIfDirty(ZedOVOved& editor, bool forceQuestion);
int32_t SaveDirtyBuffers(ZedOVOved& editor, bool forceQuestion, bool alwaysSave);
// While the user is elsewhere: what would need an answer waits.
void SaveNamedBuffers(ZedOVOved& editor);
// Before a script or a tool runs.
int32_t SaveBeforeBuild(ZedOVOved& editor);
// Before the editor closes. Unless the user cancels, it remembers what was open and lets go of the
// documents.
int32_t AskSaveAllOnExit(ZedOVOved& editor, bool forceQuestion = false);

// Asks before it writes over what somebody else wrote into the file.
bool SaveCurrent(ZedOVOved& editor);
// Keeps its former name when that fails.
bool SaveCurrentAs(ZedOVOved& editor, const FilePath& path);
// The buffer keeps its name and stays modified.
bool WriteBufferToFile(ZedOVOved& editor, const FilePath& path);

// Where an export of the current file is proposed to go.
FilePath ExportFileName(const ZedOVOved& editor, const std::string& extension);
