// Get, where only the host can prepare what it reads.
#include <iterator>

#include "tests/unit/framemaker/host_fixture.h"
#include "tests/unit/statements/script_run.h"

namespace {

class GetStatement : public HostFixture {
  protected:
    static void SetUpTestSuite() {
        OfferEngineServices();
        RegisterHostStatements();
    }
};

HostPropVal Setting(int32_t code, const HostTypedValue& value) {
    return {{static_cast<uint32_t>(code), nullptr}, value};
}

TEST_F(GetStatement, TellsWhichConditionalTextABookShows) {
    char draft[] = "Draft", print[] = "Print", expression[] = "\"Print\"";
    char* shown[] = {draft, print};
    char* named[] = {print, expression};
    const HostTypedValue one{.type = DataType::Integer, .integer = 1};
    const HostTypedValue conditions{.type = DataType::Strings, .strings = {2, shown}};
    // The last one has another type than it should have.
    HostPropVal settings[] = {Setting(ConditionalSetting::ShowState, one),
                              Setting(ConditionalSetting::ShowConditions, conditions),
                              Setting(ConditionalSetting::HideConditions, one)};
    HostPropVal expressions[] = {Setting(ExpressionParameter::AddEditExpressions,
                                         {.type = DataType::Strings, .strings = {2, named}})};

    const HostId book = HostNewBook();
    ASSERT_EQ(HostApplyBookConditionalSettings(book, {std::size(settings), settings}), 0);
    ASSERT_EQ(HostApplyBookBuildExpressions(book, {std::size(expressions), expressions}), 0);
    ScriptRun script(
        "Get CondSettings NewVar(vShown); vCount = vShown.Count;"
        "vState = vShown.ShowState; vSecond = vShown.ShowConditions[2];"
        "Get BookConditionalBuildExpression ExprName('Print') NewVar(vExpression);");
    EXPECT_EQ(script.Number("vCount"), 2);
    EXPECT_EQ(script.Number("vState"), 1);
    EXPECT_EQ(script.Text("vSecond"), "Print");
    EXPECT_EQ(script.Text("vExpression"), "\"Print\"");
    HostClose(book, true);
}

}  // namespace
