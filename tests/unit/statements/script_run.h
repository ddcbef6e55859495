// Scripts that are compiled and run, and what their host was shown meanwhile.
#pragma once

#include <gtest/gtest.h>

#include "engine/run/run_state.h"
#include "engine/run/services.h"
#include "host/statements/statements.h"
#include "tests/unit/engine/recording_host.h"
#include "tests/unit/engine/script_fixture.h"

struct ScriptRun {
    explicit ScriptRun(const std::string& text, std::unique_ptr<TraceObject> trace = nullptr)
        : compiled(text), run("test", &compiled.script) {
        run.traceObject = std::move(trace);
        EXPECT_EQ(compiled.status, 0) << text;
        run.RunProcByName("$MAIN", false);
    }
    int32_t Number(const char* name) {
        const DPKTSTR* value = FindVarValueByName(run.dataSpace.runVars.get(), name);
        return value && value->typeCode == DataType::Integer ? value->value.integer : -1;
    }
    std::string Text(const char* name) {
        const DPKTSTR* value = FindVarValueByName(run.dataSpace.runVars.get(), name);
        return value && value->typeCode == DataType::String ? value->value.text : "(no text)";
    }
    CompiledText compiled;
    THRSTR run;
};

class Statements : public testing::Test {
  protected:
    static void SetUpTestSuite() {
        OfferEngineServices();
        RegisterHostStatements();
    }
    RecordingHost host;
};
