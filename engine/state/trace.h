// Trace lines: what a run does, written for the author of its script.
//
// A run has at most one eDebug object, made when its script first asks for it. The object's
// switches say what is traced and its two output operations where to. Scripts that were read from a
// compiled file are never traced.
#pragma once

#include <string>
#include <string_view>

#include "values/zym_object.h"

// What the engine needs of an eDebug object.
class TraceObject : public ZymObjectInterface {
  public:
    static constexpr int32_t Off = 1;
    static constexpr int32_t On = 2;

    // It belongs to its run, not to the collector.
    explicit TraceObject(const char* name) : ZymObjectInterface(name, false) {}
    virtual int32_t WriteMessage(THRSTR* run, const char* text) = 0;
    virtual int32_t WriteLineEnd(THRSTR* run) = 0;

    int32_t MessageStatus = Off;
    int32_t TraceStatus = Off;
    int32_t TraceCommands = Off;
    int32_t TraceSubs = Off;
    int32_t TraceData = Off;
    int32_t TraceUserFunctions = Off;
    int32_t TraceSystemFunctions = Off;

    bool Traces(int32_t TraceObject::*topic) const;
};

// Is this kind of thing traced now?
//     if (IsTraced(run, &TraceObject::TraceSubs)) Trace(run, FormatText("ETrace--Sub (%s)", name));
inline bool IsTraced(const THRSTR* run, int32_t TraceObject::*topic);  // in run_state.h
void Trace(THRSTR* run, const std::string& text);
void TraceLine(THRSTR* run, const std::string& text = {});  // and ends the line
// Does the expression name the password of a database, or a text that holds one? Its value is shown
// nowhere, as in the debugger.
bool NamesPassword(std::string_view expression);
