/*
 * Checks how paths are taken apart, joined, created and searched, and how the program writes its
 * log, loads libraries and deals with Windows. Tests that need files use a temporary folder and
 * steer the code through the global settings textSettings, programInfo and programServices. Those
 * globals outlive a test, so the fixture sets them back at its end. Tests that change the
 * environment, the registry or the current folder undo that themselves.
 */
#include "base/paths.h"

#include <map>
#include <sstream>
#include <thread>

#include "base/libraries.h"
#include "base/log_file.h"
#include "base/platform.h"
#include "base/program_info.h"
#include "base/script_search.h"
#include "base/text_settings.h"
#include "base/windows_api.h"
#include "tests/unit/support/temporary_folder.h"

namespace {

// Clears the global settings after each test, so a path into a folder that is gone, or a lambda of
// one test, doesn't reach the next.
class Paths : public TemporaryFolder {
  protected:
    ~Paths() override {
        textSettings = {};
        programInfo = {};
        programServices = {};
    }
};

TEST_F(Paths, HaveParts) {
    struct Case {
        const char *path, *directory, *name, *base, *extension;
    };
    // The directory keeps its last separator, and a colon can be one. The base name ends at the
    // first dot after the directory, but the extension begins after the last dot of the whole
    // path, so "dir.old\name" has the extension "old\name".
    for (const Case& each :
         std::initializer_list<Case>{{"C:\\a\\b.c.dvq", "C:\\a\\", "b.c.dvq", "b", "dvq"},
                                     {"C:name.dvq", "C:", "name.dvq", "name", "dvq"},
                                     {"dir.old\\name", "dir.old\\", "name", "name", "old\\name"},
                                     {"C:\\a\\", "C:\\a\\", "", "", ""},
                                     {"name", "", "name", "name", ""},
                                     {nullptr, "", "", "", ""}}) {
        EXPECT_EQ(GetDirectoryPart(each.path), each.directory);
        EXPECT_EQ(GetFileNamePart(each.path), each.name);
        EXPECT_EQ(GetFileNamePart(each.path, true), each.base);
        EXPECT_EQ(GetFileExtension(each.path), each.extension);
        EXPECT_EQ(HasDirectoryPart(each.path), *each.directory != '\0');
    }
    EXPECT_EQ(JoinPath("C:\\a", "b"), "C:\\a\\b");
    EXPECT_EQ(JoinPath("C:\\a\\", "b"), "C:\\a\\b");
    // A missing directory counts as an empty one and still gets a separator.
    EXPECT_EQ(JoinPath(nullptr, "b"), "\\b");

    // The second byte of the character looks like a backslash.
    textSettings = {EncodingModes::DoubleByte, 1};
    // A search by single bytes would take 5C for a separator and return ".dvq".
    EXPECT_EQ(GetFileNamePart("C:\\\x83\x5C.dvq"), "\x83\x5C.dvq");
    // The path ends in the byte 5C but not in a separator, so one must still be added.
    EXPECT_EQ(JoinPath("C:\\\x83\x5C", "b"), "C:\\\x83\x5C\\b");
}

TEST_F(Paths, DirectoriesAreMadeAlongThePath) {
    // Both kinds of separator divide the levels, and none of the levels exists yet.
    std::string deep = Path("a\\b/c");
    CreateDirectoryPath(deep.c_str());
    EXPECT_TRUE(PathExists(deep.c_str()));
    EXPECT_FALSE(FileExists(deep.c_str()));
    EXPECT_FALSE(PathExists(nullptr));
    std::string longPath = Path("x");
    // Four rounds add 4 * 51 = 204 characters and four new levels.
    for (int i = 0; i < 4; ++i) longPath += "\\" + std::string(50, static_cast<char>('a' + i));
    CreateDirectoryPath(longPath.c_str());
    EXPECT_TRUE(PathExists(longPath.c_str()));
    EXPECT_EQ(CreateSharedDirectory(Path("shared\\v7").c_str()), 0);
    EXPECT_TRUE(PathExists(Path("shared\\v7").c_str()));
}

TEST_F(Paths, ScriptsAreFoundAlongDirectories) {
    CreateDirectoryPath(Path("one").c_str());
    CreateDirectoryPath(Path("two").c_str());
    Make(Path("two\\test.dvq"));
    Make(Path("two\\other.dvp"));
    Make(Path("one\\other.dvq"));
    // One directory ends in a separator and one doesn't; the search must cope with both.
    std::vector<std::string> directories{Path("one"), Path("two\\")};

    EXPECT_EQ(FindFileAlongPath("test", directories, "dvp, .dvq"), Path("two\\test.dvq"));
    // All extensions are tried in one directory before the next has its turn. So one\other.dvq
    // wins, although two\other.dvp has the extension that stands first.
    EXPECT_EQ(FindFileAlongPath("other", directories, "dvp,dvq"), Path("one\\other.dvq"));
    // A name that already has an extension is looked for as it is, even if the list lacks that
    // extension.
    EXPECT_EQ(FindFileAlongPath("other.dvp", directories, "dvq"), Path("two\\other.dvp"));
    EXPECT_EQ(FindFileAlongPath("test.txt", directories, "dvq"), "");
    EXPECT_EQ(FindFileAlongPath("two\\test", directories, "dvq"), "");
    // With a full path the directories don't matter, and only the extension is filled in.
    EXPECT_EQ(FindFileAlongPath(Path("two\\test").c_str(), directories, "dvq"),
              Path("two\\test.dvq"));
    EXPECT_EQ(FindFileAlongPath(nullptr, directories, "dvq"), "");
}

TEST_F(Paths, ProgramFilesAreFoundBesideTheEngineOrThroughTheEnvironment) {
    Make(Path("Lib.dll"));
    EXPECT_EQ(LocateProgramFile("Lib.dll"), "");
    // The variable is named after the file without its extension, and holds the path of the file
    // itself and not of its folder. The directory in the argument is ignored, as the next line
    // shows.
    SetEnvironmentVariableA("ZYM5_LIB", Path("Lib.dll").c_str());
    EXPECT_EQ(LocateProgramFile("C:\\gone\\Lib.dll"), Path("Lib.dll"));
    // Null removes the variable, so the next search can succeed only through the engine's
    // directory.
    SetEnvironmentVariableA("ZYM5_LIB", nullptr);
    programInfo.engineDirectory = Path("");
    EXPECT_EQ(LocateProgramFile("Lib.dll"), Path("Lib.dll"));
    EXPECT_EQ(FindFileInInstallDir("Lib.dll", "SysScripts"), "");
}

// Stands outside the tests so that the lambdas reach it without a capture. A test that uses it
// must clear it first.
std::string shown;

TEST_F(Paths, TheLogBeginsWithAHeadingAndGrows) {
    shown.clear();
    std::string path = Path("zym.log");
    programInfo.logFile = path;
    // Both services add to the same text, which shows what each receives and in which order.
    programServices.printToConsole =
        programServices.showNote = [](const char* text) { shown += text; };
    WriteLogLine("first", false, false);
    EXPECT_EQ(shown, "");
    WriteLogLine("second", true, true);
    // The first part has a heading and a line end, the second is the bare text.
    EXPECT_EQ(shown, "Dorvish: second\nsecond");

    std::string text = Read(path);
    EXPECT_TRUE(text.starts_with("Dorvish 7.0R1  LogFile   ")) << text;
    EXPECT_TRUE(text.ends_with("\n\r\nfirst\r\nsecond\r\n")) << text;
    // The folder doesn't exist, so the line is lost without an error and no file appears.
    programInfo.logFile = Path("none\\zym.log");
    WriteLogLine("third", false, false);
    EXPECT_EQ(Count(), 1u);
}

// None replaces the file that another has begun, and no line comes into the midst of one.
TEST_F(Paths, ManySessionsShareOneLog) {
    constexpr int Sessions = 8, Lines = 25;
    // Set before the threads start, since all of them read it.
    const std::string path = programInfo.logFile = Path("zym.log");
    std::vector<std::thread> sessions;
    for (int i = 0; i < Sessions; ++i)
        sessions.emplace_back([letter = static_cast<char>('a' + i)] {
            // Each line is 2000 times the same letter, so a line broken up by another session
            // would no longer match.
            for (int line = 0; line < Lines; ++line)
                WriteLogLine(std::string(2000, letter).c_str(), false, false);
        });
    for (std::thread& session : sessions) session.join();
    std::map<std::string, int> lines;
    std::istringstream text(Read(path));
    for (std::string line; std::getline(text, line);) ++lines[line];
    // getline takes away only the "\n", so the "\r" belongs to the key. A line that is missing
    // counts as 0.
    for (int i = 0; i < Sessions; ++i)
        EXPECT_EQ(lines[std::string(2000, static_cast<char>('a' + i)) + "\r"], Lines);
}

TEST(Platform, KnowsTheSystem) {
    EXPECT_GE(GetWindowsVersion().major, 6u);
    for (auto [major, minor, name] :
         std::initializer_list<std::tuple<uint32_t, uint32_t, const char*>>{
             {5, 1, "Windows XP"},
             {5, 2, "Windows Server 2000"},
             {6, 3, "Windows 8.1"},
             {6, 4, "Windows Unknown"},
             {10, 0, "Windows 10"}})
        EXPECT_STREQ(GetWindowsVersionName(major, minor), name);
    EXPECT_NE(GetSystemErrorText(ERROR_FILE_NOT_FOUND), "");
    // Windows shares its standard icons, so two loads give the same handle and can be compared.
    EXPECT_EQ(LoadStandardIconByName("warning"), LoadIconA(nullptr, IDI_WARNING));
    EXPECT_EQ(LoadStandardIconByName("other"), nullptr);
    EXPECT_EQ(CopyEnvironmentVariable("ZYM5_NOT_THERE"), "");
}

TEST_F(Paths, ReportsLibrariesThatDontLoad) {
    shown.clear();
    programServices.printToConsole = [](const char* text) { shown += text; };
    Make(Path("bad.dll"), "no library");
    EXPECT_EQ(LoadLibraryLogged(Path("none.dll").c_str()), nullptr);
    // A file that doesn't exist passes in silence; only one that is there and can't be loaded is
    // reported.
    EXPECT_EQ(shown, "");
    EXPECT_EQ(LoadLibraryLogged(Path("bad.dll").c_str()), nullptr);
    // 193 is the Windows error for a file that is no valid program or library.
    EXPECT_TRUE(shown.starts_with("IN PLTloadLibrary-Load Failure code=193  Msg=")) << shown;
}

TEST_F(Paths, ComponentsAreNotTakenFromTheCurrentFolder) {
    char program[MAX_PATH];
    GetModuleFileNameA(nullptr, program, sizeof program);
    // A copy of the running program is an image that Windows can load, so a null result later
    // can't come from a bad file.
    ASSERT_TRUE(CopyFileA(program, Path("planted.dll").c_str(), TRUE));
    const std::filesystem::path former = std::filesystem::current_path();
    std::filesystem::current_path(folder_);
    EXPECT_EQ(LoadComponent(L"planted.dll"), nullptr);
    EXPECT_EQ(LoadSystemLibrary(L"planted.dll"), nullptr);
    // The same folder is accepted once it is the engine's directory.
    programInfo.engineDirectory = Path("");
    HMODULE own = LoadComponent(L"planted.dll");
    EXPECT_NE(own, nullptr);
    // Must be unloaded, or the next call would get the loaded module without any search.
    FreeLibrary(own);
    // The counter-check: the plain Windows call does find the file in the current folder, so the
    // null results above mean something.
    HMODULE planted = LoadLibraryW(L"planted.dll");
    EXPECT_NE(planted, nullptr) << "Windows would not have taken it either";
    FreeLibrary(planted);
    // Windows doesn't delete a folder while it is the current one of a process.
    std::filesystem::current_path(former);
}

TEST(Platform, FindsTheMainWindowAgain) {
    auto make = [](const char* title, HWND parent) {
        return CreateWindowA("STATIC", title, parent ? WS_CHILD : WS_OVERLAPPED, 0, 0, 9, 9, parent,
                             nullptr, nullptr, nullptr);
    };
    HWND childless = make("Adobe FrameMaker", nullptr);
    // The title alone isn't enough: a window without a child is passed over.
    EXPECT_EQ(GetHostMainWindow(), nullptr);
    EXPECT_NE(RefindHostMainWindow(), nullptr);
    HWND first = make("Adobe FrameMaker (Structured) - [Book]", nullptr);
    // The child makes its parent acceptable; its own title is empty, so it can't be taken itself.
    make("", first);
    EXPECT_EQ(GetHostMainWindow(), first);
    DestroyWindow(first);
    // A window found earlier must not be returned once it is destroyed.
    EXPECT_EQ(GetHostMainWindow(), nullptr);
    DestroyWindow(childless);
}

TEST(Platform, KeepsWindowPlacements) {
    const char* key = "Software\\Norvane\\Zym\\6.0\\CoreTest";
    // Removes what an earlier run may have left, since the next read expects no key.
    RegDeleteKeyA(HKEY_CURRENT_USER, key);
    WindowPlacement placement{1, 2, 3, 4};
    EXPECT_EQ(ReadWindowPlacement("CoreTest", &placement), -2);
    EXPECT_EQ(ReadWindowPlacement(nullptr, &placement), -3);
    EXPECT_EQ(WriteWindowPlacement("CoreTest", {-10, 20, 300, 400}), 0);
    // With one value gone the read returns -1 but still fills in the others. The width keeps the 3
    // that it had before, because the failed reads above left the placement alone.
    RegDeleteKeyValueA(HKEY_CURRENT_USER, key, "Width");
    EXPECT_EQ(ReadWindowPlacement("CoreTest", &placement), -1);
    EXPECT_EQ(placement.left, -10);
    EXPECT_EQ(placement.width, 3);
    EXPECT_EQ(placement.height, 400);
    RegDeleteKeyA(HKEY_CURRENT_USER, key);
}

}  // namespace
