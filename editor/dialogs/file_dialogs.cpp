/*
 * Asks for file names with the common dialogs of Windows and hands the choice to the code that
 * opens, saves or exports; one function puts the selection on the clipboard instead. A request
 * goes down from AskPath or AskPaths to AskFile, which shows the dialog and splits its buffer, and
 * the parts come back joined to full paths. An empty path or list stands for a cancelled or failed
 * dialog, so callers test for it before they act. AskSaveName adds what saves of the current
 * document share.
 */
#include "editor/dialogs/file_dialogs.h"

#include "base/windows_api.h"

#include <cderr.h>
#include <commdlg.h>

#include <algorithm>
#include <cstring>
#include <span>

#include "base/encodings.h"
#include "base/scoped.h"
#include "base/strings.h"
#include "editor/dialogs/dialog_owner.h"
#include "editor/files/documents.h"
#include "editor/files/saving.h"
#include "editor/files/sessions.h"
#include "editor/settings/localisation.h"

namespace {

// In characters, closing nulls included. AskFile multiplies it by four when the choice doesn't
// fit: 32768, then 131072.
constexpr size_t RoomForNames = 32768;

// What a caller wants from one dialog. AskFile writes the chosen filter back into filterIndex,
// which is lost through AskPath, as that takes a copy.
struct FileRequest {
    const char* title;
    std::wstring filter;
    std::string name;        // proposed
    FilePath directory;      // none: the system chooses
    std::wstring extension;  // for names without one
    DWORD flags = 0;
    int32_t filterIndex = 1;  // 0: the one that the user typed
};

// Where the system keeps the pattern that the user typed last. Without one to begin with, some show
// no filters at all.
std::span<wchar_t> TypedFilter(const DialogOwner& editor) {
    // Static, since the system writes the user's pattern back into it: it lasts from one dialog to
    // the next, and the translated name is put in just once.
    static wchar_t filter[200];
    // The layout is name, null, pattern and two nulls. Copying at most 198 of the 200 characters
    // leaves the last two at zero.
    if (!*filter) {
        const std::wstring name = TextToWide(Translate(editor, "Custom Filter").c_str());
        (name + L'\0' + L"*.*").copy(filter, std::size(filter) - 2);
    }
    return filter;
}

// The names as the system has them: a path, or a folder and names in it. Empty when cancelled.
std::vector<std::wstring> AskFile(DialogOwner& editor, FileRequest& request, bool saves) {
    const std::span<wchar_t> typedFilter = TypedFilter(editor);
    const std::wstring title = TextToWide(Translate(editor, request.title).c_str());
    const std::wstring directory = TextToWide(request.directory.AsText());
    std::wstring names = TextToWide(request.name.c_str());
    for (size_t room = RoomForNames;; room *= 4) {
        // The places added are nulls, so in the first round the dialog begins with the proposed
        // name.
        names.resize(room);
        OPENFILENAMEW dialog{.lStructSize = sizeof dialog, .hwndOwner = editor.window};
        dialog.lpstrFilter = request.filter.empty() ? nullptr : request.filter.c_str();
        dialog.nFilterIndex = request.filterIndex;
        if (!saves) {
            dialog.lpstrCustomFilter = typedFilter.data();
            dialog.nMaxCustFilter = static_cast<DWORD>(typedFilter.size());
        }
        dialog.lpstrFile = names.data();
        dialog.nMaxFile = static_cast<DWORD>(room);
        dialog.lpstrInitialDir = directory.empty() ? nullptr : directory.c_str();
        dialog.lpstrTitle = title.c_str();
        dialog.lpstrDefExt = request.extension.empty() ? nullptr : request.extension.c_str();
        dialog.Flags = OFN_HIDEREADONLY | OFN_EXPLORER | OFN_NOCHANGEDIR | request.flags;
        if (saves ? GetSaveFileNameW(&dialog) : GetOpenFileNameW(&dialog)) {
            request.filterIndex = static_cast<int32_t>(dialog.nFilterIndex);
            break;
        }
        // So many names were chosen that they need more room.
        if (CommDlgExtendedError() != FNERR_BUFFERTOOSMALL) return {};
        // The failed call has left the needed size in the first bytes of the buffer, which the
        // next dialog would take for a name.
        names.assign(1, L'\0');
    }
    // Behind a single name stands what it left of a longer proposed one.
    if (!(request.flags & OFN_ALLOWMULTISELECT)) return {names.c_str()};
    // With several choices the buffer holds the folder, the names and an empty string as the end,
    // each closed by a null. With one choice it holds just the full path.
    std::vector<std::wstring> parts;
    for (const wchar_t* name = names.c_str(); *name; name += wcslen(name) + 1)
        parts.push_back(name);
    return parts;
}

FilePathList AskPaths(DialogOwner& editor, FileRequest& request, bool saves) {
    const std::vector<std::wstring> parts = AskFile(editor, request, saves);
    // The parts "C:\src", "a.txt" and "b.txt" give C:\src\a.txt and C:\src\b.txt, with the loop
    // starting at 1. A single part is a full path already: the folder stays empty and the loop
    // starts at 0.
    const std::wstring folder = parts.size() > 1 ? parts[0] + L'\\' : L"";
    FilePathList paths;
    for (size_t i = parts.size() > 1; i < parts.size(); ++i)
        if (FilePath path = TakeChosenPath(editor, folder + parts[i]); path.HasPath())
            paths.push_back(std::move(path));
    return paths;
}

FilePath AskPath(DialogOwner& editor, FileRequest request, bool saves) {
    const FilePathList paths = AskPaths(editor, request, saves);
    return paths.empty() ? FilePath() : paths[0];
}

// For the current file, or what is made of it. Nothing while another question waits for its answer.
FilePath AskSaveName(DialogOwner& editor, FileRequest request, const std::string& extension = "") {
    // To the callers this looks like a cancelled dialog, so they do nothing.
    if (editor.IsDialogOpen()) return {};
    // An untitled document has no name to propose, and the field stays empty.
    if (!editor.currentPath.IsUntitled()) request.name = ExportFileName(editor, extension).Text();
    request.directory = editor.currentPath.DirectoryPart();
    // Replaces the flags of the request, so a caller can't bring its own.
    request.flags = OFN_OVERWRITEPROMPT;
    // Makes IsDialogOpen true while the dialog is up, so that a save command arriving meanwhile
    // ends at the check above.
    const Scoped onScreen(editor.dialogs.onScreen, editor.dialogs.onScreen + 1);
    return AskPath(editor, std::move(request), true);
}

// A file that has a name already may do without an ending.
FilePath AskScriptName(DialogOwner& editor, const char* title) {
    const EditorPropertyFile& properties = editor.EditorProperties;
    FileRequest request{.title = title,
                        .filter = FileFilter(editor, properties.LookupExpanded("open.filter"))};
    if (editor.currentPath.IsUntitled()) {
        // The property is read as a path just to take its extension.
        const FilePath example = properties.LookupExpanded("default.file.ext");
        request.extension = TextToWide(example.ExtensionPart().AsText());
    }
    return AskSaveName(editor, std::move(request));
}

constexpr char CouldNotSave[] = "Could not save file '^0'.";

void Tell(DialogOwner& editor, const char* message, const FilePath& path) {
    editor.ShowMessageBox(FormatTranslatedMessage(editor, message, path.AsText()),
                          MB_OK | MB_ICONWARNING);
}

// Nulls stand inside this text, so strings made from it need the length of the array; from the
// bare pointer they would end after the first part.
constexpr wchar_t SessionFilter[] = L"Session (.ses)\0*.ses\0";

}  // namespace

// Writes each kept pair as name, null, pattern, null. The second null that must end the list is
// the one that std::wstring keeps behind its text. A last part without a partner is ignored.
// Without pairs the result is empty, which AskFile passes on as no filter.
std::wstring FileFilter(const DialogOwner& editor, const std::string& filter) {
    std::wstring list;
    const std::vector<std::string> parts = SplitText(filter, "|");
    for (size_t i = 0; i + 1 < parts.size(); i += 2) {
        if (parts[i].starts_with('#')) continue;
        list += TextToWide(Translate(editor, parts[i]).c_str()) + L'\0';
        list += TextToWide(parts[i + 1].c_str()) + L'\0';
    }
    return list;
}

// ---- Open and save ----

bool DialogOwner::ShowOpenDialog(const FilePath& directory) {
    // Several files can be chosen only if the editor has room for more than one buffer.
    FileRequest request{.title = "Open File",
                        .filter = FileFilter(*this, EditorProperties.LookupExpanded("open.filter")),
                        .flags = buffers.IsSingle() ? 0u : OFN_ALLOWMULTISELECT | OFN_PATHMUSTEXIST,
                        .filterIndex = dialogs.openFilter};
    if (EditorProperties.LookupNumber("open.dialog.in.file.directory"))
        request.directory = directory;
    const FilePathList paths = AskPaths(*this, request, false);
    if (paths.empty()) return false;
    // Kept only after a choice, so a cancelled dialog doesn't change the filter of the next one.
    dialogs.openFilter = request.filterIndex;
    for (const FilePath& path : paths) OpenDocument(path);
    return true;
}

// False after a cancelled dialog as well as after a failed save.
bool DialogOwner::ShowSaveAsDialog() {
    const FilePath path = AskScriptName(*this, "Save File");
    return path.HasPath() && SaveCurrentAs(*this, path);
}

// A failed write is told to the user; a cancelled dialog ends silently.
void ShowSaveCopyDialog(DialogOwner& editor) {
    const FilePath path = AskScriptName(editor, "Save a Copy");
    if (path.HasPath() && !WriteBufferToFile(editor, path)) Tell(editor, CouldNotSave, path);
}

// ---- Exports ----

void ShowExportDialog(DialogOwner& editor, ExportFormat format) {
    struct Row {
        ExportFormat format;
        const char *title, *filter, *extension;
    };
    // Each format passed in needs a row here, since the result of the search is used without a
    // test for the end.
    constexpr Row Rows[] = {
        {ExportFormat::Html, "Export File As HTML", "Web (.html;.htm)|*.html;*.htm|", ".html"},
        {ExportFormat::Rtf, "Export File As RTF", "RTF (.rtf)|*.rtf|", ".rtf"},
        {ExportFormat::Pdf, "Export File As PDF", "PDF (.pdf)|*.pdf|", ".pdf"},
        {ExportFormat::Tex, "Export File As LaTeX", "TeX (.tex)|*.tex|", ".tex"},
        {ExportFormat::Xml, "Export File As XML", "XML (.xml)|*.xml|", ".xml"},
    };
    const Row& row = *std::ranges::find(Rows, format, &Row::format);
    // The dialog wants its default extension without the dot, while AskSaveName gets it with one:
    // "html" and ".html".
    FileRequest request{.title = row.title, .extension = TextToWide(row.extension + 1)};
    // The cast is enough because the rows are plain ASCII. These filters don't go through
    // FileFilter, so their names stay untranslated.
    for (const char character : std::string_view(row.filter))
        request.filter += character == '|' ? L'\0' : static_cast<wchar_t>(character);
    const FilePath path = AskSaveName(editor, std::move(request), row.extension);
    if (path.HasPath()) ExportDocument(editor, format, path);
}

void CopyAsRichText(DialogOwner& editor) {
    // Fetched before the clipboard is opened, so that without any text its contents stay as they
    // are.
    const std::string text = SelectionAsRtf(editor);
    if (text.empty() || !OpenClipboard(editor.window)) return;
    // This also makes the window the clipboard's owner, so it has to come before SetClipboardData.
    EmptyClipboard();
    // The closing null is counted in: 100 bytes of text take a block of 101. The clipboard
    // requires movable memory.
    const HGLOBAL block = GlobalAlloc(GMEM_MOVEABLE, text.size() + 1);
    if (block) {
        memcpy(GlobalLock(block), text.c_str(), text.size() + 1);
        GlobalUnlock(block);
        // Once accepted, the block belongs to the system and must not be freed here.
        if (!SetClipboardData(RegisterClipboardFormatW(L"Rich Text Format"), block))
            GlobalFree(block);
    }
    CloseClipboard();
}

// ---- Sessions ----

void ShowLoadSessionDialog(DialogOwner& editor) {
    // Goes straight to AskPath, as the name and folder of the current file play no part for a
    // session.
    const FilePath path = AskPath(
        editor, {.title = "Load Session", .filter = {SessionFilter, std::size(SessionFilter)}},
        false);
    if (path.HasPath() && !ReadSessionFile(editor, path))
        Tell(editor, "Could not open file '^0'.", path);
}

void ShowSaveSessionDialog(DialogOwner& editor) {
    const FilePath path = AskPath(editor,
                                  {.title = "Save Current Session",
                                   .filter = {SessionFilter, std::size(SessionFilter)},
                                   .name = "NorvStudio.ses",
                                   .extension = L"ses",
                                   .flags = OFN_OVERWRITEPROMPT},
                                  true);
    if (path.HasPath() && !WriteSessionFile(editor, path)) Tell(editor, CouldNotSave, path);
}
