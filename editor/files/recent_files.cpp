/*
 * Keeps the list of recent files, shows it in the File menu and carries it from one session to the
 * next. Used entries stand without gaps from the front, and the first entry without a path ends
 * the list, a rule on which counting, searching and the menu rely. The functions that change the
 * list for the editor rebuild the menu afterwards. The list is saved back to front, because
 * reading pushes each line to the front.
 */
#include "editor/files/recent_files.h"

#include <algorithm>

#include "base/format.h"
#include "base/whole_files.h"
#include "editor/core/zed_ovoved.h"
#include "editor/files/buffers.h"
#include "editor/files/documents.h"
#include "editor/settings/command_names.h"
#include "editor/settings/localisation.h"

namespace {

constexpr int32_t FileMenu = 0, SeparatorPosition = 16;

FilePath File(const ZedOVOved& editor) {
    return {editor.userDirectory, "NorvStudio.recent"};
}

}  // namespace

// ---- The list ----

int32_t RecentFiles::Count() const {
    const auto isFree = [](const RecentFileEntry& entry) { return !entry.path.HasPath(); };
    return static_cast<int32_t>(std::ranges::find_if(entries_, isFree) - entries_.begin());
}

int32_t RecentFiles::Find(const FilePath& path) const {
    for (int32_t i = 0; i < Count(); ++i)
        if (entries_[i].path.SamePathAs(path)) return i;
    return -1;
}

void RecentFiles::Push(const FilePath& path, const ViewPosition& view) {
    if (path.IsUntitled()) return;
    const int32_t found = Find(path);
    // A file found at 3 moves the entries 0 to 2 one place back and over its old entry, so it is
    // not listed twice. A new file moves 0 to 8 and the last entry falls out.
    const auto place = entries_.begin() + (found < 0 ? MostEntries - 1 : found);
    std::move_backward(entries_.begin(), place, place + 1);
    entries_[0] = {path, view};
}

void RecentFiles::Drop(const FilePath& path) {
    const int32_t found = path.HasPath() ? Find(path) : -1;
    if (found < 0) return;
    // Closing the gap and freeing the last entry keeps the used ones together at the front.
    std::move(entries_.begin() + found + 1, entries_.end(), entries_.begin() + found);
    entries_.back() = {};
}

// ---- The menu ----

void RebuildRecentMenu(ZedOVOved& editor) {
    editor.DeleteMenuEntry(FileMenu, IDM_MRU_SEP);
    // All ten ids are removed, as the list may have become shorter.
    for (int32_t i = 0; i < RecentFiles::MostEntries; ++i)
        editor.DeleteMenuEntry(FileMenu, IDM_MRUFILE + i);
    const RecentFiles& files = *editor.recentFiles;
    if (files.IsEmpty()) return;
    editor.SetMenuEntry(FileMenu, SeparatorPosition, IDM_MRU_SEP, "");
    // The access keys are 1 to 9 and then 0 for the tenth entry, since 10 % 10 is 0.
    for (int32_t i = 0; i < files.Count(); ++i)
        editor.SetMenuEntry(
            FileMenu, SeparatorPosition + 1 + i, IDM_MRUFILE + i,
            FormatText("&%d ", (i + 1) % 10) + DoubleAmpersands(files[i].path.Text()));
}

void PushRecentFile(ZedOVOved& editor, const FilePath& path, const ViewPosition& view) {
    editor.recentFiles->Push(path, view);
    RebuildRecentMenu(editor);
}

void DropRecentFile(ZedOVOved& editor, const FilePath& path) {
    editor.recentFiles->Drop(path);
    RebuildRecentMenu(editor);
}

void OpenRecentEntry(ZedOVOved& editor, int32_t index) {
    if (index < 0 || index >= RecentFiles::MostEntries || !EnsureRoomForBuffer(editor, true))
        return;
    // This is a copy because opening may reorder the list while path and view are still needed.
    const RecentFileEntry entry = (*editor.recentFiles)[index];
    if (entry.path.HasPath()) {
        editor.OpenDocument(entry.path, OpenNoSaveIfDirty);
        RestoreViewPosition(editor, entry.view);
    } else if (index == 0) {
        NewBuffer(editor);
        editor.UpdateWindowTitle();
        ApplyNewFileSettings(editor);
    }
}

void CycleRecentForward(ZedOVOved& editor) {
    // The oldest entry is opened. An empty list gives -1, which OpenRecentEntry turns down.
    OpenRecentEntry(editor, editor.recentFiles->Count() - 1);
}

void CycleRecentBackward(ZedOVOved& editor) {
    RecentFiles& files = *editor.recentFiles;
    if (files.IsEmpty()) return;
    RecentFileEntry last = files[RecentFiles::MostEntries - 1];
    // It puts the file that was shown to the front, and may push the last one out.
    OpenRecentEntry(editor, 0);
    // If the last entry is still in the list it is cleared here, so that it isn't added twice.
    for (int32_t i = 0; i < files.Count(); ++i)
        if (files[i].path.SamePathAs(last.path)) last = {};
    // The file that was shown goes from the front to the end: X, B, C becomes B, C, X. An entry
    // that was pushed out goes in before it, each only while there is room.
    const RecentFileEntry first = files[0];
    files.Drop(first.path);
    for (const RecentFileEntry& entry : {last, first})
        if (entry.path.HasPath() && files.Count() < RecentFiles::MostEntries)
            files.Set(files.Count(), entry);
    RebuildRecentMenu(editor);
}

// ---- The file ----

void ReadRecentFile(ZedOVOved& editor) {
    const auto lines = ReadLines(File(editor), RecentFiles::MostEntries);
    // Views are not stored, so these entries begin at {0, 0}.
    for (const std::string& line : lines) editor.recentFiles->Push(line, {0, 0});
    RebuildRecentMenu(editor);
}

void WriteRecentFile(const ZedOVOved& editor) {
    std::string text;
    const RecentFiles& files = *editor.recentFiles;
    // The list A, B, C is written as C, B, A, and pushing the lines in that order gives A, B, C
    // again.
    for (int32_t i = files.Count(); i-- > 0;) text += files[i].path.Text() + "\n";
    for (int32_t i = editor.buffers.Length(); i-- > 0;)
        if (const FilePath& path = editor.buffers[i].path; path.HasPath())
            text += path.Text() + "\n";
    WriteWholeFile(File(editor), text);
}
