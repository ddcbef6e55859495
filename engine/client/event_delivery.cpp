#include "engine/client/event_delivery.h"

#include "core/result_packets.h"
#include "core/text.h"
#include "hostkit/calls.h"

ResidentCall::Keeper::Keeper(THRSTR& run) : run(run) {
    ++run.runningEvents;
}
ResidentCall::Keeper::~Keeper() {
    if (--run.runningEvents == 0 && !run.Owner()) delete &run;
}

ResidentCall::ResidentCall(THRSTR& run)
    : keeper_(run), event_(&run), script_(run.currentScript, run.mainScript.Get()) {
    execution.script = run.mainScript.Get();
}

Answer Deliver(THRSTR& run, Event event) {
    const ResidentCall call(run);
    const bool isTraced = IsTraced(&run, &TraceObject::TraceSubs);
    if (isTraced) TraceLine(&run, "ETrace--" + event.title);
    ZymParmDataSpace* former = SwapParmSpace(&run.dataSpace, event.variables.release());
    run.RunProcByName(event.procedure, false);
    ReplaceParmSpace(&run.dataSpace, former);
    if (isTraced) TraceLine(&run, "ETrace--End " + event.title);
    return {run.returnValueSet != 0, run.returnValue};
}

void DeliverForHost(THRSTR& run, Event event) {
    const Answer answer = Deliver(run, std::move(event));
    if (answer.isSet) HostSetReply(answer.value);
}

// ---- Variables ----

EventVariables& EventVariables::Add(const char* name, DPKTSTR* value) {
    SetOrCreateVar(space_.get(), nullptr, name, value, EVar::BorrowedName);
    return *this;
}
EventVariables& EventVariables::Id(const char* name, uint32_t document, uint32_t object) {
    return Add(name, MakeResultId(nullptr, nullptr, {document, object}));
}
EventVariables& EventVariables::Integer(const char* name, int32_t value) {
    return Add(name, MakeResultInteger(nullptr, nullptr, value));
}
EventVariables& EventVariables::Text(const char* name, const char* value) {
    return Add(name, MakeResultString(nullptr, nullptr, value));
}

HeapText TextFor(THRSTR& run, const char* text) {
    return HeapText(run.GetPlatformEncodingMode() ? DupFromHostCharset(text) : StrDup(text));
}
