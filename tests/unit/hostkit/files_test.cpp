#include "hostkit/files.h"

#include "hostkit/encodings.h"
#include "tests/unit/support/test_folder.h"

namespace {

class HostFiles : public TestFolder {
  protected:
    HostFiles() { HostSetFileNameEncoding(HostEncoding::Utf8); }
    ~HostFiles() override { HostSetFileNameEncoding(HostEncoding::FrameRoman); }

    HostOwned<HostFilePath> File(const char* name) { return HostPathFromText(Path(name).c_str()); }

    void Write(const char* name, const char* mode, std::string_view text) {
        HostChannel* channel = HostOpenChannel(File(name).get(), mode);
        ASSERT_TRUE(channel);
        EXPECT_EQ(HostWriteChannel(channel, text.data(), text.size()), text.size());
        EXPECT_TRUE(HostCloseChannel(channel));
    }
};

}  // namespace

TEST_F(HostFiles, ChannelsMoveBytesAsTheyAre) {
    Write("a.txt", "w", "one\r\ntwo\n");
    Write("a.txt", "a+", "\x1A three");
    EXPECT_EQ(Stored("a.txt"), "one\r\ntwo\n\x1A three");
    Write("a.txt", "w+", "new");
    EXPECT_EQ(Stored("a.txt"), "new");

    HostChannel* channel = HostOpenChannel(File("a.txt").get(), "r");
    char bytes[10];
    EXPECT_EQ(HostReadChannel(channel, bytes, sizeof bytes), 3u);
    HostCloseChannel(channel);
    EXPECT_FALSE(HostOpenChannel(File("missing").get(), "r"));
    EXPECT_FALSE(HostOpenChannel(nullptr, "w"));
}

TEST_F(HostFiles, AFullDiskCanBePlayed) {
    HostChannel* channel = HostOpenChannel(File("a.txt").get(), "w");
    HostFailNext(HostChannelCall::Write);
    EXPECT_EQ(HostWriteChannel(channel, "text", 4), 0u);
    EXPECT_EQ(HostWriteChannel(channel, "text", 4), 4u);
    HostFailNext(HostChannelCall::Flush);
    EXPECT_FALSE(HostFlushChannel(channel));
    HostFailNext(HostChannelCall::Close);
    EXPECT_FALSE(HostCloseChannel(channel));

    // A real one, which takes nothing.
    channel = HostOpenChannel(HostPathFromText("Z:\\dev\\full").get(), "w");
    ASSERT_TRUE(channel);
    EXPECT_EQ(HostWriteChannel(channel, "text", 4), 4u);
    EXPECT_FALSE(HostCloseChannel(channel));
}

TEST_F(HostFiles, DevicesAreNoFiles) {
    for (const char* name :
         {"COM1", "con", "C:\\NUL", "CON.txt", "lpt1:", "nul .txt ", "\\\\.\\COM1"})
        for (const char* mode : {"r", "w", "a"})
            EXPECT_FALSE(HostOpenChannel(HostPathFromText(name).get(), mode)) << name;
    // By another name.
    EXPECT_FALSE(HostOpenChannel(HostPathFromText("Z:\\dev\\zero").get(), "r"));
}

TEST_F(HostFiles, AFolderListsItsEntriesByName) {
    for (const char* name : {"b", "a", "C"}) Write(name, "w", "");
    std::filesystem::create_directory(folder_ / L"\u00E9t\u00E9");

    std::string names;
    HostFolder* folder = HostOpenFolder(HostPathFromText(folder_.string().c_str()).get());
    ASSERT_TRUE(folder);
    while (auto entry = HostNextEntry(folder))
        names += HostTextFromPath(entry.get()).get() + folder_.string().size();
    HostCloseFolder(folder);
    EXPECT_EQ(names, "\\a\\b\\C\\\u00E9t\u00E9");
    EXPECT_FALSE(HostOpenFolder(File("a").get()));
    EXPECT_FALSE(HostOpenFolder(File("missing").get()));
}

TEST_F(HostFiles, OnlyFilesAndEmptyFoldersAreDeleted) {
    std::filesystem::create_directory(folder_ / "full");
    Write("full\\file", "w", "");
    EXPECT_FALSE(HostDeleteFile(File("full").get()));
    EXPECT_TRUE(HostDeleteFile(File("full\\file").get()));
    EXPECT_TRUE(HostDeleteFile(File("full").get()));
    EXPECT_FALSE(HostFileExists(File("full").get()));
    EXPECT_FALSE(HostDeleteFile(File("full").get()));
}

TEST_F(HostFiles, PathsAreInTheChosenEncoding) {
    HostSetFileNameEncoding(HostEncoding::FrameRoman);
    Write("caf\x8E", "w", "");
    EXPECT_TRUE(std::filesystem::exists(folder_ / L"caf\u00E9"));
    EXPECT_FALSE(HostPathFromText(nullptr));
    EXPECT_FALSE(HostPathFromText(""));
}
