// What a script keeps must not slow down the rest of it: collections run every few statements.
#include <algorithm>
#include <chrono>

#include "tests/checking_heap/checking_heap.h"
#include "tests/unit/statements/script_run.h"
#include "tests/unit/support/cpu_time.h"

namespace {

using CollectionCost = StatementsWithObjects;

struct KeepingScript {
    KeepingScript(int kept, const std::string& work)
        : script("GlobalVar vKept; New EVector NewVar(vKept) InitCount(" + std::to_string(kept) +
                 ");"
                 "Loop LoopVar(vI) Init(1) Incr(1) While(vI <= " +
                 std::to_string(kept) +
                 "); vKept.PushBack{vI}; EndLoop;"
                 "Sub Work; Local vA vI; Loop LoopVar(vI) Init(1) Incr(1) While(vI <= 20000); " +
                 work + "; EndLoop; EndSub;") {
        script.run.RunProcByName("Work", false);
    }
    void Measure() {
        const auto start = std::chrono::steady_clock::now();
        script.run.RunProcByName("Work", false);
        best = std::min(best, std::chrono::steady_clock::now() - start);
    }

    ScriptRun script;
    std::chrono::steady_clock::duration best = std::chrono::hours(1);
};

// Other programs slow a round down, none speeds it up: the best round of each tells. On a busy
// machine it takes more of them until both had a quiet moment.
TEST_F(CollectionCost, DoesNotFollowWhatAScriptKeeps) {
    const UncheckedBlocks fast;
    for (const char* work : {"vA = vA + vI", "vA = 'text' + vI", "vA = (vI, vA)", "vA = vKept"}) {
        KeepingScript few(10, work), many(100000, work);
        const auto isAsFast = [&] { return many.best.count() <= 1.2 * few.best.count(); };
        for (int round = 0; round < 200 && (round < 5 || !isAsFast()); ++round) {
            few.Measure();
            many.Measure();
        }
        EXPECT_TRUE(isAsFast()) << work << ": " << many.best.count() << " ns beside many values, "
                                << few.best.count() << " ns beside few";
        EXPECT_EQ(host.shown, "") << work;
    }
}

// A copy of the list at each round would take minutes.
TEST_F(CollectionCost, DoesNotGrowWithAListThatItsLoopChanges) {
    const UncheckedBlocks fast;
    const double start = CpuSeconds();
    ScriptRun script(
        "New StringList NewVar(vL); vN = 0;"
        "Loop LoopVar(vI) Init(1) Incr(1) While(vI <= 20000); Add Member('text') To(vL); EndLoop;"
        "Loop ForEach(Member) In(vL) LoopVar(vText); vN = vN + 1; vL[vN] = vText + vN; EndLoop;"
        "Write vL[20000];");
    EXPECT_EQ(host.shown, "text20000\n");
    EXPECT_LT(CpuSeconds() - start, 5);
}

}  // namespace
