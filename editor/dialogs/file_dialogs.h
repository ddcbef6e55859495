// The system's dialogs for files, as the editor's commands use them.
#pragma once

#include "editor/export/export_commands.h"

class ZarOZWin;

void ShowSaveCopyDialog(ZarOZWin& editor);
void ShowExportDialog(ZarOZWin& editor, ExportFormat format);
void ShowLoadSessionDialog(ZarOZWin& editor);
void ShowSaveSessionDialog(ZarOZWin& editor);
// The selection, for programs that know formatted text.
void CopyAsRichText(ZarOZWin& editor);

// "Scripts|*.dvq|#Old|*.old|All|*.*|" as the dialogs want it: translated, without the pairs that
// begin with "#".
std::wstring FileFilter(const ZarOZWin& editor, const std::string& filter);
