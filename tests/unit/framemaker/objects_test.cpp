// Properties and menus, called as the engine calls them.
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "tests/unit/framemaker/host_fixture.h"

namespace {

using namespace PropertyCode;

class Objects : public HostFixture {};

TEST_F(Objects, ErrorsComeInTheOrderOfTheChecks) {
    HostId command = HostGetNamedObject(0, ObjectType::Command, "Open");
    HostId noDocument = ObjectType::Doc << 24 | 99;
    struct {
        HostId document, object;
        HostProperty property;
        int32_t error;
    } reads[] = {
        {noDocument, ObjectType::Pgf << 24 | 1, FontSize, HostErrors::BadDocId},
        {0, ObjectType::Command << 24 | 99, FontSize, HostErrors::BadObjId},
        {0, command, FontSize, HostErrors::BadPropNum},
        {0, command, Label, HostErrors::BadPropType},
        {0, command, CommandNum, 0},
    };
    for (auto [document, object, property, error] : reads) {
        HostSetError(0);
        HostGetInt(document, object, property);
        EXPECT_EQ(HostError(), error);
    }
    EXPECT_EQ(HostSetInt(0, 0, VersionMajor, 3), HostErrors::ReadOnly);
    HostSetError(0);
    EXPECT_FALSE(HostIsValidObject(0, ObjectType::Command << 24 | 99));
    EXPECT_EQ(HostError(), 0);
}

// As when the properties of one object are given to another.
TEST_F(Objects, AListOfPropertiesSetsAllThatFit) {
    HostId menu = HostDefineMenu("menu", "menu");
    HostId command = HostDefineCommand(101, "a", "a", "");
    HostPropVal entries[] = {
        {{NextMenuItemInMenu, nullptr}, {.type = DataType::Id, .object = menu}},
        {{FontSize, nullptr}, {.type = DataType::Metric, .metric = 1}},
        {{Label, nullptr}, {.type = DataType::String, .text = const_cast<char*>("new")}}};
    EXPECT_EQ(HostSetProps(0, command, {3, entries}), HostErrors::NotInMenu);
    EXPECT_EQ(TextAndFree(HostGetString(0, command, Label)), "new");
    HostPropValList own = HostGetProps(0, command);
    EXPECT_EQ(HostSetProps(0, command, own), 0);
    FreeRecord(own);
}

TEST_F(Objects, SessionKnowsItself) {
    EXPECT_EQ(HostGetInt(0, 0, VersionMajor), 15);
    EXPECT_EQ(HostGetInt(0, 0, ActiveDoc), 0);
    EXPECT_EQ(TextAndFree(HostGetString(0, 0, DialogEncodingName)), "FrameRoman");
    EXPECT_EQ(TextAndFree(HostGetString(0, 0, UserName)), "");
    HostSetString(0, 0, UserName, "Ada");
    EXPECT_EQ(TextAndFree(HostGetString(0, 0, UserName)), "Ada");
}

TEST_F(Objects, AnItemStandsInSeveralMenus) {
    HostId first = HostDefineMenu("First", "First");
    HostId second = HostDefineMenu("Second", "Second");
    HostId a = HostDefineCommand(101, "a", "a", "");
    HostId b = HostDefineCommand(102, "b", "b", "\\!xb");
    HostId line = HostNewNamedObject(0, ObjectType::MenuItemSeparator, "line");
    for (HostId item : {a, line, b}) HostAddToMenu(first, item);
    for (HostId item : {b, a}) HostAddToMenu(second, item);
    auto items = [](HostId menu) {
        return Walk(menu, HostGetId(0, menu, FirstMenuItemInMenu), NextMenuItemInMenu);
    };
    EXPECT_EQ(items(first), "a line b");
    EXPECT_EQ(items(second), "b a");

    HostSetId(first, b, NextMenuItemInMenu, a);
    EXPECT_EQ(items(first), "b a line");
    HostSetId(first, b, PrevMenuItemInMenu, line);
    EXPECT_EQ(items(first), "a line b");
    HostSetId(first, a, NextMenuItemInMenu, 0);
    EXPECT_EQ(items(first), "line b a");

    EXPECT_EQ(HostDeleteObject(first, b), 0);
    EXPECT_EQ(items(first), "line a");
    EXPECT_EQ(HostRemoveFromMenu(first, b), HostErrors::NotInMenu);
    EXPECT_EQ(HostDeleteObject(0, a), 0);
    EXPECT_EQ(items(second), "b");
    EXPECT_FALSE(HostIsValidObject(0, a));
    EXPECT_EQ(HostDefineMenu("First", "Again"), 0u);
    EXPECT_EQ(HostError(), HostErrors::DupName);
}

TEST_F(Objects, SessionListsAllMenuItemsOnce) {
    std::string all = Walk(0, HostGetId(0, 0, FirstMenuItemInSession), NextMenuItemInSession);
    EXPECT_TRUE(all.starts_with("MainMenu FileMenu EditMenu ")) << all;
    EXPECT_NE(all.find(" New Open Save "), std::string::npos) << all;
    HostId bar = HostGetId(0, 0, FirstMenuItemInSession);
    EXPECT_EQ(HostGetInt(0, bar, MenuType), 1);
}

}  // namespace
