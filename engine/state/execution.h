// What the engine is executing at this moment, in the whole process.
//
// Events nest: almost any call to FrameMaker, to a script object or to a handler may run another
// script before it returns. Whoever starts one keeps an `ExecutionScope` on the stack.
#pragma once

#include <cstdint>
#include <utility>

#include "base/scoped.h"

class ZymProc;
class ZymScript;
struct THRSTR;

struct Execution {
    ZymScript* mainScript = nullptr;
    ZymScript* script = nullptr;
    THRSTR* run = nullptr;
    ZymProc* procedure = nullptr;
    // The statement shows a form, or the debugger pauses: what begins now is the user's doing.
    bool waitsForUser = false;
};
inline Execution execution;

// The run whose statement sets off what begins now, or null.
inline THRSTR* RunAtWork() {
    return execution.waitsForUser ? nullptr : execution.run;
}

// Executes something else, and puts back what was being executed before.
class ExecutionScope {
  public:
    ExecutionScope() = default;
    // Each call of a procedure comes here. What is written part by part can't be read as a whole
    // at once, so the parts go straight to their places.
    ExecutionScope(ZymScript* mainScript, ZymScript* script, THRSTR* run, ZymProc* procedure) {
        execution.mainScript = mainScript;
        execution.script = script;
        execution.run = run;
        execution.procedure = procedure;
        execution.waitsForUser = false;
    }

  private:
    const Scoped<Execution> execution_{execution};
};

// A procedure that runs, in whatever script. After one too many nothing more runs until the
// outermost one is reached: a procedure that calls itself twice would otherwise go on from every
// level, and never end. The statements that wait for the calls fail without a word, the outermost
// one's too, which goes on with its next. An event that interrupts procedures has an outermost one
// of its own; they go on after it.
class RunningProcedure {
  public:
    RunningProcedure() { ++depth_; }
    RunningProcedure(const RunningProcedure&) = delete;
    RunningProcedure& operator=(const RunningProcedure&) = delete;
    ~RunningProcedure() {
        if (--depth_ <= interrupted_) wereTooMany_ = false;
    }

    // Events within the event belong to it: they may be what never ends.
    class Event {
      public:
        Event() : wereTooMany_(RunningProcedure::wereTooMany_) {
            if (events_++) return;
            interrupted_ = depth_;
            RunningProcedure::wereTooMany_ = false;
        }
        Event(const Event&) = delete;
        Event& operator=(const Event&) = delete;
        ~Event() {
            if (--events_) return;
            interrupted_ = 0;
            RunningProcedure::wereTooMany_ = wereTooMany_;
        }

      private:
        const bool wereTooMany_;
    };

    // Recursion ends at this depth. A level takes less than 2 KB of the stack, so that it is short
    // before only where calls come by way of handlers and events.
    static constexpr int32_t Most = 900;
    static bool AreTooMany() { return depth_ > Most; }
    static void EndAllButFirst() { wereTooMany_ = depth_ > interrupted_ + 1; }
    static bool MustEnd() { return wereTooMany_ && depth_ > interrupted_ + 1; }
    static bool WereTooMany() { return wereTooMany_; }
    static void GoOn() { wereTooMany_ = false; }

  private:
    static inline int32_t depth_ = 0;
    static inline int32_t events_ = 0;
    static inline int32_t interrupted_ = 0;  // the procedures that wait for the outermost event
    static inline bool wereTooMany_ = false;
};

// Something that is due at every statement after so many, counted over all runs.
struct StatementInterval {
    bool IsDue() {
        if (counter < threshold) {
            ++counter;
            return false;
        }
        counter = 0;
        return true;
    }

    int32_t threshold;
    int32_t counter = 0;
};
inline StatementInterval userAbortInterval{50};  // the host is asked whether the user wants to stop
inline StatementInterval collectionInterval{10};

// The Quit statement ran: the host is going to end.
inline bool quitRequested = false;
