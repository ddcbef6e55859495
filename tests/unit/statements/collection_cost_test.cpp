// What a script keeps must not slow down the rest of it: collections run every few statements, and
// whoever reads a word of a long text looks at no more than that.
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
                 "GlobalVar vText; vText = 'abcdefghij' * " +
                 std::to_string(kept) +
                 ";"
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
    for (const char* work :
         {"vA = vA + vI", "vA = 'text' + vI", "vA = (vI, vA)", "vA = vKept",
          "vA = eStr.SubString{vText, 3, 5}", "vA = vText.IsSuffix{'hij'}",
          "vA = vText.FindString{'cde', 3}", "Find String('cde') InString(vText) ReturnPos(vA)",
          "Get String FromString(vText) StartPos(3) EndPos(5) NewVar(vA)"}) {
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
    for (const char* loop :
         {"New StringList NewVar(vL); vN = 0;"
          "Loop LoopVar(vI) Init(1) Incr(1) While(vI <= 20000); Add Member('text') To(vL); EndLoop;"
          "Loop ForEach(Member) In(vL) LoopVar(vText); vN = vN + 1; vL[vN] = vText + vN; EndLoop;",
          "New EArray NewVar(vL) Count(100000);"
          "Loop LoopVar(vI) Init(1) Incr(1) While(vI <= 100000); vL[vI] = 'text' + vI; EndLoop;"}) {
        host.shown.clear();
        const double start = CpuSeconds();
        ScriptRun script(loop + std::string("Write vL[20000];"));
        EXPECT_EQ(host.shown, "text20000\n");
        EXPECT_LT(CpuSeconds() - start, 5) << loop;
    }
}

}  // namespace
