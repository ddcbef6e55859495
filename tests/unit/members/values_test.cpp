// Members and elements of values that need no document.
#include "tests/unit/members/member_fixture.h"

namespace {

struct Case {
    const char* expression;
    const char* result;
};

TEST_F(Members, OfPlainValues) {
    ScriptRun script(
        "vText = 'hello'; vNumber = 7;"
        "New StringList NewVar(vList) Value('aa') Value('bb') Value('cc');"
        "New Tab NewVar(vTab) X(2) Leader('.') Type(4) TabDecimal(',');"
        "New Point NewVar(vPoint) X(1) Y(2);"
        "New LibVar NewVar(vLib) LibPath('C:\\scripts.d');");
    const Case cases[] = {
        {"vText.Size", "5"},
        {"vText.count", "5"},
        {"vText.OBJECTSIZE", "5"},
        {"vText.ObjectName", "String"},
        {"vText.IsObject", "0"},
        {"vText.ObjectName.Size", "6"},
        {"vNumber.Size", "1"},
        {"vNumber.ObjectName", "Integer"},
        {"vNumber.Valid", "0"},
        {"vNumber.Colour", "Null"},
        {"vList.Size", "3"},
        {"vList.ObjectName", "Strings"},
        {"vTab.X", "2.000000pts"},
        {"vTab.TabType", "4"},
        {"vTab.Leader", "."},
        {"vTab.decimal", ","},
        {"vTab.Size", "1"},
        {"vPoint.Y", "2.000000pts"},
        {"vPoint.Tab", "Null"},
        {"vUnknown.Exist", "0"},
        {"vUnknown.IdentScope", "Unknown"},
        {"vText.Exist", "1"},
        {"vText.IdentScope", "GlobalVar"},
        {"Session.Exist", "1"},
        {"Body.IdentScope", "FrameConstant"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(TextOfExpression(script, c.expression), c.result) << c.expression;
}

TEST_F(Members, AtAnIndex) {
    ScriptRun script(
        "vText = 'abc'; vNumber = 7;"
        "New StringList NewVar(vList) Value('aa') Value('bb') Value('cc');"
        "New DataRecord NewVar(vRecord) Town('Rome') People(3);");
    const Case cases[] = {
        {"vText[2]", "b"},           {"vText[-1]", "c"},
        {"vText[4]", "error -2528"}, {"vText['x']", "error -2528"},
        {"vList[1]", "aa"},          {"vList[-1]", "cc"},
        {"vList[0]", "error -2528"}, {"vList[2.5]", "error -2528"},
        {"vList[2][1]", "b"},        {"vNumber[1]", "7"},
        {"vNumber[2]", "0"},         {"vRecord[1]", "Rome"},
        {"vRecord['people']", "3"},  {"vRecord[9]", "Null"},
        {"vRecord[1][2]", "o"},      {"vRecord[1].Size", "4"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(TextOfExpression(script, c.expression), c.result) << c.expression;
}

}  // namespace
