// Statements that run while memory is short: once for each allocation that they make, which is
// refused.
#pragma once

#include "tests/unit/statements/script_run.h"
#include "tests/unit/support/leaks.h"

// One more statement in the run of a script.
class StarvedStatement {
  public:
    StarvedStatement(ScriptRun& script, const std::string& text, int64_t allocation)
        : statement_(text + ";"), failing_(allocation) {
        script.run.currentScript = &statement_.script;
        try {
            script.run.RunProcByName("$MAIN", true);
        } catch (const std::bad_alloc&) {
            hasThrown_ = true;
        }
        failing_.End();
    }
    bool HasThrown() const { return hasThrown_; }
    bool WasStarved() const { return failing_.HasFailed(); }  // there was such an allocation
    std::string Where() const { return failing_.Where(); }

  private:
    CompiledText statement_;
    FailingAllocation failing_;
    bool hasThrown_ = false;
};

// `run` gets the number of the allocation and answers whether there was one.
template <class Run>
void ForEachAllocation(const char* statement, Run run) {
    bool isStarved = true;
    for (int64_t allocation = 0; isStarved && !testing::Test::HasFailure(); ++allocation) {
        SCOPED_TRACE(statement + std::string(" without allocation ") + std::to_string(allocation));
        ExpectNoLeak([&] { isStarved = run(allocation); });
    }
}
