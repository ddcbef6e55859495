#include "standin/framemaker/session.h"

#include "standin/framemaker/control.h"

namespace framemaker {

Session& TheSession() {
    static Session session{
        .otherClients = {{"StandIn", [](const char* message) { return Control(message); }}}};
    return session;
}

void PrintOnConsole(const std::string& text) {
    Session& session = TheSession();
    session.console += text;
    if (session.consoleOutput) session.consoleOutput(text.c_str());
}

int32_t Fail(int32_t code) {
    return TheSession().error = code;
}

}  // namespace framemaker
