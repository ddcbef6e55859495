// Runs the language tests while allocations of the engine fail, one at each place that makes some:
// the script may go wrong then, but not the host, and nothing stays behind. Afterwards everything
// works as before.
#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <regex>

#include "include/zym_client.h"
#include "standin/framemaker/callbacks.h"
#include "standin/framemaker/session.h"
#include "tests/robustness/file_fence.h"
#include "tests/robustness/impatient_user.h"
#include "tests/scripts/script_host.h"
#include "tests/unit/support/leaks.h"

namespace {

// Only the engine runs out of memory; the host has its own. Calls lead from one to the other and
// back.
template <auto Function, auto& Table, bool IsPaused>
struct Crossing;
template <class Owner, class Result, class... Parameters, Result (*Owner::*Function)(Parameters...),
          auto& Table, bool IsPaused>
struct Crossing<Function, Table, IsPaused> {
    static Result Call(Parameters... arguments) {
        const PausedFailures side(IsPaused);
        return (Table.*Function)(arguments...);
    }
};

HostCallTable host;
HostCallbacks engine;

void SeparateEngineFromHost() {
    host = *hostCalls;
    engine = framemaker::TheSession().client;
    static const HostCallTable calls = {
        .size = sizeof(HostCallTable),
        .errorWord = host.errorWord,
#define HOST_CALL(result, name, ...) .name = Crossing<&HostCallTable::name, host, true>::Call,
#include "hostkit/call_rows.inc"
#undef HOST_CALL
    };
    hostCalls = &calls;
    framemaker::TheSession().client = {Crossing<&HostCallbacks::initialize, engine, false>::Call,
                                       Crossing<&HostCallbacks::notify, engine, false>::Call,
                                       Crossing<&HostCallbacks::command, engine, false>::Call,
                                       Crossing<&HostCallbacks::message, engine, false>::Call};
}

class MemoryShortage : public testing::Test {
  protected:
    // How many allocations failed.
    int RunWithFailures(const std::string& path) {
        int failed = 0;
        ++series_;
        ExpectNoLeak([&] {
            framemaker::CallBack([&] {
                user_.BeginRun();
                const FailingPlaces failing(series_);
                ZYMrunfilescript(path.c_str(), nullptr);
                failed = failing.Count();
            });
            host_.TidyUp();
        });
        return failed;
    }
    std::string Output(const std::string& path) {
        std::string output;
        user_.BeginRun();
        framemaker::TheSession().consoleOutput = [&](const char* text) { output += text; };
        host_.Run(path);
        framemaker::TheSession().consoleOutput = nullptr;
        // New documents and menus have other ids.
        return std::regex_replace(output, std::regex("\\b[0-9A-F]{7,8}\\b"), "id");
    }

    ScriptHost host_;
    ImpatientUser user_;
    int series_ = 0;
};

// Each place fails in the first script that comes to it: another one with --gtest_random_seed.
std::vector<std::string> ScriptsIn(const std::filesystem::path& folder) {
    std::vector<std::string> paths;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        const std::filesystem::path extension = entry.path().extension();
        if (extension == ".dvq" || extension == ".ulx") paths.push_back(entry.path().string());
    }
    std::sort(paths.begin(), paths.end());
    if (const uint32_t seed = GTEST_FLAG_GET(random_seed))
        std::shuffle(paths.begin(), paths.end(), std::mt19937(seed));
    return paths;
}

TEST_F(MemoryShortage, EndsInErrorsAtMost) {
    namespace fs = std::filesystem;
    const fs::path folder = ScriptHost::Folder() / "Scripts";
    fs::copy(SCRIPTS, folder, fs::copy_options::recursive);
    fs::copy(EXAMPLES, folder, fs::copy_options::overwrite_existing);
    ConfineFiles(ScriptHost::Folder());
    SeparateEngineFromHost();
    for (const std::string& path : ScriptsIn(folder)) {
        SetHeapNote("It ran " + path);
        const std::string output = Output(path);
        while (RunWithFailures(path)) ASSERT_FALSE(HasFailure()) << path;
        EXPECT_EQ(Output(path), output) << path;
    }
}

}  // namespace
