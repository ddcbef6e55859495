#include "vm/binding/texts.h"

#include <gtest/gtest.h>

#include "vm/values/names.h"

namespace {

TEST(VmTexts, PassBothWays) {
    const VmTextSettings ansi = {1252, false}, frameRoman = {1252, true};
    struct Case {
        const char* text;
        VmTextSettings settings;
        const char16_t* vmText;
        const char* back;
    };
    const Case cases[] = {
        {"a\tb\x11"
         "c\n",
         {},
         u"a\tb\u00A0c\n",
         "a\tb\xC2\xA0"
         "c\n"},
        {"\xC3\xA4\xF0\x9F\x98\x80", {}, u"\u00E4\U0001F600", "\xC3\xA4\xF0\x9F\x98\x80"},
        {"\xE4", ansi, u"\u00E4", "\xE4"},
        {"\x8A", frameRoman, u"\u00E4", "\x8A"},
        {"", {}, u"", ""},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(ToVmText(c.text, c.settings), c.vmText) << c.text;
        EXPECT_EQ(FromVmText(c.vmText, c.settings), c.back) << c.text;
    }
    EXPECT_EQ(FromVmText(u"a\u00A0b", frameRoman),
              "a\x11"
              "b");  // the host's hard space
}

TEST(VmNames, AreFoundOrUnknown) {
    using namespace KyxFm;
    EXPECT_STREQ(VmStatusName(2807), "InternalErrorMissingValue");
    EXPECT_STREQ(VmStatusName(2502), "Unknown");
    EXPECT_STREQ(AttributeTypeName(0), AttributeTypeName(1));
    EXPECT_STREQ(CharPropsFlagNameAt(-1), "Unknown");
    EXPECT_EQ(UnitFactorByName("cm"), 1857713);
    EXPECT_EQ(UnitFactorByName("cm "), 0);
    EXPECT_EQ(ScriptParamRow(6, "MakeVisible"), ScriptParamRow(1, "MakeVisible"));
    uint32_t found = 0;
    EXPECT_EQ(ExtraVConstantByName("okbutton", &found), 0);
    EXPECT_EQ(found, 1u);
}

}  // namespace
