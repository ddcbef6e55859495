// A user who cancels each script that runs for long, and a guard that notices when that doesn't
// help.
#pragma once

#include <atomic>
#include <thread>

#include "hostkit/calls.h"

class ImpatientUser {
  public:
    // Answers the engine's question from now on.
    ImpatientUser();
    ~ImpatientUser();

    // The next script starts.
    void BeginRun();

  private:
    static int32_t IsCancelPending();
    void Watch(void* thread);

    static constexpr int32_t Patience = 40;  // questions
    static inline int32_t questions = 0;
    static inline std::atomic<int> seconds = 0;

    const HostCallTable* const former_;
    HostCallTable calls_;
    std::atomic<bool> over_ = false;
    std::thread guard_;
};
