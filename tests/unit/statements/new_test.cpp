// New, against the stand-in host: what a statement makes there, and what it asks for.
#include "tests/unit/framemaker/host_fixture.h"
#include "tests/unit/statements/script_run.h"

namespace {

class NewStatement : public HostFixture {
  protected:
    static void SetUpTestSuite() {
        OfferEngineServices();
        RegisterHostStatements();
    }
};

// What a menu holds, by tags.
std::string ItemsOf(const char* menuTag) {
    const HostId menu = HostGetNamedObject(0, ObjectType::Menu, menuTag);
    return Walk(menu, HostGetId(0, menu, PropertyCode::FirstMenuItemInMenu),
                PropertyCode::NextMenuItemInMenu);
}

TEST_F(NewStatement, ReportsWhatItDoesNotKnow) {
    ScriptRun script(
        "New Nonsense; New Name('x'); New Book Name('never') Colour(1); New Book; New Rubi;");
    const std::string place = " on command (New) At Line(1) in File(test)\n";
    EXPECT_EQ(session.console, "Dorvish: Missing Parm (Object Type)" + place +
                                   "Dorvish: Missing Parm (Object Type)" + place +
                                   "Dorvish: Invalid Option(Colour) Value(1)" + place +
                                   "Dorvish: Missing Parm (File)" + place);
    EXPECT_EQ(session.journal.Count("NewNamedObject"), 0u);
}

TEST_F(NewStatement, FillsMenus) {
    const std::string longName(150, 'n');
    ScriptRun script(
        "New Menu Name('M') Label('Mine') AddTo('FileMenu') NewVar(vMenu);"
        "New Command Name('C') Label('Do it') Code(DoIt) AddTo(vMenu);"
        "New MenuItemSeparator Name('S') AddTo('M');"
        "New Command Name('" +
        longName +
        "') Label('Long') Code(DoIt) AddTo('M');"
        "New Menu Name('" +
        longName +
        "') Label('Long') AddTo('M');"
        "New Command Name('None') Label('None') Code(Missing) AddTo('M');"
        "New Menu Name('None') AddTo('M');"
        "Sub DoIt EndSub");
    EXPECT_EQ(ItemsOf("M"), "C S " + longName.substr(0, 99) + " " + longName);
    EXPECT_TRUE(ItemsOf("FileMenu").ends_with("Exit M"));
    EXPECT_EQ(script.run.menuCommands.back().procedureName, "DoIt");
    EXPECT_EQ(script.run.GetErrorCode(), 0);
}

TEST_F(NewStatement, KeepsMenuItemsThatHaveNoPlace) {
    ScriptRun script("New Menu Name('Lost') Label('Lost') AddTo('Nowhere');");
    EXPECT_EQ(script.run.GetErrorCode(), HostErrors::NotMenu);
    EXPECT_NE(HostGetNamedObject(0, ObjectType::Menu, "Lost"), 0u);
}

TEST_F(NewStatement, NamesMenuItemsItself) {
    ScriptRun first(
        "New Menu Name('Holder') Label('Holder');"
        "New Menu Label('a') AddTo('Holder'); New Menu Label('b') AddTo('Holder');");
    const std::string tags = ItemsOf("Holder");
    const int number = std::stoi(tags.substr(strlen("ZYMMENU")));
    const std::string taken = std::to_string(number + 2);
    ScriptRun second("New Menu Name('ZYMMENU" + taken +
                     "') Label('c');"
                     "New Menu Label('d') AddTo('Holder');");
    EXPECT_EQ(ItemsOf("Holder"), tags + " ZYMMENU" + std::to_string(number + 3));
}

}  // namespace
