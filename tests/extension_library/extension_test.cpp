// Runs the scripts of this folder with the library that stands beside this program.
#include "engine/state/engine_state.h"
#include "include/zym_client.h"
#include "objects/extensions/callback_tables.h"
#include "objects/extensions/library.h"
#include "standin/framemaker/callbacks.h"
#include "standin/framemaker/session.h"
#include "tests/checking_heap/checking_heap.h"
#include "tests/scripts/script_test.h"
#include "tests/unit/support/test_run.h"
#include "values/engine_services.h"
#include "values/object_manager.h"

TEST(Libraries, BringNoTypesWhenTheyCannotStart) {
    for (const char* file : {".\\missing.dll", ".\\CTestTestfile.cmake", ".\\refusing.dll"}) {
        ZymObjectManager manager;
        ZymObjectWinDll library;
        library.Load(file, manager);
        EXPECT_FALSE(manager.IsObjectType("X")) << file;
        EXPECT_EQ(library.DeleteAll(nullptr), -2522);
        EXPECT_EQ(library.componentType, 1);
        EXPECT_EQ(library.versionMinor, file == std::string(".\\refusing.dll") ? 7 : 0);
    }
    const std::string complaint = std::exchange(framemaker::TheSession().console, {});
    EXPECT_TRUE(complaint.starts_with("IN PLTloadLibrary-Load Failure code=")) << complaint;
    framemaker::TheSession().journal.Clear();
}

// Whatever a library forgets to give, the engine lives on, without a run and in one.
template <class Table>
static void CallWithNothing(const Table& table) {
    using Function = intptr_t (*)(intptr_t, intptr_t, intptr_t, intptr_t, intptr_t, intptr_t);
    const auto* entries = reinterpret_cast<const Function*>(&table.count + 1);
    for (size_t i = 0; i < (sizeof table - 8) / sizeof(Function); ++i) {
        if (entries[i]) entries[i](0, 0, 0, 0, 0, 0);
    }
}

TEST(Libraries, MayLeaveEverythingOut) {
    const HeapMark start;
    CallWithNothing(PacketTable());
    const auto currentRun =
        std::exchange(engineServices.currentRun, [] { return reinterpret_cast<THRSTR*>(1); });
    CallWithNothing(PacketTable());
    engineServices.currentRun = currentRun;
    CallWithNothing(SessionTable());
    CallWithNothing(HostMemoryTable());
    start.AcceptLive();  // the results are nobody's
}

static std::string Console(const char* script) {
    framemaker::CallBack([&] { ZYMrunmemscript(script, nullptr); });
    framemaker::TheSession().journal.Clear();
    return std::exchange(framemaker::TheSession().console, {});
}

TEST(Libraries, MayComeBackWithWhatIsGone) {
    EXPECT_EQ(
        Console("Sub Hear; Write 'heard'; EndSub New ECareless NewVar(v); New EVector NewVar(w);"
                "Write v.Keep{w};"),
        "kept\n");
    // No routine runs, and what is gone reads Null.
    const std::string told = Console("New ECareless NewVar(v); Write v.UseKept{};");
    EXPECT_TRUE(told.ends_with("0 0 999 999 4 \n")) << told;
}

int main(int count, char** words) {
    testing::InitGoogleTest(&count, words);
    ScriptHost host({}, ".");
    auto careless = std::make_unique<ZymObjectWinDll>();
    careless->Load(".\\careless.dll", *engineState->objectManager);
    engineState->objectManager->AddLibrary(std::move(careless));
    RegisterAll<ScriptTest>(host, "Extension", SOURCE);
    return RunTestsOnCheckingHeap();
}
