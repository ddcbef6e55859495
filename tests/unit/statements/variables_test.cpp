#include "tests/unit/statements/script_run.h"

namespace {

// Writes the trace of a run's commands among what the host shows.
class RecordedTrace : public TraceObject {
  public:
    RecordedTrace() : TraceObject("eDebug") { TraceStatus = TraceCommands = On; }
    int32_t WriteMessage(THRSTR*, const char* text) override {
        RecordingHost::shown += text;
        return 0;
    }
    int32_t WriteLineEnd(THRSTR*) override { return WriteMessage(nullptr, "\n"); }
};

TEST_F(Statements, AssignAndDeclare) {
    ScriptRun script("GlobalVar vA(2) vB; Set vB = vA * 3; vC = vB + 1;");
    EXPECT_EQ(script.Number("vA"), 2);
    EXPECT_EQ(script.Number("vB"), 6);
    EXPECT_EQ(script.Number("vC"), 7);
    EXPECT_EQ(host.shown, "");
}

TEST_F(Statements, TraceWhatTheyDeclare) {
    ScriptRun script("Local a b(5); GlobalVar g; Set g = b;", std::make_unique<RecordedTrace>());
    EXPECT_EQ(host.shown,
              "ETrace--Local Line(1)\n"
              "ETrace----SetLocalVar(a) Init(NULL)\n"
              "ETrace---SetLocalVar(b) Init(5)\n"
              "ETrace--GlobalVar Line(1)\n"
              "ETrace----SetGlobalVar(g) Init(0)\n"
              "ETrace--SET Line(1)---SetVar(g) To(b)\n");
}

TEST_F(Statements, AnswerNotifications) {
    const std::pair<const char*, int32_t> replies[] = {{"Return Cancel;", -10001},
                                                       {"Return Value(5);", 5},
                                                       {"Return Value;", 0},
                                                       {"Return keycatalogloaded;", -10020},
                                                       {"Return SkipStep Cancel;", -10004}};
    for (auto [text, reply] : replies) {
        ScriptRun script(text);
        EXPECT_EQ(script.run.returnValueSet, 1) << text;
        EXPECT_EQ(script.run.returnValue, reply) << text;
    }
    for (const char* wrong : {"Return;", "Return Cancel(1);", "Return Nonsense;"}) {
        host.shown.clear();
        ScriptRun script(wrong);
        EXPECT_EQ(script.run.returnValueSet, 0) << wrong;
        EXPECT_NE(host.shown, "") << wrong;
    }
}

}  // namespace
