#include <gtest/gtest.h>

#include "base/status.h"
#include "engine/language/errors.h"
#include "engine/language/report_output.h"
#include "engine/language/script_settings.h"
#include "engine/language/statement_code.h"
#include "engine/state/execution.h"
#include "engine/state/run_state.h"
#include "tests/unit/engine/recording_host.h"

namespace {

class RunReport : public testing::Test {
  protected:
    RunReport() {
        scriptSettings.runErrors = {.console = false, .display = true, .logFile = false};
        statement_.line = 7;
        execution.script = script_.Get();
    }
    ~RunReport() override {
        scriptSettings = {};
        execution = {};
    }

    RecordingHost host_;
    ScriptHold script_{new ZymScript("test.dvq")};
    THRSTR run_{"test", script_.Get()};
    ZymCommand statement_{StatementCode::Set, "Set"};
};

TEST_F(RunReport, ShowsTheStatementAndWhatTheRunNoted) {
    run_.AddRunError(-2405, "first", &statement_);
    run_.AddRunError(-2405, nullptr, nullptr);
    EXPECT_EQ(ReportRunError(&run_, &statement_, nullptr, -2404), -2004);
    EXPECT_EQ(host_.shown,
              "[Dorvish: Run Error (Missing File) on command (Set) At Line(7) in File(test.dvq)\r\n"
              "first (Line(7) Col(0) in File(test.dvq))Run Error (Line(0) Col(0) in "
              "File(test.dvq))]");
    EXPECT_EQ(run_.GetErrorCode(), -2404);

    host_.shown.clear();
    scriptSettings.runErrors = {.console = true, .display = false, .logFile = false};
    EXPECT_EQ(ReportRunError(&run_, &statement_, "more", -2404), -2004);
    EXPECT_EQ(host_.shown,
              "Dorvish: Run Error (Missing File) (more) on command (Set) At Line(7) in "
              "File(test.dvq)\r\n");
}

TEST_F(RunReport, KeepsQuietAboutWhatIsNoNews) {
    EXPECT_EQ(ReportRunError(&run_, &statement_, nullptr, Status::RunError), Status::RunError);
    EXPECT_EQ(run_.GetErrorCode(), 0);
    EXPECT_EQ(ReportRunError(&run_, &statement_, nullptr, -500), Status::RunError);
    EXPECT_EQ(run_.GetErrorCode(), -500);
    EXPECT_EQ(host_.shown, "");
}

TEST_F(RunReport, NamesOptionsAndMissingParameters) {
    ZymCommandOption named("File", "'x'");
    ZymCommandOption positional(PositionalOptionName, "vX+1");
    struct {
        const ZymCommandOption* option;
        const char* missing;
        const char* problem;
    } cases[] = {
        {&named, nullptr, "Invalid Option(File) Value('x')"},
        {&positional, nullptr, "Invalid Option(vX+1)"},
        {nullptr, "Object", "Missing Parm (Object)"},
        {nullptr, nullptr, "Missing Parm"},
    };
    for (const auto& c : cases) {
        host_.shown.clear();
        EXPECT_EQ(ReportCommandParmError(&run_, &statement_, c.option, c.missing), -2003);
        EXPECT_EQ(host_.shown, std::string("[Dorvish: ") + c.problem +
                                   " on command (Set) At Line(7) in File(test.dvq)]");
    }
}

TEST_F(RunReport, TellsEachNoteOnce) {
    run_.AddRunError(-2407, "no page", &statement_);
    ReportCommandParmError(&run_, &statement_, nullptr, "Page");
    EXPECT_TRUE(host_.shown.ends_with("\r\nno page (Line(7) Col(0) in File(test.dvq))]"));
    host_.shown.clear();
    ReportRunError(&run_, &statement_, nullptr, -2404);
    EXPECT_EQ(host_.shown.find("no page"), std::string::npos);
}

TEST_F(RunReport, EndsWhenTheUserStopsTheRun) {
    host_.alertAnswer = 1;
    EXPECT_EQ(ReportRunError(&run_, &statement_, nullptr, -2404), Status::StopRun);
    EXPECT_TRUE(run_.stopFlag);
    host_.shown.clear();
    EXPECT_EQ(ReportCommandParmError(&run_, &statement_, nullptr, nullptr), Status::StopRun);
    EXPECT_EQ(host_.shown, "");
}

}  // namespace
