// Forms that are shown: real windows, driven as a user would.
#include <functional>
#include <map>

#include "base/screen_scale.h"
#include "corvak/forms/form.h"
#include "tests/unit/corvak/fake_engine.h"

namespace {

HWND WindowOf(const Object& object) {
    auto* window = dynamic_cast<corvak::EWindow*>(corvak::ResolveObjectHandle(object.Handle()));
    return window ? window->GetWindow() : nullptr;
}

void Click(const Object& button) {
    PostMessageW(WindowOf(button), BM_CLICK, 0, 0);
}
void Type(const Object& control, wchar_t character) {
    PostMessageW(WindowOf(control), WM_CHAR, character, 0);
}

// Handles what was posted, as FrameMaker's own loop does for modeless forms.
void HandleMessages() {
    MSG message;
    while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
}

class FormsWindowTest : public CorvakTest {
  protected:
    FormsWindowTest() {
        fakeEngine.onCall = [this](const Routine& routine, const NamedThings& variables) {
            called += routine.name + " ";
            lastVariables = variables;
            const auto action = actions.find(routine.name);
            if (action != actions.end()) action->second();
            return 0;
        };
    }
    // What the form's user does as soon as it is there.
    void OnceShown(const Object& form, std::function<void()> action) {
        form.Set("OnInitForm", Routine{"Init"});
        actions["Init"] = std::move(action);
    }

    std::map<std::string, std::function<void()>> actions;
    std::string called;
    NamedThings lastVariables;
};

}  // namespace

TEST_F(FormsWindowTest, AnswerWhatClosedThem) {
    const Object form = New("EFORM", {{"Caption", "Really?"}});
    const Object yes = New("EBUTTON", {{"Form", form},
                                       {"Name", "yes"},
                                       {"Caption", "Yes"},
                                       {"CloseFormWithValue", 7},
                                       {"DefaultButton", 1}});
    const Object check = New("ECHECKBOX", {{"Form", form}, {"Caption", "Always"}, {"Top", 40}});
    yes.Set("OnClick", Routine{"Yes"});
    // The form stays until the routine has returned.
    actions["Yes"] = [&] { EXPECT_EQ(form["IsOnScreen"], 1); };
    OnceShown(form, [&] {
        Click(check);
        Click(yes);
    });
    EXPECT_EQ(form.Call("ShowModal"), 7);
    EXPECT_EQ(called, "Init Yes ");
    EXPECT_EQ(form["IsOnScreen"], 0);
    EXPECT_EQ(form["LastControl"], "yes");
    EXPECT_EQ(check["State"], 1);

    // The next window begins with what the last one held. Enter presses the default button, Escape
    // closes without asking.
    form.Set("ReturnValue", 1);
    form.Set("OnClose", Routine{"Close"});
    OnceShown(form, [&] {
        EXPECT_EQ(SendMessageW(WindowOf(check), BM_GETCHECK, 0, 0), 1);
        Type(check, VK_RETURN);
    });
    EXPECT_EQ(form.Call("ShowModal"), 7);
    form.Set("ReturnValue", 1);
    OnceShown(form, [&] { Type(check, VK_ESCAPE); });
    EXPECT_EQ(form.Call("ShowModal"), 1);
    EXPECT_EQ(called, "Init Yes Init Yes Init ");

    // Nobody can press a disabled button, but a hidden one.
    for (const char* property : {"Enabled", "Visible"}) {
        yes.Set(property, 0);
        form.Set("ReturnValue", 1);
        OnceShown(form, [&] {
            Type(check, VK_RETURN);
            PostMessageW(WindowOf(form), WM_COMMAND, IDOK, 0);
            Type(check, VK_ESCAPE);
        });
        EXPECT_EQ(form.Call("ShowModal"), property == std::string("Visible") ? 7 : 1);
        yes.Set(property, 1);
    }
}

// Else a script would take Escape for the button.
TEST_F(FormsWindowTest, ForgetAnAnswerThatDidNotCloseThem) {
    const Object form = New("EFORM", {{"ReturnValue", 2}});
    const Object ok = New("EBUTTON", {{"Form", form}, {"CloseFormWithValue", 7}});
    OnceShown(form, [&] { Click(ok); });
    EXPECT_EQ(form.Call("ShowModal"), 7);
    EXPECT_EQ(form["ReturnValue"], 7);
    OnceShown(form, [&] { Type(ok, VK_ESCAPE); });
    EXPECT_EQ(form.Call("ShowModal"), 2);

    ok.Set("OnClick", Routine{"Refuse"});
    actions["Refuse"] = [&] {
        form.Set("CloseForm", 0);
        Type(ok, VK_ESCAPE);
    };
    OnceShown(form, [&] { Click(ok); });
    EXPECT_EQ(form.Call("ShowModal"), 2);
}

TEST_F(FormsWindowTest, MayRefuseToClose) {
    const Object form = New("EFORM", {{"OnClose", Routine{"Close"}}});
    int32_t asked = 0;
    actions["Close"] = [&] {
        EXPECT_EQ(form["CloseForm"], 1);
        if (++asked == 1) {
            form.Set("CloseForm", 0);
            PostMessageW(WindowOf(form), WM_CLOSE, 0, 0);
        }
    };
    OnceShown(form, [&] { PostMessageW(WindowOf(form), WM_CLOSE, 0, 0); });
    form.Call("ShowModal");
    EXPECT_EQ(asked, 2);
}

TEST_F(FormsWindowTest, LetTheirHandlersDoAnything) {
    Object form = New("EFORM"), button = New("EBUTTON", {{"Form", form}, {"Name", "first"}});
    button.Set("OnClick", Routine{"Click"});
    const auto showAndClick = [&] {
        form.Call("ShowModeless");
        Click(button);
        HandleMessages();
    };
    actions["Click"] = [&] { button.Delete(); };
    showAndClick();
    EXPECT_FALSE(button.IsLive());
    EXPECT_EQ(form["FirstControlInForm"], std::monostate());

    // A control that comes later gets its window, and what was set for it, at once.
    button = New("ECHECKBOX", {{"Form", form}, {"State", 1}});
    EXPECT_EQ(SendMessageW(WindowOf(button), BM_GETCHECK, 0, 0), 1);
    button.Set("OnClick", Routine{"Click"});
    const HWND former = WindowOf(form);
    actions["Click"] = [&] {
        form.Call("ShowModeless");
        EXPECT_TRUE(IsWindow(former));
    };
    Click(button);
    HandleMessages();
    EXPECT_FALSE(IsWindow(former));
    EXPECT_TRUE(WindowOf(form));

    const HWND last = WindowOf(form);
    actions["Click"] = [&] { form.Delete(); };
    Click(button);
    HandleMessages();
    EXPECT_FALSE(form.IsLive());
    EXPECT_FALSE(button.IsLive());
    EXPECT_FALSE(IsWindow(last));

    // A modal form that is deleted must let its script go on.
    form = New("EFORM");
    OnceShown(form, [&] { form.Delete(); });
    form.Call("ShowModal");
}

// A click makes Windows move the focus, and Windows goes on with both windows when the handlers
// have returned. They may end their form all the same.
TEST_F(FormsWindowTest, MayGoWhileTheFocusMoves) {
    const std::pair<const char*, std::function<void(const Object&)>> endings[] = {
        {"closed", [](const Object& form) { form.Set("CloseForm", 1); }},
        {"deleted", [](const Object& form) { form.Delete(); }},
        {"shown again", [](const Object& form) { form.Call("ShowModeless"); }},
        {"without controls",
         [](const Object& form) {
             Object(form["FirstControlInForm"]).Delete();
             Object(form["LastControlInForm"]).Delete();
         }},
    };
    for (const char* type : {"EEDIT", "EMEdit", "ERichEdit", "EBUTTON", "ELISTBOX", "EDROPDOWNBOX",
                             "ETreeCtrl", "ETABCTRL", "EDateTimeCtrl", "EGridCtrl"})
        for (const auto& [name, end] : endings)
            for (const char* event : {"OnKillFocus", "OnSetFocus"}) {
                SCOPED_TRACE(std::string(type) + " " + name + " " + event);
                const Object form = New("EFORM", {{"FirstFocus", "first"}});
                const Object first = New(type, {{"Form", form}, {"Name", "first"}, {"Height", 30}});
                const Object second = New(type, {{"Form", form}, {"Top", 40}, {"Height", 30}});
                first.Set("OnKillFocus", Routine{"OnKillFocus"});
                second.Set("OnSetFocus", Routine{"OnSetFocus"});
                form.Call("ShowModeless");
                const HWND window = WindowOf(form);
                called.clear();
                actions = {{event, [&] { end(form); }}};
                PostMessageW(WindowOf(second), WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(5, 5));
                PostMessageW(WindowOf(second), WM_LBUTTONUP, 0, MAKELPARAM(5, 5));
                HandleMessages();
                actions.clear();
                EXPECT_NE(called.find(event), called.npos);
                EXPECT_EQ(IsWindow(window), name == std::string("without controls"));
                form.Delete();
                HandleMessages();
            }
}

// Numbers of Windows objects are used again, so a new one's number tells how many there are.
static int32_t CountGraphicObjects() {
    HBRUSH brush = CreateSolidBrush(0x123456);
    const int32_t number = LOWORD(reinterpret_cast<uintptr_t>(brush));
    DeleteObject(brush);
    return number;
}
static int32_t CountWindows() {
    int32_t count = 0;
    EnumThreadWindows(
        GetCurrentThreadId(),
        [](HWND, LPARAM count) -> BOOL { return ++*reinterpret_cast<int32_t*>(count); },
        reinterpret_cast<LPARAM>(&count));
    return count;
}

// When a form is shown again its former window goes, and the focus with it to another form: whose
// handler may show the first one, too.
TEST_F(FormsWindowTest, HaveOneWindowWhoeverShowsThem) {
    const Object other = New("EFORM", {{"FirstFocus", "field"}});
    const Object field = New("EEDIT", {{"Form", other}, {"Name", "field"}});
    other.Call("ShowModeless");
    const Object form = New("EFORM", {{"Caption", "One window"}});
    form.Call("ShowModeless");
    field.Set("OnSetFocus", Routine{"Focus"});
    const int32_t windows = CountWindows();
    int32_t shown = 0;
    actions["Focus"] = [&] {
        if (!shown++) form.Call("ShowModeless");
    };
    SetActiveWindow(WindowOf(form));
    form.Call("ShowModeless");
    EXPECT_GT(shown, 0);
    HandleMessages();
    EXPECT_EQ(CountWindows(), windows);
    EXPECT_TRUE(IsWindowVisible(WindowOf(form)));
    form.Delete();
    EXPECT_FALSE(FindWindowW(nullptr, L"One window"));
}

// Windows may still be at work with a form's window when another one's handler runs, unless that
// was running before the window was made.
TEST_F(FormsWindowTest, GoWhenWindowsIsDoneWithThem) {
    const Object form = New("EFORM"), other = New("EFORM");
    const Object button = New("EBUTTON", {{"Form", other}, {"OnClick", Routine{"Click"}}});
    form.Call("ShowModeless");
    other.Call("ShowModeless");
    const HWND former = WindowOf(form);
    actions["Click"] = [&] {
        form.Call("ShowModeless");
        EXPECT_TRUE(IsWindow(former));
        EXPECT_FALSE(IsWindowVisible(former));
        const HWND later = WindowOf(form);
        form.Set("CloseForm", 1);
        EXPECT_FALSE(IsWindow(later));
    };
    Click(button);
    HandleMessages();
    EXPECT_EQ(called, "Click ");
    EXPECT_FALSE(IsWindow(former));
}

// Else the user opens the second one again and again, and closes the first, which then stays half
// dead.
TEST_F(FormsWindowTest, WaitForWhatTheirHandlersShow) {
    const Object form = New("EFORM"), palette = New("EFORM"), question = New("EFORM");
    const Object ask = New("EBUTTON", {{"Form", form}, {"OnClick", Routine{"Ask"}}});
    const Object yes = New(
        "EBUTTON", {{"Form", question}, {"OnClick", Routine{"Yes"}}, {"CloseFormWithValue", 1}});
    OnceShown(question, [&] { Click(yes); });
    actions["Yes"] = [&] {
        EXPECT_FALSE(IsWindowEnabled(WindowOf(form)));
        EXPECT_TRUE(IsWindowEnabled(WindowOf(palette)));
    };
    actions["Ask"] = [&] {
        question.Call("ShowModal");
        EXPECT_TRUE(IsWindowEnabled(WindowOf(form)));
    };
    palette.Call("ShowModeless");
    form.Call("ShowModeless");
    Click(ask);
    HandleMessages();
    EXPECT_EQ(called, "Ask Init Yes ");
}

TEST_F(FormsWindowTest, MoveTheFocus) {
    const Object form = New("EFORM", {{"FirstFocus", "b"}});
    const Object a = New("EBUTTON", {{"Form", form}, {"Name", "a"}});
    const Object b = New("EBUTTON", {{"Form", form}, {"Name", "b"}, {"Top", 30}});
    New("EBUTTON", {{"Form", form}, {"Name", "c"}, {"Top", 60}, {"IsTabstop", 0}});
    b.Set("OnKillFocus", Routine{"Left"});
    form.Call("ShowModeless");
    EXPECT_EQ(form["CurrentFocus"], "b");
    Type(b, VK_TAB);
    HandleMessages();
    EXPECT_EQ(form["CurrentFocus"], "a");
    EXPECT_EQ(called, "Left ");
    EXPECT_EQ(lastVariables,
              (NamedThings{{"EFORMVAR", form}, {"ECONTROLVAR", b}, {"ENewControlVar", a}}));
    form.Set("CloseForm", 1);
    EXPECT_EQ(form["IsOnScreen"], 0);

    // Tab follows the order in which the controls were made, whatever they are.
    const Object mixed = New("EFORM", {{"FirstFocus", "EEDIT"}});
    const char* const types[] = {"EEDIT", "ERichEdit", "EMEdit", "EBUTTON"};
    for (const char* type : types) New(type, {{"Form", mixed}, {"Name", type}});
    mixed.Call("ShowModeless");
    for (const char* type : types) {
        EXPECT_EQ(mixed["CurrentFocus"], type);
        Type(mixed[Thing(type)], VK_TAB);
        HandleMessages();
    }
    mixed.Delete();

    // A control that is disabled passes the focus on, the last one to whatever takes it.
    a.Set("Enabled", 0);
    form.Call("ShowModeless");
    EXPECT_EQ(form["CurrentFocus"], "b");
    a.Set("Enabled", 1);
    b.Set("Enabled", 0);
    EXPECT_EQ(form["CurrentFocus"], "a");
    a.Set("Enabled", 0);
    EXPECT_TRUE(GetFocus());
    a.Set("Enabled", 1);
    b.Set("Enabled", 1);
    form.Set("CloseForm", 1);

    // So does one that is hidden, with its page or alone: nobody types into what he doesn't see.
    const Object wizard = New("EFORM", {{"FirstFocus", "chapter"}});
    const Object page = New("EPANEL", {{"Form", wizard}});
    const Object chapter =
        New("EDROPDOWNBOX", {{"Panel", page}, {"Name", "chapter"}, {"EditBox", 1}});
    New("EEDIT", {{"Panel", page}, {"Name", "price"}, {"OnSetFocus", Routine{"Entered"}}});
    New("EBUTTON", {{"Form", wizard}, {"Name", "next"}});
    called.clear();
    wizard.Call("ShowModeless");
    EXPECT_EQ(wizard["CurrentFocus"], "chapter");
    for (const char* property : {"Visible", "Enabled"}) {
        page.Set(property, 0);
        EXPECT_EQ(wizard["CurrentFocus"], "next");
        EXPECT_EQ(called, "");
        EXPECT_EQ(IsWindowEnabled(WindowOf(chapter)), property == std::string("Visible"));
        page.Set(property, 1);
        EXPECT_TRUE(IsWindowEnabled(WindowOf(chapter)));
        wizard.Set("CurrentFocus", "chapter");
    }
    chapter.Set("Visible", 0);
    EXPECT_EQ(wizard["CurrentFocus"], "price");
    // Enter goes on doing what it did.
    New("EBUTTON", {{"Form", wizard}, {"Name", "finish"}, {"DefaultButton", 1}});
    page.Set("Visible", 0);
    EXPECT_EQ(wizard["CurrentFocus"], "finish");
    wizard.Set("CloseForm", 1);

    // The last word has the script.
    OnceShown(form, [&] { form.Set("CurrentFocus", "c"); });
    form.Set("FirstFocus", "");
    form.Call("ShowModeless");
    EXPECT_EQ(form["CurrentFocus"], "c");
    // Enter clicks the button that has the focus.
    a.Set("CloseFormWithValue", 1);
    Type(a, VK_RETURN);
    HandleMessages();
    EXPECT_EQ(form["IsOnScreen"], 0);
    EXPECT_EQ(form["LastControl"], "a");
}

TEST_F(FormsWindowTest, FitTheirContent) {
    const Object form = New("EFORM", {{"MenuBar", New("EMENUBAR")}});
    const Object row = New("EPanel", {{"Form", form}, {"Orientation", "row"}, {"Name", "row"}});
    for (const char* caption : {"One", "Another one"})
        New("EBUTTON", {{"Panel", row}, {"Caption", caption}});
    New("EMENUITEM", {{"Caption", "Open"}, {"AppendTo", form["MenuBar"]}});
    form.Call("ShowModeless");
    const Object last = row["LastControlInPanel"];
    RECT client{}, button{};
    GetClientRect(WindowOf(form), &client);
    GetWindowRect(WindowOf(last), &button);
    MapWindowPoints(nullptr, WindowOf(form), reinterpret_cast<POINT*>(&button), 2);
    EXPECT_GT(button.left, 20);
    EXPECT_LE(button.right, client.right);
    EXPECT_LE(button.bottom, client.bottom);

    form.Set("OnSize", Routine{"Size"});
    SetWindowPos(WindowOf(form), nullptr, 0, 0, ToScreen(500), ToScreen(400),
                 SWP_NOMOVE | SWP_NOZORDER);
    EXPECT_EQ(called, "Size ");
    EXPECT_EQ(form["ActualWidth"], 500);
    EXPECT_EQ(form.Call("RecalcLayout", {{"ResizeForm", 1}}), 1);
    RECT again{};
    GetClientRect(WindowOf(form), &again);
    EXPECT_EQ(again.right, client.right);
    EXPECT_EQ(again.bottom, client.bottom);
}

TEST_F(FormsWindowTest, LeaveNoGapWhereAControlDeletedItself) {
    const Object form = New("EFORM");
    Object(form["MainPanel"]).Set("Orientation", "row");
    Object buttons[2];
    for (Object& button : buttons) button = New("EBUTTON", {{"Form", form}, {"Width", 80}});
    buttons[0].Set("OnClick", Routine{"Click"});
    form.Call("ShowModeless");
    const int32_t width = form["ActualWidth"].As<int32_t>();
    const Thing place = buttons[0]["ActualLeft"];
    actions["Click"] = [&] {
        buttons[0].Delete();
        form.Call("RecalcLayout", {{"ResizeForm", 1}});
    };
    Click(buttons[0]);
    HandleMessages();
    EXPECT_EQ(buttons[1]["ActualLeft"], place);
    EXPECT_EQ(form["ActualWidth"], width - 82);
}

// A drop-down box covers what is below it only while its list is open.
TEST_F(FormsWindowTest, LeaveNoRoomForClosedLists) {
    const Object form = New("EFORM");
    form.Set("OnClose", Routine{"Close"});
    Object(form["MainPanel"]).Set("Orientation", "col");
    const Object box = New("EDROPDOWNBOX", {{"Form", form}, {"Strings", Texts{"a", "b"}}});
    const Object button = New("EBUTTON", {{"Form", form}, {"CloseFormWithValue", 1}});
    form.Call("ShowModeless");
    RECT client{}, closed{}, below{};
    GetClientRect(WindowOf(form), &client);
    GetWindowRect(WindowOf(box), &closed);
    GetWindowRect(WindowOf(button), &below);
    EXPECT_GE(below.top, closed.bottom);
    EXPECT_LT(below.top, closed.bottom + ToScreen(10));
    MapWindowPoints(nullptr, WindowOf(form), reinterpret_cast<POINT*>(&below), 2);
    EXPECT_LE(below.bottom, client.bottom);

    // The key that closes the list doesn't close the form.
    for (const WPARAM key : {VK_ESCAPE, VK_RETURN}) {
        SendMessageW(WindowOf(box), CB_SHOWDROPDOWN, true, 0);
        PostMessageW(WindowOf(box), WM_KEYDOWN, key, 0);
        HandleMessages();
        EXPECT_FALSE(SendMessageW(WindowOf(box), CB_GETDROPPEDSTATE, 0, 0));
        EXPECT_EQ(form["IsOnScreen"], 1);
    }
    PostMessageW(WindowOf(box), WM_KEYDOWN, VK_ESCAPE, 0);
    HandleMessages();
    EXPECT_EQ(form["IsOnScreen"], 0);
}

// Scripts give a drop-down box the height of its field.
TEST_F(FormsWindowTest, OpenListsThatCanBeRead) {
    const Object form = New("EFORM");
    const Object box = New("EDROPDOWNBOX", {{"Form", form}, {"Height", 25}, {"Width", 90}});
    for (const char* text : {"tea", "coffee", "milk", "water"})
        box.Call("AddString", {{"Value", text}});
    form.Call("ShowModeless");
    RECT dropped{}, field{};
    SendMessageW(WindowOf(box), CB_GETDROPPEDCONTROLRECT, 0, reinterpret_cast<LPARAM>(&dropped));
    GetWindowRect(WindowOf(box), &field);
    const LRESULT line = SendMessageW(WindowOf(box), CB_GETITEMHEIGHT, 0, 0);
    EXPECT_GE(dropped.bottom - field.bottom, 3 * line);
    EXPECT_EQ(box["ActualHeight"], 25);
}

static RECT WorkArea() {
    RECT area{};
    SystemParametersInfoW(SPI_GETWORKAREA, 0, &area, 0);
    return area;
}

TEST_F(FormsWindowTest, KeepTheirButtonsOnTheScreen) {
    const RECT screen = WorkArea();
    const int32_t room = ToScript(screen.bottom);
    const auto place = [](const Object& form) {
        RECT place{};
        GetWindowRect(WindowOf(form), &place);
        return place;
    };
    const Object form = New("EFORM", {{"Width", 200}, {"Height", 100}});
    form.Call("ShowModeless");
    const int32_t usual = form["ActualTop"].As<int32_t>();
    EXPECT_NEAR(usual, room / 4, 20);
    form.Set("Height", room - usual + 50);
    form.Call("RecalcLayout", {{"ResizeForm", 1}});
    EXPECT_EQ(form["ActualTop"], usual - 50);
    form.Call("ShowModeless");
    EXPECT_EQ(form["ActualTop"], usual - 50);
    EXPECT_NEAR(place(form).bottom, screen.bottom, 1);
    // One that doesn't fit begins where there is a title to take hold of.
    form.Set("Height", room + 50);
    form.Call("ShowModeless");
    EXPECT_EQ(place(form).top, screen.top);
    // What a script says of the place holds.
    form.Set("Top", room - 20);
    form.Call("ShowModeless");
    EXPECT_EQ(form["ActualTop"], room - 20);
}

// Old forms count on a long text being cut at the edge.
TEST_F(FormsWindowTest, GiveALabelTheLinesOfItsCaption) {
    const Object form = New("EFORM", {{"Width", 100}});
    const auto add = [&](const char* caption) {
        return New("ELABEL", {{"Form", form}, {"Caption", caption}});
    };
    const Object one = add("All"), two = add("All\nchapters"),
                 cut = add("All chapters get new ones");
    form.Call("ShowModeless");
    const int32_t height = one["ActualHeight"].As<int32_t>();
    EXPECT_EQ(cut["ActualHeight"], height);
    EXPECT_NEAR(two["ActualHeight"].As<int32_t>(), 2 * height - 4, 1);
}

// Of several lines a low box would show the middle one.
TEST_F(FormsWindowTest, BreakTheTextOfABoxWhereItHasRoom) {
    const Object form = New("EFORM", {{"Width", 200}, {"Height", 200}});
    for (const int32_t height : {20, 50}) {
        const Object box = New("ECHECKBOX", {{"Form", form},
                                             {"Caption", "All chapters get new numbers"},
                                             {"MultiLine", 1},
                                             {"Top", height},
                                             {"Width", 90},
                                             {"Height", height}});
        form.Call("ShowModeless");
        EXPECT_EQ((GetWindowLongW(WindowOf(box), GWL_STYLE) & BS_MULTILINE) != 0, height == 50);
    }
}

// Their script may work from now on, and leave all messages waiting.
TEST_F(FormsWindowTest, AreDrawnAtOnce) {
    const Object form = New("EFORM");
    const Object list = New("ELISTBOX", {{"Form", form}, {"Strings", Texts{"a"}}});
    const Object cancel = New("EBUTTON", {{"Form", form}, {"Top", 80}});
    form.Call("ShowModeless");
    for (const Object& object : {form, list, cancel})
        EXPECT_FALSE(GetUpdateRect(WindowOf(object), nullptr, false));
}

TEST_F(FormsWindowTest, LeaveNothingBehind) {
    int32_t objects = 0, windows = 0;
    for (int32_t round = 0; round < 300; ++round) {
        const Object form = New("EFORM", {{"Caption", "Round"}, {"EnableToolTips", round % 2}});
        const Object label = New("ELABEL", {{"Form", form}, {"Caption", "Label"}});
        form.Call("ShowModeless");
        label.Set("FontSize", 20);
        if (round % 3) form.Set("CloseForm", 1);
        form.Delete();
        if (round == 20) objects = CountGraphicObjects(), windows = CountWindows();
    }
    EXPECT_LE(CountGraphicObjects(), objects + 50);
    EXPECT_LE(CountWindows(), windows);
}

TEST_F(FormsWindowTest, ShowMenus) {
    const Object bar = New("EMENUBAR"), menu = New("EMENU", {{"Parent", bar}, {"Caption", "File"}});
    const Object save = New("EMENUITEM", {{"Parent", menu},
                                          {"Caption", "Save"},
                                          {"Shortcut", "ctrl+shift+s"},
                                          {"OnClick", Routine{"Save"}}});
    New("EMENUSEPARATOR", {{"Parent", menu}});
    const Object quit =
        New("EMENUITEM", {{"Parent", menu}, {"Caption", "Quit"}, {"OnClick", Routine{"Quit"}}});
    const Object form = New("EFORM", {{"MenuBar", bar}});
    form.Call("ShowModeless");
    const HMENU shown = GetSubMenu(GetMenu(WindowOf(form)), 0);
    EXPECT_EQ(GetMenuItemID(shown, 0), 3000u);
    EXPECT_EQ(GetMenuItemID(shown, 2), 3001u);
    quit.Set("Enabled", 0);
    quit.Set("Caption", "Leave");
    EXPECT_TRUE(GetMenuState(shown, 2, MF_BYPOSITION) & MF_GRAYED);
    wchar_t text[20];
    GetMenuStringW(shown, 2, text, 20, MF_BYPOSITION);
    EXPECT_STREQ(text, L"Leave");

    SendMessageW(WindowOf(form), WM_COMMAND, 3001, 0);
    EXPECT_EQ(called, "Quit ");
    EXPECT_EQ(lastVariables, (NamedThings{{"EFORMVAR", form}, {"EMENUITEMVAR", quit}}));

    // The keys reach the menu before they are characters.
    BYTE keys[256] = {};
    keys[VK_CONTROL] = keys[VK_SHIFT] = 0x80;
    SetKeyboardState(keys);
    PostMessageW(WindowOf(form), WM_KEYDOWN, 'S', 0);
    HandleMessages();
    EXPECT_EQ(called, "Quit Save ");
    keys[VK_CONTROL] = keys[VK_SHIFT] = 0;
    SetKeyboardState(keys);

    // A menu at the mouse, which goes at once. Its items are asked as those of the bar.
    const Object context = New("EMENU");
    New("EMENUITEM", {{"Parent", context}, {"Caption", "Cut"}, {"OnClick", Routine{"Cut"}}});
    PostMessageW(WindowOf(form), WM_CANCELMODE, 0, 0);
    context.Call("Popup", {{"Form", form}});
    SendMessageW(WindowOf(form), WM_COMMAND, 2200, 0);
    EXPECT_EQ(called, "Quit Save Cut ");

    save.Call("Remove");
    EXPECT_EQ(GetMenuItemCount(GetSubMenu(GetMenu(WindowOf(form)), 0)), 2);
    form.Set("CloseForm", 1);
}

TEST_F(FormsWindowTest, ShowToolTips) {
    const Object form = New("EFORM", {{"EnableToolTips", 1}});
    const Object button =
        New("EBUTTON", {{"Form", form}, {"ToolTipText", "Help"}, {"Width", 80}, {"Height", 30}});
    form.Call("ShowModeless");
    const HWND window = GetDlgItem(WindowOf(form), button["Number"].As<int32_t>());
    RECT area;
    GetWindowRect(window, &area);
    SetCursorPos(area.left + 5, area.top + 5);
    PostMessageW(window, WM_MOUSEMOVE, 0, MAKELPARAM(5, 5));
    HWND tip = nullptr;
    for (int32_t i = 0; i < 200; ++i) {
        HandleMessages();
        tip = FindWindowW(L"tooltips_class32", nullptr);
        if (tip && IsWindowVisible(tip)) break;
        Sleep(10);
    }
    EXPECT_TRUE(tip && IsWindowVisible(tip));
    form.Set("CloseForm", 1);
}

TEST_F(FormsWindowTest, CheckOneButtonOfAGroup) {
    const Object form = New("EFORM");
    Object buttons[4];
    for (int32_t i = 0; i < 4; ++i)
        buttons[i] = New("ERADIOBUTTON", {{"Form", form}, {"Top", i * 20}, {"Group", i / 2}});
    const auto states = [&] {
        Numbers states;
        for (const Object& button : buttons) states.push_back(button["State"].As<int32_t>());
        return states;
    };
    form.Call("ShowModeless");
    EXPECT_EQ(states(), (Numbers{1, 0, 1, 0}));
    Click(buttons[3]);
    HandleMessages();
    EXPECT_EQ(states(), (Numbers{1, 0, 0, 1}));
    buttons[0].Set("State", 0);
    EXPECT_EQ(states(), (Numbers{0, 1, 0, 1}));
    for (const auto& [key, first] : {std::pair(VK_DOWN, 1), std::pair(VK_UP, 0)}) {
        SendMessageW(WindowOf(buttons[first]), WM_KEYDOWN, key, 0);
        EXPECT_EQ(states(), (Numbers{first, !first, 0, 1}));
    }
    form.Set("CloseForm", 1);
    EXPECT_EQ(states(), (Numbers{0, 1, 0, 1}));
}
