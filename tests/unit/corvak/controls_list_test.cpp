#include "tests/unit/corvak/shown_form.h"

#include <commctrl.h>

using ControlsListTest = ShownFormTest;

static const char* const lists[] = {"ELISTBOX", "EDROPDOWNBOX"};

TEST_F(ControlsListTest, TakesEntriesAlikeWithAndWithoutAWindow) {
    for (const bool shown : {false, true}) {
        if (shown) Show();
        for (const char* type : lists) {
            SCOPED_TRACE(type + std::string(shown ? " shown" : ""));
            const Object list = Control(type, {{"Strings", Texts{"b", "d"}}, {"SelIndex", 2}});
            EXPECT_EQ(list.Call("AddString", {{"Value", "c"}, {"Before", 2}}), 0);
            EXPECT_EQ(list.Call("AddString", {{"FuncArg1", "e"}, {"FuncArg2", 9}}), 0);
            EXPECT_EQ(list.Call("AddString"), 0);
            EXPECT_EQ(list["Strings"], (Texts{"b", "c", "d", "e"}));
            EXPECT_EQ(list.Call("DeleteString", {{"Number", 1}}), 0);
            EXPECT_EQ(list.Call("DeleteString", {{"Number", 9}}), 0);
            EXPECT_EQ(list["LineCount"], 3);
            EXPECT_EQ(list.Call("GetString", {{"Number", 2}}), "d");
            EXPECT_EQ(list.Call("FindString", {{"Value", "e"}}), 3);
            EXPECT_EQ(list.Call("FindString", {{"Value", "nothing"}}), 0);
            EXPECT_EQ(list.Call("GetString", {{"Number", 0}}), Nothing());
            EXPECT_EQ(lastStatus, shown ? -2528 : 0);
            EXPECT_EQ(list.Call("SelectString", {{"Number", 4}}), -2528);
            EXPECT_EQ(list.Call("SelectString", {{"Number", 3}}), 0);
            EXPECT_EQ(list["SelIndex"], 3);
            EXPECT_EQ(list.Call("Clear"), 0);
            EXPECT_EQ(list["Strings"], Texts());

            const Object sorted = Control(type, {{"Sorted", 1}});
            for (const char* text : {"m", "A", "z", "b"})
                sorted.Call("AddString", {{"Value", text}, {"Before", 1}});
            EXPECT_EQ(sorted["Strings"], (Texts{"A", "b", "m", "z"}));
        }
    }
}

// The options stand in any order, and entries may come after the choice.
TEST_F(ControlsListTest, ChoosesBeforeThereAreEntries) {
    for (const char* type : lists)
        for (const int32_t sorted : {0, 1}) {
            SCOPED_TRACE(type + std::to_string(sorted));
            const Object list = Control(type, {{"SelIndex", 2}, {"Sorted", sorted}});
            for (const char* text : {"d", "c", "b"}) list.Call("AddString", {{"Value", text}});
            EXPECT_EQ(list["SelIndex"], 2);
            if (!sorted) list.Call("AddString", {{"Value", "a"}, {"Before", 1}});
            EXPECT_EQ(list["SelIndex"], sorted ? 2 : 3);
        }
    const Object tabs = Control("ETABCTRL", {{"SelTab", 1}});
    for (const char* text : {"a", "b"}) tabs.Call("AddTab", {{"Value", text}});
    EXPECT_EQ(tabs["SelTab"], 1);
    tabs.Call("AddTab", {{"Value", "c"}, {"Before", 1}});
    EXPECT_EQ(tabs["SelTab"], 2);

    const Object many = Control(
        "ELISTBOX",
        {{"SelIndex", Numbers{1, 3}}, {"MultiSelect", 1}, {"Strings", Texts{"a", "b", "c"}}});
    const Object box =
        Control("EDROPDOWNBOX",
                {{"Text", "typed"}, {"EditBox", 1}, {"SelIndex", 1}, {"Strings", Texts{"a"}}});
    Show();
    EXPECT_EQ(many["SelStrings"], (Texts{"a", "c"}));
    EXPECT_EQ(box["Text"], "typed");
}

// Also texts that only differ in capitals, as FrameMaker's formats may.
TEST_F(ControlsListTest, SortsBeforeItIsShown) {
    const Texts formats = {"\xC4nderung", "body", "Body", "co-op", "body text"};
    for (const char* type : lists) {
        SCOPED_TRACE(type);
        const Object list = Control(type, {{"SelIndex", 3}, {"Strings", formats}, {"Sorted", 1}});
        const Thing texts = list["Strings"];
        for (int32_t i = 0; i < 2; ++i) {
            Show();
            EXPECT_EQ(list["Strings"], texts);
            EXPECT_EQ(list["SelIndex"], 3);
            Close();
            EXPECT_EQ(list["Strings"], texts);
            EXPECT_EQ(list["SelIndex"], 3);
        }
    }
}

TEST_F(ControlsListTest, SelectsMany) {
    for (const bool shown : {false, true}) {
        if (shown) Show();
        const Object list =
            Control("ELISTBOX", {{"MultiSelect", 1}, {"Strings", Texts{"a", "b", "c"}}});
        list.Call("SelectString", {{"Number", 3}});
        list.Call("SelectString", {{"Number", 1}});
        EXPECT_EQ(list["SelIndex"], (Numbers{1, 3}));
        EXPECT_EQ(list["SelStrings"], (Texts{"a", "c"}));
        list.Call("SelectString", {{"Number", 1}, {"Value", 0}});
        EXPECT_EQ(list["SelCount"], 1);
        list.Call("SelectString", {{"Number", 0}, {"Value", 1}});
        EXPECT_EQ(list["SelCount"], 3);
        list.Call("SelectString", {{"Number", 0}, {"Value", 0}});
        EXPECT_EQ(list["SelIndex"], Numbers());
        list.Set("SelIndex", 2);
        EXPECT_EQ(list["SelIndex"], Numbers{2});
        list.Set("SelIndex", 0);
        EXPECT_EQ(list["SelIndex"], Numbers());
        EXPECT_EQ(list.Set("SelIndexes", 1), -2506);
    }
}

TEST_F(ControlsListTest, PutsTheChoiceIntoTheField) {
    const Object box = Control("EDROPDOWNBOX", {{"EditBox", 1}, {"Strings", Texts{"a", "b"}}});
    box.Set("Text", "typed");
    box.Set("SelIndex", 0);  // what `FindString` gives for a text that is no entry
    EXPECT_EQ(box["Text"], "typed");
    box.Set("SelIndex", 2);
    EXPECT_EQ(box["Text"], "b");
    Show();
    EXPECT_EQ(box["Text"], "b");

    // The field's keys are the box's, and the focus may move between the two.
    std::string calls;
    fakeEngine.onCall = [&](const Routine& routine, const NamedThings&) {
        calls += routine.name;
        return 0;
    };
    const Object next = Control("EBUTTON");
    SetFocus(WindowOf(next));
    box.Set("OnSetFocus", Routine{"+"});
    box.Set("OnKillFocus", Routine{"-"});
    SetFocus(WindowOf(box));
    EXPECT_EQ(calls, "+");
    SendMessageW(GetFocus(), WM_CHAR, VK_TAB, 0);
    EXPECT_EQ(calls, "+-");
    Close();
    box.Set("SelIndex", 0);
    EXPECT_EQ(box["Text"], "");
}

TEST_F(ControlsListTest, ScrollsToTheEndOfLongEntries) {
    const Object list = Control("ELISTBOX", {{"Strings", Texts{std::string(200, 'x')}}});
    Show();
    list.Set("HorzScroll", 1);
    const LRESULT width = SendMessageW(WindowOf(list), LB_GETHORIZONTALEXTENT, 0, 0);
    EXPECT_GT(width, 200);
    list.Call("AddString", {{"Value", std::string(300, 'x')}});
    EXPECT_GT(SendMessageW(WindowOf(list), LB_GETHORIZONTALEXTENT, 0, 0), width);
}

TEST_F(ControlsListTest, TellsOfChoices) {
    for (const char* type : lists) {
        const Object list = Control(type, {{"Strings", Texts{"a", "b"}}});
        Show();
        Thing chosen;
        fakeEngine.onCall = [&](const Routine&, const NamedThings& variables) {
            chosen = Object(variables.at(1).second)["SelIndex"];
            return 0;
        };
        list.Set("OnSelChange", Routine{"Chosen"});
        SendMessageW(WindowOf(list), WM_KEYDOWN, VK_DOWN, 0);
        EXPECT_EQ(chosen, 1) << type;
        Close();
    }
}

// The field gets the choice only after the event, and keeps what a handler puts there.
TEST_F(ControlsListTest, TellsWhatIsInTheField) {
    const Object box = Control("EDROPDOWNBOX", {{"EditBox", 1},
                                                {"Strings", Texts{"tea", "tea with milk"}},
                                                {"OnSelChange", Routine{"Chosen"}}});
    Show();
    Thing chosen;
    bool replaces = false;
    fakeEngine.onCall = [&](const Routine&, const NamedThings&) {
        chosen = box["Text"];
        if (!replaces) return 0;
        box.Set("Text", "milk");
        EXPECT_EQ(box["Text"], "milk");
        return 0;
    };
    for (const char* text : {"tea", "tea with milk"}) {
        SendMessageW(WindowOf(box), WM_KEYDOWN, VK_DOWN, 0);
        EXPECT_EQ(chosen, text);
        EXPECT_EQ(box["Text"], text);
    }
    replaces = true;
    SendMessageW(WindowOf(box), WM_KEYDOWN, VK_UP, 0);
    HandleMessages();
    EXPECT_EQ(chosen, "tea");
    EXPECT_EQ(box["Text"], "milk");

    fakeEngine.onCall = [&](const Routine&, const NamedThings&) {
        return form.Set("CloseForm", 1);
    };
    COMBOBOXINFO info{sizeof info};
    GetComboBoxInfo(WindowOf(box), &info);
    SendMessageW(info.hwndCombo, CB_SHOWDROPDOWN, true, 0);
    const LPARAM second = MAKELPARAM(5, SendMessageW(info.hwndCombo, CB_GETITEMHEIGHT, 0, 0) + 5);
    for (const UINT click : {WM_LBUTTONDOWN, WM_LBUTTONUP})
        PostMessageW(info.hwndList, click, 0, second);
    HandleMessages();
    EXPECT_EQ(box["Text"], "tea with milk");
}

TEST_F(ControlsListTest, ChangesTabs) {
    for (const bool shown : {false, true}) {
        if (shown) Show();
        const Object tabs = Control("ETABCTRL", {{"Strings", Texts{"A", "B"}}});
        tabs.Call("AddTab", {{"Value", "C"}});
        tabs.Call("AddTab", {{"FuncArg1", "D"}, {"FuncArg2", 1}});
        EXPECT_EQ(tabs["Strings"], (Texts{"D", "A", "B", "C"}));
        tabs.Call("SetTabText", {{"Number", 2}, {"Value", "a"}});
        EXPECT_EQ(tabs.Call("GetTabText", {{"Number", 2}}), "a");
        tabs.Call("SetTabText", {{"Number", 5}, {"Value", "a"}});
        EXPECT_EQ(lastStatus, shown ? -2528 : 0);
        tabs.Call("DeleteTab", {{"Number", 1}});
        EXPECT_EQ(tabs["TabCount"], 3);
        EXPECT_EQ(tabs.Set("TabCount", 3), -2523);
    }
}

TEST_F(ControlsListTest, AsksBeforeTabsChange) {
    const Object tabs = Control("ETABCTRL", {{"Strings", Texts{"A", "B"}}, {"SelTab", 1}});
    Show();
    bool refuse = true;
    fakeEngine.onCall = [&](const Routine&, const NamedThings&) {
        return refuse ? tabs.Set("CancelOp", 1) : 0;
    };
    tabs.Set("OnSelChanging", Routine{"Ask"});
    const auto clickSecond = [&] {
        RECT tab{};
        SendMessageW(WindowOf(tabs), TCM_GETITEMRECT, 1, reinterpret_cast<LPARAM>(&tab));
        SendMessageW(WindowOf(tabs), WM_LBUTTONDOWN, 0, MAKELPARAM(tab.left + 3, tab.top + 3));
    };
    clickSecond();
    EXPECT_EQ(tabs["SelTab"], 1);
    EXPECT_EQ(tabs["CancelOp"], 0);
    SendMessageW(WindowOf(tabs), WM_KEYDOWN, VK_RIGHT, 0);
    HandleMessages();
    EXPECT_EQ(tabs["SelTab"], 1);
    refuse = false;
    clickSecond();
    EXPECT_EQ(tabs["SelTab"], 2);
}

TEST_F(ControlsListTest, FillsFast) {
    for (const char* type : lists) {
        const Object list = Control(type);
        Show();
        ExpectSteadyPace([&](int32_t) { list.Call("AddString", {{"Value", "entry"}}); });
        EXPECT_EQ(list["LineCount"], 10000);
        Close();
    }
}
