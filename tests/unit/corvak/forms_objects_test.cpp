// What scripts set and read of forms and controls, without any window.
#include "tests/unit/corvak/fake_engine.h"

using FormsTest = CorvakTest;

TEST_F(FormsTest, PutControlsIntoPanels) {
    const Object form = New("EFORM", {{"Caption", "Colours"}, {"Width", 300}});
    EXPECT_EQ(form["Width"], 300);
    EXPECT_EQ(form.ToText(), "EForm{Colours}");
    const Object main = form["MainPanel"];
    EXPECT_EQ(main["IsMainPanel"], 1);

    const Object panel = New("EPanel", {{"Form", form}, {"Name", "inner"}});
    const Object ok = New("EBUTTON", {{"Panel", panel}, {"Name", "OK"}, {"UserString", "mine"}});
    const Object cancel = New("EButton", {{"Panel", panel}, {"Name", "Cancel"}});
    EXPECT_EQ(ok.ToText(), "EBUTTON{Name=OK}");
    EXPECT_EQ(ok["UserString"], "mine");
    EXPECT_EQ(panel["Number"], 101);
    EXPECT_EQ(cancel["Number"], 103);
    EXPECT_EQ(form["ControlCount"], 3);
    EXPECT_EQ(ok["Form"], Thing(form));
    EXPECT_EQ(ok["NextControlInPanel"], Thing(cancel));
    EXPECT_EQ(cancel["NextControlInForm"], std::monostate());
    EXPECT_EQ(form.Call("FindControl", {{"Name", "OK"}}), Thing(ok));
    EXPECT_EQ(form.Call("FindControl", {{"Name", "ok"}}), std::monostate());
    EXPECT_EQ(form[102], Thing(ok));
    EXPECT_EQ(form["FirstControlInForm"], Thing(panel));

    ok.Delete();
    EXPECT_EQ(panel["FirstControlInPanel"], Thing(cancel));
    form.Delete();
    EXPECT_FALSE(cancel.IsLive());

    EXPECT_FALSE(New("EBUTTON", {{"Panel", 5}}).Handle());
    EXPECT_EQ(lastStatus, -2407);
}

TEST_F(FormsTest, RefuseOrIgnoreWhatDoesNotFit) {
    const Object form = New("EFORM"), button = New("EBUTTON", {{"Form", form}});
    const struct {
        const char* property;
        Thing value;
        int32_t status;
        Thing after;
    } cases[] = {
        {"Enabled", Texts(), 0, 1},
        {"NextControlInForm", 1, -2523, std::monostate()},
        {"NextControlInPanel", 1, -2506, std::monostate()},
        {"MinWidth", 20, 0, 20},
        {"MinWidth", -5, 0, 20},
        {"HorzAlign", "right", 0, "Right"},
        {"HorzAlign", "middle", 0, "Right"},
        {"OnRightClick", 5, -2511, std::monostate()},
        {"OnClick", 5, 0, std::monostate()},
        {"OnClick", Routine{"Click"}, 0, Routine{"Click"}},
        {"LeftLocFromRight", 7, 0, 7},
    };
    for (const auto& row : cases) {
        EXPECT_EQ(button.Set(row.property, row.value), row.status) << row.property;
        EXPECT_EQ(button[row.property], row.after) << row.property;
    }
    EXPECT_EQ(button.Set("Colour", 1), -2506);
    button["Colour"];
    EXPECT_EQ(lastStatus, -2506);
    button.Call("Jump");
    EXPECT_EQ(lastStatus, -2405);
    EXPECT_EQ(button.PropertyNames(1).front(), "Name");
    EXPECT_EQ(New("ERADIOBUTTON", {{"Form", form}}).PropertyNames(2)[1], "Caption");
}
