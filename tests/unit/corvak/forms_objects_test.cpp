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
        {"Enabled", "TRUE", 0, 1},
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

// ---- Layout ----

TEST_F(FormsTest, ArrangeWhatIsInAPanel) {
    struct Child {
        NamedThings values;
        int32_t left, top, width, height;
    };
    const struct {
        NamedThings panel;  // 200 wide and 100 high, with margins of 2
        std::vector<Child> children;
    } cases[] = {
        {{{"Orientation", "direct"}, {"SameHeights", 1}},
         {{{{"Width", 20}, {"Height", 30}}, 0, 0, 20, 30},
          {{{"LeftLocFromRight", 10}, {"WidthMinus", 300}, {"MinWidth", 5}}, 190, 0, 5, 40},
          {{{"LeftLocPercent", 0.333}, {"WidthPercent", 1.5}, {"HeightPercent", 0.4}},
           66,
           0,
           200,
           40},
          {{{"Top", 3}, {"WidthPercent", -0.2}, {"Height", 10}}, 0, 3, 0, 40}}},
        {{{"HAlign", "right"}, {"VAlign", "center"}},
         {{{{"Top", 5}, {"Width", 50}, {"Height", 10}}, 150, 5, 50, 10},
          {{{"Left", 5}, {"Width", 50}, {"Height", 10}}, 5, 45, 50, 10}}},
        // Four equal gaps; what is hidden counts for them, too.
        {{{"Orientation", "row"}, {"HAlign", "fill"}, {"VAlign", "bottom"}},
         {{{{"Width", 20}, {"Height", 10}}, 26, 88, 20, 10},
          {{{"Width", 99}, {"Height", 9}, {"Visible", 0}}, 0, 0, 99, 9},
          {{{"Width", 80}, {"Height", 98}}, 70, 2, 80, 98}}},
        {{{"Orientation", "row"}, {"HAlign", "right"}, {"SameWidths", 1}},
         {{{{"Width", 20}, {"Height", 10}}, 116, 2, 40, 10},
          {{{"Width", 40}, {"Height", 10}}, 158, 2, 40, 10}}},
        // None sticks out.
        {{{"Orientation", "row"}, {"HAlign", "right"}, {"Spacing", 12}},
         {{{{"Width", 60}, {"Height", 10}}, 66, 2, 60, 10},
          {{{"Width", 60}, {"Height", 10}}, 138, 2, 60, 10}}},
        {{{"Orientation", "col"}, {"VAlign", "bottom"}, {"Spacing", 12}},
         {{{{"Width", 60}, {"Height", 10}}, 2, 66, 60, 10},
          {{{"Width", 60}, {"Height", 10}}, 2, 88, 60, 10}}},
        // Only the first one moves.
        {{{"Orientation", "col"}, {"VAlign", "fill"}, {"HAlign", "center"}},
         {{{{"Width", 20}, {"Height", 10}}, 88, 27, 20, 10},
          {{{"Width", 40}, {"Height", 11}}, 78, 39, 40, 11}}},
        {{{"Orientation", "col"}, {"VAlign", "center"}, {"Spacing", 6}},
         {{{{"Width", 20}, {"Height", 10}}, 2, 40, 20, 10},
          {{{"Width", 40}, {"Height", 10}}, 2, 56, 40, 10}}},
    };
    for (size_t number = 0; number < std::size(cases); ++number) {
        const Object form = New("EFORM");
        NamedThings settings = cases[number].panel;
        settings.insert(settings.end(), {{"Form", form}, {"Width", 200}, {"Height", 100}});
        const Object panel = New("EPanel", settings);
        std::vector<Object> children;
        for (const Child& child : cases[number].children) {
            NamedThings values = child.values;
            values.push_back({"Panel", panel});
            children.push_back(New("ERectCtrl", values));
        }
        EXPECT_EQ(panel.Call("RecalcLayout"), 1);
        for (size_t i = 0; i < children.size(); ++i) {
            const Child& child = cases[number].children[i];
            const Object& object = children[i];
            EXPECT_EQ(
                (Numbers{object["ActualLeft"].As<int32_t>(), object["ActualTop"].As<int32_t>(),
                         object["ActualWidth"].As<int32_t>(),
                         object["ActualHeight"].As<int32_t>()}),
                (Numbers{child.left, child.top, child.width, child.height}))
                << "panel " << number << ", child " << i;
        }
    }
}

// ---- Menus ----

TEST_F(FormsTest, PutMenusIntoMenus) {
    const Object bar = New("EMENUBAR"), file = New("EMENU", {{"Name", "file"}, {"AppendTo", bar}});
    const Object open = New("EMENUITEM", {{"Name", "open"}, {"Parent", file}});
    const Object line = New("EMENUSEPARATOR", {{"Name", "line"}, {"Caption", "x"}});
    EXPECT_EQ(line["Caption"], "");
    const struct {
        const Object& object;
        const char* method;
        NamedThings arguments;
        int32_t status;
    } cases[] = {
        {line, "Insert", {{"Before", open}}, 0},
        {line, "Insert", {{"Before", bar}}, -2408},
        {line, "Insert", {{"Before", 1}}, -2408},
        {line, "Insert", {}, -2407},
        {line, "Append", {{"To", open}}, -2408},
        {bar, "Append", {{"To", file}}, -2408},  // it would be in itself
        {file, "Append", {{"To", file}}, -2408},
        {file, "Find", {}, -2407},
        {file, "Vanish", {}, 0},
    };
    for (const auto& row : cases) {
        row.object.Call(row.method, row.arguments);
        EXPECT_EQ(lastStatus, row.status) << row.method;
    }
    EXPECT_EQ(file["FirstChildItem"], Thing(line));
    EXPECT_EQ(open["PrevItemInMenu"], Thing(line));
    EXPECT_EQ(bar.Call("Find", {{"Name", "open"}}), Thing(open));
    EXPECT_EQ(bar.Call("Find", {{"Name", "Open"}}), std::monostate());
    EXPECT_EQ(file.Set("Enabled", "False"), 0);
    EXPECT_EQ(file["Enabled"], 0);
    EXPECT_EQ(open.ToText(), "EMENUITEM{Name=open}");
    file.Call("Remove");
    EXPECT_EQ(bar["MenuCount"], 0);
    file.Delete();
    EXPECT_FALSE(open.IsLive());
}
