/*
 * Calls the client's callback for the codes it wants: AskClient turns the reply into a verdict,
 * TellClient drops it, and both go through NotifyClient.
 */
#include "standin/framemaker/notifications.h"

#include <iterator>

#include "host/symbols/numbers.h"
#include "standin/framemaker/callbacks.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {
constexpr int32_t replyCancel = -10001;
constexpr int32_t replySkipStep = -10004;
}  // namespace

std::optional<int32_t> NotifyClient(int32_t code, HostId document, const std::string& text,
                                    int32_t parameter) {
    Session& session = TheSession();
    // NotePostQuitSession is delivered without having been asked for. A code outside
    // wantedNotifications counts as not wanted, and the range test must come before the lookup.
    bool wanted = code == Notification::NotePostQuitSession ||
                  (code >= 0 && code < std::ssize(session.wantedNotifications) &&
                   session.wantedNotifications[code]);
    if (!session.client.notify || !wanted) return std::nullopt;
    return CallBack([&] { session.client.notify(code, document, text.c_str(), parameter); });
}

Verdict AskClient(int32_t code, HostId document, const std::string& text, int32_t parameter) {
    // A client that was not told or gave no reply counts as 0, which means to go on.
    switch (NotifyClient(code, document, text, parameter).value_or(0)) {
        case replyCancel:
            Fail(HostErrors::CanceledByClient);
            return Verdict::Cancelled;
        case replySkipStep:
            return Verdict::Skip;
        default:
            return Verdict::GoOn;
    }
}

void TellClient(int32_t code, HostId document, const std::string& text, int32_t parameter) {
    NotifyClient(code, document, text, parameter);
}

}  // namespace framemaker
