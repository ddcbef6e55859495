#include "tests/unit/corvak/shown_form.h"

#include <commctrl.h>

#include <functional>

namespace {
struct ControlsTreeTest : ShownFormTest {
    Thing Insert(const char* text, const Thing& parent = {}, const Thing& after = {}) const {
        return tree.Call("InsertNode", {{"Text", text}, {"Parent", parent}, {"After", after}});
    }
    // The texts as they stand, with those below in brackets.
    std::string Outline(Thing node) const {
        std::string outline;
        for (; node != Thing(uint64_t{0}); node = tree.Call("GetNextSibling", {{"Node", node}})) {
            outline += tree.Call("GetNodeText", {{"Node", node}}).As<std::string>();
            if (tree.Call("HasChildren", {{"Node", node}}) == 1)
                outline += "(" + Outline(tree.Call("GetFirstChild", {{"Node", node}})) + ")";
        }
        return outline;
    }

    const Object tree = Control("ETreeCtrl");
};
}  // namespace

TEST_F(ControlsTreeTest, HoldsNodesInTheWindow) {
    EXPECT_EQ(Insert("lost"), 0);
    EXPECT_EQ(tree.Call("GetFirstChild", {{"Node", uint64_t{7}}}), 0);
    tree.Set("Indent", 40);
    EXPECT_EQ(tree["Indent"], 0);
    Show();
    EXPECT_EQ(tree["Indent"], 40);
    const Thing c = Insert("c"), a = Insert("a", "root", "FIRST");
    Insert("b", {}, a);
    Insert("y", c);
    Insert("x", c, "sort");
    Insert("z", c, a);  // not a place among c's
    EXPECT_EQ(Outline(tree["RootNode"]), "abc(xyz)");
    EXPECT_EQ(tree["NodeCount"], 6);
    const Thing none = Insert("d", "elsewhere");
    EXPECT_EQ(none, -2511);
    EXPECT_EQ(lastStatus, -2511);

    const std::string text(1000, 'n');
    EXPECT_EQ(tree.Call("SetNodeText", {{"Node", a}, {"NodeText", text}}), 1);
    EXPECT_EQ(tree.Call("GetNodeText", {{"FuncArg1", a}}), text);
    tree.Call("SetNodeData", {{"Node", a}, {"Data", -5}});
    EXPECT_EQ(tree.Call("GetNodeData", {{"Node", a}}), -5);
    tree.Call("GetNodeData", {{"Node", 1}});
    EXPECT_EQ(lastStatus, -2511);
    tree.Call("GetNodeData", {{"Colour", a}});
    EXPECT_EQ(lastStatus, -2408);

    // Windows would follow these into freed memory.
    const Thing below = tree.Call("GetFirstChild", {{"Node", c}});
    EXPECT_EQ(tree.Call("DeleteNode", {{"Node", c}}), 1);
    const std::initializer_list<Thing> allGone = {c, below, Thing(uint64_t{0x1234})};
    for (const Thing& gone : allGone)
        for (const char* method : {"DeleteNode", "GetNodeText", "ExpandNode", "SelectNode"})
            EXPECT_EQ(tree.Call(method, {{"Node", gone}}), 0) << method;
    // Windows may give a new one the number of one that is gone, so they come last.
    for (const Thing& gone : allGone) Insert("root", gone, gone);
    EXPECT_EQ(tree["NodeCount"], 5);
    tree.Call("DeleteAllNodes");
    EXPECT_EQ(tree["NodeCount"], 0);
    EXPECT_EQ(tree.Call("GetNodeText", {{"Node", a}}), 0);
}

TEST_F(ControlsTreeTest, AsksHandlers) {
    tree.Set("CheckBoxes", 1);
    Show();
    const Thing first = Insert("first"), second = Insert("second"), child = Insert("child", first);
    std::string calls;
    bool refuse = false;
    NamedThings last;
    fakeEngine.onCall = [&](const Routine& routine, const NamedThings& variables) {
        calls += routine.name + " ";
        last = variables;
        if (refuse) tree.Set("CancelOp", 1);
        return 0;
    };
    for (const char* event :
         {"OnSelChanging", "OnSelChanged", "OnNodeExpanding", "OnNodeExpanded", "OnEndEditLabel"})
        tree.Set(event, Routine{event});

    tree.Set("SelectedNode", first);
    EXPECT_EQ(calls, "OnSelChanging OnSelChanged ");
    EXPECT_EQ(last.at(2), (NamedThings::value_type("EOldNodeHdl", uint64_t{0})));
    EXPECT_EQ(last.at(3), (NamedThings::value_type("ENewNodeHdl", first)));
    refuse = true;
    tree.Call("SelectNode", {{"Node", second}});
    EXPECT_EQ(tree["SelectedNode"], first);
    EXPECT_EQ(tree["CancelOp"], 0);
    const HWND view = WindowOf(tree);
    SendMessageW(view, WM_KEYDOWN, VK_RIGHT, 0);
    const auto node = reinterpret_cast<HTREEITEM>(first.As<uint64_t>());
    EXPECT_FALSE(TreeView_GetItemState(view, node, TVIS_EXPANDED) & TVIS_EXPANDED);
    refuse = false;
    SendMessageW(view, WM_KEYDOWN, VK_RIGHT, 0);
    EXPECT_TRUE(TreeView_GetItemState(view, node, TVIS_EXPANDED) & TVIS_EXPANDED);

    EXPECT_EQ(tree.Call("IsChecked", {{"Node", child}}), 0);
    tree.Call("SetCheck", {{"Node", child}});
    EXPECT_EQ(tree.Call("IsChecked", {{"Node", child}}), 1);
}

TEST_F(ControlsTreeTest, KeepsWhatWasCheckedBeforeItIsSeen) {
    tree.Set("CheckBoxes", 1);
    form.Set("OnInitForm", Routine{"Init"});
    Thing node;
    fakeEngine.onCall = [&](const Routine&, const NamedThings&) {
        node = Insert("checked");
        tree.Call("SetCheck", {{"Node", node}});
        return 0;
    };
    Show();
    HandleMessages();
    UpdateWindow(WindowOf(tree));
    EXPECT_EQ(tree.Call("IsChecked", {{"Node", node}}), 1);
    tree.Set("IsTabStop", 0);  // nor does another property take the boxes away
    EXPECT_TRUE(GetWindowLongW(WindowOf(tree), GWL_STYLE) & TVS_CHECKBOXES);
}

TEST_F(ControlsTreeTest, LetsLabelsBeEdited) {
    tree.Set("EditLabels", 1);
    Show();
    const Thing node = Insert("first");
    const HWND view = WindowOf(tree);
    SetActiveWindow(window);
    const auto type = [&](const wchar_t* text) {
        SetFocus(view);
        const auto edit = reinterpret_cast<HWND>(
            SendMessageW(view, TVM_EDITLABELW, 0, static_cast<LPARAM>(node.As<uint64_t>())));
        for (; *text; ++text) SendMessageW(edit, WM_CHAR, *text, 0);
        SendMessageW(edit, WM_KEYDOWN, VK_RETURN, 0);
        return tree.Call("GetNodeText", {{"Node", node}});
    };
    EXPECT_EQ(type(L"\u00C4"), "\xC4");

    bool refuse = false;
    Thing text;
    fakeEngine.onCall = [&](const Routine&, const NamedThings& variables) {
        text = variables.at(2).second;
        return refuse ? tree.Set("CancelOp", 1) : 0;
    };
    tree.Set("OnEndEditLabel", Routine{"End"});
    EXPECT_EQ(type(L"typed"), "typed");
    refuse = true;
    EXPECT_EQ(type(L"refused"), "typed");
    EXPECT_EQ(text, "refused");
}

// The window goes on with a node when a handler has returned.
TEST_F(ControlsTreeTest, LetsItsHandlersDeleteNodes) {
    tree.Set("EditLabels", 1);
    Show();
    const HWND view = WindowOf(tree);
    SetActiveWindow(window);
    const auto editLabel = [&] {
        SetFocus(view);
        const auto edit = reinterpret_cast<HWND>(SendMessageW(
            view, TVM_EDITLABELW, 0, reinterpret_cast<LPARAM>(TreeView_GetRoot(view))));
        SendMessageW(edit, WM_SETTEXT, 0, 0);
        SendMessageW(edit, WM_KEYDOWN, VK_RETURN, 0);
    };
    const auto select = [&] { tree.Set("SelectedNode", tree["RootNode"]); };
    const std::pair<const char*, std::function<void()>> events[] = {
        {"OnSelChanging", select},
        {"OnSelChanged", select},
        {"OnNodeExpanding", [&] { SendMessageW(view, WM_KEYDOWN, VK_RIGHT, 0); }},
        {"OnBeginEditLabel", editLabel},
        {"OnEndEditLabel", editLabel},
        {"OnKillFocus", editLabel},
    };
    for (const auto& [event, happens] : events) {
        SCOPED_TRACE(event);
        tree.Call("DeleteAllNodes");
        const Thing first = Insert("first"), second = Insert("second");
        Insert("child", first);
        if (event == std::string("OnNodeExpanding")) select();
        tree.Set(event, Routine{event});
        int32_t calls = 0;
        fakeEngine.onCall = [&](const Routine&, const NamedThings&) {
            if (calls++) return 0;
            EXPECT_EQ(tree.Call("DeleteNode", {{"Node", first}}), 1);
            EXPECT_EQ(tree.Call("GetNodeText", {{"Node", first}}), 0);
            EXPECT_EQ(tree["NodeCount"], 1);
            EXPECT_EQ(tree["RootNode"], second);
            EXPECT_EQ(TreeView_GetCount(view), 3);
            return 0;
        };
        happens();
        EXPECT_GT(calls, 0);
        for (int32_t i = 0; i < 100 && TreeView_GetCount(view) > 1; ++i) {
            Sleep(10);
            HandleMessages();
        }
        EXPECT_EQ(TreeView_GetCount(view), 1);
        EXPECT_EQ(Outline(tree["RootNode"]), "second");
        fakeEngine.onCall = nullptr;
        tree.Set(event, Thing());
    }
}

TEST_F(ControlsTreeTest, ANodeIsResetWithoutThoseBelow) {
    Show();
    const Thing parent = Insert("parent");
    Insert("child", parent);
    tree.Call("ExpandNode", {{"Node", parent}});
    tree.Call("CollapseAndResetNode", {{"Node", parent}});
    EXPECT_EQ(tree["NodeCount"], 1);
    Insert("other", parent);
    EXPECT_EQ(tree["NodeCount"], 2);
}

TEST_F(ControlsTreeTest, FillsFast) {
    Show();
    const Thing parent = Insert("parent");
    ExpectSteadyPace([&](int32_t number) { Insert("node", number % 2 ? parent : Thing()); });
    tree.Call("ExpandNode", {{"Node", parent}});
    HandleMessages();
    EXPECT_EQ(tree["NodeCount"], 10001);
}

TEST_F(ControlsTreeTest, EmptiesFast) {
    Show();
    const auto empty = [&] {
        for (int32_t number = 0; number < 10000; ++number) Insert("node");
        ExpectSteadyPace([&](int32_t) { tree.Call("DeleteNode", {{"Node", tree["RootNode"]}}); });
        EXPECT_EQ(tree["RootNode"], Thing(uint64_t{0}));
    };
    empty();
    // The window still has the nodes that its own handler deletes.
    fakeEngine.onCall = [&](const Routine&, const NamedThings&) {
        fakeEngine.onCall = nullptr;
        tree.Call("DeleteNode", {{"Node", tree["RootNode"]}});
        empty();
        const Thing added = Insert("added");
        EXPECT_EQ(tree["RootNode"], added);
        return 0;
    };
    tree.Set("OnSelChanged", Routine{"Empty"});
    tree.Call("SelectNode", {{"Node", Insert("selected")}});
    HandleMessages();
    EXPECT_EQ(tree["NodeCount"], 1);
}
