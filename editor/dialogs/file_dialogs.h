// The system's dialogs for files, as the editor's commands use them.
#pragma once

#include "editor/export/export_commands.h"

class DialogOwner;

void ShowSaveCopyDialog(DialogOwner& editor);
void ShowExportDialog(DialogOwner& editor, ExportFormat format);
void ShowLoadSessionDialog(DialogOwner& editor);
void ShowSaveSessionDialog(DialogOwner& editor);
// The selection, for programs that know formatted text.
void CopyAsRichText(DialogOwner& editor);

// "Scripts|*.dvq|#Old|*.old|All|*.*|" as the dialogs want it: translated, without the pairs that
// begin with "#".
std::wstring FileFilter(const DialogOwner& editor, const std::string& filter);
