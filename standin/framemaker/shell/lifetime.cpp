/*
 * Takes a session from Running through Ending to Over. Quitting asks the client, closes the
 * documents and then only marks the session as Ending; the last step waits until no callback is
 * running.
 */
#include "standin/framemaker/shell/lifetime.h"

#include "host/symbols/numbers.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/callbacks.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/objects/object.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/shell/menus.h"

namespace framemaker {

bool ConnectClient(HostClientEntry entry) {
    // Made first, so that the menus exist when the client's entry runs.
    MakeStandardMenus();
    return entry(&ClientCalls(), &TheSession().client) == 0;
}

void StartClient() {
    constexpr int32_t initialising = 1;
    constexpr int32_t hostIsReady = 3;
    for (int32_t code : {initialising, hostIsReady})
        CallBack([code] { TheSession().client.initialize(code); });
}

int32_t QuitSession(bool dropChanges) {
    Session& session = TheSession();
    if (session.phase != Session::Phase::Running) return 0;
    // Asked before any document is closed, so a refusal leaves them all open.
    if (AskClient(Notification::NotePreQuitSession, 0) == Verdict::Cancelled)
        return HostErrors::CanceledByClient;
    if (int32_t error = CloseAllDocuments(dropChanges)) return error;
    session.phase = Session::Phase::Ending;
    EndSessionWhenIdle();
    return 0;
}

void ReturnToUser() {
    if (TheSession().phase == Session::Phase::Running)
        TellClient(Notification::NoteBackToUser, SessionObject().Id(PropertyCode::ActiveDoc));
}

void EndSessionWhenIdle() {
    Session& session = TheSession();
    if (session.phase != Session::Phase::Ending || session.callbackDepth) return;
    // Set before the client is told, so that a nested call from that callback's return finds
    // nothing left to do.
    session.phase = Session::Phase::Over;
    TellClient(Notification::NotePostQuitSession, 0);
    if (session.whenOver) session.whenOver();
}

}  // namespace framemaker
