// Scripts that are compiled and run, and what their host was shown meanwhile.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/run/offer_engine_services.h"
#include "engine/state/engine_state.h"
#include "engine/state/run_state.h"
#include "objects/model/built_in_types.h"
#include "statements/statements.h"
#include "tests/unit/engine/recording_host.h"
#include "tests/unit/engine/script_fixture.h"
#include "values/object_manager.h"

// A text that ends in a line end or has several lines: "a|b".
inline std::string OnOneLine(std::string text) {
    text.erase(text.find_last_not_of('\n') + 1);
    std::ranges::replace(text, '\n', '|');
    return text;
}

struct ScriptRun {
    explicit ScriptRun(const std::string& text, std::unique_ptr<TraceObject> trace = nullptr)
        : compiled(text), run("test", &compiled.script) {
        run.traceObject = std::move(trace);
        EXPECT_EQ(compiled.status, 0) << text;
        run.RunProcByName("$MAIN", false);
    }
    Value Get(const char* name) {
        EVar* variable = run.dataSpace.runVars.Find(NameKey(name));
        return variable ? variable->GetData() : Value();
    }
    int32_t Number(const char* name) {
        const Value value = Get(name);
        return value.Is(DataType::Integer) ? value.AsInteger() : -1;
    }
    std::string Text(const char* name) {
        const Value value = Get(name);
        return value.Is(DataType::String) ? std::string(value.AsText()) : "(no text)";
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

// With script objects.
class StatementsWithObjects : public Statements {
  protected:
    StatementsWithObjects() {
        engineState = std::make_unique<EngineState>();
        engineState->objectManager = &manager;
        RegisterObjectTypes(manager);
    }
    ~StatementsWithObjects() override { engineState.reset(); }

    ZymObjectManager manager;
};
