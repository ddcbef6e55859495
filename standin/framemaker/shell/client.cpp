// What the client asks about itself and the session, and what it does there.
#include <chrono>
#include <thread>
#include <utility>

#include "base/strings.h"
#include "host/symbols/numbers.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/control.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/shell/person.h"
#include "standin/framemaker/shell/print_setup.h"

namespace framemaker {

namespace {

int32_t RequestNotification(int32_t code, bool on) {
    auto& wanted = TheSession().wantedNotifications;
    // Codes index the array, so valid ones run from 0 to 171, and a negative one must be caught
    // before it is used.
    if (code < 0 || code >= static_cast<int32_t>(wanted.size()))
        return Fail(HostErrors::BadNotificationNumber);
    wanted[code] = on;
    return 0;
}

void SetReply(int32_t value) {
    TheSession().reply = value;
}

char* GetClientDirectory() {
    return StrDup(TheSession().clientDirectory);
}
char* GetClientName() {
    return StrDup(TheSession().clientName);
}

int32_t PrintToConsole(const char* text) {
    // Null prints nothing and is still a success.
    if (text) PrintOnConsole(text);
    return 0;
}

int32_t IsCancelPending() {
    Session& session = TheSession();
    // A cancel by the person is answered first and leaves the pending flag as it is for a later
    // call.
    if (session.person && PersonCancels()) return 1;
    // Reading the flag clears it, so one request is reported once.
    return std::exchange(session.cancelPending, false);
}

void SleepMicroseconds(int32_t microseconds) {
    // With sleepForReal off, the call returns at once, whatever time was asked for.
    if (microseconds > 0 && TheSession().sleepForReal)
        std::this_thread::sleep_for(std::chrono::microseconds(microseconds));
}
void SleepSeconds(int32_t seconds) {
    if (seconds > 0 && TheSession().sleepForReal)
        std::this_thread::sleep_for(std::chrono::seconds(seconds));
}

// A client that calls itself hears of it as of a call by any other.
int32_t CallClient(const char* client, const char* message) {
    Session& session = TheSession();
    std::string name = client ? client : "";
    if (!message) message = "";
    // The client's own name is checked before the others, so an entry of the same name in
    // otherClients is not reached.
    if (name == session.clientName) return CallOwnClient(message);
    auto found = session.otherClients.find(name);
    if (found == session.otherClients.end()) return Fail(HostErrors::NameNotFound);
    // Handed on as the bare pointer: a std::string made from it would end at the first NUL and
    // lose the further texts of a message.
    return found->second(message);
}

}  // namespace

int32_t CallOwnClient(const char* message) {
    // Without an answer to the notification the result is 0.
    return NotifyClient(Notification::NoteClientCall, 0, message).value_or(0);
}

void ServeClient(HostCallTable& calls) {
    calls.RequestNotification = RequestNotification;
    calls.SetReply = SetReply;
    calls.GetClientDirectory = GetClientDirectory;
    calls.GetClientName = GetClientName;
    calls.PrintToConsole = PrintToConsole;
    calls.IsCancelPending = IsCancelPending;
    calls.SleepSeconds = SleepSeconds;
    calls.SleepMicroseconds = SleepMicroseconds;
    calls.CallClient = CallClient;
    calls.GetPrintSetup = GetPrintSetup;
    calls.SetPrintSetup = SetPrintSetup;
}

}  // namespace framemaker
