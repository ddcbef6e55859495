// Scripts that run out of memory in the middle of a statement: they go on with whole values, and
// nothing is lost.
#include "tests/unit/statements/shortage.h"

namespace {

class Shortage : public StatementsWithObjects {
  protected:
    // Answers whether there is such an allocation.
    bool RunWithout(int64_t allocation, const char* statement) {
        static constexpr char values[] =
            "New EVector NewVar(v); v.PushBack{3, 1, 2};"
            "New EStructure NewVar(s) A('x') B(v);"
            "New ECollection NewVar(c); c['k'] = 'one';"
            "New DataList NewVar(l) Value('a') Value(('b', 'c'));"
            "New DataRecord NewVar(r) A('a') B(l);"
            "New StringList NewVar(t) Value('a') Value('b');";
        ScriptRun script(values);
        const StarvedStatement starved(script, statement, allocation);
        if (starved.WasStarved()) host.shown = std::string();  // the reports
        // What is left can still be read.
        CompiledText after("x = v.Count + s.Count + c.Count + l.Count + r.Count + t.Count;");
        script.run.currentScript = &after.script;
        script.run.RunProcByName("$MAIN", true);
        return starved.WasStarved();
    }
};

TEST_F(Shortage, LeavesValuesWhole) {
    for (const char* statement : {
             "v.PushBack{'four', (5, 6)}",
             "v.Insert{'x', 2}",
             "v.Sort{'D'}",
             "x = v.SortIndirect{}",
             "x = v.PopFront{} + v.PopBack{}",
             "v[2] = 'new' + v[1]",
             "v.SlotCount = 50",
             "s.C = 'y' + s.A",
             "x = s.MemberNameList[2]",
             "c['m'] = l; c.PushFront{9}",
             "x = c.FindMember{'one'}.Value",
             "x = l; x[1] = 'q'; l[2] = x",
             "x = r; r.A = x.B[1]; r.C = x",
             "t[1] = 'new'; x = t + ''",
             "x = (1, 'two', (3, 4))",
             "p = @l[1]; p = 'through'; x = p",
             "Get String FromString(s.A) ReplaceAll('x') With('yz') UpperCase NewVar(x)",
             "Get Member Number(2) From(l) NewVar(x)",
             "Find InString('a' + s.A) 'x' Nocase ReturnString(x) ReturnPos(p)",
             "Find InList(t) Member('b') ReturnPos(x)",
             "Find InList(l) Member('a') ReturnPos(x)",
             "eDebug.MessageLine{v.Count}; eDebug.TraceStatus = 'On'",
         }) {
        ForEachAllocation(statement,
                          [&](int64_t allocation) { return RunWithout(allocation, statement); });
        EXPECT_TRUE(host.shown.empty()) << statement << host.shown;
    }
}

}  // namespace
