#include "engine/run/trace.h"

#include "engine/run/execution.h"
#include "engine/run/run_state.h"

bool TraceObject::Traces(int32_t TraceObject::*topic) const {
    return TraceStatus == On && this->*topic == On &&
           !(execution.script && execution.script->fromCompiledFile);
}

void Trace(THRSTR* run, const std::string& text) {
    if (run->traceObject) run->traceObject->WriteMessage(run, text.c_str());
}

void TraceLine(THRSTR* run, const std::string& text) {
    if (!text.empty()) Trace(run, text);
    if (run->traceObject) run->traceObject->WriteLineEnd(run);
}
