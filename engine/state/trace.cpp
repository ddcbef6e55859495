#include "engine/state/trace.h"

#include <algorithm>
#include <cctype>

#include "base/strings.h"
#include "engine/state/execution.h"
#include "engine/state/run_state.h"

bool TraceObject::Traces(int32_t TraceObject::*topic) const {
    return TraceStatus == On && this->*topic == On &&
           !(execution.script && execution.script->fromCompiledFile);
}

bool NamesPassword(std::string_view expression) {
    constexpr const char* Members[] = {"Password", "Pass", "ConnectString", "ODBCConnectString"};
    const auto isInName = [](char c) { return c == '_' || std::isalnum(static_cast<uint8_t>(c)); };
    for (size_t dot = 0; (dot = expression.find('.', dot)) != std::string_view::npos;) {
        const auto begin = expression.begin() + ++dot;
        const std::string_view member(begin, std::find_if_not(begin, expression.end(), isInName));
        for (const char* secret : Members)
            if (EqualNoCase(member, secret)) return true;
    }
    return false;
}

void Trace(THRSTR* run, const std::string& text) {
    if (run->traceObject) run->traceObject->WriteMessage(run, text.c_str());
}

void TraceLine(THRSTR* run, const std::string& text) {
    if (!text.empty()) Trace(run, text);
    if (run->traceObject) run->traceObject->WriteLineEnd(run);
}
