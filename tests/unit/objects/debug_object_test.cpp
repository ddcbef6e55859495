#include "engine/run/offer_engine_services.h"
#include "engine/state/execution.h"
#include "engine/state/run_state.h"
#include "hostkit/files.h"
#include "objects/model/built_in_types.h"
#include "tests/unit/engine/recording_host.h"
#include "tests/unit/objects/object_script.h"
#include "tests/unit/support/temporary_folder.h"

namespace {

// A run that has asked for its eDebug object.
class DebugObject : public TemporaryFolder {
  protected:
    DebugObject() {
        OfferEngineServices();
        RegisterObjectTypes(manager);
        execution.run = run.get();
        execution.script = &script;
        debug.value = manager.GetDefaultObject(run.get(), "EDEBUG", {}).Take();
    }
    ~DebugObject() override {
        run.reset();
        execution = {};
        engineServices = {};
    }

    RecordingHost host;
    ZymObjectManager manager;
    ScriptHold owner{new ZymScript("test", "")};
    ZymScript& script = *owner;
    std::unique_ptr<THRSTR> run = std::make_unique<THRSTR>("test", &script);
    ScriptObject debug{Value()};
};

TEST_F(DebugObject, IsOneForEachRunAndGoesWithIt) {
    EXPECT_EQ(manager.GetDefaultObject(run.get(), "eDebug", {})->AsObject(), debug.Object());
    EXPECT_EQ(manager.NewObject(run.get(), "eDebug", {}).Status(), -2521);
    DeleteZymObject(run.get(), debug.Object());
    EXPECT_TRUE(debug.Object());
    run.reset();
    EXPECT_FALSE(debug.Object());
}

TEST_F(DebugObject, SwitchesTakeNumbersAndWords) {
    EXPECT_EQ(debug.Get("tracesubs"), "Off");
    const std::pair<Value, const char*> cases[] = {{Value("oN"), "On"},
                                                   {Value("yes"), "Off"},
                                                   {Value(-5), "On"},
                                                   {Value(0), "Off"},
                                                   {Value(1), "On"}};
    for (auto [value, state] : cases) {
        EXPECT_EQ(debug.Set("TraceSubs", value), 0);
        EXPECT_EQ(debug.Get("TraceSubs"), state);
    }
    EXPECT_EQ(debug.Get("TraceData"), "Off");
    EXPECT_EQ(debug.Set("Nothing", 1), -2527);
    EXPECT_EQ(debug.Call("Nothing"), "status -2405");
}

TEST_F(DebugObject, WritesMessagesWhenTheyAreOn) {
    debug.Call("Message", {"lost"});
    debug.Call("MessageLine");
    debug.Set("MessageStatus", "On");
    debug.Call("Message");
    debug.Call("Message", {"a%s"});
    debug.Call("MessageLF", {5});
    debug.Call("MessageLine");
    EXPECT_EQ(host.shown, "a%s5\n\n");

    host.shown.clear();
    script.fromCompiledFile = 1;
    EXPECT_EQ(debug.Call("MessageLF", {"lost"}), "Null");
    EXPECT_EQ(host.shown, "");
}

TEST_F(DebugObject, WritesToTheLogFileThatItIsGiven) {
    const std::string path = Path("log.txt");
    Make(path, "old ");
    debug.Set("MessageStatus", 1);
    debug.Set("Append", 7);
    EXPECT_EQ(debug.Get("Append"), "1");
    EXPECT_EQ(debug.Set("FileName", path.c_str()), 0);
    EXPECT_EQ(debug.Get("FileName"), path);
    debug.Call("MessageLF", {"new"});
    debug.Set("Append", 0);
    EXPECT_EQ(debug.Set("FileName", Path("other.txt").c_str()), 0);
    EXPECT_EQ(Read(path), "old new\r\n");

    EXPECT_EQ(debug.Set("FileName", folder_.string().c_str()), -2402);
    EXPECT_EQ(debug.Get("FileName"), "");
    EXPECT_EQ(debug.Set("FileName", path.c_str()), 0);
    HostFailNext(HostChannelCall::Write);
    EXPECT_EQ(debug.Call("Message", {"lost"}), "status -2402");
    EXPECT_EQ(debug.Set("FileName", Value()), 0);
    EXPECT_EQ(Read(path), "");
    EXPECT_EQ(host.shown, "");
    debug.Call("Message", {"seen"});
    EXPECT_EQ(host.shown, "seen");
}

}  // namespace
