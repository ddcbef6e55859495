/*
 * Checks the text streams over files and memory, and the functions that read and write whole
 * files. The main concern is saving: a new text is kept apart until the stream is closed and then
 * takes the place of the old file, so a failed or abandoned save changes nothing. Where the file
 * can't be replaced it is written into instead, and appending works in place from the start.
 * Several tests count the files in the folder to see that nothing is left over.
 */
#include "base/streams.h"

#include <atomic>
#include <thread>
#include <vector>

#include "base/text_files.h"
#include "base/text_settings.h"
#include "base/windows_api.h"
#include "tests/unit/support/temporary_folder.h"

namespace {

using Files = TemporaryFolder;

TEST_F(Files, ReadsLinesWithAnyEnd) {
    Make(Path("lines"), "ab\r\ncd\ref\n\nlast");
    FileInputTextStream file;
    EXPECT_TRUE(file.AtEnd());
    // With blocks of 3 bytes the first "\r\n" falls into two of them, and must still count as one
    // line end.
    ASSERT_EQ(file.Open(Path("lines").c_str(), 3), 0);
    for (const char* line : {"ab", "cd", "ef", "", "last"}) {
        EXPECT_FALSE(file.AtEnd());
        EXPECT_EQ(file.ReadLine(), line);
    }
    EXPECT_TRUE(file.AtEnd());
    // The end reads as 0, just like a zero byte, so only AtEnd can tell them apart.
    EXPECT_EQ(file.ReadByte(), 0);

    file.Rewind();
    EXPECT_FALSE(file.AtEnd());
    EXPECT_EQ(file.PeekByte(), 'a');
    // The lines before take 4 + 3 + 3 + 1 = 11 bytes with their ends, so "last" begins here.
    file.Seek(11);
    EXPECT_EQ(file.ReadLine(), "last");
    file.Seek(100);
    EXPECT_TRUE(file.AtEnd());
}

TEST_F(Files, ReportsWhatCannotBeOpened) {
    FileInputTextStream input;
    EXPECT_EQ(input.Open(Path("none").c_str(), 10), -2404);
    EXPECT_NE(input.SystemError(), 0u);
    EXPECT_EQ(input.Open(nullptr, 10), -2404);
    EXPECT_EQ(input.OpenUtf8(nullptr, 10), -2404);
    EXPECT_EQ(input.Open(folder_.string().c_str(), 10), -2404);
    // Windows itself would open this device; the stream takes only real files, and still reports a
    // system error.
    EXPECT_EQ(input.Open("NUL", 10), -2404);
    EXPECT_NE(input.SystemError(), 0u);

    FileOutputTextStream output;
    // Appending needs a file that already exists.
    EXPECT_EQ(output.Open(Path("none").c_str(), 10, true), -2404);
    EXPECT_EQ(output.Open(Path("none\\file").c_str(), 10, false), -2404);
    EXPECT_EQ(output.OpenUtf8(nullptr, 10, false), -2404);
    EXPECT_EQ(output.Open("NUL", 10, false), -2404);
    EXPECT_EQ(output.WriteString("x"), 0u);
    // None of the failed attempts has created anything.
    EXPECT_EQ(Count(), 0u);
}

TEST_F(Files, ReplacesAFileOnlyWhenItIsWhole) {
    std::string path = Path("book.txt");
    Make(path, "first text");
    {
        FileOutputTextStream file;
        ASSERT_EQ(file.Open(path.c_str(), 4, false), 0);
        file.WriteString("second");
        EXPECT_EQ(file.Flush(), 0);
        // Even after Flush the path still leads to the old text; the end of the scope closes the
        // stream and puts the new one there.
        EXPECT_EQ(Read(path), "first text");
    }
    EXPECT_EQ(Read(path), "second");

    // Writes half of each block and returns the smaller count, which the stream must take as a
    // failure.
    struct FullDisk : FileOutputTextStream {
        size_t WriteTarget(const void* bytes, size_t count) override {
            return FileOutputTextStream::WriteTarget(bytes, count / 2);
        }
    } full;
    ASSERT_EQ(full.Open(path.c_str(), 4, false), 0);
    // Ten characters don't fit into a block of 4, so the target is written to, and fails, before
    // Close.
    full.WriteString("third text");
    EXPECT_TRUE(full.HasFailed());
    EXPECT_EQ(full.WriteString("more"), 0u);
    EXPECT_EQ(full.Close(), -2402);
    // The failure is reported once; after that the stream is closed and there is nothing more to
    // do.
    EXPECT_EQ(full.Close(), 0);
    EXPECT_EQ(Read(path), "second");
    EXPECT_EQ(Count(), 1u);

    try {
        // Left by an exception, the stream drops its text, whereas the normal end of the scope
        // above saved it.
        FileOutputTextStream half;
        half.Open(path.c_str(), 4, false);
        half.WriteString("half");
        throw 1;
    } catch (int) {
    }
    EXPECT_EQ(Read(path), "second");

    // While somebody reads the old file.
    FileInputTextStream reader;
    // Stays open while the file is replaced, which must not stop the new text from arriving.
    ASSERT_EQ(reader.Open(path.c_str(), 2), 0);
    Make(path, "fourth");
    EXPECT_EQ(Read(path), "fourth");
    EXPECT_EQ(Count(), 1u);
}

// Whoever looks for it while it is replaced, or after the program was ended then, finds a whole
// one.
TEST_F(Files, AreThereWhileTheyAreReplaced) {
    const std::string path = Path("manual.txt");
    Make(path, "0");
    std::atomic<bool> done = false;
    // Needs no atomic, because only the witness changes it and it is read after the join.
    int missing = 0;
    std::thread witness([&] {
        while (!done) missing += GetFileAttributesA(path.c_str()) == INVALID_FILE_ATTRIBUTES;
    });
    for (int i = 1; i <= 20; ++i) Make(path, std::to_string(i));
    done = true;
    witness.join();
    EXPECT_EQ(missing, 0);
    EXPECT_EQ(Read(path), "20");
}

TEST_F(Files, ThatCantMakeWayAreWrittenInto) {
    const std::string path = Path("manual.txt");
    Make(path, "a longer old text");
    {
        // Doesn't share deletion, so Windows lets nobody rename or delete the file while this
        // handle is open. The new text is shorter than the old, whose rest must be cut off.
        const HANDLE viewer =
            CreateFileA(path.c_str(), GENERIC_READ, FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr,
                        OPEN_EXISTING, 0, nullptr);
        Make(path, "new");
        CloseHandle(viewer);
    }
    EXPECT_EQ(Read(path), "new");
    // Replacing the file would leave the second name with the old text, so a file with two names
    // is written into as well.
    ASSERT_TRUE(CreateHardLinkA(Path("second name.txt").c_str(), path.c_str(), nullptr));
    Make(path, "newer");
    EXPECT_EQ(Read(Path("second name.txt")), "newer");
    EXPECT_EQ(Count(), 2u);
}

TEST_F(Files, SeveralCanSaveTheSameOne) {
    const std::string path = Path("shared.txt");
    Make(path, "first");
    std::vector<std::thread> writers;
    std::atomic<int> failures = 0;
    for (char letter : {'a', 'b', 'c'})
        writers.emplace_back([&, letter] {
            // Each thread ends with 40 of its own letter. Whoever comes last, the file must hold
            // 40 equal letters, and a mixture or a shorter text fails.
            for (size_t size = 1; size <= 40; ++size)
                failures += WriteTextFile(std::string(size, letter), path.c_str()) != 0;
        });
    for (std::thread& writer : writers) writer.join();
    EXPECT_EQ(failures, 0);
    const std::string text = Read(path);
    EXPECT_EQ(text, std::string(40, text[0]));
    EXPECT_EQ(Count(), 1u);
}

TEST_F(Files, AppendsInPlace) {
    std::string path = Path("log.txt");
    Make(path, "one");
    FileOutputTextStream file;
    ASSERT_EQ(file.Open(path.c_str(), 100, true), 0);
    // The size counts the 3 bytes that were there before.
    EXPECT_EQ(file.TotalSize(), 3u);
    EXPECT_EQ(file.WriteNewline(), 2u);
    file.WriteString("two");
    EXPECT_EQ(file.Flush(), 0);
    // In contrast to replacing, Flush brings the text into the file while the stream is still
    // open.
    EXPECT_EQ(Read(path), "one\r\ntwo");
}

TEST_F(Files, TurnsLineEndsOfWholeTexts) {
    std::string path = Path("text");
    EXPECT_EQ(WriteTextFile("a\nb\rc\r\n", path.c_str()), 0);
    EXPECT_EQ(Read(path), "a\r\nb\r\nc\r\n");
    // The length is given because of the zero byte, and 9 leaves out the last "\r". So the text
    // ends with d, and 8 bytes remain once "\r\n" has become "\n".
    Make(path, std::string_view("a\r\nb\rc\n\0d\r", 9));
    EXPECT_EQ(ReadTextFile(path.c_str()), std::string("a\nb\nc\n\0d\n", 9).substr(0, 8));
    // These two bytes mark UTF-16, to which single-byte text can't be appended.
    Make(path, "\xFF\xFE");
    EXPECT_EQ(WriteTextFile("in another encoding", path.c_str(), true), -2402);
    EXPECT_EQ(WriteTextFile("", path.c_str()), 0);
    // An empty file gives an empty text, while a missing one below gives no value at all.
    EXPECT_EQ(ReadTextFile(path.c_str()), "");
    int32_t status = 0;
    EXPECT_FALSE(ReadTextFile(Path("none").c_str(), &status));
    EXPECT_EQ(status, -2404);
}

TEST_F(Files, TakesPathsInTheEnginesEncoding) {
    TextSettings old = textSettings;
    textSettings = {EncodingModes::Utf8, 5};
    std::string name = Path("") + "\xC3\xA9\xE6\x97\xA5";  // é and a Japanese character
    EXPECT_EQ(WriteTextFile("x", name.c_str()), 0);
    // Set back before the file is opened again, so OpenUtf8 has to work without the setting.
    textSettings = old;
    EXPECT_TRUE(std::filesystem::exists(folder_ / L"\u00E9\u65E5"));
    FileInputTextStream file;
    EXPECT_EQ(file.OpenUtf8(name.c_str(), 10), 0);
}

TEST(MemoryStreams, StayInTheirBlock) {
    MemBufInputTextStream input;
    ASSERT_EQ(input.Open("abc", 3, 2), 0);
    char bytes[10];
    EXPECT_EQ(input.ReadBlock(bytes, 10), 3u);
    EXPECT_TRUE(input.AtEnd());
    input.SetSource("defg", 4);
    EXPECT_EQ(input.ReadLine(), "defg");
    // A null source counts as empty, whatever length is given.
    EXPECT_EQ(input.Open(nullptr, 5, 2), 0);
    EXPECT_EQ(input.ReadByte(), 0);

    // The stream may use only the first 4 bytes; the last dash would show a write beyond them.
    char block[6] = "-----";
    MemBufOutputTextStream output;
    ASSERT_EQ(output.Open(block, 4, 3), 0);
    EXPECT_EQ(output.WriteString("abcd"), 4u);
    EXPECT_EQ(output.Flush(), 0);
    output.WriteString("e");
    // The letter too many can still wait in the buffer, so the failure is certain to show only
    // here.
    EXPECT_EQ(output.Close(), -2402);
    EXPECT_STREQ(block, "abcd-");
}

}  // namespace
