// What the engine is executing at this moment, in the whole process.
//
// Events nest: almost any call to FrameMaker, to a script object or to a handler may run another
// script before it returns. Whoever starts one keeps an `ExecutionScope` on the stack.
#pragma once

#include <cstdint>

class ZymProc;
class ZymScript;
struct THRSTR;

struct Execution {
    ZymScript* mainScript = nullptr;
    ZymScript* script = nullptr;
    THRSTR* run = nullptr;
    ZymProc* procedure = nullptr;
};
inline Execution execution;

// Puts back what was being executed before.
class ExecutionScope {
  public:
    ExecutionScope() = default;
    ExecutionScope(const ExecutionScope&) = delete;
    ExecutionScope& operator=(const ExecutionScope&) = delete;
    ~ExecutionScope() { execution = saved_; }

  private:
    Execution saved_ = execution;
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
