// Changes scripts, compiled scripts and the options file at random: whatever a file holds, it may
// not crash the host, hang it or leave memory behind.
#include <gtest/gtest.h>

#include <cctype>
#include <fstream>
#include <iterator>
#include <memory>

#include "engine/client/options_file.h"
#include "engine/state/engine_state.h"
#include "tests/robustness/file_fence.h"
#include "tests/robustness/impatient_user.h"
#include "tests/robustness/sample_blocks.h"
#include "tests/scripts/script_host.h"
#include "tests/unit/engine/compiled_fixture.h"
#include "tests/unit/engine/script_fixture.h"
#include "tests/unit/support/leaks.h"
#include "tests/unit/support/mutator.h"

namespace {

constexpr int Rounds = 10'000;
constexpr size_t MostMemory = 32 << 20;  // texts that double in a loop take long enough in that

std::vector<std::string> Compiled(const std::vector<Words>& scripts) {
    std::vector<std::string> files;
    for (const Words& script : scripts) {
        const CompiledText compiled(Join(script));
        if (!compiled.errors.count) files.push_back(Unscrambled(CompiledBytes(compiled.script)));
    }
    return files;
}

// Most changes make a file that is refused. In its texts they come to be run, even where no
// compiler would have let them pass.
void ChangeTexts(std::string& file, Mutator<std::string>& random) {
    std::vector<char*> places;
    for (char& character : file)
        if (std::isgraph(static_cast<unsigned char>(character))) places.push_back(&character);
    for (size_t changes = 1 + random.Below(6); changes > 0; --changes)
        *places[random.Below(places.size())] = *places[random.Below(places.size())];
}

class ChangedFiles : public testing::Test {
  protected:
    // The engine starts only once in a process.
    static void SetUpTestSuite() {
        samples = ReadSampleBlocks({SCRIPTS, EXAMPLES});
        host = std::make_unique<ScriptHost>();
        user = std::make_unique<ImpatientUser>();
        folder = ScriptHost::Folder() / "Scripts";
        std::filesystem::create_directory(folder);
        ConfineFiles(ScriptHost::Folder());
        SetHeapLimit(MostMemory);
    }
    static void TearDownTestSuite() {
        user.reset();
        host.reset();
    }

    static std::string Store(const char* name, const std::string& content) {
        const std::string path = (folder / name).string();
        std::ofstream(path, std::ios::binary) << content;
        SetHeapNote("It read " + path);
        return path;
    }
    static void Run(const std::string& path) {
        ExpectNoLeak([&] {
            user->BeginRun();
            host->Run(path);
        });
        ASSERT_FALSE(HasFailure()) << path;
    }

    static inline std::unique_ptr<ScriptHost> host;
    static inline std::unique_ptr<ImpatientUser> user;
    static inline std::filesystem::path folder;
    static inline std::vector<Words> samples;
};

TEST_F(ChangedFiles, ScriptsDoNoHarm) {
    Mutator<Words> mutator(samples, {{";"}, {"'"}, {"{", "}"}});
    for (int round = 0; round < Rounds && !HasFailure(); ++round) {
        Words script = mutator.Sample();
        for (size_t more = mutator.Below(3); more > 0; --more) {
            const Words& block = mutator.Sample();
            script.insert(script.end(), block.begin(), block.end());
        }
        mutator.Change(script, mutator.Below(5));
        Run(Store("changed.dvq", Join(script)));
    }
}

TEST_F(ChangedFiles, CompiledScriptsDoNoHarm) {
    Mutator<std::string> mutator(Compiled(samples), NumbersInCompiledFiles);
    for (int round = 0; round < Rounds && !HasFailure(); ++round) {
        std::string file = mutator.Next();
        if (round % 2) ChangeTexts(file = mutator.Sample(), mutator);
        Run(Store("changed.dvp", file));
    }
}

// The last one, since it leaves the engine with strange settings.
TEST_F(ChangedFiles, OptionsDoNoHarm) {
    const std::string path = Store("options.ini", "");
    ASSERT_EQ(WriteOptionsFile(*engineState, path.c_str()), 0);
    std::ifstream file(path, std::ios::binary);
    const std::string options{std::istreambuf_iterator<char>(file), {}};
    Mutator<std::string> mutator({options}, {"=", "[", "]", "\n", ",", "\"", "-1", "99999999999"});
    for (int round = 0; round < 1000 && !HasFailure(); ++round) {
        Store("options.ini", mutator.Next());
        ExpectNoLeak([&] { ReadOptionsFile(*engineState, path.c_str()); });
    }
}

}  // namespace
