#include "engine/state/run_state.h"

#include <algorithm>
#include <list>
#include <utility>

#include "base/guarded.h"
#include "base/status.h"
#include "base/text.h"
#include "engine/language/errors.h"
#include "engine/language/statement_code.h"
#include "engine/services/editor_services.h"
#include "engine/services/vm_services.h"
#include "engine/state/engine_state.h"
#include "engine/state/execution.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "values/collector.h"

std::string THRSTR::ToEngineText(std::string text) {
    return GetPlatformEncodingMode() ? text : FromHostCharset(std::move(text));
}
std::string THRSTR::FromEngineText(std::string text) {
    return GetPlatformEncodingMode() ? text : ToHostCharset(std::move(text));
}

// ---- Beginning and end ----

// What a script didn't close may turn out only now not to fit on the disk.
static void CloseLeftChannels(THRSTR& run) {
    const ExecutionScope scope;
    execution.script = run.mainScript.Get();
    // A report may let other scripts run.
    std::list<FileChannel> left = std::exchange(run.channels, {});
    for (FileChannel& channel : left)
        if (channel.output && !HostCloseChannel(channel.output.release()))
            ReportRunError(&run, nullptr, channel.fileName.c_str(), Status::BadIo);
}

THRSTR::THRSTR(const char* runName, ZymScript* script, RunOptions options)
    : mainScript(script),
      currentScript(script),
      runMode(options.mode),
      resident(options.resident),
      debug(options.debug) {
    SetName(runName);
    defaultVMObject = vmServices.newDefaultObject(this);
    dataSpace.kind =
        runMode == RunMode::InitialScript ? EDataSpace::GlobalMaker : EDataSpace::OrdinaryRun;
    if (options.parameters) {
        parameters_ = std::move(options.parameters);
        dataSpace.own.parms = parameters_.get();
    }
    LoadPropValsIntoVars(*dataSpace.own.parms, this, options.callerValues);
    if (debug) debugger = editorServices.newRunControl(this);
}

THRSTR::~THRSTR() {
    links_.EmptyLinks();
    if (debugger) debugger->End();
    debugger.reset();
    if (defaultVMObject) defaultVMObject->Delete(this, 0);
    defaultVMObject.reset();
    traceObject.reset();
    dataSpace.own.localVars.DeleteAll();
    dataSpace.own.parms->DeleteAll();
    dataSpace.runVars.DeleteAll();
    KnownNames::ForgetAll();
    Guarded([this] { CloseLeftChannels(*this); });
    if (engineState) engineState->DeleteExtensionObjects(this);
    CollectAllGarbage();
    // Takes back a wish to stop that came too late for this run, or that only closed its dialog.
    const bool isOver = !RunAtWork() || runMode == RunMode::SystemScript;
    if (isOver && !quitRequested) HostIsCancelPending();
}

bool THRSTR::UsesAnswers() const {
    return currentStatement && currentStatement->code != StatementCode::Run &&
           currentStatement->code != StatementCode::RunFunction;
}

// ---- Procedures ----

ZymProc* FindScriptProc(THRSTR*, ZymScript* script, const char* name) {
    return script && name ? script->FindProc(name) : nullptr;
}

// ---- Notifications ----

void THRSTR::BindNotifications(ZymScript* script) {
    UnbindNotifications();
    for (ZymProc& procedure : Items<ZymProc>(script->procedures)) {
        uint32_t isNotification = 0;
        const int32_t code = NotificationCodeByName(procedure.Name(), &isNotification);
        if (!isNotification || code < 0 || code > HighestNotification || subscriptions[code])
            continue;
        subscriptions[code] = true;
        AddNotificationUser(code);
    }
}

void THRSTR::UnbindNotifications() {
    for (int32_t code = 0; code <= HighestNotification; ++code)
        if (subscriptions[code]) RemoveNotificationUser(code);
    subscriptions.reset();
}
