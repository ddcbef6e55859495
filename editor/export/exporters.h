// A coloured document as a file for other programs. Each exporter answers the whole content of the
// file; its settings begin with "export." and its name.
#pragma once

#include <string>

#include "editor/export/exported_document.h"

// A page for browsers.
std::string ExportHtml(const ExportedDocument& document, const EditorPropertyFile& settings);
// For word processors, and for the clipboard.
std::string ExportRtf(const ExportedDocument& document, const EditorPropertyFile& settings);
std::string ExportPdf(const ExportedDocument& document, const EditorPropertyFile& settings);
// Its fonts have the characters of Western Europe. For others stands what looks like them, or "?".
bool HavePdfFontsAllOf(const ExportedDocument& document);
std::string ExportTex(const ExportedDocument& document, const EditorPropertyFile& settings);
// A format of the editor's own.
std::string ExportXml(const ExportedDocument& document, const EditorPropertyFile& settings);
