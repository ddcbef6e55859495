// Builds forms at random, shows them, types and clicks, while their handlers do the same.
#include <random>

#include "corvak/forms/form.h"
#include "tests/checking_heap/checking_heap.h"
#include "tests/unit/corvak/fake_engine.h"

namespace {

// A random walk over the objects of forms. `Run` seeds `random_` and then alternates between a
// `Step`, which does one thing to one of `objects_`, and the messages that are waiting. Handlers
// set along the way end in `onCall`, which takes further steps while the library is still inside
// the call that raised the event. So objects get changed, deleted and added in the middle of their
// own events.
class AnyFormTest : public CorvakTest {
  protected:
    AnyFormTest() {
        // Steps can raise events that lead back here, so `depth_` bounds the nesting: handlers
        // entered at depth 0 to 3 take up to three steps, and one entered at depth 4 returns at
        // once. The name of the routine does not matter, as all handlers do the same.
        fakeEngine.onCall = [this](const Routine&, const NamedThings&) {
            if (depth_ > 3) return 0;
            ++depth_;
            for (size_t steps = Below(4); steps > 0; --steps) Step();
            --depth_;
            return 0;
        };
    }
    // The engine is global and outlives the test, while `onCall` holds `this`. It goes first, so
    // that nothing set off by releasing the objects can take a step on a list that is being
    // cleared.
    ~AnyFormTest() override {
        fakeEngine.onCall = nullptr;
        objects_.clear();
    }

    void Run(uint32_t seed, int32_t steps) {
        random_.seed(seed);
        for (int32_t i = 0; i < steps; ++i) {
            Step();
            HandleMessages();
        }
        // Clearing the list gives up just the test's own hold on the objects, so they are deleted
        // explicitly before. Messages still in the queue are handled last, so that they do not run
        // into the next seed.
        for (const Object& object : objects_) object.Delete();
        objects_.clear();
        HandleMessages();
    }

  private:
    // Gives 0 to `limit` - 1, so `Below(4)` is 0 to 3. `limit` must not be 0, which is why callers
    // look for an empty list first.
    size_t Below(size_t limit) { return random_() % limit; }
    template <class List>
    const auto& Pick(const List& list) {
        return list[Below(std::size(list))];
    }

    // Once there are nodes, a third of the values are nodes. The rest split two to one between the
    // fixed things and objects, so about 4/9 are fixed and 2/9 objects. Nothing fits the value to
    // its use: a width may get a text, a caption a routine or Null.
    Thing AnyThing() {
        static const std::vector<Thing> things = {0,          1,
                                                  -1,         2,
                                                  30,         300,
                                                  0.3,        "",
                                                  "a",        "row",
                                                  "col",      "fill",
                                                  "right",    "center",
                                                  "b\nc",     "&d",
                                                  "direct",   "TRUE",
                                                  "Bold",     "Ctrl+A",
                                                  "Question", Routine{"Handler"},
                                                  Thing()};
        if (!nodes_.empty() && Below(3) == 0) return Pick(nodes_);
        return Below(3) || objects_.empty() ? Pick(things) : Thing(Pick(objects_));
    }

    void Step() {
        // Names that stand twice, here and in `methods`, come up twice as often. Panels, menu
        // items, trees and grids get more weight because of that.
        static const char* const types[] = {
            "EFORM",        "EPanel",        "EPanel",     "EBUTTON",      "ECHECKBOX",
            "ERADIOBUTTON", "ELABEL",        "ERectCtrl",  "EImageBox",    "EGROUPBOX",
            "EMENUBAR",     "EMENU",         "EMENUITEM",  "EMENUITEM",    "EMENUSEPARATOR",
            "EEDIT",        "EMEdit",        "ERichEdit",  "ELISTBOX",     "EDROPDOWNBOX",
            "ETABCTRL",     "EDateTimeCtrl", "ESCROLLBAR", "EPROGRESSBAR", "EAnimateCtrl",
            "ETreeCtrl",    "ETreeCtrl",     "EGridCtrl",  "EGridCtrl"};
        static const char* const methods[] = {"ShowModeless",
                                              "ShowModeless",
                                              "RecalcLayout",
                                              "BringToTop",
                                              "Insert",
                                              "Append",
                                              "Append",
                                              "Remove",
                                              "DumpControl",
                                              "FindControl",
                                              "DumpFormControls",
                                              "InsertText",
                                              "Undo",
                                              "Clear",
                                              "Cut",
                                              "Copy",
                                              "Paste",
                                              "PasteRtf",
                                              "SelectAll",
                                              "GetLine",
                                              "FindText",
                                              "LoadTextFromFile",
                                              "AddString",
                                              "AddString",
                                              "DeleteString",
                                              "GetString",
                                              "FindString",
                                              "SelectString",
                                              "AddTab",
                                              "AddTab",
                                              "DeleteTab",
                                              "GetTabText",
                                              "SetTabText",
                                              "SetRange",
                                              "Open",
                                              "Play",
                                              "Seek",
                                              "Stop",
                                              "Close",
                                              "DeleteAllNodes",
                                              "InsertNode",
                                              "InsertNode",
                                              "InsertNode",
                                              "DeleteNode",
                                              "GetFirstChild",
                                              "GetNextSibling",
                                              "GetParent",
                                              "IsChecked",
                                              "SetCheck",
                                              "GetNodeText",
                                              "SetNodeText",
                                              "ExpandNode",
                                              "ToggleNode",
                                              "CollapseAndResetNode",
                                              "SelectNode",
                                              "EnsureNodeVisible",
                                              "ClearNonFixedRows",
                                              "InsertRow",
                                              "InsertRow",
                                              "InsertCol",
                                              "InsertCol",
                                              "DeleteRow",
                                              "DeleteCol",
                                              "SelectRow",
                                              "SelectCol",
                                              "SetCellText",
                                              "GetCellText",
                                              "SetCellFormat",
                                              "SetRowHeight",
                                              "SetColWidth",
                                              "SetSel",
                                              "EnsureVisible",
                                              "SetCellFontInfo",
                                              "AutoSizeAll",
                                              "AutoSizeRow",
                                              "AutoSizeColumn",
                                              "ExpandAllToFit",
                                              "ExpandLastColToFit",
                                              "SortColumn",
                                              "SetCurrCell",
                                              "GetCellTextWidth"};
        static const char* const handlers[] = {
            "OnClick",        "OnSize",          "OnMove",         "OnInitForm",
            "OnSetFocus",     "OnKillFocus",     "OnClose",        "OnRightClick",
            "OnChange",       "OnSelChange",     "OnSelChanging",  "OnDblClick",
            "OnSelChanged",   "OnNodeExpanding", "OnNodeExpanded", "OnBeginEditLabel",
            "OnEndEditLabel", "OnBeginEdit",     "OnEndEdit",      "OnDateTimeChange"};
        // Keeps the walk supplied: a run begins with forms, and later steps have something to pick
        // from and to use as a parent.
        if (objects_.size() < 3) {
            Add("EFORM");
            return;
        }
        // A copy, not a reference into the list: the calls below can run handlers that add to
        // `objects_` or erase from it, and the copy also keeps the object while it is in use.
        const Object object = Pick(objects_);
        const Texts names = object.PropertyNames(static_cast<int32_t>(Below(3)));
        // Of twelve draws, three add an object, two call a method, one sets a handler, two set a
        // property, one reads one, one drops an object, and the last two, 10 and 11, go to its
        // window.
        switch (Below(12)) {
            case 0:
            case 1:
            case 2:
                if (objects_.size() < 40) Add(Pick(types));
                break;
            case 3:
            case 4:
                // The method is picked without a look at the type, so a button may be told to
                // insert a row. The status is not checked, since refusing is a proper answer.
                Keep(object.Call(Pick(methods), {{"FuncArg1", AnyThing()},
                                                 {"FuncArg2", AnyThing()},
                                                 {"FuncArg3", AnyThing()}}));
                break;
            case 5:
                object.Set(Pick(handlers), Routine{"Handler"});
                break;
            case 6:
            case 7:
                if (!names.empty()) object.Set(Pick(names).c_str(), AnyThing());
                break;
            case 8:
                if (!names.empty()) object[Pick(names).c_str()];
                break;
            case 9:
                // The entry that leaves the list is drawn anew and need not be the object just
                // deleted. So later steps may still use a deleted object, and a live one may lose
                // the test's hold on it.
                if (Below(2)) object.Delete();
                objects_.erase(objects_.begin() + Below(objects_.size()));
                break;
            default:
                UseWindow(object);
        }
    }

    // Of all results just the `uint64_t` ones are kept, so that `AnyThing` can hand them back to
    // later calls, also to other trees.
    void Keep(const Thing& thing) {
        if (std::holds_alternative<uint64_t>(thing)) nodes_.push_back(thing);
    }

    // The parent may be of any type, or Null for the first object. All objects share the name "a",
    // which is also among the fixed things, so a search by name can ask for it. Where the library
    // refuses to create the object, the handle is null and nothing is kept.
    void Add(const char* type) {
        const Thing parent = objects_.empty() ? Thing() : Thing(Pick(objects_));
        const Object object = New(type, {{"Form", parent}, {"AppendTo", parent}, {"Name", "a"}});
        if (object.Handle()) objects_.push_back(object);
    }

    void UseWindow(const Object& object) {
        // The cast gives null for objects that are no windows, and a window may have no handle
        // yet; both are passed over.
        auto* window = dynamic_cast<corvak::EWindow*>(corvak::ResolveObjectHandle(object.Handle()));
        HWND handle = window ? window->GetWindow() : nullptr;
        if (!handle) return;
        static const struct {
            UINT message;
            WPARAM value;
        } messages[] = {{WM_CHAR, VK_RETURN},    {WM_CHAR, VK_TAB},      {WM_CHAR, VK_ESCAPE},
                        {WM_CHAR, 'a'},          {BM_CLICK, 0},          {WM_CLOSE, 0},
                        {WM_RBUTTONDOWN, 0},     {WM_COMMAND, 3000},     {WM_COMMAND, 101},
                        {WM_COMMAND, IDOK},      {WM_COMMAND, 103},      {WM_KEYDOWN, 'A'},
                        {WM_KEYDOWN, VK_DOWN},   {WM_KEYDOWN, VK_RIGHT}, {WM_KEYDOWN, VK_F2},
                        {WM_KEYDOWN, VK_RETURN}, {WM_KEYDOWN, VK_TAB},   {WM_KEYDOWN, VK_END}};
        const auto& message = Pick(messages);
        // A tree would wait for the end of the click.
        if (message.message == WM_RBUTTONDOWN && window->ClassName() == std::string("ETreeCtrl"))
            return;
        // A posted message waits until the queue is handled, perhaps after further steps. A sent
        // one runs the window's procedure, and its handlers, before this returns. WM_CLOSE is sent
        // directly just to forms; for other windows that half of the draws does nothing.
        if (Below(2))
            PostMessageW(handle, message.message, message.value, 0);
        else if (message.message != WM_CLOSE || window->TypeId() == corvak::ExtTypeId::Form)
            SendMessageW(handle, message.message, message.value, 0);
    }

    // `PeekMessageW` returns at once when the queue is empty, where `GetMessageW` would wait. The
    // limit of 100 is needed because handlers can post new messages while these are handled.
    // `TranslateMessage` adds the WM_CHAR that belongs to a key.
    static void HandleMessages() {
        MSG message;
        for (int32_t i = 0; i < 100 && PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE); ++i) {
            TranslateMessage(&message);
            DispatchMessageW(&message);
        }
    }

    std::mt19937 random_;
    std::vector<Object> objects_;
    // `Run` does not empty this list, so nodes from earlier runs of the same test are passed on as
    // well.
    std::vector<Thing> nodes_;  // of trees that may be gone
    int32_t depth_ = 0;
};

}  // namespace

TEST_F(AnyFormTest, SurvivesAnything) {
    constexpr uint32_t runs = 20;
    // Each random seed of the test program gets its own block of 20 numbers: 0 gives 1 to 20, 1
    // gives 21 to 40. The trace puts the number into the message of a failed check.
    const uint32_t first = 1 + runs * GTEST_FLAG_GET(random_seed);
    for (uint32_t number = first; number < first + runs; ++number) {
        SCOPED_TRACE(number);
        Run(number, 150);
        CollectGarbage();
    }
}

// Repeats one fixed use of a form and lets an allocation fail at a later point each time. The loop
// ends with the first round in which none failed, as the use then got through to its end. There
// are no checks on results: it is enough that every round can be cleaned up and followed by
// another.
TEST_F(AnyFormTest, SurvivesAShortageOfMemory) {
    const auto useForm = [] {
        // With 28 characters the caption is longer than what `std::string` holds in place, so
        // copying it has to allocate and gives the shortage more places to strike.
        const Object form = New("EFORM", {{"Caption", "A caption that needs a block"}});
        if (!form.Handle()) return;
        const Object panel = New("EPanel", {{"Form", form}, {"Orientation", "row"}});
        New("EBUTTON", {{"Panel", panel}, {"Caption", "A caption that needs a block"}});
        const Object bar = New("EMENUBAR");
        New("EMENUITEM", {{"AppendTo", bar}, {"Caption", "A caption that needs a block"}});
        form.Set("MenuBar", bar);
        form.Call("ShowModeless");
        form.Call("RecalcLayout", {{"ResizeForm", 1}});
        form.Delete();
    };
    // One round without a shortage, so that whatever is set up just once, on first use, is there
    // before allocations begin to fail.
    useForm();
    bool hasFailed = true;
    for (int64_t after = 0; hasFailed; ++after) {
        FailingAllocation failing(after);
        try {
            useForm();
        } catch (const std::bad_alloc&) {  // in the test itself
        }
        // The shortage ends before the cleanup, which may need memory itself. Loose values go
        // before the garbage, since a value left by an interrupted call could still hold an object
        // and keep it from being collected.
        failing.End();
        hasFailed = failing.HasFailed();
        DropLooseValues();
        CollectGarbage();
    }
}
