// Calls: how the procedures and methods run that a statement, an expression or an event names.
#pragma once

#include <span>

#include "engine/language/script.h"
#include "engine/state/execution.h"
#include "values/data_space.h"
#include "values/zym_object.h"

// An argument of a function: a variable that the function may change, or a value.
struct CallArgument {
    Value value;
    EVarData* place = nullptr;
};

// The one way into a procedure: for as long as this stands, the run has the parameters and locals
// of the call, and its script is the current one.
class CallFrame {
  public:
    CallFrame(THRSTR* run, ZymScript* script, CallSpace& space);

  private:
    const RunningScript script_;
    const Scoped<ZymScript*> currentScript_;
    const Scoped<CallSpace*> call_;
};

// A Sub that runs, with the arguments that it has. The run knows the innermost one.
struct SubCall {
    SubCall(THRSTR* run, const ZymProc* sub, const ZymParmDataSpace* arguments);

    const ZymProc* const sub;
    const ZymParmDataSpace* const arguments;
    const SubCall* const caller;

  private:
    const Scoped<const SubCall*> innermost_;
};

// A method that an expression calls as a function.
Result CallMethod(THRSTR* run, ZymObjectInterface& object, const ObjectMethod& method,
                  std::span<CallArgument> arguments);
