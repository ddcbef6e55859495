/*
 * Checks the text helpers: comparing and copying, the string and integer lists of the host,
 * multi-strings, numbers in any radix, lengths with units and the clipboard. Many of these
 * functions return memory that the caller must free, which List and HeapText do at the end of
 * their scope. The list functions build a new list from an old one, so one source can serve many
 * cases.
 */
#include "base/strings.h"

#include <gtest/gtest.h>

#include "base/clipboard.h"
#include "base/multi_strings.h"
#include "base/text_settings.h"
#include "base/utilities.h"

namespace {

// Frees a list at the end, and shows it as "a|b|".
struct List {
    List() = default;
    // Takes over the memory of the given list, so nobody else may free it.
    List(const HostStringList& list) : list(list) {}
    List(std::initializer_list<std::string> texts) : list(MakeHostStringList(texts)) {}
    // A copy would free the same memory a second time.
    List(const List&) = delete;
    ~List() { FreeHostStringList(&list); }

    std::string Text() const {
        std::string text;
        for (uint32_t i = 0; i < list.count; ++i) text.append(list.items[i]).append("|");
        return text;
    }
    HostStringList list{};
};

TEST(Strings, BearNull) {
    EXPECT_TRUE(StrEqual(nullptr, nullptr));
    EXPECT_FALSE(StrEqual(nullptr, ""));
    EXPECT_TRUE(StrEqualNoCase("Main", "mAIN"));
    EXPECT_TRUE(StrNEqual("abc", "abd", 2));
    EXPECT_TRUE(StrNEqual("ab", "ab", 5));
    EXPECT_FALSE(StrNEqual("ab", "abc", 5));
    // A negative count compares nothing, so the texts are equal.
    EXPECT_TRUE(StrNEqual("a", "b", -1));
    EXPECT_EQ(StrNCompare(nullptr, "a", 1), -1);
    // Null gives -1 on either side, so this is no order that a sort could rely on when null is
    // among the texts.
    EXPECT_EQ(StrNCompare("a", nullptr, 1), -1);
    // Bytes compare without a sign: E9 is 233 and comes after 97, the code of "a".
    EXPECT_GT(StrNCompare("\xE9", "a", 1), 0);
    // Positions count from 1 here, so the third character gives 3.
    EXPECT_EQ(StrFindAnyChar("abc", "xc"), 3);
    EXPECT_EQ(StrFindAnyChar("abc", "x"), -1);
    // The closing zero isn't found, unlike with strchr.
    EXPECT_EQ(StrFindChar("abc", '\0'), nullptr);
    EXPECT_EQ(StrDup(static_cast<const char*>(nullptr)), nullptr);
    char buffer[4];
    // The size includes the closing zero, which is written even when the text is cut.
    StrNCopy(buffer, "abcdef", sizeof buffer);
    EXPECT_STREQ(buffer, "abc");
}

TEST(HostLists, InsertAndDelete) {
    List two{"a", "c"};
    struct Case {
        const char* text;
        int32_t position;
        bool sorted;
        const char* wanted;
    };
    // A sorted insertion ignores the position, keeps duplicates and goes by bytes, so "B" comes
    // before "a". An unsorted one appends when the position is negative or beyond the end.
    for (const Case& each : std::initializer_list<Case>{{"b", 0, true, "a|b|c|"},
                                                        {"c", 0, true, "a|c|c|"},
                                                        {"B", 9, true, "B|a|c|"},
                                                        {"b", 1, false, "a|b|c|"},
                                                        {"b", 7, false, "a|c|b|"},
                                                        {"b", -1, false, "a|c|b|"}}) {
        List result;
        InsertStringInList(&result.list, &two.list, each.text, each.position, each.sorted);
        EXPECT_EQ(result.Text(), each.wanted);
    }
    // An index out of range gives an empty list and not a copy of the source.
    for (auto [index, wanted] : std::initializer_list<std::pair<int32_t, const char*>>{
             {0, "c|"}, {1, "a|"}, {2, ""}, {-1, ""}}) {
        List result;
        DeleteStringFromList(&result.list, &two.list, index);
        EXPECT_EQ(result.Text(), wanted);
    }
    List one{"a"}, none, inserted;
    DeleteStringFromList(&none.list, &one.list, 0);
    // A list that has lost its last item has no memory left, and still serves as a source below.
    EXPECT_EQ(none.list.items, nullptr);
    InsertStringInList(&inserted.list, &none.list, "b", 0, true);
    EXPECT_EQ(inserted.Text(), "b|");
    EXPECT_EQ(FindStringInList(&two.list, "c"), 1);
    EXPECT_EQ(FindStringInList(&two.list, "C"), -1);

    int32_t numbers[] = {-5, 3, 8};
    // This list points to an array on the stack and must not be freed; the other one gets memory
    // of its own.
    HostIntList ints{3, numbers}, more;
    InsertIntInList(&more, &ints, 4, 0, true);
    EXPECT_EQ(FindIntInList(&more, 4), 2);
    FreeHostIntList(&more);
}

TEST(HostLists, SplitAndJoin) {
    struct Case {
        const char* text;
        const char* separator;
        const char* wanted;
    };
    // A separator ends an item, so one at the very end adds no empty item, while "," alone gives
    // one. Blanks go only at the front of an item: "y " keeps its own. An empty separator leaves
    // the text whole.
    for (const Case& each : std::initializer_list<Case>{{"a,,b,", ",", "a||b|"},
                                                        {" x,  y ", ",", "x|y |"},
                                                        {"a::b", "::", "a|b|"},
                                                        {"a:b::", "::", "a:b|"},
                                                        {",", ",", "|"},
                                                        {"ab", "", "ab|"},
                                                        {"", ",", ""},
                                                        {nullptr, ",", ""}}) {
        List list;
        SplitDelimitedText(&list.list, each.text, each.separator, true);
        EXPECT_EQ(list.Text(), each.wanted);
    }
    List items{"x", "", "z"};
    HeapText joined(JoinHostStrings(&items.list, "--"));
    EXPECT_STREQ(joined.get(), "x----z");
    // A missing list joins to an empty text and not to null.
    joined.reset(JoinHostStrings(nullptr, "|"));
    EXPECT_STREQ(joined.get(), "");

    // A quote also ends the word before it, so a"b"c makes three words. An empty pair gives an
    // empty word, and a quote without its partner runs to the end of the line.
    for (auto [line, wanted] :
         std::initializer_list<std::pair<const char*, const char*>>{{"a \"b c\" d  ", "a|b c|d|"},
                                                                    {" \"\" x", "|x|"},
                                                                    {"a\"b\"c", "a|b|c|"},
                                                                    {"\"open end", "open end|"},
                                                                    {"  ", ""}})
        EXPECT_EQ(List(SplitCommandLine(line)).Text(), wanted) << line;
}

TEST(MultiStrings, AreReadNoFurtherThanTheirBlock) {
    using namespace std::string_view_literals;
    using Texts = std::vector<std::string>;
    // The literals end in sv to keep their zeros and exact lengths. An empty text ends the list
    // except at its very start, and the last block has no closing zeros, so only its length can
    // stop the reading.
    for (const auto& [block, wanted] :
         std::initializer_list<std::pair<std::wstring_view, Texts>>{{L"ab\0cd\0\0"sv, {"ab", "cd"}},
                                                                    {L"ab\0\0cd\0\0"sv, {"ab"}},
                                                                    {L"\0ab\0\0"sv, {"ab"}},
                                                                    {L"\0\0"sv, {}},
                                                                    {L""sv, {}},
                                                                    {L"ab\0cd"sv, {"ab", "cd"}}})
        EXPECT_EQ(SplitMultiStringW(block), wanted);
    // An empty text is left out, since it would end the list for a reader.
    EXPECT_EQ(JoinMultiStringW({"ab", "", "c"}), L"ab\0c\0\0"sv);
    EXPECT_EQ(JoinMultiStringW({}), L"\0"sv);
}

TEST(Utilities, Radix) {
    EXPECT_EQ(ParseIntInRadix(16, "ff"), 255u);
    // Reading stops at the first character that is no digit of the radix, as with the 2 of "102"
    // in radix 2.
    EXPECT_EQ(ParseIntInRadix(16, "1g"), 1u);
    EXPECT_EQ(ParseIntInRadix(2, "102"), 2u);
    EXPECT_EQ(ParseIntInRadix(16, "1FFFFFFFF"), 0xFFFFFFFF);
    EXPECT_EQ(FormatIntInRadix(2, 10), "1010");
    EXPECT_EQ(FormatIntInRadix(36, 35), "Z");
    EXPECT_EQ(FormatIntInRadix(16, 0), "0");
    // The lowest value has no positive counterpart in 64 signed bits, so its digits can't come
    // from a plain negation.
    EXPECT_EQ(FormatIntInRadix(16, INT64_MIN), "-8000000000000000");
    EXPECT_EQ(FormatIntInRadix(1, 5), "");
}

TEST(Utilities, Units) {
    uint32_t length = 9;
    // Factors are in 65536ths of a point. An inch has 72 points, which gives 72 * 65536 = 4718592,
    // and a millimetre 72 / 25.4 * 65536, cut to 185771.
    EXPECT_EQ(FindUnitSuffix("12.5mm", &length), 185771);
    EXPECT_EQ(length, 2u);
    EXPECT_EQ(FindUnitSuffix("3\""), 4718592);
    EXPECT_EQ(FindUnitSuffix("3 inch"), 4718592);
    EXPECT_EQ(FindUnitSuffix("12", &length), 0);
    // Without a unit the length is set to 0 and doesn't keep the 2 from before.
    EXPECT_EQ(length, 0u);
    EXPECT_EQ(LookupUnitFactor("Cicero"), 839724);
    // The whole name must match, not just its end.
    EXPECT_EQ(LookupUnitFactor("ero"), 0);
}

TEST(Utilities, MakeLengthsOfTexts) {
    // The number times the factor: 2 * 4718592 = 9437184. "margin" passes because it ends in "in",
    // and has no number, hence 0. 12000mm would exceed 32 bits and stays at the limit. The last
    // two rows pin down the arithmetic: their exact products are about 1857709.998 and 19660.8, so
    // neither plain rounding nor plain cutting gives both.
    const std::pair<const char*, HostMetric> lengths[] = {
        {"2in", 9437184},
        {"10pts", 655360},
        {"1.5cm", 2786569},
        {"3 mm", 557313},
        {"margin", 0},
        {"-0.5pica", -393216},
        {"12000mm", INT32_MAX},
        {"2in \r\n", 9437184},
        // As 10mm is written, and what scripts have always got.
        {"28.346405pts", 1857710},
        {"0.3pt", 19660}};
    HostMetric parsed;
    for (auto [text, metric] : lengths) {
        EXPECT_TRUE(ParseMetricWithUnit(text, &parsed)) << text;
        EXPECT_EQ(parsed, metric) << text;
    }
    parsed = 7;
    // A number without a unit is refused, and the result keeps its old value.
    EXPECT_FALSE(ParseMetricWithUnit("12", &parsed));
    EXPECT_EQ(parsed, 7);
}

TEST(Utilities, Texts) {
    EXPECT_EQ(TrimBlanks("  a b  "), "a b");
    EXPECT_EQ(TrimBlanks("   "), "");
    EXPECT_EQ(TrimBlanks(" a ", false), " a");
    std::string text = "a-b-c";
    // The new text contains the old one, so the search must go on behind what was put in, or it
    // would never end.
    ReplaceAllOccurrences(text, "-", "--");
    EXPECT_EQ(text, "a--b--c");
    // A single zero byte with its length given; taken as a C string it would be empty.
    ReplaceAllOccurrences(text, "--", std::string_view("", 1));
    EXPECT_EQ(text, std::string_view("a\0b\0c", 5));
}

TEST(Clipboard, KeepsText) {
    uint32_t error = 1;
    SetClipboardText("caf\xE9", nullptr);
    // An empty text is not put on the clipboard, so the earlier one is still there.
    SetClipboardText("", nullptr);
    EXPECT_STREQ(HeapText(GetClipboardText(nullptr, &error)).get(), "caf\xE9");
    // Format 1 is CF_TEXT, the plain text of Windows.
    EXPECT_STREQ(HeapText(GetClipboardFormatText(nullptr, 1)).get(), "caf\xE9");
    EXPECT_EQ(error, 0u);
    // The clipboard stays as it is; only the encoding of the result changes, from E9 to C3 A9.
    textSettings = {EncodingModes::Utf8, 5};
    EXPECT_STREQ(HeapText(GetClipboardText(nullptr)).get(), "caf\xC3\xA9");
    // No fixture sets this back, and later tests would otherwise run with UTF-8.
    textSettings = {};
    EXPECT_EQ(GetClipboardFormatText(nullptr, 0xC999), nullptr);
}

}  // namespace
