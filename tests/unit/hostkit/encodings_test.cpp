#include "hostkit/encodings.h"

#include <gtest/gtest.h>

using namespace std::string_literals;

TEST(HostEncodings, AreFoundByNameWithoutRegardToCase) {
    EXPECT_EQ(HostFindEncoding("frameroman"), 0);
    EXPECT_EQ(HostFindEncoding("Utf-8"), 5);
    EXPECT_EQ(HostFindEncoding("UTF"), -1);
}

TEST(HostEncodings, ConvertTexts) {
    struct Case {
        uint32_t from;
        std::string text;
        uint32_t to;
        std::string expected;
    };
    using namespace HostEncoding;
    const Case cases[] = {
        {FrameRoman, "caf\x8E", Ansi, "caf\xE9"},
        {Ansi, "caf\xE9", FrameRoman, "caf\x8E"},
        {FrameRoman, "\x8E\xF5", Utf8, "\xC3\xA9\xE2\x82\xAC"},
        {Utf8, "\xC3\xA9\xE2\x82\xAC", FrameRoman, "\x8E\xF5"},
        {Japanese, "\x83\x5C", Utf8, "\xE3\x82\xBD"},
        {Utf8, "\xEB\x8B\xA4", Korean, "\xB4\xD9"},
        {Utf8, "\xE4\xB8\xAD", TraditionalChinese, "\xA4\xA4"},
        {SimplifiedChinese, "\xD6\xD0", Utf8, "\xE4\xB8\xAD"},
        {Utf8, "a\xC3\xA9", Utf16, "a\0\xE9\0"s},
        {Utf16, "a\0\xE9\0"s, Utf8, "a\xC3\xA9"},
        {13, "caf\xE9", Utf8, "caf\xE9"},  // symbols, which have no code page
        {Utf8, "", Japanese, ""},
    };
    for (const Case& row : cases)
        EXPECT_EQ(HostConvertText(row.text, row.from, row.to), row.expected)
            << row.from << " to " << row.to;
}

TEST(HostEncodings, TellWhatBelongsToALetter) {
    EXPECT_EQ(FirstCharacterLength("\x83\\", 932), 2);
    EXPECT_EQ(FirstCharacterLength("\xD9\x31", 1361), 2);
    // Letters of another code page.
    EXPECT_EQ(FirstCharacterLength("\xE9'", 932), 1);
    EXPECT_EQ(FirstCharacterLength("\xE9\n", 949), 1);
    EXPECT_EQ(FirstCharacterLength("\xE9;", 936), 1);
}
