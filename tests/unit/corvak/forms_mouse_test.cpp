// Who gets the mouse where controls stand in others, or on them.
#include "tests/unit/corvak/shown_form.h"

#include <commctrl.h>

#include "base/screen_scale.h"

namespace {

class FormsMouseTest : public ShownFormTest {
  protected:
    FormsMouseTest() {
        fakeEngine.onCall = [this](const Routine& routine, const NamedThings& variables) {
            called += routine.name;
            if (variables.size() > 1)
                called += "." + Object(variables[1].second)["Name"].As<std::string>();
            called += " ";
            return 0;
        };
    }
    // Through Windows' own search for the window below the mouse.
    void MoveTo(int32_t left, int32_t top) const {
        POINT place = {ToScreen(left), ToScreen(top)};
        ClientToScreen(window, &place);
        SetCursorPos(place.x, place.y);
    }
    std::string Click(int32_t left, int32_t top) {
        return Press(left, top, MOUSEEVENTF_LEFTDOWN, MOUSEEVENTF_LEFTUP);
    }
    std::string RightClick(int32_t left, int32_t top) {
        return Press(left, top, MOUSEEVENTF_RIGHTDOWN, MOUSEEVENTF_RIGHTUP);
    }

  private:
    std::string Press(int32_t left, int32_t top, DWORD down, DWORD up) {
        called.clear();
        MoveTo(left, top);
        mouse_event(down, 0, 0, 0, 0);
        mouse_event(up, 0, 0, 0, 0);
        HandleMessages();
        return called;
    }

    std::string called;
};

}  // namespace

TEST_F(FormsMouseTest, ReachesWhatStandsInOthers) {
    const auto make = [&](const char* type, int32_t left, int32_t top, int32_t size,
                          NamedThings more) {
        NamedThings settings = {{"Left", left}, {"Top", top}, {"Width", size}, {"Height", size}};
        settings.insert(settings.end(), more.begin(), more.end());
        return Control(type, settings);
    };
    const Routine click{"click"}, menu{"menu"};
    make("ETabCtrl", 0, 0, 290, {{"Name", "tabs"}});
    // A frame that is made first lies above what is in it.
    make("ERectCtrl", 10, 10, 100, {{"Name", "frame"}, {"OnClick", click}, {"OnRightClick", menu}});
    make("EBUTTON", 20, 20, 20, {{"Name", "button"}, {"OnClick", click}});
    make("ELABEL", 60, 20, 20, {{"Name", "label"}, {"OnRightClick", menu}});
    make("ELABEL", 60, 60, 20, {{"Name", "plain"}, {"Caption", "x"}});
    make("EGROUPBOX", 150, 10, 100, {{"Name", "group"}, {"Caption", "G"}, {"OnRightClick", menu}});
    make("ECHECKBOX", 160, 30, 20, {{"Name", "check"}, {"OnClick", click}});
    make("EImageBox", 200, 30, 20, {{"Name", "picture"}, {"OnClick", click}});
    const Object panel = make("EPanel", 10, 150, 100, {{"Name", "panel"}, {"OnRightClick", menu}});
    New("EBUTTON", {{"Panel", panel}, {"Name", "in panel"}, {"OnClick", click}, {"Width", 20}});
    form.Set("OnRightClick", Routine{"form"});

    for (const bool tips : {false, true}) {
        SCOPED_TRACE(tips);
        Show();
        EXPECT_EQ(Click(25, 25), "click.button ");
        EXPECT_EQ(Click(65, 25), "click.frame ");
        EXPECT_EQ(Click(100, 100), "click.frame ");
        EXPECT_EQ(Click(165, 40), "click.check ");
        EXPECT_EQ(Click(205, 40), "click.picture ");
        EXPECT_EQ(Click(230, 90), "");
        EXPECT_EQ(Click(15, 155), "click.in panel ");
        EXPECT_EQ(RightClick(25, 25), "form ");
        EXPECT_EQ(RightClick(65, 25), "menu.label ");
        EXPECT_EQ(RightClick(65, 65), "menu.frame ");
        EXPECT_EQ(RightClick(205, 40), "menu.group ");
        EXPECT_EQ(RightClick(90, 200), "menu.panel ");
        EXPECT_EQ(RightClick(300, 300), "form ");
        Close();
        // With tool tips all of them get the mouse somewhere.
        form.Set("EnableToolTips", 1);
        for (const char* name : {"frame", "label", "plain", "group", "panel"})
            Object(form[Thing(name)]).Set("ToolTipText", name);
    }
}

TEST_F(FormsMouseTest, ShowsToolTipsOfWhatOnlyShows) {
    form.Set("EnableToolTips", 1);
    int32_t top = 10;
    for (const char* type : {"ELABEL", "ERectCtrl", "EGROUPBOX", "EPanel", "EImageBox"}) {
        Control(type, {{"ToolTipText", type}, {"Caption", "x"}, {"Top", top}, {"Height", 30}});
        top += 40;
    }
    Show();
    top = 10;
    for (const char* type : {"ELABEL", "ERectCtrl", "EGROUPBOX", "EPanel", "EImageBox"}) {
        MoveTo(10, top + 20);
        wchar_t shown[100] = L"";
        for (int32_t i = 0; i < 200 && !*shown; ++i) {
            HandleMessages();
            const HWND tip = FindWindowW(L"tooltips_class32", nullptr);
            TTTOOLINFOW tool{};
            tool.cbSize = TTTOOLINFOW_V2_SIZE;
            const auto info = reinterpret_cast<LPARAM>(&tool);
            if (tip && IsWindowVisible(tip) && SendMessageW(tip, TTM_GETCURRENTTOOLW, 0, info)) {
                tool.lpszText = shown;
                SendMessageW(tip, TTM_GETTEXTW, 0, info);
            }
            Sleep(10);
        }
        EXPECT_EQ(shown, std::wstring(type, type + strlen(type)));
        top += 40;
    }
}
