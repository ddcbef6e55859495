// Runs every script of this folder, and every example, as a test of its own:
// scripts_test --gtest_filter=*.loops
// What a script does must not depend on when values are collected, so CTest runs this program with
// the first and the last of all thresholds, which may stand behind its name.
//
// The scripts in pending/ say what should happen and doesn't yet. To run them as well:
// GTEST_ALSO_RUN_DISABLED_TESTS=1 ./test scripts_test
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

#include "engine/client/script_manager.h"
#include "standin/framemaker/session.h"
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

std::string ReadWhole(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

class FileTest : public testing::Test {
  public:
    FileTest(ScriptHost& host, fs::path path) : host_(host), path_(std::move(path)) {}

  protected:
    // Everything that is printed, without the places in reports of errors.
    std::string PrintedBy(const fs::path& script) {
        std::string printed;
        framemaker::TheSession().consoleOutput = [&](const char* text) { printed += text; };
        host_.Run(script.string());
        framemaker::TheSession().consoleOutput = nullptr;
        static const std::regex place(
            R"( At Line\(-?\d+\) in File\([^)]*\)| \(Line\(-?\d+\) Col\(0\) in File\([^)]*\)\))");
        return std::regex_replace(printed, place, "");
    }

    ScriptHost& host_;
    const fs::path path_;
};

class ScriptTest : public FileTest {
  public:
    using FileTest::FileTest;
    void TestBody() override {
        RecordedConsole console;
        host_.Run(path_.string());
        console.printed[path_.string()];
        for (const auto& [path, printed] : console.printed)
            Compare(path, ReadExpectations(path), printed);
    }
};

// A compiled file does what its source does.
class CompiledTest : public FileTest {
  public:
    using FileTest::FileTest;
    void TestBody() override {
        // Only that such a file tells nothing about itself.
        if (ReadWhole(path_).find("eDebug") != std::string::npos) return;
        const fs::path folder = ScriptHost::Folder() / "compiled";
        fs::copy(path_.parent_path(), folder,
                 fs::copy_options::recursive | fs::copy_options::skip_existing);
        const fs::path compiled = folder / path_.filename().replace_extension("dvp");
        ASSERT_EQ(CompileScriptFile(path_.string().c_str(), compiled.string().c_str()), 0);
        EXPECT_EQ(PrintedBy(compiled), PrintedBy(path_));
    }
};

// An example's output stands in a file of its name, since comments would make it harder to read.
class ExampleTest : public FileTest {
  public:
    using FileTest::FileTest;
    void TestBody() override {
        const fs::path output = SOURCE "/tests/scripts/examples" / path_.stem();
        EXPECT_EQ(PrintedBy(path_), ReadWhole(output.string() + ".txt"));
    }
};

// A page for people. Its indented lines are one script; in a copy they keep their numbers.
class PageTest : public FileTest {
  public:
    using FileTest::FileTest;
    void TestBody() override {
        const fs::path script = ScriptHost::Folder() / path_.filename().replace_extension("dvq");
        std::ifstream page(path_);
        std::ofstream copy(script);
        for (std::string line; std::getline(page, line);)
            copy << (line.starts_with("    ") ? line : "") << '\n';
        copy.close();
        RecordedConsole console;
        host_.Run(script.string());
        Compare(path_.string(), ReadExpectations(script), console.printed[script.string()]);
    }
};

template <class Test>
void Register(ScriptHost& host, const char* suite, const fs::path& file) {
    const fs::path path = fs::absolute(file).make_preferred();
    testing::RegisterTest(suite, path.stem().string().c_str(), nullptr, nullptr,
                          path.string().c_str(), 1,
                          [&host, path]() -> testing::Test* { return new Test(host, path); });
}

template <class Test>
void RegisterAll(ScriptHost& host, const char* suite, const char* folder) {
    for (const fs::directory_entry& entry : fs::directory_iterator(folder))
        if (entry.path().extension() == ".dvq") Register<Test>(host, suite, entry.path());
}

}  // namespace

int main(int count, char** words) {
    testing::InitGoogleTest(&count, words);
    const std::wstring resident =
        fs::absolute(SOURCE "/tests/scripts/resident.inc").make_preferred().wstring();
    const std::string threshold = count > 1 ? words[1] : "0";
    ScriptHost host({{L"Defaults.GCThreshold", {threshold.begin(), threshold.end()}},
                     {L"EventScriptsToInstall.1", resident + L",resident"}});
    RegisterAll<ScriptTest>(host, "Scripts", SOURCE "/tests/scripts");
    RegisterAll<ScriptTest>(host, "DISABLED_Pending", SOURCE "/tests/scripts/pending");
    RegisterAll<CompiledTest>(host, "Compiled", SOURCE "/tests/scripts");
    RegisterAll<ExampleTest>(host, "Examples", SOURCE "/examples");
    Register<PageTest>(host, "Pages", SOURCE "/docs/language.md");
    return RunTestsOnCheckingHeap();
}
