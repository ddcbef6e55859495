// Exports the document that is shown in the editor pane.
#pragma once

#include <string>

class FilePath;
class ZedOVOved;

enum class ExportFormat { Html, Rtf, Pdf, Tex, Xml };

// Tells the user when the file can't be written.
bool ExportDocument(ZedOVOved& editor, ExportFormat format, const FilePath& path);
// The selected text, for the clipboard.
std::string SelectionAsRtf(ZedOVOved& editor);
