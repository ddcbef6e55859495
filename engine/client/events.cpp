#include "engine/client/events.h"
#include "engine/client/event_delivery.h"

#include <algorithm>
#include <vector>

#include "base/format.h"
#include "base/status.h"
#include "base/strings.h"
#include "engine/client/installed_scripts.h"
#include "engine/state/engine_state.h"
#include "engine/state/execution.h"
#include "engine/state/run_state.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "hostkit/calls.h"
#include "values/conversions.h"

namespace {

// The runs that are installed now. An earlier one may uninstall a later one, which is skipped then.
template <class Visit>
void ForEachInstalledRun(Visit visit) {
    std::vector<Link<THRSTR>> runs;
    for (THRSTR& run : Items<THRSTR>(engineState->scriptManager.installedRuns))
        runs.emplace_back(&run);
    for (const Link<THRSTR>& link : runs) {
        THRSTR* run = link.Get();
        if (run && run->Owner() && !visit(*run)) return;
    }
}

// With these codes the last argument is a number, with the others an object's id.
bool HasNumber(int32_t code) {
    constexpr int32_t Codes[] = {Notification::NoteUpdateAllClientTi, Notification::NotePreFunction,
                                 Notification::NotePostFunction,
                                 Notification::NotePreSaveAsPDFDialog,
                                 Notification::NotePostSaveAsPDFDialog};
    return std::find(std::begin(Codes), std::end(Codes), code) != std::end(Codes);
}

}  // namespace

// ---- Events ----

void RunNotifyEvent(int32_t code, uint32_t document, const char* fileName, int32_t parameter) {
    uint32_t isKnown = 0;
    const char* name = NotificationNameByCode(code, &isKnown);
    if (!engineState || !isKnown || code < 1 || code > HighestNotification) return;
    ForEachInstalledRun([&](THRSTR& run) {
        if (!run.subscriptions[code]) return true;
        EventVariables variables;
        variables.Id("FRAMEDOC", document, document).Text("FILENAME", TextFor(run, View(fileName)));
        if (HasNumber(code))
            variables.Integer("IPARM", parameter);
        else
            variables.Id("IPARM", document, parameter);
        Event event{name, FormatText("Notify Event(%s)", name), variables.Take()};
        // The host wants no answer to a change. A late one would go to the event around it.
        if (code == Notification::NoteDirtyDoc)
            Deliver(run, std::move(event));
        else
            DeliverForHost(run, std::move(event));
        return true;
    });
}

void RunAfterFrameInitEvent() {
    if (!engineState) return;
    ForEachInstalledRun([](THRSTR& run) {
        if (run.mainScript->FindProc("AfterFrameInit"))
            DeliverForHost(run,
                           {"AfterFrameInit", "AfterFrameInit Event(AfterFrameInit)", nullptr});
        return true;
    });
}

bool RunMenuCommandEvent(int32_t commandNumber) {
    bool found = false;
    ForEachInstalledRun([&](THRSTR& run) {
        for (const MenuCommandBinding& command : run.menuCommands) {
            if (command.commandNumber != commandNumber) continue;
            found = true;
            const std::string procedure = command.procedureName;  // the event may end the run
            Deliver(run, {procedure.c_str(), FormatText("Menu Event(%s)", command.tag), nullptr});
            return false;
        }
        return true;
    });
    return found;
}

static Answer CallClientProcedure(THRSTR& run, const char* title, uint32_t document,
                                  std::string_view text, int32_t parameter) {
    return Deliver(run, {"NoteClientCall", title,
                         EventVariables()
                             .Id("FRAMEDOC", document, document)
                             .Text("FILENAME", TextFor(run, text))
                             .Integer("IPARM", parameter)
                             .Take()});
}

int32_t RunClientCallEvent(const char* scriptName, uint32_t document, const char* text,
                           int32_t parameter) {
    THRSTR* run = FindInstalledRun(scriptName);
    if (!run) return Status::ItemNotFound;
    if (!run->subscriptions[Notification::NoteClientCall]) return 0;
    const Answer answer = CallClientProcedure(*run, "CallClient Event(NoteClientCall)", document,
                                              View(text), parameter);
    if (answer.isSet) HostSetReply(answer.value);
    return 0;
}

int32_t SendNoteClientCallToScript(const char* scriptName, uint32_t document, std::string_view text,
                                   int32_t* answer) {
    THRSTR* run = FindInstalledRun(scriptName);
    if (!run) return Status::MissingCalledScript;
    *answer = CallClientProcedure(*run, "NoteClientCall Event", document, text, -1).value;
    return 0;
}

void RunMessageEvent(const char* scriptName, uint32_t document, uint32_t object, const char* text) {
    THRSTR* run = FindInstalledRun(scriptName);
    if (!run) return;
    DeliverForHost(*run, {"MESSAGE", "Message Event",
                          EventVariables()
                              .Id("FRAMEDOC", document, document)
                              .Id("FRAMEOBJECT", document, object)
                              .Text("MESSAGE", TextFor(*run, View(text)))
                              .Take()});
}

// ---- The end of the session ----

static bool Agrees(THRSTR& run) {
    const Value answer =
        DeliverForValue(run, {"CanTerminate", "CanTerminate Event(CanTerminate)", nullptr});
    if (answer.IsNull()) return true;
    const Result number = ConvertValue(&run, DataType::Integer, answer);
    return !number || number->AsInteger() != 0;
}

bool PollCanTerminate() {
    bool agreed = true;
    ForEachInstalledRun([&agreed](THRSTR& run) { return agreed = Agrees(run); });
    return agreed;
}

void TerminateInstalledScripts() {
    ForEachInstalledRun([](THRSTR& run) {
        Terminate(run);
        return true;
    });
}
