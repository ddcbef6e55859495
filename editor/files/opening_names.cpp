// Names that the user gives, in the text or on a command line, and the files that they mean.
#include "base/windows_api.h"

#include <algorithm>
#include <cstdlib>

#include "base/encodings.h"
#include "base/strings.h"
#include "editor/core/zed_ovoved.h"
#include "editor/files/documents.h"
#include "editor/pane/find.h"
#include "editor/pane/find_state.h"
#include "editor/pane/pane_text.h"
#include "editor/tools/command_queue.h"

namespace {

constexpr size_t LongestName = 259;

// "name(12)" or "name:12", but not the colon behind a drive.
int32_t TakeLineNumber(std::string& name) {
    // In "main.cpp(12)" the mark is at 8, so the name is cut to "main.cpp" and 12 comes back. A
    // colon is looked for only when there is no bracket.
    size_t mark = name.find('(');
    // The search starts at 2, so "C:\a.txt:7" skips the colon at 1 and finds the one at 8.
    if (mark == name.npos) mark = name.find(':', 2);
    if (mark == name.npos) return 0;
    const int32_t line = atoi(name.c_str() + mark + 1);
    if (line) name.resize(mark);
    return line;
}

bool IsAddressOfNet(std::string_view name) {
    constexpr std::string_view Schemes[] = {"http:", "https:", "ftp:", "ftps:", "news:", "mailto:"};
    return std::ranges::any_of(Schemes, [&](auto scheme) { return name.starts_with(scheme); });
}

FilePath FindNamed(const ZedOVOved& editor, const FilePath& name) {
    // An absolute name is taken as it is or not at all. A relative one is tried in the current
    // file's folder first, then in the folders of "openpath." in their order, and the first that
    // exists wins.
    if (name.IsAbsolute()) return name.Exists() ? name : FilePath();
    const FilePath beside(editor.currentPath.DirectoryPart(), name);
    if (beside.Exists()) return beside;
    for (const std::string& directory : SplitText(editor.ByFile("openpath."), ";"))
        if (const FilePath path(directory, name); path.Exists()) return path;
    return {};
}

void GoToAddress(ZedOVOved& editor, int32_t line, const std::string& tag) {
    // A line number from the name goes before the tag. Without one, a tag that begins with a
    // number counts as a line, and other text is searched for.
    if (!line) line = atoi(tag.c_str());
    // Users count lines from 1 and the pane from 0, so 12 becomes 11.
    if (line > 0) return GoToLineRevealed(editor, line - 1);
    if (tag.empty()) return;
    editor.find->what = tag;
    FindNext(editor, false, false);
}

}  // namespace

bool OpenSelectedName(ZedOVOved& editor) {
    std::string name = GrabSelectionOrFileName(editor).substr(0, LongestName);
    if (name.empty()) {
        editor.SignalWarning(Warning::WrongFile);
        return false;
    }
    name += editor.ByFile("open.suffix.");
    // The name of the file already shown only gives a warning, yet the result is true.
    if (editor.currentPath.SamePathAs({editor.currentPath.DirectoryPart(), name})) {
        editor.SignalWarning(Warning::WrongFile);
        return true;
    }
    int32_t line = 0;
    std::string tag;
    // In a property file a bare word is taken as the name of another one: "cpp" becomes
    // "cpp.properties". No line or tag is looked for then.
    if (IsPropertiesFileName(editor.currentPath) && name.find('.') == name.npos) {
        name += ".properties";
    } else {
        line = TakeLineNumber(name);
        if (IsAddressOfNet(name)) {
            // An address is queued for the shell and no buffer is opened, hence false.
            editor.commands->QueueCommand(
                {.command = name, .subsystem = Subsystem::ShellExecute, .isExpanded = true});
            return false;
        }
        if (!line) tag = ReadTagAddressAfterSelection(editor);
    }
    const FilePath path = FindNamed(editor, name);
    if (!path.HasPath()) editor.SignalWarning(Warning::WrongFile);
    if (!path.HasPath() || !editor.OpenDocument(path)) return false;
    GoToAddress(editor, line, tag);
    return true;
}

bool OpenMissingName(ZedOVOved& editor, const FilePath& name) {
    const int32_t most = editor.EditorProperties.LookupNumber("buffers");
    WIN32_FIND_DATAW entry;
    const std::wstring pattern = TextToWide(name.AsText());
    const bool isPattern = pattern.find_first_of(L"*?") != pattern.npos;
    // A pattern counts only when more than one buffer is allowed. Otherwise, or when nothing
    // matches, the search handle is invalid and the later cases are tried.
    const HANDLE search =
        isPattern && most > 1 ? FindFirstFileW(pattern.c_str(), &entry) : INVALID_HANDLE_VALUE;
    if (search != INVALID_HANDLE_VALUE) {
        FilePathList found;
        do {
            // The system gives names without their folder, so the folder of the pattern is put
            // before each. Folders are left out, and the list stops at the number of buffers.
            const FilePath file = FilePath::FromSystem(entry.cFileName);
            if (file.HasPath() && !(entry.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY))
                found.push_back({name.DirectoryPart(), file});
        } while (FindNextFileW(search, &entry) && found.size() < static_cast<size_t>(most));
        FindClose(search);
        for (const FilePath& path : found) editor.OpenDocument(path);
        return true;
    }
    if (!name.ExtensionPart().HasPath()) {
        const std::string extensions =
            editor.EditorProperties.LookupExpanded("source.default.extensions");
        // With ".cpp;.h" the name "main" is tried as "main.cpp", then as "main.h". The extension
        // is appended as it stands, so it has to bring its own dot.
        for (const std::string& extension : SplitText(extensions, ";"))
            if (const FilePath path = name.Text() + extension; path.Exists())
                return editor.OpenDocument(path);
    }
    const DWORD attributes = GetFileAttributesW(pattern.c_str());
    if (attributes == INVALID_FILE_ATTRIBUTES || !(attributes & FILE_ATTRIBUTE_DIRECTORY))
        return false;
    editor.ShowOpenDialog(name);
    return true;
}
