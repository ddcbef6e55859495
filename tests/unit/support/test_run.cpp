/*
 * Runs the tests with a listener that marks the heap when a test starts and looks for live blocks
 * when it ends. Tests that leave some are gathered as a gtest filter and run again, where only
 * growth counts. Those still suspected get a last round with thorough checks, and only there does
 * a leak become a failure.
 */
#include "tests/unit/support/test_run.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <string>
#include <utility>

#include "tests/checking_heap/checking_heap.h"
#include "values/collector.h"

namespace {

class LeakListener : public testing::EmptyTestEventListener {
  public:
    void OnTestStart(const testing::TestInfo&) override {
        BeginTestOnHeap();
        mark_ = {};
    }
    void OnTestEnd(const testing::TestInfo& test) override {
        // Values that only the collector can free would otherwise count as left behind.
        CollectAllGarbage();
        const bool hasLeft = repeated_ ? mark_.HasGrown() : mark_.CountLive() > 0;
        // A test that failed may have stopped before its cleanup, so its blocks prove nothing.
        if (!hasLeft || test.result()->Failed()) return;
        if (lastTime_)
            Fail(mark_.ListLive());
        else
            suspects_ += std::string(test.test_suite_name()) + "." + test.name() + ":";
    }
    void OnTestPartResult(const testing::TestPartResult& result) override {
        if (!repeated_ || !result.failed()) return;
        const testing::TestInfo* test = testing::UnitTest::GetInstance()->current_test_info();
        std::printf("%s.%s, run again:\n%s\n", test ? test->test_suite_name() : "",
                    test ? test->name() : "", result.message());
    }

    int RunSuspectsAgain() {
        if (suspects_.empty()) return 0;
        auto& listeners = testing::UnitTest::GetInstance()->listeners();
        // Release hands the printer over, so it must be deleted here. From then on
        // OnTestPartResult prints the failures.
        delete listeners.Release(listeners.default_result_printer());
        repeated_ = true;
        return RunSuspects() || (!suspects_.empty() && RunSuspectsForTheLastTime());
    }

  private:
    static void Fail(const std::string& list) { ADD_FAILURE() << "Never freed:\n" << list; }

    int RunSuspects() {
        // Emptied before the run, so that afterwards it holds only the suspects of this round.
        GTEST_FLAG_SET(filter, std::exchange(suspects_, ""));
        return RUN_ALL_TESTS();
    }
    int RunSuspectsForTheLastTime() {
        const ThoroughChecks checks;
        lastTime_ = true;
        return RunSuspects();
    }

    HeapMark mark_;
    std::string suspects_;
    bool repeated_ = false;
    bool lastTime_ = false;
};

}  // namespace

int RunTestsOnCheckingHeap() {
    auto* leaks = new LeakListener;
    testing::UnitTest::GetInstance()->listeners().Append(leaks);
    const int failed = RUN_ALL_TESTS();
    // The single bar runs the suspects even when the first round failed.
    return leaks->RunSuspectsAgain() | failed;
}
