/*
 * Turns menu commands into property files and opens them as documents. It also keeps the menu
 * entries of imported files in step with the editor's list: the entry with the id IDM_IMPORT + i
 * stands for the imported file i, so the menu has to be rebuilt when that list changes.
 */
#include "editor/files/property_commands.h"

#include "editor/core/zed_ovoved.h"
#include "editor/files/documents.h"
#include "editor/settings/command_names.h"
#include "editor/settings/localisation.h"

namespace {

constexpr int32_t OptionsMenu = 6, ImportPosition = 20;

FilePath FileOfCommand(const ZedOVOved& editor, int32_t command) {
    switch (command) {
        case IDM_OPENLOCALPROPERTIES:
            return PropertySets::LocalFile(editor.currentPath);
        case IDM_OPENUSERPROPERTIES:
            return editor.UserFile();
        case IDM_OPENGLOBALPROPERTIES:
            return editor.GlobalFile();
        case IDM_OPENABBREVPROPERTIES:
            return editor.AbbreviationFile;
        case IDM_OPENLUAEXTERNALFILE:
            return editor.EditorProperties.LookupExpanded("ext.lua.startup.script");
        case IDM_OPENDIRECTORYPROPERTIES:
            return PropertySets::DirectoryFile(editor.currentPath);
        default:
            return {};
    }
}

}  // namespace

void EditPropertyFile(ZedOVOved& editor, int32_t command) {
    const FilePath path = FileOfCommand(editor, command);
    if (!path.HasPath()) return;
    // Only the properties of a directory are offered for saving at once when their file doesn't
    // exist yet.
    const bool isNew = command == IDM_OPENDIRECTORYPROPERTIES && !path.Exists();
    if (editor.OpenDocument(path, OpenQuiet) && isNew) editor.ShowSaveAsDialog();
}

void RebuildImportMenu(ZedOVOved& editor) {
    // Every id that could be in use is removed, since the list before may have been longer than
    // the new one.
    for (int32_t i = 0; i < static_cast<int32_t>(PropertySets::MostImportedFiles); ++i)
        editor.DeleteMenuEntry(OptionsMenu, IDM_IMPORT + i);
    int32_t index = 0;
    for (const FilePath& path : editor.ImportedFiles) {
        // Three files take the positions 20, 21 and 22. Ampersands in a name are doubled, as a
        // single one would mark an access key.
        editor.SetMenuEntry(
            OptionsMenu, ImportPosition + index, IDM_IMPORT + index,
            Translate(editor, "Open") + " " + DoubleAmpersands(path.NamePart().Text()));
        ++index;
    }
}

void OpenImportedFile(ZedOVOved& editor, int32_t index) {
    // The path is handed over as a copy, so opening doesn't depend on an element of a list that
    // may change meanwhile.
    if (index >= 0 && index < static_cast<int32_t>(editor.ImportedFiles.size()))
        editor.OpenDocument(FilePath(editor.ImportedFiles[index]));
}
