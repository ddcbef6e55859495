/*
 * Takes a snapshot of the text, styles and language in the editor pane, hands it to the exporter
 * that the format selects, and writes the result to a file or returns it as RTF. Both entry points
 * go through `ShownDocument`, which has the pane colour everything before a style is read. Only
 * the export to a file adds fold levels, turns line ends into those of Windows and reports to the
 * user.
 */
#include "editor/export/export_commands.h"

#include "base/utilities.h"
#include "base/whole_files.h"
#include "base/windows_api.h"
#include "editor/core/zed_ovoved.h"
#include "editor/export/exporters.h"
#include "editor/settings/localisation.h"

namespace {

struct FormatRow {
    std::string (*write)(const ExportedDocument&, const EditorPropertyFile&);
    bool isText;
    const char* failure;
};
constexpr char QuotedFailure[] = "Could not save file \"^0\".";
constexpr char Failure[] = "Could not save file '^0'.";
// In the order of `ExportFormat`.
constexpr FormatRow Formats[] = {{ExportHtml, true, QuotedFailure},
                                 {ExportRtf, true, Failure},
                                 {ExportPdf, false, Failure},
                                 {ExportTex, true, QuotedFailure},
                                 {ExportXml, true, QuotedFailure}};

ExportedDocument ShownDocument(const ZedOVOved& editor, int start, int end) {
    const Pane& pane = editor.panes.editor;
    // The component colours what it has painted, and no more.
    pane.Send(SCI_COLOURISE, 0, intptr_t{-1});

    std::string text, styles;
    // An empty range leaves both strings empty. Otherwise the pointer leads into the pane's own
    // buffer and holds only until the text changes, so the bytes are copied at once.
    if (end > start) {
        text.assign(reinterpret_cast<const char*>(
                        pane.Send(SCI_GETRANGEPOINTER, start, intptr_t{end - start})),
                    end - start);
    }
    // One style for each byte, not for each character, so that both strings share their indices.
    for (int at = start; at < end; ++at) styles += static_cast<char>(pane.Send(SCI_GETSTYLEAT, at));

    ExportedDocument document(editor.currentPath, text, styles,
                              static_cast<uint32_t>(pane.Send(SCI_GETCODEPAGE)));
    document.language = editor.language;
    return document;
}

}  // namespace

bool ExportDocument(ZedOVOved& editor, ExportFormat format, const FilePath& path) {
    const Pane& pane = editor.panes.editor;
    ExportedDocument document =
        ShownDocument(editor, 0, static_cast<int>(pane.Send(SCI_GETLENGTH)));
    // This has to follow `ShownDocument`: the fold levels are set while the pane colours the text.
    for (intptr_t line = 0; line < pane.Send(SCI_GETLINECOUNT); ++line)
        document.foldLevels.push_back(static_cast<int32_t>(pane.Send(SCI_GETFOLDLEVEL, line)));

    // The enum value is the index, so a new format needs its row at the same place in the table.
    const FormatRow& row = Formats[static_cast<size_t>(format)];
    std::string content = row.write(document, editor.EditorProperties);
    // A PDF file lists the byte offsets of its objects, and longer line ends would shift them.
    if (row.isText) ReplaceAllOccurrences(content, "\n", "\r\n");
    if (WriteWholeFile(path, content)) {
        // The file is already written at this point, so this is a warning only and the export
        // still counts as done.
        if (format == ExportFormat::Pdf && !HavePdfFontsAllOf(document))
            editor.ShowMessageBox(
                FormatTranslatedMessage(editor,
                                        "The fonts of PDF files lack characters of this text. "
                                        "Others stand for them there. Print the text instead."),
                MB_OK | MB_ICONWARNING);
        return true;
    }
    editor.ShowMessageBox(
        FormatTranslatedMessage(editor, row.failure, path.AbsoluteForm().AsText()),
        MB_OK | MB_ICONWARNING);
    return false;
}

// An empty selection still gives an RTF document, one without text. Its line ends stay as the
// exporter writes them.
std::string SelectionAsRtf(ZedOVOved& editor) {
    const Pane& pane = editor.panes.editor;
    return ExportRtf(ShownDocument(editor, static_cast<int>(pane.Send(SCI_GETSELECTIONSTART)),
                                   static_cast<int>(pane.Send(SCI_GETSELECTIONEND))),
                     editor.EditorProperties);
}
