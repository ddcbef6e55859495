#include "tests/checking_heap/checking_heap.h"
#include "tests/unit/corvak/fake_engine.h"

using ShortageTest = CorvakTest;

static void UseEverything() {
    const Object database = New("EDB", {{"ConnectString", "DRIVER=SQLite3;Database=:memory:"}});
    if (!database.Handle()) return;
    database.Call("Open");
    const Object query = New("EQUERY", {{"Database", database}});
    if (query.Handle()) {
        query.Call("RunQuery", {{"Select", "SELECT 'a text that is long enough for a block', 2"}});
        query[Thing(1)];
    }
    database.Call("SqlCommand", {{"Command", "A wrong command"}});
    database.Set("UserString", "another text that needs a block");
    const Object words = New("EACTIVEXOBJECT", {{"PROGID", "Scripting.Dictionary"}});
    if (words.Handle()) words.Call("Add", {{"a", "a text that is long enough"}, {"b", words}});
    const Object date = New("EDATETIME", {{"VALUE", "20240229"}});
    if (date.Handle()) date.Call("Format", {{"FormatStr", "%d.%m.%Y, and some more text"}});
    const Object file = New("EFILEINFO", {{"FILENAME", "C:\\windows\\*.*"}});
    if (file.Handle()) file["FILEPATH"];
}

// Whichever block can't be had, nothing is left behind and the next call works.
TEST_F(ShortageTest, EndsACallAndNothingElse) {
    UseEverything();
    bool hasFailed = true;
    int64_t after = 0;
    for (; hasFailed; ++after) {
        FailingAllocation failing(after);
        try {
            UseEverything();
        } catch (const std::bad_alloc&) {  // in the test itself
        }
        failing.End();
        hasFailed = failing.HasFailed();
        DropLooseValues();
        CollectGarbage();
    }
    EXPECT_GT(after, 30);
}
