// Runs the language tests while allocations of the engine fail, one at each place that makes some:
// the script may go wrong then, but not the host, and nothing stays behind. Afterwards everything
// works as before.
#include <gtest/gtest.h>

#include "hostkit/run_exports.h"
#include "standin/framemaker/callbacks.h"
#include "standin/framemaker/session.h"
#include "tests/robustness/impatient_user.h"
#include "tests/scripts/script_host.h"
#include "tests/unit/support/leaks.h"

namespace {

// Only the engine runs out of memory, the host has its own.
const HostCallTable* host = nullptr;

template <auto Entry>
struct Sheltered;
template <class Result, class... Parameters, Result (*HostCallTable::*Entry)(Parameters...)>
struct Sheltered<Entry> {
    static Result Call(Parameters... arguments) {
        const NoFailures sheltered;
        return (host->*Entry)(arguments...);
    }
};

void ShelterHost() {
    host = hostCalls;
    static const HostCallTable calls = {
        .size = sizeof(HostCallTable),
        .errorWord = host->errorWord,
#define HOST_CALL(result, name, ...) .name = Sheltered<&HostCallTable::name>::Call,
#include "hostkit/call_rows.inc"
#undef HOST_CALL
    };
    hostCalls = &calls;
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
        return output;
    }

    ScriptHost host_;
    ImpatientUser user_;
    int series_ = 0;
};

TEST_F(MemoryShortage, EndsInErrorsAtMost) {
    ShelterHost();
    for (const auto& entry : std::filesystem::directory_iterator(SCRIPTS)) {
        if (entry.path().extension() != ".dvq") continue;
        const std::string path = std::filesystem::absolute(entry).make_preferred().string();
        SetHeapNote("It ran " + path);
        const std::string output = Output(path);
        int runs = 1, places = 0;
        while (const int failed = RunWithFailures(path)) {
            ASSERT_FALSE(HasFailure()) << path;
            places += failed, ++runs;
        }
        fflush(stdout);
        EXPECT_EQ(Output(path), output) << path;
    }
}

}  // namespace

int main(int count, char** words) {
    testing::InitGoogleTest(&count, words);
    BeginTestOnHeap();
    return RUN_ALL_TESTS();
}
