#include <gtest/gtest.h>

#include "editor/tools/file_search.h"
#include "editor/tools/message_place.h"
#include "tests/unit/support/test_folder.h"

namespace {

TEST(Messages, TellTheirPlace) {
    struct Case {
        int32_t style;
        const char *text, *file;
        int32_t line, column = -1;
    };
    for (const Case& each : std::initializer_list<Case>{
             {1, "  File \"a b.py\", line 3, in x", "a b.py", 2},
             {1, "  File \"a.py", "", -1},
             {2, "\tC:\\src\\a.c:15: warning", "C:\\src\\a.c", 14},
             {2, "a.c: warning", "", -1},
             {3, "  a.cpp(27) : error", "a.cpp", 26},
             {3, "C:\\Program Files (x86)\\a (2)\\b.cpp(27,4): error",
              "C:\\Program Files (x86)\\a (2)\\b.cpp", 26},
             {0, "C:\\Manual (2)\\a.dvq:27:text", "C:\\Manual (2)\\a.dvq", 26},
             {0, "C:\\Manual (2)\\a.dvq 12:30", "", -1},
             {3, "(27) : error", "", 26},
             {4, "a.c:15: x", "", -1},
             {5, "Warning W8004  C:\\a b.cpp 12: x", "C:\\a b.cpp", 11},
             {6, "died at a.pl line 3.", "a.pl", 2},
             {6, "died at  line 3.", "", -1},
             {7, "  at X() in C:\\a.cs:line 3", "C:\\a.cs", 2},
             {7, "error at line 3 of file 'a.lua'", "a.lua", 2},
             {8, "error at line 3 of file \"a.lua\"", "", 2},
             {9, "name\tsrc\\a.c\t/^int name/", "src\\a.c", 0},
             {13, "+++ a.c\t2020-01-01", "a.c", 0},
             {14, "Error in a.php on line 3", "a.php", 2},
             {15, "Line 3, file demo.f", "demo.f", 2},
             {16, "Error 71 at (17:a.f90) : x", "a.f90", 16},
             {17, "fortcom: Error: a.f90, line 12: x", "a.f90", 11},
             {17, "fortcom: Error: a.f90, line 12", "", -1},
             {18, "f90: ERROR, File = a.f90, Line = 3, Column = 1", "a.f90", 2},
             {19, "line 5 column 3 - Warning: x", "", 4, 2},
             {20, "\tat a.b(a.java:3)", "a.java", 2},
             {0, "Zym: x VLine(1) on command (Set) At Line(12) in File(C:\\s (1)\\a.dvq)\r\n",
              "C:\\s (1)\\a.dvq", 11},
             {0, "Zym: HasFile(x) counts as false At Line(12) in File(C:\\a.dvq)", "C:\\a.dvq", 11},
             {5, "Error At Line(12) in File(C:\\a.dvq\r\n", "C:\\a.dvq", 11},
             {2, "a.dvq:27:Read File(vIn) MaxLine(3);", "a.dvq", 26},
             {2, "C:\\log.txt:27:Zym: x At Line(3) in File(a.dvq)", "C:\\log.txt", 26},
             {0, "Hello (5)", "", -1},
             {22, "a.c:15: x", "", -1}}) {
        MessagePlace place = DecodeMessageLine(each.text, each.style);
        EXPECT_EQ(place.file, each.file) << each.text;
        EXPECT_EQ(place.line, each.line) << each.text;
        EXPECT_EQ(place.column, each.column) << each.text;
    }
    EXPECT_TRUE(IsMessageStyle(0));
    EXPECT_FALSE(IsMessageStyle(10));
    EXPECT_FALSE(IsMessageStyle(22));
}

class FileSearches : public TestFolder {
  protected:
    // The lines found, without the folder's name.
    std::string Search(const char* text, uint32_t flags = 0, const char* types = "*.dvq *.txt",
                       uint32_t codePage = 1252) {
        std::string found, folder = Path("");
        const FileSearch search{.text = text,
                                .codePage = codePage,
                                .fileTypes = types,
                                .flags = flags,
                                .found = [&found](const std::string& lines) { found += lines; }};
        SearchDirectory(search, folder);
        for (size_t at; (at = found.find(folder)) != std::string::npos;) {
            found.erase(at, folder.size());
        }
        return found;
    }
};

TEST_F(FileSearches, FindAccentedTextsInEveryEncoding) {
    Store("a.txt", "B\xFCro\nB\xC3\xBCro\nBuro\ncaf\xE9");
    EXPECT_EQ(Search("b\xC3\xBCro"), "a.txt:1:B\xFCro\na.txt:2:B\xC3\xBCro\n");
    EXPECT_EQ(Search("\xC3\xA9"), "a.txt:4:caf\xE9\n");
    EXPECT_EQ(Search("\xC3\x89"), "a.txt:4:caf\xE9\n");
    EXPECT_EQ(Search("\xC3\x89", 0, "*.txt", 65001), "a.txt:4:caf\xE9\n");
    // The second byte of a letter can be an A.
    Store("b.txt", "\x83\x41\n\x83\x41 A");
    EXPECT_EQ(Search("a", 0, "*b.txt", 932), "b.txt:2:\x83\x41 A\n");
    EXPECT_EQ(Search("\xE3\x82\xA2", 0, "*b.txt", 932), "b.txt:1:\x83\x41\nb.txt:2:\x83\x41 A\n");
}

TEST_F(FileSearches, FindLines) {
    using namespace std::string_view_literals;
    Store("a.dvq", "x abc y\r\n\r\nABC\rabcd\n_abc\nend abc");
    Store("b.txt", std::string("abc\0", 4));
    Store("c.ini", "abc");
    Store("d.txt",
          std::string(70000, '\n') + std::string(999, 'x') + "\n" + std::string(1000, 'x') + "abc");
    Store(".git/e.txt", "abc");
    Store("sub/f.TXT", "abc");
    EXPECT_EQ(Search("abc"),
              "a.dvq:1:x abc y\na.dvq:3:ABC\na.dvq:4:abcd\na.dvq:5:_abc\na.dvq:6:end "
              "abc\nsub\\f.TXT:1:abc\n");
    EXPECT_EQ(Search("ABC", SearchFlag::WholeWord, "*.dvq"),
              "a.dvq:1:x abc y\na.dvq:3:ABC\na.dvq:6:end abc\n");
    EXPECT_EQ(Search("ABC", SearchFlag::MatchCase), "a.dvq:3:ABC\n");
    EXPECT_EQ(Search("abc", SearchFlag::DotDirectories | SearchFlag::BinaryFiles, "*.txt"),
              "b.txt:1:abc\0\n.git\\e.txt:1:abc\nsub\\f.TXT:1:abc\n"sv);
    EXPECT_EQ(Search("xx", 0, "*d.txt").substr(0, 12), "d.txt:70001:");
    EXPECT_EQ(Search("", SearchFlag::WholeWord), "");
    EXPECT_EQ(Search("abc", 0, "*.DVQ"), "");
}

TEST_F(FileSearches, TellWholePaths) {
    Store("a.txt", "abc");
    std::filesystem::current_path(folder_);
    std::string found;
    const FileSearch search{.text = "abc",
                            .fileTypes = "*.txt",
                            .found = [&found](const std::string& lines) { found += lines; }};
    for (const std::string& folder : {std::string(), std::string("."), folder_.generic_string()})
        SearchDirectory(search, folder);
    std::filesystem::current_path(folder_.parent_path());
    const std::string line = Path("a.txt") + ":1:abc\n";
    EXPECT_EQ(found, line + line + line);
}

}  // namespace
