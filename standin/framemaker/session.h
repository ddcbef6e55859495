// The one FrameMaker of this process: what its parts share. Calls arrive as plain functions, so its
// state stands in one place where they find it. Its documents, books, menus and commands are
// objects (objects/object.h).
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "hostkit/calls.h"
#include "standin/framemaker/answers.h"
#include "standin/framemaker/journal.h"
#include "standin/framemaker/objects/session_object.h"
#include "standin/framemaker/shell/print_setup.h"

namespace framemaker {

struct Clip;

struct Session {
    ObjectSpace objects;
    SelfObject self;
    std::vector<HostId>
        front;  // documents and books as they became active, the last one at the end

    HostCallbacks client{};  // the engine's callbacks
    std::string clientName = "Zym";
    std::string clientDirectory;  // without a backslash at its end
    // Clients beside the engine. A message ends with its first NUL, or with two of them when it
    // holds several texts; only its receiver knows.
    std::map<std::string, std::function<int32_t(const char* message)>> otherClients;

    int32_t error = 0;
    Journal journal;
    Answers answers;
    std::function<Answer(const Question&)> person;  // at the display, if there is one

    std::shared_ptr<const Clip> clipboard;  // null when nothing was copied
    std::vector<std::shared_ptr<const Clip>> clipboardStack;
    PrintSetup printSetup;
    std::string console;                             // all that was printed
    std::function<void(const char*)> consoleOutput;  // hears each text as it comes
    std::array<bool, 172> wantedNotifications{};
    std::optional<int32_t> reply;  // to the callback in progress
    std::vector<HostId> changed;   // files that the client must hear of
    int32_t callbackDepth = 0;
    enum class Phase { Running, Ending, Over } phase = Phase::Running;
    std::function<void()> whenOver;
    bool cancelPending = false;
    bool sleepForReal = true;
};

Session& TheSession();
// The next one starts with nothing, as after a new start of the program.
void ForgetSession();

// Sets the error word and answers the code, one of HostErrors: the usual way out of a call.
int32_t Fail(int32_t code);

void PrintOnConsole(const std::string& text);

}  // namespace framemaker
