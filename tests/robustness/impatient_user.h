// A user who cancels each script that works for long, and a guard that notices when that doesn't
// help. The patience is the same on a busy machine. No script ends FrameMaker: the engine starts
// only once in a process.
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
    static int32_t Close(HostId document, bool dropChanges);
    void Watch(void* thread);

    static constexpr int32_t Patience = 40;  // questions
    static inline int32_t questions = 0;
    static constexpr double MostWork = 1;          // seconds
    static inline std::atomic<double> worked = 0;  // by the thread so far
    static inline double workedBefore = 0;         // until the run began

    static inline const HostCallTable* former = nullptr;
    HostCallTable calls_;
    std::atomic<int> looks_ = 0;  // at the run so far
    std::atomic<bool> over_ = false;
    std::thread guard_;
};
