#include "editor/files/documents.h"

#include <algorithm>
#include <cctype>
#include <cstring>

#include "base/ascii_case.h"
#include "base/encoded_text.h"
#include "base/encodings.h"
#include "base/guarded.h"
#include "base/strings.h"
#include "base/whole_files.h"
#include "base/windows_api.h"
#include "editor/core/zed_ovoved.h"
#include "editor/extensions/extension.h"
#include "editor/files/buffer_encoding.h"
#include "editor/files/buffers.h"
#include "editor/files/property_commands.h"
#include "editor/files/recent_files.h"
#include "editor/files/saving.h"
#include "editor/files/text_layout_settings.h"
#include "editor/pane/folding.h"
#include "editor/pane/markers.h"
#include "editor/pane/pane_text.h"
#include "editor/settings/localisation.h"
#include "editor/tools/command_queue.h"

namespace {

constexpr uint32_t WarningBox = MB_OK | MB_ICONWARNING;
constexpr uint32_t WarningQuestion = MB_YESNO | MB_ICONWARNING;

std::string_view FirstLine(std::string_view text) {
    const size_t end = text.find_first_of("\r\n");
    if (end == text.npos) return text;
    return text.substr(0, end + (text.substr(end).starts_with("\r\n") ? 2 : 1));
}

int32_t CookieInLine(std::string_view line) {
    const size_t found = line.find("coding");
    if (found == line.npos) return BufferEncoding::Default;
    line.remove_prefix(found + 6);
    if (!line.starts_with(':') && !line.starts_with('=')) return BufferEncoding::Default;
    line.remove_prefix(1);
    if (line.starts_with('"') || line.starts_with('\'')) line.remove_prefix(1);
    line.remove_prefix(std::min(line.find_first_not_of(" \t"), line.size()));
    const auto ends = [](char c) { return !isalnum(static_cast<uint8_t>(c)) && !strchr("-._", c); };
    const auto end = std::ranges::find_if(line, ends);
    return AsciiLower(std::string_view(line.begin(), end)) == "utf-8" ? BufferEncoding::Utf8ByCookie
                                                                      : BufferEncoding::Default;
}

void ReadLayoutOfText(ZedOVOved& editor) {
    if (editor.EditorProperties.LookupNumber("eol.auto")) DetectEolMode(editor);
    if (editor.EditorProperties.LookupNumber("indent.auto")) DetectIndentation(editor);
}

// Reads the current file into the current document. The text stays as it is when that fails.
bool ReadFileIntoBuffer(ZedOVOved& editor, bool quiet) {
    std::string content;
    const int64_t time = editor.currentPath.LastWriteTime();
    if (!ReadWholeFile(editor.currentPath, content)) {
        if (!quiet)
            editor.ShowMessageBox(FormatTranslatedMessage(editor, "Could not open file '^0'.",
                                                          editor.currentPath.AsText()),
                                  WarningBox);
        return false;
    }
    OpenBuffer& buffer = editor.buffers.ShownBuffer();
    buffer.fileTime = buffer.askedTime = time;
    const auto [text, encoding] = ReadFileText(editor, content);
    if (editor.language.empty()) buffer.languageOverride = DetectLanguageOverride(editor, text);
    const int32_t codePage = editor.options.codePage;
    TakeEncoding(editor, encoding);
    ReplaceDocument(editor, text);
    // Undo would bring back bytes of the former encoding.
    if (editor.options.codePage != codePage) editor.panes.editor.Send(SCI_EMPTYUNDOBUFFER);
    if (!buffer.languageOverride.empty()) {
        editor.ApplyAllSettings();
        ApplyIndentSettings(editor);
    }
    ReadLayoutOfText(editor);

    Pane& pane = editor.panes.editor;
    buffer.changedForGood = false;
    pane.Send(SCI_SETSAVEPOINT);
    if (editor.EditorProperties.LookupNumber("fold.on.open") > 0) ToggleFoldAll(editor);
    pane.Send(SCI_GOTOPOS, 0);
    return true;
}

bool IsThere(const FilePath& path) {
    return GetFileAttributesW(TextToWide(path.AsText()).c_str()) != INVALID_FILE_ATTRIBUTES;
}

bool AcceptsSize(ZedOVOved& editor, const FilePath& path) {
    const int64_t size = path.FileLength();
    const int32_t limit = editor.EditorProperties.LookupNumber("max.file.size");
    if (size <= 0 || limit < 1 || size <= limit) return true;
    const std::string question = FormatTranslatedMessage(
        editor,
        "File '^0' is ^1 bytes long,\nlarger than the ^2 bytes limit set in the properties.\nDo "
        "you still want to open it?",
        path.AsText(), std::to_string(size).c_str(), std::to_string(limit).c_str());
    return editor.ShowMessageBox(question, WarningQuestion) == IDYES;
}

void MakeRoom(ZedOVOved& editor) {
    if (editor.buffers.HasFreeBufferSlot()) return NewBuffer(editor);
    editor.Tell(&Extension::BufferRemoved, editor.buffers.CurrentIndex());
    StoreCurrentBufferState(editor);
    PushRecentFile(editor, editor.currentPath, editor.buffers.ShownBuffer().view);
    editor.buffers.ShownBuffer().Reset();
    editor.currentPath.Clear();
    EmptyDocument(editor);
}

// A missing file is opened as an empty one, which the next save makes.
bool LoadCurrentFile(ZedOVOved& editor, uint32_t flags) {
    Pane& pane = editor.panes.editor;
    const bool preservesUndo = flags & OpenPreserveUndo;
    editor.commands->EndUndoGroup();
    pane.Send(SCI_SETREADONLY, false);
    pane.Send(SCI_CANCEL);
    if (!preservesUndo) pane.Send(SCI_SETUNDOCOLLECTION, false);
    const bool read = Guarded(false, [&] { return ReadFileIntoBuffer(editor, flags & OpenQuiet); });
    if (!preservesUndo) {
        pane.Send(SCI_SETUNDOCOLLECTION, true);
        if (read) pane.Send(SCI_EMPTYUNDOBUFFER);
    }
    editor.readOnly = editor.EditorProperties.LookupNumber("read.only");
    pane.Send(SCI_SETREADONLY, editor.readOnly);
    return read || !IsThere(editor.currentPath);
}

}  // namespace

// ---- Names ----

FilePath TakeChosenPath(ZedOVOved& editor, std::wstring_view path) {
    const FilePath taken = FilePath::FromSystem(path);
    if (!taken.HasPath())
        editor.ShowMessageBox(
            FormatTranslatedMessage(
                editor, "The name '^0' has characters that the code page of scripts lacks.",
                WideToText(path).c_str()),
            WarningBox);
    return taken;
}

void SetCurrentFilePath(ZedOVOved& editor, FilePath path, bool fixCase) {
    std::string text = path.Text();
    if (text.starts_with('"')) {
        text.erase(0, 1);
        if (text.ends_with('"')) text.pop_back();
        path.Set(text);
    }
    if (fixCase && !path.IsUntitled()) path.ToLongName();
    editor.currentPath = path;
    ++breakpointRevision;
    editor.LoadLocalFile(path);
    EditorPropertyFile& properties = editor.EditorProperties;
    properties.DefineText("FilePath", path.Text());
    properties.DefineText("FileDir", path.DirectoryPart().Text());
    properties.DefineText("FileName", path.StemPart().Text());
    properties.DefineText("FileExt", path.ExtensionPart().Text());
    properties.DefineText("FileNameExt", path.NamePart().Text());
    editor.UpdateWindowTitle();
    editor.buffers.ShownBuffer().path = path;
    RebuildBuffersMenu(editor);
}

bool IsPropertiesFileName(const FilePath& path) {
    return EqualAsciiNoCase(path.ExtensionPart().Text(), "properties");
}

// ---- Opening ----

// The user goes on in the file. One that is only read again leaves the output pane to whoever types
// commands there.
bool ZedOVOved::OpenDocument(const FilePath& path, uint32_t flags) {
    const bool opened = ::OpenDocument(*this, path, flags);
    if (!(flags & OpenForceLoad)) LeaveOutputPane();
    return opened;
}

bool OpenDocument(ZedOVOved& editor, const FilePath& path, uint32_t flags) {
    AttachFirstDocument(editor);
    const FilePath whole = path.AbsoluteForm();
    const int32_t open = editor.buffers.FindBufferByPath(whole);
    if (open >= 0) {
        SwitchToBuffer(editor, open);
        RebuildRecentMenu(editor);
        if (!(flags & OpenForceLoad)) return true;
    } else if (!EnsureRoomForBuffer(editor, !(flags & OpenNoSaveIfDirty))) {
        return false;
    }
    if (!AcceptsSize(editor, whole)) return false;
    if (open < 0) {
        MakeRoom(editor);
        editor.Tell(&Extension::BufferAdded, editor.buffers.CurrentIndex());
        flags &= ~OpenForceLoad;
    }
    const bool opened = Guarded(false, [&] {
        SetCurrentFilePath(editor, whole, true);
        editor.buffers.ShownBuffer().languageOverride.clear();
        editor.ApplyAllSettings();
        ApplyIndentSettings(editor);
        editor.LayoutMainWindow();
        return editor.currentPath.IsUntitled() || LoadCurrentFile(editor, flags);
    });
    // Standing in for a file that can't be read, an empty buffer must not be saved over it.
    if (!opened && open < 0)
        SetCurrentFilePath(editor, FilePath(editor.currentPath.DirectoryPart(), ""), false);
    DropRecentFile(editor, whole);
    editor.UpdateWindowTitle();
    UpdateLineNumberMargin(editor);
    editor.UpdateStatusBar(true);
    if (opened && !editor.currentPath.IsUntitled())
        editor.Tell(&Extension::FileOpened, editor.currentPath);
    return opened;
}

void RevertFromDisk(ZedOVOved& editor) {
    const ViewPosition view = SaveViewPosition(editor);
    if (ReadFileIntoBuffer(editor, false)) RestoreViewPosition(editor, view);
}

void ReloadIfChanged(ZedOVOved& editor) {
    const EditorPropertyFile& properties = editor.EditorProperties;
    if (!properties.LookupNumber("load.on.activate")) return;
    OpenBuffer& buffer = editor.buffers.ShownBuffer();
    const int64_t time = buffer.TimeOfForeignChange();
    // Closing a message activates the window, which asks again. What the user wanted to keep may
    // be undone by now, though.
    const bool isUndone = buffer.askedWhenDirty && !buffer.dirty;
    if (!time || (time == buffer.askedTime && !isUndone)) return;
    // Redo may still have what was typed.
    const bool asks =
        buffer.dirty || buffer.KeepsOldText() || properties.LookupNumber("are.you.sure.on.reload");
    if (asks && editor.IsDialogOpen()) return;
    buffer.RememberQuestion(time);
    if (asks) {
        const std::string question =
            buffer.dirty
                ? FormatTranslatedMessage(editor,
                                          "The file '^0' has been modified. Should it be reloaded?",
                                          editor.currentPath.AsText())
                : FormatTranslatedMessage(
                      editor,
                      "The file '^0' has been modified outside ZarOZ. Should it be reloaded?",
                      editor.currentPath.NamePart().AsText());
        if (editor.ShowMessageBox(question, MB_YESNO) != IDYES) return;
    }
    const ViewPosition view = SaveViewPosition(editor);
    const uint32_t undo =
        properties.LookupNumber("reload.preserves.undo") > 0 ? OpenPreserveUndo : 0;
    editor.OpenDocument(editor.currentPath, OpenForceLoad | undo);
    RestoreViewPosition(editor, view);
}

void OnApplicationActivate(ZedOVOved& editor, bool active) {
    if (active)
        ReloadIfChanged(editor);
    else if (editor.EditorProperties.LookupNumber("save.on.deactivate"))
        SaveNamedBuffers(editor);
}

void ReloadAllProperties(ZedOVOved& editor) {
    editor.LoadGlobalAndUserFiles();
    RebuildImportMenu(editor);
    editor.LoadLocalFile(editor.currentPath);
    editor.LoadAbbreviationFile();
    editor.ApplyAllSettings();
    editor.UpdateWindowTitle();
    RebuildBuffersMenu(editor);
    editor.RedrawAll();
    editor.StartExtensions();
}

// ---- What a text says about itself ----

int32_t CodingCookieOf(std::string_view text) {
    const std::string_view first = FirstLine(text);
    const int32_t cookie = CookieInLine(first);
    return cookie ? cookie : CookieInLine(FirstLine(text.substr(first.size())));
}

std::string DetectLanguageOverride(const ZedOVOved& editor, std::string_view text) {
    if (text.starts_with("<?xml")) return "x.xml";
    if (!text.starts_with("#!")) return "";
    std::string line(FirstLine(text).substr(2));
    for (char& character : line)
        if (strchr("\\/\t\r\n", character)) character = ' ';
    std::string language;
    for (const std::string& word : SplitText(line, " "))
        if (std::string found = editor.EditorProperties.LookupExpanded("shbang." + word);
            !found.empty())
            language = std::move(found);
    return language.empty() ? "" : "x." + language;
}
