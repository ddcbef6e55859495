/*
 * Drives the library's database, query and connection-info objects through real ODBC drivers and
 * checks values, row positions and failures. The parameterised tests run once on a SQLite file and
 * once on a PostgreSQL server; the later ones use a memory database, or none. A test opens a
 * database, sends commands that must succeed through Run, and gets a query standing on its first
 * row from Ask, whose columns Field reads. Failed SQL is recorded in the object's ErrorMsg,
 * ErrorCode and OdbcError, while lastStatus tells how the latest call into the library itself
 * went, so it has to be checked before the next access.
 */
#include <algorithm>

#include "base/windows_api.h"
#include "corvak/data/database.h"
#include "tests/unit/corvak/fake_engine.h"
#include "tests/unit/support/test_folder.h"

// The same on a file and on a real server.
class DatabasesTest : public WithFolder<CorvakTest>,
                      public testing::WithParamInterface<const char*> {
  protected:
    bool IsServer() const { return GetParam() == std::string("PostgreSQL"); }
    std::string ConnectString() const {
        // The server cases need POSTGRESQL_PORT in the environment, as a std::string can't be made
        // from the null that getenv gives otherwise.
        if (IsServer())
            return "DRIVER={PostgreSQL Unicode};Server=127.0.0.1;Database=postgres;Port=" +
                   std::string(getenv("POSTGRESQL_PORT"));
        // Timeout limits the wait for a locked file, which GoOnWhenAnotherIsInTheWay runs into.
        return "DRIVER=SQLite3;Timeout=300;Database=" + UnixPath("data.sqlite");
    }
    // The driver is no Windows program.
    std::string UnixPath(const char* name) const {
        using Convert = char*(CDECL*)(const wchar_t*);
        // Wine's own kernel32 exports this function and Windows' doesn't, so the SQLite cases need
        // Wine.
        const auto convert = reinterpret_cast<Convert>(
            GetProcAddress(GetModuleHandleA("kernel32"), "wine_get_unix_file_name"));
        char* path = convert((folder_ / name).wstring().c_str());
        // The path lies on the process heap and belongs to the caller, so it is copied before it
        // is freed.
        std::string copy(path);
        HeapFree(GetProcessHeap(), 0, path);
        return copy;
    }
    // Settings are appended to the connection string as they are, so they have to begin with a
    // semicolon, as in ";Fetch=1". User has to be set before Open: on an open connection it is
    // refused with -2523, as KeepTheirErrors shows.
    Object Open(const char* settings = "") const {
        const Object database = New("EDB", {{"ConnectString", ConnectString() + settings}});
        if (IsServer()) database.Set("User", "postgres");
        database.Set("Translate", 0);
        database.Call("Open");
        EXPECT_EQ(database["IsOpen"], 1) << database["ErrorMsg"];
        return database;
    }
    // For commands that have to succeed. A test that expects a failure calls SqlCommand itself and
    // looks at the error.
    static void Run(const Object& database, const std::string& command) {
        database.Call("SqlCommand", {{"Command", command}});
        EXPECT_EQ(database["ErrorMsg"], "No Error") << command;
    }
    // After RunQuery the query already stands on the first row, so its fields can be read without
    // a GetNext.
    static Object Ask(const Object& database, const std::string& select) {
        const Object query = New("EQUERY", {{"Database", database}, {"Select", select}});
        query.Call("RunQuery");
        EXPECT_EQ(query["ErrorMsg"], "No Error") << select;
        return query;
    }
    // Indexing a query gives a field object, and the field's default value is the content of the
    // current row. The index is a column number from 1 or a column name. A column that isn't there
    // fails the test in Object's constructor.
    static Thing Field(const Object& query, const Thing& index) {
        return Object(query[index]).Default();
    }
    // A server ends a connection by itself, a file's only goes when it is closed.
    void Break(const Object& database) const {
        // Closing stands in for the lost connection here, since no server process exists that
        // could be ended.
        if (!IsServer()) {
            database.Call("Close");
            return;
        }
        // The connection is asked for the number of its own server process, which a second
        // connection then ends.
        const Thing process = Field(Ask(database, "SELECT pg_backend_pid()"), 1);
        Run(Open(), "SELECT pg_terminate_backend(" + std::to_string(process.As<int32_t>()) + ")");
        // pg_terminate_backend only sends a signal, so the server gets a moment to really end the
        // process.
        Sleep(100);
    }
};
INSTANTIATE_TEST_SUITE_P(, DatabasesTest, testing::Values("SQLite", "PostgreSQL"),
                         [](const auto& info) { return std::string(info.param); });

// Writes five texts and a row of nulls, then reads them back in order and compares them byte by
// byte.
TEST_P(DatabasesTest, KeepEveryByte) {
    // Set before anything is sent, because the texts below hold UTF-8 bytes and the engine's
    // encoding decides how they become wide characters.
    fakeEngine.encoding = 16;
    const Object database = Open();
    // SendWholeTextsOrNone has the others.
    const std::string face = IsServer() ? "\xF0\x9F\x98\x80" : "";
    Run(database, "CREATE TABLE t (id INTEGER, price DOUBLE PRECISION, note TEXT)");
    // The fourth text is 1,000,002 bytes long and ends in a character of two bytes, so a text
    // fetched in pieces must neither lose its end nor break that character.
    const std::string texts[] = {"", "it''s; \"quoted\"", "\xC3\xA4\xE2\x82\xAC\n\t" + face,
                                 std::string(1'000'000, 'x') + "\xC3\xA4",
                                 std::string(2047, '\x01')};
    int32_t id = 0;
    for (const std::string& text : texts)
        Run(database, "INSERT INTO t VALUES (" + std::to_string(++id) + ", 0.5, '" + text + "')");
    Run(database, "INSERT INTO t VALUES (NULL, NULL, NULL)");
    Run(database, "UPDATE t SET price = 1 WHERE id = 99");  // no row is no error

    // SQLite sorts nulls first and PostgreSQL last. Sorting by "id IS NULL" first puts the row of
    // nulls at the end on both.
    const Object query = Ask(database, "SELECT id, price, note FROM t ORDER BY id IS NULL, id");
    EXPECT_EQ(query["NumCols"], 3);
    id = 0;
    for (std::string text : texts) {
        // The doubled quote was only SQL's way to write one. Taking out the character at index 2
        // turns it''s into it's, which is what the table holds.
        if (text.starts_with("it")) text.erase(2, 1);
        EXPECT_EQ(Field(query, 1), ++id);
        // The column was created as price, so names are found whatever their case.
        EXPECT_EQ(Field(query, "PRICE"), 0.5);
        // EXPECT_EQ would print the whole text when it fails, up to a million characters.
        EXPECT_TRUE(Field(query, 3) == Thing(text)) << id;
        query.Call("GetNext");
    }
    // A null number comes back as Null, but a null text as an empty text.
    EXPECT_EQ(Field(query, 1), std::monostate());
    EXPECT_EQ(Field(query, 2), std::monostate());
    EXPECT_EQ(Field(query, 3), "");
    // Standing on the last row is not yet the end. The GetNext that finds no further row still
    // returns 0, and then AtEof is 1.
    EXPECT_EQ(query["AtEof"], 0);
    EXPECT_EQ(query.Call("GetNext"), 0);
    EXPECT_EQ(query["AtEof"], 1);
    Run(database, "DROP TABLE t");
}

// Otherwise a count and 1 would be 21, and a "no" would be true.
TEST_P(DatabasesTest, GiveEveryWholeNumberAsInteger) {
    const Object database = Open();
    Run(database, "CREATE TABLE t (id BIGINT, done BOOLEAN)");
    // What fits into 32 bits comes as an integer, anything larger as text: 2147483648 is one more
    // than INT32_MAX. 9007199254740993 is 2^53 + 1, the first whole number that a double can't
    // hold.
    const std::pair<const char*, Thing> ids[] = {
        {"2", 2},
        {"-2147483648", INT32_MIN},
        {"2147483648", "2147483648"},
        {"9007199254740993", "9007199254740993"},  // a Real would end in 2
        {"NULL", std::monostate()},
    };
    // PostgreSQL doesn't accept the integer 0 for a BOOLEAN column.
    const char* const no = IsServer() ? "false" : "0";
    for (const auto& [id, value] : ids) {
        Run(database, std::string("INSERT INTO t VALUES (") + id + ", " + no + ")");
        const Object query = Ask(database, "SELECT id, done FROM t");
        EXPECT_EQ(Object(query["CurrField"])["SqlTypeStr"], "BIGINT");
        EXPECT_EQ(Field(query, 1), value);
        EXPECT_EQ(Field(query, 2), 0);
        EXPECT_EQ(Field(Ask(database, "SELECT count(*) FROM t"), 1), 1);
        // The table is emptied each time round, so the new row is the first one and the count
        // stays 1.
        Run(database, "DELETE FROM t");
    }
    Run(database, "DROP TABLE t");
}

TEST_P(DatabasesTest, WalkInEveryDirection) {
    const Object database = Open();
    const Object query =
        Ask(database, "SELECT 1 AS n UNION ALL SELECT 2 UNION ALL SELECT 3 ORDER BY n");
    // Every step starts where the one before it stopped, so their order matters. A step past an
    // end keeps the row's values and only sets the flag: GetNext on row 3 still shows 3, with
    // AtEof 1. The GetPrev after it leads back onto row 3, not to row 2. GetRecord 9 likewise
    // keeps row 2 and sets AtEof.
    const struct {
        const char* method;
        Thing number, field, atStart, atEnd;
    } steps[] = {
        {"GetNext", 0, 2, 0, 0},   {"GetLast", 0, 3, 0, 0},   {"GetNext", 0, 3, 0, 1},
        {"GetPrev", 0, 3, 0, 0},   {"GetFirst", 0, 1, 0, 0},  {"GetPrev", 0, 1, 1, 0},
        {"GetRecord", 2, 2, 0, 0}, {"GetRecord", 9, 2, 0, 1}, {"GetRecord", 1, 1, 0, 0},
    };
    for (const auto& [method, number, field, atStart, atEnd] : steps) {
        const NamedThings record = {{"RecordNumber", number}};
        // The fourth letter tells GetRecord from the other methods, which get no arguments.
        EXPECT_EQ(query.Call(method, method[3] == 'R' ? record : NamedThings()), 0);
        EXPECT_EQ(query["ErrorMsg"], "No Error") << method;
        EXPECT_EQ(Field(query, 1), field) << method;
        EXPECT_EQ(query["AtBof"], atStart) << method;
        EXPECT_EQ(query["AtEof"], atEnd) << method;
    }
    // A missing record number and an argument of an unknown name are different errors: the first
    // is the method's answer, the second the status of the call.
    EXPECT_EQ(query.Call("GetRecord"), -2528);
    query.Call("GetRecord", {{"Row", 1}});
    EXPECT_EQ(lastStatus, -2408);
    query.Call("Close");
    // A closed query gives the same number as the method's answer and as the call's status.
    EXPECT_EQ(query.Call("GetNext"), -2510);
    EXPECT_EQ(lastStatus, -2510);
}

TEST_P(DatabasesTest, DescribeTheirTables) {
    const Object database = Open();
    Run(database, "CREATE TABLE words (word VARCHAR(20) NOT NULL, hits INTEGER)");
    const Object query = New("EQUERY", {{"Database", database}});
    query.Call("RunSqlTables", {{"TableName", "words"}});
    EXPECT_EQ(Field(query, "TABLE_NAME"), "words");
    EXPECT_EQ(query["TableTypes"], "TABLE,VIEW,SYSTEM TABLE");
    // FuncArg1 and FuncArg2 pass arguments by position, here the table and the column. One row
    // matches, so the next step is the end.
    query.Call("RunSqlColumns", {{"FuncArg1", "words"}, {"FuncArg2", "hits"}});
    EXPECT_EQ(Field(query, "COLUMN_NAME"), "hits");
    EXPECT_EQ(query.Call("GetNext"), 0);
    EXPECT_EQ(query["AtEof"], 1);

    query.Call("RunQuery", {{"Select", "SELECT word, hits FROM words"}});
    // The table has no rows, yet its columns are described all the same.
    EXPECT_EQ(query["AtEof"], 1);
    const Object word = query["CurrField"];
    EXPECT_EQ(word["ColName"], "word");
    EXPECT_EQ(word["ColNum"], 1);
    EXPECT_EQ(word["ColSize"], 20);
    EXPECT_EQ(word["Nullable"], IsServer() ? 0 : 1);  // SQLite doesn't tell
    query.Set("CurrFieldName", "HITS");
    EXPECT_EQ(query["CurrFieldNum"], 2);
    // Three is past the last of the two columns, and the current field is still the INTEGER one.
    query.Set("CurrFieldNum", 3);
    EXPECT_EQ(Object(query["CurrField"])["SqlTypeStr"], "INTEGER");
    EXPECT_EQ(Object(query["Fields"]).ToText(), "FieldList{Field Count(2)}");
    word.Delete();
    Object(query["Fields"]).Delete();  // both stay the query's
    EXPECT_EQ(Object(query[Thing(1)])["ColName"], "word");
    EXPECT_EQ(query[Thing(3)], Nothing());
    EXPECT_EQ(lastStatus, -2528);
    // Thing("none") selects the operator for indexes, where a bare literal would ask for a
    // property. An unknown column is reported in three ways: a number gives -2528, a name on the
    // query no error at all, and a name on its field list -2502.
    EXPECT_EQ(query[Thing("none")], Nothing());
    EXPECT_EQ(lastStatus, 0);
    EXPECT_EQ(Object(query["Fields"])["none"], Nothing());
    EXPECT_EQ(lastStatus, -2502);
    Run(database, "DROP TABLE words");
}

TEST_P(DatabasesTest, KeepTheirErrors) {
    const Object database = Open();
    database.Call("SqlCommand", {{"Command", "SELEKT"}});
    // Wrong SQL is no failed call. A script finds out from the database's own error properties.
    EXPECT_EQ(lastStatus, 0);
    EXPECT_NE(database["ErrorCode"], 0);
    EXPECT_NE(database["OdbcError"], "");
    const Object query = New("EQUERY", {{"Database", database}});
    query.Call("RunQuery", {{"Select", "SELECT x FROM nowhere"}});
    EXPECT_EQ(lastStatus, 0);
    EXPECT_NE(query["ErrorCode"], 0);
    // The query counts as being at its end, so a loop until AtEof doesn't start.
    EXPECT_EQ(query["AtEof"], 1);
    EXPECT_EQ(query["QueryRun"], 0);

    // A statement that fails in a transaction doesn't keep the connection from closing.
    Run(database, "BEGIN");
    Run(database, "CREATE TABLE undone (x INTEGER)");
    query.Call("RunQuery", {{"Select", "SELECT 1"}});
    // A setting of the connection can't change while it is open.
    EXPECT_EQ(database.Set("User", "other"), -2523);
    database.Call("Close");
    EXPECT_EQ(database["IsOpen"], 0);
    // Closing the database also takes the columns and the position from queries that ran on it.
    EXPECT_EQ(query["NumCols"], 0);
    EXPECT_EQ(query.Call("GetNext"), -2510);
    // A query whose database was closed and one whose database was never opened have to answer
    // alike.
    for (const Object& other : {query, New("EQUERY", {{"Database", New("EDB")}})}) {
        other.Call("RunQuery", {{"Select", "SELECT 1"}});
        EXPECT_EQ(lastStatus, -2004);
        EXPECT_EQ(other["ErrorMsg"], "Connection not open");
        EXPECT_EQ(other["AtEof"], 1);
    }
    database.Call("SqlCommand", {{"Command", "SELECT 1"}});
    EXPECT_EQ(database["ErrorMsg"], "Connection not open");

    database.Call("Open");
    EXPECT_EQ(database["IsOpen"], 1);
    // This works only if closing undid the transaction. Otherwise the table would still be there
    // and CREATE would fail.
    Run(database, "CREATE TABLE undone (x INTEGER)");
    Run(database, "DROP TABLE undone");
    database.Delete();
    // The query outlives its database and then refers to Null, so running it fails with -2522 and
    // not with "Connection not open".
    EXPECT_EQ(query["Database"], std::monostate());
    query.Call("RunQuery");
    EXPECT_EQ(lastStatus, -2522);
}

// A script's loop over the rows has to end then.
TEST_P(DatabasesTest, LoseTheirRowsWithTheConnection) {
    for (const auto& [method, end] :
         {std::pair("GetNext", "AtEof"), std::pair("GetPrev", "AtBof")}) {
        // With these settings PostgreSQL's driver fetches one row at a time through a cursor.
        // Otherwise it could hold all rows already and would not notice the loss.
        const Object database = Open(";UseDeclareFetch=1;Fetch=1");
        const Object query =
            Ask(database, "SELECT 1 UNION ALL SELECT 2 UNION ALL SELECT 3 UNION ALL SELECT 4");
        // Two steps lead to row 3 of 4. A row is left in both directions, so the end flag below
        // can only come from the lost connection.
        for (int32_t step = 0; step < 2; ++step) query.Call("GetNext");
        Break(database);
        query.Call(method);
        EXPECT_EQ(query[end], 1);
    }
}

TEST_P(DatabasesTest, GoOnWhenAnotherIsInTheWay) {
    const Object database = Open(), other = Open();
    Run(database, "CREATE TABLE t (x INTEGER)");
    if (IsServer()) {
        const Object query = Ask(database, "SELECT 1");
        Break(database);
        // The first use after the loss reports an error. Close and Open then make the same object
        // usable again.
        query.Call("RunQuery");
        EXPECT_NE(query["ErrorCode"], 0);
        database.Call("Close");
        database.Call("Open");
        EXPECT_EQ(database["IsOpen"], 1);
    } else {
        // IMMEDIATE takes the write lock at once and not at the first write, so the other
        // connection's INSERT finds the file locked.
        Run(database, "BEGIN IMMEDIATE");
        other.Call("SqlCommand", {{"Command", "INSERT INTO t VALUES (1)"}});
        EXPECT_EQ(other["ErrorMsg"], "[SQLite]database is locked (5)");
        Run(database, "COMMIT");
    }
    // The second connection has to work after either trouble, whether its own INSERT was refused
    // or the first connection was cut.
    Run(other, "INSERT INTO t VALUES (1)");
    Run(other, "DROP TABLE t");
}

TEST_P(DatabasesTest, ConvertTexts) {
    const Object database = Open();
    const Object query = New("EQUERY", {{"Database", database}, {"DefStringDataType", "UIntList"}});
    // A single byte that is not valid UTF-8, so each conversion below gives a different answer for
    // it.
    query.Set("Select", "SELECT '\xE4'");
    const auto ask = [&](const char* conversion) {
        query.Set("DefStringDataType", conversion);
        query.Call("RunQuery");
        return Field(query, 1);
    };
    // The query was made with UIntList, and after "none" the answer is still a list of numbers.
    EXPECT_EQ(ask("none"), (std::vector<uint32_t>{0xE4}));
    EXPECT_EQ(ask("Utf8"), "\xC3\xA4");
    // Translate is 0 from Open, so the byte comes through as it is.
    EXPECT_EQ(ask("Default"), "\xE4");
    database.Set("Translate", 1);
    EXPECT_EQ(ask("Ansi"), "\x8A");
    const Object field = query["CurrField"];
    EXPECT_EQ(field["ConvertTo"], "Ansi");
    EXPECT_EQ(field["Count"], 1);
    EXPECT_EQ(field.ToText(), "\x8A");
    // A type that the field can't be converted to gives nothing, and -2511.
    EXPECT_EQ(field.ToText(112), Nothing());
    EXPECT_EQ(lastStatus, -2511);

    fakeEngine.encoding = 16;
    query.Set("Select", "SELECT '\xC3\xA4'");
    EXPECT_EQ(ask("Default"), "\xC3\xA4");
}

// ---- Without a database ----

using ConnectionsTest = CorvakTest;

// In the place of FrameMaker's, above which a driver may ask. unixODBC takes a window's number for
// an address: here nothing stands there. It is made before all other windows, since later ones have
// numbers where the heap is.
static const HWND hostWindow = [] {
    MEMORY_BASIC_INFORMATION there{};
    HWND host = nullptr;
    // Windows are made and destroyed until one has a number at which no memory lies. The first
    // round passes null to DestroyWindow, which merely refuses it.
    do {
        DestroyWindow(host);
        host =
            CreateWindowW(L"STATIC", L"", WS_POPUP, 0, 0, 9, 9, nullptr, nullptr, nullptr, nullptr);
        VirtualQuery(host, &there, sizeof there);
    } while (there.State != MEM_FREE);
    return host;
}();

TEST_F(ConnectionsTest, SayWhyTheyFail) {
    SetWindowTextW(hostWindow, L"Adobe FrameMaker");
    CreateWindowW(L"STATIC", L"", WS_CHILD, 0, 0, 9, 9, hostWindow, nullptr, nullptr, nullptr);
    const Object database = New("EDB");
    // Open takes settings as arguments too and keeps them in the object. Any number but 0 is meant
    // to switch Translate on: 5 reads back as 1.
    database.Call("Open", {{"ConnectString", "DRIVER=No such driver"}, {"Translate", 5}});
    EXPECT_EQ(lastStatus, 0);
    EXPECT_EQ(database["IsOpen"], 0);
    EXPECT_EQ(database["OdbcError"], "01000");  // the first of the reports
    EXPECT_NE(database["ErrorCode"], 0);
    EXPECT_EQ(database["Translate"], 1);
    database.Call("Open", {{"ConnectString", "neither a driver nor a name"}});  // nobody is asked
    EXPECT_EQ(database["IsOpen"], 0);
    // The name of a method, read like a property, gives a reference to the routine, while an
    // unknown name gives nothing and -2506.
    EXPECT_EQ(database["SqlCommand"], Routine{"SqlCommand"});
    EXPECT_EQ(database["Nonsense"], Nothing());
    EXPECT_EQ(lastStatus, -2506);
    EXPECT_EQ(New("EQUERY", {{"Select", "SELECT 1"}}).ToText(), "EQUERY{SELECT 1}");
    // The window is made once for the whole program, so no later test has it.
    DestroyWindow(hostWindow);
}

TEST_F(ConnectionsTest, GiveLargeNumbersAsReals) {
    const Object database = New("EDB", {{"ConnectString", "DRIVER=SQLite3;Database=:memory:"}});
    database.Call("Open");
    database.Call("SqlCommand", {{"Command", "CREATE TABLE t (n INTEGER)"}});
    const Object query = New("EQUERY", {{"Database", database}, {"Select", "SELECT n FROM t"}});
    // SQLite keeps 64 bits even in a column declared INTEGER. What goes beyond 32 bits comes as a
    // Real here, whereas in a BIGINT column the same number comes as text.
    const std::pair<const char*, Thing> numbers[] = {{"2147483647", INT32_MAX},
                                                     {"-2147483648", INT32_MIN},
                                                     {"2147483648", 2147483648.0},
                                                     {"1099511627776", 1099511627776.0}};
    for (const auto& [text, number] : numbers) {
        database.Call("SqlCommand", {{"Command", "DELETE FROM t"}});
        database.Call("SqlCommand",
                      {{"Command", "INSERT INTO t VALUES (" + std::string(text) + ")"}});
        query.Call("RunQuery");
        EXPECT_EQ(Object(query[Thing(1)]).Default(), number);
    }
}

// This driver has no Unicode functions, and the driver manager here loses characters on the way.
TEST_F(ConnectionsTest, SendWholeTextsOrNone) {
    fakeEngine.encoding = 16;
    const std::string face = "\xF0\x9F\x98\x80";
    const char* const refused = "The driver can't take a character of this text";
    const Object database = New("EDB", {{"ConnectString", "DRIVER=SQLite3;Database=:memory:"}});
    database.Call("Open");
    database.Call("SqlCommand", {{"Command", "CREATE TABLE t (x TEXT)"}});
    // The character stands in a comment behind a complete INSERT. The command is refused as a
    // whole: the count further down is 0.
    database.Call("SqlCommand", {{"Command", "INSERT INTO t VALUES ('a'); -- " + face}});
    EXPECT_EQ(database["ErrorMsg"], refused);
    EXPECT_EQ(database["OdbcError"], "22021");
    const Object query = New("EQUERY", {{"Database", database}});
    query.Call("RunQuery", {{"Select", "SELECT 1 -- " + face}});
    EXPECT_EQ(query["ErrorMsg"], refused);
    EXPECT_EQ(query["AtEof"], 1);
    query.Call("RunSqlTables", {{"TableName", face}});
    EXPECT_EQ(query["ErrorMsg"], refused);
    // 128512 is U+1F600, the same character as face. It can be read, although it can't be sent.
    query.Call("RunQuery", {{"Select", "SELECT char(128512), count(*) FROM t"}});
    EXPECT_EQ(Object(query[Thing(1)]).Default(), face);
    EXPECT_EQ(Object(query[Thing(2)]).Default(), 0);

    const Object other =
        New("EDB", {{"ConnectString", "DRIVER=SQLite3;Database=:memory:;X=" + face}});
    // The connection string is held to the same rule, so no connection is made with a changed
    // text.
    other.Call("Open");
    EXPECT_EQ(other["IsOpen"], 0);
    EXPECT_EQ(other["ErrorMsg"], refused);
}

TEST_F(ConnectionsTest, KnowWhatIsInstalled) {
    const Object info = GetDefaultObject("eOdbcInfo");
    const Texts drivers = info["DriverList"].As<Texts>();
    const Texts attributes = info["DriverAttrList"].As<Texts>();
    const auto sqlite = std::find(drivers.begin(), drivers.end(), "SQLite3");
    ASSERT_NE(sqlite, drivers.end());
    // The two lists run in parallel: a driver's attributes stand at the same index as its name.
    EXPECT_NE(attributes.at(sqlite - drivers.begin()).find("|Driver="), std::string::npos);
    EXPECT_EQ(info["OdbcVersion"], 3);
    // Read for its status alone, since a machine may have no data sources.
    info["DsnList"];
    EXPECT_EQ(lastStatus, 0);
    EXPECT_EQ(info.Set("DriverList", 1), -2527);
    // Unlike other objects, which answer -2506, this one gives -2527 for reading an unknown
    // property as well as for setting one.
    EXPECT_EQ(info["Nonsense"], Nothing());
    EXPECT_EQ(lastStatus, -2527);
    EXPECT_EQ(info.ToText(), "EODBCINFO");

    EXPECT_EQ(GetDefaultObject("EODBCINFO").Handle(), info.Handle());
    // Deleting has no effect on this object, as there is one for all scripts. The type's name
    // finds it in any case.
    info.Delete();
    EXPECT_TRUE(info.IsLive());
    EXPECT_FALSE(GetDefaultObject("EDB").Handle());
    EXPECT_EQ(lastStatus, -2521);
}

TEST_F(ConnectionsTest, PutTheirStringTogether) {
    // The parts come in a fixed order whatever the order of the settings: ConnectString, DSN, UID,
    // PWD. A value with a special character is put in braces and its closing braces are doubled,
    // so {x}y becomes {{x}}y}. A value that is already properly braced, like {a;b}}c}, stays as it
    // is.
    const std::pair<NamedThings, const char*> cases[] = {
        {{{"DSN", "Books"}, {"User", "u"}}, "DSN=Books;UID=u"},
        {{{"ConnectString", "X=1"}, {"DSN", "Books"}}, "X=1;DSN=Books"},
        {{{"User", "a;b"}, {"Pass", "{x}y"}}, "UID={a;b};PWD={{x}}y}"},
        {{{"Pass", "{a;b}}c}"}, {"User", "}"}}, "UID=};PWD={a;b}}c}"},
    };
    for (const auto& [settings, text] : cases) {
        // Made directly and not with New, because the finished string is asked of the C++ object.
        const corvak::OwnedObject<corvak::EDb> database(new corvak::EDb);
        for (const auto& [name, value] : settings)
            Object(database->Handle()).Set(name.c_str(), value);
        EXPECT_EQ(database->ConnectionString(), text);
    }
}
