#include "engine/client/event_delivery.h"

#include "base/guarded.h"
#include "base/text.h"
#include "engine/client/script_menu_items.h"
#include "engine/run/executor.h"
#include "hostkit/calls.h"

ResidentHold::ResidentHold(THRSTR* run) : run_(run && run->resident ? run : nullptr) {
    if (run_) ++run_->runningEvents;
}
ResidentHold::~ResidentHold() {
    if (!run_ || --run_->runningEvents || run_->Owner()) return;
    Guarded([this] {
        TakeAwayMenuItemsOf(*run_);  // it may have made more since it was uninstalled
    });
    delete run_;
}

ResidentCall::ResidentCall(THRSTR& run, ZymParmDataSpace* variables)
    : hold_(&run),
      event_(&run),
      script_(run.currentScript, run.mainScript.Get()),
      call_(run.dataSpace.call, &space_) {
    if (variables) space_.parms = variables;
    execution.script = run.mainScript.Get();
}

template <class Work>
static int32_t Traced(THRSTR& run, const std::string& title, Work work) {
    const bool isTraced = IsTraced(&run, &TraceObject::TraceSubs);
    if (isTraced) TraceLine(&run, "ETrace--" + title);
    const int32_t status = work();
    if (isTraced) TraceLine(&run, "ETrace--End " + title);
    return status;
}

Answer Deliver(THRSTR& run, Event event) {
    const ResidentCall call(run, event.variables.get());
    Traced(run, event.title, [&] { return run.RunProcByName(event.procedure, false); });
    return {run.returnValueSet != 0, run.returnValue};
}

Value DeliverForValue(THRSTR& run, Event event) {
    ZymProc* const procedure = run.mainScript->FindProc(event.procedure);
    if (!procedure) return Value();
    const ResidentCall call(run, event.variables.get());
    run.dataSpace.call->hasResult = true;
    const int32_t status =
        Traced(run, event.title, [&] { return ExecuteCommandList(&run, procedure); });
    Value result = TakeResultValue(run.dataSpace);
    return status < 0 ? Value() : result;
}

void DeliverForHost(THRSTR& run, Event event) {
    const Answer answer = Deliver(run, std::move(event));
    if (answer.isSet) HostSetReply(answer.value);
}

// ---- Variables ----

EventVariables& EventVariables::Add(const char* name, Value value) {
    SetOrCreateVar(*space_, nullptr, name, std::move(value));
    return *this;
}
EventVariables& EventVariables::Id(const char* name, uint32_t document, uint32_t object) {
    return Add(name, Value(IdValue{document, object}));
}
EventVariables& EventVariables::Integer(const char* name, int32_t value) {
    return Add(name, Value(value));
}
EventVariables& EventVariables::Text(const char* name, std::string_view value) {
    return Add(name, Value(value));
}

std::string TextFor(THRSTR& run, std::string_view text) {
    std::string copy(text);
    return run.GetPlatformEncodingMode() ? FromHostCharset(std::move(copy)) : copy;
}
