// Exceptions that nobody expected, out of statements and out of what the host calls for.
#include <stdexcept>

#include "engine/language/statement_code.h"
#include "engine/run/executor.h"
#include "engine/services/vm_services.h"
#include "host/symbols/numbers.h"
#include "tests/unit/client/client_fixture.h"

namespace {

int32_t ThrowFrom(THRSTR*, ZymCommand*) {
    throw std::out_of_range("no such place");
}

class Failures : public Client {
  protected:
    // This runs before the destructor of Client, so the engine quits with the real services again.
    ~Failures() override { vmServices = services_; }

    // MsgBox throws.
    void StartWithFailingStatement(const std::string& options = "") {
        Start(options);
        // This has to follow Start, which registers the host's own statements.
        RegisterStatements({{{StatementCode::MsgBox, ThrowFrom}}});
    }
    // And so does what comes behind the scripts' events, each time in other words.
    std::string FailAtNotifications() {
        // The lambda below may not capture anything if it is to be a plain function, so the words
        // are static. They are read when it throws, and the count makes them new at every call.
        static std::string words;
        static int count = 0;
        words = "no answer " + std::to_string(++count);
        vmServices.notify = [](int32_t, uint32_t, const char*, int32_t) {
            throw std::logic_error(words);
        };
        return words;
    }
    void Notify() {
        framemaker::CallBack(
            [&] { session.client.notify(Notification::NotePostOpenDoc, 0, "", 0); });
    }

    // Copied when the test object is made, before a test puts in functions that throw.
    const VMServices services_ = vmServices;
};

// Calls, loops and variables are as after any other error.
TEST_F(Failures, OfAStatementAreItsErrors) {
    StartWithFailingStatement();
    Store("a.dvq",
          "Loop While(vRound < 2) LoopVar(vRound) InitVal(0) Incr(1);\n"
          "  vX = Inner{vRound};\n"
          "  Write vX + ' ' + ErrorCode;\n"
          "EndLoop\n"
          "Function Inner vN;\n"
          "  Local vKept(vN) vList; New StringList NewVar(vList) 'a' 'b';\n"
          "  Loop ForEach(Member) In(vList) LoopVar(vLetter);\n"
          "    MsgBox 'x';\n"
          "    Write ErrorCode; Return vKept;\n"
          "  EndLoop\n"
          "EndFunc");
    const std::string path = Path("a.dvq");
    Console();
    framemaker::CallBack([&] { ZYMrunfilescript(path.c_str(), nullptr); });
    const std::string report =
        "Dorvish: Run Error (Internal Error) on command (MsgBox) At Line(8) "
        "in File(" +
        path + ")\r\nno such place (Line(8) Col(0) in File(" + path + "))\r\n-2804\n";
    EXPECT_EQ(Console(), report + "0 -2804\n" + report + "1 -2804\n");
    // No run may be left over once the script has ended.
    EXPECT_FALSE(execution.run);
}

TEST_F(Failures, OfEventsEndWithThem) {
    Store("event.dvq", "Event NotePostOpenDoc\n  MsgBox 'x';\n  Write 'event';\nEndEvent");
    StartWithFailingStatement("[EventScriptsToInstall]\n1=" + Path("event.dvq") + ",listener\n");
    // The event's script runs first, reports its own MsgBox error and still writes 'event'; only
    // then does the notification throw.
    const std::string report = "event\nDorvish: Internal Error (" + FailAtNotifications() + ")\n";
    Console();
    Notify();
    const std::string first = Console();
    EXPECT_NE(first.find("(MsgBox) At Line(2) in File(" + Path("event.dvq")), std::string::npos);
    EXPECT_TRUE(first.ends_with(report)) << first;
    // The same again would keep the user from his work.
    Notify();
    EXPECT_TRUE(Console().ends_with("event\n"));

    // New words are reported again. This time the exception comes out of the script's Open, so the
    // message also names that command and its line, and the script still goes on to 'after'.
    const std::string named = "Dorvish: Internal Error (" + FailAtNotifications() +
                              ") on command (Open) At Line(2) in File(MemScriptExt)\nafter\n";
    const std::string file = "('" + Path("test.fm") + "');";
    const std::string console =
        Run("New Document Portrait NewVar(vDoc); Save Document DocObject(vDoc) File" + file +
            " Close;\nOpen Document File" + file + "\nWrite 'after';");
    EXPECT_TRUE(console.ends_with(named)) << console;
}

TEST_F(Failures, AtTheStartLeaveTheOptionsWhole) {
    // With this no script can get a run during the start, neither the event script nor the
    // standard one.
    vmServices.newDefaultObject = [](THRSTR*) -> std::unique_ptr<ZymObjectInterface> {
        throw std::logic_error("no run");
    };
    Store("event.dvq", "Event Message; Write 'here'; EndEvent");
    Store("standard.dvq", "Write 'here';");
    Start("[EventScriptsToInstall]\n1=" + Path("event.dvq") + ",listener\n" +
          "[StandardScriptsToInstall]\n1=" + Path("standard.dvq") + ",writer\n");
    vmServices = services_;
    // The options count as changed now, so that Quit has a reason to write them. Both scripts must
    // still be listed, although neither could run at the start.
    programInfo.optionsChanged = true;
    Quit();
    const std::string options = Stored(OptionsFile);
    EXPECT_NE(options.find(Path("event.dvq") + ",listener"), std::string::npos) << options;
    EXPECT_NE(options.find(Path("standard.dvq") + ",writer"), std::string::npos) << options;
}

}  // namespace
