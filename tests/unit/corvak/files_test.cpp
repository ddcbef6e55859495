/*
 * Drives the library's EFILEINFO object against real files that a test first creates in its
 * folder. Setting FILENAME to a path with wildcards starts a search; the other properties then
 * describe the current match, GETNEXT moves on and REFRESH goes back to the start. FILEPRESENT
 * tells whether there is a current match.
 */
#include <algorithm>

#include "base/windows_api.h"
#include "tests/unit/corvak/fake_engine.h"
#include "tests/unit/support/test_folder.h"

using FilesTest = WithFolder<CorvakTest>;

TEST_F(FilesTest, TellsAboutAFile) {
    Store("A manual.fm.txt", "1234567890");
    SetFileAttributesA(Path("A manual.fm.txt").c_str(), FILE_ATTRIBUTE_READONLY);
    // The search ignores case, so `a man*.txt` finds the file, and FILENAME reads back as the name
    // on disk, not as the pattern.
    const Object file = New("EFILEINFO", {{"FILENAME", Path("a man*.txt")}});
    const NamedThings facts = {{"FILENAME", "A manual.fm.txt"},
                               {"FILEPRESENT", 1},
                               {"ISVALID", 1},
                               {"FILELENGTH", 10},
                               {"FILETITLE", "A manual.fm"},
                               {"FILEROOT", folder_.string()},
                               {"FILEPATH", Path("A manual.fm.txt")},
                               {"FILEURL", "file://" + Path("A manual.fm.txt")},
                               {"ISDOTS", 0},
                               {"ISREADONLY", 1},
                               {"ISDIRECTORY", 0}};
    for (const auto& [name, value] : facts) EXPECT_EQ(file[name.c_str()], value) << name;
    EXPECT_EQ(file.ToText(), "EFILEINFO{" + Path("A manual.fm.txt") + "}");
    EXPECT_EQ(file.Set("FILELENGTH", 1), -2523);
    EXPECT_EQ(file.Set("FILEPRESENT", 0), 0);
    EXPECT_EQ(file.Set("Nonsense", 0), -2527);

    // The single match is used up: GETNEXT gives 0 and FILENAME has no value, yet ISVALID stays 1.
    // REFRESH finds the file again by the pattern.
    EXPECT_EQ(file.Call("GETNEXT"), 0);
    EXPECT_EQ(file["FILEPRESENT"], 0);
    EXPECT_EQ(file["ISVALID"], 1);
    EXPECT_EQ(file["FILENAME"], Nothing());
    EXPECT_EQ(lastStatus, -2506);
    EXPECT_EQ(file["GetNext"], Routine{"GetNext"});
    EXPECT_EQ(file.Call("REFRESH"), 1);
    EXPECT_EQ(file["FILELENGTH"], 10);
    SetFileAttributesA(Path("A manual.fm.txt").c_str(), FILE_ATTRIBUTE_NORMAL);
}

TEST_F(FilesTest, KnowsTheLengthOfLargeFiles) {
    const HANDLE file = CreateFileA(Path("large").c_str(), GENERIC_WRITE, 0, nullptr, CREATE_NEW,
                                    FILE_ATTRIBUTE_NORMAL, nullptr);
    // 5,000,000,000 does not fit in 32 bits, so the length must come back as a double. `Thing`
    // compares the type too; the 10 above is an int32_t.
    const LARGE_INTEGER length{.QuadPart = 5'000'000'000};
    SetFilePointerEx(file, length, nullptr, FILE_BEGIN);
    SetEndOfFile(file);
    CloseHandle(file);
    EXPECT_EQ(New("EFILEINFO", {{"FILENAME", Path("large")}})["FILELENGTH"], 5e9);
}

TEST_F(FilesTest, WalksThroughAFolder) {
    for (const char* name : {"a.fm", "b.fm", "c.book"}) Store(name, name);
    const auto list = [&](const char* pattern) {
        Texts names;
        const Object file = New("EFILEINFO");
        file.Set("FILENAME", Path(pattern));
        for (; file["FILEPRESENT"] == 1; file.Call("GETNEXT"))
            names.push_back(file["FILENAME"].As<std::string>() + (file["ISDOTS"] == 1 ? "/" : ""));
        // The file system decides the order of the matches. `../` sorts before `./` because '.' is
        // less than '/'.
        std::sort(names.begin(), names.end());
        return names;
    };
    EXPECT_EQ(list("*"), (Texts{"../", "./", "a.fm", "b.fm", "c.book"}));
    EXPECT_EQ(list("*.fm"), (Texts{"a.fm", "b.fm"}));
    EXPECT_EQ(list("*.xml"), Texts());
}

TEST_F(FilesTest, KeepsUmlautsInEveryEncoding) {
    std::ofstream(folder_ / L"\u00DCbersicht.fm") << "x";
    fakeEngine.encoding = 16;
    // A small umlaut in the pattern finds the capital one. The expected text is split because
    // `\x9C` would otherwise take the following `be` as hex digits.
    EXPECT_EQ(New("EFILEINFO", {{"FILENAME", Path("\xC3\xBC*")}})["FILENAME"],
              "\xC3\x9C"
              "bersicht.fm");
    fakeEngine.encoding = 3;
    EXPECT_EQ(New("EFILEINFO", {{"FILENAME", Path("\xFC*")}})["FILENAME"],
              "\xDC"
              "bersicht.fm");
}
