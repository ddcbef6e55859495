// The host's shell, called as the engine calls it: through the kit's functions.
#include <gtest/gtest.h>

#include <cstring>

#include "base/windows_api.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "standin/framemaker/control.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/shell/menu_bar.h"
#include "standin/framemaker/shell/window.h"
#include "tests/unit/framemaker/host_fixture.h"
#include "tests/unit/support/cpu_time.h"

using namespace framemaker;

namespace {

std::vector<std::string> heard;  // by the client

void Notify(int32_t code, uint32_t, const char* text, int32_t) {
    heard.push_back(std::to_string(code) + " " + text);
    if (!std::strcmp(text, "refuse")) HostSetReply(-10001);
    if (!std::strcmp(text, "nested")) {
        HostSetReply(-10004);
        TellClient(code, 0, "refuse");
    }
}

class Shell : public HostFixture {
  protected:
    void SetUp() override {
        heard.clear();
        session.client.notify = Notify;
    }
};

TEST_F(Shell, DialogsTakeQueuedAnswersAndDefaults) {
    EXPECT_EQ(HostAlert("Go on?", 4), 0);
    Control("answer alert cancel");
    EXPECT_EQ(HostAlert("Go on?", 6), 2);
    Control("answer alert no");
    EXPECT_EQ(HostAlert("Go on?", 4), 1);

    HostMetric length = 0;
    struct {
        const char* typed;
        HostMetric expected;
    } lengths[] = {{"2", 2 * 72 * 65536},
                   {"12 pt", 12 * 65536},
                   {"25.4mm", 72 * 65536},
                   {"36.5pts", 73 * 32768},
                   {"", 0}};
    for (auto [typed, expected] : lengths) {
        EXPECT_EQ(HostPromptMetric(&length, "Width", typed, 72 * 65536), 0);
        EXPECT_EQ(length, expected) << typed;
    }
    // Asked again until it is a length.
    Control("answer prompt wide");
    Control("answer prompt 2,54 CM");
    EXPECT_EQ(HostPromptMetric(&length, "Width", "", 72 * 65536), 0);
    EXPECT_EQ(length, 72 * 65536);
    Control("answer prompt wide");
    EXPECT_EQ(HostPromptMetric(&length, "Width", "", 72 * 65536), 1);

    Control("answer prompt cancel");
    char* text = nullptr;
    EXPECT_EQ(HostPromptString(&text, "Name", "x"), 1);
    EXPECT_EQ(HostError(), HostErrors::Canceled);
    EXPECT_EQ(text, nullptr);

    EXPECT_EQ(HostChooseFile(&text, "Open", "C:\\a", "b.fm", 0, "", nullptr), 1);
    EXPECT_EQ(HostChooseFile(&text, "Save", "C:\\a", "b.fm", 2, "", nullptr), 1);
}

// Of the window, whose texts come in the encoding that the client's options name.
TEST_F(Shell, MenuBarsShowTheClientsCharacters) {
    session.self.SetEncoding("UTF-8");
    HostSetString(0, HostGetNamedObject(0, ObjectType::Menu, "FileMenu"), PropertyCode::Label,
                  "Gr\xC3\xB6\xC3\x9F\x65");
    const HWND window = CreateWindowW(L"STATIC", L"", WS_OVERLAPPED, 0, 0, 9, 9, nullptr, nullptr,
                                      nullptr, nullptr);
    RefreshMenuBar(window);
    wchar_t label[20] = L"";
    GetMenuStringW(GetMenu(window), 0, label, std::size(label), MF_BYPOSITION);
    EXPECT_EQ(std::wstring(label), L"Gr\u00F6\u00DFe");
    DestroyWindow(window);
}

TEST_F(Shell, JournalNamesWhatACallWasAbout) {
    HostGetInt(4 << 24 | 1, 31 << 24 | 3, PropertyCode::Name);
    HostDeleteObject(0, 99 << 24 | 1);  // no object has such a type
    HostPropVal entry{.identifier = {OpenParameter::MakeVisible, nullptr}, .value = {.type = 1}};
    OwnedRecord<HostPropValList> returned;
    HostOpen("C:\\a\nb", {1, &entry}, &returned.record);
    EXPECT_EQ(session.journal.Lines("GetInt"),
              std::vector<std::string>{"GetInt(Doc 1, Pgf 3, Name) = 0"});
    EXPECT_EQ(session.journal.Lines("DeleteObject"),
              std::vector<std::string>{"DeleteObject(0, 99 1) = -2"});
    EXPECT_EQ(session.journal.Lines("Open"),
              std::vector<std::string>{"Open(\"C:\\a\\nb\", {MakeVisible=0}) = 0, "
                                       "{1=\"C:\\a\\nb\", 2=0, 3={130}}"});
}

TEST_F(Shell, TestsWishForResults) {
    Control("result Alert 7");
    EXPECT_EQ(HostAlert("", 0), 7);
    EXPECT_EQ(HostAlert("", 0), 0);
    EXPECT_EQ(HostCallClient("StandIn", "count Alert"), 2);
    Control("result GetPrintSetup -43");
    void* deviceMode = &session;
    void* deviceNames = &session;
    EXPECT_EQ(HostGetPrintSetup(&deviceMode, &deviceNames), HostErrors::BadParameter);
    EXPECT_EQ(deviceMode, nullptr);
}

TEST_F(Shell, ClientHearsOnlyWhatItAskedForAndRepliesOncePerCallback) {
    EXPECT_EQ(AskClient(Notification::NotePreOpenDoc, 0, "refuse"), Verdict::GoOn);
    HostRequestNotification(Notification::NotePreOpenDoc, true);
    EXPECT_EQ(AskClient(Notification::NotePreOpenDoc, 0, "refuse"), Verdict::Cancelled);
    EXPECT_EQ(HostError(), HostErrors::CanceledByClient);
    EXPECT_EQ(AskClient(Notification::NotePreOpenDoc, 0, "nested"), Verdict::Skip);
    EXPECT_EQ(AskClient(Notification::NotePreOpenDoc, 0, "plain"), Verdict::GoOn);
    EXPECT_EQ(heard, (std::vector<std::string>{"1 refuse", "1 nested", "1 refuse", "1 plain"}));
    EXPECT_EQ(HostRequestNotification(172, true), HostErrors::BadNotificationNumber);
}

TEST_F(Shell, UserHasTheTurnWhenACommandAndItsOwnAreOver) {
    using namespace Notification;
    for (int32_t code : {NoteBackToUser, NotePreFunction}) HostRequestNotification(code, true);
    HostDefineCommand(7, "inner", "inner", "");
    session.client.command = [](int32_t number) {
        heard.push_back("command " + std::to_string(number));
        int32_t inner = 7;
        if (number != inner) HostExecuteFunctionCodes({1, &inner});
    };
    Control("command 5");
    EXPECT_EQ(heard, (std::vector<std::string>{"command 5", std::to_string(NotePreFunction) + " ",
                                               "command 7", std::to_string(NoteBackToUser) + " "}));
}

TEST_F(Shell, ConsoleKeepsTheBytes) {
    HostPrintToConsole("a\r\n\x8E");
    HostPrintToConsole("%s");
    EXPECT_EQ(session.console, "a\r\n\x8E%s");
}

// Laying out and drawing each line by itself would take longer than the script that prints them.
TEST_F(Shell, ConsoleShowsManyLinesSoon) {
    constexpr int count = 2000;
    MainWindow window(true);
    const HWND console = GetWindow(reinterpret_cast<HWND>(window.Handle()), GW_CHILD);
    const double start = CpuSeconds();
    for (int i = 0; i < count; ++i) window.ShowOnConsole("line\n");
    const auto isWhole = [&] { return GetWindowTextLengthW(console) == count * 6; };
    MSG message;
    while (!isWhole() && GetMessageW(&message, nullptr, 0, 0) > 0) DispatchMessageW(&message);
    EXPECT_LT(CpuSeconds() - start, 5);
}

TEST_F(Shell, CancelIsToldOnce) {
    Control("cancel");
    EXPECT_NE(HostIsCancelPending(), 0);
    EXPECT_EQ(HostIsCancelPending(), 0);
}

// Scripts ask all the time.
TEST_F(Shell, AsksForTheEscapeKeyNowAndThen) {
    session.person = [](const Question&) { return Answer{}; };
    const ULONGLONG start = GetTickCount64();
    for (int i = 0; i < 1000000; ++i) EXPECT_EQ(HostIsCancelPending(), 0);
    session.person = {};
    EXPECT_LT(GetTickCount64() - start, 5000u);
}

}  // namespace
