/*
 * Checks that texts turn into numbers and back by fixed rules, whatever the locale of the program
 * is. Most tests run a table of inputs and wanted results through one function, so a new case is
 * one more row. The last test follows a string buffer through its states, from one that was never
 * written to one that was cleared.
 */
#include "base/numbers.h"

#include <gtest/gtest.h>

#include <clocale>
#include <cmath>
#include <limits>

#include "base/string_buffer.h"

namespace {

constexpr double Infinity = std::numeric_limits<double>::infinity();

TEST(Numbers, ReadsWhatStartsAText) {
    // Each text is read both ways. The integer stops at a point or an exponent, so "1e3" gives 1
    // and 1000.
    struct Case {
        const char* text;
        int32_t integer;
        double real;
    };
    // Reading skips leading blanks, takes one sign and stops at the first character that doesn't
    // fit: "0x10" is 0 because of the x, and "2,5" is 2. Integers out of range stay at the nearest
    // limit, while reals go to infinity or to zero.
    for (const Case& each : std::initializer_list<Case>{
             {nullptr, 0, 0},
             {"", 0, 0},
             {"12", 12, 12},
             {" \t-12.75pt", -12, -12.75},
             {"+.5", 0, 0.5},
             {"2.", 2, 2},
             {"1e3", 1, 1000},
             {"1d3", 1, 1},
             {"1e", 1, 1},
             {"0x10", 0, 0},
             {"inf", 0, 0},
             {"nan", 0, 0},
             {"--5", 0, 0},
             {"- 5", 0, 0},
             {"2,5", 2, 2},
             {"2147483648", 2147483647, 2147483648.0},
             {"-99999999999", -2147483647 - 1, -99999999999.0},
             {"1e999", 1, Infinity},
             {"-1e999", -1, -Infinity},
             {"1e-999", 1, 0},
             {"0.0001e-400", 0, 0},
             {"0.1", 0, 0.1},
             {"123456789012345678901234567890", 2147483647, 123456789012345678901234567890.0},
         }) {
        EXPECT_EQ(ParseInteger(each.text), each.integer) << each.text;
        EXPECT_EQ(ParseReal(each.text), each.real) << each.text;
    }
    EXPECT_EQ(ParseDecimalDigits("12ab"), 12u);
    EXPECT_EQ(ParseDecimalDigits("ab"), 0u);
    // Minus zero equals zero in a comparison, so its sign has to be asked for.
    EXPECT_TRUE(std::signbit(ParseReal("-0")));
}

TEST(Numbers, CutsRealsTowardZero) {
    constexpr int32_t lowest = std::numeric_limits<int32_t>::min();
    // The fraction goes before the range is checked, so 2147483647.5 still fits. What lies beyond
    // gives the nearest limit, and a value that is no number gives the lowest.
    for (auto [real, integer] : std::initializer_list<std::pair<double, int32_t>>{
             {2.9, 2},
             {-2.9, -2},
             {2147483647.5, 2147483647},
             {2147483648.0, 2147483647},
             {-2147483648.5, lowest},
             {1e300, 2147483647},
             {-Infinity, lowest},
             {std::nan(""), lowest},
         })
        EXPECT_EQ(RealToInteger(real), integer) << real;
}

TEST(Format, PrintsAsC) {
    struct Case {
        // A std::string keeps its length, so a zero byte left by "%c" would make the comparison
        // fail.
        std::string text;
        const char* wanted;
    };
    // Has a type, so that the null is passed as a text and prints as "(null)".
    const char* none = nullptr;
    // The arguments keep their own types: "%d" cuts 2.9 to 2, "%s" prints the number 7, and a
    // missing argument prints nothing. Exact halves go to the even digit, so 2.25 becomes 2.2 and
    // 0.0078125 becomes 0.007812. But -1.005 is stored a little nearer to zero, and so gives
    // -1.00.
    for (const Case& each : std::initializer_list<Case>{
             {FormatText("Error %ld-%s", -2404, "Missing File"), "Error -2404-Missing File"},
             {FormatText("100%% %s|%5s|%-5s|%.2s", none, "ab", "ab", "abc"),
              "100% (null)|   ab|ab   |ab"},
             {FormatText("%X %x %#x %#o %u", -1, uint8_t{200}, 255, 8, -1),
              "FFFFFFFF c8 0xff 010 4294967295"},
             {FormatText("%I64d %ld", INT64_MIN, INT64_MAX),
              "-9223372036854775808 9223372036854775807"},
             {FormatText("%+d % d %05d %-5d| %.3d %5.3d", 5, 5, -5, 5, 5, 5),
              "+5  5 -0005 5    | 005   005"},
             {FormatText("%*d|%-*d|%.*f", 4, 7, 4, 7, 1, 2.25), "   7|7   |2.2"},
             {FormatText("%c%c%c", 'a', 0, 'b'), "ab"},
             {FormatText("%f %f %.1f %.0f %08.2f", 2.5, 0.0078125, 0.25, 0.5, -1.005),
              "2.500000 0.007812 0.2 0 -0001.00"},
             {FormatText("%e %G %g %g", 12345.678, 1e-10, 100000.0, 1000000.0),
              "1.234568e+04 1E-10 100000 1e+06"},
             {FormatText("%#.0f %#g %#g %#.3o %#o", 3.0, 2.5, 0.0, 8, 0),
              "3. 2.50000 0.00000 010 0"},
             {FormatText("%f %5f %f", Infinity, -Infinity, std::nan("")), "inf  -inf nan"},
             {FormatText("%f", 1e22), "10000000000000000000000.000000"},
             {FormatText("%d %s"), " "},
             {FormatText("%"), ""},
             {FormatText("%d %s", 2.9, 7), "2 7"},
         })
        EXPECT_EQ(each.text, each.wanted);
}

TEST(Numbers, DontFollowTheLocale) {
    // Copied, because a later setlocale may overwrite the text that the pointer leads to.
    std::string old = std::setlocale(LC_ALL, nullptr);
    // In this locale the C library writes a comma for the decimal point.
    ASSERT_TRUE(std::setlocale(LC_ALL, "German"));
    EXPECT_EQ(ParseReal("2.5"), 2.5);
    EXPECT_EQ(FormatText("%f", 2.5), "2.500000");
    // The locale belongs to the whole process, so later tests would inherit it.
    std::setlocale(LC_ALL, old.c_str());
}

TEST(StringBuffer, TellsNothingFromEmpty) {
    EStrBuf text;
    text.AppendString("");
    text.AppendString(static_cast<const char*>(nullptr));
    // Appending nothing doesn't even begin a text, so Text stays null. After Clear, in contrast,
    // it is an empty text.
    text.AppendN("abc", 0);
    EXPECT_EQ(text.Text(), nullptr);
    EXPECT_STREQ(text.TextOrEmpty(), "");
    text.AppendN("abc", 2);
    // The count is only an upper limit; copying stops at the end of the text.
    text.AppendN("c", 5);
    text.AppendChar('d');
    text.AppendFormat("-%s", "e");
    EXPECT_STREQ(text.Text(), "abcd-e");
    text.Clear();
    EXPECT_STREQ(text.Text(), "");
}

}  // namespace
