#include "tests/unit/corvak/fake_engine.h"

using DatesTest = CorvakTest;

TEST_F(DatesTest, ReadsDates) {
    const struct {
        Thing value;
        Thing text;  // YYYYMMDDHHMMSS
    } cases[] = {
        {"20240229", "20240229000000"},
        {"202402291", "20240229100000"},  // a ninth digit stands for tens of hours
        {"2024022923595999", "20240229235959"},
        {"20230229", "-001-1-1-1-1-1"},
        {"00990101", "-001-1-1-1-1-1"},
        {"01000101", "01000101000000"},
        {"99991231235959", "99991231235959"},
        {"SystemTime:133500000000000000", "20240117212000"},
        {"SYSTEMTIME:12x", "-001-1-1-1-1-1"},
        {"2024-02-29 13:14:15", "20240229131415"},
        {"no date", "-001-1-1-1-1-1"},
        {"", "-001-1-1-1-1-1"},
        {2024, "-001-1-1-1-1-1"},
    };
    for (const auto& [value, text] : cases)
        EXPECT_EQ(New("eDateTime", {{"VALUE", value}})["Value"], text) << value;
}
