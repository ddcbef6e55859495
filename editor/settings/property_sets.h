// All settings of the editor, chained: a setting is read from `EditorProperties`, which looks on in
// the files nearer to the script before those farther away.
//
//     EditorProperties      what the editor itself knows: the file's name, the text to find
//     LocalProperties       NorvStudio.properties beside the file
//     DirectoryProperties   NorvStudioDirectory.properties beside the file or above, if enabled
//     UserProperties        NorvStudioUser.properties at home, then the user's own, then the
//                           window's settings
//     GlobalProperties      NorvStudioGlobal.properties at home
//     EmbeddedProperties    what the editor brings along
//
// Home is where the product is installed. Users may not write there, so the menu opens their own
// files, in their own folder. What an administrator has put at home holds for all of them.
#pragma once

#include <string>

#include "base/file_path.h"
#include "editor/settings/property_file.h"

class PropertySets {
  public:
    static constexpr size_t MostImportedFiles = 50;

    PropertySets() = default;
    // Where the product is installed, and where the user's own files are.
    PropertySets(FilePath home, FilePath user)
        : homeDirectory(std::move(home)), userDirectory(std::move(user)) {}

    EditorPropertyFile EmbeddedProperties;
    EditorPropertyFile GlobalProperties{&EmbeddedProperties};
    EditorPropertyFile UserProperties{&GlobalProperties};
    EditorPropertyFile DirectoryProperties{&UserProperties};
    EditorPropertyFile LocalProperties{&DirectoryProperties};
    EditorPropertyFile EditorProperties{&LocalProperties};
    // These stand alone.
    EditorPropertyFile AbbreviationProperties;
    EditorPropertyFile LocalisationProperties{nullptr, true};
    EditorPropertyFile StatusProperties{&EditorProperties};

    const FilePath homeDirectory, userDirectory;
    FilePath AbbreviationFile;
    // Files that others import; the menu offers them. Never more than `MostImportedFiles`.
    FilePathList ImportedFiles;

    // The text as it stands in the dialogs' library; empty without one.
    void LoadEmbeddedDefaults(std::string_view text);
    void LoadGlobalAndUserFiles();
    void LoadAbbreviationFile();
    // For a file that becomes the current one.
    void LoadLocalFile(const FilePath& currentFile);

    // The library with the language of such files; empty for none. It is code that the editor runs
    // unseen when a script is opened, so what lies beside the script has no say here.
    std::string LexerLibrary(std::string_view fileName) const {
        return UserProperties.LookupByFileExpanded("lexerpath.", fileName);
    }

    FilePath GlobalFile() const { return {homeDirectory, "NorvStudioGlobal.properties"}; }
    FilePath UserFile() const { return {userDirectory, "NorvStudioUser.properties"}; }
    FilePath WindowSettingsFile() const { return {userDirectory, "NorvStudio.properties"}; }
    FilePath DefaultAbbreviationFile() const { return {userDirectory, "abbrev.properties"}; }
    static FilePath LocalFile(const FilePath& currentFile);
    static FilePath DirectoryFile(const FilePath& currentFile);

  private:
    void LoadDirectoryFile(const FilePath& currentFile);
    void ReadRecorded(EditorPropertyFile& set, const FilePath& path);
    // The file of that name at home first.
    void ReadWithInstalled(EditorPropertyFile& set, const FilePath& usersOwn);
};
