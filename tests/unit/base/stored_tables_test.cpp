// Tables and values that are kept as bytes.
#include "base/interchange.h"
#include "base/string_code_table.h"
#include "tests/unit/support/temporary_folder.h"

namespace {

using Files = TemporaryFolder;

TEST_F(Files, KeepTablesOfTexts) {
    StringCodeTable table(2, 1);
    const std::string path = Path("table");
    bool isDuplicate = false;
    // The code of each text is its length, so "abc" must give 3 later. Many of them share a
    // beginning, and "ab" is left out although longer texts begin with it.
    for (const char* text : {"abc", "abd", "b", "a", "aa"})
        EXPECT_EQ(table.Insert(text, static_cast<uint32_t>(strlen(text)), &isDuplicate), 1);
    EXPECT_FALSE(isDuplicate);
    // Case doesn't count, so this is "abc" again. The old code stays: the lookups below give 3 and
    // not 9.
    table.Insert("ABC", 9, &isDuplicate);
    EXPECT_TRUE(isDuplicate);
    EXPECT_EQ(table.Insert("", 1), 0);
    // 65536 is one more than 16 bits can count; such a text is refused just as an empty one is.
    EXPECT_EQ(table.Insert(std::string(65536, 'x'), 1), 0);

    EXPECT_EQ(table.Save(""), -2);
    EXPECT_EQ(table.Save(Path("none\\table").c_str()), -1);
    ASSERT_EQ(table.Save(path.c_str()), 0);
    StringCodeTable loaded;
    ASSERT_EQ(loaded.Load(path.c_str()), 0);
    uint32_t code = 5;
    for (const StringCodeTable* each : {&table, &loaded}) {
        EXPECT_TRUE(each->Lookup("abC", &code));
        EXPECT_EQ(code, 3u);
        EXPECT_FALSE(each->Lookup("ab", &code));
        // A failed lookup sets the code to 0 and doesn't leave the 3 from before.
        EXPECT_EQ(code, 0u);
    }

    // A file that somebody has changed is refused or read, but never followed astray.
    const std::string bytes = Read(path);
    // Raises one byte in each round. Either answer of Load is fine, so nothing is expected here
    // but that the lookup comes to an end within the table.
    for (size_t at = 0; at < bytes.size(); ++at) {
        std::string changed = bytes;
        changed[at] = static_cast<char>(changed[at] + 1);
        Make(path, changed);
        if (loaded.Load(path.c_str()) == 0) loaded.Lookup("abcabcabc", &code);
    }
    // The codes tell apart a file that ends too early (-4), one too short for its beginning (-2),
    // one that begins wrongly (-3) and one that isn't there (-1).
    Make(path, bytes.substr(0, bytes.size() - 1));
    EXPECT_EQ(loaded.Load(path.c_str()), -4);
    Make(path, "TTH");
    EXPECT_EQ(loaded.Load(path.c_str()), -2);
    Make(path, "ttH" + bytes.substr(3));
    EXPECT_EQ(loaded.Load(path.c_str()), -3);
    EXPECT_EQ(loaded.Load(Path("none").c_str()), -1);
    table.Clear();
    EXPECT_FALSE(table.Lookup("abc", &code));
}

TEST(Interchange, GivesBackWhatWasPut) {
    FmExpBuildInterChgT bytes(10, 10);
    bytes.PutWords(13, {1, 2, 3, 4, -5});
    bytes.PutByteAndWord(200, -1);
    bytes.PutBoolean(true);
    bytes.PutFloat(0.5f);
    bytes.PutDouble(0.25);
    bytes.PutText(19, nullptr);
    bytes.PutText(20, "true");
    bytes.PutText(21, "-12");
    bytes.PutText(23, "1.5");
    // One row for each value put in above, in the same order; of the five words only the first is
    // compared.
    struct Row {
        int32_t type, word;
        double real;
        const char* text;
    };
    const FmRetrieveInterChgT reader(bytes.Bytes());
    InterchangeValue value;
    // PutText recognises what a text holds: "true" comes back as type 6 with the word 1, "-12" as
    // type 7 and "1.5" as type 15, each along with its text. A null text comes back empty.
    for (const Row& row : {Row{13, 1, 0, ""}, Row{1, 200, 0, ""}, Row{6, 1, 0, ""},
                           Row{14, 0, 0.5, ""}, Row{15, 0, 0.25, ""}, Row{19, 0, 0, ""},
                           Row{6, 1, 0, "true"}, Row{7, -12, 0, "-12"}, Row{15, 0, 1.5, "1.5"}}) {
        // Each read begins where the last one ended, so a wrong length in one value spoils all
        // that follow.
        ASSERT_EQ(reader.Read(value.next, &value), 0);
        EXPECT_EQ(value.type, row.type);
        EXPECT_EQ(value.words[0], row.word);
        EXPECT_EQ(value.real, row.real);
        EXPECT_EQ(value.text, row.text);
    }
    EXPECT_EQ(reader.Read(value.next, &value), 2);
    // The four FF bytes announce far more than the two characters that follow.
    EXPECT_EQ(FmRetrieveInterChgT("\x13\xFF\xFF\xFF\xFFxy").Read(0, &value), 2);

    // A value with one word takes 5 bytes. The second would need 10, more than the 6 allowed, and
    // is refused without leaving a part behind.
    FmExpBuildInterChgT small(6, 0);
    EXPECT_EQ(small.PutWords(5, {1}), 0);
    EXPECT_EQ(small.PutWords(5, {1}), 2);
    EXPECT_EQ(small.Bytes().size(), 5u);
}

}  // namespace
