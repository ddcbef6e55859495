// Libraries that are missing, too old or broken, and the ways to find one.
#include "tests/unit/vm/session_fixture.h"
#include "vm/binding/events.h"

namespace {

namespace fs = std::filesystem;
using namespace KyxFm;

// The searches see nothing but what a test puts there.
class Library : public WithFolder<HostFixture> {
  protected:
    // Setting a variable to an empty text removes it on Windows. The member path_ is initialised
    // before this body runs, so it still gets the former PATH.
    Library() {
        for (const char* name : names) _putenv_s(name, "");
    }
    ~Library() override {
        // Ends the connection first, so that a test that stops early does not hand it on to the
        // next.
        Disconnect();
        _putenv_s("PATH", path_.c_str());
    }

    void Install(const std::string& folder) {
        fs::create_directories(folder_ / folder);
        fs::copy_file(KYX_FOLDER "/kyx64.dll", folder_ / folder / "kyx64.dll");
    }
    std::string Folder(const std::string& name) const { return Path(name.c_str()); }
    // The result, and what the console says.
    std::string Connect() {
        // Clearing the console first means that the text belongs to this attempt alone. "0 " is
        // success without a message.
        session.console.clear();
        const int32_t result = ConnectToVM();
        return std::to_string(result) + " " + session.console;
    }

    static constexpr const char* names[] = {"KyxLoc", "PATH", "ProgramFiles(x86)", "ProgramFiles"};
    // A std::string cannot be made from null, so PATH must be set when a test starts.
    const std::string path_ = std::getenv("PATH");
};

TEST_F(Library, IsFoundInTheOrderOfTheSearch) {
    const std::string missing = "-1 KyxFm-Error: Cannot find KYX (NotFound)\n";
    EXPECT_EQ(Connect(), "-2 KyxFm-Error in ConnectToVM-2803 NotInitialized\n");  // no PATH
    // The two semicolons leave an empty entry, which the search has to step over. Neither folder
    // has a library yet, so the result is -1, not the -2 of a missing PATH.
    _putenv_s("PATH", (Folder("a") + ";;" + Folder("b")).c_str());
    EXPECT_EQ(Connect(), missing);

    // Each place is tried when those before it have failed.
    Install("programs\\Norvane\\kyx");
    _putenv_s("ProgramFiles", Folder("programs").c_str());
    EXPECT_EQ(Connect(), "0 ");
    Disconnect();
    // Folder a now has a file of the right name that cannot be loaded, and it comes before b. The
    // search must go on after the failure. ProgramFiles is removed, so b is the place left to
    // succeed.
    Store("a\\kyx64.dll", "no library");
    Install("b");
    _putenv_s("ProgramFiles", "");
    EXPECT_EQ(Connect(), "0 ");
    Disconnect();
    // KyxLoc names a folder that does not exist, and the search falls back on PATH. Once PATH is
    // gone too, the connection fails.
    _putenv_s("KyxLoc", Folder("nowhere").c_str());
    EXPECT_EQ(Connect(), "0 ");
    Disconnect();
    _putenv_s("PATH", "");
    EXPECT_EQ(Connect().substr(0, 3), "-2 ");
    _putenv_s("KyxLoc", KYX_FOLDER);
    EXPECT_EQ(Connect(), "0 ");
    EXPECT_TRUE(Disconnect());
    // The second call has no connection left to end, and says so.
    EXPECT_FALSE(Disconnect());
}

TEST_F(Library, IsNotTakenFromTheCurrentFolder) {
    const fs::path former = fs::current_path();
    Install("here");
    fs::current_path(folder_ / "here");
    // Windows programs often read an empty entry as the current folder, where the library lies
    // here. It must not be found that way.
    _putenv_s("PATH", ";;");
    EXPECT_EQ(Connect().substr(0, 3), "-1 ");
    // Leaves the folder again, since Windows does not remove one that is the current folder of a
    // process.
    fs::current_path(former);
}

TEST_F(Library, MustHaveItsExport) {
    fs::create_directories(folder_ / "other");
    // This library has the right name and can be loaded, but lacks the export. The attempt must
    // fail without leaving a connection behind.
    fs::copy_file(FAKE_LIBRARY, folder_ / "other" / "kyx64.dll");
    _putenv_s("KyxLoc", Folder("other").c_str());
    EXPECT_EQ(Connect(), "-2 KyxFm-Error in ConnectToVM-2803 NotInitialized\n");
    EXPECT_FALSE(Connection());
}

// An older library: one entry after the other is missing.
TEST_F(Library, MayLackAnyFunction) {
    _putenv_s("KyxLoc", KYX_FOLDER);
    Store("a.ulx", "print(FmMetric(1), FM.errorCode, FmDoc.makeDocByType('A4', false).text())");
    ASSERT_EQ(Connect(), "0 ");
    // Kept to put the full table back after each round, because the table made in the loop ends
    // with it.
    const KYxFuncTableT whole = kyxFunctionTable;
    for (size_t missing = 0; missing < KyxTableLength; ++missing) {
        const void* table[KyxTableLength];
        std::copy_n(whole, KyxTableLength, table);
        table[missing] = nullptr;
        kyxFunctionTable = table;
        int32_t status = 0;
        // The entry is already missing when the session is made, so that may fail with
        // InternalError. If it succeeds, later calls may throw, but with a status other than 0.
        // The session ends with this if statement, while the entry is still missing.
        if (auto vm = Connection()->NewSession(true, &status)) {
            const OpenCall open(*vm);
            try {
                vm->CallMethod(0, 0, u"startRun", {vm->NewString(Path("a.ulx"))});
                vm->GetEventManager();
            } catch (const VmError& error) {
                EXPECT_NE(error.status, 0);
            }
        } else {
            EXPECT_EQ(status, KyxStatus::InternalError) << missing;
        }
        // Must come before VmTerminate, which needs the full table to end the instances that are
        // left.
        kyxFunctionTable = whole;
        VmTerminate();  // whoever could not end its instance
    }
    EXPECT_EQ(VmGetOptionString(0, u"Held", nullptr, 0), KyxStatus::BufferTooSmall);
}

// ---- While a session lives ----

class Sessions : public SessionFixture {};

TEST_F(Sessions, SpeakThroughTheHost) {
    // print adds no line end of its own, so "abc" and "def" share a line.
    EXPECT_EQ(RunText("print('abc'); print('def\\n'); print('ghi')"), "abcdef\nghi");
    EXPECT_EQ(RunText("print('\\n')"), "\n");
    // The answers are used up in this order. askChar keeps the first character, which is two bytes
    // in the second answer, "cancel" yields nothing, and ask returns the whole text.
    host.answers.Queue(framemaker::Dialog::Prompt, "xyz");
    host.answers.Queue(framemaker::Dialog::Prompt, "\xC3\xA4\xC3\xB6");
    host.answers.Queue(framemaker::Dialog::Prompt, "cancel");
    host.answers.Queue(framemaker::Dialog::Prompt, "Ann");
    EXPECT_EQ(RunText("print(askChar('?'), askChar(''), askChar('?'), ask('Who?'))"),
              "x\xC3\xA4"
              "Ann");
    EXPECT_EQ(RunText("x = y"), "a(1): RuntimeError: nothing is named y\n");
    EXPECT_EQ(status, KyxStatus::Exception);
}

TEST_F(Sessions, GetEventsOfTheirOwn) {
    const auto asked = [] { return framemaker::TheSession().journal.Count("RequestNotification"); };
    auto other = Connection()->NewSession(true);
    EXPECT_EQ(KYxSessionT::Find(other->Instance()), other.get());
    EXPECT_EQ(other->scriptName, "Run2");
    const size_t before = asked();
    for (KYxSessionT* session : {vm.get(), other.get()}) session->AddNotification(5);
    vm->AddNotification(5);
    vm->AddNotification(172);
    // The host is asked once for 5, although two sessions want it and one of them adds it twice.
    // Adding 172 makes no request.
    EXPECT_EQ(asked(), before + 1);
    other.reset();
    // The other session has gone, but vm still wants 5, so the host is not asked again.
    EXPECT_EQ(asked(), before + 1);
    vm->RemoveNotification(5);
    vm->RemoveNotification(5);
    // The two removals by vm lead to one more request between them.
    EXPECT_EQ(asked(), before + 2);

    // The script prints nothing but the number of the command, which has four characters. h refers
    // to k, which is set by the time a command could call it.
    EXPECT_EQ(
        RunText("def f(e); print(e.code, e.args); FM.returnValue = 'SkipStep'; end\n"
                "def g(e); print(e.text); end\ndef h(e); print('c', e.num == k.CommandNum); end\n"
                "FM.addEvent('NotePreOpenDoc', f); FM.addEvent('message', g)\n"
                "k = FM.makeMenuCommand('Do', '', '', h); print(k.CommandNum)")
            .size(),
        4u);
    host.console.clear();
    NotifySessions(Notification::NotePreOpenDoc, 0, "a.fm", 7);
    // No handler was added for this notification, so it must leave nothing on the console.
    NotifySessions(Notification::NotePostOpenDoc, 0, "a.fm", 7);
    SendMessageToSessions("hello");
    // The command made above has another number, so no session takes this one and h prints
    // nothing.
    EXPECT_FALSE(RunCommandInSessions(1));
    // Compares from the first comma on, which leaves out the code and the start of the arguments.
    EXPECT_EQ(host.console.substr(host.console.find(',')), ", a.fm, 7]hello");
}

// Whatever goes first, nothing is left of a session.
TEST_F(Sessions, EndInAnyOrder) {
    // Leaves behind what a session has to clear up: a command in a host menu, an event handler,
    // and objects, one of them of a class made by the script.
    RunText(
        "m = FM.makeMenu('M', 'KyxM'); FM.makeMenuCommand('C', 'KyxC').addToMenu(m)\n"
        "def f(e); end; FM.addEvent('NotePreOpenDoc', f)\n"
        "v = FmPropVals(); w = FmPropVals()\nclass D : FmPropVals; end; d = D()");
    const HostId menu = HostGetNamedObject(0, ObjectType::Menu, "KyxM");
    EXPECT_NE(HostGetId(0, menu, PropertyCode::FirstMenuItemInMenu), 0u);
    auto other = Connection()->NewSession(false);
    // Ends both sessions although vm and other still hold them. The C++ objects stay, but without
    // an instance.
    EXPECT_TRUE(Disconnect());
    // The menu can still be asked, but the session's command has been taken out of it.
    EXPECT_EQ(HostGetId(0, menu, PropertyCode::FirstMenuItemInMenu), 0u);
    EXPECT_FALSE(Connection());
    EXPECT_EQ(vm->Instance(), 0u);
    // Using a session that has ended throws an error and does not reach for the lost instance.
    EXPECT_THROW(vm->NewInteger(1), VmError);
}

// A script that ends the connection runs to its end.
TEST_F(Sessions, OutliveTheCallThatEndsThem) {
    // Static because the lambda becomes a plain function pointer and so cannot capture a local
    // variable.
    static bool wasConnected;
    const KyxNative end = [](KYxCallFrameT*) -> int32_t {
        // Disconnect succeeds, yet the connection must still be there, since the script that
        // called is not finished.
        wasConnected = Disconnect() && Connection();
        return 0;
    };
    VmDefineMethod(vm->Instance(), vm->Class(FmClass::FmPoint).id, u"end", end, 0, 1);
    // The print after end() must still work. The connection goes when the whole run is over, as
    // the last check shows.
    EXPECT_EQ(RunText("FmPoint().end(); print(FmPoint(1))"), "FmPoint(1.000000,0.000000)");
    EXPECT_TRUE(wasConnected);
    EXPECT_FALSE(Connection());
}

}  // namespace
