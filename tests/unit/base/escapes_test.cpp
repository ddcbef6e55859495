#include "base/escapes.h"

#include <gtest/gtest.h>

TEST(Escapes, GoBothWays) {
    struct Case {
        std::string_view written, plain;
    };
    using namespace std::string_view_literals;
    for (const Case& each : std::initializer_list<Case>{{R"(\a\b\f\n\r\t\v)", "\a\b\f\n\r\t\v"},
                                                        {R"(a\\b\q)", "a\\bq"},
                                                        {R"(\101\0012\4001)", "A\0012\0001"sv},
                                                        {R"(\x41\x4g\xg)", "A\4g\0g"sv},
                                                        {"a\\", "a\0"sv}}) {
        std::string text(each.written);
        UnescapeText(text);
        EXPECT_EQ(text, each.plain) << each.written;
    }
    std::string expression = R"(\t\011\08)";
    UnescapeLowOctal(expression);
    EXPECT_EQ(expression, "\\t\t\\08");
    EXPECT_EQ(EscapeText("\t\\\x1b'\xc3", QuoteMarks::Escape), "\\t\\\\\\033\\'\xc3");
}
