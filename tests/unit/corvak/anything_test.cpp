#include <algorithm>
#include <random>

#include "corvak/iface/ext_types.h"
#include "tests/checking_heap/checking_heap.h"
#include "tests/unit/corvak/fake_engine.h"

// Calls whatever there is with whatever comes.
class AnythingTest : public CorvakTest {
  protected:
    ~AnythingTest() override { objects_.clear(); }
    AnythingTest() {
        const Object database = New("EDB", {{"ConnectString", "DRIVER=SQLite3;Database=:memory:"}});
        database.Call("Open");
        database.Call("SqlCommand", {{"Command", "CREATE TABLE t AS SELECT 1 AS a, 'x' AS b"}});
        const Object query = New("EQUERY", {{"Database", database}, {"Select", "SELECT * FROM t"}});
        query.Call("RunQuery");
        objects_ = {database,
                    query,
                    query["Fields"],
                    query["CurrField"],
                    New("EDATETIME"),
                    New("ETIMESPAN"),
                    New("EFILEINFO", {{"FILENAME", "*.*"}}),
                    New("EACTIVEXOBJECT", {{"PROGID", "Scripting.Dictionary"}}),
                    GetDefaultObject("EODBCINFO")};
    }

    size_t Below(size_t limit) { return random_() % limit; }
    template <class List>
    const auto& Pick(const List& list) {
        return list[Below(list.size())];
    }
    Thing AnyThing() {
        static const std::vector<Thing> things = {Thing(),
                                                  0,
                                                  1,
                                                  -1,
                                                  2,
                                                  7,
                                                  INT32_MIN,
                                                  INT32_MAX,
                                                  0.5,
                                                  1e300,
                                                  -1e300,
                                                  "",
                                                  "a",
                                                  "Add",
                                                  "Count",
                                                  "20240229",
                                                  "2024",
                                                  "CLEAR",
                                                  "12:13:14",
                                                  "SELECT a, b FROM t",
                                                  "SELECT 1",
                                                  "DROP TABLE t",
                                                  "%Y %q %",
                                                  "%D",
                                                  "UIntList",
                                                  "Utf8",
                                                  "\xFF\xFE",
                                                  std::string(3000, '%'),
                                                  Texts{"a", "b"},
                                                  Texts{},
                                                  Numbers{1},
                                                  uint64_t{5},
                                                  Routine{"SubX"}};
        return Below(4) ? Pick(things) : Thing(Pick(objects_));
    }
    std::string AnyName(const Object& object) {
        static const Texts names = {"VALUE",
                                    "Add",
                                    "Subtract",
                                    "Format",
                                    "FormatStr",
                                    "SetFromFileName",
                                    "FileName",
                                    "GetNext",
                                    "GetFirst",
                                    "GetLast",
                                    "GetPrev",
                                    "GetRecord",
                                    "RunQuery",
                                    "RunSqlTables",
                                    "RunSqlColumns",
                                    "Close",
                                    "Open",
                                    "SqlCommand",
                                    "Command",
                                    "Unicode",
                                    "Refresh",
                                    "Clear",
                                    "SetCurrTime",
                                    "FuncArg1",
                                    "FuncArg2",
                                    "FuncArg5",
                                    "FuncArg99",
                                    "ZymRunMethod",
                                    "ZymGetProperty",
                                    "ZymSetProperty",
                                    "ZymSetPropertyByIndex",
                                    "Item",
                                    "Keys",
                                    "Exists",
                                    "Nonsense",
                                    "",
                                    "Database",
                                    "Select",
                                    "Translate",
                                    "UserData",
                                    "CursorName",
                                    "TableTypes",
                                    "a",
                                    "B"};
        const Texts own = object.PropertyNames(static_cast<int32_t>(Below(3)));
        return own.empty() || Below(2) ? Pick(names) : Pick(own);
    }
    void Step() {
        const Object object = Pick(objects_);
        const std::string name = AnyName(object);
        switch (Below(9)) {
            case 0:
            case 1:
                return Keep(object[name.c_str()]);
            case 2:
                return void(object.Set(name.c_str(), AnyThing()));
            case 3:
                return Keep(object[AnyThing()]);
            case 4:
                return void(object.ToText(static_cast<int32_t>(Below(140))));
            case 5:
                return Keep(object.Default());
            case 6:
                if (Below(200) == 0) object.Delete();
                return CollectGarbage();
            default: {
                NamedThings arguments;
                for (size_t i = Below(4); i > 0; --i)
                    arguments.emplace_back(AnyName(object), AnyThing());
                return Keep(object.Call(name.c_str(), arguments));
            }
        }
    }
    void Keep(const Thing& thing) {
        if (!std::holds_alternative<ZymObjectInterface*>(thing)) return;
        if (objects_.size() > 40) objects_.erase(objects_.begin() + 9 + Below(20));
        objects_.emplace_back(thing);
    }

    std::mt19937 random_{GTEST_FLAG_GET(random_seed) + 1u};
    std::vector<Object> objects_;
};

TEST_F(AnythingTest, ComesToAnEnd) {
    for (int i = 0; i < 5000; ++i) {
        fakeEngine.encoding = Below(2) ? 16 : 3;
        Step();
    }
}
