// Runs every script of this folder as a test of its own: scripts_test --gtest_filter=*.loops
#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "tests/scripts/console.h"
#include "tests/scripts/expectations.h"
#include "tests/scripts/script_host.h"
#include "tests/unit/support/test_run.h"

namespace fs = std::filesystem;

namespace {

std::string Join(const std::vector<std::string>& lines) {
    std::string text;
    for (std::string line : lines) {
        line.erase(line.find_last_not_of(' ') + 1);
        text += "\n    " + line;
    }
    return text.empty() ? " nothing" : text;
}

// Blanks at the end of a line don't count, since nobody sees them in the script.
void Compare(const std::string& path, const LinesBySource& expected, const LinesBySource& printed) {
    std::set<int32_t> places;
    for (const LinesBySource* lines : {&expected, &printed})
        for (const auto& entry : *lines) places.insert(entry.first);
    for (const int32_t place : places) {
        auto textOf = [place](const LinesBySource& lines) {
            const auto found = lines.find(place);
            return found == lines.end() ? Join({}) : Join(found->second);
        };
        if (textOf(expected) != textOf(printed))
            ADD_FAILURE_AT(path.c_str(), place)
                << "  expected:" << textOf(expected) << "\n  printed: " << textOf(printed);
    }
}

class ScriptTest : public testing::Test {
  public:
    ScriptTest(ScriptHost& host, std::string path) : host_(host), path_(std::move(path)) {}

    void TestBody() override {
        RecordedConsole console;
        host_.Run(path_);
        console.printed[path_];
        for (const auto& [path, printed] : console.printed)
            Compare(path, ReadExpectations(path), printed);
    }

  private:
    ScriptHost& host_;
    std::string path_;
};

void RegisterScripts(ScriptHost& host, const fs::path& folder) {
    for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
        if (entry.path().extension() != ".dvq") continue;
        const std::string path = fs::absolute(entry.path()).make_preferred().string();
        testing::RegisterTest(
            "Scripts", entry.path().stem().string().c_str(), nullptr, nullptr, path.c_str(), 1,
            [&host, path]() -> testing::Test* { return new ScriptTest(host, path); });
    }
}

}  // namespace

int main(int count, char** words) {
    testing::InitGoogleTest(&count, words);
    ScriptHost host;
    RegisterScripts(host, SCRIPTS);
    return RunTestsOnCheckingHeap();
}
