// Another program starts scripts.
#include <functional>

#include "base/dde_request.h"
#include "base/windows_api.h"
#include "tests/unit/client/client_fixture.h"

namespace {

// These are the exit codes of the DDE_CLIENT program, which Ask returns.
constexpr int Done = 1;
constexpr int Busy = 2;
constexpr int Refused = 3;
constexpr int NotConnected = 4;

std::string Number(int32_t value) {
    return {reinterpret_cast<char*>(&value), sizeof value};
}
// An entry is the letter and the length in bytes, four bytes each, and then the value. Entry('A',
// "x\0"s) has 10 bytes, with the closing zero counted in the length.
std::string Entry(char letter, std::string value) {
    return Number(letter) + Number(static_cast<int32_t>(value.size())) + value;
}
// The count is whatever the caller says and is not taken from the entries, so that a test can make
// the two disagree.
std::string Block(int32_t count, const std::string& entries) {
    return std::string(12, 'x') + Number(count) + entries;
}
using namespace std::string_literals;

class Dde : public Client {
  protected:
    // Lets the engine handle messages until the other program has ended; its exit code.
    int Ask(const std::string& service, const std::string& topic, const std::string& data) {
        // The data goes through a file because its zero bytes would end a command line.
        Store("data", data);
        HANDLE program = Begin(service, topic);
        // The result 1 means that messages are waiting, and 0 that the program has ended. DDE
        // works by window messages, so the other program would get no answer if they were not
        // dispatched here. After 30 seconds without either, the loop ends too, and the exit code
        // is then STILL_ACTIVE, 259, which equals none of the four answers.
        while (MsgWaitForMultipleObjects(1, &program, FALSE, 30000, QS_ALLINPUT) == 1) {
            MSG message;
            while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) DispatchMessageW(&message);
        }
        DWORD code = 0;
        GetExitCodeProcess(program, &code);
        CloseHandle(program);
        return static_cast<int>(code);
    }

  private:
    HANDLE Begin(const std::string& service, const std::string& topic) {
        std::string line = DDE_CLIENT " " + service + " " + topic + " \"" + Path("data") + "\"";
        STARTUPINFOA start{sizeof start};
        PROCESS_INFORMATION process{};
        EXPECT_TRUE(CreateProcessA(nullptr, line.data(), nullptr, nullptr, FALSE, 0, nullptr,
                                   nullptr, &start, &process));
        // Only the process handle is needed further on; Ask closes that one.
        CloseHandle(process.hThread);
        return process.hProcess;
    }
};

}  // namespace

TEST_F(Dde, StartsScripts) {
    Start();
    Store("a.dvq", "Write 'file ' + Arg1 + Arg2;");
    Console();
    const std::string file = Path("a.dvq") + '\0';
    // Puts a zero byte behind each character, which makes UTF-16 out of ASCII text.
    const auto wide = [](const std::string& text) {
        std::string bytes;
        for (char character : text) (bytes += character) += '\0';
        return bytes;
    };
    // The empty 'p' and the unknown '?' take no argument number, so "x" is Arg1 and "y" is Arg2.
    // With the script they make five entries; a block that announces six, or has no script among
    // its four, is refused.
    const std::string arguments =
        Entry('A', "x\0"s) + Entry('p', "") + Entry('?', "?") + Entry('P', "y\0"s);
    struct Row {
        const char* topic;
        std::string data;
        int answer;
        const char* console;
    };
    const Row rows[] = {
        {"RUNSCRIPTMEM", "Write 'text';\0"s, Done, "text\n"},
        {"runscriptmem", wide("Write 'wide';\0"s), Done, "wide\n"},
        {"RUNPARMSCRIPT", Block(5, arguments + Entry('F', file)), Done, "file xy\n"},
        {"RUNPARMSCRIPT", Block(5, arguments + Entry('s', "Write Arg2;\0"s)), Done, "y\n"},
        {"RUNPARMSCRIPT", Block(4, arguments), Refused, ""},
        {"RUNPARMSCRIPT", Block(6, arguments + Entry('F', file)), Refused, ""},
        {"RUNSCRIPT", "\0"s, Refused, ""},
        {"RUNSCRIPT", Path("missing.dvq") + '\0', Refused, ""},
        {"RUNPARMSCRIPT", Block(1, Entry('F', Path("missing.dvq") + '\0')), Refused, ""},
    };
    for (const Row& row : rows) {
        // Service and topic are found whatever the case of their letters.
        EXPECT_EQ(Ask("norvscriptfm", row.topic, row.data), row.answer) << row.topic;
        EXPECT_EQ(Console(), row.console);
    }
    EXPECT_EQ(Ask("NorvScriptFM1500", "RUNSCRIPT", file), Done);
    EXPECT_EQ(Ask("NorvScriptFM", "OTHER", file), NotConnected);
    EXPECT_EQ(Ask("NorvScript", "RUNSCRIPT", file), NotConnected);
    Quit();
    EXPECT_EQ(Ask("NorvScriptFM", "RUNSCRIPT", file), NotConnected);
}

TEST_F(Dde, TakesTextsInTheWindowsCodePage) {
    Start("[General]\nEncoding=UTF-8\n");
    Console();
    // The byte E4 in the script is read as ä and printed as C3 A4, its UTF-8 form. The argument is
    // UTF-8 already and comes out with the same bytes.
    const std::string script = "Write Arg1 + '\xE4';\0"s;
    EXPECT_EQ(Ask("NorvScriptFM", "RUNPARMSCRIPT",
                  Block(2, Entry('A', "\xC3\xBC\0"s) + Entry('S', script))),
              Done);
    EXPECT_EQ(Console(), "\xC3\xBC\xC3\xA4\n");
}

// A program that a script waits for looks for a partner among all windows, and FrameMaker's answer.
TEST_F(Dde, IsAnsweredWhileAScriptWaits) {
    Start();
    // OTHER is no topic of the engine, so the program ends with NotConnected, and RunProgram
    // returns that 4.
    EXPECT_EQ(Run("Write eSys.RunProgram{'" DDE_CLIENT " NorvScriptFM OTHER', 30000};"), "4\n");
}

// The script goes on behind Quit, with an engine.
TEST_F(Dde, MayAskForTheEnd) {
    Start();
    EXPECT_EQ(Ask("NorvScriptFM", "RUNSCRIPTMEM", "Quit; Write InstalledScriptList.Count;\0"s),
              Done);
    EXPECT_EQ(Console(), "0\n");
    EXPECT_EQ(engineState, nullptr);
    EXPECT_EQ(Ask("NorvScriptFM", "RUNSCRIPTMEM", "Write 1;\0"s), NotConnected);
}

// A script that lets messages through, as one with a dialog does, can be asked for another one.
TEST_F(Dde, HasOneScriptAtATime) {
    Start();
    // Both are static because the replacement for PrintToConsole has to be a plain function
    // pointer, and a lambda with captures doesn't convert to one.
    static std::function<int()> askAgain;
    static int answer;
    askAgain = [this] { return Ask("NorvScriptFM", "RUNSCRIPTMEM", "Write 'second';\0"s); };
    HostCallTable calls = *hostCalls;
    calls.PrintToConsole = [](const char*) {
        answer = askAgain();
        return 0;
    };
    const HostCallTable* host = std::exchange(hostCalls, &calls);
    // Printing 'first' starts the second program while the first script is still running. Neither
    // this text nor its line end reaches the session's console, so only "second" is found there at
    // the end.
    EXPECT_EQ(Ask("NorvScriptFM", "RUNSCRIPTMEM", "Write 'first';\0"s), Done);
    EXPECT_EQ(answer, Busy);
    // The table with the replacement is local to this test, and the fixture still calls the host
    // when it quits.
    hostCalls = host;
    EXPECT_EQ(askAgain(), Done);
    EXPECT_EQ(Console(), "second\n");
}

// What Windows hands over may be longer than what was sent, so the borders are tried here.
TEST(DdeRequests, AreCheckedBeforeTheyAreBelieved) {
    const std::string whole = Block(2, Entry('A', "x\0"s) + Entry('S', "abc\0"s));
    ASSERT_TRUE(ReadDdeParameters(whole));
    EXPECT_EQ(ReadDdeParameters(whole)->script, "abc");
    // The whole block has 38 bytes: 12 of filling, 4 for the count, 10 for the argument and 12 for
    // the script. Each shorter piece of it must be refused.
    for (size_t size = 0; size < whole.size(); ++size)
        EXPECT_FALSE(ReadDdeParameters(whole.substr(0, size))) << size;
    EXPECT_FALSE(ReadDdeParameters(Block(1, Entry('S', "abc"))));
    // The length is far more than the bytes that follow, and adding it to a position could
    // overflow.
    EXPECT_FALSE(ReadDdeParameters(Block(1, Number('S') + Number(INT32_MAX) + "abc\0"s)));
    EXPECT_FALSE(ReadDdeParameters(Block(-1, "")));
    EXPECT_FALSE(ReadDdeText("abc"));
    EXPECT_FALSE(ReadDdeText(""));
    EXPECT_EQ(ReadDdeText("a\0"s), "a");
    EXPECT_EQ(ReadDdeText("a\0\0\0"s), "a");
}
