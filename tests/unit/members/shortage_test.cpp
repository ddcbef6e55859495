// Members and elements while memory runs short: a statement does its work or reports, and nothing
// is lost.
#include "tests/unit/statements/shortage.h"
#include "tests/unit/members/member_fixture.h"

namespace {

// The result is what the expression gives when the statement succeeds.
struct Case {
    const char* statement;
    const char* expression;
    const char* result;
};

// vX is set beforehand, so a statement that fails leaves it readable, with a value no case
// expects.
constexpr const char* setUp =
    "vText = 'abc'; New StringList NewVar(vList) Value('aa') Value('bb');"
    "New TabList NewVar(vTabs) X(1) Leader('.'); New DataRecord NewVar(vR) Town('Rome');"
    "New DataList NewVar(vD) Value(1) Value(2); vPointer = @vText; vX = 0;";

// Answers whether there is such an allocation.
bool RunWithout(int64_t allocation, const Case& c) {
    // The set-up runs before any allocation is made to fail, so a failure belongs to the statement
    // alone.
    ScriptRun script(setUp);
    const StarvedStatement statement(script, c.statement, allocation);
    // A shortage may show as a thrown exception or as an error code of the run; either counts as a
    // report.
    const bool hasReported = statement.HasThrown() || script.run.GetErrorCode();
    const std::string result = TextOfExpression(script, c.expression);
    // The right result is enough even where an allocation failed. A wrong one is accepted only if
    // memory was short and the statement said so.
    EXPECT_TRUE(result == c.result || (statement.WasStarved() && hasReported))
        << result << ", failed at\n"
        << statement.Where();
    return statement.WasStarved();
}

TEST_F(Members, BearEveryShortageOfMemory) {
    const Case cases[] = {
        {"vX = vText[2]", "vX", "b"},
        {"vX = vList[2]", "vX", "bb"},
        {"vX = vTabs[1].Leader", "vX", "."},
        {"vX = vR.Town", "vX", "Rome"},
        {"vX = vR.NameList[1]", "vX", "Town"},
        {"vX = vPointer.P", "vX", "abc"},
        {"vText[9] = 'def'", "vText", "abcdef"},
        {"vList[2][1] = 'xy'", "vList[2]", "xb"},
        {"vList[0] = 'x'", "vList[1]", "x"},
        {"vTabs[1].Leader = '-'", "vTabs[1].Leader", "-"},
        {"vTabs[2] = vTabs[1]", "vTabs.Size", "2"},
        {"vR.Lake = 'Como'", "vR.Lake", "Como"},
        {"vD[9] = 'x'", "vD[3]", "x"},
    };
    // Each case is repeated with another allocation failing, in a fresh script every time.
    for (const Case& c : cases)
        ForEachAllocation(c.statement,
                          [&](int64_t allocation) { return RunWithout(allocation, c); });
}

}  // namespace
