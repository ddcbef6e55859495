#include "vm/binding/events.h"

#include "base/strings.h"
#include "vm/values/objects.h"

namespace KyxFm {

namespace {

// A script may end its own session or another one, so they are looked up one by one. What goes
// wrong in a script has been printed.
template <class Deliver>
void ForEachListener(Deliver deliver) {
    std::vector<KyxInstance> instances;
    for (const KYxSessionT* session : KYxSessionT::All())
        if (session->EventManager()) instances.push_back(session->Instance());
    for (const KyxInstance instance : instances) {
        KYxSessionT* session = KYxSessionT::Find(instance);
        if (!session) continue;
        const OpenCall open(*session);
        try {
            deliver(*session);
        } catch (const VmError&) {
        }
    }
}

void Fire(const KYxSessionT& session, const char16_t* event,
          const std::vector<KyxHandle>& arguments) {
    session.CallMethod(0, session.EventManager(), event, arguments);
}

}  // namespace

void NotifySessions(int32_t code, uint32_t document, const char* text, int32_t parameter) {
    ForEachListener([&](KYxSessionT& session) {
        if (!session.WantsNotification(code)) return;
        const KyxHandle details = session.NewArray(3);
        const KyxHandle file = MakeVmObject(session, 0, document);
        session.ArrayAppend(details, file ? file : session.NewNull());
        session.ArrayAppend(details, session.NewString(View(text)));
        session.ArrayAppend(details, session.NewInteger(parameter));
        Fire(session, u"fireNotify", {session.NewInteger(code), details});
    });
}

void SendMessageToSessions(const char* text) {
    ForEachListener([&](KYxSessionT& session) {
        Fire(session, u"fireMessage", {session.NewString(View(text))});
    });
}

bool RunCommandInSessions(int32_t number) {
    bool isKnown = false;
    ForEachListener([&](KYxSessionT& session) {
        if (!session.MadeCommand(number)) return;
        isKnown = true;
        Fire(session, u"fireMenuCommand", {session.NewInteger(number)});
    });
    return isKnown;
}

}  // namespace KyxFm
