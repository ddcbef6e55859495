// How an event reaches a resident run: one of its procedures runs with the event's variables, and
// may answer with Return. For the sources that know the events; whoever calls into such a run by
// another way holds it meanwhile.
//
// Events nest, also within one run: each finds the run as if nothing else were going on in it, and
// leaves it as it was.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/run/parameters.h"
#include "engine/state/run_state.h"

// Keeps a resident run that is uninstalled meanwhile until the last of its calls has ended. Other
// runs, and none, need no keeper.
class ResidentHold {
  public:
    explicit ResidentHold(THRSTR* run);
    ResidentHold(const ResidentHold&) = delete;
    ResidentHold& operator=(const ResidentHold&) = delete;
    ~ResidentHold();

  private:
    THRSTR* const run_;
};

// One call into a resident run, with variables of its own.
class ResidentCall {
  public:
    explicit ResidentCall(THRSTR& run, ZymParmDataSpace* variables = nullptr);

  private:
    const ResidentHold hold_;  // destroyed last
    const EventScope event_;
    const Scoped<ZymScript*> script_;  // a procedure of another script may be waiting
    CallSpace space_;
    const Scoped<CallSpace*> call_;
};

struct Event {
    const char* procedure;
    std::string title;  // for the trace
    ParameterSpace variables;
};

struct Answer {
    bool isSet = false;
    int32_t value = 0;
};

Answer Deliver(THRSTR& run, Event event);
// The answer goes to the host, as its reply to the notification.
void DeliverForHost(THRSTR& run, Event event);

// The value that the procedure answers, by Return or in Result, whether it is a Function or not.
// Null after an error.
Value DeliverForValue(THRSTR& run, Event event);

class EventVariables {
  public:
    EventVariables() : space_(std::make_unique<ZymParmDataSpace>()) {}

    EventVariables& Id(const char* name, uint32_t document, uint32_t object);
    EventVariables& Integer(const char* name, int32_t value);
    EventVariables& Text(const char* name, std::string_view value);
    EventVariables& Add(const char* name, Value value);
    ParameterSpace Take() { return std::move(space_); }

  private:
    ParameterSpace space_;
};

// In the encoding that the run keeps its texts in.
std::string TextFor(THRSTR& run, std::string_view text);
