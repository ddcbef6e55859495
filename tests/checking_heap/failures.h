// Which allocations are to fail. One thread's only, so that a test is the same each time.
#pragma once

#include <cstdint>

#include "tests/checking_heap/system_memory.h"

struct CallStack;

class Failures {
  public:
    void Begin(int series, int64_t after);
    void End() { thread_ = 0; }

    // `place` answers the stack of the allocation, always at the same address.
    template <class Place>
    bool MustFail(Place place) {
        if (!thread_ || isPaused || thread_ != GetCurrentThreadId() || untilNext_-- > 0)
            return false;
        return series_ ? MustFailAt(place()) : untilNext_ == -1 && Fail(place());
    }

    bool isPaused = false;
    int count = 0;
    const CallStack* last = nullptr;

  private:
    struct Failure {
        int series;
        int pass;
    };

    bool MustFailAt(const CallStack* place);
    bool Fail(const CallStack* place);

    DWORD thread_ = 0;
    int series_ = 0;  // 0: only one allocation fails
    int pass_ = 0;
    int64_t untilNext_ = 0;
    SystemMap<const CallStack*, Failure> tried_;
};
