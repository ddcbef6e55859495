// Events of installed scripts, as far as a script can't bring them about itself.
#include "engine/client/installed_scripts.h"
#include "engine/state/run_state.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/memory.h"
#include "tests/checking_heap/checking_heap.h"
#include "tests/unit/client/client_fixture.h"

namespace {

// A script that is called from another file is the current one, until an event comes.
TEST_F(Client, AnEventFindsItsScriptAsIfNothingElseWereGoingOn) {
    const std::string document = "('" + Path("test.fm") + "')";
    Store("other.dvq", "New Document Portrait NewVar(vDoc); Save Document DocObject(vDoc) File" +
                           document + "; Close; Open Document File" + document + ";");
    Store("event.dvq",
          "Function Double x; Return x * 2; EndFunc "
          "Event NotePostOpenDoc; Write Double{4}; Return Value(4); EndEvent "
          "Event Message; Return Value(3); Run '" +
              Path("other.dvq") + "'; Write Double{1} + MESSAGE; EndEvent");
    Start("[EventScriptsToInstall]\n1=" + Path("event.dvq") + ",listener\n");
    EXPECT_EQ(framemaker::CallBack([&] { session.client.message("listener !", 0, 0); }), 3);
    EXPECT_EQ(Console(), "8\n2!\n");
}

// It ends at its own outermost procedure, and what it interrupted goes on.
TEST_F(Client, AnEventWithoutEndEndsAlone) {
    const std::string call = "CallClient FrameClient('Zym') Message('caller again');";
    Store("event.dvq", "Event NoteClientCall; " + call + call + " EndEvent");
    Start("[EventScriptsToInstall]\n1=" + Path("event.dvq") + ",caller\n");
    const std::string console =
        Run("Write Called{}; Function Called; Run Call; Return 'function'; EndFunc "
            "Sub Call; " +
            call + " Write 'sub'; EndSub");
    EXPECT_NE(console.find("Too many nested calls"), std::string::npos);
    EXPECT_TRUE(console.ends_with("\nsub\nfunction\n")) << console;
}

// Each level would go on with its next call otherwise, and fail there again.
TEST_F(Client, AnEventThatUsesUpTheMemoryEndsAlone) {
    const std::string call = "CallClient FrameClient('Zym') Message('caller again');";
    Store("event.dvq",
          "Event NoteClientCall; Local lA lB lC lD; lA = 'x' * 100000; lB = 'x' * 10000; "
          "lC = 'x' * 1000; lD = 'x' * 100; " +
              call + call + " EndEvent");
    Start("[EventScriptsToInstall]\n1=" + Path("event.dvq") + ",caller\n");
    SetHeapLimit(16 << 20);
    const std::string console = Run(call + " Write 'after';");
    SetHeapLimit(SIZE_MAX);
    EXPECT_NE(console.find("Memory Failure"), std::string::npos);
    EXPECT_TRUE(console.ends_with("\nafter\n")) << console;
}

// Neither the next script nor an event that comes meanwhile takes the blame.
TEST_F(Client, AShortageOfMemoryIsToldWhereItWasMet) {
    Store("event.dvq", "Event Message; Write 'event'; EndEvent");
    Start("[EventScriptsToInstall]\n1=" + Path("event.dvq") + ",listener\n");
    hostMemoryWasShort = true;
    EXPECT_EQ(Run("Write 1;"), "1\n");

    std::string printed;
    session.consoleOutput = [&](const std::string& text) {
        printed += text.substr(0, text.find(" At Line"));
        if (text != "outer") return;  // its line end comes later
        hostMemoryWasShort = true;
        session.client.message("listener !", 0, 0);
    };
    Run("Write 'outer';");
    EXPECT_EQ(printed, "outerevent\n\nDorvish: Run Error (Memory Failure) on command (Write)");
}

// A loop would set it off again and again. The event's own script lives on.
TEST_F(Client, WhatTheUserCancelsEndsWithTheScriptThatSetItOff) {
    const std::string endless = "Write 'endless'; Loop Forever; vX = 1; EndLoop";
    Store("other.dvq", endless);
    Store("event.dvq", "Event NoteClientCall; " + endless + " EndEvent");
    Start("[EventScriptsToInstall]\n1=" + Path("event.dvq") + ",listener\n");
    std::string printed;
    session.consoleOutput = [&](const char* text) {
        printed += text;
        session.cancelPending = true;
    };
    for (const std::string& statement :
         {std::string("CallClient FrameClient('Zym') Message('listener x');"),
          "Execute Script File('" + Path("other.dvq") + "');",
          std::string("CallClient FrameClient('Zym') Message('listener x');")}) {
        printed.clear();
        Run("Loop LoopVar(vI) Init(1) Incr(1) While(vI < 4); " + statement +
            " EndLoop Write 'never';");
        EXPECT_EQ(printed, "endless\n") << statement;
    }
    session.consoleOutput = nullptr;
}

// Its own event is still running then, and must be able to end.
TEST_F(Client, AScriptCanBeUninstalledWhileItsCommandRuns) {
    Store("event.dvq",
          "Sub Initialize; vCount = 0; New Command Label('Count') Code(Count); EndSub "
          "Event Count; vCount = vCount + 1; Display 'now'; Run Tell; EndEvent "
          "Sub Tell; Write vCount; EndSub Event Terminate; Write 'gone'; EndEvent");
    Start("[EventScriptsToInstall]\n1=" + Path("event.dvq") + ",counter\n");
    const int32_t command = nextCommandNumber - 1;
    framemaker::ChooseCommand(command);
    session.person = [](const framemaker::Question&) {
        UninstallInstalledScript("counter");
        return framemaker::Answer{};
    };
    framemaker::ChooseCommand(command);
    framemaker::ChooseCommand(command);
    EXPECT_EQ(Console(), "1\ngone\n2\n");
}

// A host may keep what it has once defined. The next installation takes its own items over, and
// nobody else's.
TEST_F(Client, AScriptThatIsInstalledAgainFindsItsMenu) {
    Store("menu.dvq",
          "Sub Initialize; New Menu Name('Own') Label('Own') NewVar(vMenu);"
          "New Command Name('OwnTell') Label('Tell') EventProc(Tell) AddTo(vMenu);"
          "New Menu Name('ZYMMMENU') Label('Stolen') NewVar(vMenu); EndSub "
          "Sub Tell; Write 'told'; EndSub");
    Start();
    HostCallTable calls = *hostCalls;
    calls.DeleteObject = [](HostId, HostId) -> int32_t {
        HostSetError(HostErrors::BadDelete);
        return HostErrors::BadDelete;
    };
    const Scoped<const HostCallTable*> keepingHost(hostCalls, &calls);
    for (int times = 0; times < 2; ++times) {
        RegisterInstalledScript({.path = Path("menu.dvq"), .name = "menu"});
        framemaker::ChooseCommand(HostGetInt(
            0, HostGetNamedObject(0, ObjectType::Command, "OwnTell"), PropertyCode::CommandNum));
        EXPECT_EQ(Console(), "told\n") << times;
        UninstallInstalledScript("menu");
    }
    EXPECT_NE(Run("Get Object Type(Menu) Name('ZYMMMENU') NewVar(vMenu); Write vMenu.Label;"),
              "Stolen\n");
}

}  // namespace
