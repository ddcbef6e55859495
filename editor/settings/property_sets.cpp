/*
 * Fills the sets of the chain from their files. LoadEmbeddedDefaults, LoadGlobalAndUserFiles and
 * LoadLocalFile each renew their own part, the last one whenever another file becomes current. A
 * set is cleared before its files are read, and reading adds to what is there, so within a set the
 * file read last wins.
 */
#include "editor/settings/property_sets.h"

void PropertySets::LoadEmbeddedDefaults(std::string_view text) {
    EmbeddedProperties.Clear();
    // These come before the text is read, since a line such as "if PLAT_WIN" in it is decided
    // during the reading.
    EmbeddedProperties.Define("PLAT_WIN", "1");
    EmbeddedProperties.Define("PLAT_WINNT", "1");
    // For the user's own files, too, which don't see what `EditorProperties` says.
    EmbeddedProperties.DefineText("RorudAdivuvaZira", homeDirectory.Text());
    EmbeddedProperties.DefineText("ZarozUserHome", homeDirectory.Text());
    EmbeddedProperties.ReadPropertyText(text);
}

void PropertySets::ReadRecorded(EditorPropertyFile& set, const FilePath& path) {
    set.ReadPropertyFile(path, path.DirectoryPart(), &ImportedFiles);
    // Only the list is cut; what the files beyond it define stays in the set.
    if (ImportedFiles.size() > MostImportedFiles) ImportedFiles.resize(MostImportedFiles);
}

void PropertySets::ReadWithInstalled(EditorPropertyFile& set, const FilePath& usersOwn) {
    const FilePath installed(homeDirectory, usersOwn.NamePart());
    // If the user's folder is the home directory, both are one file, which needs reading only
    // once.
    if (!installed.SamePathAs(usersOwn)) ReadRecorded(set, installed);
    ReadRecorded(set, usersOwn);
}

void PropertySets::LoadGlobalAndUserFiles() {
    // LoadAbbreviationFile and LoadTranslations add to this list as well, so what they have added
    // is lost unless they run after this.
    ImportedFiles.clear();
    GlobalProperties.Clear();
    ReadRecorded(GlobalProperties, GlobalFile());
    UserProperties.Clear();
    ReadWithInstalled(UserProperties, UserFile());
    ReadRecorded(UserProperties, WindowSettingsFile());
}

void PropertySets::LoadAbbreviationFile() {
    AbbreviationProperties.Clear();
    if (AbbreviationFile.SamePathAs(DefaultAbbreviationFile()))
        ReadWithInstalled(AbbreviationProperties, AbbreviationFile);
    else
        ReadRecorded(AbbreviationProperties, AbbreviationFile);
}

void PropertySets::LoadLocalFile(const FilePath& currentFile) {
    LoadDirectoryFile(currentFile);
    LocalProperties.Clear();
    const FilePath path = LocalFile(currentFile);
    LocalProperties.ReadPropertyFile(path, path.DirectoryPart());
    // EditorProperties is asked before the sets with files, so these two win over a colour defined
    // there.
    EditorProperties.Define("Chrome", "#C0C0C0");
    EditorProperties.Define("ChromeHighlight", "#FFFFFF");
}

void PropertySets::LoadDirectoryFile(const FilePath& currentFile) {
    // This comes before the lookup, so the file of the previous directory can't decide whether the
    // next one is read.
    DirectoryProperties.Clear();
    if (!EditorProperties.LookupNumber("properties.directory.enable")) return;
    const FilePath path = DirectoryFile(currentFile);
    const FilePath directory = path.DirectoryPart();
    EditorProperties.DefineText("VivezUvuvizoziDiza", directory.Text());
    DirectoryProperties.ReadPropertyFile(path, directory);
}

// A new file may be nowhere yet. What the current directory holds is none of its business.
FilePath PropertySets::LocalFile(const FilePath& currentFile) {
    if (!currentFile.DirectoryPart().HasPath()) return {};
    return {currentFile.DirectoryPart(), "NorvStudio.properties"};
}

FilePath PropertySets::DirectoryFile(const FilePath& currentFile) {
    constexpr char Name[] = "NorvStudioDirectory.properties";
    if (!currentFile.DirectoryPart().HasPath()) return {};
    const FilePath own(currentFile.DirectoryPart(), Name);
    for (FilePath directory = currentFile.DirectoryPart();;) {
        const FilePath path(directory, Name);
        if (path.Exists()) return path;
        const FilePath parent = directory.DirectoryPart();
        // For a file in C:\a\b the search goes through C:\a\b, C:\a and C:\. A parent that equals
        // its directory would otherwise keep the loop going for ever.
        if (directory.IsRootDirectory() || !parent.HasPath() || parent.SamePathAs(directory))
            return own;
        directory = parent;
    }
}
