#include "editor/files/sessions.h"

#include <cstdio>

#include "base/format.h"
#include "base/whole_files.h"
#include "editor/core/zed_ovoved.h"
#include "editor/files/buffers.h"
#include "editor/files/documents.h"

namespace {

FilePath SessionPath(ZedOVOved& editor, const FilePath& name) {
    const FilePath path = name.HasPath() ? name : FilePath(editor.userDirectory, "NorvStudio.ses");
    return path.AbsoluteForm();
}

}  // namespace

bool WriteSessionFile(ZedOVOved& editor, const FilePath& name) {
    StoreCurrentBufferState(editor);
    std::string text;
    for (int32_t i = 0; i < editor.buffers.Length(); ++i) {
        const OpenBuffer& buffer = editor.buffers[i];
        if (buffer.path.IsUntitled()) continue;
        const bool isShown = i == editor.buffers.CurrentIndex();
        const int32_t place = buffer.view.caret + 1;
        text += FormatText("<pos=%d> ", isShown ? -place : place) + buffer.path.Text() + "\n";
    }
    const FilePath path = SessionPath(editor, name);
    if (!WriteWholeFile(path, text)) return false;
    editor.EditorProperties.DefineText("SessionPath", path.Text());
    return true;
}

bool ReadSessionFile(ZedOVOved& editor, const FilePath& name) {
    const FilePath path = SessionPath(editor, name);
    if (!path.Exists()) return false;
    const auto lines = ReadLines(path, OpenBufferTable::MostBuffers);
    CloseEveryBuffer(editor, true);
    int32_t shown = -1;
    for (size_t i = 0; i < lines.size(); ++i) {
        int place;
        const size_t bracket = lines[i].find('>');
        if (sscanf(lines[i].c_str(), "<pos=%i>", &place) != 1 || bracket + 2 > lines[i].size())
            break;
        if (place < 0) shown = static_cast<int32_t>(i);
        const FilePath file = lines[i].substr(bracket + 2);
        // The user may have kept its buffer, with text that isn't saved.
        if (file.Exists() && editor.OpenDocument(file))
            editor.panes.editor.Send(SCI_GOTOPOS, std::abs(place) - 1);
    }
    editor.EditorProperties.DefineText("SessionPath", path.Text());
    SwitchToBuffer(editor, shown);
    return true;
}
