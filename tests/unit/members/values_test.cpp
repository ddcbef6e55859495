// Members and elements of values that need no document.
#include "engine/members/members.h"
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

TEST_F(Members, ThroughPointers) {
    ScriptRun script(
        "vText = 'hello'; vPointer = @vText; vSame = vPointer; vSame.P[1] = 'J';"
        "New DataRecord NewVar(vRecord) Town('Rome') People(3);"
        "vTown = @vRecord.Town; vTown.P = 'Oslo'; New EStructure NewVar(vObject) Lake('Como');"
        "vObject.Lake[1] = 'K'; vOther = @vObject;");
    const Case cases[] = {
        {"vPointer.ObjectName", "VarDataPointer"},
        {"vPointer.Size", "1"},
        {"vPointer.IsObject", "0"},
        {"vPointer.Colour", "Null"},
        {"vPointer.P", "Jello"},
        {"vPointer.Ptr.Size", "5"},
        {"vPointer.P[2]", "e"},
        {"vTown.ObjectName", "DataPointer"},
        {"vRecord.Town", "Oslo"},
        {"vObject.Lake", "Komo"},
        {"vOther.ObjectName", "VarDataPointer"},
        {"vOther.P.Lake.Size", "4"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(TextOfExpression(script, c.expression), c.result) << c.expression;
}

// A function's record or text is gone when its member is read.
TEST_F(Members, OfTemporaryValues) {
    ScriptRun script(
        "Function Make New DataRecord NewVar(vR) Town('Rome') People(3); vR.List = vR;"
        "Return vR; EndFunc");
    const Case cases[] = {
        {"Make{}.Town", "Rome"},   {"Make{}[2]", "3"},      {"Make{}.List.Town[1]", "R"},
        {"Make{}.Town.Size", "4"}, {"Make{}.Lake", "Null"}, {"('abc' + 'd').Size", "4"},
        {"('abc' + 'd')[4]", "d"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(TextOfExpression(script, c.expression), c.result) << c.expression;
}

}  // namespace
