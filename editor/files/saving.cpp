#include "editor/files/saving.h"

#include <algorithm>
#include <vector>

#include "base/encoded_text.h"
#include "base/encodings.h"
#include "base/whole_files.h"
#include "base/windows_api.h"
#include "base/windows_text.h"
#include "editor/core/zed_ovoved.h"
#include "editor/extensions/extension.h"
#include "editor/files/buffers.h"
#include "editor/files/documents.h"
#include "editor/files/recent_files.h"
#include "editor/files/sessions.h"
#include "editor/pane/pane_text.h"
#include "editor/settings/localisation.h"

namespace {

constexpr intptr_t BlockSize = 0x20000;

void StripTrailingBlanks(Pane& pane) {
    const intptr_t lines = pane.Send(SCI_GETLINECOUNT);
    for (intptr_t line = 0; line < lines; ++line) {
        const intptr_t start = pane.Send(SCI_POSITIONFROMLINE, line);
        const intptr_t end = pane.Send(SCI_GETLINEENDPOSITION, line);
        intptr_t last = end;
        const auto isBlank = [&] {
            const intptr_t character = pane.Send(SCI_GETCHARAT, last - 1);
            return character == ' ' || character == '\t';
        };
        while (last > start && isBlank()) --last;
        if (last < end) pane.Send(SCI_DELETERANGE, last, end - last);
    }
}

void EnsureFinalLineEnd(Pane& pane) {
    const intptr_t lines = pane.Send(SCI_GETLINECOUNT), length = pane.Send(SCI_GETLENGTH);
    if (lines > 1 && pane.Send(SCI_POSITIONFROMLINE, lines - 1) == length) return;
    const intptr_t mode = pane.Send(SCI_GETEOLMODE);
    const char* end = mode == SC_EOL_CRLF ? "\r\n" : mode == SC_EOL_CR ? "\r" : "\n";
    pane.Send(SCI_INSERTTEXT, length, end);
}

void TidyText(ZedOVOved& editor) {
    const EditorPropertyFile& properties = editor.EditorProperties;
    Pane& pane = editor.panes.editor;
    const UndoGroup undo(pane);
    if (properties.LookupNumber("strip.trailing.spaces")) StripTrailingBlanks(pane);
    if (properties.LookupNumber("ensure.final.line.end")) EnsureFinalLineEnd(pane);
    if (properties.LookupNumber("ensure.consistent.line.ends"))
        pane.Send(SCI_CONVERTEOLS, pane.Send(SCI_GETEOLMODE));
}

// An old file whose code page lacks a letter of the text becomes one in UTF-8.
bool WriteDocument(const Pane& pane, BomTextWriter& writer, int32_t& encoding) {
    const intptr_t length = pane.Send(SCI_GETLENGTH);
    if (encoding == BufferEncoding::WindowsCodePage) {
        if (const auto bytes = InWindowsCodePage(GetPaneRange(pane, 0, DocumentLength(pane))))
            return writer.Write(*bytes);
        encoding = BufferEncoding::Utf8ByCookie;
    }
    writer.SetEncoding(encoding);
    for (intptr_t start = 0; start < length; start += BlockSize) {
        const intptr_t size = std::min(BlockSize, length - start);
        const auto text =
            reinterpret_cast<const char*>(pane.Send(SCI_GETRANGEPOINTER, start, size));
        if (!text || !writer.Write({text, static_cast<size_t>(size)})) return false;
    }
    return true;
}

// Does something with every dirty buffer until it answers false.
template <class Action>
void ForDirtyBuffers(ZedOVOved& editor, Action action) {
    StoreCurrentBufferState(editor);
    OpenBufferTable& buffers = editor.buffers;
    const intptr_t shown = buffers.ShownBuffer().document;
    std::vector<intptr_t> dirty;
    for (int32_t i = 0; i < buffers.Length(); ++i)
        if (buffers[i].dirty) dirty.push_back(buffers[i].document);
    // Saving one under the name of another may close that one.
    for (const intptr_t document : dirty) {
        SwitchToBuffer(editor, buffers.FindBufferByDocument(document));
        if (!action()) break;
    }
    SwitchToBuffer(editor, buffers.FindBufferByDocument(shown));
}

}  // namespace

// ---- Writing ----

bool WriteBufferToFile(ZedOVOved& editor, const FilePath& path) {
    TidyText(editor);
    if (editor.Tell(&Extension::FileSaving, path)) return true;
    SafeFile safe(TextToWide(path.AsText()));
    FILE* file = OpenStream(safe);
    if (!file) return false;
    BomTextWriter writer;
    writer.SetFile(file);
    OpenBuffer& buffer = editor.buffers.ShownBuffer();
    int32_t encoding = buffer.encoding;
    const bool written = WriteDocument(editor.panes.editor, writer, encoding);
    const bool saved = writer.Close() && written && safe.PutInPlace();
    if (saved) buffer.encoding = encoding;
    editor.UpdateStatusBar(true);
    return saved;
}

namespace {

bool AcceptsOverwriting(ZedOVOved& editor) {
    OpenBuffer& buffer = editor.buffers.ShownBuffer();
    const int64_t time = buffer.TimeOfForeignChange();
    if (!time) return true;
    buffer.RememberQuestion(time);
    const std::string question = FormatTranslatedMessage(
        editor, "The file '^0' has been modified outside ZarOZ. Should it be overwritten?",
        buffer.path.AsText());
    return editor.ShowMessageBox(question, MB_YESNO | MB_ICONWARNING) == IDYES;
}

// The file may be out of reach for a while, and come back as it was.
void RememberFileTime(OpenBuffer& buffer) {
    if (const int64_t time = buffer.path.LastWriteTime()) buffer.fileTime = buffer.askedTime = time;
}

// False without a name, or when the file can't be written.
bool SaveUnderCurrentName(ZedOVOved& editor) {
    const FilePath path = editor.currentPath;
    if (path.IsUntitled() || !WriteBufferToFile(editor, path)) return false;
    OpenBuffer& buffer = editor.buffers.ShownBuffer();
    RememberFileTime(buffer);
    buffer.changedForGood = false;
    editor.panes.editor.Send(SCI_SETSAVEPOINT);
    if (IsPropertiesFileName(path)) ReloadAllProperties(editor);
    return true;
}

bool SaveUnderAnotherName(ZedOVOved& editor) {
    const FilePath& path = editor.currentPath;
    if (path.IsUntitled()) return editor.ShowSaveAsDialog();
    const std::string question = FormatTranslatedMessage(
        editor, "Could not save file '^0'. Save under a different name?", path.AsText());
    return editor.ShowMessageBox(question, MB_YESNO | MB_ICONWARNING) == IDYES &&
           editor.ShowSaveAsDialog();
}

// The current buffer was written over the file of another one. That closes, or goes on without a
// name when it has text that nobody saved.
void TakeFileFromOthers(ZedOVOved& editor) {
    OpenBufferTable& buffers = editor.buffers;
    const FilePath path = editor.currentPath;
    const intptr_t shown = buffers.ShownBuffer().document;
    for (int32_t i = 0; i < buffers.Length(); ++i) {
        if (buffers[i].document == shown || !buffers[i].path.SamePathAs(path)) continue;
        if (buffers[i].dirty) {
            buffers[i].path = FilePath(path.DirectoryPart(), "");
        } else {
            SwitchToBuffer(editor, i);
            CloseBuffer(editor);
            SwitchToBuffer(editor, buffers.FindBufferByDocument(shown));
            DropRecentFile(editor, path);
        }
        return;
    }
}

}  // namespace

bool SaveCurrent(ZedOVOved& editor) {
    if (!AcceptsOverwriting(editor)) return false;
    if (!SaveUnderCurrentName(editor)) {
        // Whatever the attempt has left is no change by others, which should be read again.
        RememberFileTime(editor.buffers.ShownBuffer());
        return SaveUnderAnotherName(editor);
    }
    editor.Tell(&Extension::FileSaved, editor.currentPath);
    return true;
}

bool SaveCurrentAs(ZedOVOved& editor, const FilePath& path) {
    const FilePath before = editor.currentPath;
    SetCurrentFilePath(editor, path.AbsoluteForm(), true);
    const bool savedHere = SaveUnderCurrentName(editor);
    const bool saved = savedHere || SaveUnderAnotherName(editor);
    if (saved)
        TakeFileFromOthers(editor);
    else
        SetCurrentFilePath(editor, before, false);
    editor.ApplyAllSettings();
    editor.panes.editor.Send(SCI_CLEARDOCUMENTSTYLE);
    editor.panes.editor.Send(SCI_COLOURISE, 0, -1);
    editor.RedrawAll();
    editor.UpdateWindowTitle();
    RebuildBuffersMenu(editor);
    if (savedHere) editor.Tell(&Extension::FileSaved, editor.currentPath);
    return saved;
}

FilePath ExportFileName(const ZedOVOved& editor, const std::string& extension) {
    std::string name = editor.currentPath.Text();
    if (!extension.empty() && editor.currentPath.ExtensionPart().HasPath()) {
        const size_t dot = name.rfind('.');
        const int32_t keeps = editor.EditorProperties.LookupNumber("export.keep.ext");
        if (keeps == 0) name.erase(dot);
        if (keeps == 2) name[dot] = '_';
    }
    return name + extension;
}

// ---- Questions ----

int32_t AskSaveIfDirty(ZedOVOved& editor, bool forceQuestion) {
    if (!editor.buffers.ShownBuffer().dirty) return IDYES;
    const FilePath& path = editor.currentPath;
    const bool untitled = path.IsUntitled();
    if (!forceQuestion) {
        if (untitled && editor.panes.editor.Send(SCI_GETLENGTH) == 0) return IDYES;
        if (!untitled && !editor.EditorProperties.LookupNumber("are.you.sure", 1))
            return SaveCurrent(editor) ? IDYES : IDCANCEL;
    }
    const std::string question =
        untitled ? FormatTranslatedMessage(editor, "Save changes to (Untitled)?")
                 : FormatTranslatedMessage(editor, "Save changes to '^0'?", path.AsText());
    const int32_t answer = editor.ShowMessageBox(question, MB_YESNOCANCEL | MB_ICONQUESTION);
    // The host may have quit, and closed the window with the question.
    if (!editor.panes.editor.Window()) return IDCANCEL;
    return answer == IDYES && !SaveCurrent(editor) ? IDCANCEL : answer;
}

int32_t SaveDirtyBuffers(ZedOVOved& editor, bool forceQuestion, bool alwaysSave) {
    int32_t answer = IDYES;
    ForDirtyBuffers(editor, [&] {
        answer = !alwaysSave           ? AskSaveIfDirty(editor, forceQuestion)
                 : SaveCurrent(editor) ? IDYES
                                       : IDCANCEL;
        return answer != IDCANCEL;
    });
    return answer;
}

void SaveNamedBuffers(ZedOVOved& editor) {
    ForDirtyBuffers(editor, [&] {
        if (!editor.currentPath.IsUntitled() && !editor.buffers.ShownBuffer().TimeOfForeignChange())
            SaveCurrent(editor);
        return true;
    });
}

int32_t SaveBeforeBuild(ZedOVOved& editor) {
    const bool asks = editor.EditorProperties.LookupNumber("are.you.sure.for.build");
    if (editor.EditorProperties.LookupNumber("save.all.for.build"))
        return SaveDirtyBuffers(editor, false, !asks);
    if (!editor.buffers.ShownBuffer().dirty) return IDYES;
    if (asks) return AskSaveIfDirty(editor, true);
    return SaveCurrent(editor) ? IDYES : IDCANCEL;
}

int32_t AskSaveAllOnExit(ZedOVOved& editor, bool forceQuestion) {
    const int32_t answer = SaveDirtyBuffers(editor, forceQuestion, false);
    if (answer == IDCANCEL) return IDCANCEL;
    StoreCurrentBufferState(editor);
    const EditorPropertyFile& properties = editor.EditorProperties;
    if (properties.LookupNumber("save.recent")) {
        for (int32_t i = 0; i < editor.buffers.Length(); ++i)
            editor.recentFiles->Push(editor.buffers[i].path, editor.buffers[i].view);
        WriteRecentFile(editor);
    }
    if (properties.LookupNumber("buffers") && properties.LookupNumber("save.session"))
        WriteSessionFile(editor, {});
    ReleaseDocuments(editor);
    return IDYES;
}
