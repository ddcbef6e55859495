// Operations on texts and numbers, in every kind of encoding.
#include <gtest/gtest.h>

#include <deque>

#include "base/text_search.h"
#include "base/text_settings.h"
#include "objects/services/text_services.h"
#include "values/value.h"

namespace {

class Texts : public testing::Test {
  protected:
    ~Texts() override { textSettings = before_; }
    static void Use(int32_t mode, int32_t index) { textSettings = {mode, index}; }

  private:
    const TextSettings before_ = textSettings;
};

struct Held {
    explicit Held(const char* text) : value(text) {}
    operator TextBlock&() const { return value.TextOf(); }
    const Value value;
};

std::string Part(const char* text, int32_t start, int32_t end, bool isStrict) {
    return std::string(SubString(Held(text), start, end, isStrict));
}

struct Given : FormatValues {
    std::deque<std::string> values;
    std::string Next() {
        if (values.empty()) return "0";
        std::string value = values.front();
        values.pop_front();
        hasFailed = value == "bad";
        return value;
    }
    int32_t TakeInteger() override { return std::atoi(Next().c_str()); }
    int32_t TakeCount() override { return TakeInteger(); }
    double TakeReal() override { return std::atof(Next().c_str()); }
    std::optional<std::string> TakeText() override {
        if (values.empty()) return std::nullopt;
        return Next();
    }
};

}  // namespace

TEST_F(Texts, AreCutAndFilledByCharacters) {
    struct Row {
        int32_t start, end;
        const char *free, *strict;
    };
    const Row rows[] = {{2, 4, "bcd", "bcd"}, {5, -1, "ef", ""},           {9, 9, "f", ""},
                        {4, 2, "", ""},       {0, 99, "abcdef", "abcdef"}, {1, 0, "", ""}};
    for (const Row& row : rows) {
        EXPECT_EQ(Part("abcdef", row.start, row.end, false), row.free);
        EXPECT_EQ(Part("abcdef", row.start, row.end, true), row.strict);
    }
    EXPECT_EQ(Part("", 1, 1, false), "");

    EXPECT_EQ(InsertString(Held("abc"), "X"), "Xabc");
    EXPECT_EQ(InsertString(Held("abc"), "X", 2), "aXbc");
    EXPECT_EQ(InsertString(Held("abc"), "X", 3), "abcX");
    EXPECT_EQ(InsertString(Held(""), "X", 3), "X");
    EXPECT_EQ(RemoveLeading("xyxabcxx", "yx"), "abcxx");
    EXPECT_EQ(RemoveTrailing("xxabcxx", "x"), "xxabc");
    EXPECT_EQ(RemoveTrailing("xx", "x"), "");
    EXPECT_EQ(RemoveChars("xxaxbcxx", "x"), "abc");
    EXPECT_EQ(ToStringList("a; b;;c;", ";,"), (std::vector<std::string>{"a", "b", "", "c"}));
    EXPECT_EQ(ToStringList("a;; ", ";"), (std::vector<std::string>{"a", "", ""}));
    EXPECT_EQ(ToStringList("a;b", ""), (std::vector<std::string>{"a;b"}));

    EXPECT_EQ(CompareStrings("abc", "ABC", false), 1);
    EXPECT_EQ(CompareStrings("abc", "ABC", true), 0);
    EXPECT_EQ(CompareStrings("abx", "aby", false, 2), 0);
    EXPECT_EQ(CompareStrings("a", "b", false, 0), 0);
}

// The second byte of the Japanese character is a backslash, that of the Chinese one a letter.
TEST_F(Texts, KeepCharactersWhole) {
    Use(EncodingModes::DoubleByte, 1);
    EXPECT_EQ(RemoveTrailing("a\x83\\", "\\"), "a\x83\\");
    EXPECT_EQ(ReverseString("a\x83\\b"), "b\x83\\a");
    EXPECT_EQ(ToStringList("\x83\\\\b", "\\"), (std::vector<std::string>{"\x83\\", "b"}));
    EXPECT_EQ(ReplaceInString("\x83\\\\\x83\\", "\\", "/", ReplaceMode::Last), "\x83\\/\x83\\");
    EXPECT_EQ(StringToCodes("A\x83\\"), (std::vector<int32_t>{65, 0x835C}));
    EXPECT_EQ(CodesToString({65, 0x835C}), "A\x83\\");
    Use(EncodingModes::Utf8, 5);
    EXPECT_EQ(Part("\xE2\x82\xAC\xCE\xB1z", 2, 3, true), "\xCE\xB1z");
    EXPECT_EQ(RemoveChars("\xE2\x82\xAC\xCE\xB1", "\xCE\xB1"), "\xE2\x82\xAC");
    EXPECT_EQ(CodesToString({0x20AC, 0x1F600}), "\xE2\x82\xAC\xF0\x9F\x98\x80");
    EXPECT_EQ(
        FindTextInString(Held("\xCE\xB1\xCE\xB2\xCE\x91"), "\xCE\xB1", 1, {.ignoresCase = true}),
        2);
    EXPECT_TRUE(IsValidUtf8("a\xE2\x82\xAC"));
    for (const char* text : {"\xE2\x82", "\xC0\x80", "\xED\xA0\x80", "\xFF"})
        EXPECT_FALSE(IsValidUtf8(text)) << text;
}

TEST_F(Texts, AreSearchedAndReplaced) {
    struct Row {
        const char *text, *pattern;
        int32_t start;
        SearchWay way;
        int32_t found;
    };
    using enum SearchWay::Place;
    const Row rows[] = {
        {"abcabc", "c", 0, {}, 2},
        {"abcabc", "c", 3, {}, 5},
        {"abcabc", "C", 0, {}, -1},
        {"abcabc", "", 0, {}, -1},
        {"abcabc", "B", 0, {.ignoresCase = true, .backward = true}, 4},
        {"cat concat cat", "cat", 1, {.wholeWord = true}, 11},
        {"abc", "ab", 0, {.place = Start}, 0},
        {"abc", "bc", 0, {.place = Start}, -1},
        {"abc", "bc", 1, {.place = End}, 1},
        {"abc", "Bc", 0, {.place = End}, -1},
        {"abc", "xabc", 0, {.place = End}, -1},
        {"a bc", "bc", 0, {.wholeWord = true, .place = End}, 2},
        {"abc", "ab", 0, {.wholeWord = true, .place = Start}, -1},
    };
    for (const Row& row : rows)
        EXPECT_EQ(FindTextInString(Held(row.text), row.pattern, row.start, row.way), row.found)
            << row.text << " " << row.pattern;

    EXPECT_EQ(ReplaceInString("aaa", "a", "aa", ReplaceMode::All), "aaaaaa");
    EXPECT_EQ(ReplaceInString("abab", "ab", "", ReplaceMode::First), "ab");
    EXPECT_EQ(ReplaceInString("abab!", "ab", "c", ReplaceMode::Last), "abc!");
    EXPECT_EQ(ReplaceInString("abab", "", "c", ReplaceMode::Last), "abab");
}

TEST_F(Texts, HoldNumbers) {
    EXPECT_EQ(RoundTo(2.5, 0), 3);
    EXPECT_EQ(RoundTo(-2.5, 0), -2);
    EXPECT_EQ(RoundTo(-0.4, 0), 0);
    EXPECT_EQ(RoundTo(1.23456789), 1.23457);
    EXPECT_EQ(RoundTo(1e14), 1e14);
    EXPECT_EQ(RoundTo(0.5, 25), 0.5);
    EXPECT_EQ(TruncateTo(-1.99, 1), -1.9);
    for (int cents = -20000; cents < 20000; ++cents) {
        EXPECT_EQ(TruncateTo(cents / 100.0, 2), cents / 100.0);
        EXPECT_EQ(RoundTo(cents / 100.0, 3), cents / 100.0);
        EXPECT_EQ(RoundTo((cents * 10 + 5) / 1000.0, 2), (cents + 1) / 100.0);
    }
    EXPECT_EQ(IntegerToString(255, 16), "FF");
    EXPECT_EQ(IntegerToString(5, 1), "101");
    EXPECT_EQ(IntegerToString(35, 99), "Z");
    EXPECT_EQ(IntegerToString(0), "0");
    struct Row {
        const char* text;
        int32_t radix, number;
    };
    const Row rows[] = {{"ff", 16, 255},
                        {"FFFFFFFF", 16, -1},
                        {"12x", 10, 12},
                        {"\t-12", 10, -12},
                        {"99999999999", 10, INT32_MAX},
                        {"-99999999999999999999", 10, INT32_MIN},
                        {"", 10, 0}};
    for (const Row& row : rows)
        EXPECT_EQ(StringToInteger(row.text, row.radix), row.number) << row.text;
}

TEST_F(Texts, AreMadeByFormats) {
    struct Row {
        const char* format;
        std::deque<std::string> values;
        const char* text;
    };
    const Row rows[] = {
        {"%d%%", {"50"}, "50%"},
        {"%c", {"65"}, "6"},
        {"%5.2f|%-3d|", {"2.5", "7"}, " 2.50|7  |"},
        {"a%", {}, "a"},
        {"%q%d", {"4"}, "4"},
        {"%ld", {"4"}, "d"},
        {"%*d|%*d", {"-5", "3", "3", "4"}, "3|  4"},
        {"%.*f", {"1", "2.25"}, "2.2"},
        {"%d %d", {"1"}, "1 0"},
        {"%s!", {}, "!"},
        {"%S%05d%+d%x", {"ab", "12", "3", "255"}, "ab00012+3ff"},
        {"%.2s", {"abc"}, "ab"},
        {"a%db%d", {"bad", "1"}, "a0"},
    };
    for (const Row& row : rows) {
        Given values;
        values.values = row.values;
        EXPECT_EQ(FormatValuesBy(row.format, values), row.text) << row.format;
    }
}
