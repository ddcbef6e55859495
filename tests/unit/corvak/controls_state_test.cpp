// What scripts set of controls reads the same before a form is shown, while it is, and afterwards.
#include "tests/unit/corvak/shown_form.h"

#include <commctrl.h>

#include "base/screen_scale.h"
#include "tests/unit/support/test_folder.h"

using ControlsStateTest = ShownFormTest;

static const struct Setting {
    const char* type;
    NamedThings before;  // set in this order
    const char* property;
    Thing first;   // set without a window
    Thing second;  // set with one
} settings[] = {
    {"EEDIT", {}, "Text", "one", "two"},
    {"EEDIT", {}, "Text", "\xC4\xD6 \x80", "\xDF"},
    {"EEDIT", {{"Text", "abcdef"}}, "StartSel", 3, 4},
    {"EEDIT", {{"Text", "abcdef"}, {"EndSel", 6}}, "StartSel", 2, 5},
    {"EEDIT", {}, "IsModified", 1, 0},
    {"EEDIT", {}, "HorzAutoScroll", 1, 0},
    {"EMEdit", {}, "Text", "a\nb\n", "c\r\nd"},
    {"ERichEdit", {}, "Text", "a\r\nb", "c\nd\n\ne"},
    {"ERichEdit", {}, "Text", "\xC4\xD6 \x80", "{\\rtf1 no}"},
    {"ELISTBOX", {}, "Strings", Texts{"b", "a"}, Texts{"\xC4", "", "x"}},
    {"ELISTBOX", {{"Strings", Texts{"a", "b", "c"}}}, "SelIndex", 2, 3},
    {"ELISTBOX",
     {{"MultiSelect", 1}, {"Strings", Texts{"a", "b", "c"}}},
     "SelIndex",
     Numbers{1, 3},
     Numbers{2}},
    {"EDROPDOWNBOX", {}, "Strings", Texts{"b", "a"}, Texts{"x"}},
    {"EDROPDOWNBOX", {{"Strings", Texts{"a", "b", "c"}}}, "SelIndex", 2, 3},
    {"EDROPDOWNBOX", {{"EditBox", 1}}, "Text", "typed", "again"},
    {"ETABCTRL", {}, "Strings", Texts{std::string(900, 'x'), "a"}, Texts{"y", "z"}},
    {"ETABCTRL", {{"Strings", Texts{"a", "b", "c"}}}, "SelTab", 2, 3},
    {"EDateTimeCtrl", {}, "DisplayFormat", "TIMEFORMAT", "LONGDATEFORMAT"},
    {"ESCROLLBAR", {{"MaxValue", 70000}}, "CurrentValue", 66000, 70000},
    {"ESCROLLBAR", {}, "Position", "V", "H"},
    {"EPROGRESSBAR", {{"MaxValue", 70000}}, "CurrentValue", 66000, 5},
    {"EPROGRESSBAR", {}, "MaxValue", 70000, 80000},
    {"EAnimateCtrl", {}, "Centered", 1, 0},
    {"ETreeCtrl", {}, "HasButtons", 1, 0},
    {"EGridCtrl", {}, "RowCount", 12, 0},
    {"EGridCtrl", {}, "FixedColCount", 1, 2},
    {"EGridCtrl", {}, "AutoSizeStyle", "Data", "Header"},
    {"EGridCtrl", {}, "GridBackColor", 255, 16},
    {"EGridCtrl", {{"ListMode", 1}}, "SingleRowSelMode", 1, 0},
};

TEST_F(ControlsStateTest, OutlivesWindows) {
    std::vector<Object> controls;
    for (const Setting& setting : settings) {
        const Object control = Control(setting.type, setting.before);
        ASSERT_TRUE(control.Handle()) << setting.type;
        EXPECT_EQ(control.Set(setting.property, setting.first), 0) << setting.type;
        EXPECT_EQ(control[setting.property], setting.first) << setting.type << setting.property;
        controls.push_back(control);
    }
    const auto expect = [&](const char* when, Thing Setting::*value) {
        for (size_t i = 0; i < controls.size(); ++i)
            EXPECT_EQ(controls[i][settings[i].property], settings[i].*value)
                << settings[i].type << "." << settings[i].property << " " << when;
    };
    Show();
    for (const Object& control : controls) EXPECT_TRUE(WindowOf(control)) << control.ToText();
    expect("in a window", &Setting::first);
    for (size_t i = 0; i < controls.size(); ++i)
        controls[i].Set(settings[i].property, settings[i].second);
    expect("set in a window", &Setting::second);
    Close();
    expect("after the window", &Setting::second);
    Show();
    expect("in the next window", &Setting::second);
}

TEST_F(ControlsStateTest, LimitsRangesInWindows) {
    const Object bar = Control("ESCROLLBAR", {{"MinValue", 200}, {"CurrentValue", 7}});
    Show();
    EXPECT_EQ(bar["MinValue"], 100);
    EXPECT_EQ(bar["CurrentValue"], 100);

    // The bar moves, and tells of it, when the user lets go.
    bar.Set("MinValue", 0);
    int32_t changes = 0;
    fakeEngine.onCall = [&](const Routine&, const NamedThings&) { return ++changes, 0; };
    bar.Set("OnChange", Routine{"Changed"});
    const struct {
        WPARAM action;
        int32_t position;
    } steps[] = {
        {SB_LINEDOWN, 100}, {SB_LINEUP, 99}, {SB_PAGEUP, 89}, {SB_TOP, 0}, {SB_BOTTOM, 100}};
    for (const auto& [action, position] : steps) {
        const auto handle = reinterpret_cast<LPARAM>(WindowOf(bar));
        SendMessageW(window, WM_HSCROLL, action, handle);
        SendMessageW(window, WM_HSCROLL, SB_ENDSCROLL, handle);
        EXPECT_EQ(bar["CurrentValue"], position);
    }
    EXPECT_EQ(changes, 5);
}

TEST_F(ControlsStateTest, KeepsDates) {
    const Object picker = Control("EDateTimeCtrl", {{"DateTime", "20240229101112"}});
    const auto text = [&] { return Object(picker["DateTime"])["Value"]; };
    EXPECT_EQ(text(), "20240229101112");
    EXPECT_EQ(picker.Set("DateTime", "2024-02-31"), -2511);
    Show();
    EXPECT_EQ(text(), "20240229101112");
    picker.Set("DateTime", New("EDATETIME", {{"VALUE", "20200101"}}));
    EXPECT_EQ(text(), "20200101000000");
    EXPECT_EQ(picker.Set("DateTime", 1.5), -2511);
    EXPECT_EQ(picker.Set("DisplayFormat", "clock"), 0);
    EXPECT_EQ(picker["DisplayFormat"], "SHORTDATEFORMAT");
    picker.Call("SetRange", {{"StartDate", "20210101"}, {"EndDate", ""}});
    SYSTEMTIME range[2];
    EXPECT_EQ(SendMessageW(WindowOf(picker), DTM_GETRANGE, 0, reinterpret_cast<LPARAM>(range)),
              GDTR_MIN);
    EXPECT_EQ(range[0].wYear, 2021);
    EXPECT_EQ(text(), "20210101000000");
    picker.Call("SetRange", {{"StartDate", "20210101"}, {"EndDate", "20211231"}});
    picker.Set("DateTime", "20211231120000");
    EXPECT_EQ(text(), "20211231120000");
    picker.Set("DateTime", "20220101");
    EXPECT_EQ(text(), "20211231000000");
}

TEST_F(ControlsStateTest, PlaysNothingWithoutAWindow) {
    const Object film = Control("EAnimateCtrl");
    EXPECT_EQ(film.Call("Play"), 0);
    EXPECT_EQ(film.Call("Play", {{"From", Texts{"a", "b"}}}), -2511);
    Show();
    EXPECT_EQ(film.Call("Open", {{"Filename", "C:\\no film.avi"}}), 0);
}

using ControlsPictureTest = WithFolder<ShownFormTest>;
using namespace std::string_literals;

// Of two colours, and 16 dots wide.
static std::string Dots(int32_t height) {
    return "\x28\0\0\0\x10\0\0\0"s + static_cast<char>(height) + "\0\0\0\1\0\1\0"s +
           std::string(24, 0) + "\0\0\0\0\xFF\xFF\xFF\0"s + std::string(4 * height, 0);
}

// An icon of two colours has both of its pictures in one, below each other.
TEST_F(ControlsPictureTest, IsAsMuchLargerAsTheForm) {
    Store("a.bmp", "BM\0\0\0\0\0\0\0\0\x3E\0\0\0"s + Dots(16));
    Store("a.ico", "\0\0\1\0\1\0\x10\x10\2\0\1\0\1\0\xB0\0\0\0\x16\0\0\0"s + Dots(32));
    const Object bitmap = Control("EImageBox", {{"Bitmap", Path("a.bmp")}});
    const Object icon = Control("EImageBox", {{"Icon", Path("a.ico")}});
    Show();
    BITMAP size{};
    GetObjectW(reinterpret_cast<HBITMAP>(SendMessageW(WindowOf(bitmap), STM_GETIMAGE, 0, 0)),
               sizeof size, &size);
    EXPECT_EQ(size.bmWidth, ToScreen(16));
    EXPECT_EQ(size.bmHeight, ToScreen(16));
    ICONINFO parts{};
    ASSERT_TRUE(GetIconInfo(
        reinterpret_cast<HICON>(SendMessageW(WindowOf(icon), STM_GETICON, 0, 0)), &parts));
    GetObjectW(parts.hbmMask, sizeof size, &size);
    EXPECT_EQ(size.bmWidth, ToScreen(16));
    EXPECT_EQ(size.bmHeight, ToScreen(16) * (parts.hbmColor ? 1 : 2));
    DeleteObject(parts.hbmMask);
    DeleteObject(parts.hbmColor);
}
