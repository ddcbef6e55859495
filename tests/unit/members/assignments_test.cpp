// Assigning members and elements: a statement, and how the value reads afterwards.
#include "tests/unit/members/member_fixture.h"

namespace {

// The statement runs after the set-up, and the expression is read in the same script. Where the
// expression is ErrorCode, the assignment is expected to be refused, or with "0" to pass without
// an error.
struct Case {
    const char* statement;
    const char* expression;
    const char* result;
};

// Each case gets a new script with its own set-up, so no assignment is seen by another case. The
// statement is appended directly, which is why the set-up must end with a semicolon.
void Check(std::span<const Case> cases, const char* setUp) {
    for (const Case& c : cases) {
        ScriptRun script(std::string(setUp) + c.statement + ";");
        EXPECT_EQ(TextOfExpression(script, c.expression), c.result) << c.statement;
    }
}

// Positions count from 1. In a list of 1 and 2, position 3 appends, 0 puts in front, 1.5 inserts
// between and -1 replaces the last element. A byte keeps the remainder, so 258 becomes 258 - 256 =
// 2. A whole element may be assigned past the end, but a member of a missing element is an error,
// as with vTabs[5].X.
TEST_F(Members, OfListsAreAssigned) {
    const Case cases[] = {
        {"vInts[3] = 30", "vInts", "INTLIST Count(3)|1|2|30"},
        {"vInts[0] = 30", "vInts", "INTLIST Count(3)|30|1|2"},
        {"vInts[1.5] = 30", "vInts", "INTLIST Count(3)|1|30|2"},
        {"vInts[-1] = 30", "vInts", "INTLIST Count(2)|1|30"},
        {"vInts['x'] = 30", "ErrorCode", "-2505"},
        {"vInts[1].Size = 30", "ErrorCode", "-2527"},
        {"vBytes[1] = 258", "vBytes[1]", "2"},
        {"vList[2] = 'x'", "vList", "STRINGLIST Count(2)|aa|x"},
        {"vList[2][1] = 'xy'", "vList[2]", "xb"},
        {"vList[9] = 5", "vList[3]", "5"},
        {"vList[9][2] = 'new'", "vList[3]", "new"},
        {"vList.Foo = 'x'", "ErrorCode", "0"},
        {"vTabs[1].Leader = 'abc'", "vTabs[1].Leader", "abc"},
        {"vTabs[1].Leader = ''", "vTabs[1].Leader", ""},
        {"vTabs[1].X = 7.5", "vTabs[1]", "{Offset=7.500000,TypeLeft,Leader=,Decimalchar=.}"},
        {"vTabs[5].X = 7.5", "ErrorCode", "-2528"},
        {"vTabs[5] = vTabs[1]", "vTabs.Size", "2"},
        {"vPoints[1].Y = 9", "vPoints[1]", "{x=1.000000,y=9.000000}"},
    };
    Check(cases,
          "New IntList NewVar(vInts) Value(1) Value(2); New UByteList NewVar(vBytes) Value(1);"
          "New StringList NewVar(vList) Value('aa') Value('bb'); New TabList NewVar(vTabs) X(1);"
          "New PointList NewVar(vPoints) X(1) Y(2);");
}

// A position inside a text takes one character: 'xyz' at 2 turns "abc" into "axc", and an empty
// text removes the character. Before the start or past the end, the whole text is added. A point
// ignores an unknown member name without an error, but refuses a position.
TEST_F(Members, OfSingleValuesAreAssigned) {
    const Case cases[] = {
        {"vText[2] = 'xyz'", "vText", "axc"},
        {"vText[9] = 'xyz'", "vText", "abcxyz"},
        {"vText[0] = 'xyz'", "vText", "xyzabc"},
        {"vText[2] = ''", "vText", "ac"},
        {"vText['a'] = 'x'", "ErrorCode", "-2528"},
        {"vText.Size = 1", "ErrorCode", "-2527"},
        {"vNumber.Size = 1", "ErrorCode", "-2521"},
        {"vNumber[1] = 1", "ErrorCode", "-2521"},
        {"vTab.TabDecimal = ',x'", "vTab.Decimal", ","},
        {"vPoint.X = 3; vPoint.y = '4pt'", "vPoint", "{x=3.000000,y=4.000000}"},
        {"vPoint[1] = 3", "ErrorCode", "-2528"},
        {"vPoint.Z = 3", "ErrorCode", "0"},
    };
    Check(cases,
          "vText = 'abc'; vNumber = 5; New Tab NewVar(vTab) X(2); New Point NewVar(vPoint) X(1);");
}

TEST_F(Members, OfRecordsAndDataListsAreAssigned) {
    const Case cases[] = {
        {"vR.Town = 'Oslo'", "vR.Town", "Oslo"},
        {"vR.Lake = 'Como'", "vR[3]", "Como"},
        {"vR[1] = 'Oslo'", "vR.Town", "Oslo"},
        {"vR['town'] = 'Oslo'", "vR.Town", "Oslo"},
        {"vR['lake'] = 'Como'", "vR.Lake", "Como"},
        {"vR[9] = 1", "ErrorCode", "-2528"},
        {"vR.Town[1] = 'D'", "vR.Town", "Dome"},
        {"vR['Town'][1] = 'D'", "vR.Town", "Dome"},
        {"vR.Lake[1] = 'D'", "ErrorCode", "-2528"},
        {"vR.Town = vR", "vR.Town.People", "3"},
        {"vR.Town = vR; vR.Town.People = 4", "vR.Town.People", "4"},
        {"vR.Town = vR; vR.Town.People = 4", "vR.People", "3"},
        {"vD[2] = 'x'", "vD[2]", "x"},
        {"vD[9] = 'x'", "vD.Size", "3"},
        {"vD[9] = 'x'", "vD[3]", "x"},
        {"vD[1] = vR; vD[1].Town = 'Bonn'", "vD[1].Town", "Bonn"},
        {"vD[1] = vR; vD[1].Town[1] = 'D'", "vD[1].Town", "Dome"},
        {"vD[9].Town = 'Bonn'", "ErrorCode", "-2528"},
        {"vD['x'] = 1", "ErrorCode", "-2505"},
        {"New EArray NewVar(vV) Count(2); vR.Town = vV; vR.Town[1] = 7", "vV[1]", "7"},
    };
    Check(cases,
          "New DataRecord NewVar(vR) Town('Rome') People(3);"
          "New DataList NewVar(vD) Value(1) Value(2);");
}

}  // namespace
