#include "base/text_settings.h"
#include "engine/state/execution.h"
#include "hostkit/files.h"
#include "tests/unit/statements/script_run.h"
#include "tests/unit/support/test_folder.h"

namespace {

class TextFiles : public TestFolder {
  protected:
    static void SetUpTestSuite() {
        OfferEngineServices();
        RegisterHostStatements();
    }
    // FILE stands for a path in the test's folder.
    std::string Script(std::string text) const {
        for (size_t at; (at = text.find("FILE")) != std::string::npos;)
            text.replace(at, 4, "'" + Path("file.txt") + "'");
        return text;
    }
    RecordingHost host;
};

TEST_F(TextFiles, AreReadLineByLine) {
    Store("file.txt",
          "\xEF\xBB\xBF"
          "abcdefgh\r\n" +
              std::string(2000, 'x') + "\n\nend");
    ScriptRun script(Script(R"(
        Open TextFile File(FILE) NewVar(vF) BomVar(vBom);
        Read File(vF) NewVar(vShort) MaxLine(5);
        Read File(vF) NewVar(vLong);
        Read File(vF) NewVar(vEmpty);
        Read File(vF) NewVar(vEnd);
        vBefore = ErrorCode;
        Read File(vF) NewVar(vEnd);
        vAfter = ErrorCode;
        Read File(vF) Rewind;
        Read File(vF) NewVar(vFirst);)"));
    EXPECT_EQ(script.Number("vBom"), 1);
    EXPECT_EQ(script.Text("vShort"), "abcde");
    EXPECT_EQ(script.Text("vLong"), std::string(2000, 'x'));
    EXPECT_EQ(script.Text("vEmpty"), "");
    EXPECT_EQ(script.Text("vEnd"), "end");
    EXPECT_EQ(script.Number("vBefore"), 0);
    EXPECT_EQ(script.Number("vAfter"), 1);
    EXPECT_EQ(script.Text("vFirst"), "abcdefgh");
    EXPECT_EQ(host.shown, "");
}

// Texts would be added in another encoding.
TEST_F(TextFiles, InUtf16AreReadAndNotLengthened) {
    const Scoped utf8(textSettings, TextSettings{EncodingModes::Utf8, 5});
    for (const std::u16string mark : {u"\uFEFF", u"\uFFFE"}) {
        std::u16string text = u"GlobalVar g\u03A9(3);\r\n";
        if (mark == u"\uFFFE")
            for (char16_t& c : text) c = __builtin_bswap16(c);
        text = mark + text;
        const std::string bytes(reinterpret_cast<const char*>(text.data()), text.size() * 2);
        Store("file.txt", bytes);
        ScriptRun script(Script(R"(
            Open TextFile File(FILE) NewVar(vF) BomVar(vBom);
            Read File(vF) NewVar(vLine);
            Read File(vF) Rewind;
            Read File(vF) NewVar(vAgain);
            Run FILE;
            vRead = gΩ;
            Open TextFile File(FILE) IOType(Append) NewVar(vF);
            vOpened = ErrorCode;)"));
        EXPECT_EQ(script.Text("vLine"), "GlobalVar g\xCE\xA9(3);");
        EXPECT_EQ(script.Text("vAgain"), script.Text("vLine"));
        EXPECT_EQ(script.Number("vBom"), 1);
        EXPECT_EQ(script.Number("vRead"), 3);
        EXPECT_EQ(script.Number("vOpened"), -2402);
        EXPECT_EQ(Stored("file.txt"), bytes);
    }
}

TEST_F(TextFiles, CountTheCharactersOfALine) {
    const Scoped utf8(textSettings.EncodingMode, EncodingModes::Utf8);
    Store("file.txt", "\xC3\xA4\xE2\x82\xAC-\n\xC3\xA4\n");
    ScriptRun script(Script(R"(
        Open TextFile File(FILE) NewVar(vF);
        Read File(vF) NewVar(vCut) MaxLine(2);
        Read File(vF) NewVar(vWhole) MaxLine(2);)"));
    EXPECT_EQ(script.Text("vCut"), "\xC3\xA4\xE2\x82\xAC");
    EXPECT_EQ(script.Text("vWhole"), "\xC3\xA4");
}

TEST_F(TextFiles, AreWrittenAndContinued) {
    const std::pair<const char*, const char*> steps[] = {
        {"New TextFile File(FILE) NewVar(vF) Utf8Bom(1); Write File(vF) 'a' 'b';",
         "\xEF\xBB\xBF"
         "a\r\nb\r\n"},
        {"Open TextFile File(FILE) NewVar(vF) Type(WriteOnly) Utf8Bom(1); Write Object(vF) 'c';",
         "\xEF\xBB\xBF"
         "a\r\nb\r\nc\r\n"},
        {"New TextFile File(FILE) NewVar(vF) IOType(Append); Write File(vF) 'd';",
         "\xEF\xBB\xBF"
         "a\r\nb\r\nc\r\nd\r\n"},
        {"New TextFile File(FILE) NewVar(vF); Write File(vF) 'e'; Close TextFile Object(vF);",
         "e\r\n"},
        {"New TextFile File(FILE) NewVar(vF) Utf8Bom(1); Write File(vF) 'f';",
         "\xEF\xBB\xBF"
         "f\r\n"},
    };
    for (auto [text, bytes] : steps) {
        { ScriptRun script(Script(text)); }
        EXPECT_EQ(Stored("file.txt"), bytes) << text;
        EXPECT_EQ(host.shown, "") << text;
    }
}

// The texts of one statement go on when a file can't take them; the failure is told all the same.
TEST_F(TextFiles, TellWhatTheyCouldNotWrite) {
    HostFailNext(HostChannelCall::Write);
    ScriptRun script(Script("New TextFile File(FILE) NewVar(vF); Write File(vF) LogFile 'a';"));
    EXPECT_EQ(script.run.GetErrorCode(), -2402);
}

TEST_F(TextFiles, TellAtTheEndOfTheRunWhatTheyLost) {
    {
        ScriptRun script(Script("New TextFile File(FILE) NewVar(vF); Write File(vF) 'a';"));
        EXPECT_EQ(host.shown, "");
        HostFailNext(HostChannelCall::Close);
    }
    EXPECT_NE(host.shown.find("file.txt"), std::string::npos) << host.shown;
}

TEST_F(TextFiles, LeaveMistakesInErrorCode) {
    Store("file.txt", "text");
    const std::tuple<const char*, int32_t, const char*> cases[] = {
        {"Open TextFile File('missing.txt');", -2404, ""},
        {"Open TextFile File('missing.txt') Type(Append);", -2404, ""},
        {"Open TextFile File(FILE) IOType(Wrong);", -2003, "Invalid Option(IOType) Value(Wrong)"},
        {"Open TextFile Wrong(1);", -2003, "Invalid Option(Wrong)"},
        {"New TextFile File(FILE) IOType(ReadOnly);", -2004, "ReadOnly New file"},
        {"Read NewVar(v);", -2404, "Missing File"},
        {"Read File(77) NewVar(v);", -2511, "Invalid Data Type"},
        {"New TextFile File(FILE) NewVar(vF); Read File(vF) NewVar(v);", -2409, "Error during"},
        {"Open TextFile File(FILE) NewVar(vF); Write File(vF) 'x';", -2404, "Missing File"},
        {"Open TextFile File(FILE) NewVar(vF); Read File(vF) Wrong;", -2003, "Invalid Option"},
        {"Open TextFile File(FILE) NewVar(vF); Close Object(vF); Close Object(vF);", -2404, ""},
        {"Close Object('text');", -2004, "File Type"},
    };
    for (auto [text, code, shown] : cases) {
        host.shown.clear();
        ScriptRun script(Script(text));
        EXPECT_EQ(script.run.GetErrorCode(), code) << text;
        EXPECT_NE(host.shown.find(shown), std::string::npos) << text << "\n" << host.shown;
        if (!*shown) {
            EXPECT_EQ(host.shown, "") << text;
        }
    }
}

}  // namespace
