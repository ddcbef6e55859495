// Settings that Windows fixes when a window is made, changed while the form is shown.
#include "tests/unit/corvak/shown_form.h"

#include <commctrl.h>

#include "base/screen_scale.h"
#include "tests/checking_heap/checking_heap.h"

namespace {

class ControlsRenewalTest : public ShownFormTest {
  protected:
    void ClickEntry(const Object& list, int32_t number) const {
        RECT entry{};
        SendMessageW(WindowOf(list), LB_GETITEMRECT, number - 1, reinterpret_cast<LPARAM>(&entry));
        const LPARAM place = MAKELPARAM(entry.left + 3, entry.top + 3);
        PostMessageW(WindowOf(list), WM_LBUTTONDOWN, MK_LBUTTON, place);
        PostMessageW(WindowOf(list), WM_LBUTTONUP, 0, place);
        HandleMessages();
    }
    std::wstring ShownText(const Object& control) const {
        wchar_t text[100];
        GetWindowTextW(WindowOf(control), text, 100);
        return text;
    }
    const Texts drinks = {"tea", "coffee", "milk"};
};

}  // namespace

TEST_F(ControlsRenewalTest, KeepsWhatIsChosen) {
    const Object list = Control("ELISTBOX", {{"Strings", drinks}, {"SelIndex", 2}, {"Height", 90}});
    Show();
    list.Set("MultiSelect", 1);
    EXPECT_EQ(list["SelIndex"], (Numbers{2}));
    ClickEntry(list, 3);
    EXPECT_EQ(list["SelStrings"], (Texts{"coffee", "milk"}));
    list.Set("Sorted", 1);
    EXPECT_EQ(list["Strings"], (Texts{"coffee", "milk", "tea"}));
    EXPECT_EQ(list["SelIndex"], (Numbers{1, 2}));
    list.Set("MultiSelect", 0);
    EXPECT_EQ(list["SelStrings"], "coffee");
    ClickEntry(list, 3);
    EXPECT_EQ(list["SelStrings"], "tea");
    Close();
    list.Set("ExtendedSelect", 1);
    EXPECT_EQ(list["SelStrings"], (Texts{"tea"}));
    list.Set("ExtendedSelect", 0);
    EXPECT_EQ(list["SelStrings"], "tea");
}

TEST_F(ControlsRenewalTest, ChangesWhatIsShown) {
    const Object box =
        Control("EDROPDOWNBOX", {{"Strings", drinks}, {"SelIndex", 2}, {"Width", 200}});
    const Object date = Control("EDateTimeCtrl", {{"DateTime", "20240229101112"}, {"Width", 200}});
    const Object group = Control("EGROUPBOX"), label = Control("ELABEL"),
                 bar = Control("ESCROLLBAR");
    const Object text = Control("EMEdit", {{"Text", "Tea, coffee and milk"}, {"Width", 60}});
    const Object tabs = Control("ETABCTRL", {{"Strings", drinks}, {"SelTab", 2}, {"Width", 60}});
    Show();
    box.Set("EditBox", 1);
    EXPECT_EQ(box["Text"], "coffee");
    box.Set("Text", "");
    SetFocus(WindowOf(box));
    for (const wchar_t character : L"cocoa")
        if (character) SendMessageW(GetFocus(), WM_CHAR, character, 0);
    EXPECT_EQ(box["Text"], "cocoa");
    box.Set("EditBox", 0);
    EXPECT_EQ(box["Text"], "");

    date.Set("DisplayFormat", "TimeFormat");
    EXPECT_NE(ShownText(date).find(L"11"), std::wstring::npos);
    EXPECT_EQ(Object(date["DateTime"])["Value"], "20240229101112");
    group.Set("Caption", "Drinks");
    EXPECT_EQ(ShownText(group), L"Drinks");
    group.Set("Caption", "");
    EXPECT_EQ(ShownText(group), L"");
    EXPECT_GT(text["LineCount"].As<int32_t>(), 1);
    text.Set("HorzAutoScroll", 1);
    EXPECT_EQ(text["LineCount"], 1);
    tabs.Set("MultiLine", 1);
    EXPECT_GT(SendMessageW(WindowOf(tabs), TCM_GETROWCOUNT, 0, 0), 1);
    EXPECT_EQ(tabs["SelTab"], 2);
    label.Set("Sunken", 1);
    EXPECT_TRUE(GetWindowLongW(WindowOf(label), GWL_EXSTYLE) & WS_EX_STATICEDGE);
    bar.Set("Position", "V");
    EXPECT_TRUE(GetWindowLongW(WindowOf(bar), GWL_STYLE) & SBS_VERT);
}

// For the user it is the same control, too.
TEST_F(ControlsRenewalTest, KeepsPlaceAndFocus) {
    std::string calls;
    fakeEngine.onCall = [&](const Routine& routine, const NamedThings&) {
        calls += routine.name;
        return 0;
    };
    form.Set("EnableToolTips", 1);
    Control("EEDIT", {{"Name", "first"}});
    const Object list = Control("ELISTBOX", {{"Name", "list"},
                                             {"Top", 40},
                                             {"FontSize", 20},
                                             {"OnSetFocus", Routine{"+"}},
                                             {"OnKillFocus", Routine{"-"}}});
    const Object box = Control("EDROPDOWNBOX", {{"Name", "box"}, {"Top", 90}, {"Enabled", 0}});
    Control("EBUTTON", {{"Name", "last"}, {"Top", 120}});
    Show();
    form.Set("CurrentFocus", "list");
    list.Set("Left", 90);  // which moves it with the next layout
    const HWND former = WindowOf(list);
    RECT places[4];
    GetWindowRect(former, &places[0]);
    GetWindowRect(WindowOf(box), &places[1]);
    const auto fontSize = [&] {
        LOGFONTW font{};
        GetObjectW(reinterpret_cast<HFONT>(SendMessageW(WindowOf(list), WM_GETFONT, 0, 0)),
                   sizeof font, &font);
        return font.lfHeight;
    };
    calls.clear();
    list.Set("ExtendedSelect", 1);
    box.Set("EditBox", 1);
    EXPECT_FALSE(IsWindow(former));
    GetWindowRect(WindowOf(list), &places[2]);
    GetWindowRect(WindowOf(box), &places[3]);
    EXPECT_TRUE(EqualRect(&places[0], &places[2]));
    EXPECT_TRUE(EqualRect(&places[1], &places[3]));
    EXPECT_EQ(fontSize(), -ToScreen(20));
    EXPECT_FALSE(IsWindowEnabled(WindowOf(box)));
    EXPECT_EQ(form["CurrentFocus"], "list");
    EXPECT_EQ(calls, "");
    for (const char* next : {"last", "first", "list"}) {
        SendMessageW(GetFocus(), WM_CHAR, VK_TAB, 0);
        EXPECT_EQ(form["CurrentFocus"], next);
    }
    EXPECT_EQ(calls, "-+");
}

// Windows has still to choose the entry then, or is in the midst of it.
TEST_F(ControlsRenewalTest, WaitsForTheControlsOwnEvents) {
    Control("EEDIT");
    const Object list = Control("ELISTBOX", {{"Strings", drinks}, {"Top", 40}, {"Height", 90}});
    const Object box = Control("EDROPDOWNBOX", {{"Strings", drinks}, {"Top", 140}});
    Show();
    Thing heard;
    list.Set("OnSetFocus", Routine{"Entered"});
    list.Set("OnSelChange", Routine{"Chosen"});
    box.Set("OnSelChange", Routine{"Other"});
    fakeEngine.onCall = [&](const Routine& routine, const NamedThings&) {
        if (routine.name == "Entered") {
            list.Set("MultiSelect", 1);
        } else if (routine.name == "Chosen") {
            heard = list["SelStrings"];
        } else {
            // What a script does next needs the new field already.
            box.Set("EditBox", 1);
            box.Set("Text", "which one?");
        }
        return 0;
    };
    ClickEntry(list, 3);
    EXPECT_EQ(heard, (Texts{"milk"}));
    ClickEntry(list, 1);
    EXPECT_EQ(heard, (Texts{"tea", "milk"}));

    SetFocus(WindowOf(box));
    PostMessageW(WindowOf(box), WM_KEYDOWN, VK_DOWN, 0);
    HandleMessages();
    EXPECT_EQ(box["Text"], "which one?");
    EXPECT_EQ(ShownText(box), L"which one?");
    EXPECT_TRUE(IsChild(WindowOf(box), GetFocus()));

    // The list may go with its form before its turn comes.
    list.Set("OnSelChange", Routine{"Entered"});
    list.Set("MultiSelect", 0);
    SendMessageW(window, WM_COMMAND, MAKEWPARAM(list["Number"].As<int32_t>(), LBN_SELCHANGE), 0);
    Close();
    EXPECT_EQ(list["SelStrings"], (Texts{"tea"}));
}

TEST_F(ControlsRenewalTest, LosesNothingWithoutMemory) {
    const Texts texts = {"a text that is long enough for a block", "another one that is as long"};
    const Object list = Control("ELISTBOX", {{"Strings", texts}, {"SelIndex", 2}});
    const Object box = Control("EDROPDOWNBOX", {{"Strings", texts}, {"SelIndex", 2}, {"Top", 90}});
    int64_t after = 0;
    for (bool hasFailed = true; hasFailed; ++after) {
        FailingAllocation failing(after);
        try {
            list.Set("Sorted", 1);
        } catch (const std::bad_alloc&) {  // in the test itself
        }
        failing.End();
        hasFailed = failing.HasFailed();
        EXPECT_EQ(list["Strings"], texts) << after;
    }
    Show();
    for (const auto& [control, property] : {std::pair(list, "MultiSelect"), {box, "EditBox"}}) {
        int32_t status = 1;
        for (after = 0; status; ++after) {
            FailingAllocation failing(after);
            try {
                status = control.Set(property, 1);
            } catch (const std::bad_alloc&) {  // in the test itself
            }
            failing.End();
            HandleMessages();
            EXPECT_EQ(control["Strings"], texts) << after;
            EXPECT_EQ(control[property], status == 0) << after;
        }
        EXPECT_GT(after, 5);
    }
    EXPECT_EQ(list["SelIndex"], (Numbers{2}));
    EXPECT_EQ(box["Text"], texts[1]);
}
