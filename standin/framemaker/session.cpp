#include "standin/framemaker/session.h"

#include <new>
#include <optional>

#include "standin/framemaker/control.h"

namespace framemaker {

namespace {
std::optional<Session> current;  // always at one address, which the client knows
}

Session& TheSession() {
    if (!current) {
        current.emplace();
        current->otherClients["StandIn"] = [](const char* message) { return Control(message); };
    }
    return *current;
}

void ForgetSession() {
    current.reset();
}

void PrintOnConsole(const std::string& text) {
    Session& session = TheSession();
    try {
        session.console += text;
    } catch (const std::bad_alloc&) {
        // Whoever listens must hear of a shortage.
    }
    if (session.consoleOutput) session.consoleOutput(text.c_str());
}

int32_t Fail(int32_t code) {
    return TheSession().error = code;
}

}  // namespace framemaker
