#include <gtest/gtest.h>

#include "base/encoded_text.h"
#include "base/file_path.h"
#include "base/whole_files.h"
#include "base/windows_api.h"
#include "base/windows_text.h"
#include "tests/unit/support/test_folder.h"

namespace {

class WholeFiles : public TestFolder {
  protected:
    std::string Written(int32_t encoding, const std::vector<std::string>& blocks) {
        FilePath path = Path("written");
        BomTextWriter writer;
        writer.SetEncoding(encoding);
        writer.SetFile(path.OpenStream("wb"));
        for (const std::string& block : blocks) EXPECT_TRUE(writer.Write(block));
        EXPECT_TRUE(writer.Close());
        return Stored("written");
    }
    static std::string Converted(std::string_view bytes, size_t blockSize, int32_t* encoding) {
        BomTextReader reader;
        std::string text;
        for (; !bytes.empty(); bytes.remove_prefix(std::min(blockSize, bytes.size()))) {
            text += reader.Convert(bytes.substr(0, blockSize));
        }
        text += reader.ConvertRest();
        *encoding = reader.DetectedEncoding();
        return text;
    }
};

TEST_F(WholeFiles, TellOfAFullDisk) {
    BomTextWriter writer;
    writer.SetFile(FilePath("Z:\\dev\\full").OpenStream("wb"));
    EXPECT_TRUE(writer.Write("text"));
    EXPECT_FALSE(writer.Close());
}

TEST_F(WholeFiles, AreNoDevices) {
    EXPECT_FALSE(FilePath("NUL").Exists());
    EXPECT_FALSE(WriteWholeFile("CON.txt", "text"));
}

TEST_F(WholeFiles, KeepTheirEncoding) {
    struct Case {
        std::string_view bytes, text;
        int32_t encoding;
    };
    using namespace std::string_view_literals;
    for (const Case& each : std::initializer_list<Case>{
             {"", "", 0},
             {"\xFF", "\xFF", 0},
             {"a\xC3", "a\xC3", 0},
             {"\xFF\xFE", "", 2},
             {"\xEF\xBB\xBF", "", 3},
             {"\xEF\xBB\xBF"
              "abc",
              "abc", 3},
             {"\xFF\xFE\xE9\0\r\0\n\0"sv, "\xC3\xA9\r\n", 2},
             {"\xFE\xFF\x20\xAC\xD8\x3D\xDE\0"sv, "\xE2\x82\xAC\xF0\x9F\x98\x80", 1},
             // Halves of a pair stay what they are.
             {"\xFF\xFE\0\xDC\x3D\xD8\x3D\xD8"sv, "\xED\xB0\x80\xED\xA0\xBD\xED\xA0\xBD", 2}}) {
        for (size_t block : {2, 3, 4, 100}) {
            if (block == 2 && each.encoding == 3) continue;  // the first block tells the encoding
            int32_t encoding = -1;
            std::string text = Converted(each.bytes, block, &encoding);
            EXPECT_EQ(text, each.text);
            EXPECT_EQ(encoding, each.encoding);
            size_t half = text.size() / 2;
            EXPECT_EQ(Written(encoding, {text.substr(0, half), text.substr(half)}), each.bytes);
        }
    }
    // Bytes that are no UTF-8 become characters of their own.
    EXPECT_EQ(Written(1, {"\xE9t\xE9"}), "\xFE\xFF\0\xE9\0t\0\xE9"sv);
    EXPECT_FALSE(BomTextWriter().Write("x"));
}

// The code page is 1252 here.
TEST_F(WholeFiles, MayBeOlderThanUtf8) {
    struct Case {
        std::string_view bytes, text;
        bool isOld = true;
    };
    for (const Case& each : std::initializer_list<Case>{
             {"K\xE4se", "K\u00E4se"},
             {"caf\xE9", "caf\u00E9"},
             // Pairs that look like UTF-8.
             {"\x84Spa\xDF\x93", "\u201ESpa\u00DF\u201C"},
             {"\xAB\xC3\xBB", "\u00AB\u00C3\u00BB"},
             {"gr\u00F6\u00DFe \u65E5", "gr\u00F6\u00DFe \u65E5", false},
             {"gr\xF6\xDF"
              "e \u00FCber",
              "gr\u00F6\u00DFe \u00FCber", false},
             // Some old letters in a newer text.
             {"\u2192 \u03A9 \u2192 \u03A9\n\xAB\xA0\xE9t\xE9\xA0\xBB",
              "\u2192 \u03A9 \u2192 \u03A9\n\u00AB\u00A0\u00E9t\u00E9\u00A0\u00BB", false},
             {"\u2192 \u03A9 \xFC", "\u2192 \u03A9 \u00FC", false},
             {"\u2192 \u03A9 \u2192\n\x84Spa\xDF\x93",
              "\u2192 \u03A9 \u2192\n\u201ESpa\u00DF\u201C", false},
             {"\u2192 \u2192\n20 \xB0, 5 \u03A9", "\u2192 \u2192\n20 \u00B0, 5 \u03A9", false},
             // A newer line, and a newer arrow, in an old text.
             {"K\xF6ln, T\xFCr, \xD6l\n\u2192 \u03A9",
              "K\u00F6ln, T\u00FCr, \u00D6l\n\u2192 \u03A9", false},
             {"T\xFCr, \xD6l \u2192", "T\u00FCr, \u00D6l \u2192", false}}) {
        EXPECT_EQ(ReadAsUtf8(each.bytes), each.text);
        EXPECT_EQ(InWindowsCodePage(each.text) == each.bytes, each.isOld) << each.text;
    }
    EXPECT_FALSE(InWindowsCodePage("\u65E5"));
    EXPECT_FALSE(InWindowsCodePage("\u00C3\u00A4"));  // would be read as one letter
    std::string all;
    for (int byte = 0; byte < 256; ++byte) all += static_cast<char>(byte);
    EXPECT_EQ(InWindowsCodePage(ReadAsUtf8(all)), all);
}

TEST_F(WholeFiles, PathsHaveParts) {
    struct Case {
        const char *path, *name, *stem, *extension, *directory;
        bool untitled;
    };
    for (const Case& each : std::initializer_list<Case>{
             {"C:\\dir\\file.tar.gz", "file.tar.gz", "file.tar", "gz", "C:\\dir", false},
             {"C:\\dir.d\\file", "file", "file", "", "C:\\dir.d", false},
             {"C:\\", "", "", "", "C:\\", true},
             {"C:\\a", "a", "a", "", "C:\\", false},
             {"a.txt", "a.txt", "a", "txt", "", true},
             {"", "", "", "", "", true}}) {
        FilePath path = each.path;
        EXPECT_EQ(path.NamePart().Text(), each.name);
        EXPECT_EQ(path.StemPart().Text(), each.stem);
        EXPECT_EQ(path.ExtensionPart().Text(), each.extension);
        EXPECT_EQ(path.DirectoryPart().Text(), each.directory);
        EXPECT_EQ(path.IsUntitled(), each.untitled);
    }
    EXPECT_EQ(FilePath("C:\\dir\\", "x").Text(), "C:\\dir\\x");
    EXPECT_EQ(FilePath("C:\\dir", "").Text(), "C:\\dir\\");
    EXPECT_EQ(FilePath("C:\\dir", "D:\\y").Text(), "D:\\y");
    EXPECT_EQ(FilePath("", "x").Text(), "x");

    FilePath path = "C:\\A\\B.DVQ";
    EXPECT_TRUE(path.SamePathAs("c:\\a\\b.dvq"));
    EXPECT_TRUE(path.MatchesPatterns("*.txt *.dvq"));
    EXPECT_TRUE(path.MatchesPatterns("C:\\a\\b.dvq"));
    EXPECT_FALSE(path.MatchesPatterns("*.DVQ  b.dvq"));
    EXPECT_FALSE(path.MatchesPatterns(""));
}

TEST_F(WholeFiles, PathsAskTheSystem) {
    FilePath file = Path("Long Name.dvq"), folder = Path("Folder");
    Store("Long Name.dvq", "12345");
    std::filesystem::create_directory(folder.Text());
    EXPECT_EQ(file.FileLength(), 5);
    EXPECT_GT(file.LastWriteTime(), 0);
    EXPECT_EQ(folder.FileLength(), -1);
    EXPECT_EQ(FilePath().LastWriteTime(), 0);
    char shortName[MAX_PATH];
    ASSERT_LT(GetShortPathNameA(file.AsText(), shortName, MAX_PATH), MAX_PATH);
    FilePath same = shortName;
    EXPECT_NE(same.NamePart().Text(), "Long Name.dvq");
    EXPECT_TRUE(same.SamePathAs(file));
    same.ToLongName();
    EXPECT_EQ(same.NamePart().Text(), "Long Name.dvq");

    FilePathList folders, files;
    FilePath(Path("")).ListDirectory(folders, files);
    ASSERT_EQ(folders.size(), 1u);
    EXPECT_TRUE(folders[0].SamePathAs(folder));
    ASSERT_EQ(files.size(), 1u);

    FilePath before = FilePath::WorkingDirectory();
    EXPECT_TRUE(folder.ChangeWorkingDirectory());
    EXPECT_TRUE(FilePath("../FOLDER/./x").SamePathAs(FilePath(folder, "X")));
    EXPECT_FALSE(FilePath("..\\x").SamePathAs(FilePath(folder, "x")));
    EXPECT_TRUE(before.ChangeWorkingDirectory());
    EXPECT_TRUE(file.Delete());
    EXPECT_FALSE(file.Exists());
}

TEST(SafeFile, LeavesTheOldTextWhenTheNewOneIsNotComplete) {
    const FilePath path = "safe_file.txt", neighbour = "safe_file.txt.1~";
    ASSERT_TRUE(WriteWholeFile(path, "old"));
    ASSERT_TRUE(WriteWholeFile(neighbour, "the user's"));
    {
        SafeFile safe(L"safe_file.txt");
        FILE* file = OpenStream(safe);
        ASSERT_TRUE(file);
        fputs("ne", file);
        fclose(file);
    }
    std::string text;
    EXPECT_TRUE(ReadWholeFile(path, text));
    EXPECT_EQ(text, "old");
    EXPECT_TRUE(WriteWholeFile(path, "new\r\n\r\nline"));
    EXPECT_EQ(ReadLines(path, 10), (std::vector<std::string>{"new", "line"}));
    EXPECT_TRUE(ReadWholeFile(neighbour, text));
    EXPECT_EQ(text, "the user's");
    EXPECT_TRUE(neighbour.Delete());
    FilePathList folders, files;
    FilePath(".").ListDirectory(folders, files);
    for (const FilePath& file : files) EXPECT_FALSE(file.Text().ends_with("~")) << file.Text();
    EXPECT_TRUE(path.Delete());
    EXPECT_FALSE(WriteWholeFile("no folder\\a.txt", ""));
}

}  // namespace
